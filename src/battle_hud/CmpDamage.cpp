#include "battle_hud/CmpDamage.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "core/Formatted.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUICoordinates.hpp"

KV_RECORD(CmpDamage, KivCmp, CmpDamage_Widget, amount_Label, Icon_Sprite)

constexpr int LOWEST_DEPTH = 100;   // above health bars; greater amounts lie above smaller ones

void CmpDamage::ShowDamage(const Ref<Transform>& unit, float amount, bool ours) {
    Show(unit, GameDefinition().defaultDamageNumbers, amount, ours, "-");
}
void CmpDamage::ShowHealed(const Ref<Transform>& unit, float amount, bool ours) {
    Show(unit, GameDefinition().healNumbers, amount, ours, "+");
}
void CmpDamage::ShowMana(const Ref<Transform>& unit, float amount) {
    Show(unit, GameDefinition().manaNumbers, std::ceil(2 * amount) / 2, true, "+");
}

void CmpDamage::Show(const Ref<Transform>& unit, const DamageNumberConfig& config, float amount, bool ours,
                     const char* prefix) {
    const auto number = ScreenGame::instance ? ObjFromPrefab<CmpDamage>(ScreenGame::instance->HealthBars())
                                             : Ref<CmpDamage>();
    if (!number) return;
    currentCmps.push_back(number);
    const float size = Clamp01((amount - config.minDmgNumber) / (config.maxDmgNumber - config.minDmgNumber));
    Label& label = *number->amount_Label;
    label.SetText(Formatted("{0}{1}", prefix, amount));
    label.SetColor(ours ? Lerp(config.color1Min, config.color1Max, size)
                        : Lerp(config.color2Min, config.color2Max, size));
    label.SetDepth(LOWEST_DEPTH + int(amount));

    SetActiveTo(number->Icon_Sprite, !config.iconName.empty());
    number->Icon_Sprite->SetSprite(config.iconName);
    const float side = config.iconRight ? 1.0f : -1.0f;
    const float away = (float(label.Width()) + float(number->Icon_Sprite->Width()) * config.iconScale) / 2;
    number->Icon_Sprite->transform->SetLocalPosition(Vec3(side * away, 0, 0) + Vec3(config.iconOffset, 0));
    number->Icon_Sprite->transform->SetLocalScale(Vec3(config.iconScale));

    number->transform->SetLocalEuler(
        {0, 0, Random::shared.Range(-config.randomZRotation, config.randomZRotation)});
    number->effect = RoutineHost::StartCR(number->ShowNumberEffectCR(unit, config, size));
    GAME::Shake(number->transform, config.shakeStart);
}

// Stays on the unit for a moment, then rises from where that is.
Routine CmpDamage::ShowNumberEffectCR(Ref<Transform> unit, const DamageNumberConfig& config, float size) {
    const float delay = Lerp(config.moveStartDelayMin, config.moveStartDelayMax, size),
                life = Lerp(config.lifeTimeMin, config.lifeTimeMax, size),
                up = Lerp(config.upAmountMin, config.upAmountMax, size),
                finalScale = Lerp(config.minScale, config.maxScale, size);
    Vec3 anchor = unit->Position();
    for (float since = 0; since < delay + life; since += RoutineHost::dt) {
        if (unit && since < delay) anchor = unit->Position();
        const float rise = std::max(since - delay, 0.0f) / life;
        const Vec3 place = KivUICoordinates::WorldToUI(anchor + Vec3(config.positionOffset, 0));
        transform->SetPosition(place);
        transform->SetLocalPosition(transform->LocalPosition() +
                                    transform->LocalRotation() * Vec3(0, up * config.moveCurve.At(rise), 0));
        const float growth =
            config.scaleInTime > 0 ? config.scaleCurve.At(Clamp01(since / config.scaleInTime)) : 1;
        transform->SetLocalScale(Vec3(std::max(LerpUnclamped(config.minScale, finalScale, growth), 0.0f)));
        const float fadeIn = config.fadeInTime > 0 ? Clamp01(since / config.fadeInTime) : 1;
        CmpDamage_Widget->SetAlpha(fadeIn * (config.fadeOutOnMove ? 1 - config.fadeOutCurve.At(rise) : 1));
        co_yield NextFrame{};
    }
    Destroy();
}

void CmpDamage::CleanupAllCurrent() {
    while (!currentCmps.empty()) {
        const auto last = currentCmps.back();
        currentCmps.pop_back();
        if (last) last->Destroy();
    }
}

void CmpDamage::Destroy() {
    RoutineHost::StopCR(effect);
    std::erase(currentCmps, Ref(this));
    KivCmp::Destroy();
}
