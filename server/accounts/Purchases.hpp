#pragma once
class AccountStore;
class Api;
class ServerClock;

// What is bought with money. Only the stand-in of the phones' stores writes receipts, so they prove nothing; but each
// one pays once, however often and for whomever it comes.
void AddPurchaseOperations(Api& api, AccountStore& accounts, const ServerClock& clock);
