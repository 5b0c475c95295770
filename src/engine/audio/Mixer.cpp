/*
 * Finds groups and snapshots by name, one after another, so the first of equal names wins. A
 * volume is merely stored in its group, where the sources pick it up at their next Advance; a
 * snapshot is passed on to Audio, which moves the filter over the following frames.
 */
#include "engine/audio/Mixer.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/core/Record.hpp"
#include <algorithm>

KV_RECORD(MixerGroup, void, name, volumeParameter, volume)
KV_RECORD(MixerSnapshot, void, name, highs)
KV_RECORD(Mixer, Asset, groups, snapshots)

Ptr<MixerGroup> Mixer::FindGroup(const std::string& name) const {
    const auto found = std::ranges::find(groups, name, [](const auto& group) { return group->name; });
    return found == groups.end() ? nullptr : *found;
}

bool Mixer::SetFloat(const std::string& parameter, float value) {
    const auto found = std::ranges::find(groups, parameter, [](const auto& g) { return g->volumeParameter; });
    if (found == groups.end()) return false;
    (*found)->volume = value;
    return true;
}

bool Mixer::GetFloat(const std::string& parameter, float& value) const {
    const auto found = std::ranges::find(groups, parameter, [](const auto& g) { return g->volumeParameter; });
    if (found == groups.end()) return false;
    // Untouched when no group has the parameter.
    value = (*found)->volume;
    return true;
}

bool Mixer::TransitionTo(const std::string& snapshot, float seconds) {
    const auto found = std::ranges::find(snapshots, snapshot, &MixerSnapshot::name);
    if (found == snapshots.end()) return false;
    // The fade sets out from the present level, even in the middle of another one.
    Audio::FadeHighs(found->highs, seconds);
    return true;
}
