/*
 * Gives KV_RECORD the base type and the added fields of each deck and card message: saving,
 * choosing and copying decks, upgrading cards, buying and equipping skins.
 */
#include "account/records/DeckServiceRecords.hpp"
#include "engine/core/Record.hpp"

// The macro knows only the names listed here, so a field added to a struct in the header needs its
// place in this list too.
KV_RECORD(SetCurrentTeamRequest, AuthenticatedServerRequest, teamIndex)
KV_RECORD(SaveTeamRequestData, AuthenticatedServerRequest, teamIndex, ruvududoCardDefId, engineCardDefId,
          equippedCardsDefIds)
KV_RECORD(SaveTeamInstanceResponse, BaseServerResponse, team)
KV_RECORD(CopyDeckRequest, AuthenticatedServerRequest, deckSlotIndex, heroCardDefId, deckCards, engineId)
KV_RECORD(CopyDeckResponse, BaseServerResponse, decks)
KV_RECORD(UpgradeCardRequest, AuthenticatedServerRequest, cardDefId)
KV_RECORD(UpgradeCardResponse, BaseServerResponse, card, newSoftCurrencyBalance, newLevel, newXp, stats,
          seasonInst, wildcards)
KV_RECORD(PurchaseDailySkinRequest, AuthenticatedServerRequest, slotIndex, purchaseCard)
KV_RECORD(PurchaseDailySkinResponse, BaseServerResponse, rewardData)
KV_RECORD(EquipSkinRequest, AuthenticatedServerRequest, cardDefId, skinDefId)
KV_RECORD(EquipSkinResponse, BaseServerResponse, equippedSkins)
