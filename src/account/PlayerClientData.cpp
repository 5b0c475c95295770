/*
 * Names the fields of the player's account record for the engine's record macro, so a field
 * missing from the list is unknown to whatever works from it. One entry, lostPreviousMatch, is
 * marked NotSaved: MergeMatchResults in PlayerDataMediator.cpp works it out on the device, by
 * comparing the loss count it holds with the one in the server's answer.
 */
#include "account/PlayerClientData.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PlayerClientData, void, id, authToken, clientWriteKeyEncoded, serverWriteKeyEncoded, playerCode,
          admin, connectedWithPlatform, verified, name, settings, teamId, tier, highestTier, trophies,
          highestTrophies, trainingBattlesWon, firstTutorialChestStep, level, xp, wins, losses, draws,
          longestStreak, stellarWins, (lostPreviousMatch, NotSaved), profileIconId, ownedProfileIconIds,
          followedMedia, softCurrency, hardCurrency, crownEnergy, lastCrownUpdateUnix, numIdleCrowns, cards,
          wildcards, teams, chests, skins, skinsEquipped, emotes, settingInsts, purchases, scheduledOfferData,
          dailyStoreData, currentAdData, facebookData, currentFreeItemData, quests, stats, secrets,
          resetLocalData, seasonInst, unclaimedSeasonRewards, dailyBonusInitiatives, vipData,
          finishedTutorial, tutorialId, changeNameAfterUnix, privacyPolicySeenUnix, newFtueChestSequenceIndex,
          completedNewFtueChestSequence, newFtueStep, newCardTutorialStep, cardUpgradeTutorialStep,
          spellCardTutorialStep, upgradeHeroTutorialStep, friendData, friendPingData, isFirstSession,
          seenFlags)
