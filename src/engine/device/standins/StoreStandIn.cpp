/*
 * Sells products without taking money, with a result chosen by a setting. Start loads the
 * unfinished purchases and fills the product list a frame later; Buy waits a moment and then
 * reports through onBought or onFailed. A purchase is written to a file before it is reported and
 * stays there until Confirm or Refund, so one that the game never handled shows up in Pending
 * after the next start.
 */
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "engine/device/Services.hpp"

constexpr const char* PRICE_LIST = "Store/Prices";   // packaged
// For products that the price list does not name.
constexpr const char* USUAL_PRICE = "$4.99";
constexpr float TIME_TO_PAY = 0.5f;   // real seconds

struct ListedPrice {
    std::string product, price;
};
KV_RECORD(ListedPrice, void, product, price)

struct PriceList {
    std::vector<ListedPrice> prices;
};
KV_RECORD(PriceList, void, prices)

struct StoreReceipt {
    std::string Store, TransacitonID, Payload;   // spelled as the game reads it
};
KV_RECORD(StoreReceipt, void, Store, TransacitonID, Payload)

struct SignedPurchase {
    std::string json, signature;
};
KV_RECORD(SignedPurchase, void, json, signature)

struct OpenPurchases {
    std::vector<PendingPurchase> pending;

    static std::string Path() { return Files::DataFolder() + "/store-stand-in.json"; }
    static OpenPurchases Load();
    bool Save() const;
};
KV_RECORD(PendingPurchase, void, product, receipt, note)
KV_RECORD(OpenPurchases, void, pending)

OpenPurchases OpenPurchases::Load() {
    OpenPurchases open;
    // Before the first purchase there is no file, and the list stays empty.
    if (Files::Exists(Path())) Json::Read(Files::ReadText(Path()), open);
    return open;
}

// Gives false instead of throwing, so that BuyCR can take a purchase back.
bool OpenPurchases::Save() const {
    try {
        Files::Write(Path(), Json::Write(*this));
        return true;
    } catch (const std::exception& problem) {   // the disk is full
        Log::Warning(std::string("The store keeps no notes: ") + problem.what());
        return false;
    }
}

// Every product that the game names can be bought. The setting "store" decides how that ends: bought (or nothing),
// cancelled, declined, or unavailable, which keeps the store from starting.
class StoreStandIn : public StoreService {
public:
    void Start(const std::vector<std::string>& wanted, std::function<void()> onReady,
               std::function<void(eStoreProblem)> onStartFailed) override {
        // Loaded at once, not in the routine, so Pending answers even before onReady.
        open = OpenPurchases::Load();
        Routines::Start(StartCR(this, wanted, std::move(onReady), std::move(onStartFailed)));
    }
    StoreProduct Product(const std::string& id) const override {
        const auto found = products.find(id);
        return found == products.end() ? StoreProduct() : found->second;
    }
    void Buy(const std::string& id, const std::string& note) override {
        Routines::Start(BuyCR(this, id, note));
    }

    std::vector<PendingPurchase> Pending() const override { return open.pending; }

    // What cannot be noted is asked about once more after the next start.
    void Confirm(const std::string& receipt) override {
        // A receipt that is not pending changes nothing and writes no file.
        if (std::erase_if(open.pending, [&](const auto& paid) { return paid.receipt == receipt; }) > 0)
            open.Save();
    }
    void Refund(const std::string& receipt) override { Confirm(receipt); }   // it has taken no money

private:
    static Routine StartCR(StoreStandIn* self, std::vector<std::string> wanted, std::function<void()> onReady,
                           std::function<void(eStoreProblem)> onStartFailed) {
        co_yield NextFrame();
        if (Settings::Is("store", "unavailable")) {
            // The products stay as they were, so after a first start that fails there are none to
            // buy.
            if (onStartFailed) onStartFailed(eStoreProblem::PurchasingUnavailable);
            co_return;
        }
        for (const std::string& id : wanted) self->products[id] = {true, true, USUAL_PRICE};
        PriceList list;
        const std::string file = Files::FindResource(PRICE_LIST, {".json"});
        if (!file.empty()) Json::Read(Files::ReadText(file), list);
        // The list only changes prices of products that were asked for; others in it are passed
        // over.
        for (const ListedPrice& listed : list.prices) {
            const auto product = self->products.find(listed.product);
            if (product != self->products.end()) product->second.price = listed.price;
        }
        if (onReady) onReady();
    }

    static std::string Receipt(const std::string& id) {
        // Tells apart two purchases within one millisecond: at 5000 ms they are "5000-1" and
        // "5000-2". It begins again with each run, where the time makes the difference.
        static int count = 0;
        const std::string transaction = std::to_string(Clock::UnixMs()) + "-" + std::to_string(++count);
        StoreReceipt receipt{"StandIn", transaction, id + " " + transaction};
        if (Device::System() == eSystem::Android) {
            // On Android the payload is itself JSON text, whose field json holds a further JSON
            // text, so a reader has to parse three times. Elsewhere it is plain, such as "gems
            // 5000-1".
            receipt.Payload = Json::Write(SignedPurchase{
                "{\"productId\":\"" + id + "\",\"orderId\":\"" + transaction + "\"}", "unsigned"});
        }
        return Json::Write(receipt);
    }

    static Routine BuyCR(StoreStandIn* self, std::string id, std::string note) {
        co_yield RealSeconds{TIME_TO_PAY};
        const std::string& outcome = Settings::Get("store");
        const auto fail = [&](ePurchaseProblem problem) {
            if (self->onFailed) self->onFailed(id, problem);
        };
        // Tested before the setting, so a product that Start did not list fails in this way
        // whatever "store" says.
        if (!self->Product(id).available) {
            fail(ePurchaseProblem::ProductUnavailable);
        } else if (outcome == "cancelled") {
            fail(ePurchaseProblem::UserCancelled);
        } else if (outcome == "declined") {
            fail(ePurchaseProblem::PaymentDeclined);
        } else if (outcome == "unavailable") {
            fail(ePurchaseProblem::PurchasingUnavailable);
        } else {
            // A copy of its own, because onBought may call Confirm, which erases the entry from
            // the list while the receipt is still in use.
            const PendingPurchase paid{id, Receipt(id), note};
            self->open.pending.push_back(paid);
            // Only a purchase that is on disk is reported as bought.
            if (self->open.Save()) {
                if (self->onBought) self->onBought(id, paid.receipt);
            } else {   // it would be forgotten with the game
                // Nothing was added since, so the last entry is this one.
                self->open.pending.pop_back();
                fail(ePurchaseProblem::PurchasingUnavailable);
            }
        }
    }

    OpenPurchases open;
    std::map<std::string, StoreProduct> products;
};

StoreService& Services::Store() {
    static StoreStandIn service;
    return service;
}
