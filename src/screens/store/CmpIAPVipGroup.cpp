#include "screens/store/CmpIAPVipGroup.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/OverwriteInst.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "hub/ClickShield.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/store/StoreTile.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/widgets/CountingBar.hpp"

constexpr float FILL_SECONDS = 1, NEXT_BAR_SECONDS = 0.2f;
constexpr int ICON_DEPTH = 6;

static PlayerVIPData& Vip() { return *PlayerManager::playerData->vipData; }
static bool IsCollected(const VipBundleDef& def) { return Contains(Vip().collectedIds, def.id); }

class CmpIAPVIP : public StoreTile {
public:
    void SetContent(const Ptr<VipBundleDef>& milestone, int shownShards);
    bool FillUp();   // false: its bar has nothing to count

private:
    void Clicked() override;

    Ref<CountingBar> Progress_CountingBar;
    Ref<Grid> SecondaryItemGrid_Grid;
    std::vector<Ref<CmpRewardIcon>> rewardIcons;
    Ptr<VipBundleDef> def;
    bool canCollect = false;
};
KV_RECORD(CmpIAPVIP, StoreTile, Progress_CountingBar, SecondaryItemGrid_Grid)
KV_RECORD(CmpIAPVipGroup, StoreSection)

void CmpIAPVIP::SetContent(const Ptr<VipBundleDef>& milestone, int shownShards) {
    def = milestone;
    const bool collected = IsCollected(*def);
    canCollect = !collected && shownShards >= def->milestone;
    const auto rewards = def->Rewards();
    rewards.empty() ? Clear() : ShowReward(*rewards.front());
    if (collected) ShowTaken(nullptr);
    if (canCollect) ShowAction("ui_common_collect");
    Name_Label->SetText(
        Replaced(KivLoc::GetText("ui_vip_purchase_tip"), "{VALUE}", ToCommaString(def->milestone)));
    SetActiveTo(Progress_CountingBar, !canCollect);
    Progress_CountingBar->Set(collected ? def->milestone : std::min(shownShards, def->milestone),
                              def->milestone);
    CleanupKivCmpList(rewardIcons);
    for (size_t i = 1; i < rewards.size(); ++i) {
        rewardIcons.push_back(CmpRewardIcon::Spawn(SecondaryItemGrid_Grid->transform, ICON_DEPTH));
        rewardIcons.back()->SetContent(rewards[i], {.useLabel = true, .infoPopupOnClick = true});
        if (collected) rewardIcons.back()->SetFinalIconDisabled();
    }
    SecondaryItemGrid_Grid->Reposition();
}

bool CmpIAPVIP::FillUp() {
    if (canCollect || IsCollected(*def)) return false;
    Progress_CountingBar->CountTo(
        std::min(Vip().shards, def->milestone), FILL_SECONDS,
        [](int) { KivAudio::PlaySound(eSoundFXType::StatIncreaseTicker); },
        [self = Ref(this)] {
            if (!self || !self->def->CanCollect(Vip())) return;
            KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
            RoutineHost::RunNextFrame([self] {   // not from within the count that it replaces
                self->SetContent(self->def, Vip().shards);
                self->Pop();
                self->Flash();
            });
        });
    return true;
}

void CmpIAPVIP::Clicked() {
    KivAudio::PlaySound(canCollect ? eSoundFXType::UI_ButtonSpendShards : eSoundFXType::UI_MenuNochest);
    if (!canCollect) return;
    AskStore<VipBundleCollectResponse>(
        "player/collectVipMilestone", VipBundleCollectRequest{{}, def->id}, [self = Ref(this)](auto& answer) {
            OverwriteInst(Vip(), *answer.updatedData);
            KivAudio::PlaySound(eSoundFXType::RewardChest);
            self->SetContent(self->def, Vip().shards);
            self->Flash();
            InnerScreenStore::instance->RefreshNewFlags();
            HandOverRewards(answer.rewardData, {.from = self->transform,
                                                .returnTab = eMainSelectionType::Store,
                                                .storeTab = eStoreTabType::Vip});
        });
}

// What can be collected comes first, and what has been comes last.
void CmpIAPVipGroup::Init() {
    ClearTiles();
    const int seen = PlayerManager::persistentDeviceData->seenVIPShardAmount;
    auto defs = KivDefinition::GetDefs<VipBundleDef>();
    std::ranges::sort(defs, {}, [](const auto& def) { return std::pair(IsCollected(*def), def->milestone); });
    for (const auto& def : defs)
        if (def->enabled) AddTile<CmpIAPVIP>()->SetContent(def, seen);
    LayOut();
}

void CmpIAPVipGroup::OnCentered() { GAME::RunCR(FillUpCR()); }

Routine CmpIAPVipGroup::FillUpCR() {
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    if (std::exchange(device.seenVIPShardAmount, Vip().shards) != Vip().shards) {
        device.Save();
        const ClickShield shield;
        for (size_t i = 0; i < tiles.size(); ++i)
            if (static_cast<CmpIAPVIP&>(*tiles[i]).FillUp()) co_yield Seconds{NEXT_BAR_SECONDS};
    }
    if (!TutorialManager::InAnyTutorial() && !tiles.empty())
        TipTours::ShowOnce(eSeenFlag::FirstTimeSeeingVIPScreen, std::vector{tiles.front()->transform});
}
