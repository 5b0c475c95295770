#pragma once
#include <cstddef>
#include <string>
#include <vector>

constexpr int RATE = 48000;   // samples per second of everything made here

inline size_t Samples(float seconds) { return seconds <= 0 ? 0 : size_t(double(seconds) * RATE); }

struct Sound {
    std::vector<float> left, right;

    explicit Sound(size_t length = 0) : left(length), right(length) {}
    size_t Length() const { return left.size(); }
    void Resize(size_t length) {
        left.resize(length);
        right.resize(length);
    }
    // Mixes another one in; what reaches beyond the end makes this one longer.
    void Add(const Sound& other, size_t at, float leftGain, float rightGain);
    void Scale(float gain);
    float Peak() const;
    // What still rings after `length` goes on at the beginning.
    void CloseLoop(size_t length);
    void CutSilence();   // at the end, with a short fade
};

float FromDecibels(float decibels);
float ToDecibels(float factor);

void SaveVorbis(const Sound& sound, const std::string& path);
