#pragma once
#include "account/records/FriendRecords.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "account/records/StoreRecords.hpp"

// The account as the server sends it at login. Times are unix seconds.
struct PlayerClientData {
    uint32_t id = 0;
    std::string authToken;
    std::string clientWriteKeyEncoded;   // Base64: the keys of this session's match packets
    std::string serverWriteKeyEncoded;
    std::string playerCode;   // to be shared with friends
    bool admin = false;
    bool connectedWithPlatform = false;   // linked to the platform's games service
    bool verified = false;
    std::string name;
    Ptr<MorvanePlayerSettings> settings = Ptr<MorvanePlayerSettings>::Make();
    int teamId = 0;   // index of the current deck
    int tier = 0;     // arena; 0 is training
    int highestTier = 0;
    int64_t trophies = 0;
    int64_t highestTrophies = 0;
    int trainingBattlesWon = 0;
    int firstTutorialChestStep = 0;
    uint32_t level = 0;
    uint64_t xp = 0;
    int wins = 0;
    int losses = 0;
    int draws = 0;
    int longestStreak = 0;
    int stellarWins = 0;
    bool lostPreviousMatch = false;   // these two are set by the game, and not sent
    int spEarned = 0;                 // season points of matches that Home has yet to show
    int profileIconId = 0;
    std::vector<int> ownedProfileIconIds;
    std::vector<std::string> prizesInCoins;   // RewardInst::NoteOf
    std::vector<eSocialMediaPlatform> followedMedia;
    int64_t softCurrency = 0;
    int64_t hardCurrency = 0;
    int crownEnergy = 0;
    int64_t lastCrownUpdateUnix = 0;
    int numIdleCrowns = 0;
    std::vector<Ptr<CardInst>> cards;
    std::vector<Ptr<WildcardInst>> wildcards;
    std::vector<Ptr<TeamInst>> teams;
    std::vector<Ptr<ChestInst>> chests;
    std::vector<Ptr<SkinInst>> skins;
    std::vector<Ptr<CardSkinEquip>> skinsEquipped;
    std::vector<Ptr<EmoteInst>> emotes;
    std::vector<Ptr<SettingsInst>> settingInsts;
    std::vector<Ptr<PlayerPurchaseData>> purchases;
    std::vector<Ptr<PlayerScheduledOfferData>> scheduledOfferData;
    Ptr<PlayerDailyStoreData> dailyStoreData = Ptr<PlayerDailyStoreData>::Make();
    Ptr<AdData> currentAdData = Ptr<AdData>::Make();
    Ptr<PlayerFacebookLink> facebookData = Ptr<PlayerFacebookLink>::Make();
    Ptr<FreeItemData> currentFreeItemData = Ptr<FreeItemData>::Make();
    std::vector<Ptr<PlayerQuestInst>> quests;
    std::vector<Ptr<PlayerStat>> stats;
    std::vector<Ptr<SecretInst>> secrets;
    bool resetLocalData = false;   // the device's files go at login
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
    std::vector<Ptr<EndOfSeasonRewardData>> unclaimedSeasonRewards;
    std::vector<Ptr<DailyBonusInitiativeData>> dailyBonusInitiatives;
    Ptr<PlayerVIPData> vipData = Ptr<PlayerVIPData>::Make();
    bool finishedTutorial = false;
    int64_t tutorialId = -1;
    int64_t changeNameAfterUnix = 0;
    int64_t privacyPolicySeenUnix = 0;   // negative: never accepted
    int newFtueChestSequenceIndex = 0;
    bool completedNewFtueChestSequence = false;
    int newFtueStep = 0;           // of the first-time flow; above 5 it is finished
    int newCardTutorialStep = 0;   // these four: 0 is not done
    int cardUpgradeTutorialStep = 0;
    int spellCardTutorialStep = 0;
    int upgradeHeroTutorialStep = 0;
    Ptr<PlayerFriendData> friendData = Ptr<PlayerFriendData>::Make();
    Ptr<FriendListPingData> friendPingData = Ptr<FriendListPingData>::Make();
    bool isFirstSession = false;
    int64_t seenFlags = 0;   // one-time tips
};

struct DateTime;

// What other players may know.
Ptr<PlayerProfileData> ProfileOf(const PlayerClientData& player, DateTime now);
void LinkFacebook(PlayerClientData& player, const PlayerFacebookLink& link);   // which brings its picture
