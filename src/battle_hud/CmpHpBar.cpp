#include "battle_hud/CmpHpBar.hpp"
#include "battle/UnitAvatar.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/WidgetExtensions.hpp"

KV_RECORD(CmpHpBar, KivCmp, CmpHpBar_Widget, BehindFill_Sprite, Fill_Sprite, LevelTag_Sprite,
          ArmorTimeFill_Sprite, LevelLabel_Label, ArmorTime_Transform, Crown_Transform)

constexpr float HIDE_ARMOR_WAIT = 0.5f;   // seconds after the effect has ended
constexpr int DEPTHS = 8;                 // of the parts of a bar, in its template

static const BarColors& ColorsOf(const UnitAvatar& unit) {
    const GameDef& tuning = GameDefinition();
    return unit.ourUnit ? tuning.ourTroopHpBarColors : tuning.theirTroopHpBarColors;
}

Ref<CmpHpBar> CmpHpBar::Spawn(const Ref<Transform>& parent, const Ref<UnitAvatar>& unit) {
    const auto bar = ObjFromPrefab<CmpHpBar>(parent);
    if (!bar) return {};
    bar->unit = unit;
    bar->lastHp = unit->lastHealth;
    bar->armorTime = bar->hideArmorWait = 0;
    bar->LevelTag_Sprite->SetSprite(unit->ourUnit ? "LevelTag_Blue" : "LevelTag_Red");
    bar->LevelLabel_Label->SetNumber(unit->level);
    bar->BehindFill_Sprite->SetColor(ColorsOf(*unit).behindFill);
    bar->BehindFill_Sprite->SetFillAmount(unit->healthPercent);
    SetActiveTo(bar->Crown_Transform, unit->IsHero());
    bar->transform->SetLocalScale(Vec3(unit->IsHero() ? GameDefinition().heroHpBarSize : 1));
    bar->Tick(0);
    return bar;
}

void CmpHpBar::Tick(float dt) {
    const GameDef& tuning = GameDefinition();
    const float health = unit->healthPercent;
    accumTime += dt;
    CmpHpBar_Widget->SetAlpha(health < 1 || unit->IsHero() ? 1 : 0);
    Fill_Sprite->SetFillAmount(health);
    WidgetExtensions::SmoothFillMatch(Fill_Sprite, BehindFill_Sprite, behindVelocity,
                                      tuning.hpBarDepleteSmoothing);
    const Vec3 place = unit->SPN_Position();
    const Vec2 offset = unit->HpBarOffset() + Vec2(0, place.z * unit->unitDef->hpBarPerspectiveRatio);
    transform->SetPosition(KivUICoordinates::WorldToUI(place + Vec3(offset, 0)));
    ShowDamage(std::exchange(lastHp, unit->lastHealth) - unit->lastHealth);

    const BarColors& colors = ColorsOf(*unit);
    const float wave = std::abs(std::fmod(accumTime * tuning.hpLowPulseSpeed, 1.0f) - 0.5f);
    Fill_Sprite->SetColor(health <= tuning.hpLowGlowPercent ? Lerp(colors.fill, tuning.hpLowColor, wave)
                                                            : colors.fill);
    hideArmorWait -= dt;
    SetActiveTo(ArmorTime_Transform, armorTime > 0 || hideArmorWait > 0);
    ArmorTimeFill_Sprite->SetFillAmount(armorTime);
}

void CmpHpBar::ShowDamage(float damage) {
    if (damage <= 0) return;
    const GameDef& tuning = GameDefinition();
    highlight = WidgetEffects::Highlight(Fill_Sprite, tuning.onDamageHpBarHighlight);
    const float strength = Clamp01((damage - tuning.minTroopDmgHpShake) /
                                   (tuning.maxTroopDmgHpShake - tuning.minTroopDmgHpShake));
    if (strength <= 0) return;
    transform->SetLocalRotation(Quat(1, 0, 0, 0));
    GAME::Shake(transform, tuning.onTroopHpBarShake, strength);
}

void CmpHpBar::SetArmorTime(float timeLeft) {
    if (armorTime > 0 && timeLeft <= 0) hideArmorWait = HIDE_ARMOR_WAIT;
    armorTime = timeLeft;
}

void CmpHpBar::SetHpBarDepth(int& next) {
    SetDepthOffset(next);
    next += DEPTHS;
}

void CmpHpBar::Destroy() {
    RoutineHost::StopCR(highlight);
    WidgetEffects::ClearHighlight(Fill_Sprite);
    unit = {};
    KivCmp::Destroy();
}
