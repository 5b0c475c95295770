#pragma once
#include "engine/core/Routine.hpp"
#include "platform/KivIAPPlatform.hpp"
#include <optional>

struct PurchaseResult;
enum class ePurchaseProblem;

// Between the device's store and the server. The store keeps a purchase until the server has judged it, so one that
// was paid is verified again at the next start, whatever came between.
class KivIAP : public IKivIAPPlatform {
public:
    static constexpr const char* NO_PRICE = "0.00";

    ~KivIAP() override;
    void Initialize(std::function<void()> onReady,
                    std::function<void(IKivIAPFailureReason)> onError) override;
    bool IsInitialized() const override { return *isReady; }
    std::string GetProductPriceString(const std::string& identifier) const override;
    int GetProductPriceFontSize(int fontSize) const override { return fontSize; }
    void PurchaseProduct(const std::string& identifier, PurchaseOptions options) override;

private:
    void StartAsking();
    void ProcessPurchase(const std::string& identifier, const std::string& receipt);
    void PurchaseCallback(const Ptr<PurchaseResult>& result);
    void HandlePurchaseFailed(ePurchaseProblem reason);
    PurchaseOptions EndPurchase();

    const std::shared_ptr<bool> isReady = std::make_shared<bool>(false);   // late answers find it gone
    std::optional<PurchaseOptions> running;
    RoutineHandle asking;   // about purchases that the server has yet to judge
};
