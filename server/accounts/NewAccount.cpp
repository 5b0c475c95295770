/*
 * Fills an empty account with what a player starts with: cards, teams, looks, currencies and
 * zeroed records, all drawn from the game's definitions. Every account gets this common part. One
 * for a newcomer then stops with its tutorial still ahead, while one for a finished player also
 * gets chests and has its tutorial steps marked as done. The player id must be set beforehand,
 * since the name and tutorialId are made from it.
 */
#include "server/accounts/NewAccount.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/ChestOperations.hpp"

constexpr int FTUE_FINISHED = 6;
// -1 has every bit set, so each flag reads as seen.
constexpr int64_t ALL_TIPS_SEEN = -1;
constexpr int FIRST_CROWNS = 4;   // in a finished player's chests: one to open, one begun

static void AddCards(PlayerClientData& player, const std::vector<int>& deck) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    for (const int id : {rules.startingRuvududoCardDefId, rules.startingEngineCardDefId}) {
        player.cards.push_back(Ptr<CardInst>::Make(id));
    }
    for (const int id : deck) {
        // A negative id in the deck yields no card, though the teams below keep the list with that
        // entry in its place.
        if (id >= 0) player.cards.push_back(Ptr<CardInst>::Make(id));
    }
    // There is at least one team even if maxTeams is 0, and all of them start with the same deck.
    for (int i = 0; i < std::max(rules.maxTeams, 1); ++i) {
        player.teams.push_back(
            Ptr<TeamInst>::Make(TeamInst{.teamIndex = i,
                                         .ruvududoCardDefId = rules.startingRuvududoCardDefId,
                                         .engineCardDefId = rules.startingEngineCardDefId,
                                         .equippedCardsDefIds = deck}));
    }
    for (int i = 0; i < int(eRarityType::COUNT); ++i) {
        player.wildcards.push_back(Ptr<WildcardInst>::Make(WildcardInst{eRarityType(i), 0}));
    }
}

static void AddLooks(PlayerClientData& player) {
    for (const auto& emote : KivDefinition::GetDefs<EmoteDef>()) {
        // Tested before each addition, so with 4 slots the first four enabled emotes are taken, in
        // the order of the definitions.
        if (int(player.emotes.size()) == DefManager::emoteDataFile->emoteSlots) break;
        if (emote->IsEnabled()) player.emotes.push_back(Ptr<EmoteInst>::Make(EmoteInst{emote->id}));
    }
    for (const auto& icon : KivDefinition::GetDefs<PlayerProfileIconDef>()) {
        // Icons bound to a date are left out, even if they are owned by default.
        const bool isOwned = icon->IsEnabled() &&
                             icon->unlockType == ePlayerProfileUnlockType::DefaultOwned &&
                             icon->availableDateString.empty();
        if (isOwned) player.ownedProfileIconIds.push_back(icon->id);
    }
    // Without any owned icon the profile keeps the id it had.
    if (!player.ownedProfileIconIds.empty()) player.profileIconId = player.ownedProfileIconIds[0];
}

void FillNewAccount(Account& account, eNewAccount kind, int64_t nowUnix) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    const bool isFinished = kind == eNewAccount::FinishedPlayer;
    PlayerClientData& player = account.player;
    player.name = "Player " + std::to_string(player.id);
    player.level = 1;
    player.trophies = player.highestTrophies = rules.startingTrophies;
    player.softCurrency = rules.startingCoins;
    player.hardCurrency = rules.startingStarShards;
    player.privacyPolicySeenUnix = nowUnix;   // a game asks for the consent before its first login
    account.lastSeenUnix = nowUnix;

    AddCards(player, isFinished ? rules.startingEquippedCardDefIdsOnReset : rules.startingEquippedCardDefIds);
    AddLooks(player);
    // Starts at 1, so the type with value 0 gets no entry; the secrets below do the same.
    for (int i = 1; i < int(ePlayerStatType::COUNT); ++i) {
        player.stats.push_back(Ptr<PlayerStat>::Make(PlayerStat{ePlayerStatType(i)}));
    }
    for (int i = 1; i < int(eSecretType::Count); ++i) {
        player.secrets.push_back(Ptr<SecretInst>::Make(SecretInst{eSecretType(i)}));
    }
    // Newcomers leave here without chests; AddChestOf gives them their first ones after matches.
    if (!isFinished) {
        player.tutorialId = player.id;
        return;
    }

    for (const int id : rules.initialChestDefIds) AddChest(account, id);
    // The chests must already be there, as the crowns are poured into them.
    PourCrowns(player.chests, FIRST_CROWNS);
    player.finishedTutorial = true;
    player.newFtueStep = FTUE_FINISHED;
    player.newCardTutorialStep = player.cardUpgradeTutorialStep = 1;
    player.spellCardTutorialStep = player.upgradeHeroTutorialStep = 1;
    player.seenFlags = ALL_TIPS_SEEN;
}
