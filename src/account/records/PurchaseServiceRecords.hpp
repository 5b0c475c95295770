#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/StoreRecords.hpp"

// What is bought with money. The store of the system reports it, and the server confirms it.

struct PurchaseReceipt {
    std::string Store;
    std::string TransacitonID;
    std::string Payload;   // the store's own receipt
};

struct AndroidPurchasePayload {
    std::string json;
    std::string signature;
};

struct EditorVerifyPurchaseRequest : AuthenticatedServerRequest {
    std::string identifier;
    int scheduleType = -1;
    int scheduleId = -1;
    int limitedStoreId = -1;
    int limitedStoreItemId = -1;
    std::string payload;   // tells one purchase of a product from the next
};

struct AndroidVerifyPurchasePayloadRequest : BaseServerRequest {
    uint32_t pId = 0;
    std::string json;
    std::string signature;
    int scheduleType = -1;
    int scheduleId = -1;
    int limitedStoreId = -1;
    int limitedStoreItemId = -1;
};

struct IOSVerifyPurchasePayloadRequest : BaseServerRequest {
    uint32_t pId = 0;
    std::string payload;
    int scheduleType = -1;
    int scheduleId = -1;
    int limitedStoreId = -1;
    int limitedStoreItemId = -1;
};

// The answer is the same on every system.
struct VerifyPurchaseResponse : BaseServerResponse {
    Ptr<PurchaseResult> purchaseResult = Ptr<PurchaseResult>::Make();
};
