/*
 * Fills the home page: chest slots, crown progress, the way into battle, and the arena panel in
 * its training or trophy form. OnAwake binds the scene's children and sets the button handlers,
 * and Init then draws everything from the player's data. Chest changes go through UpdateChests,
 * which hands out the chests before it refreshes the slots. Texts are looked up when they are set,
 * so a change of language draws the arena and the slots again.
 */
#include "hub/InnerScreenHome.hpp"
#include "battle_hud/PopupVersus.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/CmpChestSlot.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(InnerScreenHome, UIInnerScreen, PlayButton_KivButton, ArenaBackground_KivButton, CrownContainer_Transform,
          TrainingContainer_Transform, TrophyContainer_Transform, CrownProgressLabel_Label, ArenaNameLabel_Label, LeagueLabel_Label,
          TrophyLabel_Label, ChestDescLabel_Label, ArenaIcon_Sprite, TrophyFill_Sprite, TrainingBar1_Sprite, TrainingBar2_Sprite,
          TrainingMatch1_Sprite, TrainingMatch2_Sprite, TrainingMatch3_Sprite, TrainingCheck1_Transform, TrainingCheck2_Transform,
          TrainingCheck3_Transform, ChestGrid_Grid)

void InnerScreenHome::OnAwake() {
    instance = this;
    // Has to come before the handlers are set, because the button references are used right after
    // it.
    BindChildren(*object, *this);
    PlayButton_KivButton->clickCallback = [this] { OnPlayButtonClicked(); };
    ArenaBackground_KivButton->clickCallback = [this] { OnArenaClicked(); };
}

void InnerScreenHome::Init(bool initialInit) {
    UIInnerScreen::Init(initialInit);
    ScreenMain::ShowMainHudElements();
    UpdateChests(1, initialInit);
    RefreshCrownEnergy();
    SetInitialArenaComponent();
    // Set last, when each part of the page has been filled once.
    initialized = true;
}

// The slots are made on the first call and used again afterwards, which lets each one remember
// what progress it has shown. Making them anew would lose the starting point of their counting.
void InnerScreenHome::UpdateChests(float effectDelay, bool initialInit) {
    const auto& chests = PlayerManager::playerData->chests;
    if (chestSlots.empty()) {
        for (int i = 0; i < PlayerManager::MAX_CHEST_SLOTS; ++i) {
            chestSlots.push_back(CmpChestSlot::Spawn(ChestGrid_Grid->transform));
            // Given right after spawning, since the loop below finds each slot's chest by this
            // index.
            chestSlots.back()->currentSlotIndex = i;
        }
        // Laid out once, after the last slot has been added.
        ChestGrid_Grid->Reposition();
    }
    for (const auto& slot : chestSlots) {
        const auto place = size_t(slot->currentSlotIndex);
        // Slots past the end of the list get null and show themselves empty: with 2 chests, those
        // with index 0 and 1 are filled. Chests beyond MAX_CHEST_SLOTS have no slot to appear in.
        slot->SetContent(place < chests.size() ? chests[place] : nullptr, initialInit);
    }
    ChestDescLabel_Label->SetText(KivLoc::GetText(chests.empty() ? "ui_no_chests" : "ui_has_chests"));
    RefreshChests(effectDelay);
}

// Draws the slots again with the chests they already have; use UpdateChests when the list itself
// has changed.
void InnerScreenHome::RefreshChests(float effectDelay) {
    for (const auto& slot : chestSlots) slot->Refresh(effectDelay);
}

void InnerScreenHome::RefreshCrownEnergy() {
    const auto [current, total] = PlayerManager::GetCrownProgress();
    CrownProgressLabel_Label->SetNumber2(current, total);
}

// Asked anew at each tick, so the crowns appear and vanish without anyone having to report a
// change in energy or arena.
void InnerScreenHome::Tick(float dt) {
    UIInnerScreen::Tick(dt);
    SetActiveTo(CrownContainer_Transform, PlayerManager::CrownEnergy() >= 1 && !PlayerManager::InTrainingArena());
}

// A press while a popup is showing is dropped, so repeated presses don't line up several battles.
void InnerScreenHome::OnPlayButtonClicked() {
    if (Morvane::instance->inPopupCrazyLand || KivUI::IsShowingPopup()) return;
    KivAudio::PlaySound(eSoundFXType::UI_PlayButtonFanfare);
    KivUI::Queue<PopupVersus>();
}

// During training the reason is shown at the arena icon, even while pages move. After it, the tap
// counts only when nothing is in transition.
void InnerScreenHome::OnArenaClicked() {
    if (PlayerManager::InTrainingArena())
        ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("arena_unlocks_after_training"), ArenaIcon_Sprite->transform->Position());
    else if (ScreenMain::instance->NOT_IN_TRANSITION()) ScreenMain::ComingSoonPopup();
}

// A delay of 0 lets a slot that still has to count start at once.
void InnerScreenHome::OnLanguageChanged() {
    SetInitialArenaComponent();
    RefreshChests(0);
}

// Despite its name this also runs on a change of language, so it must set both forms of the panel
// completely each time.
void InnerScreenHome::SetInitialArenaComponent() {
    const bool training = PlayerManager::InTrainingArena();
    bool isHighest = false;
    const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(PlayerManager::ArenaTier(), &isHighest);
    // Without a definition for the tier the panel keeps what it showed before.
    if (!arena) return;
    ArenaNameLabel_Label->SetText(arena->Name());
    LeagueLabel_Label->SetText(arena->FullLeagueName());
    ArenaIcon_Sprite->SetSprite(arena->SmallIconName());
    SetActiveTo(TrainingContainer_Transform, training);
    SetActiveTo(TrophyContainer_Transform, !training);
    if (training) {
        const int won = PlayerManager::playerData->trainingBattlesWon;
        // Marks a match as won when the total has reached its number: with 2 won, the first two
        // markers, checks and bars are full and the third marker stays empty.
        const auto mark = [won](int match, const Ref<Sprite>& marker, const Ref<Transform>& check, const Ref<Sprite>& bar) {
            marker->SetSprite(won >= match ? "Icon_TrainingFull" : "Icon_TrainingEmpty");
            SetActiveTo(check, won >= match);
            if (bar) bar->SetFillAmount(won >= match ? 1 : 0);
        };
        mark(1, TrainingMatch1_Sprite, TrainingCheck1_Transform, TrainingBar1_Sprite);
        mark(2, TrainingMatch2_Sprite, TrainingCheck2_Transform, TrainingBar2_Sprite);
        // The third match has no bar, so it passes an empty reference that the helper skips.
        mark(3, TrainingMatch3_Sprite, TrainingCheck3_Transform, {});
        return;
    }
    const auto next = DefManager::arenaDefs->GetArenaForTierNumber(PlayerManager::ArenaTier() + 1);
    const std::string trophies = ToCommaString(PlayerManager::Trophies());
    // Both conditions matter: the lookup may return an arena although the current one is reported
    // as the highest.
    const bool hasNext = next && !isHighest;
    TrophyLabel_Label->SetText(hasNext ? trophies + "/" + ToCommaString(next->trophyUpperLimit) : trophies);
    // Measured from the lower limit of this arena to the upper limit of the next. With limits of
    // 400 and 800, a player with 500 trophies sees "500/800" and a bar at 100 / 400 = 0.25. In the
    // highest arena the bar is full and the label has the trophies alone.
    TrophyFill_Sprite->SetFillAmount(hasNext ? float(PlayerManager::Trophies() - arena->trophyLowerLimit) /
                                                   float(next->trophyUpperLimit - arena->trophyLowerLimit)
                                             : 1);
}
