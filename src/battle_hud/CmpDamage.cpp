#include "battle_hud/CmpDamage.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"

KV_RECORD(CmpDamage, KivCmp, CmpDamage_Label)

constexpr float SECONDS = 0.8f, RISE = 70;   // units

void CmpDamage::Show(const Ref<Transform>& parent, Vec3 uiPosition, int damage) {
    const auto number = ObjFromPrefab<CmpDamage>(parent);
    if (!number) return;
    number->CmpDamage_Label->SetNumber(-damage);
    number->transform->SetPosition(uiPosition);
    RoutineHost::StartCR(number->RiseCR(number->transform->LocalPosition()));
}

Routine CmpDamage::RiseCR(Vec3 from) {
    for (float since = 0; since < SECONDS; since += RoutineHost::dt) {
        const float share = since / SECONDS;
        transform->SetLocalPosition(from + Vec3(0, RISE * share * (2 - share), 0));
        transform->SetLocalScale(Vec3(1 + 0.4f * std::max(1 - share * 6, 0.0f)));
        CmpDamage_Label->SetAlpha(std::min((1 - share) * 3, 1.0f));
        co_yield NextFrame{};
        if (!transform) co_return;   // the battle is over
    }
    Destroy();
}
