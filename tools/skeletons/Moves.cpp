/*
 * Reads keys out of a recipe line and turns them into the cubic pieces of an animation channel.
 * The constructor checks the text and repeats the keys for `every`; AddTo() then scales a copy of
 * them, chooses a speed at each key and appends one curve for each, so the same keys can feed
 * several channels.
 */
#include "Moves.hpp"
#include <algorithm>
#include <charconv>
#include <sstream>

MoveKeys::MoveKeys(const RecipeLine& line, std::string_view name, float length) {
    std::istringstream in(line.Text(name));
    for (std::string item; std::getline(in, item, ',');) {
        Key key{};
        const char* const end = item.data() + item.size();
        const auto time = std::from_chars(item.data(), end, key.time);
        if (time.ec != std::errc() || time.ptr == end || *time.ptr != ':')
            line.Fail("not time:value: " + item);
        const auto value = std::from_chars(time.ptr + 1, end, key.value);
        if (value.ptr != end) key.mark = *value.ptr;
        if (value.ec != std::errc() || end - value.ptr > 1 || (key.mark && !std::strchr("!_/", key.mark)))
            line.Fail("not a value: " + item);
        // Equal times are allowed and make a jump.
        if (!keys.empty() && key.time < keys.back().time) line.Fail("keys go back in time: " + item);
        keys.push_back(key);
    }
    if (keys.empty()) line.Fail("no keys");
    const float every = line.Number("every", 0);
    const size_t count = keys.size();
    // every=0.1 with a length of 0.3 plays the keys three times, from 0, 0.1 and 0.2. The small
    // margin keeps rounding from adding a round at the very end.
    for (int round = 1; every > 0 && every * float(round) < length - 1e-3f; ++round)
        for (size_t i = 0; i < count; ++i)
            keys.push_back({keys[i].time + every * float(round), keys[i].value, keys[i].mark});
}

void MoveKeys::AddTo(Animation& animation, uint32_t target, float base, float factor, bool loops) const {
    std::vector<Key> k = keys;
    for (Key& key : k) key.value = base + key.value * factor;
    if (loops && k.size() > 1 && k.back().time < animation.duration)
        k.push_back({animation.duration, k[0].value, 0});

    // Slopes that never swing past a key: flat where the value turns.
    const size_t n = k.size();
    const auto slope = [&](size_t from) {
        const float time = k[from + 1].time - k[from].time;
        return time > 0 ? (k[from + 1].value - k[from].value) / time : 0;
    };
    // The harmonic mean stays near the gentler slope: 2 and 6 give 3.
    const auto between = [](float before, float after) {
        return before * after > 0 ? 2 * before * after / (before + after) : 0;
    };
    std::vector<float> through(n);
    for (size_t i = 1; i + 1 < n; ++i) through[i] = between(slope(i - 1), slope(i));
    // First and last are the same moment of a loop, so they share a speed and the seam stays
    // smooth.
    if (loops && n > 1) through[0] = through[n - 1] = between(slope(n - 2), slope(0));

    animation.channels.push_back({target, uint32_t(animation.times.size()), uint32_t(n)});
    for (size_t i = 0; i < n; ++i) {
        AnimationCurve curve{k[i].value};
        if (i + 1 < n && k[i].mark != '_') {
            const float time = k[i + 1].time - k[i].time, way = k[i + 1].value - k[i].value;
            const bool straight = k[i + 1].mark == '/';
            const float leave = straight ? way : k[i].mark == '!' ? 0 : through[i] * time;
            const float arrive = straight ? way : k[i + 1].mark == '!' ? 2 * way : through[i + 1] * time;
            curve.linear = leave;
            // Speeds are changes over the whole piece, and the three numbers sum to `way`, so the
            // curve ends on the next key. From rest, with way 6 and a "!" ahead, arrive is 12,
            // square 6 and cube 0: it speeds up until the hit.
            curve.square = 3 * way - 2 * leave - arrive;
            curve.cube = leave + arrive - 2 * way;
        }
        for (float* number : {&curve.start, &curve.linear, &curve.square, &curve.cube})
            *number = Rounded(*number);
        animation.times.push_back(k[i].time);
        animation.curves.push_back(curve);
    }
}
