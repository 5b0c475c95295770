#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "app/PopupGDPR.hpp"
#include "content/KivObjectPooling.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Settings.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/ui/Panel.hpp"
#include "hub/ScreenMain.hpp"
#include "platform/KivPlatform.hpp"
#include "tests/NewCalls.hpp"
#include "tests/server/LocalServer.hpp"
#include "ui/KivUI.hpp"
#include <doctest/doctest.h>

// The game as the player starts it, on a device that keeps its files, with a server of its own.
struct StartedGame {
    LocalServer local;

    StartedGame() {
        namespace fs = std::filesystem;
        Clock::UseFixedStep(1767225600000);
        fs::remove_all(local.folder / "static");
        fs::create_directory_symlink(fs::absolute(Files::ResourceFolder() + "/../server"), local.folder / "static");
        Files::SetDataFolder(local.folder / "device");
        Settings::Set("server", local.server->Url());
    }
    ~StartedGame() { Stop(); }

    void Frame() {
        local.server->RunOnce(0);
        RunFrame();
        if (KivUI::IsTopUI<PopupGDPR>() && KivUI::GetTopElement()->IsOpen()) KivUI::GetTopElement()->Close();
    }
    bool Start() {
        SceneLoader::Load("Game", false);
        for (int i = 0; i < 20000; ++i) {
            Frame();
            if (ScreenMain::instance && Morvane::instance->loadComplete && ScreenMain::instance->NOT_IN_TRANSITION()) return true;
        }
        return false;
    }
    void Stop() {
        KivApiServer::StaticCleanup();
        PlayerManager::StaticCleanup();
        KivObjectPooling::StaticCleanup();
        Scene::UnloadAll();
        Object::FreeKilled();
    }
};

TEST_CASE("a device comes back to its account, and the pages open with the player's arena") {
    StartedGame game;
    REQUIRE(game.Start());
    CHECK(PlayerManager::PlayerId() == 1);
    const std::string guid = KivPlatform::Instance().GetGuid();
    CHECK_FALSE(guid.empty());
    CHECK_FALSE(PlayerManager::SeasonsAvailable());
    game.Stop();

    game.local.Dev(R"(account 1 {"tier": 3, "highestTier": 3, "trophies": 1000})");
    REQUIRE(game.Start());
    CHECK(PlayerManager::PlayerId() == 1);
    CHECK(KivPlatform::Instance().GetGuid() == guid);
    CHECK(PlayerManager::SeasonsAvailable());
    CHECK(PlayerManager::ShopAvailable());
}

TEST_CASE("the hub rests: nothing is allocated, nothing is written again") {
    StartedGame game;
    REQUIRE(game.Start());
    for (int i = 0; i < 300; ++i) game.Frame();
    size_t calls = 0;
    const int refilled = Panel::refilledWidgets;
    for (int i = 0; i < 120; ++i) {
        const size_t before = NewCalls();
        RunFrame();
        calls += NewCalls() - before;
    }
    CHECK(calls == 0);
    CHECK(Panel::refilledWidgets == refilled);
}
