#pragma once
#include "engine/core/Ptr.hpp"
#include <array>
#include <functional>
#include <string_view>
#include <vector>

class Animation;
class Skeleton;
class SkeletonData;
struct AnimationEvent;

// One playing of an animation. It may be held for as long as its holder likes, also after it was replaced.
class TrackEntry {
public:
    const Animation& GetAnimation() const { return *animation; }
    float End() const;   // seconds

    // Seconds since the start, over all loops. Events that a jump passes over do not happen.
    void SetTime(float seconds);

    bool loop = false;
    float timeScale = 1;
    // At the end of each loop, as long as the entry plays.
    std::function<void(TrackEntry&)> onComplete;

private:
    friend class AnimationState;
    float PoseTime() const { return float(std::min(time - loopStart, double(End()))); }

    Ptr<SkeletonData> data;   // keeps the animation
    const Animation* animation = nullptr;
    double time = 0, loopStart = 0;
    bool fresh = true;   // what happens at the present time itself is still to come
    bool finished = false;
};
using TrackEntryPtr = Ptr<TrackEntry>;

// Plays animations on a skeleton: the one on track 0, and over it the one on track 1, which replaces what it
// has keys for and nothing else.
class AnimationState {
public:
    static constexpr int TRACKS = 2;

    AnimationState() = default;   // without data every animation is empty
    explicit AnimationState(Ptr<SkeletonData> data) : data(std::move(data)) {}

    float timeScale = 1;
    float mixTime = 0;   // seconds in which a new animation takes over from the pose before it

    // A name that the skeleton lacks is logged and plays the resting pose, which is over at once.
    TrackEntryPtr Set(int track, std::string_view name, bool loop);
    TrackEntryPtr Set(int track, const Animation& animation, bool loop);
    // Track 0 goes to the resting pose, track 1 lets track 0 show.
    TrackEntryPtr SetEmpty(int track, float mix = 0);
    void ClearAll() { tracks = {}; }                                          // the pose stays
    const TrackEntryPtr& Current(int track) const { return tracks[track]; }   // none when cleared

    using EventHandler = std::function<void(TrackEntry&, const AnimationEvent&)>;
    int AddEventHandler(EventHandler handler);   // returns what removes it
    void RemoveEventHandler(int id);

    // The three steps of a frame. Events and ends are told last, when the skeleton shows the moment they belong to.
    void Advance(float dt);
    void Apply(Skeleton& skeleton);
    void TellWhatHappened();

    // Everything as new, for the same data, others or none. Nobody is told any more of what has happened.
    void Reset(Ptr<SkeletonData> newData);

private:
    struct Happening {
        TrackEntryPtr entry;
        const AnimationEvent* event;   // none = the end of a loop
    };
    struct Handler {
        int id;
        EventHandler call;
    };
    TrackEntryPtr Start(int track, const Animation& animation, bool loop, float mix);
    void Advance(const TrackEntryPtr& entry, double seconds);
    void Tell(const Happening& happening);

    Ptr<SkeletonData> data;
    std::array<TrackEntryPtr, TRACKS> tracks;
    std::vector<TrackEntryPtr> entries;                     // those that nobody holds any more are used again
    std::vector<std::shared_ptr<const Handler>> handlers;   // none where one was removed while it was called
    std::vector<Happening> happenings;
    size_t told = 0;   // how many of them
    int lastHandler = 0;
    bool telling = false;

    std::vector<float> poseBefore;
    float mixLength = 0, mixPassed = 0;
    bool keepPose = false;
};
