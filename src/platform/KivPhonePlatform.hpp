#pragma once
#include "platform/KivPlatform.hpp"

// What both phones share: the player of the system's games service, by whom the server finds the account again.
class KivPhonePlatform : public KivPlatform {
public:
    void InitPlatform() override;
    static void InitFB();   // starts the social network's library
    eKivPlatformFlags GetPlatformFlags() const override;
    bool SupportsPostprocessFX() const override { return false; }
    void SocialLogin(std::function<void()> completion) override;
    bool IsAuthenticated() const override;
    std::string GetPlatformId() const override { return playerId; }
    void OpenGameURL() const override { OpenStorePage(); }
    void SubmitAchProgress(const AchievementDef& achievement, float progress) override;

protected:
    virtual std::string AchievementId(const AchievementDef& achievement) const = 0;   // at the games service

    std::string playerId, playerName;   // empty unless signed in

private:
    void SocialAuthDone();
};
