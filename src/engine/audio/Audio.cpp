#include "engine/audio/Audio.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/audio/AudioVoice.hpp"
#include "engine/core/Log.hpp"
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <algorithm>
#include <cmath>
#include <dlfcn.h>
#include <sndfile.h>
#include <utility>

constexpr int SILENT_RATE = 8000;   // samples that nobody hears are cheap ones
constexpr int FADE_FRAMES = 3;      // a voice that is cut off at once clicks: the device takes it to 0 first

struct FadingVoice {
    std::unique_ptr<AudioVoice> voice;
    int framesLeft;
};

static ALCdevice* device = nullptr;
static ALCcontext* context = nullptr;

static int renderRate = 0;      // 0 while a device takes the samples by itself
static double unrendered = 0;   // part of a sample that the last frame left over
static std::vector<float> frame;
static SNDFILE* wav = nullptr;

static std::vector<AudioSource*> sources;
// Never destroyed: a program that ends without Close has no sound library any more by then.
static auto& fading = *new std::vector<FadingVoice>;

static ALuint filter = 0;                                      // every source is heard through it
static float highs = 0, highsTarget = 0, highsPerSecond = 0;   // decibels
int Audio::filterChanges = 0;

static bool turnTaken = false;   // by the effect that begins in this frame: two at once would be too loud

template <class F> static F Call(const char* name) { return reinterpret_cast<F>(alGetProcAddress(name)); }

static void UseContext() {
    if (!context) return;
    alcMakeContextCurrent(context);
    Call<LPALGENFILTERS>("alGenFilters")(1, &filter);
    Call<LPALFILTERI>("alFilteri")(filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
}

static void OpenRendering(int rate) {
    const auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(
        alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
    const ALCint attributes[][2] = {{ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT},
                                    {ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT},
                                    {ALC_FREQUENCY, rate},
                                    {ALC_HRTF_SOFT, ALC_FALSE},
                                    {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE},
                                    {0}};
    device = open(nullptr);
    context = device ? alcCreateContext(device, attributes[0]) : nullptr;
    renderRate = rate;
    UseContext();
}

static void Ignore(const char*, int, const char*, int, const char*, ...) {}

// Before there are threads that may read the environment.
[[maybe_unused]] static const int isQuiet = setenv("ALSOFT_LOGLEVEL", "0", 0);

// A machine without a sound card is fine, but the libraries below would print a page about it.
static void SilenceComplaints() {
    void* alsa = dlopen("libasound.so.2", RTLD_LAZY);
    void* setter = alsa ? dlsym(alsa, "snd_lib_error_set_handler") : nullptr;
    if (setter) reinterpret_cast<int (*)(decltype(&Ignore))>(setter)(Ignore);
}

void Audio::OpenDevice() {
    SilenceComplaints();
    device = alcOpenDevice(nullptr);
    const ALCint attributes[][2] = {
        {ALC_FREQUENCY, RATE}, {ALC_HRTF_SOFT, ALC_FALSE}, {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE}, {0}};
    context = device ? alcCreateContext(device, attributes[0]) : nullptr;
    UseContext();
    if (context) return;
    if (device) alcCloseDevice(device);
    OpenRendering(SILENT_RATE);
}

void Audio::OpenRecording(const std::string& wavFile) {
    OpenRendering(RATE);
    if (wavFile.empty()) return;
    SF_INFO info{.samplerate = RATE, .channels = 2, .format = SF_FORMAT_WAV | SF_FORMAT_PCM_16};
    wav = sf_open(wavFile.c_str(), SFM_WRITE, &info);
    if (wav)
        sf_command(wav, SFC_SET_CLIPPING, nullptr, SF_TRUE);
    else
        Log::Error("The sound cannot be recorded to " + wavFile + ": " + sf_strerror(nullptr));
}

void Audio::Close() {
    while (!sources.empty()) sources.back()->Stop();
    fading.clear();
    sf_close(wav);
    wav = nullptr;
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
    renderRate = 0;
    highs = highsTarget = 0;
}

static void RenderFrame(float dt) {
    unrendered += double(dt) * renderRate;
    const auto count = size_t(unrendered + 1e-3);   // steps are rounded: 800 samples must not become 799
    unrendered -= double(count);
    frame.resize(2 * count);
    static const auto render =
        reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    render(device, frame.data(), ALCsizei(count));
    if (wav) sf_writef_float(wav, frame.data(), sf_count_t(count));
}

void Audio::MoveHighs(float dt) {
    if (highs == highsTarget) return;
    const float step = highsPerSecond * dt;
    highs = std::abs(highsTarget - highs) <= step ? highsTarget
                                                  : highs + std::copysign(step, highsTarget - highs);
    Call<LPALFILTERF>("alFilterf")(filter, AL_LOWPASS_GAINHF, std::pow(10.0f, highs / 20));
    ++Audio::filterChanges;
}

void Audio::Update(float dt) {
    if (!context) return;
    turnTaken = false;
    MoveHighs(dt);
    for (size_t i = 0; i < sources.size();) {
        if (sources[i]->Advance(dt))
            ++i;
        else
            sources[i]->Stop();   // which takes it off the list
    }
    if (renderRate) RenderFrame(dt);
    std::erase_if(fading, [](FadingVoice& end) { return --end.framesLeft == 0; });
}

void Audio::Pause(bool paused) {
    if (!context || renderRate) return;
    isPaused = paused;
    const char* name = paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(device, name))(device);
}

void Audio::FadeHighs(float decibels, float seconds) {
    highsTarget = decibels;
    highsPerSecond = std::abs(highsTarget - highs) / std::max(seconds, 1e-3f);
}

std::span<const float> Audio::LastFrame() { return frame; }

bool Audio::IsOpen() { return context; }
unsigned Audio::Filter() { return filter; }

void Audio::Add(AudioSource* source) { sources.push_back(source); }
void Audio::Remove(AudioSource* source) { std::erase(sources, source); }

bool Audio::TakeTurn() { return !std::exchange(turnTaken, true); }

void Audio::LetFade(std::unique_ptr<AudioVoice> voice) {
    voice->Mute();
    fading.push_back({std::move(voice), FADE_FRAMES});
}
