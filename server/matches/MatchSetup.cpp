/*
 * Builds the two sides of a match and joins them into a setup. Players come from an account, by
 * way of PlayerWith, which looks up each card among those the account owns. A computer opponent is
 * drawn from the card definitions instead and measured against a finished player, who must
 * therefore exist first. EqualiseLevels works on the joined setup and overwrites the levels that
 * were copied into it.
 */
#include "server/matches/MatchSetup.hpp"
#include "account/records/PlayerClientData.hpp"
#include "core/SequenceExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/SettingType.hpp"
#include "engine/core/Random.hpp"
#include <algorithm>

constexpr int BEGINNERS_LEVEL = 2;        // of the computer's cards, at most
constexpr int TROPHIES_PER_LEVEL = 300;   // that its opponent has for each further one
constexpr const char* COMPUTER_NAMES[] = {"Bramble",  "Tansy", "Old Hob", "Pickle",
                                          "Marigold", "Wick",  "Fennel",  "Sir Crumb"};
constexpr int COMPUTER_PORTRAITS[] = {1, 2, 3, 4, 5, 6, 8, 9, 10, 11, 12, 13, 14, 15};

// A card that the account does not own comes back as NONE, which counts as false; a level below 1
// is raised to 1.
static MatchCard CardOf(const PlayerClientData& account, int cardDefId) {
    for (const auto& card : account.cards) {
        if (card->cardDefId == cardDefId) return {cardDefId, std::max(card->level, 1)};
    }
    return {};
}

static MatchPlayer PlayerWith(const TeamInst& deck, const PlayerClientData& account) {
    MatchPlayer player{.id = account.id,
                       .name = account.name,
                       .hero = CardOf(account, deck.ruvududoCardDefId),
                       .engine = CardOf(account, deck.engineCardDefId),
                       .tier = account.tier,
                       .trainingBattlesWon = account.trainingBattlesWon,
                       .trophies = account.trophies,
                       .profileIconId = account.profileIconId,
                       .facebookId = account.facebookData->facebookId,
                       .level = account.level};
    for (const int id : deck.equippedCardsDefIds) {
        // Cards that are not owned leave no gap, so the deck may be shorter than the list of ids.
        if (const MatchCard card = CardOf(account, id)) player.deck.push_back(card);
    }
    // A player always gets an engine, even if his account lacks this one; a missing hero stays
    // NONE.
    if (!player.engine) player.engine = {EngineDef::DEFAULT_ENGINE_CARD_ID, 1};
    for (const auto& equipped : account.skinsEquipped) {
        if (equipped->cardDefId == player.hero.cardDefId) player.heroSkinDefId = equipped->skinDefId;
    }
    for (const auto& emote : account.emotes) player.emotes.push_back(emote->defId);
    for (const auto& setting : account.settingInsts) {
        // An account without this setting keeps the default, which is to retaliate.
        if (setting->settingId == int(eSettingType::AutoRetaliate))
            player.retaliates = setting->selectedIndex == 1;
    }
    return player;
}

// The first one, if there is no such deck.
static TeamInst DeckOf(const PlayerClientData& account, int index) {
    const auto& all = account.teams;
    // Compares the deck's own teamIndex, not its position in the list. An account without decks
    // gets an empty TeamInst.
    const auto wanted = std::ranges::find(all, index, [](const auto& deck) { return deck->teamIndex; });
    return wanted != all.end() ? **wanted : all.empty() ? TeamInst() : *all.front();
}

MatchPlayer MatchPlayer::From(const PlayerClientData& account) {
    return PlayerWith(DeckOf(account, account.teamId), account);
}

MatchPlayer MatchPlayer::ToPractise(const PlayerClientData& account, int deckIndex) {
    if (deckIndex >= 0) return PlayerWith(DeckOf(account, deckIndex), account);
    TeamInst surprise;
    // Each hero or engine replaces the one before, so the last in the shuffled order is used. Of
    // the other cards the first ones are taken, until the slots are full.
    for (const auto& card : GetShuffledCopy(account.cards)) {
        const auto def = card->Def();
        if (!def) continue;
        if (def->IsHeroCard())
            surprise.ruvududoCardDefId = def->id;
        else if (def->cardType == eCardType::Engine)
            surprise.engineCardDefId = def->id;
        else if (surprise.equippedCardsDefIds.size() < TeamInst::SLOTS)
            surprise.equippedCardsDefIds.push_back(def->id);
    }
    return PlayerWith(surprise, account);
}

// Takes the card out of the ids, so that a deck never gets it twice. The upper end of Range is
// exclusive; with no ids left the result is NONE.
static MatchCard Draw(std::vector<int>& ids, int level, Random& random) {
    if (ids.empty()) return {};
    const auto drawn = ids.begin() + random.Range(0, int(ids.size()));
    const MatchCard card{*drawn, level};
    ids.erase(drawn);
    return card;
}

// The cards of that type that are found up to that arena.
static std::vector<int> CardsUpTo(int tier, eCardType type, DateTime now) {
    std::vector<int> ids;
    for (const auto& card : CardDef::GetCardsOfType(type)) {
        const auto arena = card->GetArenaUnlockDef();
        // Cards without an arena that unlocks them are left out.
        if (card->IsEnabled() && card->IsAvailable(now) && arena && arena->tierNumber <= tier)
            ids.push_back(card->id);
    }
    return ids;
}

// Any of the pictures that players choose from, but not that one.
static int PortraitBeside(int taken, Random& random) {
    std::vector<int> ids(std::begin(COMPUTER_PORTRAITS), std::end(COMPUTER_PORTRAITS));
    // Removes one picture at most, so there is always something left to choose from.
    std::erase(ids, taken);
    return ids[size_t(random.Range(0, int(ids.size())))];
}

// All chance comes from the given Random, so a change in the order of the draws changes the
// opponent that the same seed yields. Trophies differ by up to 15 either way but do not fall below
// 0: a player with 5 meets an opponent with 0 to 20.
MatchPlayer MatchPlayer::Computer(const MatchPlayer& opponent, DateTime now, Random& random) {
    MatchPlayer player{.name = COMPUTER_NAMES[random.Range(0, int(std::size(COMPUTER_NAMES)))],
                       .type = ePlayerType::AI,
                       .tier = opponent.tier,
                       .trophies = std::max<int64_t>(opponent.trophies + random.Range(-15, 16), 0),
                       .profileIconId = PortraitBeside(opponent.profileIconId, random),
                       .level = opponent.level};
    auto heroes =
             CardsUpTo(opponent.tier + 1, eCardType::Hero, now),   // players meet them before they have them
        castles = CardsUpTo(opponent.tier, eCardType::Engine, now);
    auto troops = CardsUpTo(opponent.tier, eCardType::Troop, now),
         spells = CardsUpTo(opponent.tier, eCardType::Spell, now);
    std::erase(heroes, opponent.hero.cardDefId);   // nobody could tell the two apart
    // Who upgrades more than others with so many trophies is ahead, until his wins have brought him to stronger ones.
    const int highest = BEGINNERS_LEVEL + int(opponent.trophies / TROPHIES_PER_LEVEL);
    // With 650 trophies the highest level is 2 + 650 / 300 = 4: a card of level 7 is matched by
    // one of level 4, a card of level 3 by one of level 3.
    const auto levelBeside = [highest](const MatchCard& card) { return std::min(card.level, highest); };
    player.hero = Draw(heroes, levelBeside(opponent.hero), random);
    player.engine = Draw(castles, levelBeside(opponent.engine), random);
    // As many cards as the opponent, in a full deck one of them a spell.
    const size_t size = std::clamp<size_t>(opponent.deck.size(), 2, TeamInst::SLOTS);
    const auto draw = [&](std::vector<int>& ids) {
        const size_t place = player.deck.size();
        // Each card takes its level from the opponent's card at the same place. Where his deck is
        // shorter than the minimum of two, his hero's level stands in.
        const MatchCard& equal = place < opponent.deck.size() ? opponent.deck[place] : opponent.hero;
        player.deck.push_back(Draw(ids, levelBeside(equal), random));
    };
    // Counts as one card in the loop below, which keeps the last place free for the spell. If the
    // troops run out first, the deck stays smaller.
    const size_t withSpell = size == TeamInst::SLOTS && !spells.empty();
    while (player.deck.size() + withSpell < size && !troops.empty()) draw(troops);
    if (withSpell) draw(spells);
    return player;
}

MatchSetup MatchSetup::Between(const MatchPlayer& player, const MatchPlayer& opponent, uint32_t seed) {
    MatchSetup setup{.seed = seed, .players = {player, opponent}};
    // The lower tier decides: players of tiers 3 and 5 meet in the arena of tier 3. Without such
    // an arena the id stays 0.
    const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(std::min(player.tier, opponent.tier));
    if (arena) setup.arenaId = arena->id;
    return setup;
}

// Changes nothing unless the battle definitions enable it. Otherwise both players get the same
// level, and so does each card, by its rarity if the rules say so.
void MatchSetup::EqualiseLevels() {
    const BattleDefsFile& rules = *DefManager::battleDefsFile;
    if (!rules.friendOverrideLevelsEnabled) return;
    const auto equalise = [&rules](MatchCard& card) {
        const auto def = KivDefinition::LookupDefinition<CardDef>(card.cardDefId);
        // The common level comes first, as it remains for cards without a definition or a usable
        // rarity.
        card.level = rules.friendOverrideCardLevel;
        if (!def || !rules.friendOverrideLevelsWithRarity) return;
        // Indexed by eRarityType, so the order here must match it; the check below keeps Null and
        // COUNT out.
        const int byRarity[] = {rules.friendOverrideLevelCommon, rules.friendOverrideLevelRare,
                                rules.friendOverrideLevelEpic, rules.friendOverrideLevelLegendary,
                                rules.friendOverrideLevelHero};
        if (def->rarity > eRarityType::Null && def->rarity < eRarityType::COUNT)
            card.level = byRarity[size_t(def->rarity)];
    };
    for (MatchPlayer& player : players) {
        player.level = uint32_t(rules.friendOverridePlayerLevel);
        equalise(player.hero);
        equalise(player.engine);
        for (MatchCard& card : player.deck) equalise(card);
    }
}
