/*
 * Plays up to two animations on one skeleton, with blending, events and ends of loops. Set puts an
 * entry on a track, Advance moves the times and queues what happened, Apply poses the skeleton,
 * and TellWhatHappened calls the handlers. The queue keeps handlers from running in the middle of
 * an advance, so they may start animations or remove themselves.
 */
#include "engine/anim/AnimationState.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/core/Log.hpp"
#include "engine/scene/Component.hpp"

float TrackEntry::End() const { return animation->duration; }

void TrackEntry::SetTime(float seconds) {
    time = std::max(seconds, 0.0f);
    // With a length of 2 s, a jump to 5 s gives floor(2.5) * 2 = 4, so the pose is that of second
    // 1.
    loopStart = loop && End() > 0 ? std::floor(time / End()) * End() : 0;
    fresh = finished = false;
}

TrackEntryPtr AnimationState::Set(int track, std::string_view name, bool loop) {
    const Animation* animation = data ? data->FindAnimation(name) : nullptr;
    if (!animation) {
        Log::Error("Skeleton " + (data ? data->name : "without data") + " has no animation \"" +
                   std::string(name) + "\": it stands at rest");
        animation = &Animation::EMPTY;
        // A loop without length would never report its end; played once, it ends at the first
        // Advance.
        loop = false;
    }
    return Set(track, *animation, loop);
}

TrackEntryPtr AnimationState::Set(int track, const Animation& animation, bool loop) {
    // On an empty track there is nothing to blend from, so the animation starts at once.
    return Start(track, animation, loop, tracks[track] ? mixTime : 0);
}

TrackEntryPtr AnimationState::SetEmpty(int track, float mix) {
    return Start(track, Animation::EMPTY, false, mix);
}

TrackEntryPtr AnimationState::Start(int track, const Animation& animation, bool loop, float mix) {
    // Both tracks share one blend. A start on track 0 without a mix ends a running blend, one on
    // track 1 leaves it alone.
    if (mix > 0 || track == 0) {
        mixLength = mix;
        mixPassed = 0;
        keepPose = mix > 0;
    }
    // A count of 1 means that only this list holds the entry. Those on a track, in the queue or
    // with a holder outside count more and are not overwritten.
    auto entry = std::find_if(entries.begin(), entries.end(), [](auto& e) { return e.use_count() == 1; });
    if (entry == entries.end()) entry = entries.insert(entry, TrackEntryPtr::Make());
    **entry = {};
    (*entry)->data = data;
    (*entry)->animation = &animation;
    (*entry)->loop = loop;
    return tracks[track] = *entry;
}

// Numbers are not given out twice, not even after Reset, so an old one cannot remove a newer
// handler.
int AnimationState::AddEventHandler(EventHandler handler) {
    handlers.push_back(std::make_shared<const Handler>(++lastHandler, std::move(handler)));
    return lastHandler;
}

void AnimationState::RemoveEventHandler(int id) {
    for (auto& h : handlers) {
        if (h && h->id == id) h = nullptr;
    }
    // While Tell walks the list by index, removal only empties the place; erasing would shift the
    // handlers behind it.
    if (!telling) std::erase(handlers, nullptr);
}

void AnimationState::Advance(float dt) {
    for (const TrackEntryPtr& entry : tracks) {
        if (entry) Advance(entry, double(dt) * timeScale * entry->timeScale);
    }
    // The blend runs in plain dt, whatever the time scales are.
    mixPassed += dt;
}

void AnimationState::Advance(const TrackEntryPtr& entry, double seconds) {
    TrackEntry& e = *entry;
    const double end = e.End();
    double from = e.time - e.loopStart;   // within the loop, as are the times below
    e.time = std::max(e.time + seconds, e.loopStart);
    // One turn for each loop touched. With a looping length of 1 s, going from 0.8 to 1.3 first
    // queues events after 0.8 and the end, then those from 0 to 0.3.
    while (!e.finished) {
        const double to = e.time - e.loopStart;
        for (const AnimationEvent& event : e.animation->events) {
            if ((event.time > from || (e.fresh && event.time == from)) && event.time <= to) {
                happenings.push_back({entry, &event});
            }
        }
        e.fresh = false;
        if (to < end) return;
        if (!e.loop) {
            e.finished = true;
        } else if (end > 0) {
            e.loopStart += end;
            from = 0;
            // Lets events at time 0 happen again in each new loop.
            e.fresh = true;
        } else {
            return;   // no length, no end of a loop
        }
        happenings.push_back({entry, nullptr});
    }
}

void AnimationState::Apply(Skeleton& skeleton) {
    if (!tracks[0] && !tracks[1]) return;
    // Taken before ToRest wipes it: this is the pose last shown, from which the blend starts.
    if (keepPose) {
        poseBefore = skeleton.pose;
        keepPose = false;
    }
    skeleton.ToRest();
    for (const TrackEntryPtr& entry : tracks) {
        if (entry) entry->animation->Apply(skeleton, entry->PoseTime(), false);
    }
    if (mixPassed < mixLength) {
        // After 0.05 of 0.2 s the share is 0.25, so a number going from 10 to 20 stands at 12.5.
        // Pictures and order are not blended.
        const float share = mixPassed / mixLength;
        for (size_t i = 0; i < poseBefore.size(); ++i) {
            skeleton.pose[i] = poseBefore[i] + (skeleton.pose[i] - poseBefore[i]) * share;
        }
    }
}

void AnimationState::TellWhatHappened() {
    if (telling) return;   // an update inside a handler: the one outside goes on with what is new
    // The loop below copies each happening, since a handler may add more and so move the vector's
    // contents.
    telling = true;
    while (told < happenings.size()) Tell(Happening(happenings[told++]));
    telling = false;
    happenings.clear();
    told = 0;
    std::erase(handlers, nullptr);
}

void AnimationState::Tell(const Happening& happening) {
    TrackEntry& entry = *happening.entry;
    if (!happening.event) {
        // The end of an entry that has been replaced is not told, but its queued events still are.
        const bool plays = std::find(tracks.begin(), tracks.end(), happening.entry) != tracks.end();
        if (plays && entry.onComplete) Guarded("end of an animation", [&] { entry.onComplete(entry); });
        return;
    }
    // The size is read anew each time, so a handler added during the call hears this event too.
    for (size_t i = 0; i < handlers.size(); ++i) {
        // Held here, because it may remove itself.
        if (const auto handler = handlers[i]) {
            Guarded("event of an animation", [&] { handler->call(entry, *happening.event); });
        }
    }
}

void AnimationState::Reset(Ptr<SkeletonData> newData) {
    data = std::move(newData);
    ClearAll();
    handlers.clear();
    happenings.clear();
    told = 0;
    timeScale = 1;
    mixLength = 0;
    keepPose = false;
}
