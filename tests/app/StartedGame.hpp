/*
 * Lets a test run the game without waiting for real time. The constructor sets the clock, the data
 * folder and the server's address, which must be in place before Start or Load brings in the
 * scene; Frame then runs server and game in turn. Stop leaves files and server standing, so
 * another Start plays the same device again.
 */
#pragma once
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/KivObjectPooling.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Settings.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/rewards/PopupCollectedRecap.hpp"
#include "screens/social/PopupDevNews.hpp"
#include "screens/social/PopupGDPR.hpp"
#include "tests/server/LocalServer.hpp"
#include "ui/KivUI.hpp"

// The game as the player starts it, on a device that keeps its files, with a server of its own.
struct StartedGame {
    LocalServer local;

    StartedGame() {
        namespace fs = std::filesystem;
        Clock::UseFixedStep(1767225600000);
        // A link cannot be made where something already exists.
        fs::remove_all(local.folder / "static");
        fs::create_directory_symlink(fs::absolute(Files::ResourceFolder() + "/../server"),
                                     local.folder / "static");
        Files::SetDataFolder(local.folder / "device");
        Settings::Set("server", local.server->Url());
    }
    ~StartedGame() { Stop(); }

    void Frame() {
        // The server may have been reset by a test; then only the game runs.
        if (local.server) local.server->RunOnce(0);
        RunFrame();
        if (KivUI::IsTopUI<PopupGDPR>() && KivUI::GetTopElement()->IsOpen()) KivUI::GetTopElement()->Close();
    }
    void Run(int seconds) {
        for (int i = 0; i < seconds * 60; ++i) Frame();
    }
    bool Start() {
        SceneLoader::Load("Game", false);
        return UntilReady();
    }
    // As Start, but what the hub has to say stays on the screen.
    bool Load() {
        SceneLoader::Load("Game", false);
        for (int i = 0; i < 20000 && !IsLoaded(); ++i) Frame();
        return IsLoaded();
    }
    static bool IsLoaded() { return Morvane::instance && Morvane::instance->loadComplete; }
    bool UntilReady() {
        for (int i = 0; i < 20000; ++i) {
            Frame();
            // From the second start on; and what an earlier purchase has brought.
            if (KivUI::IsUIActive<PopupDevNews>()) KivUI::CloseIfShowing<PopupDevNews>();
            if (KivUI::IsUIActive<PopupCollectedRecap>()) KivUI::CloseIfShowing<PopupCollectedRecap>();
            if (IsLoaded() && ScreenMain::instance && ScreenMain::instance->NOT_IN_TRANSITION()) return true;
        }
        return false;
    }
    // Requests, player data and pools are dropped before the scenes they may refer to, and killed
    // objects are freed last, when unloading has added its own.
    void Stop() {
        KivApiServer::StaticCleanup();
        PlayerManager::StaticCleanup();
        KivObjectPooling::StaticCleanup();
        Scene::UnloadAll();
        Object::FreeKilled();
    }
};
