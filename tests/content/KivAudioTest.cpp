/*
 * Checks the static KivAudio service by counting the sources that play under one scene object and
 * reading their volumes. AudioGame writes a small sound table, fills two bundles with generated
 * tones, starts the service and moves time on frame by frame. The cases play, fade and stop
 * sounds, run some frames and compare what Heard and VolumeOf report, so expected values follow
 * from clip lengths and frame counts. The first case runs no game: it holds the real table and
 * enums against the packed clip archives.
 */
#include "content/audio/KivAudio.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "battle/Game.hpp"
#include "battle/TimeLineHelper.hpp"
#include "content/KivRes.hpp"
#include "content/audio/AudioData.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/core/Bundle.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "hub/App.hpp"
#include "tests/TempContent.hpp"
#include "tests/audio/ToneFile.hpp"
#include "tests/library/GameFrames.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include <doctest/doctest.h>

// Sounds 1 to 4 share one clip and bundle, so they differ just in the rule they carry. Sound 5
// names a bundle type that AudioGame does not fill.
constexpr const char* TABLE = R"({
  "musicData": [{"musicId": 1, "clipPath": "Hub"}, {"musicId": 2, "clipPath": "Battle"},
                {"musicId": 3, "clipPath": "Fanfare", "loop": false}],
  "soundFXData": [{"soundId": 1, "bundleType": 2, "clipPaths": ["Tap"]},
                  {"soundId": 2, "bundleType": 2, "clipPaths": ["Tap"], "minimumTimeSinceLastPlay": 0.3},
                  {"soundId": 3, "bundleType": 2, "clipPaths": ["Tap"], "loopCount": 3},
                  {"soundId": 4, "bundleType": 2, "clipPaths": ["Tap"], "disable": true},
                  {"soundId": 5, "bundleType": 4, "clipPaths": ["Tap"]}],
  "MusicCrossFadeDuration": 1})";

// The service with two bundles of tones; a tap takes 0.2 seconds, a fanfare 0.5.
struct AudioGame : GameFrames {
    TempContent folder;
    Ref<SceneObject> object;

    // The table is on disk and both bundles are filled before the service starts. The volumes are
    // set to 1 because Heard and VolumeOf depend on them.
    AudioGame() {
        Files::Write(folder / "resources/Data/AudioData.json", std::string_view(TABLE));
        KivRes::Initialize();
        AddBundle(eAssetBundleType::soundfx, {{"Tap", 0.2f}});
        AddBundle(eAssetBundleType::music, {{"Hub", 2}, {"Battle", 2}, {"Fanfare", 0.5f}});
        Audio::OpenRecording();
        object = SceneObject::Make("audio");
        KivAudio::Init(object);
        KivAudio::SetSFXVolume(1);
        KivAudio::SetMusicVolume(1);
        Run(60);
    }
    ~AudioGame() {
        KivRes::UnloadAllBundles();
        Audio::Close();
    }

    // Puts the clips straight into the bundle as an in-memory archive and marks it Loaded, so no
    // loading step takes part and clips are there at once.
    static void AddBundle(eAssetBundleType type, const std::vector<std::pair<std::string, float>>& clips) {
        ArchiveWriter archive;
        for (const auto& [name, seconds] : clips) archive.Add(name + ".wav", ToneFile(seconds));
        KivBundle& bundle = KivRes::GetBundle(type);
        bundle.content = Bundle::Open(bundle.name, archive.Finish());
        bundle.state = eAssetState::Loaded;
    }

    // Hides GameFrames::Run to add the audio tick in front of each frame. Calling the base method
    // directly would leave the service standing still.
    void Run(int frames) {
        for (; frames > 0; --frames) {
            KivAudio::Tick(Clock::STEP);
            GameFrames::Run(1);
        }
    }
    // A muted or fully faded source is not counted even while it plays. One that still waits out
    // its delay is counted, as the delay case below expects 1 at once.
    int Heard() const {
        int count = 0;
        for (const auto& source : object->GetComponentsInChildren<AudioSource>())
            count += source->Playing() && source->volume > 0;
        return count;
    }
    // Asks Playing first, so clip is read just from a source in use. The path is compared by its
    // end because a bundle's name stands in front of it. A 0 means either silent or not playing.
    float VolumeOf(const char* tune) const {
        for (const auto& source : object->GetComponentsInChildren<AudioSource>())
            if (source->Playing() && source->clip->Path().ends_with(tune)) return source->volume;
        return 0;
    }
};

TEST_CASE(
    "every sound, tune and voice that the game names is in its table, and its clips are in their bundles") {
    const std::string resources = Files::ResourceFolder(), bundles = resources + "/../server/bundles/";
    const auto table = Json::Make<AudioData>(Files::ReadText(resources + "/Data/AudioData.json"));
    REQUIRE(table);
    table->OnLoaded();
    const Archive sounds = Archive::Open(bundles + "soundfx"), tunes = Archive::Open(bundles + "music"),
                  defaults = Archive::Open(Files::StreamingFolder() + "/defaults"),
                  voices = Archive::Open(bundles + "voicecallouts");
    for (const auto& [name, id] : TypeOf<eSoundFXType>().values) {
        if (id == 0) continue;
        INFO(name);
        // Voices share the enum with effects; the name's prefix decides which lookup, bundle type
        // and archive the entry is checked against.
        const bool isVoice = name.starts_with("ArenaMaster_");
        auto& lookup = isVoice ? table->voicesLookup : table->soundFxLookup;
        REQUIRE(lookup.contains(int(id)));
        const SoundFXDef& sound = *lookup[int(id)];
        CHECK(sound.niceName == name);
        CHECK(sound.bundleType == (isVoice ? eAssetBundleType::voicecallouts : eAssetBundleType::soundfx));
        CHECK((isVoice || sound.minimumTimeSinceLastPlay > 0));   // else several units start it in one frame
        for (const auto& clip : sound.clipPaths) CHECK((isVoice ? voices : sounds).Find(clip + ".ogg"));
    }
    for (const auto& [name, id] : TypeOf<eMusicType>().values) {
        if (id == 0) continue;
        INFO(name);
        REQUIRE(table->musicLookup.contains(int(id)));
        const MusicDef& tune = *table->musicLookup[int(id)];
        CHECK((tune.isBaked ? defaults : tunes).Find(tune.clipPath + ".ogg"));
    }
    CHECK(defaults.Find("default_tex.png"));

    const PackedDefinitions definitions;
    for (const auto& hero : KivDefinition::GetDefs<RuvududoDef>())
        for (const int voice : hero->voiceIds) {
            INFO(hero->niceName, " ", voice);
            REQUIRE(table->voicesLookup.contains(voice));
            for (const auto& clip : table->voicesLookup[voice]->clipPaths) CHECK(voices.Find(clip + ".ogg"));
        }
}

TEST_CASE("what sounds while the window is minimised is over when it is back, unless it repeats") {
    AudioGame game;
    KivAudio::PlaySound(1);   // from now on its clip is at hand
    game.Run(30);
    Audio::isPaused = true;
    for (int i = 0; i < 30; ++i) KivAudio::PlaySound(1);
    KivAudio::PlaySound(3);
    game.Run(1);
    Audio::isPaused = false;
    game.Run(3);
    // The one left is sound 3, which lasts 0.6 seconds with its three loops. The 30 single taps
    // asked for during the pause are dropped, not queued for later.
    CHECK(game.Heard() == 1);
}

TEST_CASE("how often a sound is heard") {
    AudioGame game;
    KivAudio::PlaySound(1);   // from now on its clip is at hand
    game.Run(30);
    // Builds the action without running it. The inner lambda copies its values, as the parameters
    // are gone by the time the loop below calls it.
    const auto play = [](int sound, int times, SoundOptions options = {}) {
        return [=] {
            for (int i = 0; i < times; ++i) KivAudio::PlaySound(sound, options);
        };
    };
    struct Case {
        std::string_view what;
        std::function<void()> play;
        // The counts are taken after 2, 20 and 32 frames; after 62 every case must be silent, so
        // none leaks into the next.
        int atOnce, after20Frames, after30;
    };
    // A tap covers about 12 frames. Of 30 requests 24 start and 6 wait for a free source, so these
    // sound from about frame 12 to 24: 24, 6, 0. A 0.2 second delay plus the clip ends near frame
    // 24, hence 1 and then 0. Three plays in a row take about 36 frames and are still heard at 32.
    const Case cases[] = {
        {"more than there are sources: the others wait", play(1, 30), 24, 6, 0},
        {"again within its least time", play(2, 2), 1, 0, 0},
        {"a delayed one counts from the start", play(1, 1, {.delay = 0.2f}), 1, 1, 0},
        {"three times in a row", play(3, 1), 1, 1, 1},
        {"while a condition holds",
         play(1, 1, {.loopCondition = [](float seconds) { return seconds < 0.4f; }}), 1, 1, 0},
        {"until its condition throws",
         play(1, 1,
              {.loopCondition =
                   [](float seconds) { return seconds < 0.4f ? true : throw std::runtime_error("gone"); }}),
         1, 1, 0},
        {"several, each with its delay",
         [] {
             KivAudio::PlaySounds(std::array<DelayedSoundFX, 2>{{{1, 0}, {1, 0.2f}}});
         },
         2, 1, 0},
        {"once on a time line",
         [] {
             AudioHelper helper;
             helper.sound = eSoundFXType(1);
             helper.time = 1;
             helper.Reset();
             // The time reaches 0.6, 1.2 and 1.8: the second tick passes 1 and starts the sound,
             // and the third must not start it again.
             for (int i = 0; i < 3; ++i) helper.Tick(0.6f);
         },
         1, 0, 0},
        {"a dialog line, beside all effects and until it is stopped",
         [&] {
             play(1, 24)();
             KivAudio::PlayDialog(1);
             // The line outlasts its 0.2 second clip, so it is still heard at frame 20. The stop
             // after 0.4 seconds falls near frame 24 and leaves silence at 32.
             RoutineHost::DelayedFunction(KivAudio::StopDialog, 0.4f);
         },
         25, 1, 0},
        {"none, unknown, switched off, of a bundle that is not loaded",
         [] {
             for (const int sound : {-1, 99, 4, 5}) KivAudio::PlaySound(sound);
         },
         0, 0, 0},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        c.play();
        game.Run(2);
        CHECK(game.Heard() == c.atOnce);
        game.Run(18);
        CHECK(game.Heard() == c.after20Frames);
        game.Run(12);
        CHECK(game.Heard() == c.after30);
        game.Run(30);
        CHECK(game.Heard() == 0);
    }
}

TEST_CASE("one tune fades into the next, and only the newest wish counts") {
    AudioGame game;
    KivAudio::PlayMusic(1);
    game.Run(5);
    CHECK(game.VolumeOf("Hub") == 1);

    KivAudio::PlayMusic(2, {.crossFade = true});
    game.Run(32);
    CHECK(game.VolumeOf("Hub") == doctest::Approx(0.5).epsilon(0.1));
    CHECK(game.VolumeOf("Battle") == doctest::Approx(0.5).epsilon(0.1));
    KivAudio::SetMusicVolume(0);   // switched off in the middle of it
    game.Run(5);
    CHECK(game.Heard() == 0);
    KivAudio::SetMusicVolume(1);
    game.Run(40);
    CHECK(game.VolumeOf("Hub") == 0);
    CHECK(game.VolumeOf("Battle") == 1);

    KivAudio::PlayMusic(3, {.nextTrackId = 1});
    game.Run(20);
    KivAudio::PlayMusic(3);   // it plays already: what follows still does
    CHECK(game.VolumeOf("Fanfare") == 1);
    // Frame 40 lies past the fanfare's 30 frames. Had the repeated call restarted it at frame 20,
    // it would run until about frame 50 and Hub would not be heard yet.
    game.Run(20);
    CHECK(game.VolumeOf("Hub") == 1);

    // Whoever leaves during the fanfare does not hear what would have followed it.
    KivAudio::PlayMusic(3, {.nextTrackId = 1});
    game.Run(10);
    KivAudio::PlayMusic(2);
    game.Run(60);
    CHECK(game.VolumeOf("Battle") == 1);
    KivAudio::PlayMusic(3, {.nextTrackId = 1});
    KivAudio::StopMusic();
    game.Run(60);
    CHECK(game.Heard() == 0);
}

TEST_CASE("the tune of before comes back, and one that has faded out still counts as playing") {
    AudioGame game;
    KivAudio::PlayMusic(1);
    game.Run(5);
    // With stopCurrent off the old tune is kept behind the new one, ready for CrossFadeBack.
    KivAudio::PlayMusic(2, {.crossFade = true, .stopCurrent = false});
    game.Run(70);
    KivAudio::CrossFadeBack();
    game.Run(70);
    CHECK(game.VolumeOf("Hub") == 1);
    CHECK(game.Heard() == 1);

    KivAudio::PlayMusic(2);
    KivAudio::FadeOutMusic();
    game.Run(70);
    // The faded tune still counts as the current one, so asking for it again is a repeat that
    // starts nothing, and silence remains.
    KivAudio::PlayMusic(2);
    game.Run(5);
    CHECK(game.Heard() == 0);
}

TEST_CASE("a sound fades with its distance across the picture") {
    AudioGame game;
    KivAudio::SetListener(game.object->transform);
    const Ref<Transform> source = SceneObject::Make("source")->transform;
    // Depth does not count: z is 100 throughout, yet the source at x = 7 is at full volume. It is
    // at half at 8.5 and silent at 12.
    for (const auto& [distance, volume] : {std::pair(7.0f, 1.0f), {8.5f, 0.5f}, {12.0f, 0.0f}}) {
        source->SetPosition({distance, 0, 100});
        CHECK(KivAudio::DistanceVolume(source, 1) == doctest::Approx(volume));
    }
}

TEST_CASE("after a frozen picture sounds are as loud as the player has set them") {
    AudioGame game;
    App::localSettings = Ptr<MorvanePlayerSettings>::Make();
    App::localSettings->soundVolume = 0.4f;
    KivAudio::SetSFXVolume(0);
    Game::ClearFreezeTexture();
    CHECK(KivAudio::SFXVolume() == 0.4f);
    // The settings are global and would otherwise stay set for later cases.
    App::localSettings = nullptr;
}
