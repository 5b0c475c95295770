/*
 * A one-shot timer that its owner advances with Tick, and a kind of it that plays a sound.
 */
#pragma once
#include "content/audio/KivAudio.hpp"

// Does something once, that many seconds after each Reset.
class TimeLineHelper {
public:
    virtual ~TimeLineHelper() = default;

    float time = 0;

    void Reset() {
        primed = true;
        trackTime = 0;
    }
    void Tick(float dt) {
        trackTime += dt;
        if (trackTime >= time && std::exchange(primed, false)) PerformAction();
    }

protected:
    virtual void PerformAction() {}

private:
    float trackTime = 0;
    // Nothing happens before the first Reset, however long it is ticked.
    bool primed = false;
};

class AudioHelper : public TimeLineHelper {
public:
    eSoundFXType sound{};

protected:
    void PerformAction() override { KivAudio::PlaySound(sound); }
};
