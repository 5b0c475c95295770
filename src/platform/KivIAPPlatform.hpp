#pragma once
#include "engine/core/Object.hpp"
#include "engine/core/Ptr.hpp"
#include "platform/Pauses.hpp"
#include <functional>
#include <memory>
#include <string>
#include <vector>

class Label;
struct RewardData;

enum class IKivIAPFailureReason { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };

// Every purchase ends in onSuccess or in onFailed, also one that cannot begin.
struct PurchaseOptions {
    int scheduleType = -1, scheduleId = -1;   // of the timed offer that it belongs to
    bool queuePopup = false;                  // the thanks wait for their turn
    // When the player has read the thanks. The account has the rewards by then.
    std::function<void(const std::vector<Ptr<RewardData>>&)> onSuccess;
    std::function<void()> onPrePopup;
    std::function<void()> onFailed;
    ToastPause toasts;   // until the player has read the thanks
};

class IKivIAPPlatform {
public:
    virtual ~IKivIAPPlatform() = default;
    virtual void Initialize(std::function<void()> onReady,
                            std::function<void(IKivIAPFailureReason)> onError) = 0;
    virtual bool IsInitialized() const = 0;
    virtual std::string GetProductPriceString(const std::string& identifier) const = 0;
    virtual int GetProductPriceFontSize(int fontSize) const = 0;
    virtual void PurchaseProduct(const std::string& identifier, PurchaseOptions options) = 0;
};

// What is bought with money. The device's store takes the money; what that brings, only the server says.
struct KivIAPPlatform {
    static inline std::unique_ptr<IKivIAPPlatform> platform;

    // Once account and definitions are there.
    static void Initialize(std::function<void()> onReady, std::function<void(IKivIAPFailureReason)> onError);
    static bool IsInitialized() { return platform && platform->IsInitialized(); }
    static std::string GetProductPriceString(const std::string& identifier);
    static int GetProductPriceFontSize(int fontSize);
    // Shows nothing without a store.
    static void ShowPrice(const Ref<Label>& label, const std::string& identifier);
    static void PurchaseProduct(const std::string& identifier, PurchaseOptions options);
    static void StaticCleanup() { platform.reset(); }
};
