/*
 * Plays synthetic tones through the engine frame by frame and judges the output by the strength of
 * single frequencies. A Recording opens audio under a fixed clock step, its Play hangs each sound
 * on one speaker, Record runs frames and collects the left channel, and Level tells how loud one
 * tone is in it. Sources that sound together have different frequencies, so one mixed recording
 * shows which of them were heard.
 */
#include "engine/audio/Audio.hpp"
#include "content/audio/MixerExtensions.hpp"
#include "engine/Run.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/audio/Mixer.hpp"
#include "engine/core/Clock.hpp"
#include "engine/scene/Scene.hpp"
#include "tests/audio/ToneFile.hpp"
#include <complex>
#include <doctest/doctest.h>

// The speaker is made before audio opens, since members are initialised ahead of the constructor's
// body. At the end audio closes first, and only then is the scene with the sources unloaded.
struct Recording {
    Recording() {
        Clock::UseFixedStep(0);
        Audio::OpenRecording();
    }
    ~Recording() {
        Audio::Close();
        Scene::UnloadAll();
    }
    Ref<SceneObject> speaker = SceneObject::Make("Speaker");

    Ref<AudioSource> Play(Ptr<AudioClip> clip, float delay = 0) {
        auto source = speaker->AddComponent<AudioSource>();
        source->clip = std::move(clip);
        source->PlayDelayed(delay);
        return source;
    }
};

static Ptr<AudioClip> Tones(float seconds, const std::vector<float>& frequencies, float level = 0.4f) {
    return Ptr<AudioClip>::Make(ToneFile(seconds, frequencies, level));
}

// Left and right samples take turns, so every second one is kept. A frame yields 800 of them: 25
// frames must give 20000 below.
static std::vector<float> Record(int frames) {
    std::vector<float> left;
    for (int i = 0; i < frames; ++i) {
        RunFrame();
        for (size_t k = 0; k < Audio::LastFrame().size(); k += 2) left.push_back(Audio::LastFrame()[k]);
    }
    return left;
}

// Correlates the samples with one frequency; the factor 2 / n turns a sine of amplitude 0.4 into
// 0.4. Other tones cancel if the window holds whole periods of both, which is why the test below
// spaces its tones by 60 Hz, one period in a frame of 800 samples.
static float Level(const std::vector<float>& samples, float frequency) {
    std::complex<double> sum;
    for (size_t i = 0; i < samples.size(); ++i) {
        sum += double(samples[i]) * std::polar(1.0, 2 * M_PI * frequency * double(i) / Audio::RATE);
    }
    return float(2 * std::abs(sum) / double(samples.size()));
}

TEST_CASE("the game's 27 sources are heard together, but effects begin one after the other") {
    Recording recording;
    std::vector<Ref<AudioSource>> sources;
    for (int i = 0; i < 27; ++i) sources.push_back(recording.Play(Tones(0.5f, {300.0f + 60 * i}, 0.03f)));
    recording.Play(Tones(7, {1920}, 0.03f));
    const std::vector<float> first = Record(1);
    CHECK(Level(first, 300) > 0.02f);
    CHECK(Level(first, 360) < 0.005f);
    CHECK(Level(first, 1920) > 0.02f);   // a tune is on time
    Record(4);
    recording.Play(Tones(0.5f, {6000}, 0.03f));
    const std::vector<float> sound = Record(25);
    CHECK(sound.size() == 20000);
    CHECK(Level({sound.begin(), sound.begin() + 800}, 6000) < 0.005f);   // who has waited for long goes first
    for (int i = 0; i < 27; ++i) CHECK(Level(sound, 300.0f + 60 * i) == doctest::Approx(0.03).epsilon(0.05));
    Record(10);
    for (const auto& source : sources) CHECK(!source->Playing());
}

TEST_CASE("a delayed source counts as playing while it waits") {
    Recording recording;
    const auto source = recording.Play(Tones(0.2f, {500}), 0.5f);
    // The delay of 0.5 s is 30 frames, all of them silent. The tone then lasts 12 frames, so 6 and
    // 10 more go past its end.
    CHECK(Level(Record(30), 500) == 0);
    CHECK(source->Playing());
    CHECK(Level(Record(6), 500) > 0.3f);
    Record(10);
    CHECK(!source->Playing());
}

TEST_CASE("the low-pass snapshot takes the highs away and gives them back") {
    Recording recording;
    Mixer mixer;
    mixer.snapshots = {{"Main", 0}, {"LowPass", -30}};
    recording.Play(Tones(20, {200, 6000}));   // long enough to be streamed
    const auto levels = [](float& low, float& high) {
        const std::vector<float> sound = Record(30);
        low = Level(sound, 200), high = Level(sound, 6000);
    };
    float low = 0, high = 0;
    levels(low, high);
    // doctest scales epsilon by 1 plus the larger value, so 0.02 allows about 0.028 either way.
    CHECK(low == doctest::Approx(0.4).epsilon(0.02));
    CHECK(high == doctest::Approx(0.4).epsilon(0.02));

    CHECK(!mixer.TransitionTo("Underwater", 1));
    CHECK(mixer.TransitionTo("LowPass", 0.5f));
    Record(31);
    levels(low, high);
    CHECK(low == doctest::Approx(0.4).epsilon(0.1));
    CHECK(high < 0.02);

    mixer.TransitionTo("Main", 0);
    Record(1);
    levels(low, high);
    CHECK(high == doctest::Approx(0.4).epsilon(0.02));
}

TEST_CASE("a loop has no gap, and ends with its flag") {
    struct Case {
        std::string_view what;
        float seconds;
    };
    for (const Case& c : {Case{"decoded", 0.25f}, Case{"streamed", 15.25f}}) {
        INFO(c.what);
        Recording recording;
        const auto source = recording.Play(Tones(c.seconds, {400}));
        source->loop = true;
        // At 400 Hz both lengths hold whole periods, 100 and 6100, so the tone joins itself
        // without a jump. The first recording stops 10 frames before the clip's end, and the next
        // 30 frames cross the seam, where a gap would lower the level.
        const int frames = int(c.seconds * 60);
        Record(frames - 10);
        CHECK(Level(Record(30), 400) == doctest::Approx(0.4).epsilon(0.01));
        source->loop = false;
        Record(frames + 130);   // 2 s of a long clip were queued already
        CHECK(!source->Playing());
    }
}

TEST_CASE("a clip that cannot be played ends at once") {
    Recording recording;
    const auto source = recording.Play(Ptr<AudioClip>::Make(Bytes{1, 2, 3}));
    Record(2);
    CHECK(!source->Playing());
    CHECK(source->clip->LoadState() == eAudioLoadState::Failed);
}

TEST_CASE("a volume given as a factor reaches its group in decibels") {
    Mixer mixer;
    mixer.groups = {Ptr<MixerGroup>::Make(MixerGroup{"Music", "MusicVolume"})};
    // 20 * log10(0.1) = -20, and the way back gives 0.1 again.
    SetVolumeLinear(mixer, "MusicVolume", 0.1f);
    CHECK(mixer.groups[0]->volume == doctest::Approx(-20));
    CHECK(GetVolumeLinear(mixer, "MusicVolume") == doctest::Approx(0.1));
}
