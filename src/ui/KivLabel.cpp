#include "ui/KivLabel.hpp"
#include "content/KivLoc.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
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

void KivLabel::SetToken(std::string_view value) {
    if (token == value) return;
    token = value;
    usesLocalization = true;
    LocalizeNow();
}

void KivLabel::LocalizeNow() {
    if (usesLocalization && !token.empty()) SetText(KivLoc::GetTextPT(token));
}

void KivLabel::SetColorId(int id) {
    style.colorId = id;
    UpdateStyle();
}
void KivLabel::SetStrokeId(int id) {
    style.strokeId = id;
    UpdateStyle();
}
void KivLabel::SetSizeId(int id) {
    style.sizeId = id;
    UpdateStyle();
}
void KivLabel::SetStyle(const KivUILabelStyle& value) {
    style = value;
    UpdateStyle();
}

template <class T> static bool IsMissing(const T* entry, const char* kind, int id) {
    if (!entry)
        Log::Error("[KivUIStyle] ==> SetStyleNew --> " + std::string(kind) + " == null  none found for id " +
                   std::to_string(id));
    return !entry;
}

// Languages whose script the display font lacks are written with another one.
bool KivLabel::WantsDynamicFont() const {
    return alwaysUseDynamicFont || (KivLoc::UsesDynamicFont() && !neverUseDynamicFont);
}

void KivLabel::UpdateStyle() {
    if (style == KivUILabelStyle{}) return UseDynamicFont(WantsDynamicFont());   // the look is the template's
    const KivUIStyle& tables = KivUI::Styles();
    const auto* font = tables.GetLabelFont(alwaysUseDynamicFont ? ALWAYS_DYNAMIC_FONT : style.fontId);
    const auto* size = tables.GetLabelSize(style.sizeId);
    const auto* color = tables.GetLabelColor(style.colorId);
    const auto* stroke = tables.GetLabelStrokeColor(style.strokeId);
    if (IsMissing(font, "font", style.fontId) || IsMissing(size, "size", style.sizeId) ||
        IsMissing(color, "color", style.colorId) || IsMissing(stroke, "stroke", style.strokeId))
        return;

    Label& l = label();
    l.SetFontSize(float(size->size));
    l.SetColor(color->color);
    if (l.PreHiColor) l.PreHiColor = color->color;   // what a running highlight will restore
    if (font->id != 0 && (font->font || font->dynamicFont)) UseDynamicFont(WantsDynamicFont());
    l.SetSpacing(font->spacing);
    if (stroke->id != 0 && font->allowsStrokes) {
        l.SetEffect(eTextEffect::Outline, stroke->color, size->strokeSize);
        if (l.PreHiEffectColor) l.PreHiEffectColor = stroke->color;
    } else
        l.SetEffect(eTextEffect::None, l.EffectColor(), size->strokeSize);
    l.SetMarkup(useBBCode);
}

void KivLabel::UseDynamicFont(bool use) {
    if (!templateFont) templateFont = label().GetFont();
    const KivUIStyle& tables = KivUI::Styles();
    const bool english = KivLoc::currentLanguage == eKivLocLanguage::English;
    const auto* font = tables.GetLabelFont(!use                              ? style.fontId
                                           : alwaysUseDynamicFont && english ? ALWAYS_DYNAMIC_FONT
                                                                             : DYNAMIC_FONT);
    if (font && (font->font || font->dynamicFont))
        label().SetFont(!use && font->font ? font->font : font->dynamicFont);
    else
        label().SetFont(templateFont);
}

void KivLabel::NeverUseDynamicFont() {
    neverUseDynamicFont = true;
    UseDynamicFont(false);
}

void KivLabel::LanguageChanged() {
    LocalizeNow();
    UpdateStyle();
}

void KivLabel::Receive(std::string_view message) {
    if (message == "LocalizeNow") LocalizeNow();
}
