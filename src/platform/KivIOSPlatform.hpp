/*
 * Supplies what differs on iOS: the folder name, a text, the achievement ids and the two server
 * requests. Linking and unlinking stay with the base class, which answers both with false.
 */
#pragma once
#include "platform/KivPhonePlatform.hpp"

// Accounts are tied to its games service by the login alone.
class KivIOSPlatform : public KivPhonePlatform {
public:
    eKivPlatform GetPlatformType() const override { return eKivPlatform::IOS; }
    std::string GetPlatformFolder() const override { return "ios"; }
    std::string GetNoProductInfoText() const override;
    void ServerLogin(LoginCallback completed, std::function<void()> failed) override;

protected:
    void VerifyPurchasePayload(const Purchase& purchase, const std::string& payload,
                               PurchaseCallback completion) override;
    std::string AchievementId(const AchievementDef& achievement) const override;
};
