/*
 * Shows a reward on a tile and, if it belongs to a social network, lets the player earn it by
 * following. ShowGoods comes first, because it clears the tile and its tap action; OfferNetwork
 * then lays name, icon, colours and a new action over it. A tap runs Follow, which asks the
 * server, opens the link on success and starts PresentCR, where the derived class presents the
 * prize after a delay.
 */
#include "screens/store/RewardTile.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/RewardedAdsConfig.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Services.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ClickShield.hpp"
#include "hub/Rewards.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/StoreRequest.hpp"
#include "tuning/MenuTuning.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(RewardTile, StoreTile, SocialIcon_Sprite, BGDisabled_Transform)

constexpr float REWARD_DELAY = 1;   // seconds: the browser opens first

static bool IsCounted(eRewardType type) {
    using enum eRewardType;
    // For these types no amount is written; the label stays blank from Clear.
    return type != Skin && type != Chest && type != Emote && type != ProfileIcon;
}

static void ShowChestInfo(int chestDefId) {
    // While a chest request is under way the tap is dropped, without even a sound.
    if (PlayerDataMediator::curChestServerAction != eChestServerAction::None) return;
    KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    KivUI::Show<PopupChestInfo>(ChestInfoContent{.def = KivDefinition::LookupDefinition<ChestDef>(chestDefId),
                                                 .showPurchaseButton = false});
}

void RewardTile::SetAvailable(bool available) {
    EnableTaps(available);
    SetActiveTo(BGDisabled_Transform, !available);
    SetActiveTo(PurchasedContainer_Transform, !available);
    // An available tile keeps its cost and glow as they are, so the caller decides whether they
    // show. An unavailable one loses both.
    if (available) return;
    SetActiveTo(CostContainer_Transform, false);
    SetActiveTo(BGGlow_Transform, false);
}

void RewardTile::ShowGoods(const RewardInst& reward) {
    const RewardLook look = RewardLook::Of(reward);
    const bool isChest = reward.rewardType == eRewardType::Chest;
    // Has to come before the parts are filled, since it blanks the labels and hides the radial.
    // That is also what removes an old amount when the new reward has none.
    Clear();
    SetActiveTo(SocialIcon_Sprite, false);
    SetActiveTo(BGDisabled_Transform, false);
    SetActiveTo(BGRadial_Transform, true);
    if (look.tileColors) ShowGround(*look.tileColors);
    look.ShowOn(Icon_Sprite, iconSide);
    if (IsCounted(reward.rewardType)) QuantityLabel_Label->SetText(ToCommaString(reward.amount));
    EnableTaps(isChest);
    // Tiles are reused, so the action of the earlier reward must go, or a former chest would keep
    // its info popup.
    onClick = nullptr;
    if (isChest) onClick = [id = reward.defId] { ShowChestInfo(id); };
}

static bool IsFollowed(const SocialRewardDef& network) {
    return Contains(PlayerManager::playerData->followedMedia, network.platform);
}

Ptr<RewardInst> RewardTile::PresentOf(const SocialRewardDef& network) {
    return Rewards::AsBrought(network.reward, NETWORK_PRIZE, IsFollowed(network));
}

bool RewardTile::OfferNetwork(const SocialRewardDef& network, std::function<void()> onComplete) {
    const bool isToFollow = !IsFollowed(network);
    Name_Label->SetText(network.Title());
    SetActiveTo(SocialIcon_Sprite, true);
    SocialIcon_Sprite->SetSprite(network.iconName);
    ShowGround({.gradientTop = network.gradientTop,
                .gradientBottom = network.gradientBottom,
                .radialColor = network.radialColor,
                .innerColor = network.gradientTop});
    // The lambda holds its own copies of network and onComplete, as the references given here may
    // end before the tap.
    onClick = [this, network, onComplete] { Follow(network, onComplete); };
    SetAvailable(isToFollow);
    return isToFollow;
}

// A copy: the action may give the tile another one.
void RewardTile::Clicked() { SafeInvoke(std::function(onClick)); }

void RewardTile::EnableTaps(bool enable) { BG_KivButton->EnableButton(enable); }

void RewardTile::Follow(const SocialRewardDef& network, std::function<void()> onComplete) {
    // The answer comes later, so the callback holds a Ref and tests it before it touches the tile.
    const auto take = [self = Ref(this), url = network.url, onComplete](const SocialFollowResponse& answer) {
        if (!self) return;
        Services::OpenLink(url);
        // Closes the tile to taps before the delay in PresentCR begins, so a second tap can't ask
        // again in that time.
        self->SetAvailable(false);
        GAME::RunCR(PresentCR(self, answer.reward, onComplete));
    };
    KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    // Binding the platform leaves a function that takes just the success and failure callbacks, as
    // AskStore expects of `send`. onComplete is passed as the failure action too; on success
    // PresentCR calls it.
    AskStore(std::bind_front(PlayerDataMediator::SocialFollow, network.platform), take, onComplete);
}

// Takes its arguments by value, because the routine goes on after its caller has returned and its
// references have ended.
Routine RewardTile::PresentCR(Ref<RewardTile> tile, Ptr<RewardData> reward,
                              std::function<void()> onComplete) {
    // Lives as long as the routine, so it spans the delay and the call that presents the prize.
    const ClickShield shield;   // the prize is shown where it was earned
    co_yield Seconds{REWARD_DELAY};
    // Runs before the prize is presented and may close what holds the tile, which is why the tile
    // is tested only afterwards.
    SafeInvoke(onComplete);
    if (tile) tile->PresentFollowReward(reward);
}
