/*
 * Fades a blurred backdrop in and out. BlurCR moves blurAmount over the time in the UI settings,
 * and UIBlur hands each change to the material. Spawn leaves the backdrop hidden until BlurCR or
 * Enable shows it.
 */
#include "ui/CmpBlur.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(UIBlur, Component, blurAmount)
KV_RECORD(CmpBlur, KivCmp, CmpBlur_Transform, CmpBlur_UIBlur, CmpBlur_Sprite)

std::vector<Ref<CmpBlur>> CmpBlur::activeBlurs;

void UIBlur::Update() {
    const auto sprite = GetComponent<Sprite>();
    // lastVal starts at -1, so a first amount of 0 is still written. While the sprite or material
    // is missing it stays as it was, and the next update tries again.
    if (!sprite || !sprite->material || blurAmount == lastVal) return;
    static const int property = PropertyId("_BlurAmount");
    sprite->material->properties.Set(property, blurAmount);
    lastVal = blurAmount;
}

Ref<CmpBlur> CmpBlur::Spawn(const Ref<Transform>& parent, int depth) {
    const auto blur = ObjFromPrefab<CmpBlur>(parent);
    if (!blur) return {};
    SetActiveTo(blur->CmpBlur_Transform, false);
    blur->CmpBlur_UIBlur->blurAmount = 0;
    blur->CmpBlur_Sprite->SetDepth(depth);
    return blur;
}

// Each backdrop has its own strength, so each needs its own material.
void CmpBlur::OnFirstSpawn() { CmpBlur_Sprite->material = Ptr<Material>::Make("Backdrop"); }

Routine CmpBlur::BlurCR(bool on) {
    // Needed for the way out too, as the backdrop must be visible while it fades. It stays enabled
    // at strength 0 until Enable(false) or Destroy.
    Enable(true);
    const KivUISettings& settings = *KivUI::CurrentSettings();
    const float full = settings.blurAmount;
    co_yield KivCR::FloatCounter([self = Ref(this)](float amount) { self->SetBlurAmount(amount); },
                                 on ? 0 : full, on ? full : 0, settings.blurTime,
                                 on ? settings.curves.transIn : settings.curves.transOut);
}

void CmpBlur::Enable(bool on) {
    if (!CmpBlur_Transform) return;
    SetActiveTo(CmpBlur_Transform, on);
    if (on)
        activeBlurs.push_back(this);
    else if (const auto place = std::ranges::find(activeBlurs, Ref(this)); place != activeBlurs.end())
        activeBlurs.erase(place);
}

void CmpBlur::SetBlurAmount(float amount) { CmpBlur_UIBlur->blurAmount = amount; }

void CmpBlur::Destroy() {
    // Must come before the base class destroys the component, as it still uses the transform and
    // leaves the list.
    Enable(false);
    KivCmp::Destroy();
}
