#pragma once
#include "account/DevicePersistentData.hpp"
#include "account/records/CollectionRecords.hpp"
#include "account/records/InstWrapper.hpp"
#include "account/records/SeasonRecords.hpp"
#include "content/KivDefinition.hpp"
#include "core/Event.hpp"
#include "engine/core/Bytes.hpp"

class PlayerProfileIconDef;
class RuvududoDef;
class Sprite;
class TextureWidget;
enum class Attrib;
struct FriendData;
struct PlayerClientData;
struct PlayerDailyStoreData;
struct PlayerFriendData;
struct PlayerProfileData;
struct PlayerPurchaseData;
struct PlayerVIPData;
struct RewardData;
struct UnitLevelRarityProgression;

// What screens show of a card.
struct CardInfo_t {
    bool isMaxed = false;
    bool canUpgrade = false;   // with the cards that are there; coins are another matter
    int curLvProgress = 0;
    int nextLvProgress = 0;   // cards that the next level needs
    int level = 0;
    bool isOwned = false;
    bool isNew = false;
    bool isEquipped = false;
};

struct CardStats {
    float dps = 0;
    float hp = 0;
};

struct TeamStats {
    float avgManaCost = 0;
    float totalDPS = 0;   // of its troops, like the health
    float totalHP = 0;
};

struct CrownProgress {
    int current = 0;
    int total = 0;   // more don't come back by themselves
    bool IsMaxed() const { return current >= total; }
};

// The player's account on this device, from login until the game loads itself again. Before login there is none, and
// only the questions that say so may be asked.
class PlayerManager {
public:
    static constexpr int MAX_CHEST_SLOTS = 3;
    static constexpr int DECK_SLOTS = TeamInst::SLOTS;
    static constexpr int EMPTY_SLOT = -1;
    static constexpr int DEFAULT_SKIN_ID = -1;
    static constexpr const char* DEFAULT_SKIN_NAME = "Standard";

    static Ptr<PlayerClientData> playerData;   // as received, then changed by the server's answers
    static InstWrapper<&CardInst::cardDefId> cards;
    static InstWrapper<&WildcardInst::rarity> wildcards;
    static InstWrapper<&TeamInst::teamIndex> teams;
    static InstWrapper<&SkinInst::defId> skins;
    static InstWrapper<&CardSkinEquip::cardDefId> skinsEquipped;
    static InstWrapper<&EmoteInst::defId> emotes;
    static InstWrapper<&SettingsInst::settingId> settings;
    static InstWrapper<&DailyBonusInitiativeData::DBIId> dbis;
    static InstWrapper<&SecretInst::Type> secrets;
    static InstWrapper<&PlayerQuestInst::questScheduleId> quests;
    static Ptr<DevicePersistentData> persistentDeviceData;
    static Bytes clientWriteKey, serverWriteKey;   // of this session's match packets; never saved

    static Event<> SoftCurrencyChanged, HardCurrencyChanged, TrophiesChanged;
    static Event<const Ptr<SeasonChallengeInst>&> SeasonChallengeCompleted;

    static void Initialize(const Ptr<PlayerClientData>& playerData);
    static void ResetLocalFiles();   // settings and marks of this device
    static void StaticCleanup();

    // Also before login.
    static uint32_t PlayerId();
    static std::string PlayerCode();
    static int ArenaTier();
    static int HighestArenaTier();
    static int64_t Trophies();
    static int64_t HighestTrophies();
    static bool IsFirstSession();
    static int CrownEnergy();
    static CrownProgress GetCrownProgress();
    static bool IsFriend(uint32_t playerId) { return bool(GetFriendDataForPlayer(playerId)); }

    static const std::string& Name();
    static uint32_t PlayerLevel();
    static uint64_t XP();
    static int ProfileIconId();
    static int64_t SoftCurrency();
    static int64_t HardCurrency();
    static PlayerVIPData& Vip();
    static const PlayerDailyStoreData& DailyStore();

    // What the player has reached.
    static bool InTrainingArena() { return playerData && ArenaTier() == 0; }
    static bool IsFinishedFTUE();
    static int TrainingBattlesWon();
    static int SeasonsTier();   // the arenas that open parts of the game
    static int SocialTier();
    static int QuestsTier();
    static bool ShopAvailable() { return HighestArenaTier() > 0; }
    static bool SeasonsAvailable() { return playerData && HighestArenaTier() >= SeasonsTier(); }
    static bool SocialAvailable() { return playerData && HighestArenaTier() >= SocialTier(); }
    static bool QuestsAvailable() { return HighestArenaTier() >= QuestsTier(); }
    static bool CanShowBountys();

    // Cards. `checkWildcards` counts wildcards of the card's rarity as the card itself.
    static bool IsCardOwned(int cardId) { return cards.ContainsKey(cardId); }
    static int GetCardLevel(int cardId);   // 0 when the player has none
    static Ptr<CardInst> GetCardInstOfType(eCardType type, int typeDefId);
    static bool IsCardEquipped(const CardDef& card);
    static CardInfo_t GetCardInfo(const CardDef& card, bool checkWildcards);
    // The first that the player can pay for, too.
    static Ptr<CardInst> GetUpgradableCardForCurrentTeam(bool checkWildcards);
    // None at the last level.
    static Ptr<UnitLevelRarityProgression> GetNextLevel(int level, eRarityType rarity);
    static int GetWildcardCount(eRarityType rarity);

    // The deck in use. Its stats may be asked with one card in another's place.
    static Ptr<TeamInst> CurrentTeam();
    static Ptr<CardInst> CurrentRuvududoCardInst();
    static Ptr<CardDef> CurrentRuvududoCardDef();
    static Ptr<RuvududoDef> CurrentRuvududoDef();
    static float GetCurrentRuvududoAttribVal(Attrib attribute);
    static float GetCurrentRuvududoMaxAttribVal(Attrib attribute);
    static TeamStats GetTeamStats(int cardInId = EMPTY_SLOT, int cardOutId = EMPTY_SLOT);
    static CardStats GetCardStats(const CardDef& card);   // of heroes and troops, at the player's level

    // Attributes of the unit that has this id; 0 when there is none.
    static float GetRuvududoAttribVal(Attrib attribute, int defId, int level);
    static float GetRuvududoMaxAttribVal(Attrib attribute, int defId);
    template <class Unit> static float GetAttribVal(Attrib attribute, int defId, int level) {
        const auto unit = KivDefinition::LookupDefinition<Unit>(defId);
        return unit ? unit->GetAttribVal(attribute, level) : 0;
    }
    template <class Unit> static float GetMaxAttribVal(Attrib attribute, int defId) {
        const auto unit = KivDefinition::LookupDefinition<Unit>(defId);
        return unit ? unit->GetMaxAttribVal(attribute) : 0;
    }

    // Skins, emotes and pictures.
    static bool HasSkin(int skinId) { return skins.ContainsKey(skinId); }
    static bool IsSkinOwned(int skinId) { return skinId == DEFAULT_SKIN_ID || HasSkin(skinId); }
    static int GetEquippedSkinId(int heroCardId);
    static int GetEquippedSkinId() { return GetEquippedSkinId(CurrentTeam()->ruvududoCardDefId); }
    static std::string GetEquippedSkinNameForHeroCardDefId(int heroCardId);   // in the hero's skeleton
    static std::string GetDefaultSkinIcon(int heroCardId) { return "default_" + std::to_string(heroCardId); }
    static int EmoteDefIdAtSlotIndex(int slot);
    static bool HasProfileIcon(int iconId);
    static Ptr<PlayerProfileIconDef> PlayerProfileDef();
    static std::string PlayerProfileIcon();
    static void SetPlayerProfileIcon(const Ref<Sprite>& sprite, const Ref<TextureWidget>& texture);

    // Choices of the player.
    static Ptr<SettingsInst> GetSetting(int id);   // one that is not kept, when the player never chose
    static int GetSettingIndexOrDefault(int id);
    static float GetSettingRealValue(int id);
    static bool PreferLeftSide();
    static float ButtonScale();
    static float HoldToForceMoveTime();   // seconds
    static bool IsNotifEnabled(int notificationId);
    static bool IsNotifCategoryEnabled(eKivLocalNotifCategoryType category);
    static void SetNotifCategoryDisabled(bool disabled, eKivLocalNotifCategoryType category);

    static float WinRatio();   // 0 to 1
    static std::string WinRatioString();
    static Ptr<PlayerProfileData> GetMyProfileData();
    static Ptr<PlayerQuestInst> GetQuestInst(const QuestScheduleDef& schedule);   // begun now, if need be
    static Ptr<PlayerStat> GetPlayerStat(ePlayerStatType type);
    static Ptr<PlayerPurchaseData> GetPurchaseDataForIdentifier(const std::string& product);
    static bool CanAffordSoftCurrencyCost(int64_t amount) { return SoftCurrency() >= amount; }
    static bool CanAffordHardCurrencyCost(int64_t amount) { return HardCurrency() >= amount; }

    // From the server's answers.
    static void SetSoftAndHardCurrencyFromServer(int64_t softAmount, int64_t hardAmount);
    static void SetSoftCurrencyFromServer(int64_t amount);
    static void SetHardCurrencyFromServer(int64_t amount);
    static void ModifySoftCurrency(int64_t amount) { SetSoftCurrencyFromServer(SoftCurrency() + amount); }
    static void ModifyHardCurrency(int64_t amount) { SetHardCurrencyFromServer(HardCurrency() + amount); }
    static void SetTrophiesFromServer(int64_t amount, int64_t highestAmount);
    static void SetArenaTierFromServer(int tier);
    static void SetPlayerLevelAndXpFromServer(uint32_t level, uint64_t xp);
    static void SetPlayerProfileIdFromServer(int iconId);
    static void SetFtueStepFromServer(int step);   // -1: as it was
    static void SyncStats(const std::vector<Ptr<PlayerStat>>& stats);
    static void UpdatePurchaseData(const std::vector<Ptr<PlayerPurchaseData>>& purchases);
    static void UpdateQuests(const std::vector<Ptr<PlayerQuestInst>>& updated);
    static void UpdatePlayerScheduledOffers(const std::vector<Ptr<PlayerScheduledOfferData>>& newOffers);
    // Of those in UnseenRewards: any other is in the account already.
    static void ProcessRewardData(const RewardData& reward);
    static void ProcessRewardData(const std::vector<Ptr<RewardData>>& rewards);

    // Each is added, or merged into the record that is held.
    static void UpdateCardInstance(const Ptr<CardInst>& card);
    static void UpdateWildcardInst(const Ptr<WildcardInst>& wildcard);
    static void UpdateSkinInstance(const Ptr<SkinInst>& skin);
    static void UpdateEmoteInstance(const Ptr<EmoteInst>& emote);
    static void UpdateCardSkinEquipInstance(const Ptr<CardSkinEquip>& equipped);
    static void UpdateSettingInst(const Ptr<SettingsInst>& setting);
    static void CreateUpdateTeamInstance(const Ptr<TeamInst>& team);
    static void DeleteTeam(const Ptr<TeamInst>& team);   // the deck that has its index

    // A chest that is held already keeps its record and its slot; new ones take the lowest free slots.
    static void SetChests(const std::vector<Ptr<ChestInst>>& newChests);
    static const std::vector<Ptr<ChestInst>>& Chests();
    static Ptr<ChestInst> GetChest(int64_t id);
    static Ptr<ChestInst> GetChestBySlotIndex(int slot);
    static bool AreChestSlotsFull();
    static bool TooManyChests(Ptr<ChestInst>& extra);   // `extra` is the first one without a place

    // Friends, and who would like to be one. Those that this device did not know are marked as new.
    static void SetFriendData(const Ptr<PlayerFriendData>& friendData);
    static void UpdateFriendInvites(std::vector<Ptr<FriendData>> invites);
    static void UpdateFriends(std::vector<Ptr<FriendData>> friends);
    static void AcceptInviteFromPlayer(uint32_t playerId);
    static void RemoveInviteFromPlayer(uint32_t playerId);
    static void RemoveFriend(uint32_t playerId);
    static Ptr<FriendData> GetFriendDataForPlayer(uint32_t playerId);
    static std::string GetFriendName(uint32_t playerId);

    // Links the account to the player's Facebook account, or ends the link. One at a time.
    static bool FacebookLinked();
    static bool IsConnectedWithPlatformAccount();
    static void IsConnectedWithPlatformAccount(bool isSo);
    static void ToggleFacebook(std::function<void()> onFinished);

    static std::vector<Ptr<PlayerScheduledOfferData>> GetActiveOffers();
    static bool HasNewScheduledOffers();

private:
    static void ProcessAndCheckForNewFriends();
    static void ProcessAndCheckForNewRequests();
    static void FacebookAuthCallback(const std::string& userId);   // empty: not logged in there
    static void BeginAttemptFacebookLink(const std::string& facebookId);
    static void EndFacebookToggle();

    static std::function<void()> facebookConnectFinished;   // set while a toggle runs
};
