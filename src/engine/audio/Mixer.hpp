#pragma once
#include "engine/core/Asset.hpp"
#include <string>
#include <vector>

struct MixerGroup {
    std::string name;
    std::string volumeParameter;   // the name by which SetFloat reaches the volume
    float volume = 0;              // decibels
};

// How everything sounds while it is active.
struct MixerSnapshot {
    std::string name;
    float highs = 0;   // decibels of what lies above some 2 kHz: low values muffle the sound
};

// Sources play through a group of the mixer, and all of it through the current snapshot.
class Mixer : public Asset {
public:
    std::vector<Ptr<MixerGroup>> groups;
    std::vector<MixerSnapshot> snapshots;

    Ptr<MixerGroup> FindGroup(const std::string& name) const;
    // Exposed values, in decibels. False when the mixer has none of that name.
    bool SetFloat(const std::string& parameter, float value);
    bool GetFloat(const std::string& parameter, float& value) const;

    // False when there is no such snapshot.
    bool TransitionTo(const std::string& snapshot, float seconds);
};
