#include "screens/store/CmpIAPFreeGroup.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/OverwriteInst.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SecretDef.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ClickShield.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/store/StoreTile.hpp"
#include "screens/team/KSecrets.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/widgets/CountdownLabel.hpp"
#include "ui/widgets/CountingBar.hpp"

constexpr int STEPS_SHOWN = 10;
constexpr float FILL_SECONDS = 2, COLLECT_DELAY = 0.5f, REFETCH_SECONDS = 60;
constexpr float SLIDE_SECONDS = 0.5f, SLIDE_DELAY = 0.07f;

static AdData& Ads() { return *PlayerManager::playerData->currentAdData; }
static FreeItemData& FreeItems() { return *PlayerManager::playerData->currentFreeItemData; }
static const RewardedAdsConfig& Config() { return DefManager::shopDefsFile->rewardedAdsConfig; }
static bool IsOver(int64_t unixTime) { return KivApiServer::CurrentUnixTime() > unixTime; }

static Ptr<ChestDef> GoalChest() {
    const auto step = GetValueClampedAt(DefManager::shopDefsFile->chestSequenceAds, Ads().RACIndex);
    return step ? KivDefinition::LookupDefinition<ChestDef>(step->chestDefId) : nullptr;
}

// One step of the ladder.
class CmpAdReward : public KivCmp {
public:
    void SetContent(const AdRewardContent& content, int index, int playersCurrentIndex) {
        const bool achieved = index < playersCurrentIndex, isCurrent = index == playersCurrentIndex;
        AmountLabel_Label->SetText(
            achieved ? "" : ToCommaString(Config().GetGrowthValue(content, PlayerManager::ArenaTier())));
        Icon_Sprite->SetSprite(IconName(content.currency));
        Icon_Sprite->SetColor(achieved ? Colors::DISABLED_COLOR : Colors::NORMAL_COLOR);
        Icon_Sprite->transform->SetLocalScale(Vec3(isCurrent ? 1.5f : 1));
        SetActiveTo(CheckIcon_Transform, achieved);
        SetActiveTo(Highlight_Transform, isCurrent);
    }

private:
    Ref<Label> AmountLabel_Label;
    Ref<Sprite> Icon_Sprite;
    Ref<Transform> CheckIcon_Transform, Highlight_Transform;
};

class CmpFreeItem : public StoreTile {
public:
    std::function<void()> onClick;

    void SetContent(const RewardInst& item, size_t place) {
        const bool isReady = place == 0 && FreeItems().CanGetFreeItem();
        ShowReward(item);
        isReady ? ShowAction("ui_common_free") : ShowGround("Locked");
        SetActiveTo(NextContainer_Transform, place == 1);
        SetActiveTo(TimeLabel_CountdownLabel, place == 0 && !isReady);
        TimeLabel_CountdownLabel->CountTo(FreeItems().nextDatetimeUNIX);
    }
    void GetEffect() {
        ShowTaken(nullptr);
        Flash();
    }

private:
    void Clicked() override { onClick(); }

    Ref<Transform> NextContainer_Transform;
    Ref<CountdownLabel> TimeLabel_CountdownLabel;
};

KV_RECORD(CmpAdReward, KivCmp, AmountLabel_Label, Icon_Sprite, CheckIcon_Transform, Highlight_Transform)
KV_RECORD(CmpFreeItem, StoreTile, NextContainer_Transform, TimeLabel_CountdownLabel)
KV_RECORD(CmpIAPFreeGroup, StoreSection, Ladder_Grid, FreeItemGrid_Grid, WatchButton_KivButton,
          ChestIcon_KivButton, ChestIcon_Sprite, WaitLabel_CountdownLabel, ChestProgress_CountingBar)

void CmpIAPFreeGroup::OnFirstSpawn() {
    WatchButton_KivButton->clickCallback = [this] { TryWatchAd(); };
    ChestIcon_KivButton->clickCallback = [] {
        if (StoreTakesTaps() && GoalChest())
            KivUI::Queue<PopupChestInfo>(ChestInfoContent{.def = GoalChest(), .showPurchaseButton = false});
    };
}

void CmpIAPFreeGroup::Init() {
    SetCurrentData();
    ChestProgress_CountingBar->Set(Ads().RACAdWatches, Ads().RACAdGoal);
    FinishedFillingChestProg();
    if (!inFreeItemJuice) SetCurrentFreeItems();
}

void CmpIAPFreeGroup::Tick(float dt) {
    const bool waits = !IsOver(Ads().nextDatetimeUNIX);
    SetActiveTo(WatchButton_KivButton, !waits && Ads().rewardsLeft > 0 && canWatchAd && !waitingOnRequest);
    SetActiveTo(WaitLabel_CountdownLabel, waits);
    untilRefetch -= dt;
    if (Ads().rewardsLeft == 0 && IsOver(Ads().nextDayDatetimeUNIX) && untilRefetch <= 0)
        FetchCurrentAdData();
    if (!inFreeItemJuice && showsFreeItemReady != FreeItems().CanGetFreeItem()) SetCurrentFreeItems();
}

// A long ladder shows the steps around the current one.
void CmpIAPFreeGroup::SetCurrentData() {
    const auto& ladder = Config().adRewards;
    const int steps = int(ladder.size()), shown = std::min(steps, STEPS_SHOWN);
    while (int(cmps.size()) < shown) cmps.push_back(ObjFromPrefab<CmpAdReward>(Ladder_Grid->transform));
    Ladder_Grid->Reposition();
    firstShownStep = std::max(std::min(steps, Ads().rewardIndex + shown / 2) - shown, 0);
    for (int i = 0; i < shown; ++i)
        cmps[size_t(i)]->SetContent(ladder[size_t(firstShownStep + i)], firstShownStep + i,
                                    Ads().rewardIndex);
    if (const auto chest = GoalChest()) ChestIcon_Sprite->SetSprite(chest->icon);
    WaitLabel_CountdownLabel->CountTo(Ads().nextDatetimeUNIX);
}

void CmpIAPFreeGroup::TryWatchAd() {
    if (!canWatchAd || !KivPlatform::Instance().Ads_IsVideoReady()) {
        KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
        return ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("ui_no_ads"),
                                                          WatchButton_KivButton->transform->Position());
    }
    canWatchAd = false;
    KivPlatform::Instance().Ads_ShowVideo([self = Ref(this)](bool finished) {
        if (!self) return;
        self->canWatchAd = !finished;
        if (finished) self->WatchedAd();
    });
}

void CmpIAPFreeGroup::WatchedAd() {
    AskStore<AdDataResponse>(
        "rewardedAds/watchedAd", GetAdDataRequest(),
        [this](auto& answer) {
            OverwriteInst(Ads(), *answer.ourEntry);
            SetCurrentData();
            const auto paid = GetValueClampedAt(cmps, Ads().rewardIndex - 1 - firstShownStep);
            if (paid) KivCR::Pop(paid->transform, 0.2f, 0.2f);
            HandOverRewards(answer.rewardData, {.from = paid ? paid->transform : transform});
            ChestProgress_CountingBar->CountTo(Ads().RACAdWatches, FILL_SECONDS, nullptr,
                                               [this] { FinishedFillingChestProg(); });
        },
        [this] { canWatchAd = true; });
}

void CmpIAPFreeGroup::FetchCurrentAdData() {
    untilRefetch = REFETCH_SECONDS;
    Ask<AdDataResponse>(
        "rewardedAds/getRewardedAdData", Ptr<GetAdDataRequest>::Make(),
        [this](auto& answer) {
            OverwriteInst(Ads(), *answer.ourEntry);
            SetCurrentData();
        },
        nullptr);
}

void CmpIAPFreeGroup::FinishedFillingChestProg() {
    canWatchAd = true;
    if (Ads().RACAdWatches != Ads().RACAdGoal || !GoalChest() || std::exchange(waitingOnRequest, true))
        return;
    KivCR::Pop(ChestIcon_Sprite->transform, 0.3f, 0.3f);
    KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
    RoutineHost::DelayedFunction([this] { ClickedCollect(); }, COLLECT_DELAY);
}

// A player who has gone elsewhere meanwhile gets the chest at the next visit.
void CmpIAPFreeGroup::ClickedCollect() {
    waitingOnRequest = StoreTakesTaps() && ChestIcon_Sprite->IsActiveAndEnabled() && !KivUI::IsShowingPopup();
    if (!waitingOnRequest) return;
    AskStore<AdDataCollectChestResponse>(
        "rewardedAds/collectChest", GetAdDataRequest(),
        [this, chestId = GoalChest()->id](auto& answer) {
            waitingOnRequest = false;
            OverwriteInst(Ads(), *answer.ourEntry);
            ScreenOverlay::instance->ShowRewards({Ptr<OpenChestData>::Make(answer.chestRewardData, chestId)},
                                                 eMainSelectionType::Store, nullptr, eStoreTabType::Free);
        },
        [this] { waitingOnRequest = false; });
}

void CmpIAPFreeGroup::SetCurrentFreeItems() {
    const auto& items = FreeItems().rewards;
    showsFreeItemReady = FreeItems().CanGetFreeItem();
    if (freeItemCmps.size() > items.size()) CleanupKivCmpList(freeItemCmps);
    for (size_t i = 0; i < items.size(); ++i) {
        if (i == freeItemCmps.size())
            freeItemCmps.push_back(ObjFromPrefab<CmpFreeItem>(FreeItemGrid_Grid->transform));
        freeItemCmps[i]->onClick = [this, i] { OnClickFreeItem(i); };
        freeItemCmps[i]->SetContent(*items[i], i);
    }
    FreeItemGrid_Grid->Reposition();
}

void CmpIAPFreeGroup::OnClickFreeItem(size_t place) {
    if (inFreeItemJuice) return;
    if (place > 0 || !FreeItems().CanGetFreeItem()) {
        KivAudio::PlaySound(eSoundFXType::UI_MenuNochest);
        return PopupRewardInfo::ShowInfo(*FreeItems().rewards[place]);
    }
    AskStore<CollectFreeItemResponse>(
        "rewardedAds/collectFreeItem", CollectFreeItemRequest(), [this](auto& answer) {
            PlayerManager::playerData->currentFreeItemData = answer.freeItemData;
            GAME::RunCR(FreeItemJuiceCR(answer.rewardData));
            KSecrets::Tick(eSecretType::FreeGifts);
        });
}

// The tiles take the items of their right neighbours and glide from those places to their own.
Routine CmpIAPFreeGroup::FreeItemJuiceCR(Ptr<RewardData> rewarded) {
    inFreeItemJuice = true;
    if (!rewarded->rewards.empty()) GAME::PlaySoundForRewardType(rewarded->rewards.front()->rewardType);
    freeItemCmps.front()->GetEffect();
    co_yield HandOverRewards(rewarded, {.from = freeItemCmps.front()->transform,
                                        .returnTab = eMainSelectionType::Store,
                                        .storeTab = eStoreTabType::Free});
    const ClickShield shield;
    co_yield Seconds{0.25f};
    SetCurrentFreeItems();
    RoutineHandle last;
    for (size_t i = 0; i < freeItemCmps.size(); ++i) {
        const Ref<Transform> tile = freeItemCmps[i]->transform;
        const Vec3 rest = tile->LocalPosition();
        last =
            GAME::RunCR(KivCR::Move(tile, rest + Vec3(FreeItemGrid_Grid->cellWidth, 0, 0), rest,
                                    SLIDE_SECONDS, KivUI::curves().transIn, false, SLIDE_DELAY * float(i)));
    }
    co_yield last;
    inFreeItemJuice = false;
    InnerScreenStore::instance->RefreshNewFlags();
}
