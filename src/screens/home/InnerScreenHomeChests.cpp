/*
 * Runs the chest column of the home page: sliding the side panels, taking a chest out of its slot,
 * opening all chests for hard currency, and trading a watched ad for crowns. Opening all goes from
 * the price through a confirmation to the server; the answer fills the slots on screen, hands over
 * the rewards and ends in ChestActionEnded. From the confirmation until then curChestServerAction
 * is set, which makes InNetworkCall turn other actions away. Slots are looked up by place through
 * SlotAt, because their order in the vector no longer matches the column once a chest has been
 * collected.
 */
#include "account/Ask.hpp"
#include "account/ChestRules.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/ChestServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/RewardedAdsConfig.hpp"
#include "engine/ui/Label.hpp"
#include "hub/App.hpp"
#include "hub/ClickShield.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/home/CmpChestSlot.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/store/StoreRequest.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/popups/PopupPurchaseConfirm.hpp"

constexpr float LOOK_SECONDS = 1;   // at the filled chests, before they are opened
constexpr float SLIDE_SECONDS = 0.2f;
constexpr float CHEST_CONTAINER_HIDDEN_X_OFFSET = 500;   // from the right edge, where its parent is
constexpr float SEASON_PANEL_HIDDEN_X_OFFSET = -280;     // from the left one

void InnerScreenHome::WireChestButtons() {
    SpeedUpButton_KivButton->clickCallback = [this] { OpenAllChests(); };
    WatchAdButton_KivButton->clickCallback = [this] { WatchAdForCrownsClicked(); };
    speedUpSpinner = CmpSpinner::Spawn(SpeedUpContainer_Transform);
    // Without ads RefreshWatchAdSection keeps the neighbouring container hidden, so this one takes
    // the middle.
    if (!KivPlatform::Instance().Ads_Supported())
        SpeedUpContainer_Transform->SetLocalPosition({0, SpeedUpContainer_Transform->LocalPosition().y, 0});
    // The places where the panels lie now are remembered as the ones to show them at, so this must
    // run before the first Slide moves them.
    chestPanel = {ChestContainer_Transform, ChestContainer_Transform->LocalPosition(),
                  CHEST_CONTAINER_HIDDEN_X_OFFSET};
    seasonPanel = {SeasonContainer_Transform, SeasonContainer_Transform->LocalPosition(),
                   SEASON_PANEL_HIDDEN_X_OFFSET};
}

void InnerScreenHome::SidePanel::Slide(bool in) {
    // Two moves at once would pull the same panel to different places. The new one starts from its
    // own end point and not from where the panel stands.
    GAME::StopCR(sliding);
    const Vec3 hidden(hiddenX, showing.y, 0);
    sliding = GAME::RunCR(KivCR::Move(panel, in ? hidden : showing, in ? showing : hidden, SLIDE_SECONDS,
                                      in ? KivUI::curves().transIn : KivUI::curves().transOut));
}

void InnerScreenHome::ShowChestSlots(bool show) {
    chestPanel.Slide(show);
    seasonPanel.Slide(show);
}

// Gives an empty Ref if no slot has that place. The callers here use the result without a test, so
// they must pass a place within the column.
Ref<CmpChestSlot> InnerScreenHome::SlotAt(int place) const {
    const auto found =
        std::ranges::find_if(chestSlots, [place](auto& slot) { return slot->currentSlotIndex == place; });
    return found == chestSlots.end() ? Ref<CmpChestSlot>() : *found;
}

// A chest that the server did not open comes back, and the hub is as it was before.
void InnerScreenHome::ChestActionEnded(bool changed) {
    speedUpSpinner->SetActiveTo(false);
    SetActiveTo(SpeedUpButton_KivButton, true);
    UpdateChests(0, !changed);   // one that comes back is not new
    if (changed) return;
    // A chest popup that closes to open its chest leaves the row of tabs hidden. If the server
    // then opens nothing, it has to be brought back here.
    ScreenMain::ShowMainHudElements();
    if (ScreenMain::instance->selected == eMainSelectionType::Home) ScreenMain::ShowNavButtons(true);
}

RoutineHandle
InnerScreenHome::CollectChestSlotOfIndex(int index, std::function<void(const Ptr<ChestInst>&)> onFinished) {
    return GAME::RunCR(CollectChestSlotOfIndexCR(index, std::move(onFinished)));
}

// The slot shrinks away, those below it move up, and it comes back empty as the last.
Routine InnerScreenHome::CollectChestSlotOfIndexCR(int index,
                                                   std::function<void(const Ptr<ChestInst>&)> onFinished) {
    const GameDef& look = GameDefinition();
    const Ref<CmpChestSlot> slot = SlotAt(index);
    // Kept apart, because the slot is emptied further down while the completion still needs to be
    // told which chest it was.
    const Ptr<ChestInst> chest = slot->chest;
    const int places = int(chestSlots.size());
    const auto moveTo = [&](const Ref<CmpChestSlot>& moved, int place) {
        return GAME::RunCR(KivCR::Move(moved->transform, moved->transform->LocalPosition(),
                                       finalChestPositions[size_t(place)], look.chestShiftUpTime,
                                       KivUI::curves().hugeOverShoot));
    };
    {
        const ClickShield shield;
        inChestSequence = true;
        GAME::StopCR(slot->effectCR);
        co_yield KivCR::Scale(slot->transform, Vec3(1), Vec3(0), look.chestScaleAwayTime,
                              KivUI::curves().transOut, true);
        // A number past the end keeps the places unique while the others move up. With 4 places
        // and index 1 this slot becomes 4, the slots at 2 and 3 become 1 and 2, and then it takes
        // 3. Given 3 at once, SlotAt(3) could find the wrong slot.
        slot->currentSlotIndex = places;
        slot->transform->SetLocalPosition(finalChestPositions.back());
        for (int place = index + 1; place < places; ++place) {
            const Ref<CmpChestSlot> lower = SlotAt(place);
            // The decrement gives both the new place and the target of the move. The move is not
            // waited for, only the short delay, so the slots follow each other in a wave.
            moveTo(lower, --lower->currentSlotIndex);
            co_yield Seconds{look.chestShiftUpDelayTime};
        }
        slot->currentSlotIndex = places - 1;
        slot->Show();
        slot->SetContent(nullptr, false);
        slot->Refresh(0);
        co_yield moveTo(slot, places - 1);
        inChestSequence = false;
    }
    // Called after the shield is gone and inChestSequence is down, so the completion may call
    // UpdateChests, which would do nothing before that.
    SafeInvoke(onFinished, chest);
}

void InnerScreenHome::RefreshOpenAllChestButton() {
    // Summed anew on each refresh and kept, since OpenAllChests uses the same number for the check
    // and for the popup. Chests at 12, 0 and 30 make 42; at a sum of 0 the button goes away.
    openAllChestCost = 0;
    for (const auto& chest : PlayerManager::playerData->chests) openAllChestCost += chest->CostToFill();
    SetActiveTo(SpeedUpContainer_Transform, openAllChestCost >= 1 && !PlayerManager::InTrainingArena() &&
                                                PlayerManager::IsFinishedFTUE());
    SpeedUpCostLabel_Label->SetText(ToCommaString(openAllChestCost));
}

void InnerScreenHome::OpenAllChests() {
    if (InNetworkCall()) return;
    if (!PlayerManager::CanAffordHardCurrencyCost(openAllChestCost))
        return GAME::ShowNotEnoughHardCurrency(true, false);
    App::QueuePopupConfirmPurchase({.currencyType = eCurrencyType::HardCurrency,
                                    .cost = openAllChestCost,
                                    .titleText = KivLoc::GetText("ui_confirm_open_all_chests_title"),
                                    .questionText = TextWith("ui_confirm_open_all_chests_desc", "{AMOUNT}",
                                                             ToCommaString(openAllChestCost)),
                                    .buttonText = KivLoc::GetText("ui_chest_unlocking"),
                                    .onConfirm = [this] { ConfirmedOpenAllChests(); }});
}

void InnerScreenHome::ConfirmedOpenAllChests() {
    // Asked again, because time has passed since the popup was queued and another action may have
    // begun.
    if (InNetworkCall()) return;
    PlayerDataMediator::curChestServerAction = eChestServerAction::OpenAll;
    speedUpSpinner->SetActiveTo(true);
    SetActiveTo(SpeedUpButton_KivButton, false);
    PlayerDataMediator::OpenAllChests([this](const OpenAllChestsResponse& answer) {
        speedUpSpinner->SetActiveTo(false);
        // The routine takes the contents by value: it goes on after this callback has returned,
        // when the answer may be gone. The button stays hidden until ChestActionEnded.
        GAME::RunCR(FillAllChestsCR(answer.data));
    });
}

Routine InnerScreenHome::FillAllChestsCR(std::vector<Ptr<OpenChestData>> contents) {
    {
        const ClickShield shield;
        for (int place = 0; place < int(chestSlots.size()); ++place) {
            const Ref<CmpChestSlot> slot = SlotAt(place);
            if (!slot->chest) continue;
            // The chest is filled here on the client so that the refresh has something to show.
            // The delay below starts the slots one after another from the top, and empty places
            // cost no time.
            slot->chest->progress = slot->chest->goal;
            slot->Refresh(0);
            co_yield Seconds{GameDefinition().chestUnlockAllDelay};
        }
        co_yield WaitForChestsCR();
        co_yield Seconds{LOOK_SECONDS};
    }
    // Cleared before the rewards and the last refresh, as InNetworkCall would otherwise still
    // answer that the page is busy. The shield has ended with the block above.
    PlayerDataMediator::curChestServerAction = eChestServerAction::None;
    Rewards::OnRewardReceived(contents, eMainSelectionType::Home);
    ChestActionEnded(true);
}

void InnerScreenHome::RefreshWatchAdSection() {
    const PlayerClientData& player = *PlayerManager::playerData;
    const KivPlatform& platform = KivPlatform::Instance();
    // Crowns need a chest to go into: with no chests, or with full ones alone, nothing is offered.
    const bool hasRoom = std::ranges::any_of(player.chests, [](auto& chest) { return !chest->IsFull(); });
    const bool offered = GetAdsConfig().canWatchAdToRushChest && hasRoom && PlayerManager::IsFinishedFTUE() &&
                         platform.Ads_Supported();
    SetActiveTo(WatchAdContainer_Transform, offered);
    if (!offered) return;
    const AdData& ads = *player.currentAdData;
    // The count may still be that of the day before. With 0 left and the new day begun 30 seconds
    // ago, the seconds until it are -30, so the limit does not count as used up.
    const bool isNewDay = KivApiServer::GetSecondsUntil(ads.nextDayChestRushUNIX) <= 0,
               isUsedUp = ads.chestRushesLeft < 1 && !isNewDay,
               canWatch = !isUsedUp && platform.Ads_IsVideoReady();
    CrownAmountLabel_Label->SetText("+" + std::to_string(GetAdsConfig().watchAdCrownAmount));
    SetActiveTo(WatchAdButton_KivButton, canWatch);
    SetActiveTo(WatchAdDisabled_Transform, !canWatch);
    // A limit that is reached goes before a missing video, so the player is not told to hope for
    // an ad that would not count today.
    WatchAdDisabledLabel_KivLabel->SetToken(isUsedUp ? "ui_daily_limit_met" : "ui_no_ads");
}

void InnerScreenHome::WatchAdForCrownsClicked() {
    if (InNetworkCall()) return;
    ScreenOverlay::instance->EnableTutorialClickShield(true);
    // The video may outlast the page, hence a Ref that is tested before use and not a bare this.
    KivPlatform::Instance().Ads_ShowVideo([self = Ref(this)](bool watched) {
        if (self) self->WatchedAdForCrowns(watched);
    });
}

void InnerScreenHome::WatchedAdForCrowns(bool success) {
    // Comes before the test for success, so that a video broken off also gives the clicks back.
    // The refresh follows in both cases too, since another video may not be ready.
    ScreenOverlay::instance->EnableTutorialClickShield(false);
    RefreshChests(0);
    if (!success) return;
    // Pours the same configured amount that the label on the button promised into the player's own
    // chests.
    const auto pour = [](auto&) {
        PourCrowns(PlayerManager::playerData->chests, GetAdsConfig().watchAdCrownAmount);
    };
    AskStore(Asking<WatchedAdRushChestResponse>("rewardedAds/watchedAdToRushChest",
                                                With<WatchedAdRushChestRequest>(), pour),
             [this](auto&) {
                 RefreshChests(0);
                 KivAudio::PlaySound(eSoundFXType::RewardChest);
             });
}
