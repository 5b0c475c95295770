/*
 * Turns a reward of any type into one RewardLook with picture, texts, rarity and colours, so that
 * widgets need no switch over types. LookByType fills in what depends on the type, looking up the
 * definition where there is one; RewardLook::Of then adds the rarity's name and colours on top.
 * ShowFitted puts a sprite onto a widget and keeps its proportions. The small functions at the end
 * build texts and sprite names from a rarity or a tier.
 */
#include "screens/rewards/RewardLook.hpp"
#include "content/KivLoc.hpp"
#include "core/CONST.hpp"
#include "core/KivLogger.hpp"
#include "core/KivUtils.hpp"
#include "core/NumberExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include <set>

constexpr int SMALL_DRAWING = 64;   // units up to which the small drawings of the currencies stay sharp

// None when the definitions lack it, which is told once for each reward.
template <class T> static Ptr<T> DefinitionOf(const RewardInst& reward) {
    // Each T has a set of its own, so a skin and a chest that share an id are both reported.
    static std::set<int> told;
    auto def = KivDefinition::LookupDefinition<T>(reward.defId);
    if (!def && told.insert(reward.defId).second)
        KivLogger::LogWarning("There is no {0} {1}: the reward is shown without a picture", TypeOf<T>().name,
                              reward.defId);
    return def;
}

static std::string WithRarity(const char* token, eRarityType rarity) {
    return TextWith(token, "{RARITY}", LocalizedName(rarity));
}

// Sets tileColors itself. RewardLook::Of takes that as the sign to leave the colours alone, so the
// Common rarity given here adds a name but no rarity colour.
static RewardLook CurrencyLook(eCurrencyType currency, int amount) {
    const GameDef& tuning = GameDefinition();
    return {.atlas = tuning.uiAtlas,
            .sprite = IconName(currency),
            .name = LocalizedName(currency),
            .amountText = ToCommaString(amount),
            .rarity = eRarityType::Common,
            .tileColors = &tuning.GetStoreCurrencyItemColors(currency)};
}

static RewardLook LookByType(const RewardInst& reward) {
    const GameDef& tuning = GameDefinition();
    const std::string plus = "+" + std::to_string(reward.amount);
    // For RandomCardOfRarity and WildCardOfRarity defId holds the rarity itself. For the other
    // types this value means nothing and must not be used.
    const auto rarity = eRarityType(reward.defId);   // of the two types that name no definition
    // The braced returns fill RewardLook by position: atlas, sprite, name, description,
    // amountText, rarity. Changing the order of its fields would mix up the texts here without an
    // error.
    switch (reward.rewardType) {
    case eRewardType::HardCurrency: return CurrencyLook(eCurrencyType::HardCurrency, reward.amount);
    case eRewardType::SoftCurrency: return CurrencyLook(eCurrencyType::SoftCurrency, reward.amount);
    case eRewardType::Skin:
        if (const auto skin = DefinitionOf<SkinDef>(reward))
            return {
                tuning.skinAtlas, skin->Icon(), skin->Name(), skin->Desc(), KivLoc::GetText("ui_common_skin"),
                skin->rarity};
        break;
    case eRewardType::Chest:
        if (const auto chest = DefinitionOf<ChestDef>(reward))
            return {tuning.chestAtlas,
                    chest->icon,
                    chest->GetLocalizedName(),
                    "",
                    KivLoc::GetText("ui_chest_title"),
                    chest->rarity};
        break;
    case eRewardType::Card:
        if (const auto card = DefinitionOf<CardDef>(reward))
            return {card->Atlas(), card->IconName(), card->Name(), card->Desc(), plus, card->rarity};
        break;
    case eRewardType::Emote:
        if (const auto emote = DefinitionOf<EmoteDef>(reward))
            return {tuning.emoteAtlas, emote->IconName(), emote->Name(),
                    emote->Desc(),     EmoteDef::Type(),  emote->rarity};
        break;
    case eRewardType::ProfileIcon:
        if (const auto icon = DefinitionOf<PlayerProfileIconDef>(reward))
            return {tuning.profileAtlas, icon->SpriteName(),           icon->Name(),
                    icon->Desc(),        PlayerProfileIconDef::Type(), icon->rarity};
        break;
    case eRewardType::RandomCardOfRarity:
        return {tuning.chestAtlas,
                "Icon_Reward_Card_" + std::to_string(reward.defId),
                WithRarity("ui_random_card_rarity_title", rarity),
                KivLoc::GetText("ui_random_card_rarity_desc"),
                plus,
                rarity};
    case eRewardType::WildCardOfRarity:
        return {tuning.chestAtlas,
                "Icon_Reward_WildCard_" + std::to_string(reward.defId),
                KivLoc::GetText("ui_wildcard_name"),
                WithRarity("ui_wildcard_desc", rarity),
                plus,
                rarity};
    case eRewardType::SeasonSPBoost:
        // No rarity is given, so it stays Null and RewardLook::Of adds neither a name nor colours.
        // An amount of 20 reads "+20%".
        return {tuning.uiAtlas, "Icon_SP_Boost", KivLoc::GetText("ui_season_sp_bonus_info_name"),
                KivLoc::GetText("ui_season_sp_bonus_info_desc"), Localized(plus + "%")};
    default: break;
    }
    // Reached by types without a case and by those whose definition is missing. Only the amount is
    // filled in, so the sprite is empty and the rarity Null.
    return {.amountText = plus};
}

RewardLook RewardLook::Of(const RewardInst& reward) {
    RewardLook look = LookByType(reward);
    const bool isCard =
        reward.rewardType == eRewardType::Card || reward.rewardType == eRewardType::RandomCardOfRarity;
    // Cards use the general word for the rarity, other things the one for items. A wildcard counts
    // as an item here.
    if (look.rarity != eRarityType::Null)
        look.rarityName = isCard ? LocalizedName(look.rarity) : ItemRarityText(look.rarity);
    // Currencies leave here because they brought tile colours, and looks without a rarity because
    // there is nothing to look up.
    if (look.tileColors || look.rarity == eRarityType::Null) return look;
    look.rarityColor = GameDefinition().GetRarityColor(look.rarity);
    look.tileColors = &GameDefinition().GetStoreItemColors(look.rarity);
    // Cards and wildcards keep the default amountColor; a random card of a rarity does get the
    // rarity's colour.
    if (reward.rewardType != eRewardType::Card && reward.rewardType != eRewardType::WildCardOfRarity)
        look.amountColor = look.rarityColor;
    return look;
}

RewardLook RewardLook::Of(const SeasonRewardDef& reward) { return Of(*reward.ToRewardInst()); }

// Only the two currency icons have a larger drawing; any other name comes back unchanged.
static std::string_view LargeDrawingOf(std::string_view sprite) {
    if (sprite == "Currency_Coin_Icon") return "Icon_Reward_Coins";
    return sprite == "Currency_Star_Icon" ? "Icon_Reward_Gems" : sprite;
}

void RewardLook::ShowOn(const Ref<Sprite>& target, int side) const {
    ShowFitted(target, atlas, sprite, side);
}

void ShowFitted(const Ref<Sprite>& target, const Ptr<Atlas>& atlas, std::string_view sprite, int side) {
    // This must come before the lookup below, since the size is worked out from the drawing that
    // is really shown. A side of 64 still takes the small one, 65 the large one.
    if (side > SMALL_DRAWING) sprite = LargeDrawingOf(sprite);
    target->SetAtlas(atlas);
    target->SetSprite(sprite);
    // Without an atlas, one that holds the sprite is searched for. If the sprite isn't found, the
    // target keeps the size it had.
    const auto holder = atlas ? atlas : Atlas::Holding(sprite);
    const AtlasSprite* found = holder ? holder->Find(sprite) : nullptr;
    if (!found) return;
    // The longer edge becomes `side`: a 200 by 100 sprite with side 128 is scaled by 0.64 to 128
    // by 64.
    const Vec2 size = found->Size() * (float(side) / std::max(found->Size().x, found->Size().y));
    target->SetSize(RoundToInt(size.x), RoundToInt(size.y));
}

std::string ItemRarityText(eRarityType rarity) {
    return KivLoc::GetText("ui_item_rarity_" + std::to_string(int(rarity)));
}

std::string CardFrameSprite(eRarityType rarity) {
    // The clamp keeps the name within the frames from Common to Heroic, whatever rarity comes in.
    return "Card_" + std::string(NameOf(std::clamp(rarity, eRarityType::Common, eRarityType::Heroic)));
}

std::string ChestTierText(int tier) {
    // Tier 0 has a text of its own without a number; tier 3 puts "3" in place of {LEVEL}.
    return tier == 0 ? KivLoc::GetText("training_arena_tier_number")
                     : TextWith("generic_level", "{LEVEL}", std::to_string(tier));
}
