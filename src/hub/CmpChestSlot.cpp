/*
 * Shows one chest slot in three states: empty, counting towards its goal, or ready to collect.
 * SetContent takes the chest and chooses where the count starts; Refresh then draws the slot and
 * starts SyncCR when there is something to animate. currentProgress is what the player has been
 * shown and chest->progress is the real value, and the gap between them drives the animation. Call
 * SetContent before Refresh, and set currentSlotIndex before an empty slot is refreshed.
 */
#include "hub/CmpChestSlot.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/Formatted.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpChestSlot, KivCmp, CollectContainer_Transform, ActiveContainer_Transform, NoChestContainer_Transform, ChestIcon_Sprite,
          Fill_Sprite, FillLabel_Label, ArenaLabel_Label, NoChestLabel_Label, CollectButtonBg_KivButton, ActiveContainerButton_KivButton,
          NoChestContainerButton_KivButton)

enum { UI_MenuNochest = 2033, PlayerLevelupExplosion = 2055, MatchCrown = 2062, BountyChestReward = 2087 };

Ref<CmpChestSlot> CmpChestSlot::Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpChestSlot>(parent); }

void CmpChestSlot::OnFirstSpawn() {
    CollectButtonBg_KivButton->clickCallback = ActiveContainerButton_KivButton->clickCallback = [] {
        if (ScreenMain::instance->NOT_IN_TRANSITION()) ScreenMain::ComingSoonPopup();
    };
    // The handler keeps a bare pointer to this slot, so the button must not be clickable after the
    // slot is gone.
    NoChestContainerButton_KivButton->clickCallback = [this] {
        KivAudio::PlaySound(UI_MenuNochest);
        ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("ui_empty_chest_click"), transform->Position());
    };
}

// Tells three cases apart: the same object again, a new record of the chest already shown, and a
// different chest. For the second, currentProgress stays: a slot that showed 3 and gets a record
// with 5 counts from 3 to 5.
void CmpChestSlot::SetContent(const Ptr<ChestInst>& newChest, bool initialInit) {
    const bool isNew = newChest && newChest != chest;
    // An id of -1 doesn't identify a chest, so two records that both carry it count as different
    // chests.
    const bool isSameChest = isNew && chest && chest->id != -1 && chest->id == newChest->id;
    chest = newChest;
    if (isSameChest) return;   // goes on counting from what it showed
    doNewChestEffect = isNew && !initialInit;
    if (!isNew) return;
    // On the first filling the slot starts at the real progress and has nothing to count. A chest
    // that arrives later starts at 0 and counts up in view.
    currentProgress = initialInit ? newChest->progress : 0;
    // Hidden by its scale until SyncCR lets it grow, so a pending effect has to lead to that
    // routine.
    if (doNewChestEffect) transform->SetLocalScale(Vec3(0));
    if (currentProgress == 0) SetProgress(0, newChest->goal, false);
}

void CmpChestSlot::Refresh(float effectDelay) {
    SetActiveTo(ChestIcon_Sprite, bool(chest));
    SetActiveTo(NoChestContainer_Transform, !chest);
    SetActiveTo(ArenaLabel_Label, bool(chest));
    if (!chest) {
        SetActiveTo(CollectContainer_Transform, false);
        SetActiveTo(ActiveContainer_Transform, false);
        // Counts from the first free slot: with 2 chests, the slot with index 2 asks for 1 win and
        // the one with index 3 for 2 wins. Below 2 the singular text is used.
        const int wins = currentSlotIndex - int(PlayerManager::playerData->chests.size()) + 1;
        NoChestLabel_Label->SetText(Formatted(KivLoc::GetText(wins < 2 ? "ui_chest_win_unlock" : "ui_chest_wins_unlock"), {TextOf(wins)}));
        return;
    }
    // A chest whose definition isn't found is treated as Common. A rarity without a bar of its own
    // leaves the fill sprite as it was.
    const auto def = KivDefinition::LookupDefinition<ChestDef>(chest->chestDefId);
    const eRarityType rarity = def ? def->rarity : eRarityType::Common;
    ChestIcon_Sprite->SetSprite(def ? def->icon : "");
    if (const auto* bar = Morvane::GameDefinition().GetProgressBarForRarity(rarity)) Fill_Sprite->SetSprite(bar->spriteName);
    const std::string tier = chest->tier == 0 ? KivLoc::GetText("training_arena_tier_number")
                                              : KivLocSubStringToken{"{LEVEL}", std::to_string(chest->tier)}.Replace(KivLoc::GetText("generic_level"));
    // The rarity is clamped to 0 to 4 before it picks a colour, so a value outside that range
    // can't read past those entries. The bracketed colour code opens the tinted part and [-]
    // closes it before the tier.
    ArenaLabel_Label->SetText(std::string("[") + Colors::HEX_Rarity[size_t(std::clamp(int(rarity), 0, 4))] + "]" + LocalizedName(rarity) + "[-] - " + tier);

    // Judged by the shown progress, not the real one. With 3 shown, 5 reached and a goal of 5, the
    // slot still counts as active, and SyncCR turns it to collecting when the count arrives.
    const bool isReady = currentProgress >= chest->goal;
    SetActiveTo(CollectContainer_Transform, isReady);
    SetActiveTo(ActiveContainer_Transform, !isReady);
    if (isReady && !doNewChestEffect) return;
    // A running count is stopped first, since two would write to the same label and bar.
    GAME::StopCR(effectCR);
    if (currentProgress != chest->progress || doNewChestEffect) effectCR = GAME::RunCR(SyncCR(effectDelay));
    else SetProgress(float(currentProgress), chest->goal, false);
}

// The text before and after is compared so that the label pops on whole steps: going from 2.3 to
// 2.9 shows 2 both times and stays quiet. A goal of 0 or less gives a full bar and avoids the
// division.
void CmpChestSlot::SetProgress(float progress, int goal, bool playEffect) {
    const std::string before = FillLabel_Label->GetText();
    FillLabel_Label->SetNumber2(int(progress), goal);
    if (playEffect && FillLabel_Label->GetText() != before) GAME::FlashAndPop(FillLabel_Label);
    Fill_Sprite->SetFillAmount(goal > 0 ? progress / float(goal) : 1);
}

Routine CmpChestSlot::SyncCR(float effectDelay) {
    if (effectDelay > 0) co_yield Seconds{effectDelay};
    // Cleared as it is read, so the next Refresh doesn't play the arrival again.
    if (std::exchange(doNewChestEffect, false)) {
        KivAudio::PlaySound(PlayerLevelupExplosion);
        co_yield KivCR::Scale(transform, Vec3(0), Vec3(1), Morvane::GameDefinition().chestScaleAwayTime, KivUI::curves().hugeOverShoot);
    }
    // Start and end are fixed here, while the goal is read from the current chest at each step.
    // The last whole number is remembered, so the sound plays once per change and not once per
    // frame.
    const Routine count = KivCR::FloatCounter(
        [self = Ref(this), last = currentProgress](float value) mutable {
            self->SetProgress(value, self->chest->goal, true);
            if (std::exchange(last, int(value)) != int(value)) KivAudio::PlaySound(MatchCrown);
        },
        float(currentProgress), float(chest->progress), Morvane::GameDefinition().chestProgSyncTime);
    co_yield count;
    // Set only after the count has ended. If the routine is stopped halfway, the next one starts
    // from the old value again.
    currentProgress = chest->progress;
    SetProgress(float(currentProgress), chest->goal, false);
    // Short of the goal there is no celebration, and the slot stays in its active state.
    if (currentProgress < chest->goal) co_return;
    GAME::FlashAndPop(ChestIcon_Sprite);
    KivAudio::PlaySound(BountyChestReward);
    SetActiveTo(CollectContainer_Transform, true);
    SetActiveTo(ActiveContainer_Transform, false);
}
