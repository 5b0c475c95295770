#include "ui/CmpSpinner.hpp"
#include "core/Formatted.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(CmpSpinner, KivCmp, CmpSpinner_Sprite)

constexpr float SPIN_RATE = 0.1f;   // seconds
constexpr int SPIN_FRAMES = 5;

Ref<CmpSpinner> CmpSpinner::Spawn(const Ref<Transform>& parent) {
    const auto spinner = ObjFromPrefab<CmpSpinner>(parent);
    if (!spinner) return {};
    spinner->active = false;
    spinner->sceneObject->SetActive(false);
    return spinner;
}

void CmpSpinner::SetActiveTo(bool show) {
    if (show == active) return;
    active = show;
    sceneObject->SetActive(show);
}

void CmpSpinner::SetDepth(int depth) { CmpSpinner_Sprite->SetDepth(depth); }

void CmpSpinner::Tick(float dt) {
    if (!active || (spinTime += dt) < SPIN_RATE) return;
    spinTime -= SPIN_RATE;
    frame = frame % SPIN_FRAMES + 1;
    CmpSpinner_Sprite->SetSprite(Formatted("MorvaneUI_LoadingSpinner_{0:D2}", frame));
}
