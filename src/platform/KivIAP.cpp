/*
 * Carries a purchase from the tap to the reward. PurchaseProduct keeps the caller's options in
 * running and hands the product to the store, whose onBought leads through ProcessPurchase and
 * Verify to PurchaseCallback, while onFailed leads to HandlePurchaseFailed. Both ends go through
 * EndPurchase, which empties running again. Purchases that arrive without running options, or that
 * got no result, are left to a routine that works through the store's pending list until it is
 * empty. Initialize has to succeed first, since it sets the flag that PurchaseProduct checks.
 */
#include "platform/KivIAP.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/TakeAnswer.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivLogger.hpp"
#include "core/RoutineHost.hpp"
#include "definitions/LimitedShopDef.hpp"
#include "definitions/SeasonPassDef.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Services.hpp"
#include "hub/App.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

// The wait between two rounds over the pending list, so a server that does not answer is not asked
// without a break.
constexpr float ASK_AGAIN_SECONDS = 15;

// The store keeps it with the purchase.
struct PurchaseNote {
    // Both stay -1 when the store hands back an empty note, and the purchase is then verified as
    // one outside any timed offer.
    int scheduleType = -1, scheduleId = -1;
};
KV_RECORD(PurchaseNote, void, scheduleType, scheduleId)
KV_ENUM(IKivIAPFailureReason, PurchasingUnavailable, NoProductsAvailable, AppNotKnown)
KV_ENUM(ePurchaseProblem, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
        SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)

static const std::string& ProductOf(const auto& def) { return def.identifier; }
// These items keep their store product in another field; the overload lets ProductsOf treat all
// definition types alike.
static const std::string& ProductOf(const LimitedShopItemDef& item) { return item.packageIdentifier; }

// Gathers the products of several definition types in one list: the fold calls add once for each
// type, in the order of the template arguments. Disabled definitions and those without a product
// are left out, while a product named by two definitions appears twice.
template <class... Defs> static std::vector<std::string> ProductsOf() {
    std::vector<std::string> products;
    const auto add = [&](const auto& defs) {
        for (const auto& def : defs)
            if (def->enabled && !ProductOf(*def).empty()) products.push_back(ProductOf(*def));
    };
    (add(KivDefinition::GetDefs<Defs>()), ...);
    return products;
}

static PopupDialogueContent Message(const char* titleToken, std::string message) {
    return {.title = KivLoc::GetText(titleToken),
            .message = std::move(message),
            .buttonText = KivLoc::GetText("ui_common_ok")};
}

// Completes without a result unless the server has confirmed it. Without a verdict the purchase stays pending; what the
// server has looked at and will never deliver is paid back.
static void Verify(const PendingPurchase& paid, KivPlatform::PurchaseCallback completion) {
    PurchaseNote note;
    if (!paid.note.empty()) Json::Read(paid.note, note);
    KivPlatform::Instance().VerifyReceipt(
        {paid.product, note.scheduleType, note.scheduleId}, paid.receipt,
        [receipt = paid.receipt, completion = std::move(completion)](const Ptr<PurchaseResult>& result) {
            // A missing result touches nothing in the store, a refusal is refunded and a success
            // is confirmed. The first two both reach completion as null, so callers cannot tell a
            // refused purchase from an unanswered one.
            if (result && !result->success) Services::Store().Refund(receipt);
            if (!result || !result->success) return completion(nullptr);
            Services::Store().Confirm(receipt);
            completion(result);
        });
}

// Verifies one pending purchase and returns a signal that the routine can wait for. The callback
// fires its own copy of it once Verify is through.
static Signal AskFor(const PendingPurchase& paid) {
    const Signal judged;
    Verify(paid, [judged, product = paid.product](const Ptr<PurchaseResult>& result) {
        // Fired before the result is looked at, since a purchase without one would otherwise hold
        // up the routine for good.
        judged();
        if (!result) return;
        KivLogger::Log("[IAPPurchases] An earlier purchase has arrived: {0}", product);
        TakeLateAnswer(result.get(), TypeOf<PurchaseResult>());
    });
    return judged;
}

// Purchases that were paid and never delivered: after a crash, or when the server did not answer.
static Routine AskForPendingCR() {
    // The list is read anew in each round, so a purchase that got no verdict comes up again and
    // the routine ends once nothing is left.
    while (!Services::Store().Pending().empty()) {
        co_yield UntilHubIsFree();   // no purchase runs then
        for (const PendingPurchase& paid : Services::Store().Pending()) {
            const Signal judged = AskFor(paid);
            // One at a time: the next purchase is asked about when this one has its answer.
            co_yield judged;
        }
        co_yield RealSeconds{ASK_AGAIN_SECONDS};
    }
}

// Reached when the store is ready, when a purchase ended without a result and when one arrives
// that nobody here began. A routine that is already under way is enough for all of them, as it
// keeps reading the pending list.
void KivIAP::StartAsking() {
    if (!asking) asking = RoutineHost::StartCR(AskForPendingCR());
}

// The routine runs at RoutineHost, not in this object, so without this it would go on beside the
// one that the next instance starts.
KivIAP::~KivIAP() { RoutineHost::StopCR(asking); }

void KivIAP::Initialize(std::function<void()> onReady, std::function<void(IKivIAPFailureReason)> onError) {
    StoreService& store = Services::Store();
    // The flag doubles as a sign of life. It goes when this object goes, so a store callback that
    // comes later finds the weak pointer expired and leaves the dangling this alone.
    const std::weak_ptr alive = isReady;
    store.onBought = [this, alive](const std::string& identifier, const std::string& receipt) {
        if (!alive.expired()) ProcessPurchase(identifier, receipt);
    };
    store.onFailed = [this, alive](const std::string&, ePurchaseProblem reason) {
        if (!alive.expired()) HandlePurchaseFailed(reason);
    };
    store.Start(
        ProductsOf<IAPStarShardItemDef, IAPHeroPackageDef, SeasonPassDef, IAPValueBundleDef,
                   LimitedShopItemDef>(),
        [this, alive, onReady] {
            if (alive.expired()) return;
            KivLogger::Log("[IAPPurchases] Purchasing has been initialized successfully");
            *isReady = true;
            // The flag is set by now, so onReady may already read prices or begin a purchase.
            StartAsking();
            SafeInvoke(onReady);
        },
        [alive, onError](eStoreProblem problem) {
            // The cast goes by number, so the store's problems and the failure reasons must be
            // declared in the same order.
            if (!alive.expired()) SafeInvoke(onError, IKivIAPFailureReason(problem));
        });
}

std::string KivIAP::GetProductPriceString(const std::string& identifier) const {
    const StoreProduct product = Services::Store().Product(identifier);
    // A product that the store does not know gets the same text as a store that is not ready, so
    // NO_PRICE must not be taken for a real price.
    return IsInitialized() && product.exists ? product.price : NO_PRICE;
}

void KivIAP::PurchaseProduct(const std::string& identifier, PurchaseOptions options) {
    if (!IsInitialized()) {
        KivLogger::Log("[IAPPurchases] BuyProduct Failed. Purchasing not initialized.");
        return SafeInvoke(options.onFailed);
    }
    // One purchase at a time: the store's answers are matched with whatever running holds, so a
    // second one would overwrite the options of the first. The second tap ends in onFailed at
    // once, with no message.
    if (running || !Services::Store().Product(identifier).available) {
        KivLogger::Log("[IAPPurchases] BuyProduct: Failed purchasing. Product is either not found or not "
                       "available for purchase: identifier: {0}",
                       identifier);
        return SafeInvoke(options.onFailed);
    }
    KivLogger::Log("[IAPPurchases] Purchasing product (asychronously): '{0}'", identifier);
    // Filled before Buy, so an answer from within that call already finds it. From here on options
    // is moved from and only running may be read.
    running = std::move(options);
    ScreenOverlay::instance->ShowPurchasingClickShield(true);
    try {
        // For an offer with schedule type 2 and id 7 the note carries both numbers, and Verify can
        // read them back after a restart, when running is gone.
        Services::Store().Buy(identifier,
                              Json::Write(PurchaseNote{running->scheduleType, running->scheduleId}));
    } catch (const std::exception& problem) {
        KivLogger::Log("[Services] Exception during purchase. {0}", problem.what());
        // EndPurchase runs before the callback does, so the shield is down and the caller may try
        // again from inside onFailed.
        SafeInvoke(EndPurchase().onFailed);
    }
}

void KivIAP::ProcessPurchase(const std::string& identifier, const std::string& receipt) {
    if (!running) return StartAsking();   // begun before the game loaded itself again
    // The note is built from running here, not read from the store. running stays set until the
    // server has answered, which keeps another purchase from starting in between.
    Verify({identifier, receipt, Json::Write(PurchaseNote{running->scheduleType, running->scheduleId})},
           [this, alive = std::weak_ptr(isReady)](const Ptr<PurchaseResult>& result) {
               if (!alive.expired()) PurchaseCallback(result);
           });
}

// Hands the options over and leaves running empty; a plain move would leave the optional engaged
// and block all further purchases. If nothing was running, the caller gets default options without
// callbacks.
PurchaseOptions KivIAP::EndPurchase() {
    ScreenOverlay::instance->ShowPurchasingClickShield(false);
    return std::exchange(running, std::nullopt).value_or(PurchaseOptions());
}

// Over the offer that was tapped: in the queue it would wait until that has closed.
static void Tell(PopupDialogueContent message, const PurchaseOptions& bought) {
    // A dialogue that is already on screen also sends the message to the queue, or this one would
    // open on top of it.
    if (bought.queuePopup || KivUI::IsShowingUI<PopupDialogue>())
        App::QueuePopupDialogue(std::move(message));
    else
        KivUI::Show<PopupDialogue>(std::move(message));
}

void KivIAP::PurchaseCallback(const Ptr<PurchaseResult>& result) {
    const PurchaseOptions ended = EndPurchase();
    if (!result) {
        Tell(Message("ui_iap_error_title", KivLoc::GetText("ui_iap_error_body")), ended);
        // No result may just mean no answer, so the purchase can still be pending. If it is
        // confirmed later, the rewards come through AskFor and not through onSuccess.
        StartAsking();
        return SafeInvoke(ended.onFailed);
    }
    // The answer is taken in before the thanks are shown, so the rewards do not depend on the
    // player pressing the button.
    TakeAnswer(result.get(), TypeOf<PurchaseResult>());
    PlayerManager::ProcessRewardData(result->rewardData);
    SafeInvoke(ended.onPrePopup);
    PopupDialogueContent thanks = Message("ui_iap_success_title", KivLoc::GetText("ui_iap_success_body"));
    // The button has to be the only way out, because onSuccess hangs on it; closed in another way,
    // the popup would leave the caller without an ending.
    thanks.showCloseButton = thanks.canCloseWithEscape = false;
    thanks.buttonCallback = [ended, result] { SafeInvoke(ended.onSuccess, result->rewardData); };
    Tell(std::move(thanks), ended);
}

void KivIAP::HandlePurchaseFailed(ePurchaseProblem reason) {
    KivLogger::Log("Purchase failure: {0}", reason);
    const PurchaseOptions ended = EndPurchase();
    SafeInvoke(ended.onFailed);
    // Only a device that cannot sell at all is explained to the player. Other reasons, such as
    // UserCancelled, go to the log alone.
    if (reason == ePurchaseProblem::PurchasingUnavailable)
        Tell(Message("ui_common_error", KivPlatform::Instance().GetNoProductInfoText()), ended);
    else
        KivLogger::Log("[KivIAP] - HandlePurchaseFailed with reason {0}", reason);
}
