/*
 * Messages with which the account asks the server to change decks, cards and skins, and the
 * answers to them. Requests carry plain ids and slot numbers; answers bring whole records that can
 * be merged into those already held.
 */
#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/CollectionRecords.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonRecords.hpp"

// Decks and cards.

struct SetCurrentTeamRequest : AuthenticatedServerRequest {
    int teamIndex = 0;
};

struct SaveTeamRequestData : AuthenticatedServerRequest {
    int teamIndex = 0;
    int ruvududoCardDefId = 0;
    int engineCardDefId = 0;
    // By slot as in TeamInst, with -1 for an empty one.
    std::vector<int> equippedCardsDefIds;
};

struct SaveTeamInstanceResponse : BaseServerResponse {
    // Made at once, so an answer that lacks the team leaves an empty record and not a null
    // pointer.
    Ptr<TeamInst> team = Ptr<TeamInst>::Make();
};

struct CopyDeckRequest : AuthenticatedServerRequest {
    int deckSlotIndex = 0;   // of the player's deck that is replaced
    int heroCardDefId = 0;
    std::vector<int> deckCards;
    int engineId = 0;
};

struct CopyDeckResponse : BaseServerResponse {
    std::vector<Ptr<TeamInst>> decks;
};

struct UpgradeCardRequest : AuthenticatedServerRequest {
    int cardDefId = 0;
};

struct UpgradeCardResponse : BaseServerResponse {
    // Holds level 0 and cardDefId 0 until the answer is read into it.
    Ptr<CardInst> card = Ptr<CardInst>::Make();
    // The balance after the upgrade, not the price paid.
    int64_t newSoftCurrencyBalance = 0;
    uint32_t newLevel = 0;   // of the account
    uint64_t newXp = 0;
    std::vector<Ptr<PlayerStat>> stats;
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
    std::vector<Ptr<WildcardInst>> wildcards;
};

struct PurchaseDailySkinRequest : AuthenticatedServerRequest {
    int slotIndex = 0;
    bool purchaseCard = false;   // with a card of its hero
};
struct PurchaseDailySkinResponse : BaseServerResponse {
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
};

struct EquipSkinRequest : AuthenticatedServerRequest {
    int cardDefId = 0;   // hero
    int skinDefId = 0;
};

struct EquipSkinResponse : BaseServerResponse {
    std::vector<Ptr<CardSkinEquip>> equippedSkins;
};
