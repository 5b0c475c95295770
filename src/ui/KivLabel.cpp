/*
 * Puts text and a look on the Label of the same object. A token goes through KivLoc to become the
 * text, and the ids in the style are looked up in the tables of KivUI::Styles() to become colour,
 * size, outline and font. LanguageChanged runs both halves, text first, and is also what OnCreated
 * calls. The single setters change one id and its property, while UpdateStyle applies the whole
 * style and leaves the choice of font to the two UseDynamicFont methods.
 */
#include "ui/KivLabel.hpp"
#include "content/KivLoc.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/text/Font.hpp"
#include "engine/ui/Label.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(KivUILabelStyle, void, fontId, colorId, sizeId, strokeId)
KV_RECORD(KivLabel, Component, token, usesLocalization, useBBCode, neverUseDynamicFont, alwaysUseDynamicFont,
          style)

// Entries of the font table that hold the fonts for scripts that the others lack.
constexpr int DYNAMIC_FONT = 3, ALWAYS_DYNAMIC_FONT = 4;

Label& KivLabel::label() {
    if (!cachedLabel) cachedLabel = GetComponent<Label>();
    return *cachedLabel;
}

const std::string& KivLabel::text() { return label().GetText(); }
void KivLabel::SetText(std::string_view value) { label().SetText(value); }

// A token equal to the present one changes nothing, not even usesLocalization.
void KivLabel::SetToken(std::string_view value) {
    if (token == value) return;
    token = value;
    // Must be set before LocalizeNow, which does nothing without it.
    usesLocalization = true;
    LocalizeNow();
}

// With an empty token the label keeps the text it has.
void KivLabel::LocalizeNow() {
    if (usesLocalization && !token.empty()) SetText(KivLoc::GetTextPT(token));
}

// Logs and returns true for a null entry. The setters ask this before they write, so an unknown id
// leaves both the style and the label as they were.
template <class T> static bool IsMissing(const T* entry, const char* kind, int id) {
    if (!entry)
        Log::Error("[KivUIStyle] ==> SetStyleNew --> " + std::string(kind) + " == null  none found for id " +
                   std::to_string(id));
    return !entry;
}

void KivLabel::SetColorId(int id) {
    const auto* color = KivUI::Styles().GetLabelColor(id);
    if (IsMissing(color, "color", id)) return;
    style.colorId = id;
    label().SetColor(color->color);
    if (label().PreHiColor) label().PreHiColor = color->color;   // what a running highlight will restore
}

// An outline that is there keeps its width.
void KivLabel::SetStrokeId(int id) {
    const KivUIStyle& tables = KivUI::Styles();
    const auto* stroke = tables.GetLabelStrokeColor(id);
    if (IsMissing(stroke, "stroke", id)) return;
    style.strokeId = id;
    Label& l = label();
    // Id 0 takes the outline away but keeps its colour and distance. The table needs an entry 0 as
    // well, since the lookup above comes first.
    if (id == 0) return l.SetEffect(eTextEffect::None, l.EffectColor(), l.EffectDistance());
    const auto* size = tables.GetLabelSize(style.sizeId);
    // Only a label without an outline takes the width from its size entry, so a new size id should
    // be set before the stroke. A missing size is no error here: the present distance stays.
    const bool isNew = l.Effect() != eTextEffect::Outline && size;
    l.SetEffect(eTextEffect::Outline, stroke->color, isNew ? size->strokeSize : l.EffectDistance());
    if (l.PreHiEffectColor) l.PreHiEffectColor = stroke->color;
}

void KivLabel::SetSizeId(int id) {
    const auto* size = KivUI::Styles().GetLabelSize(id);
    if (IsMissing(size, "size", id)) return;
    style.sizeId = id;
    label().SetFontSize(float(size->size));
}

// The ids are stored before they are checked, so unlike in the single setters they stay even when
// UpdateStyle finds no entry for one.
void KivLabel::SetStyle(const KivUILabelStyle& value) {
    style = value;
    UpdateStyle();
}

// Languages whose script the display font lacks are written with another one.
bool KivLabel::WantsDynamicFont() const {
    return alwaysUseDynamicFont || (KivLoc::UsesDynamicFont() && !neverUseDynamicFont);
}

// Font id 0 means a partial style: only ids other than 0 are applied, and markup is turned on but
// not off. With any other font id all four entries are needed, those with id 0 included.
void KivLabel::UpdateStyle() {
    if (style.fontId == 0) {   // the look is the template's, but for what the style names
        if (style.colorId != 0) SetColorId(style.colorId);
        if (style.sizeId != 0) SetSizeId(style.sizeId);
        if (style.strokeId != 0) SetStrokeId(style.strokeId);
        if (useBBCode) label().SetMarkup(true);
        return UseDynamicFont(WantsDynamicFont());
    }
    const KivUIStyle& tables = KivUI::Styles();
    const auto* font = tables.GetLabelFont(alwaysUseDynamicFont ? ALWAYS_DYNAMIC_FONT : style.fontId);
    const auto* size = tables.GetLabelSize(style.sizeId);
    const auto* color = tables.GetLabelColor(style.colorId);
    const auto* stroke = tables.GetLabelStrokeColor(style.strokeId);
    // All four are checked before the first write, so a missing entry can't leave the label with
    // half a style. The check stops at the first one missing, so one error is logged.
    if (IsMissing(font, "font", style.fontId) || IsMissing(size, "size", style.sizeId) ||
        IsMissing(color, "color", style.colorId) || IsMissing(stroke, "stroke", style.strokeId))
        return;

    Label& l = label();
    l.SetFontSize(float(size->size));
    l.SetColor(color->color);
    if (l.PreHiColor) l.PreHiColor = color->color;   // what a running highlight will restore
    if (font->id != 0 && (font->font || font->dynamicFont)) UseDynamicFont(WantsDynamicFont());
    l.SetSpacing(font->spacing);
    // An outline needs both a stroke id other than 0 and a font entry that allows strokes.
    if (stroke->id != 0 && font->allowsStrokes) {
        l.SetEffect(eTextEffect::Outline, stroke->color, size->strokeSize);
        if (l.PreHiEffectColor) l.PreHiEffectColor = stroke->color;
    } else {
        l.SetEffect(eTextEffect::None, l.EffectColor(), size->strokeSize);
    }
    l.SetMarkup(useBBCode);
}

void KivLabel::UseDynamicFont(bool use) {
    // Has to be read before a font is set below, or the template's own font could not be restored
    // when the tables offer none.
    if (!templateFont) templateFont = label().GetFont();
    const bool english = KivLoc::currentLanguage == eKivLocLanguage::English;
    // Entry 4 serves only a label with alwaysUseDynamicFont in English; in any other language the
    // same label takes entry 3.
    const int dynamicFontId = alwaysUseDynamicFont && english ? ALWAYS_DYNAMIC_FONT : DYNAMIC_FONT;
    if (!UseDynamicFont(label(), style, use, dynamicFontId)) label().SetFont(templateFont);
}

// Picks an entry, then one of its two fonts. Without `use` the entry is the style's own and its
// display font comes first. With `use` the entry is dynamicFontId, and its dynamicFont is taken
// unless the style's own entry has a display font or the label already shows the entry's. A
// display font that is missing falls back to dynamicFont.
bool KivLabel::UseDynamicFont(Label& label, const KivUILabelStyle& style, bool use, int dynamicFontId) {
    const KivUIStyle& tables = KivUI::Styles();
    const KivUILabelFont *own = tables.GetLabelFont(style.fontId),
                         *entry = use ? tables.GetLabelFont(dynamicFontId) : own;
    if (!entry) return false;
    const auto isNow = [&](const Ptr<Font>& font) {
        return font && label.GetFont() && label.GetFont()->Path() == font->Path();
    };
    const bool isDisplay = !use || (own && own->font) || isNow(entry->font);
    const Ptr<Font>& font = isDisplay && entry->font ? entry->font : entry->dynamicFont;
    if (font) label.SetFont(font);
    return bool(font);
}

void KivLabel::NeverUseDynamicFont() {
    neverUseDynamicFont = true;
    UseDynamicFont(false);
}

void KivLabel::LanguageChanged() {
    LocalizeNow();
    UpdateStyle();
}

// The strings must match what is broadcast: KivUI::LocalizationChanged sends "LocalizeNow", which
// renews the text and leaves the font alone.
void KivLabel::Receive(std::string_view message) {
    if (message == "LocalizeNow") LocalizeNow();
    if (message == "LanguageChanged") LanguageChanged();
}
