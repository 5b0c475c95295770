/*
 * Shows an ability's icon, cooldown and ready light, and turns a tap into an order to the game.
 * SetContent binds the button to shared ability data, which Tick reads on every call to set the
 * shade, the number and the light. Clicked sends the slot and plays the tap animation, but leaves
 * cooldown and canUse to whoever updates that data. The tutorial methods write canUse themselves
 * and send nothing. TickFtue separately measures how long a usable ability is left alone before
 * the pointer appears.
 */
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle/Game.hpp"
#include "battle_hud/MatchEvaluator.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivPlatform.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivButton.hpp"
#include "ui/UITooltip.hpp"

KV_RECORD(CmpAbilityButton, HudButton, Container_Transform, Body_Transform, AbilitySprite_Sprite,
          AbilitySpriteDisabled_Sprite, CooldownShade_Sprite, Container_KivButton, CooldownLabel_Label,
          ButtonAnim_SkeletonAnimation)

constexpr int ULTIMATE_SLOT = 2;
constexpr float ULTIMATE_SCALE = 1.25f;
constexpr Vec3 ULTIMATE_PLACE{11, 10, 0};   // in its cell: it grows away from its neighbour and the edge

void CmpAbilityButton::OnFirstSpawn() {
    // Gathered once from below the container, for ShowReady to flash together.
    effects = Container_Transform->object->GetComponentsInChildren<Widget>();
    fingerRest = 1;
}

void CmpAbilityButton::SetContent(const Ptr<RuvududoAbilityButtonData>& data) {
    Initialize(
        Container_KivButton, [this] { Clicked(); }, "Ability", data->slotIndex);
    // The data is shared, so later changes to it reach Tick without another SetContent.
    abilityButtonData = data;
    // May find nothing. The icons are then empty, there is no tooltip, and Tick and Clicked return
    // early.
    abilityDef = KivDefinition::LookupDefinition<AbilityDef>(data->abilityDefId);
    // Otherwise a reused button could announce the end of the previous ability's cooldown.
    wasOnCooldown = false;
    SetLocked(false);
    const bool isUltimate = data->slotIndex == ULTIMATE_SLOT;
    // Size and place are set for ordinary slots as well, because the button may have held the
    // ultimate before.
    SetScale(Body_Transform, isUltimate ? ULTIMATE_SCALE : 1);
    Body_Transform->SetLocalPosition(isUltimate ? ULTIMATE_PLACE : Vec3(0));
    AbilitySprite_Sprite->SetSprite(abilityDef ? abilityDef->uiAbilityIcon : "");
    AbilitySpriteDisabled_Sprite->SetSprite(abilityDef ? abilityDef->uiAbilityIconDisabled : "");
    if (abilityDef && KivPlatform::IsTooltipON())
        SetTooltip(
            button->object, AbilitySprite_Sprite,
            {.Type = eTooltipType::HudAbility, .Title = abilityDef->Name(), .Desc = abilityDef->Desc()});
}

void CmpAbilityButton::Tick(float dt) {
    InputCmp.Tick(dt);
    if (!abilityButtonData || !abilityDef) return;
    RuvududoAbilityButtonData& data = *abilityButtonData;
    const bool cools = data.cooldown > 0;
    // True just on the tick where the cooldown reaches zero: with 0.02 on the last tick and 0 now,
    // the exchange returns true and cools is false.
    if (std::exchange(wasOnCooldown, cools) && !cools)
        ShowReady(data.slotIndex == ULTIMATE_SLOT ? "UltimateReady_Alt" : "Ready");
    // The share of the icon that is covered. With 3 of 12 seconds left it is 0.25; without a
    // cooldown it is 0 when usable and 1 when something else forbids the use.
    const float fill = !cools         ? (data.canUse ? 0 : 1)
                       : data.lerping ? data.LerpPercent(dt, *abilityDef)
                                      : Clamp01(data.cooldown / abilityDef->coolDown);
    AbilitySpriteDisabled_Sprite->SetFillAmount(fill);
    CooldownShade_Sprite->SetFillAmount(fill);
    SetActiveTo(CooldownLabel_Label, cools);
    // Rounded up, so that 0.4 seconds still reads 1 and a cooling ability doesn't show 0.
    if (cools) CooldownLabel_Label->SetNumber(int(std::ceil(data.cooldown)));
    // The light goes on looping, but is seen only behind what can be used.
    const TrackEntryPtr& light = ButtonAnim_SkeletonAnimation->State().Current(0);
    // A track that doesn't loop is the tap animation. It stays visible although the ability has
    // just begun to cool, while the looping ready light is hidden then.
    SetActiveTo(ButtonAnim_SkeletonAnimation, fill == 0 || (light && !light->loop));
}

void CmpAbilityButton::ShowReady(const char* animation) {
    ButtonAnim_SkeletonAnimation->State().Set(0, animation, true);
    WidgetEffects::HighlightClick(effects);
}

void CmpAbilityButton::ShowTap() {
    KivAudio::PlaySound(eSoundFXType::UI_Ability_Button);
    // Played once; Tick tells it from the ready light by its loop flag.
    ButtonAnim_SkeletonAnimation->State().Set(0, "Tap", false);
}

void CmpAbilityButton::Clicked() {
    if (!abilityButtonData || !abilityDef || !Game::instance) return;
    if (!abilityButtonData->canUse) {
        KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
        return;
    }
    Game& game = *Game::instance;
    // A card that is still waiting for its target gives way to the ability.
    game.CancelTargettedSpell();
    MatchEvaluator::Report(MatchEvaluationAction::UsedSkill, 1);
    game.SendAbilityData(abilityButtonData->slotIndex);
    ShowTap();
    game.usedAbility = true;
    GameDefinition().inGameTips.abilityReady.ResetConditional();
    if (abilityDef->vibrateController && App::input)
        App::input->VibrateController(abilityDef->vibrationIntensity, abilityDef->vibrationDuration);
    TutorialShowPointer(false);
    // Starts below zero, so the pointer needs one second more than the limit after a use: with a
    // limit of 5 it comes after 6 usable seconds.
    currentTutorialTipTimer = -1;
    ++currentTutorialUseCount;
}

void CmpAbilityButton::Cleanup() {
    ButtonAnim_SkeletonAnimation->State().SetEmpty(0);
    HudButton::Cleanup();
}

void CmpAbilityButton::TutorialActivate() {
    // Needs SetContent first, as the data is used without a test. The same holds for
    // TutorialClicked.
    abilityButtonData->canUse = true;
    ShowReady("Ready");
}

void CmpAbilityButton::TutorialClicked() {
    button->ButtonBulge();
    // With no cooldown running, this makes Tick cover the icon fully.
    abilityButtonData->canUse = false;
    ShowTap();
}

void CmpAbilityButton::SetLocked(bool locked) {
    tutorialLocked = locked;
    SetActiveTo(Container_Transform, !locked);
    ShowLock(locked);
}

void CmpAbilityButton::SetFtueTipData(const TutorialBattleTips& tipData, int battleNumber) {
    if (tipData.abilityDefId == abilityButtonData->abilityDefId) {
        // Keeps the address, so the tip data has to outlive its use here.
        tutorialTipData = &tipData;
        currentTutorialTipTimer = 0;
        currentTutorialUseCount = 0;
    }
    // Done for every slot, whether the tip is about it or not. Slot 2 is locked in battles 0 and 1
    // and opens from battle 2.
    SetLocked(battleNumber < abilityButtonData->slotIndex);
}

// The finger comes when the ability has been left unused for a while, and stays away while it cannot be used.
void CmpAbilityButton::TickFtue(float dt) {
    if (!tutorialTipData || tapFingerCR || currentTutorialUseCount >= tutorialTipData->abilityNumUses) return;
    if (!abilityButtonData->canUse) return TutorialShowPointer(false);
    if (abilityButtonData->cooldown != 0) return;
    // Time spent cooling or unusable isn't counted, since the method has returned before this. The
    // timer stops growing once it reaches the limit.
    if (currentTutorialTipTimer < tutorialTipData->abilityUseTimeLimit) currentTutorialTipTimer += dt;
    if (currentTutorialTipTimer >= tutorialTipData->abilityUseTimeLimit) TutorialShowPointer(true);
}
