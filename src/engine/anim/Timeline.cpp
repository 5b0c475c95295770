/*
 * Runs a sequence of items on tracks, which start and stop what their target objects have to play.
 * Play resets the clock and hides targets that can only appear; each frame Advance moves the clock
 * and compares the span just passed with the starts and ends of the items.
 */
#include "engine/anim/Timeline.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(TimelineItem, void, start, length, animation, loop, speed)
KV_RECORD(TimelineTrack, void, name, muted, target, items)
KV_RECORD(Timeline, Component, tracks, playOnEnabled)

static EffectiveList<Timeline> timelines;

void Timeline::OnEnabled() {
    timelines.Add(*this);
    if (playOnEnabled) Play();
}

void Timeline::OnDisabled() {
    timelines.Remove(*this);
    // The run is not taken up again later: OnEnabled starts from 0 or not at all.
    playing = false;
}

void Timeline::UpdateAll() {
    timelines.Walk("Timeline", [](Timeline& timeline) { timeline.Advance(Clock::dt); });
}

float Timeline::Duration() const {
    float end = 0;
    // Muted tracks count too, so muting one does not shorten the timeline.
    for (const TimelineTrack& track : tracks) {
        for (const TimelineItem& item : track.items) end = std::max(end, item.start + item.length);
    }
    return end;
}

static bool OnlyAppears(const SceneObject& target) {
    return !target.GetComponent<SkeletonAnimation>() && !target.GetComponent<Animator>() &&
           !target.GetComponent<AudioSource>();
}

static void Begin(SceneObject& target, const TimelineItem& item) {
    if (const auto skeleton = target.GetComponent<SkeletonAnimation>(); skeleton && skeleton->IsValid()) {
        skeleton->State().Set(0, item.animation, item.loop)->timeScale = item.speed;
        // Shows the first pose now, not at the next update.
        skeleton->Advance(0);
    } else if (const auto animator = target.GetComponent<Animator>()) {
        animator->speed = item.speed;
        animator->Play(item.animation);
    } else if (const auto sound = target.GetComponent<AudioSource>()) {
        sound->Play();
    } else {
        target.SetActive(true);
    }
}

// Skeletons and animators get no stop here: they go on with what Begin gave them.
static void End(SceneObject& target) {
    if (const auto sound = target.GetComponent<AudioSource>())
        sound->Stop();
    else if (OnlyAppears(target))
        target.SetActive(false);
}

void Timeline::Rebuild() {
    playing = false;
    time = 0;
    for (const TimelineTrack& track : tracks) {
        if (track.target && !track.muted && OnlyAppears(*track.target)) track.target->SetActive(false);
    }
}

void Timeline::Play() {
    Rebuild();
    playing = true;
    Advance(0);
}

// Items begin at their start and end at their end, whatever the length of a frame.
void Timeline::Advance(float dt) {
    if (!playing) return;
    const float from = time, end = Duration();
    time += dt;
    for (size_t t = 0; t < tracks.size(); ++t) {
        const TimelineTrack& track = tracks[t];
        if (track.muted) continue;
        for (const TimelineItem& item : track.items) {
            // Asked again for each item, since Begin or End could run code that removes the
            // target.
            if (!track.target) break;
            // The span leaves out its beginning and takes in its end, so an item with start 1
            // begins in the frame from 0.9 to 1.1 and not in the next. The span of Play's
            // Advance(0) is empty, so the second case lets items at 0 begin.
            const bool starts = item.start <= time && (item.start > from || (from == 0 && dt == 0));
            const float itemEnd = item.start + item.length;
            if (starts) Begin(*track.target, item);
            // After Begin, so an item shorter than the frame still does both: start 1 and length
            // 0.05 begin and end between 0.9 and 1.1.
            if (itemEnd <= time && itemEnd > from) End(*track.target);
        }
    }
    // Comes after the loop, so items that end together with the timeline still get their End.
    if (time >= end) playing = false;
}
