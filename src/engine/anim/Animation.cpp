/*
 * Works out what an animation's keys say for a given time and writes it into a skeleton.
 */
#include "engine/anim/Animation.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(AnimationEvent, void, name, text, intValue, floatValue, time)
KV_RECORD(AnimationChannel, void, target, first, count)
KV_RECORD(AnimationCurve, void, start, linear, square, cube)
KV_RECORD(PictureKey, void, time, slot, picture)
KV_RECORD(OrderKey, void, time, order)
KV_RECORD(Animation, void, name, duration, channels, times, curves, pictureKeys, orderKeys, events)

const Animation Animation::EMPTY;

float Animation::ValueAt(const AnimationChannel& c, float time) const {
    const float* const t = times.data() + c.first;
    // Finds the last key already reached. Before the first key and after the last the share is 0,
    // which gives that key's start value. For keys at 0 and 2 s with start 10 and linear 4, time 1
    // gives 10 + 0.5 * 4 = 12.
    uint32_t i = 0;
    while (i + 1 < c.count && time >= t[i + 1]) ++i;
    const AnimationCurve& k = curves[c.first + i];
    const float share = i + 1 < c.count && time > t[i] ? (time - t[i]) / (t[i + 1] - t[i]) : 0;
    return k.start + share * (k.linear + share * (k.square + share * k.cube));
}

void Animation::Apply(Skeleton& skeleton, float time, bool fromRest) const {
    if (fromRest) skeleton.ToRest();
    for (const AnimationChannel& c : channels) skeleton.pose[c.target] = ValueAt(c, time);
    for (const PictureKey& k : pictureKeys) {
        // Relies on keys sorted by time; a later key for the same slot wins.
        if (k.time > time) break;
        skeleton.pictures[k.slot] = k.picture;
    }
    for (const OrderKey& k : orderKeys) {
        if (k.time > time) break;
        // Points into this animation, which must outlive that use.
        skeleton.order = k.order.data();
    }
}
