#pragma once
#include "../common/RecipeLine.hpp"
#include "Sound.hpp"
#include <memory>
#include <random>

constexpr size_t STEP = 16;   // samples between two looks at pitch, envelope and filters

// What a note asks of a source.
struct Voice {
    std::vector<float> frequency;   // one per STEP samples
    float strength = 0.8f;
    std::minstd_rand random;

    float Noise() { return float(random()) / float(std::minstd_rand::max()) * 2 - 1; }
};

// Where a sound begins: a wave, a bar that is struck, a string, air.
class Source {
public:
    virtual ~Source() = default;
    virtual void Play(Voice& voice, std::vector<float>& out) const = 0;   // adds
    // How long it rings by itself.
    virtual float Seconds(float /*frequency*/) const { return 1000; }
    virtual bool Rings() const { return false; }

    static std::unique_ptr<Source> Make(const RecipeLine& line);
};
