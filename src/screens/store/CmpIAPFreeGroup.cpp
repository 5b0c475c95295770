/*
 * Runs the rewarded videos, with their ladder and chest bar, and refreshes the row of free items
 * beside them. What it shows is read from the player's current ad data, which may be null until it
 * has arrived. A watched video goes from TryWatchAd through WatchedAd to PayStep, which redraws
 * ladder and bar; when the bar has finished filling, a full chest is opened through OpenChestCR
 * and CollectChest. Tick picks the control to show, and an active spinner doubles as the sign that
 * a video or a request is under way.
 */
#include "screens/store/CmpIAPFreeGroup.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/store/CmpAdReward.hpp"
#include "screens/store/FreeItemRow.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/store/StoreTile.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/widgets/CountdownLabel.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(CmpIAPFreeGroup, StoreSection, AdContainer_Transform, SpinnerContainer_Transform,
          NoAdsAvailable_Transform, ProgressiveContainer_Transform, FreeItemContainer_FreeItemRow,
          Ladder_Grid, WatchButton_KivButton, ChestIcon_KivButton, ChestIcon_Sprite, ProgressiveFill_Sprite,
          ProgressLabel_Label, WaitLabel_CountdownLabel, ChestSparkles_RaritySparkles)

constexpr int STEPS_SHOWN = 10, MOST_FLYING_GEMS = 50;
constexpr float FILL_SECONDS = 2, COLLECT_DELAY = 0.5f, BUTTON_SECONDS = 0.3f;
constexpr int REFETCH_SECONDS = 60;   // a server whose day has not ended yet is left in peace

static const Ptr<AdData>& Ads() { return PlayerManager::playerData->currentAdData; }
static const auto& Ladder() { return DefManager::shopDefsFile->rewardedAdsConfig.adRewards; }
// A moment is over only when it lies a full second back. A time of 0 is long over, so the first
// refetch is not held up.
static bool IsOver(int64_t unixTime) { return KivApiServer::GetSecondsUntil(unixTime) <= -1; }
// Reads the ad data without a null test, so callers must know that it is there: TickAds tests for
// videos first, and a goal chest is set only from that data.
static bool IsChestFull() { return Ads()->RACAdWatches == Ads()->RACAdGoal; }

// Its screen would clear away what the player has opened or bought meanwhile.
static bool CanOpenChest() {
    return IsChestFull() && IsHubFree(eMainSelectionType::Store) && HubTakesTaps() &&
           InnerScreenStore::instance->selectedTab == eStoreTabType::Free;
}

void CmpIAPFreeGroup::OnFirstSpawn() {
    StoreSection::OnFirstSpawn();
    spinner = CmpSpinner::Spawn(SpinnerContainer_Transform);
    WatchButton_KivButton->clickCallback = [this] { TryWatchAd(); };
    ChestIcon_KivButton->clickCallback = [this] { ClickedChestIcon(); };
    const bool hasAds = KivPlatform::Instance().Ads_Supported();
    SetActiveTo(AdContainer_Transform, hasAds);
    if (!hasAds) SetLocalX(FreeItemContainer_FreeItemRow->transform, 0);
}

void CmpIAPFreeGroup::Init() {
    // The tiles are made once, at most ten of them, and a later Init finds them all in place.
    // Until ad data arrives they show the first steps, with -1 as the current one.
    while (cmps.size() < std::min<size_t>(Ladder().size(), STEPS_SHOWN)) {
        const int step = int(cmps.size());
        cmps.push_back(ObjFromPrefab<CmpAdReward>(Ladder_Grid->transform));
        cmps.back()->SetContent(Ladder()[size_t(step)], step, -1, false);
    }
    Ladder_Grid->Reposition();
    FreeItemContainer_FreeItemRow->Refresh();
    if (Ads()) SetCurrentData(false);
}

void CmpIAPFreeGroup::Tick(float) {
    FreeItemContainer_FreeItemRow->Tick();
    TickAds();
}

// Button, waiting time, spinner and the note that there is no video share one place.
void CmpIAPFreeGroup::TickAds() {
    // With a wait of 30 seconds left the countdown shows; once it is over the button takes its
    // place if videos are left, and the note if none are. The spinner displaces all three.
    const bool waits = Ads() && !IsOver(Ads()->nextDatetimeUNIX);
    const bool hasVideos = Ads() && Ads()->rewardsLeft > 0, isBusy = spinner->IsActive();
    ShowWatchButton(hasVideos && !waits && !isBusy && !IsChestFull());   // it would count for nothing
    SetActiveTo(WaitLabel_CountdownLabel, waits && !isBusy);
    SetActiveTo(NoAdsAvailable_Transform, !hasVideos && !waits && !isBusy);
    // New data is asked for only when no video is left, the day has ended and the last request is
    // old enough. Without the last test a server that still gives the old day would be asked on
    // tick after tick.
    if (Ads() && !hasVideos && IsOver(Ads()->nextDayDatetimeUNIX) && IsOver(nextRefetchUnix))
        FetchCurrentAdData();
}

void CmpIAPFreeGroup::ShowWatchButton(bool show) {
    const Ref<Transform> button = WatchButton_KivButton->transform;
    // TickAds calls this on each tick, so an unchanged state must end here, or the flash and the
    // growing would start over all the time.
    if (show == button->object->IsActive()) return;
    SetActiveTo(button, show);
    if (!show) return;
    FlashAll(button, GameDefinition().fullFlashHighlight);
    GAME::RunCR(KivCR::Scale(button, Vec3(0), Vec3(1), BUTTON_SECONDS, KivUI::curves().hugeOverShoot));
}

// A long ladder shows the steps around the current one.
void CmpIAPFreeGroup::SetCurrentData(bool showGather) {
    const int steps = int(Ladder().size()), shown = int(cmps.size()), current = Ads()->rewardIndex;
    // With 30 steps and 10 tiles, current step 12 gives min(30, 17) - 10 = 7, so steps 7 to 16
    // show. Step 2 would give -3 and is raised to 0; step 29 gives 20, so the window stops at the
    // ladder's end.
    const int firstStep = std::max(std::min(steps, current + shown / 2) - shown, 0);
    for (int place = 0; place < shown; ++place) {
        const int step = firstStep + place;
        // After a payment the index has moved on, so the tile that paid shows the step before the
        // current one. On the last step the second test holds at each place, and the last tile
        // remains chosen.
        if (step == current - 1 || current == steps - 1) currentRewardSpawnIndex = place;
        cmps[size_t(place)]->SetContent(GetValueClampedAt(Ladder(), step), step, current, showGather);
    }
    WaitLabel_CountdownLabel->CountTo(Ads()->nextDatetimeUNIX);
    FillChestProgress(showGather);
}

void CmpIAPFreeGroup::TryWatchAd() {
    if (!KivPlatform::Instance().Ads_IsVideoReady()) {
        const Ref<Transform> button = WatchButton_KivButton->transform;
        KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
        return ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("ui_no_ads"), button->Position(),
                                                          {.parent = button, .depth = 10000});
    }
    GAME::ShowOverlayBits(OverlayElementType::None);
    // The spinner goes on before the video starts, so TickAds hides the button and no second video
    // can be asked for. After a finished video it stays on for the request that follows; after a
    // broken one it goes off at once.
    spinner->SetActiveTo(true);
    // The section may be gone when the video ends, so the callback holds a Ref and tests it before
    // use.
    KivPlatform::Instance().Ads_ShowVideo([self = Ref(this)](bool finished) {
        if (!self) return;
        finished ? self->WatchedAd() : self->spinner->SetActiveTo(false);
        // The overlay elements were hidden for the video. They come back here only if the store is
        // still the selected screen.
        if (ScreenMain::instance->selected == eMainSelectionType::Store)
            InnerScreenStore::instance->ShowStoreElementBits();
    });
}

void CmpIAPFreeGroup::WatchedAd() {
    const auto pay = [self = Ref(this)](AdDataResponse& answer) {
        if (self) self->PayStep(answer);
    };
    const auto giveUp = [self = Ref(this)] {
        if (self) self->spinner->SetActiveTo(false);
    };
    AskStore(Asking<AdDataResponse>("rewardedAds/watchedAd", With<GetAdDataRequest>()), pay, giveUp);
}

void CmpIAPFreeGroup::PayStep(const AdDataResponse& answer) {
    spinner->SetActiveTo(false);
    // This must come before the tile is looked up, because it sets currentRewardSpawnIndex.
    SetCurrentData(true);
    const auto tile = GetValueClampedAt(cmps, currentRewardSpawnIndex);
    // The number of gems in flight follows the amount within limits: 3 gems send 3, 200 send 50.
    // Without gems the override is -1.
    const auto gems = answer.rewardData->GetRewardOfType(eRewardType::HardCurrency);
    if (tile) tile->GatherEffect();
    HandOverRewards(answer.rewardData,
                    {.from = tile ? tile->CheckIcon_Transform : transform,
                     .flight = {.countOverride = gems ? std::clamp(gems->amount, 1, MOST_FLYING_GEMS) : -1}});
}

void CmpIAPFreeGroup::FetchCurrentAdData() {
    if (spinner->IsActive()) return;
    const auto stopWaiting = [self = Ref(this)] {
        if (self) self->spinner->SetActiveTo(false);
    };
    const auto show = [self = Ref(this), stopWaiting](AdDataResponse&) {
        stopWaiting();
        if (self) self->SetCurrentData(false);
    };
    // Set before the request goes out, so a failed one also holds back the next. Asked at 1000, it
    // allows another once 1060 is over.
    nextRefetchUnix = KivApiServer::CurrentUnixTime() + REFETCH_SECONDS;
    spinner->SetActiveTo(true);
    Ask<AdDataResponse>("rewardedAds/getRewardedAdData", Ptr<GetAdDataRequest>::Make(), show, stopWaiting);
}

// Moves the bar from the count it last showed to the present one: after 2 videos, a third with a
// goal of 5 fills it from 2/5 to 3/5. The end of the fill leads to OpenFullChest even when no
// effect was asked for, so a chest that was already full on entry is opened too.
void CmpIAPFreeGroup::FillChestProgress(bool playFillEffect) {
    const auto step = GetValueClampedAt(DefManager::shopDefsFile->chestSequenceAds, Ads()->RACIndex);
    goalChest = step ? KivDefinition::LookupDefinition<ChestDef>(step->chestDefId) : nullptr;
    GAME::FillOptions fill{.fillTime = FILL_SECONDS, .playTickUpSound = playFillEffect};
    fill.onFinished = [self = Ref(this)] {
        if (self) self->OpenFullChest();
    };
    if (playFillEffect) fill.onLabelChange = [this] { OnChestFillLabelChange(); };
    const float watches = float(Ads()->RACAdWatches);
    // The earlier fill is stopped first, so that two of them do not drive the same label and
    // sprite.
    GAME::StopCR(currentFillCR);
    currentFillCR =
        GAME::FillEffect(std::exchange(currentProgress, watches), watches, float(Ads()->RACAdGoal),
                         ProgressLabel_Label, ProgressiveFill_Sprite, std::move(fill));
    // Without a chest the icon stays as it was, and the null goalChest keeps taps and
    // OpenFullChest from going further.
    if (!goalChest) return;
    ChestIcon_Sprite->SetSprite(goalChest->icon);
    ChestSparkles_RaritySparkles->Show(goalChest->rarity, [] { return !KivUI::IsShowingPopup(); });
}

void CmpIAPFreeGroup::OnChestFillLabelChange() {
    FlashAll(ProgressiveFill_Sprite->transform, GameDefinition().fullFlashHighlight);
    KivCR::Pop(ProgressLabel_Label->transform, 0.2f, 0.2f);
}

// The flow runs on a part of the section: who leaves the tab ends it, and who comes back has the bar filled again.
void CmpIAPFreeGroup::OpenFullChest() {
    // The handle keeps a second fill or a tap from starting another flow while one is still
    // waiting.
    if (goalChest && IsChestFull() && !openingCR)
        openingCR = FreeItemContainer_FreeItemRow->StartRoutine(OpenChestCR());
}

Routine CmpIAPFreeGroup::OpenChestCR() {
    // The hub may become busy, or the player may change tabs, during the half second after the
    // flash. The test is therefore made again, and if it fails the flow goes back to waiting and
    // flashes once more before it collects.
    do {
        co_yield KeepWaiting{[] { return !CanOpenChest(); }};
        FlashAndPopChest();
        KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
        co_yield Seconds{COLLECT_DELAY};
    } while (!CanOpenChest());
    CollectChest();
}

void CmpIAPFreeGroup::FlashAndPopChest() {
    KivCR::Pop(ProgressiveContainer_Transform, 0.3f, 0.3f);
    FlashAll(ProgressiveContainer_Transform, GameDefinition().fullFlashLongHighlight);
}

void CmpIAPFreeGroup::ClickedChestIcon() {
    if (!HubTakesTaps() || !goalChest) return;
    // While the bar is still filling, a tap on a full chest shows its contents, as the end of the
    // fill opens it anyway.
    if (IsChestFull() && !currentFillCR) return OpenFullChest();   // the server has refused it
    KivUI::Queue<PopupChestInfo>(ChestInfoContent{.def = goalChest, .showPurchaseButton = false});
}

void CmpIAPFreeGroup::CollectChest() {
    const auto showNextChest = [self = Ref(this)] {
        if (self) self->FlashAndPopChest();
    };
    // The chest's id is copied now, because goalChest may already be another chest when the answer
    // comes. The rewards are shown even if the section is gone by then; only the reset of the bar,
    // which lets the next chest count from 0, needs it.
    const auto open = [=, self = Ref(this), chestId = goalChest->id](AdDataCollectChestResponse& answer) {
        if (self) self->currentProgress = 0;
        ScreenOverlay::instance->ShowRewards({Ptr<OpenChestData>::Make(answer.chestRewardData, chestId)},
                                             eMainSelectionType::Store, showNextChest, eStoreTabType::Free);
    };
    AskStore(Asking<AdDataCollectChestResponse>("rewardedAds/collectChest", With<GetAdDataRequest>()), open);
}
