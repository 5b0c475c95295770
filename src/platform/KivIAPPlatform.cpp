/*
 * Passes calls on to the one KivIAP instance and answers for it while there is none: the price is
 * then the placeholder, the font size comes back as given and a purchase fails at once. Initialize
 * may run again and replaces the instance.
 */
#include "platform/KivIAPPlatform.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/ui/Label.hpp"
#include "platform/KivIAP.hpp"

void KivIAPPlatform::Initialize(std::function<void()> onReady,
                                std::function<void(IKivIAPFailureReason)> onError) {
    platform.reset();   // first: it stops listening to the store
    platform = std::make_unique<KivIAP>();
    platform->Initialize(std::move(onReady), std::move(onError));
}

std::string KivIAPPlatform::GetProductPriceString(const std::string& identifier) {
    return platform ? platform->GetProductPriceString(identifier) : KivIAP::NO_PRICE;
}

int KivIAPPlatform::GetProductPriceFontSize(int fontSize) {
    return platform ? platform->GetProductPriceFontSize(fontSize) : fontSize;
}

void KivIAPPlatform::ShowPrice(const Ref<Label>& label, const std::string& identifier) {
    // Without this check a store that is not ready would show 0.00 on the label.
    label->SetText(IsInitialized() ? GetProductPriceString(identifier) : "");
}

void KivIAPPlatform::PurchaseProduct(const std::string& identifier, PurchaseOptions options) {
    if (platform) return platform->PurchaseProduct(identifier, std::move(options));
    SafeInvoke(options.onFailed);
}
