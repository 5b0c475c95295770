/*
 * Signs a player in without any network, under the name found in a setting. Two services share the
 * code, for games and for the social network, each with its own setting and state. An empty name
 * means signed out, and Authenticate fills it one frame later.
 */
#include "engine/core/Log.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Services.hpp"

// The player whom a setting names: games=Mira, social=Mira. Without one, or with "none", signing in fails.
class SignInStandIn : public SignInService {
public:
    explicit SignInStandIn(std::string setting) : setting(std::move(setting)) {}

    bool IsAuthenticated() const override { return !name.empty(); }
    // The setting's key comes first, so "Mira" is "games-Mira" in one service and "social-Mira" in
    // the other.
    std::string Id() const override { return name.empty() ? "" : setting + "-" + name; }
    std::string Name() const override { return name; }
    void Authenticate(std::function<void(bool)> onEnded) override {
        Routines::Start(AuthenticateCR(this, std::move(onEnded)));
    }
    void SignOut() override { name.clear(); }
    void ReportProgress(const std::string& achievement, float percent) override {
        // The fraction is cut off: 99.9 is logged as 99 %.
        Log::Info("Achievement " + achievement + ": " + std::to_string(int(percent)) + " %");
    }

private:
    static Routine AuthenticateCR(SignInStandIn* self, std::function<void(bool)> onEnded) {
        co_yield NextFrame();
        // Read anew at each attempt, so a changed setting works without a restart.
        self->name = Settings::Get(self->setting);
        if (self->name == "none") self->name.clear();
        if (onEnded) onEnded(self->IsAuthenticated());
    }

    const std::string setting;
    std::string name;
};

SignInService& Services::Games() {
    static SignInStandIn service("games");
    return service;
}

SignInService& Services::SocialNetwork() {
    static SignInStandIn service("social");
    return service;
}
