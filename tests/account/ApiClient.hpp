#pragma once
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "platform/KivPlatform.hpp"
#include "tests/server/LocalServer.hpp"

// Writes down what the application is told.
struct Application : IKivApiServerCallbacks {
    std::string heard;
    void VersionMismatchCallback(const std::string& version) override { heard += "version " + version + " "; }
    void ServerErrorCallback(const SpecialCaseServerResponse&) override { heard += "error "; }
    void InvalidSessionCallback() override { heard += "session "; }
    void HighLoadCallback() override { heard += "load "; }
    void InMaintenanceModeCallback() override { heard += "maintenance "; }
    void SetMaintenanceModeTime(int64_t) override { heard += "planned "; }
    void SetNewVersionTime(int64_t) override {}
    void Banned(const std::string& playerCode) override { heard += "banned " + playerCode + " "; }
};

// The game's side of the account, with the real server beside it.
struct ApiClient {
    LocalServer local;
    Application application;

    ApiClient() { KivApiServer::Initialize(local.server->Url(), API_VERSION, &application); }
    ~ApiClient() { Forget(); }
    void Forget() {
        KivApiServer::StaticCleanup();
        PlayerDataMediator::StaticCleanup();
        PlayerManager::StaticCleanup();
    }

    // Lets both run until that is so. False when it takes too long.
    bool Until(const std::function<bool()>& isSo) {
        for (int i = 0; i < 5000; ++i) {
            if (isSo()) return true;
            local.server->RunOnce(1);
            RunFrame();
            KivApiServer::Tick();
            Clock::realtime += 0.005;   // nobody waits for the pauses between attempts
        }
        return false;
    }
    // Answers whether the login succeeded.
    bool LogIn();
};
