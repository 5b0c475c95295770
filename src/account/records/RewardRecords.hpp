#pragma once
#include "account/records/CollectionRecords.hpp"
#include "account/records/SeasonRecords.hpp"

struct RewardInst {
    eRewardType rewardType = eRewardType::None;
    int defId = -1;
    int amount = -1;
    int tier = -1;          // arena tier of a chest
    std::string iconName;   // these two of rewards like currencies
    std::string nameLocToken;
    int oldAmount = 0;   // held before the reward; shown when above 0
    bool generatedFromRandomCardOfRarity = false;
    int generatedAmount = 0;

    // How it is shown; empty where players see nothing of that type.
    std::string ValueIcon() const;
    std::string ValueName() const;
    std::string Desc() const;
    bool IsNew() const;           // still marked as new on this device
    bool IsSmallReward() const;   // all but the rarest cards
    bool CanShowReveal() const;   // deserves a moment of its own

    // Nobody needs an outfit, an emote or a picture twice: who has it gets coins in its place.
    bool IsOwnedOnce() const;
    RewardInst InCoins() const;
    // How an account notes that a prize brought coins in place of this.
    std::string NoteOf(const std::string& prize) const;
};

// Names for such notes. Later seasons need none of their own: what is owned once stays so.
constexpr const char *SEASON_PRIZE = "season", *PASS_PRIZE = "pass", *CLUB_PRIZE = "club",
                     *NETWORK_PRIZE = "network";

// Of the two currencies that the game itself has.
std::string IconName(eCurrencyType currency);
std::string LocalizedName(eCurrencyType currency);

struct ChestRewardData;

// What a reward changed. It counts only when `valid`, and the game takes over both balances of the server.
struct RewardData {
    bool valid = false;
    std::vector<Ptr<RewardInst>> rewards;
    std::vector<Ptr<ChestRewardData>> chestRewards;
    int64_t serverSoftCurrencyBalance = 0;
    int64_t serverHardCurrencyBalance = 0;
    int64_t updatedSoftCurrencyBalance = 0;
    int64_t updatedHardCurrencyBalance = 0;
    std::vector<Ptr<CardInst>> updatedCards;
    std::vector<Ptr<SkinInst>> skins;
    std::vector<Ptr<EmoteInst>> emotes;
    std::vector<int> profileIcons;   // all that the player owns
    std::vector<std::string> prizesInCoins;
    std::vector<Ptr<WildcardInst>> wildcards;
    std::vector<Ptr<PlayerQuestInst>> quests;
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();

    Ptr<RewardInst> GetRewardOfType(eRewardType type) const;   // the first one
};

struct ChestRewardData {
    int defId = 0;
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
};

struct OpenChestData {
    OpenChestData() = default;
    OpenChestData(Ptr<RewardData> rewardData, int chestDefId)
        : rewardData(std::move(rewardData)), chestDefId(chestDefId) {}

    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
    int chestDefId = 0;
};

struct EndOfSeasonRewardData {
    int seasonDefId = 0;
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
};
