/*
 * Draws the health above a unit, or above a dummy of the tutorial, and moves along with it.
 * SetUnit or SetTutorialUnit binds the bar, and from then on Tick or TickTutorial has to be called
 * with the time that has passed. Both place the bar and hand over to RefreshBar, which fills it
 * and finds damage by comparing the health with that of the call before. SetArmorTime takes in the
 * ratio of the second bar, which Tick then slides in or out.
 */
#include "battle_hud/CmpHpBar.hpp"
#include "battle/UnitAvatar.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/WidgetExtensions.hpp"

KV_RECORD(HpBarDummy, Component)
KV_RECORD(CmpHpBar, KivCmp, HpBar_Widget, Bg_Sprite, BehindFill_Sprite, Fill_Sprite, LevelBG_Sprite,
          ArmorTimeFill_Sprite, Rank_Label, Crown_Transform, Selected_Transform, ArmorTime_Widget)

constexpr Vec3 HIDDEN_ARMOR_TIME_POS{-9.2f, -9.2f, 0};
constexpr float HIDE_ARMOR_WAIT = 0.5f;   // seconds after the effect has ended
constexpr float ARMOR_SLIDE_SECONDS = 0.15f, ARMOR_ARRIVED = 0.1f;
constexpr Vec3 DUMMY_OFFSET{0, 0.4f, 0};   // in the interface's world
constexpr int DEPTHS = 11;                 // of the parts of a bar, in its template

Ref<CmpHpBar> CmpHpBar::Spawn(const Ref<Transform>& parent) {
    const auto bar = ObjFromPrefab<CmpHpBar>(parent);
    if (!bar) return {};
    bar->ShowSelected(false);
    bar->showingArmorRatio = bar->hideArmorWait = bar->depleteBarV = 0;
    bar->armorTimeV = Vec3(0);
    bar->ArmorTime_Widget->transform->SetLocalPosition(HIDDEN_ARMOR_TIME_POS);
    // It has to start invisible here, because TickArmorTime changes the alpha only while the bar
    // is on its way, and at the hidden place it already rests.
    bar->ArmorTime_Widget->SetAlpha(0);
    Reset(bar->HpBar_Widget->transform);
    return bar;
}

void CmpHpBar::SetUnit(const Ref<UnitAvatar>& followed) {
    const GameDef& tuning = GameDefinition();
    unit = followed;
    Follow(unit->ourUnit ? tuning.ourTroopHpBarColors : tuning.theirTroopHpBarColors, unit->healthPercent,
           unit->lastHealth, unit->IsHero());
    Tick(0);
}

void CmpHpBar::SetTutorialUnit(const Ref<HpBarDummy>& dummy) {
    tutorialUnit = dummy;
    Follow(GameDefinition().theirTroopHpBarColors, dummy->hpPercent, dummy->health, false);
    Rank_Label->SetNumber(1);
    TickTutorial(0);
}

void CmpHpBar::Follow(const BarColors& newColors, float healthPercent, float health, bool isHero) {
    const GameDef& tuning = GameDefinition();
    colors = &newColors;
    // Both begin at the present health, so that the first refresh of a unit does not take the
    // difference from an earlier value for damage.
    lastHPPercent = healthPercent;
    lastHp = health;
    Bg_Sprite->SetColor(colors->bg);
    BehindFill_Sprite->SetColor(colors->behindFill);
    BehindFill_Sprite->SetFillAmount(healthPercent);
    // The side is told by address, not by value: newColors must be one of the sets in the tuning
    // itself, as a copy would get the red tag.
    LevelBG_Sprite->SetSprite(colors == &tuning.ourTroopHpBarColors ? "LevelTag_Blue" : "LevelTag_Red");
    SetActiveTo(Crown_Transform, isHero);
    SetScale(transform, isHero ? tuning.heroHpBarSize : 1);
}

void CmpHpBar::Tick(float dt) {
    if (!unit) return;
    Rank_Label->SetNumber(unit->level);
    const Vec3 place = unit->SPN_Position();
    const Vec2 offset = unit->HpBarOffset() + Vec2(0, place.z * unit->unitDef->hpBarPerspectiveRatio);
    transform->SetPosition(KivUICoordinates::WorldToUI(place + Vec3(offset, 0)));
    RefreshBar(dt, unit->healthPercent, lastHPPercent, unit->lastHealth,
               unit->IsHero() ? std::optional(unit->targetHealthPercent) : std::nullopt);
    TickArmorTime(dt);
}

void CmpHpBar::TickTutorial(float dt) {
    if (!tutorialUnit) return;
    transform->SetPosition(KivUICoordinates::WorldToUI(tutorialUnit->transform->Position()) + DUMMY_OFFSET);
    // A dummy keeps its last percentage itself, so lastHPPercent plays no part here; lastHp is
    // used for both kinds.
    RefreshBar(dt, tutorialUnit->hpPercent, tutorialUnit->lastHpPercent, tutorialUnit->health, {});
}

void CmpHpBar::RefreshBar(float dt, float percent, float& lastPercent, float health,
                          std::optional<float> behindTarget) {
    const GameDef& tuning = GameDefinition();
    accumTime += dt;
    HpBar_Widget->SetAlpha(percent < 1 ? 1 : 0);
    Fill_Sprite->SetFillAmount(percent);
    // For a hero the fill behind moves towards the unit's target percentage, with twice the
    // smoothing. For others it follows the fill in front.
    if (behindTarget)
        WidgetExtensions::SmoothFillTo(BehindFill_Sprite, *behindTarget, depleteBarV,
                                       2 * tuning.hpBarDepleteSmoothing);
    else
        WidgetExtensions::SmoothFillMatch(Fill_Sprite, BehindFill_Sprite, depleteBarV,
                                          tuning.hpBarDepleteSmoothing);
    const float damage = std::exchange(lastHp, health) - health;
    // A fall from 500 to 380 is a damage of 120, while healing makes it negative. The percentage
    // can also fall without damage, when the maximum grows. The exchange must stay on the left of
    // the "or": on the right it would be skipped after damage, and lastPercent would be out of
    // date.
    if (percent < std::exchange(lastPercent, percent) || damage > 0) ShowDamage(damage);
    Fill_Sprite->SetColor(percent <= tuning.hpLowGlowPercent ? Pulse(colors->fill, tuning.hpLowColor)
                                                             : colors->fill);
}

// Only the inner part shakes: the whole must stay free to follow its unit.
void CmpHpBar::ShowDamage(float damage) {
    const GameDef& tuning = GameDefinition();
    WidgetEffects::Highlight(Fill_Sprite, tuning.onDamageHpBarHighlight);
    const float strength = KivMath::Share(damage, tuning.minTroopDmgHpShake, tuning.maxTroopDmgHpShake);
    // Every hit flashes, but only one above the minimum shakes the bar: with limits of 50 and 250,
    // a damage of 150 gives a strength of 0.5, and one of 50 gives none.
    if (strength <= 0) return;
    const Ref<Transform>& bar = HpBar_Widget->transform;
    shake = GAME::Shake(bar, tuning.onTroopHpBarShake, strength);
    KivCR::Pop(bar, tuning.troopHpBarBulgeTime, strength * tuning.maxTroopHpBarBulge);
}

Color CmpHpBar::Pulse(Color color, Color towards) const {
    // The mix swings between 0 and 0.5, so the colour goes halfway at most. The alpha is that of
    // the health fill, even when the colour is meant for the armour bar.
    Color mix = Lerp(color, towards, KivMath::PingPong(accumTime * GameDefinition().hpLowPulseSpeed, 0.5f));
    mix.a = Fill_Sprite->Alpha();
    return mix;
}

void CmpHpBar::SetArmorTime(float ratio) {
    // Only the step from some time left to none starts the wait; further calls with 0 do not
    // prolong it. The fill keeps its last amount, so the bar does not look empty while it waits
    // and leaves.
    if (showingArmorRatio > 0 && ratio <= 0) hideArmorWait = HIDE_ARMOR_WAIT;
    showingArmorRatio = ratio;
    if (ratio > 0) ArmorTimeFill_Sprite->SetFillAmount(ratio);
}

// It fades as it slides away.
void CmpHpBar::TickArmorTime(float dt) {
    const GameDef& tuning = GameDefinition();
    hideArmorWait -= dt;
    const bool showing = showingArmorRatio > 0;
    const Vec3 target = showing || hideArmorWait > 0 ? Vec3(0) : HIDDEN_ARMOR_TIME_POS;
    Vec3 place = ArmorTime_Widget->transform->LocalPosition();
    if (glm::distance(place, target) > ARMOR_ARRIVED) {
        place = SmoothDamp(place, target, armorTimeV, ARMOR_SLIDE_SECONDS, dt);
        ArmorTime_Widget->transform->SetLocalPosition(place);
        // The alpha runs from 0 at x = -8.2 to 1 at x = -1, with 0.5 at -4.6. Both ends lie inside
        // the path, because the movement stops up to ARMOR_ARRIVED short of its target.
        ArmorTime_Widget->SetAlpha(KivMath::Share(place.x, HIDDEN_ARMOR_TIME_POS.x + 1, -1));
    }
    if (!showing) return;
    ArmorTimeFill_Sprite->SetColor(showingArmorRatio <= tuning.shieldLowGlowPercent
                                       ? Pulse(colors->shieldColor, tuning.shieldLowColor)
                                       : colors->shieldColor);
}

void CmpHpBar::SetHpBarDepth(int& next) {
    // Each bar takes a block of its own, so parts of two bars do not mix: from 20 it moves next to
    // 31.
    SetDepthOffset(next);
    next += DEPTHS;
}

void CmpHpBar::ShowSelected(bool show) {
    if (SetActiveTo(Selected_Transform, show) && show) KivCR::Pop(Selected_Transform, 0.2f, 0.6f);
}

void CmpHpBar::Destroy() {
    // The shake and the highlight work on parts of this bar, so they end before it goes.
    RoutineHost::StopCR(shake);
    WidgetEffects::ClearHighlight(Fill_Sprite);
    unit = {};
    tutorialUnit = {};
    KivCmp::Destroy();
}
