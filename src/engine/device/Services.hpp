#pragma once
#include "engine/core/Math.hpp"
#include <functional>
#include <map>
#include <string>
#include <vector>

// What the game asks of a phone's services. This program has a stand-in for each, in standins/, and settings choose
// what they answer. All answers arrive in a later frame.

// An account outside the game: the phone's games service, a social network.
class SignInService {
public:
    virtual ~SignInService() = default;
    virtual bool IsAuthenticated() const = 0;
    virtual std::string Id() const = 0;   // both empty unless authenticated
    virtual std::string Name() const = 0;
    virtual void Authenticate(std::function<void(bool)> onEnded) = 0;   // always called back
    virtual void SignOut() = 0;
    virtual void ReportProgress(const std::string& achievement, float percent) = 0;
};

// Of starting the store.
enum class eStoreProblem { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
enum class ePurchaseProblem {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown
};

struct StoreProduct {
    bool exists = false, available = false;
    std::string price;   // as the player reads it
};

// Paid, and not confirmed by the game yet.
struct PendingPurchase {
    std::string product, receipt;
    std::string note;   // the game's own
};

class StoreService {
public:
    virtual ~StoreService() = default;
    virtual void Start(const std::vector<std::string>& products, std::function<void()> onReady,
                       std::function<void(eStoreProblem)> onFailed) = 0;
    virtual StoreProduct Product(const std::string& id) const = 0;
    // Ends in one of the two reports.
    virtual void Buy(const std::string& id, const std::string& note = {}) = 0;
    virtual std::vector<PendingPurchase> Pending() const = 0;   // also those of earlier runs
    virtual void Confirm(const std::string& receiptJson) = 0;
    virtual void Refund(const std::string& receiptJson) = 0;   // ends it too: the player gets the money back
    std::function<void(const std::string& id, const std::string& receiptJson)> onBought;
    std::function<void(const std::string& id, ePurchaseProblem)> onFailed;
};

enum class eAdResult { Finished, Skipped, Failed };

class AdService {
public:
    virtual ~AdService() = default;
    virtual void Start(const std::string& gameId) = 0;
    virtual bool IsReady(const std::string& placement) const = 0;
    virtual void Show(const std::string& placement, std::function<void(eAdResult)> onEnded) = 0;
};

struct DeviceNotification {
    int id = 0;
    int delay = 0;   // seconds
    std::string title, message, smallIcon, largeIcon;
    std::string data;   // handed back when the player starts the game with it
    std::string ticker;
    Color lightColor = Color::WHITE;
    int lightOnMs = 1000, lightOffMs = 1000;
    std::vector<int> vibrationMs{500, 500, 500, 500, 500, 500};
    bool hasSound = true;
    bool isUrgent = true;   // on time and of the highest importance, also while the device idles
};

class NotificationService {
public:
    virtual ~NotificationService() = default;
    virtual int UnusedId() = 0;
    virtual void Schedule(const DeviceNotification& notification) = 0;
    virtual void Cancel(int id) = 0;
    virtual void CancelAll() = 0;
    virtual void ClearShown() = 0;
    virtual std::string LaunchData() const = 0;   // of the one that started the game, or empty
};

// Code of the game's own that runs on the system's side.
class PluginService {
public:
    virtual ~PluginService() = default;
    virtual std::string GetInternalPath() const = 0;
    virtual std::string GetExternalPath() const = 0;
    virtual bool HasPermission(const std::string& permission) const = 0;
    // Answered with a message.
    virtual void RequestPermission(const std::string& permission, const std::string& title,
                                   const std::string& reason) = 0;
};

// A web address that started the game or came while it ran.
struct LinkActivation {
    std::string address, query;
    std::map<std::string, std::string> parameters;   // exactly as written: a "+" stays one

    static LinkActivation Read(const std::string& address);
};

struct Services {
    static SignInService& Games();
    static SignInService& SocialNetwork();
    static StoreService& Store();
    static AdService& Ads();
    static NotificationService& Notifications();
    static PluginService* Plugin(const std::string& className);   // none but on Android
    static void ListenToPlugin(std::function<void(const std::string& message)> onMessage);

    // The link that started the game is reported as soon as somebody listens. None: nobody listens any more.
    static void ListenToLinks(std::function<void(const LinkActivation&)> onActivated);

    static void ActivateLink(const std::string& address);   // as if the player had opened it just now
    static void Share(const std::string& text);
    // Opens web pages and mails, and nothing else. False when the address is none.
    static bool OpenLink(const std::string& address);
};
