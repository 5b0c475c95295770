#pragma once
#include <memory>
#include <span>
#include <string>

class AudioClip;
class AudioSource;
class AudioVoice;

// The sound output of the program. Without a device everything plays on in silence and takes the same time.
struct Audio {
    static void OpenDevice();
    // In place of a device: each update renders exactly the samples of its frame, into a WAV file if one is named.
    static void OpenRecording(const std::string& wavFile = {});
    static void Close();   // clips loaded until now can be played no more

    // Once a frame, in real seconds, after everybody has set volumes and pitches.
    static void Update(float dt);
    static void Pause(bool paused);   // while the window is minimised
    static inline bool isPaused = false;

    // Takes what lies above some 2 kHz down to that many decibels, for every source.
    static void FadeHighs(float decibels, float seconds);

    static constexpr int RATE = 48000;
    static std::span<const float> LastFrame();   // of a recording: left, right, left ...

private:
    friend class AudioClip;
    friend class AudioSource;
    friend class AudioVoice;
    static bool IsOpen();
    static void Add(AudioSource* source);   // plays or waits to play
    static void Remove(AudioSource* source);
    static bool TakeTurn();   // of an effect that would begin
    static void LetFade(std::unique_ptr<AudioVoice> voice);
    static unsigned Filter();   // what all sources are heard through
    static void MoveHighs(float dt);
    static int filterChanges;   // sources take a changed filter only when it is set again
};
