/*
 * Decides what a tap on a reward does and fills the popup that explains the simpler kinds.
 * ShowInfo plays a sound or opens a popup according to the reward's type; for emotes, profile
 * icons, boosts and cards known only by rarity it opens PopupRewardInfo itself. SetContent then
 * takes picture and texts from RewardLook, or straight from the content when that holds no reward.
 */
#include "screens/rewards/PopupRewardInfo.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"
#include "core/KivUtils.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(RewardInfoContent, void, reward, atlas, iconName, title, desc)
KV_RECORD(PopupRewardInfo, PopupWindow, TitleLabel_Label, TypeLabel_Label, DescriptionLabel_Label,
          IconDock_Transform)

constexpr int ICON_DEPTH = 5;

// Season rewards are turned into a plain reward first, so both overloads follow the same switch.
bool PopupRewardInfo::ShowInfo(const SeasonRewardDef& reward) { return ShowInfo(*reward.ToRewardInst()); }

bool PopupRewardInfo::ShowInfo(const RewardInst& reward) {
    switch (reward.rewardType) {
    case eRewardType::HardCurrency: KivAudio::PlaySound(eSoundFXType::UI_ButtonShards); return false;
    case eRewardType::SoftCurrency: KivAudio::PlaySound(eSoundFXType::UI_ButtonCoins); return false;
    case eRewardType::Skin:
        KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical);
        // An unknown skin opens nothing, yet the answer is still true. Chests and cards do the
        // same: true means that the type is handled here, not that a popup is open.
        if (KivDefinition::LookupDefinition<SkinDef>(reward.defId)) ShowSkinInfo(reward.defId);
        break;
    case eRewardType::Chest:
        if (const auto chest = KivDefinition::LookupDefinition<ChestDef>(reward.defId))
            KivUI::Show<PopupChestInfo>(ChestInfoContent{.def = chest, .showPurchaseButton = false});
        break;
    case eRewardType::Card:
        KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathWhoosh);
        if (const auto card = KivDefinition::LookupDefinition<CardDef>(reward.defId)) ShowCardDetails(card);
        break;
    case eRewardType::Emote:
    case eRewardType::RandomCardOfRarity:
    case eRewardType::ProfileIcon:
    case eRewardType::WildCardOfRarity:
    case eRewardType::SeasonSPBoost:
        KivAudio::PlaySound(eSoundFXType::UI_SwipeQuick);
        // The popup outlasts this call while `reward` is only a reference, so it gets a copy of
        // its own.
        KivUI::Show<PopupRewardInfo>(RewardInfoContent{.reward = Ptr<RewardInst>::Make(reward)});
        break;
    default: return false;
    }
    return true;
}

// "Emote - Rare"; empty for the types that need no such line.
static std::string KindText(eRewardType type, const RewardLook& look) {
    const char* token = type == eRewardType::Emote         ? "ui_common_emote"
                        : type == eRewardType::ProfileIcon ? "ui_common_icon"
                                                           : nullptr;
    // An empty sprite means that the definition wasn't found, so there is no rarity to name
    // either.
    if (!token || look.sprite.empty()) return "";
    return Formatted("{0} - [{1}]{2}[-]", KivLoc::GetText(token), RGBAHex(look.rarityColor), look.rarityName);
}

void PopupRewardInfo::SetContent(const UIContent& c) {
    // The icon is spawned once and reused each time the popup gets new content.
    if (!icon) icon = CmpRewardIcon::Spawn(IconDock_Transform, ICON_DEPTH);
    const auto content = c.As<RewardInfoContent>();
    if (!content) return;
    // Starts with the ready texts; a reward replaces the whole look, so title and desc count only
    // without one.
    RewardLook look{.name = content->title, .description = content->desc};
    if (content->reward) {
        look = RewardLook::Of(*content->reward);
        icon->SetContent(content->reward, {.useLabel = true});
    } else {
        icon->SetIcon(content->atlas, content->iconName);
    }
    TitleLabel_Label->SetText(look.name);
    DescriptionLabel_Label->SetText(look.description);
    // Set in both cases, as the label would otherwise keep the line of the reward shown before.
    TypeLabel_Label->SetText(content->reward ? KindText(content->reward->rewardType, look) : "");
}
