/*
 * Keeps a text with its form and paint, and turns them into quads for the widget. A change made
 * through the setters here clears arranged, and Layout works the places out again when next asked.
 * FollowText then fits the box to the printed size in the two resizing modes.
 */
#include "engine/ui/Label.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/text/Font.hpp"
#include "engine/text/GlyphAtlas.hpp"
#include "engine/ui/UIRoot.hpp"

KV_ENUM(eTextAlign, Automatic, Left, Center, Right)
KV_ENUM(eTextOverflow, Shrink, Clamp, Resize, ResizeHeight)
KV_ENUM(eTextEffect, None, Shadow, Outline)
KV_RECORD(Label, Widget, text, font, fontSize, spacing, alignment, overflow, effect, effectColor,
          effectDistance, gradientTop, gradientBottom, maxLines, markup, upperCase)

std::function<std::string(double)> Label::ToHMSTimeLeftStringFn = [](double seconds) {
    return std::to_string(int(seconds));
};
std::function<std::string(int)> Label::ToCommaStringFn = [](int value) { return std::to_string(value); };

void Label::SetText(std::string_view value) {
    if (text == value) return;
    text = value;
    arranged = false;
    MarkChanged();
    FollowText();
}

void Label::SetNumber(int value) {
    if (std::exchange(intValue1, value) != value) SetText(std::to_string(value));
}

void Label::SetComma(int value) {
    if (std::exchange(intValue1, value) != value) SetText(ToCommaStringFn(value));
}

void Label::SetNumber2(int current, int total) {
    if (current == intValue1 && total == intValue2) return;
    intValue1 = current;
    intValue2 = total;
    SetText(std::to_string(current) + "/" + std::to_string(total));
}

void Label::SetTime(double seconds) {
    // Fractions are dropped before comparing: 12.9 and then 12.1 are both 12, so the second call
    // makes no new text.
    const int whole = int(seconds);
    if (std::exchange(intValue1, whole) != whole) SetText(ToHMSTimeLeftStringFn(seconds));
}

void Label::SetEffect(eTextEffect newEffect, Color newColor, Vec2 distance) {
    Change(effect, newEffect);
    Change(effectColor, newColor);
    Change(effectDistance, distance);
}

const TextLayout& Label::Layout() {
    if (arranged) return layout;
    arranged = true;
    layout.Set(text, {font, fontSize, spacing, {width, height}, overflow, maxLines, markup, upperCase});
    return layout;
}

Vec2 Label::PrintedSize() { return Layout().Size(); }

void Label::FollowText() {
    if (overflow != eTextOverflow::Resize && overflow != eTextOverflow::ResizeHeight) return;
    const Vec2 printed = glm::ceil(PrintedSize());
    // Goes past the override below, which would throw away the layout just measured and measure
    // again.
    Widget::SetSize(overflow == eTextOverflow::Resize ? int(printed.x) : width, int(printed.y));
}

void Label::SetSize(int newWidth, int newHeight) {
    if (newWidth == width && newHeight == height) return;
    arranged = false;
    Widget::SetSize(newWidth, newHeight);
    // Resize replaces the size just set by the printed one; ResizeHeight keeps the width and
    // replaces the height.
    FollowText();
}

void Label::OnCreated() {
    Widget::OnCreated();
    FollowText();
}

Vec2 Label::Align() const {
    const Vec2 pivot = Pivot();
    // In the order of eTextAlign, whose value is the index; Automatic takes the pivot's share.
    const float shares[] = {pivot.x, 0, 0.5f, 1};
    return {shares[int(alignment)], pivot.y};
}

const Texture* Label::UsedTexture() const { return font ? &GlyphAtlas::Picture() : nullptr; }

void Label::Fill(std::vector<Vertex>& out) {
    if (!font || text.empty()) return;
    // The colour carries its own alpha, so that is divided out of the final one: 0.4 with a colour
    // alpha of 0.5 leaves 0.8. The lower bound avoids dividing by zero.
    const TextPaint paint{color,
                          gradientTop,
                          gradientBottom,
                          effect,
                          effectColor,
                          effectDistance,
                          FinalAlpha() / std::max(color.a, 0.0001f)};
    const float pixelsPerUnit =
        UIRoot::current ? float(Screen::Height()) / UIRoot::current->ActiveHeight() : 1;
    // Layout() must come first: it brings the places up to date for the direct use of layout
    // below. Each quad has four vertices.
    out.resize(size_t(Layout().QuadCount(paint)) * 4);
    layout.Fill(out, paint, LocalBox(), Align(), pixelsPerUnit);
}
