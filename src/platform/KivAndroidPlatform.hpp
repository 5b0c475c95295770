/*
 * Fills in what the shared phone platform leaves open for Android: its own login, receipt check
 * and achievement ids. Unlike the iOS class it also overrides linking, unlinking and forced
 * logout, and its rate-us link opens the store page by way of OpenGameURL.
 */
#pragma once
#include "platform/KivPhonePlatform.hpp"

class KivAndroidPlatform : public KivPhonePlatform {
public:
    eKivPlatform GetPlatformType() const override { return eKivPlatform::Google; }
    std::string GetNoProductInfoText() const override;
    void ForceLogout() override;
    void LinkSocialAccount(LinkCallback completion) override;
    void UnlinkSocialAccount(std::function<void(bool success)> completion) override;
    void OpenRateUsLink() const override { OpenGameURL(); }
    void ServerLogin(LoginCallback completed, std::function<void()> failed) override;

protected:
    void VerifyPurchasePayload(const Purchase& purchase, const std::string& payload,
                               PurchaseCallback completion) override;
    std::string AchievementId(const AchievementDef& achievement) const override;
};
