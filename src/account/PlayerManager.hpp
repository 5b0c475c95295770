#pragma once
#include "account/DevicePersistentData.hpp"
#include "account/InstWrapper.hpp"
#include "account/PlayerClientData.hpp"
#include "core/Event.hpp"
#include "engine/core/Bytes.hpp"

// The player's account on this device, from login until the game loads itself again. Before login there is none, and
// only the questions that say so may be asked.
class PlayerManager {
public:
    static constexpr int MAX_CHEST_SLOTS = 3;

    static inline Ptr<PlayerClientData> playerData;   // as received, then changed by the server's answers
    static inline InstWrapper<&CardInst::cardDefId> cards;
    static inline InstWrapper<&WildcardInst::rarity> wildcards;
    static inline InstWrapper<&TeamInst::teamIndex> teams;
    static inline InstWrapper<&SkinInst::defId> skins;
    static inline InstWrapper<&CardSkinEquip::cardDefId> skinsEquipped;
    static inline InstWrapper<&EmoteInst::defId> emotes;
    static inline InstWrapper<&SettingsInst::settingId> settings;
    static inline InstWrapper<&DailyBonusInitiativeData::DBIId> dbis;
    static inline InstWrapper<&SecretInst::Type> secrets;
    static inline InstWrapper<&PlayerQuestInst::questScheduleId> quests;
    static inline Ptr<DevicePersistentData> persistentDeviceData;
    static inline Bytes clientWriteKey, serverWriteKey;   // of this session's match packets; never saved

    static inline Event<> SoftCurrencyChanged, HardCurrencyChanged, TrophiesChanged;

    static void Initialize(const Ptr<PlayerClientData>& playerData);
    static void StaticCleanup();

    // Also before login.
    static uint32_t PlayerId() { return playerData ? playerData->id : 0; }
    static std::string PlayerCode() { return playerData ? playerData->playerCode : ""; }
    static int ArenaTier() { return playerData ? playerData->tier : 0; }
    static int HighestArenaTier() { return playerData ? playerData->highestTier : 0; }
    static int64_t Trophies() { return playerData ? playerData->trophies : 0; }
    static int CrownEnergy() { return playerData ? playerData->crownEnergy : 0; }
    static bool InTrainingArena() { return playerData && playerData->tier == 0; }
    static int SeasonsTier();   // from which on the page is open
    static int SocialTier();
    static bool SeasonsAvailable() { return HighestArenaTier() >= SeasonsTier(); }
    static bool SocialAvailable() { return HighestArenaTier() >= SocialTier(); }
    static bool ShopAvailable() { return HighestArenaTier() > 0; }

    static bool IsFinishedFTUE() { return playerData->newFtueStep > 5; }
    static bool CanAffordSoftCurrencyCost(int64_t amount) { return playerData->softCurrency >= amount; }
    static bool CanAffordHardCurrencyCost(int64_t amount) { return playerData->hardCurrency >= amount; }
    static std::pair<int, int> GetCrownProgress();   // now, and at most
    static int GetWildcardCount(eRarityType rarity);
    static Ptr<TeamInst> CurrentTeam() { return teams.GetInst(playerData->teamId); }
    static Ptr<SettingsInst> GetSetting(int id);   // a new one, which is not kept, when the player never chose
    static int GetSettingIndexOrDefault(int settingId);   // the definition's choice when the player never chose
    static float GetSettingRealValue(int settingId);

    // From the server's answers.
    static void SetSoftAndHardCurrencyFromServer(int64_t softAmount, int64_t hardAmount);
    static void SetSoftCurrencyFromServer(int64_t amount);
    static void SetHardCurrencyFromServer(int64_t amount);
    static void SetTrophiesFromServer(int64_t amount, int64_t highestAmount);
    static void SetArenaTierFromServer(int tier);
    static void SetPlayerLevelAndXpFromServer(uint32_t level, uint64_t xp);
    static void SetChests(std::vector<Ptr<ChestInst>> newChests);   // each keeps its place; new ones take the free ones
    static bool AreChestSlotsFull() { return int(playerData->chests.size()) >= MAX_CHEST_SLOTS; }

private:
    static void ResetLocalFiles();
};
