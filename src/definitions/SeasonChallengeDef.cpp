/*
 * Writes the names and descriptions of season challenges by putting their values into localized
 * texts, and checks the ids they refer to. The type decides how value2 is read: as a number, a
 * definition's id or an enum's value. NamedValue2 serves both texts, while TextOfValue2 adds the
 * types that show value2 only in the description. A new type that uses value2 therefore needs a
 * place in one of them, and in ErrorCheck if it holds an id.
 */
#include "definitions/SeasonChallengeDef.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eSeasonChallengeType, None, PlayMatch, Wins, WinsWithManaLess, WinsWithManaMore, WinsWithHero,
        WinStreak, StellarVictories, PlayManaLess, PlayManaMore, PlayCardsInGame, PlayCardFaction, PlayCard,
        PlayCardRarity, HeroDamage, EngineKOs, TroopKOs, EngineDamage, CollectCrowns, UseAbilities,
        UseSpecificAbility, UseUltimateAbility, KOWithUltimateAbility, OpenChests, CollectCards, UpgradeCards,
        SpendGold, CollectCardRarity, PlayCardsOfType, CollectGold, CollectShards, PlayCardsFromArena,
        WinOvertimeMatches, WinWithinTime, WinWithHeartsLeft, PlayFriendlyMatches, EarnTrophies,
        CollectFreeGifts, PlayOnDifferentDays, GainSeasonLevels, CompleteQuests, WinsWithoutUsingAbilities,
        COUNT)
KV_RECORD(SeasonChallengeDef, KivDefinition, type, nameToken, descToken, spReward, difficulty, value1, value2)
KV_RECORD(SeasonChallengeSchemaDef, void, id, enabled, seasonId, type, typeOrder, challengeDefId)

constexpr const char* VALUE2 = "{VALUE2}";
// Shown in place of a name when no definition has the id, so that a text can still be built.
constexpr const char* UNKNOWN = "DEF NULL";

template <class T> static std::string NameOfDef(int id) {
    const auto def = KivDefinition::LookupDefinition<T>(id);
    return def ? std::string(def->Name()) : UNKNOWN;
}

// What stands in the texts for value2; these types name it in the challenge's name, too.
static std::optional<std::string> NamedValue2(const SeasonChallengeDef& challenge) {
    switch (challenge.type) {
    // The hero is looked up as a card, so value2 is a card's id and not that of a RuvududoDef;
    // ErrorCheck does the same.
    case eSeasonChallengeType::WinsWithHero: return NameOfDef<CardDef>(challenge.value2);
    case eSeasonChallengeType::PlayCardFaction: return LocalizedName(eFactionName(challenge.value2));
    case eSeasonChallengeType::PlayCardRarity:
    case eSeasonChallengeType::CollectCardRarity:
        // -1 stands for no rarity and must not be cast to the enum; for card types below, that
        // value is 0.
        return challenge.value2 == -1 ? "NULL" : LocalizedName(eRarityType(challenge.value2));
    case eSeasonChallengeType::PlayCardsOfType:
        return challenge.value2 == 0 ? "NULL" : LocalizedName(eCardType(challenge.value2));
    default: return std::nullopt;
    }
}

static std::optional<std::string> TextOfValue2(const SeasonChallengeDef& challenge) {
    switch (challenge.type) {
    case eSeasonChallengeType::WinsWithManaLess:
    case eSeasonChallengeType::WinsWithManaMore:
    case eSeasonChallengeType::PlayManaLess:
    case eSeasonChallengeType::PlayManaMore:
    case eSeasonChallengeType::PlayCardsInGame:
    case eSeasonChallengeType::WinWithinTime:
    case eSeasonChallengeType::WinWithHeartsLeft: return std::to_string(challenge.value2);
    case eSeasonChallengeType::UseSpecificAbility: return NameOfDef<AbilityDef>(challenge.value2);
    case eSeasonChallengeType::PlayCardsFromArena: return NameOfDef<ArenaDef>(challenge.value2);
    // Types that name value2 in the title show it the same way here; the rest get nothing.
    default: return NamedValue2(challenge);
    }
}

std::string SeasonChallengeDef::Name() const {
    const std::string text = KivLoc::GetText(nameToken);
    const auto value = NamedValue2(*this);
    // Without a value the text is left as it stands, even if it holds the placeholder.
    // WinsWithManaLess with value2 4 gets no number here, but "4" in Desc.
    return value ? Replaced(text, VALUE2, *value) : text;
}

std::string SeasonChallengeDef::Desc() const {
    // value1 goes in for all types, value2 only where the type has a text for it.
    const std::string text = TextWith(descToken, "{VALUE1}", ToCommaString(value1));
    const auto value = TextOfValue2(*this);
    return value ? Replaced(text, VALUE2, *value) : text;
}

std::vector<std::string> SeasonChallengeDef::ErrorCheck() const {
    DefinitionProblems problems;
    switch (type) {
    case eSeasonChallengeType::WinsWithHero:
    // Both types keep a card's id in value2, though only WinsWithHero puts its name into the
    // texts.
    case eSeasonChallengeType::PlayCard: problems.UnlessThere<CardDef>(value2, "value2"); break;
    case eSeasonChallengeType::UseSpecificAbility: problems.UnlessThere<AbilityDef>(value2, "value2"); break;
    case eSeasonChallengeType::PlayCardsFromArena: problems.UnlessThere<ArenaDef>(value2, "value2"); break;
    // Other types hold no definition's id in value2, so nothing is looked up.
    default: break;
    }
    return problems.found;
}
