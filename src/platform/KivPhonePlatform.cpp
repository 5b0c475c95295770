/*
 * Connects the game with the phone's games service and with the Facebook library. SocialLogin ends
 * in SocialAuthDone, which fills playerId and playerName for the server login that follows.
 * Achievements go out under the ids that the subclasses supply.
 */
#include "platform/KivPhonePlatform.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivLogger.hpp"
#include "definitions/SettingsDef.hpp"
#include "engine/device/Services.hpp"
#include "engine/device/SocialKit.hpp"

void KivPhonePlatform::InitPlatform() {
    KivPlatform::InitPlatform();
    InitFB();
}

void KivPhonePlatform::InitFB() {
    if (SocialKit::IsInitialized()) return SocialKit::ActivateApp();
    SocialKit::Init([] {
        if (SocialKit::IsInitialized())
            SocialKit::ActivateApp();
        else
            KivLogger::Log("Failed to Initialize the Facebook SDK");
    });
}

eKivPlatformFlags KivPhonePlatform::GetPlatformFlags() const { return eKivPlatformFlags::Mobile; }

bool KivPhonePlatform::IsAuthenticated() const { return Services::Games().IsAuthenticated(); }

void KivPhonePlatform::SocialLogin(std::function<void()> completion) {
    // The outcome is ignored on purpose of the flow: completion also runs after a refused sign-in,
    // so the start of the game does not hang on it.
    const auto finish = [this, completion = std::move(completion)](bool) {
        SocialAuthDone();
        SafeInvoke(completion);
    };
    if (IsAuthenticated())
        finish(true);
    else
        Services::Games().Authenticate(finish);
}

void KivPhonePlatform::SocialAuthDone() {
    const SignInService& games = Services::Games();
    playerId = games.Id();
    playerName = StripUnicodeCharacters(games.Name());
}

void KivPhonePlatform::SubmitAchProgress(const AchievementDef& achievement, float progress) {
    const std::string id = AchievementId(achievement);
    // The service counts in percent, so a progress of 0.25 is reported as 25. An achievement
    // without an id at this service is skipped.
    if (!id.empty()) Services::Games().ReportProgress(id, progress * 100);
}
