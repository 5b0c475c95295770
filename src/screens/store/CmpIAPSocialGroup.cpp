#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ListExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Services.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/store/StoreShelves.hpp"
#include "screens/store/StoreTile.hpp"

constexpr float REWARD_DELAY = 1;   // seconds: the browser opens first

class CmpIAPSocial : public StoreTile {
public:
    void SetContent(const SocialRewardDef& def) {
        network = def;
        ShowReward(*def.reward);
        IsFollowed() ? ShowTaken(nullptr) : ShowAction("ui_shop_social_section");
        Name_Label->SetText(def.Title());
        SocialIcon_Sprite->SetSprite(def.iconName);
    }

private:
    bool IsFollowed() const { return Contains(PlayerManager::playerData->followedMedia, network.platform); }

    void Clicked() override {
        if (IsFollowed()) return;
        KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
        ScreenOverlay::instance->ShowPurchasingClickShield(true);
        const auto release = [] { ScreenOverlay::instance->ShowPurchasingClickShield(false); };
        PlayerDataMediator::SocialFollow(
            network.platform,
            [self = Ref(this), def = network, release](const SocialFollowResponse& answer) {
                if (!answer.success) return release();
                Services::OpenLink(def.url);
                if (self->network.platform == def.platform) self->SetContent(def);
                RoutineHost::DelayedFunction(
                    [self, reward = answer.reward, release] {
                        release();
                        HandOverRewards(reward, {.from = self->transform,
                                                 .returnTab = eMainSelectionType::Store,
                                                 .storeTab = eStoreTabType::Social});
                    },
                    REWARD_DELAY);
            },
            release);
    }

    Ref<Sprite> SocialIcon_Sprite;
    SocialRewardDef network;
};
KV_RECORD(CmpIAPSocial, StoreTile, SocialIcon_Sprite)
KV_RECORD(CmpIAPSocialGroup, StoreSection)

void CmpIAPSocialGroup::Init() {
    ClearTiles();
    for (const SocialRewardDef& network : DefManager::shopDefsFile->socialMediaRewards)
        AddTile<CmpIAPSocial>()->SetContent(network);
    LayOut();
}
