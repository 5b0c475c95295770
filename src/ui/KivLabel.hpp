#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"
#include <string>

class Font;
class Label;

struct KivUILabelStyle {
    int fontId = 0, colorId = 0, sizeId = 0, strokeId = 0;   // entries of the shared tables
    bool operator==(const KivUILabelStyle&) const = default;
};

enum class eLabelColorType {
    None,
    White,
    NotEnoughManaColor,
    MaxManaColor,
    Red,
    RuvududoPurple,
    RoyalYellow,
    HurryUpHue,
    LightBlue,
    EnemyNameMagenta,
    DisabledTextGrey,
    UpgradeGreen,
    UnvisitedLink,
    VisitedLink,
    DarkBlue,
    DarkPurple,
    DarkOrange,
    DarkGreen,
    WhiteFade,
    Black
};
enum class eLabelStrokeType {
    None,
    Black,
    White,
    Orange,
    Purple,
    Red,
    Green,
    Blue,
    Grey,
    FirstPlaceGreen,
    SecondPlaceOrange,
    ThirdPlaceBlue,
    DarkBlue,
    DarkPurple,
    DarkOrange,
    DarkGreen
};
enum class eLabelSizeType { None, Size40, Size60, Size80, Size180 };
enum class eLabelFontType { None, DisplayBold, DisplayBold_Timer };

// Gives the label on this object the text of a token in the player's language, and a look from the shared tables.
class KivLabel : public Component {
public:
    std::string token;
    bool usesLocalization = false;
    bool useBBCode = false;   // the text may hold colour marks
    bool neverUseDynamicFont = false, alwaysUseDynamicFont = false;
    KivUILabelStyle style;   // all 0: the look that the template gave the label

    Label& label();   // throws when this object has none
    const std::string& text();
    void SetText(std::string_view value);   // leaves the token alone
    void SetToken(std::string_view value);
    void LocalizeNow();
    void UpdateStyle();
    void LanguageChanged();   // both; without a style the look is the template's
    // Each changes its own property only.
    void SetColorId(int id);
    void SetStrokeId(int id);
    void SetSizeId(int id);
    void SetStyle(const KivUILabelStyle& value);
    void UseDynamicFont(bool use);
    // On any label. False when the table has no such font: the label keeps its own.
    static bool UseDynamicFont(Label& label, const KivUILabelStyle& style, bool use, int dynamicFontId);
    void NeverUseDynamicFont();

    void SetColor(eLabelColorType color) { SetColorId(int(color)); }
    void SetSize(eLabelSizeType size) { SetSizeId(int(size)); }
    void SetStroke(eLabelStrokeType stroke) { SetStrokeId(int(stroke)); }
    void SetColorAndStroke(eLabelColorType color, eLabelStrokeType stroke) {
        SetColor(color);
        SetStroke(stroke);
    }

    void OnCreated() override { LanguageChanged(); }
    void Receive(std::string_view message) override;

private:
    bool WantsDynamicFont() const;

    Ref<Label> cachedLabel;
    Ptr<Font> templateFont;   // for a label without a style
};
