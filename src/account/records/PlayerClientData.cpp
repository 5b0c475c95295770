#include "account/records/PlayerClientData.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PlayerClientData, void, id, (authToken, Hidden), (clientWriteKeyEncoded, Hidden),
          (serverWriteKeyEncoded, Hidden), playerCode, admin, connectedWithPlatform, verified, name, settings,
          teamId, tier, highestTier, trophies, highestTrophies, trainingBattlesWon, firstTutorialChestStep,
          level, xp, wins, losses, draws, longestStreak, stellarWins, (lostPreviousMatch, NotSaved),
          profileIconId, ownedProfileIconIds, followedMedia, softCurrency, hardCurrency, crownEnergy,
          lastCrownUpdateUnix, numIdleCrowns, cards, wildcards, teams, chests, skins, skinsEquipped, emotes,
          settingInsts, purchases, scheduledOfferData, dailyStoreData, currentAdData, facebookData,
          currentFreeItemData, quests, stats, secrets, resetLocalData, seasonInst, unclaimedSeasonRewards,
          dailyBonusInitiatives, vipData, finishedTutorial, tutorialId, changeNameAfterUnix,
          privacyPolicySeenUnix, newFtueChestSequenceIndex, completedNewFtueChestSequence, newFtueStep,
          newCardTutorialStep, cardUpgradeTutorialStep, spellCardTutorialStep, upgradeHeroTutorialStep,
          friendData, friendPingData, isFirstSession, seenFlags)

Ptr<PlayerProfileData> ProfileOf(const PlayerClientData& player) {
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
    return profile;
}
