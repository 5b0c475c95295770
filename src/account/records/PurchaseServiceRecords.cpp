/*
 * Names the fields of the receipts, the three purchase requests and their common answer for
 * KV_RECORD. The names must match the members letter by letter, TransacitonID included. The
 * receipt and the Android payload have no base, hence void.
 */
#include "account/records/PurchaseServiceRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PurchaseReceipt, void, Store, TransacitonID, Payload)
KV_RECORD(AndroidPurchasePayload, void, json, signature)
KV_RECORD(EditorVerifyPurchaseRequest, AuthenticatedServerRequest, identifier, scheduleType, scheduleId,
          limitedStoreId, limitedStoreItemId, payload)
KV_RECORD(AndroidVerifyPurchasePayloadRequest, BaseServerRequest, pId, json, signature, scheduleType,
          scheduleId, limitedStoreId, limitedStoreItemId)
KV_RECORD(IOSVerifyPurchasePayloadRequest, BaseServerRequest, pId, payload, scheduleType, scheduleId,
          limitedStoreId, limitedStoreItemId)
KV_RECORD(VerifyPurchaseResponse, BaseServerResponse, purchaseResult)
