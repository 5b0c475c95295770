#pragma once
#include "account/records/StoreRecords.hpp"

struct Account;
struct PlayerClientData;

// Gives the player the offers that have begun for them, and forgets those that are long over.
void UpdateOffers(Account& account, int64_t nowUnix);
Ptr<PlayerScheduledOfferData> FindOffer(const PlayerClientData& player, eScheduledOfferType type,
                                        int scheduleId);
