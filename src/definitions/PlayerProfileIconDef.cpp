/*
 * Decides whether a player owns a profile icon and, if not, which text tells how to get it. Both
 * follow unlockType, which also gives unlockValues their meaning: a card, a level, a number of
 * wins or an arena. Ownership is worked out afresh from the player's record, the cards and the
 * time; only Rewarded icons are looked up in a stored list. PlayerOwns supplies these for the
 * local player, while IsOwnedBy takes them from its caller. A new unlock type needs a case in
 * IsOwnedBy and in LockedText.
 */
#include "definitions/PlayerProfileIconDef.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "core/KivLogger.hpp"
#include "core/ListExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(ePlayerProfileUnlockType, None, DefaultOwned, Rewarded, CardToLevel, AcquiredCard, PlayerLevel, Wins,
        ArenaUnlocked)
KV_RECORD(ProfileUnlockValueDef, void, niceName, value)
KV_RECORD(PlayerProfileIconDef, TimedReleaseDef, name, rarity, sortId, costType, cost, unlockType,
          showIfUnowned, unlockValues)

std::string PlayerProfileIconDef::Name() const {
    return KivLoc::GetText("ui_profile_icon_name_" + std::to_string(id));
}
std::string PlayerProfileIconDef::Desc() const {
    return KivLoc::GetText("ui_profile_icon_desc_" + std::to_string(id));
}
std::string PlayerProfileIconDef::Type() { return KivLoc::GetText("ui_profile_icon"); }

std::optional<int> PlayerProfileIconDef::UnlockValue(size_t index) const {
    // Values are stored as floats and cut to whole numbers, so 7.9 becomes 7. An index past the
    // end gives nullopt, which callers must handle before they dereference.
    return index < unlockValues.size() ? std::optional(int(unlockValues[index].value)) : std::nullopt;
}

Ptr<CardDef> PlayerProfileIconDef::UnlockCard() const {
    return LookupDefinition<CardDef>(UnlockValue(0).value_or(-1));
}

bool PlayerProfileIconDef::PlayerOwns() const {
    const auto& player = PlayerManager::playerData;
    // Until there is player data, no icon counts as owned.
    return player && IsOwnedBy(*player, PlayerManager::cards.GetList(), UtcNow());
}

bool PlayerProfileIconDef::IsOwnedBy(const PlayerClientData& player, const std::vector<Ptr<CardInst>>& cards,
                                     DateTime now) const {
    // Comes before all unlock types, so a disabled icon is not owned even by a player who was
    // rewarded with it.
    if (!enabled) return false;
    const std::optional<int> value = UnlockValue(0);
    // The card's definition has to be found before the player's cards are searched for its id.
    const auto hasCard = [&](int level) {
        return UnlockCard() && std::ranges::any_of(cards, [&](auto& card) {
                   return card->cardDefId == *value && card->level >= level;
               });
    };
    switch (unlockType) {
    // The one case that depends on the release times; the others ignore them.
    case ePlayerProfileUnlockType::DefaultOwned: return IsAvailable(now);
    case ePlayerProfileUnlockType::Rewarded: return Contains(player.ownedProfileIconIds, id);
    // Exactly two values are required, which also makes the second one certain to exist. With 12
    // and 5 the player needs card 12 at level 5 or above.
    case ePlayerProfileUnlockType::CardToLevel: return unlockValues.size() == 2 && hasCard(*UnlockValue(1));
    case ePlayerProfileUnlockType::AcquiredCard: return hasCard(0);
    // A negative value is met by everyone. With 10, level 9 is too low and level 10 is enough.
    case ePlayerProfileUnlockType::PlayerLevel: return value && (*value < 0 || int(player.level) >= *value);
    case ePlayerProfileUnlockType::Wins: return value && player.wins >= *value;
    case ePlayerProfileUnlockType::ArenaUnlocked:
        if (!value) return false;
        // The arena's id is compared directly with the tier, so arena ids must rise in the order
        // of the tiers.
        if (LookupDefinition<ArenaDef>(*value)) return player.highestTier >= *value;
        KivLogger::LogError("[PlayerProfileIconDef] ==> ePlayerProfileUnlockType.ArenaUnlocked   Arena Def "
                            "Not Found -->  Id {0}",
                            *value);
        return false;
    default: return false;
    }
}

std::string PlayerProfileIconDef::LockedText() const {
    const std::optional<int> value = UnlockValue(0);
    const auto text = [&](std::string_view name, const std::string& with) {
        // The number of the unlock type is part of the text's key: CardToLevel uses
        // profile_unlock_3. Reordering the enum would therefore attach the wrong texts.
        return TextWith("profile_unlock_" + std::to_string(int(unlockType)), name, with);
    };
    const auto valueText = [&](std::string_view name) {
        return value ? text(name, std::to_string(*value)) : "";
    };
    switch (unlockType) {
    case ePlayerProfileUnlockType::Rewarded: return text("", "");
    case ePlayerProfileUnlockType::CardToLevel:
        // Nothing is told about a card that the player has never seen.
        if (unlockValues.size() != 2 || !UnlockCard() || !PlayerManager::cards.ContainsKey(*value)) return "";
        // This text has two placeholders: the name is filled in first, then the level in the
        // result.
        return Replaced(text("{NAME}", UnlockCard()->Name()), "{LEVEL}", std::to_string(*UnlockValue(1)));
    case ePlayerProfileUnlockType::AcquiredCard:
        return UnlockCard() ? text("{NAME}", UnlockCard()->Name()) : "";
    case ePlayerProfileUnlockType::PlayerLevel: return valueText("{LEVEL}");
    case ePlayerProfileUnlockType::Wins: return valueText("{COUNT}");
    case ePlayerProfileUnlockType::ArenaUnlocked:
        return LookupDefinition<ArenaDef>(value.value_or(-1)) ? valueText("{ID}") : "";
    default: return "";
    }
}

std::vector<std::string> PlayerProfileIconDef::ErrorCheck() const {
    DefinitionProblems problems;
    // The override replaces the base's check, so the base's problems have to be added by hand.
    problems.Add(TimedReleaseDef::ErrorCheck());
    // A missing value goes into the checks below as id -1.
    const int value = UnlockValue(0).value_or(-1);
    if (unlockType == ePlayerProfileUnlockType::AcquiredCard ||
        unlockType == ePlayerProfileUnlockType::CardToLevel)
        problems.UnlessEnabled<CardDef>(value, "unlockValues");
    // An arena needs only to exist, whereas a card must also be enabled. This matches IsOwnedBy,
    // which just looks the arena up.
    if (unlockType == ePlayerProfileUnlockType::ArenaUnlocked)
        problems.UnlessThere<ArenaDef>(value, "unlockValues");
    return problems.found;
}
