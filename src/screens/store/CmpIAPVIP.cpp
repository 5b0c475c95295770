/*
 * Shows one milestone of the club as a store tile and lets the player collect it. SetContent works
 * out the state from the account and from the points this device has seen, then redraws everything
 * else from that. FillUp later counts the shown points up to the account's and may turn the tile
 * into one that can be collected. A tap then asks the server, and the answer goes to the reward
 * screen, which calls back into the tile to flash its icons and tick it off. Waiting code holds a
 * Ref and tests it, as the tile may be gone by then.
 */
#include "screens/store/CmpIAPVIP.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/StoreItemDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/StoreRequest.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(CmpIAPVIP, StoreTile, ProgressContainer_Transform, MainItemContainer_Transform, ProgressFill_Sprite,
          ProgressLabel_KivLabel, SecondaryItemGrid_Grid)

constexpr int ICON_DEPTH = 3;   // above the light behind them, below the tick
// The tick grows for TICK_SECONDS; CHEST_DELAY then leaves it in view before the chests open.
constexpr float TICK_SECONDS = 0.3f, CHEST_DELAY = 0.5f;

static std::string TextWithValue(const char* token, int value) {
    return TextWith(token, "{VALUE}", ToCommaString(value));
}

// Works for a fresh tile as well as for one that is refilled, so every part that depends on the
// state is set both ways.
void CmpIAPVIP::SetContent(const Ptr<VipBundleDef>& milestone) {
    // A count still running belongs to the old content and would go on writing its amounts over
    // the new ones.
    GAME::StopCR(fillCR);
    def = milestone;
    collected = Contains(PlayerManager::Vip().collectedIds, def->id);
    // An open milestone starts at the points seen earlier, even if the account has more by now, so
    // that FillUp has something to count. A collected one has nothing left to count and takes the
    // account's points.
    playerShards =
        collected ? PlayerManager::Vip().shards : PlayerManager::persistentDeviceData->seenVIPShardAmount;
    canCollect = !collected && playerShards >= def->milestone;

    Clear();
    Name_Label->SetText(TextWithValue("ui_vip_purchase_tip", def->milestone));
    if (canCollect) ShowAction("ui_common_collect");
    SetActiveTo(PurchasedContainer_Transform, collected);
    SetActiveTo(BGRadial_Transform, !collected);
    SetActiveTo(ProgressContainer_Transform, !canCollect);
    ProgressFill_Sprite->SetSprite(collected ? "FillBar" : "FillBarPurple");
    ProgressLabel_KivLabel->SetStroke(collected ? eLabelStrokeType::Orange : eLabelStrokeType::Purple);
    // For a collected tile the milestone itself is passed, which gives a full bar. The label would
    // then say that 0 are to go, so the line after it puts the plain milestone there instead.
    ShowProgress(collected ? def->milestone : playerShards);
    if (collected) ProgressLabel_KivLabel->SetText(ToCommaString(def->milestone));
    SetTypeSpecificVisual({def->reward1Type, def->reward1DefId, def->reward1Amount});
    ShowRewardIcons();
}

// A collected tile gets the locked colour and returns before any sparkles. Otherwise a chest
// sparkles at any rarity and a card from Legendary up; other rewards count as Common and get none.
void CmpIAPVIP::SetTypeSpecificVisual(const RewardInst& mainReward) {
    if (collected) return ShowGround(GameDefinition().lockedColor);
    const bool isChest = mainReward.rewardType == eRewardType::Chest;
    const bool hasRarity = isChest || mainReward.rewardType == eRewardType::Card;
    const eRarityType rarity = hasRarity ? RewardLook::Of(mainReward).rarity : eRarityType::Common;
    ShowRarityGround(rarity);
    if (isChest || rarity >= eRarityType::Legendary)
        Sparkles_RaritySparkles->Show(rarity, [this] {
            // The sparkles may show only while no popup is open, the tile's centre lies between
            // the screen's left and right edges, and the main screen is not changing.
            const float x = transform->Position().x;
            return !KivUI::IsShowingPopup() && KivUICoordinates::MinX() <= x &&
                   x <= KivUICoordinates::MaxX() && ScreenMain::instance->NOT_IN_TRANSITION();
        });
}

// The first reward goes to the main place and the others into the grid. The choice rests on
// rewardIcons being empty, so the old icons have to be cleaned up before the loop.
void CmpIAPVIP::ShowRewardIcons() {
    CleanupKivCmpList(rewardIcons);
    for (const auto& reward : def->Rewards()) {
        const auto place =
            rewardIcons.empty() ? MainItemContainer_Transform : SecondaryItemGrid_Grid->transform;
        rewardIcons.push_back(CmpRewardIcon::Spawn(place, ICON_DEPTH));
        rewardIcons.back()->SetContent(Rewards::AsBrought(reward, CLUB_PRIZE, collected),
                                       {.useLabel = true, .infoPopupOnClick = true});
        if (collected) rewardIcons.back()->SetFinalIconDisabled();
    }
    SecondaryItemGrid_Grid->Reposition();
}

// With 300 of 500 points the bar is at 0.6 and 200 are to go; with 700 it stays at 1 and 0 are to
// go. A milestone of 0 counts as full, which also avoids a division by zero.
void CmpIAPVIP::ShowProgress(int shards) {
    ProgressFill_Sprite->SetFillAmount(def->milestone > 0 ? Clamp01(float(shards) / float(def->milestone))
                                                          : 1);
    ProgressLabel_KivLabel->SetText(TextWithValue("ui_common_to_go", std::max(def->milestone - shards, 0)));
}

// Replaces a count that is still running. onFinished is called when the count ends, whether or not
// the milestone was reached, but not if the tile is refilled or destroyed before that.
void CmpIAPVIP::FillUp(float fillTime, std::function<void()> onFinished) {
    GAME::StopCR(fillCR);
    fillCR = GAME::RunCR(FillEffectCR(fillTime, std::move(onFinished)));
}

Routine CmpIAPVIP::FillEffectCR(float fillTime, std::function<void()> onFinished) {
    const Ref<CmpIAPVIP> self = this;
    const int goal = PlayerManager::Vip().shards;
    const auto show = [self](int shards) {
        KivAudio::PlaySound(eSoundFXType::StatIncreaseTicker);
        if (self) self->ShowProgress(shards);
    };
    // The count stops at the milestone even if the player has more. From 300 seen points, with a
    // milestone of 500 and 700 in the account, it runs from 300 to 500, and playerShards becomes
    // 700 afterwards.
    const Routine count = KivCR::IntCounter(show, playerShards, std::min(def->milestone, goal), fillTime);
    co_yield count;
    if (!self) co_return;
    // These are set before onFinished runs, because the callback asks IsInProgress to learn
    // whether the milestone was reached.
    playerShards = goal;
    canCollect = goal >= def->milestone;
    if (canCollect) BurstOpen();
    SafeInvoke(onFinished);
}

// The button replaces the bar first, so that a tile out of view also ends up in the right state;
// only the effects and the sound are left out there.
void CmpIAPVIP::BurstOpen() {
    SetActiveTo(ProgressContainer_Transform, false);
    ShowAction("ui_common_collect");
    if (!sceneObject->IsActiveInHierarchy()) return;   // the player has gone to another tab
    CmpParticleEffect::Spawn(GameDefinition().legChestExplosion, Vec2(CostContainer_Transform->Position()));
    KivCR::Pop(transform, 0.2f, 0.2f);
    KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
    FlashAll(transform);
}

void CmpIAPVIP::CollectClicked() {
    KivAudio::PlaySound(canCollect ? eSoundFXType::UI_ButtonSpendShards : eSoundFXType::UI_MenuNochest);
    if (!canCollect) return;
    const auto receive = [self = Ref(this)](VipBundleCollectResponse& answer) {
        // Noted now, while the answer is at hand, since the callback that needs it runs later.
        const bool hasChest = !answer.rewardData->chestRewards.empty();
        InnerScreenStore::instance->RefreshNewFlags();
        // place lives in the callback and goes up with each call, so the first reward flashes the
        // icon at 0, the next the one at 1, in the order of rewardIcons.
        HandOverRewards(answer.rewardData,
                        {.fromEach = [self, place = 0](auto&) mutable { return FlashIcon(self, place++); },
                         .beforeChests = [=] { return GAME::RunCR(TickOffCR(self, hasChest)); },
                         .returnTab = eMainSelectionType::Store,
                         .storeTab = eStoreTabType::Vip});
    };
    AskStore(Asking<VipBundleCollectResponse>("player/collectVipMilestone",
                                              With<VipBundleCollectRequest>(def->id)),
             receive);
}

// Returns the place from which a reward sets out, or an empty Ref if the tile or its icon no
// longer exists.
Ref<Transform> CmpIAPVIP::FlashIcon(const Ref<CmpIAPVIP>& tile, int place) {
    const auto icon = tile ? GetValueClampedAt(tile->rewardIcons, place) : nullptr;
    if (!icon) return {};
    FlashAll(icon->transform);
    KivCR::Pop(icon->transform, 0.15f, 0.25f);
    return icon->transform;
}

// Static, with the tile as a Ref, so that the part about the chests still runs when the tile is
// gone.
Routine CmpIAPVIP::TickOffCR(Ref<CmpIAPVIP> tile, bool hasChest) {
    if (tile) {
        // Refresh reads the account again and switches the tick's container on or off, so it comes
        // before the container is scaled up from nothing.
        tile->Refresh();
        GAME::RunCR(KivCR::Scale(tile->PurchasedContainer_Transform, Vec3(0), Vec3(1), TICK_SECONDS,
                                 KivUI::curves().hugeOverShoot));
        KivAudio::PlaySound(eSoundFXType::RewardChest);
    }
    if (!hasChest) co_return;
    InnerScreenStore::instance->IgnoreVipSort();
    co_yield Seconds{CHEST_DELAY};
}

// The count is stopped first, so that it can't reach the tile while its parts are taken down.
void CmpIAPVIP::Destroy() {
    GAME::StopCR(fillCR);
    CleanupKivCmpList(rewardIcons);
    StoreTile::Destroy();
}
