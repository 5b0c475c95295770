#include "account/KivApiServer.hpp"
#include "account/GameServiceRecords.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

// Writes down what the application is told.
struct Application : IKivApiServerCallbacks {
    std::string heard;
    void VersionMismatchCallback(const std::string& version) override { heard += "version " + version + " "; }
    void ServerErrorCallback(const SpecialCaseServerResponse&) override { heard += "error "; }
    void InvalidSessionCallback() override { heard += "session "; }
    void HighLoadCallback() override { heard += "load "; }
    void InMaintenanceModeCallback() override { heard += "maintenance "; }
    void SetMaintenanceModeTime(int) override { heard += "planned "; }
    void SetNewVersionTime(int) override {}
    void Banned(const std::string& playerCode) override { heard += "banned " + playerCode + " "; }
};

struct ApiClient {
    LocalServer local;
    Application application;
    std::string ended;   // how requests ended, in order

    ApiClient() { KivApiServer::Initialize(local.server->Url(), API_VERSION, &application); }
    ~ApiClient() { KivApiServer::StaticCleanup(); }

    void Ask(const std::string& name) {
        KivApiServer::SendRequest("game/getServers/", Ptr<BaseServerRequest>::Make(),
                                  {[this, name](const std::string&) { ended += name + "+ "; }, nullptr, [this, name] { ended += name + "- "; }});
    }
    std::string Run(size_t requests) {
        for (int i = 0; i < 2000 && size_t(std::ranges::count(ended, ' ')) < requests; ++i) {
            local.server->RunOnce(1);
            RunFrame();
            KivApiServer::Tick();
        }
        return std::exchange(ended, {});
    }
};

TEST_CASE("requests are answered in their order, each ends once, and a bad answer holds up no other") {
    ApiClient client;
    struct Case { std::string control, ended, heard; };
    const Case cases[] = {
        {"", "a+ b+ ", ""},
        {"fail game/getServers 2", "a+ b+ ", ""},          // the third attempt works, still before the next request
        {"fail game/getServers 3", "a- b+ ", ""},
        {"empty game/getServers 1", "a- b+ ", ""},
        {"garbage game/getServers 1", "a- b+ ", ""},
        {"condition inMaintenance true", "a- b- ", "maintenance maintenance "},
    };
    for (const Case& c : cases) {
        INFO(c.control);
        if (!c.control.empty()) client.local.Dev(c.control);
        client.Ask("a");
        client.Ask("b");
        CHECK(client.Run(2) == c.ended);
        CHECK(std::exchange(client.application.heard, {}) == c.heard);
    }
}

TEST_CASE("static addresses are walked through, and the clock follows the answers") {
    ApiClient client;
    client.Ask("a");
    client.Run(1);
    CHECK(std::abs(double(KivApiServer::CurrentUnixTime()) - double(Clock::UnixSeconds())) <= 1);
    KivApiServer::SetStaticUrls({"http://a", "http://b"});
    CHECK(KivApiServer::CurrentStaticDataUrl() == "http://a/v1.0.4");
    CHECK(KivApiServer::NextStaticURL());
    CHECK(KivApiServer::CurrentStaticDataUrl() == "http://b/v1.0.4");
    CHECK_FALSE(KivApiServer::NextStaticURL());
    CHECK(KivApiServer::CurrentStaticDataUrl() == "");
}
