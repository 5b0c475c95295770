#pragma once
#include <cstdint>
#include <string>
#include <vector>

class Skeleton;

// Something that happens at a moment of an animation, with whatever its receiver needs to know.
struct AnimationEvent {
    std::string name, text;
    int intValue = 0;
    float floatValue = 0;
    float time = 0;   // seconds from the start
};

// One number of the pose. Its keys are `count` entries of the animation's `times` and `curves` from `first` on.
struct AnimationChannel {
    uint32_t target = 0;   // see Skeleton::pose
    uint32_t first = 0, count = 0;
};

// The way from one key to the next: a cubic of the share of time that has passed between them.
struct AnimationCurve {
    float start = 0, linear = 0, square = 0, cube = 0;
};

struct PictureKey {
    float time = 0;
    int slot = 0, picture = -1;
};

struct OrderKey {
    float time = 0;
    std::vector<uint16_t> order;   // slots from back to front
};

// Changes a skeleton's pose over time. It sets only what it has keys for.
class Animation {
public:
    static const Animation EMPTY;

    // Poses the skeleton as it is `time` seconds after the start: from rest, or on top of the present pose.
    void Apply(Skeleton& skeleton, float time, bool fromRest = true) const;
    float ValueAt(const AnimationChannel& channel, float time) const;

    std::string name;
    float duration = 0;   // seconds
    std::vector<AnimationChannel> channels;
    std::vector<float> times;
    std::vector<AnimationCurve> curves;
    std::vector<PictureKey> pictureKeys;   // these by time
    std::vector<OrderKey> orderKeys;
    std::vector<AnimationEvent> events;
};
