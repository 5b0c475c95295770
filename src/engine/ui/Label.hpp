#pragma once
#include "engine/text/TextLayout.hpp"
#include "engine/ui/Widget.hpp"
#include <climits>

enum class eTextAlign { Automatic, Left, Center, Right };   // automatic: the side of the pivot

// A text. Setting what is already shown costs nothing.
class Label : public Widget {
public:
    const std::string& GetText() const { return text; }
    void SetText(std::string_view value);

    // Set only when the number is another than the last one; all of them share one memory of it.
    void SetNumber(int value);
    void SetRoundedNumber(float value) { SetNumber(RoundToInt(value)); }
    void SetComma(int value);
    void SetNumber2(int current, int total);
    void SetTime(double seconds);
    // The application installs its own.
    static std::function<std::string(double seconds)> ToHMSTimeLeftStringFn;
    static std::function<std::string(int value)> ToCommaStringFn;

    const Ptr<Font>& GetFont() const { return font; }
    void SetFont(const Ptr<Font>& value) { Change(font, value); }
    float FontSize() const { return fontSize; }
    void SetFontSize(float value) { Change(fontSize, value); }
    void SetSpacing(Vec2 value) { Change(spacing, value); }
    void SetMarkup(bool on) { Change(markup, on); }
    bool HasMarkup() const { return markup; }
    void SetEffect(eTextEffect effect, Color color, Vec2 distance);
    eTextEffect Effect() const { return effect; }
    Vec2 EffectDistance() const { return effectDistance; }
    Color EffectColor() const { return effectColor; }
    void SetEffectColor(Color value) { Change(effectColor, value); }
    void SetGradient(Color top, Color bottom) {   // multiply the letters' colour
        Change(gradientTop, top);
        Change(gradientBottom, bottom);
    }

    // As printed, right at once after the text was set.
    Vec2 PrintedSize();
    const TextLayout& Layout();
    Vec2 Align() const;   // 0, 0 left and bottom to 1, 1 right and top
    void SetSize(int newWidth, int newHeight) override;

    // The colours that a running highlight will restore.
    std::optional<Color> PreHiColor, PreHiEffectColor;

    void OnCreated() override;

protected:
    void Fill(std::vector<Vertex>& out) override;
    const Texture* UsedTexture() const override;

private:
    template <class T> void Change(T& field, const T& value) {
        if (field == value) return;
        Widget::Change(field, value);
        arranged = false;
        FollowText();
    }
    void FollowText();   // the box takes the text's size where it should

    std::string text;
    Ptr<Font> font;
    float fontSize = 22;
    Vec2 spacing{0};
    eTextAlign alignment = eTextAlign::Automatic;
    eTextOverflow overflow = eTextOverflow::Shrink;
    eTextEffect effect = eTextEffect::None;
    Color effectColor = Color::BLACK;
    Vec2 effectDistance{1};
    Color gradientTop, gradientBottom;
    int maxLines = 0;
    bool markup = false, upperCase = false;
    int intValue1 = INT_MIN, intValue2 = INT_MIN;   // nothing yet

    TextLayout layout;
    bool arranged = false;
};
