/*
 * Runs one game from set-up to clean-up around Engine::Run. Folders, clock, random seed and
 * settings are prepared first, then the engine's hooks are set, and the function given to Run asks
 * for the server's address and opens the first scene. The hooks share the script and the lock
 * step, which live in this function, so they are cleared before it returns.
 */
#include "app/Client.hpp"
#include "app/Morvane.hpp"
#include "app/Options.hpp"
#include "battle/Game.hpp"
#include "devtools/Script.hpp"
#include "devtools/Showcase.hpp"
#include "devtools/Statistics.hpp"
#include "engine/Engine.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Heap.hpp"
#include "engine/core/LockStep.hpp"
#include "engine/core/LogFile.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Settings.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/draw/Image.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneLoader.hpp"

constexpr int64_t FIXED_START_UNIX_MS = 1767225600000;   // a game with fixed steps always begins on that day

// Has them decoded beside whatever the program does next. They wait among the loaded assets.
static void BeginPictures(std::initializer_list<const char*> paths) {
    for (const char* path : paths) Assets::Load<Texture>(path);
}

int PlayGame(const Options& options, const std::function<std::string()>& serverUrl, int gamesInAll) {
    Window::OpenDisplay(options.offscreen);
    UseLargePages();
    if (!options.data.empty()) Files::SetDataFolder(options.data);
    // Follows the choice of the data folder, because the log is written there. A game played by a
    // script opens no log file.
    if (options.scripts.empty()) LogFile::Open(Files::DataFolder() + "/game.log");
    if (options.fixedStep) Clock::UseFixedStep(FIXED_START_UNIX_MS);
    if (options.seed) Random::shared.Seed(*options.seed);
    if (!options.link.empty()) Settings::Set("link", options.link);
    // The loading screen's while the window opens; the large one last, since reading beside it is slow.
    BeginPictures({"Atlases/Loading", "Backgrounds/Rays", "Characters/Grumm", "Characters/Orlen",
                   "Characters/Aldo", "Characters/Isaura", "Backgrounds/Vale"});
    // Sound goes to the device only when no recording was asked for and the game has a visible
    // window.
    const bool isHeard = options.sound.empty() && !options.offscreen;
    if (!isHeard) Audio::OpenRecording(options.sound);
    // Opening the device and decoding the icon wait until something is on the screen, so that they
    // do not hold up the first picture.
    Engine::afterFirstPicture = [isHeard] {
        if (isHeard) Audio::OpenDevice();
        if (const std::string icon = Files::FindResource("WindowIcon", {".png"}); !icon.empty())
            Engine::MainWindow()->SetIcon(Image::Decode(Files::ReadBytes(icon)));
        BeginPictures({"Atlases/UI"});
    };

    std::optional<LockStep> lockStep;
    std::optional<Script> script;
    if (!options.scripts.empty()) {
        // Only the first script is played in this game.
        script.emplace(options.scripts[0], options.shots);
        Engine::beforeInput = [&] { script->BeforeInput(); };
    }
    // Frames can end before the start function has made the lock step, hence the check.
    Engine::afterFrame = [&] {
        Statistics::EndFrame();
        if (lockStep) lockStep->EndFrame(&WebRequest::Move);
    };
    Engine::Run({.width = options.width, .height = options.height, .offscreen = options.offscreen}, [&] {
        const std::string server = serverUrl();
        Settings::Set("server", server);
        // Made here because it needs the server's address, which is not known earlier.
        if (options.fixedStep) lockStep.emplace(server, gamesInAll, Clock::UnixMs());
        if (options.show.empty())
            SceneLoader::Load("Game", false);
        else
            Showcase::Open(options.show);
    });
    // They refer to local variables of this function and would outlive them in the engine.
    Engine::beforeInput = Engine::afterFrame = Engine::afterFirstPicture = nullptr;
    Game::instance = nullptr;   // before the statics that it uses
    Morvane::serverConnection = nullptr;
    Audio::Close();
    // A script that was cut short counts as a failure with status 1, whatever the engine reports.
    return script && !script->HasEnded() ? 1 : Engine::QuitStatus();
}
