/*
 * Connects the game's account with the player's Google Play identity and has purchases verified by
 * the game's server. Each operation fills a request, sends it to an \"android/\" address and
 * reports through callbacks, so results arrive after the method has returned. Login, linking and
 * unlinking send the device's guid along with playerId, while a purchase is sent under the game's
 * own player ID.
 */
#include "platform/KivAndroidPlatform.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/PurchaseServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "definitions/AchievementDef.hpp"
#include "engine/device/Services.hpp"

std::string KivAndroidPlatform::GetNoProductInfoText() const {
    return KivLoc::GetText("ui_failed_to_load_iap_products_android");
}
std::string KivAndroidPlatform::AchievementId(const AchievementDef& achievement) const {
    return achievement.androidId;
}

void KivAndroidPlatform::ForceLogout() {
    if (IsAuthenticated()) Services::Games().SignOut();
}

// `failed` is copied, not moved, because it is needed twice: inside LoginAnswer and for the
// request itself. Unlike linking, the login goes out even when playerId is empty.
void KivAndroidPlatform::ServerLogin(LoginCallback completed, std::function<void()> failed) {
    const auto request = Ptr<AndroidLoadPlayerRequest>::Make();
    request->guid = GetGuid();
    request->language = KivLoc::currentLanguage;
    request->googlePlayId = playerId;
    request->googlePlayName = playerName;
    KivApiServer::SendRequest<LoadPlayerResponse>("android/login", request,
                                                  LoginAnswer(std::move(completed), failed), failed);
}

void KivAndroidPlatform::LinkSocialAccount(LinkCallback completion) {
    // The callback uses `this`, so the platform object has to outlive the sign-in.
    SocialLogin([this, completion = std::move(completion)] {
        // Without an ID there is nothing to link, so the caller hears of the failure at once. The
        // second false means that the ID is not reported as in use by another account.
        if (playerId.empty()) return SafeInvoke(completion, false, false);
        const auto request = Ptr<AndroidLinkAccountRequest>::Make();
        request->guid = GetGuid();
        request->googlePlayId = playerId;
        // The success and the failure callback each hold their own copy of completion. The caller
        // must look at both values, since an answer that arrives can still carry success = false.
        AskForAnswer<AndroidLinkAccountResponse>(
            "android/linkAccount", request,
            [completion](AndroidLinkAccountResponse& answer) {
                SafeInvoke(completion, answer.success, answer.platformIdInUse);
            },
            [completion] { SafeInvoke(completion, false, false); },
            [](auto&) { PlayerManager::IsConnectedWithPlatformAccount(true); });
    });
}

void KivAndroidPlatform::UnlinkSocialAccount(std::function<void(bool)> completion) {
    // Without a sign-in no request is sent and the connected flag stays as it was.
    if (!IsAuthenticated()) return SafeInvoke(completion, false);
    const auto request = Ptr<AndroidUnlinkAccountRequest>::Make();
    request->guid = GetGuid();
    request->googlePlayId = playerId;
    AskForAnswer<BaseServerResponse>(
        "android/unlinkAccount", request,
        [completion](BaseServerResponse& answer) { SafeInvoke(completion, answer.success); },
        [completion] { SafeInvoke(completion, false); },
        [](auto&) { PlayerManager::IsConnectedWithPlatformAccount(false); });
}

void KivAndroidPlatform::VerifyPurchasePayload(const Purchase& purchase, const std::string& payload,
                                               PurchaseCallback completion) {
    AndroidPurchasePayload bought;
    Json::Read(payload, bought);
    // The values are matched to the record by position, after a first part left at its defaults. A
    // change in the order of its fields has to be repeated here, as neighbours of the same type
    // would be swapped without an error.
    const auto request = Ptr<AndroidVerifyPurchasePayloadRequest>::Make(
        AndroidVerifyPurchasePayloadRequest{{},
                                            PlayerManager::PlayerId(),
                                            bought.json,
                                            bought.signature,
                                            purchase.scheduleType,
                                            purchase.scheduleId,
                                            purchase.limitedStoreId,
                                            purchase.limitedStoreItemId});
    // A failed request passes nullptr to completion, so callers must test the answer before they
    // read it.
    KivApiServer::SendRequest<VerifyPurchaseResponse>("android/verifyPurchase", request,
                                                      PurchaseAnswer(completion),
                                                      [completion] { SafeInvoke(completion, nullptr); });
}
