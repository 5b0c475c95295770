/*
 * Turns a player's full account data into the smaller profile that screens show, and stores a
 * Facebook link. ProfileOf copies plain fields and leaves the derived ones to helpers, which count
 * cards, pick the favourite hero, complete the deck and decide whether the season counts. The
 * helpers only read the player. Definitions come from DefManager and CardDef, so card and season
 * values depend on what is loaded there.
 */
#include "account/records/PlayerClientData.hpp"
#include "account/records/RecordLists.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/core/Record.hpp"

// The flags in brackets belong to single fields: the token and keys are Hidden, and the two values
// about the last match are NotSaved.
KV_RECORD(PlayerClientData, void, id, (authToken, Hidden), (clientWriteKeyEncoded, Hidden),
          (serverWriteKeyEncoded, Hidden), playerCode, admin, connectedWithPlatform, verified, name, settings,
          teamId, tier, highestTier, trophies, highestTrophies, trainingBattlesWon, firstTutorialChestStep,
          level, xp, wins, losses, draws, longestStreak, stellarWins, (lostPreviousMatch, NotSaved),
          (spEarned, NotSaved), profileIconId, ownedProfileIconIds, prizesInCoins, followedMedia,
          softCurrency, hardCurrency, crownEnergy, lastCrownUpdateUnix, numIdleCrowns, cards, wildcards,
          teams, chests, skins, skinsEquipped, emotes, settingInsts, purchases, scheduledOfferData,
          dailyStoreData, currentAdData, facebookData, currentFreeItemData, quests, stats, secrets,
          resetLocalData, seasonInst, unclaimedSeasonRewards, dailyBonusInitiatives, vipData,
          finishedTutorial, tutorialId, changeNameAfterUnix, privacyPolicySeenUnix, newFtueChestSequenceIndex,
          completedNewFtueChestSequence, newFtueStep, newCardTutorialStep, cardUpgradeTutorialStep,
          spellCardTutorialStep, upgradeHeroTutorialStep, friendData, friendPingData, isFirstSession,
          seenFlags)

// The owned hero that played most.
static int MostUsedHeroCard(const PlayerClientData& player) {
    // Stays empty until the first hero, so a hero that never played can still be chosen.
    Ptr<CardInst> best;
    for (const auto& card : player.cards) {
        const auto def = card->Def();
        // A card without a definition is passed over. Only a higher count replaces the best, so of
        // heroes with 4, 9 and 9 uses the first with 9 stays.
        if (def && def->IsHeroCard() && (!best || card->timesUsed > best->timesUsed)) best = card;
    }
    // -1 names no card, for a player without a hero.
    return best ? best->cardDefId : -1;
}

// Castles are in no chest: who has reached the arena of one has found it.
static int CountFoundCards(const PlayerClientData& player) {
    // The highest tier counts and not the present one, so a castle stays found after a drop. One
    // that is among the player's cards is left out here, as the sum below has it already.
    const auto isFound = [&](const Ptr<CardDef>& castle) {
        const auto arena = castle->GetArenaUnlockDef();
        return castle->enabled && arena && arena->tierNumber <= player.highestTier &&
               std::ranges::none_of(player.cards, [&](auto& card) { return card->cardDefId == castle->id; });
    };
    // With 20 cards, and castles at tiers 1, 3 and 5 of which none is owned, a highest tier of 3
    // gives 22. If the castle of tier 1 were one of the 20, it would be 21.
    return int(std::ssize(player.cards) +
               std::ranges::count_if(CardDef::GetCardsOfType(eCardType::Engine), isFound));
}

// The deck in use with the records of its cards, for screens that show any player's deck.
static Ptr<TeamInst> CompletedTeam(const PlayerClientData& player) {
    const auto current = Find(player.teams, &TeamInst::teamIndex, player.teamId);
    // No deck has the chosen index: the result is an empty team and not null, and its list of card
    // records has no entries at all.
    if (!current) return Ptr<TeamInst>::Make();
    const auto cardOf = [&](int id) { return Find(player.cards, &CardInst::cardDefId, id); };
    // A copy, so that filling in the card records leaves the player's own deck untouched. The card
    // records themselves are shared.
    const auto team = Ptr<TeamInst>::Make(*current);
    // None when the player lacks the card.
    team->ruvududoCardInst = cardOf(team->ruvududoCardDefId);
    team->equippedCardInsts.clear();
    for (const int id : team->equippedCardsDefIds) team->equippedCardInsts.push_back(cardOf(id));
    // Brings the list to one entry for each slot: four ids leave two empty entries at the end, and
    // more than six are cut. An id of -1 has already given an empty entry in its place.
    team->equippedCardInsts.resize(TeamInst::SLOTS);
    return team;
}

// None when the player has not been here since an earlier one, or may not take part yet.
static const PlayerSeasonInst* CurrentSeasonOf(const PlayerClientData& player, DateTime now) {
    const auto& seasons = DefManager::seasonsDataFile;
    // Seasons may not be loaded yet, and this check must come before the file is used.
    if (!seasons || player.highestTier < seasons->unlockedAtArenaTier) return nullptr;
    const auto season = seasons->CurrentSeason(now);
    // The pointer belongs to the player's record, so it may be used only while that lives.
    return season && player.seasonInst->seasonId == season->id ? player.seasonInst.get() : nullptr;
}

// The moment is passed in because it decides which season is current. The guild name,
// hasPendingInvite and isOurProfile keep their defaults, for the caller to fill in.
Ptr<PlayerProfileData> ProfileOf(const PlayerClientData& player, DateTime now) {
    auto profile = Ptr<PlayerProfileData>::Make();
    profile->playerId = player.id;
    profile->playerCode = player.playerCode;
    profile->name = player.name;
    profile->trophies = player.trophies;
    profile->highestTrophies = player.highestTrophies;
    profile->level = int(player.level);
    profile->tier = player.tier;
    profile->wins = player.wins;
    profile->losses = player.losses;
    profile->draws = player.draws;
    profile->stellarWins = player.stellarWins;
    profile->profileIconId = player.profileIconId;
    profile->verified = player.verified;
    profile->facebookId = player.facebookData->facebookId;
    // Collected secrets count too, since IsSeen is true for both later states.
    profile->secretsFound =
        int(std::ranges::count_if(player.secrets, [](auto& secret) { return secret->IsSeen(); }));
    profile->cardCount = CountFoundCards(player);
    profile->mostUsedHeroCardDefId = MostUsedHeroCard(player);
    profile->deck = CompletedTeam(player);
    // Null gives level 1 and no completed challenges. Otherwise level 4 shows as 5, while the top
    // level stays as it is. The seasons file can be used without a further check, as a season is
    // found only when it is loaded.
    const PlayerSeasonInst* season = CurrentSeasonOf(player, now);
    // The one that the player is climbing, as the season's page has it.
    profile->seasonLevel = season ? std::min(season->level + 1, DefManager::seasonsDataFile->MaxLevel()) : 1;
    // A challenge counts once it is collected; reaching its goal is not enough.
    if (season)
        profile->seasonChallengesComplete = int(
            std::ranges::count_if(season->challenges, [](auto& challenge) { return challenge->collected; }));
    return profile;
}

// Replaces the whole link and grants the matching icon. The chosen profileIconId does not change.
void LinkFacebook(PlayerClientData& player, const PlayerFacebookLink& link) {
    *player.facebookData = link;
    constexpr int ICON = PlayerProfileIconDef::FACEBOOK_PROFILE_DEF_ID;
    // Checked first, so linking again adds no second copy.
    if (!Contains(player.ownedProfileIconIds, ICON)) player.ownedProfileIconIds.push_back(ICON);
}
