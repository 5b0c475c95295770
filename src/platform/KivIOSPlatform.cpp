/*
 * Sends the iOS versions of the login and of the purchase check to the server. The answers run
 * through LoginAnswer and PurchaseAnswer of the base class, which turn them into the caller's
 * callbacks. playerId and playerName are filled by SocialLogin, so that has to finish before
 * ServerLogin if the server is to know the Game Center player.
 */
#include "platform/KivIOSPlatform.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/PurchaseServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "definitions/AchievementDef.hpp"

std::string KivIOSPlatform::GetNoProductInfoText() const {
    return KivLoc::GetText("ui_failed_to_load_iap_products_ios");
}
std::string KivIOSPlatform::AchievementId(const AchievementDef& achievement) const {
    return achievement.iosId;
}

void KivIOSPlatform::ServerLogin(LoginCallback completed, std::function<void()> failed) {
    const auto request = Ptr<IOSLoadPlayerRequest>::Make();
    request->guid = GetGuid();
    request->language = KivLoc::currentLanguage;
    request->gameCenterId = playerId;
    request->gameCenterName = playerName;
    // failed is needed twice, for an answer that LoginAnswer rejects and for a request that fails,
    // so it is copied and not moved.
    KivApiServer::SendRequest<LoadPlayerResponse>("ios/login", request,
                                                  LoginAnswer(std::move(completed), failed), failed);
}

void KivIOSPlatform::VerifyPurchasePayload(const Purchase& purchase, const std::string& payload,
                                           PurchaseCallback completion) {
    const auto request = Ptr<IOSVerifyPurchasePayloadRequest>::Make(
        IOSVerifyPurchasePayloadRequest{{},
                                        PlayerManager::PlayerId(),
                                        payload,
                                        purchase.scheduleType,
                                        purchase.scheduleId,
                                        purchase.limitedStoreId,
                                        purchase.limitedStoreItemId});
    // A failed request completes with null, which KivIAP takes as no verdict, so the purchase
    // stays pending.
    KivApiServer::SendRequest<VerifyPurchaseResponse>("ios/verifyPurchase", request,
                                                      PurchaseAnswer(completion),
                                                      [completion] { SafeInvoke(completion, nullptr); });
}
