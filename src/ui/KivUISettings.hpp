#pragma once
#include "engine/core/Asset.hpp"
#include "engine/core/Curve.hpp"

class Font;
enum class eLabelColorType;
enum class eLabelStrokeType;

// Shapes that animations all over the game share.
struct KivUICurves {
    Curve transIn, transOut, bulgeIn, bulgeOut, buttonBulge, slowIn, fastToSlow, reallyFastToSlow, slowToFast,
        hugeOverShoot, flashCurve, alphaFlickerCurve;
};

// The looks of labels. A label names one entry of each table by its index; entry 0 stands for "none of these".
struct KivUILabelFont {
    int id = 0;
    std::string niceName;
    Ptr<Font> font;          // names, numbers, buttons
    Ptr<Font> dynamicFont;   // everything the other one lacks
    bool allowsStrokes = true;
    Vec2 spacing{0};
};

struct KivUILabelColor {
    int id = 0;
    std::string niceName;
    Color color;
};

struct KivUILabelSize {
    int id = 0;
    std::string niceName;
    int size = 22;
    Vec2 strokeSize{2};   // width of the outline, and how much lower it is drawn once more
};

struct KivUILabelStroke {
    int id = 0;
    std::string niceName;
    Color color;
};

struct KivUIDropDownStyle {
    std::vector<Color> dropDownColors, gridColors;
    Color highlightColor;
    Vec2 scrollBarOffset{0}, scrollBarSizeOffset{0};
    Color scrollBarBg, scrollBarThumb;

    KivUIDropDownStyle();
};

struct KivUIStyle {
    std::vector<Ptr<KivUILabelFont>> fonts;
    std::vector<Ptr<KivUILabelColor>> labelColors;
    std::vector<Ptr<KivUILabelSize>> labelSizes;
    std::vector<Ptr<KivUILabelStroke>> labelStrokes;
    KivUIDropDownStyle optionsDropdowns;

    // None for an index outside the table.
    const KivUILabelFont* GetLabelFont(int id) const { return GetTypeFromList(fonts, id); }
    const KivUILabelColor* GetLabelColor(int id) const { return GetTypeFromList(labelColors, id); }
    const KivUILabelSize* GetLabelSize(int id) const { return GetTypeFromList(labelSizes, id); }
    const KivUILabelStroke* GetLabelStrokeColor(int id) const { return GetTypeFromList(labelStrokes, id); }

    // White for what the table lacks.
    Color GetLabelColor(eLabelColorType labelColor) const;
    Color GetLabelStrokeColor(eLabelStrokeType type) const;
    template <class T> static const T* GetTypeFromList(const std::vector<Ptr<T>>& list, int index) {
        return index >= 0 && index < int(list.size()) ? list[size_t(index)].get() : nullptr;
    }
};

// One data asset configures the interface.
class KivUISettings : public Asset {
public:
    std::string uiPrefabPath = "Resources/UI";
    Vec3 defaultPos{0};
    bool FitHeight = true, FitWidth = false;
    int Width = 170, Height = 300;         // of the screen, in units of the interface
    float windowTransSpeed = 0.3125666f;   // seconds of a window's slide
    float touchDragThreshold = 0;
    float nextPageThreshold = 75;
    float tooltipDelay = 0.35f;
    KivUICurves curves;
    KivUIStyle styles;
    float seasonFxTime = 0.25f;
    float innerScreenPadding = 0;
    float innerScreenAlphaValue = 0.75f, innerScreenAlphaTin = 0.35f, innerScreenAlphaTout = 0.1f;
    bool useBlur = true;   // popups stand on a blurred picture of what lies below
    float blurAmount = 4, blurTime = 0.3f;
};
