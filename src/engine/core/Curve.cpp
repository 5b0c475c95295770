/*
 * Evaluates curves and colour gradients from keys, and declares their types as records. Outside
 * the keys the value of the nearest end holds; between them Following finds the pair around the
 * time, which is blended cubically for curves and linearly for gradients. ColorRange picks its
 * colour by time, by share or by both. The lookups rely on keys sorted by time and do not check
 * it.
 */
#include "engine/core/Curve.hpp"
#include "engine/core/Record.hpp"

template <> inline constexpr eKind KIND_OF_RECORD<Curve> = eKind::Curve;
template <> inline constexpr eKind KIND_OF_RECORD<Gradient> = eKind::Gradient;
template <> inline constexpr eKind KIND_OF_RECORD<ColorRange> = eKind::ColorRange;
KV_RECORD(CurveKey, void, time, value, inSlope, outSlope)
KV_RECORD(Curve, void, keys)
KV_RECORD(ColorKey, void, time, value)
KV_RECORD(AlphaKey, void, time, value)
KV_RECORD(Gradient, void, colors, alphas)
KV_ENUM(eColorRange, OneColor, TwoColors, OneGradient, TwoGradients)
KV_RECORD(ColorRange, void, mode, color, otherColor, gradient, otherGradient)

// The key after `time`, which lies between the first and the last one.
template <class Key> static const Key& Following(const std::vector<Key>& keys, float time) {
    // With keys at 0, 1, 1 and 2, time 1 gives the key at 2, and the one before it is the second
    // key at 1. So the two keys around a time never share theirs, and the callers can divide by
    // the distance.
    return *std::upper_bound(keys.begin(), keys.end(), time,
                             [](float t, const Key& key) { return t < key.time; });
}

Curve Curve::Smooth(std::span<const Vec2> points) {
    Curve curve;
    const auto slope = [&](size_t i) {   // of the straight piece from point i to the next
        // The points have to come with rising x, since their distance divides.
        return (points[i + 1].y - points[i].y) / (points[i + 1].x - points[i].x);
    };
    for (size_t i = 0; i < points.size(); ++i) {
        float s = 0;
        if (points.size() > 1) {
            const float before = slope(i > 0 ? i - 1 : 0);
            const float after = slope(i + 1 < points.size() ? i : i - 1);
            // The harmonic mean leans to the flatter side: slopes 1 and 3 give 2 * 1 * 3 / 4 =
            // 1.5. At either end both slopes are those of the one piece there, so its slope comes
            // out.
            if (before * after > 0) s = 2 * before * after / (before + after);   // level at every peak
        }
        curve.keys.push_back({points[i].x, points[i].y, s, s});
    }
    return curve;
}

float Curve::At(float time) const {
    if (keys.empty()) return time;
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    const CurveKey& b = Following(keys, time);
    const CurveKey& a = (&b)[-1];
    const float span = b.time - a.time, t = (time - a.time) / span, u = 1 - t;
    // Slopes are per unit of time while t runs from 0 to 1, so span scales them.
    return u * u * ((1 + 2 * t) * a.value + t * span * a.outSlope) +
           t * t * ((1 + 2 * u) * b.value - u * span * b.inSlope);
}

// Straight between the keys.
template <class Key> static auto ValueAt(const std::vector<Key>& keys, float time) {
    // Needs at least one key; Gradient::At checks that before it calls.
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    const Key& b = Following(keys, time);
    const Key& a = (&b)[-1];
    return LerpUnclamped(a.value, b.value, (time - a.time) / (b.time - a.time));
}

Color Gradient::At(float time) const {
    Color result;
    if (!colors.empty()) result = ValueAt(colors, time);
    // Set in either case, which is why the alpha of a colour key has no effect.
    result.a = alphas.empty() ? 1 : ValueAt(alphas, time);
    return result;
}

Color ColorRange::At(float time, float share) const {
    switch (mode) {
    case eColorRange::OneColor: return color;
    case eColorRange::TwoColors: return LerpUnclamped(color, otherColor, share);
    case eColorRange::OneGradient: return gradient.At(time);
    case eColorRange::TwoGradients: return LerpUnclamped(gradient.At(time), otherGradient.At(time), share);
    }
    // Reached only with a mode outside the enumeration.
    return color;
}
