/*
 * Runs the season and quest steps of the home screen. The coroutines show a quest tip, leftover
 * season rewards or a new season, and end at once when nothing is due. Each clears its flag or
 * list as it reads it, so the same news is not shown twice. The plain functions bring the season
 * card up to date, and SyncCmpSeason empties the store of earned points as it does so.
 */
#include "screens/seasons/SeasonSteps.hpp"
#include "account/DevicePersistentData.hpp"
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/seasons/CmpQuest.hpp"
#include "screens/seasons/CmpSeason.hpp"
#include "screens/seasons/PopupSeasonCollectAll.hpp"
#include "screens/seasons/PopupSeasonStart.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"

Routine CheckForQuestDialogCR() {
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    // The exchange stands last in the condition, so a player still in the arena or a tutorial does
    // not use up the flag and can get the tip later.
    if (PlayerManager::InTrainingArena() || TutorialManager::InAnyTutorial() ||
        !PlayerManager::QuestsAvailable() || std::exchange(device.shownQuestDialog, true))
        co_return;
    device.Save();
    if (SeenFlags::HasSeen(SeenFlag::JustUnlockedQuests)) co_return;
    TipTours::ShowOnce(SeenFlag::JustUnlockedQuests,
                       {{"quest", {InnerScreenHome::instance->questComponent->Backing_Transform}}});
}

Routine CheckForEndOfSeasonCR() {
    if (PlayerManager::InTrainingArena()) co_return;
    // Taking the list leaves an empty one behind, so a second call can't book the same rewards
    // again.
    const auto ended = std::exchange(PlayerManager::playerData->unclaimedSeasonRewards, {});
    // Held in the coroutine's frame, and so until the last of the popups has gone.
    const BalancePause held;   // they fly when the player collects them
    // Booked for all the seasons before the first wait, so that the account does not depend on the
    // player closing each popup.
    for (const auto& season : ended) PlayerManager::ProcessRewardData(*season->rewardData);
    for (const auto& season : ended) {
        if (season->rewardData->rewards.empty() && season->rewardData->chestRewards.empty()) continue;
        co_yield UntilPlayerIsBack();
        const Signal gone = QueueMessage<PopupSeasonCollectAll>(SeasonCollectAllContent{season});
        co_yield gone;
    }
}

Routine CheckForNewSeasonCR() {
    // The arena is tested first, so the flag stays set for a later call.
    if (PlayerManager::InTrainingArena() || !std::exchange(LiveSeason().newSeason, false)) co_return;
    const Signal gone =
        QueueMessage<PopupSeasonStart>(SeasonStartContent{PlayerManager::playerData->seasonInst});
    co_yield gone;
}

Routine WaitForQuestCardCR() { co_yield InnerScreenHome::instance->questComponent->countUpCR; }

void SpawnSPFromMatch() {
    // With no points earned, only the challenges are refreshed.
    if (PlayerManager::playerData->spEarned > 0) SyncCmpSeason();
    InnerScreenHome::instance->seasonCmp->RefreshChallenges();
}

void SyncCmpSeason(int points) {
    const auto card = InnerScreenHome::instance->seasonCmp;
    // Adds the points stored so far to those given: 10 given and 30 stored are announced as 40.
    // The store is emptied even when seasons are not available, and nothing is shown then.
    points += std::exchange(PlayerManager::playerData->spEarned, 0);
    if (!PlayerManager::SeasonsAvailable()) return;
    // Started without waiting for it, so the text scrolls while the bars fill.
    GAME::RunCR(card->UpdateLevelBarsCR());
    ScreenOverlay::instance->ShowScrollingText(
        PlusMinusString(points) + " " + KivLoc::GetText("ui_common_sp"), card->SpTarget()->Position(),
        {.depth = 1000, .ignoreTransitions = true});
    card->RefreshChallenges();
}
