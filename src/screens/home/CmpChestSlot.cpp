/*
 * Shows one place for a chest and animates what has changed in it. SetContent takes the chest and
 * works out whether it is new, the same one with newer data, or gone; Refresh must follow, as it
 * sets up the view and starts SyncCR when the shown crowns lag behind. SyncCR plays the arrival,
 * counts the crowns up and finally turns the slot to ready. It moves currentProgress on only after
 * the count, so a count that was stopped starts again from the old number.
 */
#include "screens/home/CmpChestSlot.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/UITooltip.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(CmpChestSlot, KivCmp, CollectContainer_Transform, ActiveContainer_Transform,
          NoChestContainer_Transform, ChestIcon_Sprite, Fill_Sprite, FillEffect_Sprite, Crown_Sprite,
          FillLabel_Label, ArenaLabel_Label, NoChestLabel_Label, CollectButtonBg_KivButton,
          ActiveContainerButton_KivButton, NoChestContainerButton_KivButton, ChestIcon_KivButton,
          ChestIcon_RaritySparkles)

constexpr const char* NO_BREAK_SPACE = "\u00A0";

Ref<CmpChestSlot> CmpChestSlot::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpChestSlot>(parent);
}

void CmpChestSlot::OnFirstSpawn() {
    CollectButtonBg_KivButton->clickCallback = [this] { OpenClicked(); };
    // The icon stays visible on a ready chest while the filling container is hidden, so it needs
    // the callback too.
    ActiveContainerButton_KivButton->clickCallback =
        ChestIcon_KivButton->clickCallback = [this] { ActiveClicked(); };
    NoChestContainerButton_KivButton->clickCallback = [this] { NoChestClicked(); };
}

void CmpChestSlot::ActiveClicked() {
    if (chest && HubTakesTaps())
        KivUI::Queue<PopupChestInfo>(
            ChestInfoContent{.inst = chest, .showPurchaseButton = !PlayerManager::InTrainingArena()});
}

void CmpChestSlot::NoChestClicked() {
    KivAudio::PlaySound(eSoundFXType::UI_MenuNochest);
    ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("ui_empty_chest_click"),
                                               transform->Position());
}

void CmpChestSlot::OpenClicked() {
    if (HubIsMoving()) return;
    // Played before the checks below, so a tap is heard even when the chest cannot be opened at
    // the moment.
    KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    if (Morvane::instance->State() == ApplicationState::MainScreen && !InnerScreenHome::InNetworkCall() &&
        !TutorialManager::InScriptedBattle())
        InnerScreenHome::instance->CollectChestSlotOfIndex(
            currentSlotIndex, [slot = transform](auto& collected) {
                // Captures the transform and not the slot, so it reads none of the slot's fields,
                // which may belong to another chest by the time it runs.
                FlashAll(slot, GameDefinition().fullFlashHighlight);
                PlayerDataMediator::OpenChest(collected, nullptr);
            });
}

eRarityType CmpChestSlot::Rarity() const {
    // An empty slot or an unknown definition counts as Common, so callers need no check of their
    // own.
    const auto def = chest ? KivDefinition::LookupDefinition<ChestDef>(chest->chestDefId) : nullptr;
    return def ? def->rarity : eRarityType::Common;
}

void CmpChestSlot::SetContent(const Ptr<ChestInst>& newChest, bool initialInit) {
    const bool isNew = newChest && newChest != chest;
    // A different object with the same id is the same chest with newer data. An id of -1
    // identifies nothing, so two such chests count as different ones.
    const bool isSameChest = isNew && chest && chest->id != -1 && chest->id == newChest->id;
    chest = newChest;
    if (!isSameChest) {   // the same one goes on counting from what it showed
        // Passing the very same object again also comes through here: it is not new, so an arrival
        // still waiting is dropped, the scale returns to 1 and currentProgress stays.
        doNewChestEffect = isNew && !initialInit;
        // On the first fill a chest with 4 crowns shows 4 at once; one that arrives later starts
        // at 0 and counts up to 4.
        if (isNew) currentProgress = initialInit ? newChest->progress : 0;
        transform->SetLocalScale(Vec3(doNewChestEffect ? 0 : 1));   // also when an arrival was not played yet
        // Clears the label and bar of the previous chest, which would otherwise be seen while the
        // new one grows in.
        if (isNew && currentProgress == 0) SetProgress(0, newChest->goal, false);
    }
    RefreshSparkles();
    if (KivPlatform::IsTooltipON())
        UITooltipReceiverEX::SetTooltipEX(ChestIcon_KivButton->object,
                                          chest && chest->Def() ? chest->Def()->GetTooltip() : "");
}

void CmpChestSlot::RefreshSparkles() {
    // Sparkles wait until the arrival has begun, since the slot is scaled to 0 before that.
    // ArriveCR calls this again.
    if (chest && !doNewChestEffect)
        ChestIcon_RaritySparkles->Show(Rarity(), [] { return !KivUI::IsShowingPopup(); });
    else
        ChestIcon_RaritySparkles->Hide();
}

void CmpChestSlot::Refresh(float effectDelay) {
    SetActiveTo(ChestIcon_Sprite, bool(chest));
    SetActiveTo(NoChestContainer_Transform, !chest);
    SetActiveTo(ArenaLabel_Label, bool(chest));
    if (!chest) {
        GAME::StopCR(effectCR);   // it would go on with a chest that is gone
        SetActiveTo(CollectContainer_Transform, false);
        SetActiveTo(ActiveContainer_Transform, false);
        // Counts the wins until a chest lands here: with one chest held, index 1 needs 1 win and
        // index 2 needs 2. The lower bound of 1 covers an index below the number of chests.
        const int wins = std::max(currentSlotIndex - int(PlayerManager::Chests().size()) + 1, 1);
        NoChestLabel_Label->SetText(Formatted(
            KivLoc::GetText(wins < 2 ? "ui_chest_win_unlock" : "ui_chest_wins_unlock"), {TextOf(wins)}));
        return;
    }
    const auto def = KivDefinition::LookupDefinition<ChestDef>(chest->chestDefId);
    const eRarityType rarity = Rarity();
    ChestIcon_Sprite->SetSprite(def ? def->icon : "");
    // Without an entry for the rarity both bars keep their present sprite.
    if (const auto* bar = GameDefinition().GetProgressBarForRarity(rarity)) {
        Fill_Sprite->SetSprite(bar->spriteName);
        FillEffect_Sprite->SetSprite(bar->spriteName);
    }
    // The colour tag closes before the dash, so it covers the rarity alone. The spaces inside the
    // tier text do not break, which keeps that text on one line.
    ArenaLabel_Label->SetText(Formatted("[{0}]{1}[-] - {2}", RGBAHex(GameDefinition().GetRarityColor(rarity)),
                                        ItemRarityText(rarity),
                                        Replaced(ChestTierText(chest->tier), " ", NO_BREAK_SPACE)));

    // Goes by the crowns shown, not by those the chest has. With 7 shown, 10 held and a goal of
    // 10, the slot still looks as if it were filling, and BecomeReady switches it after the count.
    const bool isReady = currentProgress >= chest->goal;
    SetActiveTo(CollectContainer_Transform, isReady);
    SetActiveTo(ActiveContainer_Transform, !isReady);
    // A ready chest has nothing left to count unless its arrival is still to be played.
    if (isReady && !doNewChestEffect) return;
    // A count from an earlier call would write to the same label and bar as the new one.
    GAME::StopCR(effectCR);
    if (currentProgress != chest->progress || doNewChestEffect)
        effectCR = GAME::RunCR(SyncCR(effectDelay));
    else
        SetProgress(float(currentProgress), chest->goal, false);
}

void CmpChestSlot::SetProgress(float progress, int goal, bool playEffect) {
    // The count passes fractions but the label shows whole crowns: 3.2 and 3.6 both read 3.
    // Comparing the text makes the label pop once for a new number instead of on each frame.
    const std::string before = FillLabel_Label->GetText();
    FillLabel_Label->SetNumber2(int(progress), goal);
    if (playEffect && FillLabel_Label->GetText() != before) GAME::FlashAndPop(FillLabel_Label);
    // A goal of 0 gives a full bar and avoids the division.
    const float share = goal > 0 ? progress / float(goal) : 1;
    Fill_Sprite->SetFillAmount(share);
    FillEffect_Sprite->SetFillAmount(share);

    const GameDef& look = GameDefinition();
    // Either the crowns that can still be earned would fill the chest, such as 6 shown plus 4
    // energy for a goal of 10, or the bar has passed a set percentage. The first rule reads
    // currentProgress, which stands still during a count, and not the parameter.
    const bool isNearlyFull = look.useEffectIfCanObtain
                                  ? currentProgress + PlayerManager::CrownEnergy() >= goal
                                  : share * 100 >= look.chestProgEffectPercent;
    SetActiveTo(FillEffect_Sprite, isNearlyFull);
}

Routine CmpChestSlot::SyncCR(float effectDelay) {
    if (effectDelay > 0) co_yield Seconds{effectDelay};
    // Cleared before ArriveCR runs, because RefreshSparkles inside it keeps the sparkles hidden
    // while the flag is set.
    if (std::exchange(doNewChestEffect, false)) co_yield ArriveCR();
    const Routine count = KivCR::FloatCounter(
        [self = Ref(this), told = currentProgress](float value) mutable {
            if (self && self->chest) self->ShowCrowns(value, told);
        },
        float(currentProgress), float(chest->progress), GameDefinition().chestProgSyncTime);
    co_yield count;
    // SetContent can have taken the chest away during the count.
    if (!chest) co_return;
    // Has to come before SetProgress, whose rule for the glow reads it.
    currentProgress = chest->progress;
    SetProgress(float(currentProgress), chest->goal, false);
    if (currentProgress >= chest->goal) BecomeReady();
}

Routine CmpChestSlot::ArriveCR() {
    const GameDef& look = GameDefinition();
    KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
    co_yield KivCR::Scale(transform, Vec3(0), Vec3(1), look.chestScaleAwayTime,
                          KivUI::curves().hugeOverShoot);
    // Read after the scaling, because the icon's position can shift while its parent grows.
    const Vec2 place(ChestIcon_Sprite->transform->Position());
    // Three rarities get a burst of their own; the rest arrive with sound and scaling alone.
    switch (Rarity()) {
    case eRarityType::Epic: CmpParticleEffect::Spawn(look.epicChestExplosion, place); break;
    case eRarityType::Legendary: CmpParticleEffect::Spawn(look.legChestExplosion, place); break;
    case eRarityType::Heroic: CmpParticleEffect::Spawn(look.heroChestPoof, place); break;
    default: break;
    }
    RefreshSparkles();
    // In a tutorial or under a popup the tip is not requested at all, which leaves it for a later
    // arrival.
    if (!TutorialManager::InAnyTutorial() && !KivUI::IsShowingPopup())
        TipTours::ShowOnce(SeenFlag::FirstNonTrainingChest, {{"chest", {transform}}});
}

// A frame of the count, with a "+1" for each crown that is coming.
void CmpChestSlot::ShowCrowns(float progress, int& told) {
    SetProgress(progress, chest->goal, true);
    // The crown that the count is heading for, capped at what the chest has. From 3 to 5, the
    // first frame gives 4, reaching 4 gives 5, and the end stays at 5: two announcements for two
    // crowns.
    const int coming = std::min(int(progress) + 1, chest->progress);
    // `told` cannot go down, and the old value decides. If a slow frame skips a crown, the jump
    // gets a single "+1".
    if (std::exchange(told, std::max(coming, told)) >= coming) return;
    GAME::TextEffectUI("+1", Crown_Sprite->transform->Position(), GameDefinition().increasedValEffect);
    KivAudio::PlaySound(eSoundFXType::MatchCrown);
    GAME::FlashAndPop(Crown_Sprite);
}

void CmpChestSlot::BecomeReady() {
    const GameDef& look = GameDefinition();
    if (const auto* poof = look.GetRarityChestPoof(Rarity()))
        CmpParticleEffect::Spawn(*poof, Vec2(ChestIcon_Sprite->transform->Position()));
    GAME::FlashAndPop(ChestIcon_Sprite);
    KivAudio::PlaySound(eSoundFXType::BountyChestReward);
    // The same switch that Refresh makes for a ready chest, repeated here because Refresh ran
    // before the count was over.
    SetActiveTo(CollectContainer_Transform, true);
    SetActiveTo(ActiveContainer_Transform, false);
    FlashAll(CollectContainer_Transform, look.fullFlashHighlight);
}
