#pragma once
#include "common/RecipeLine.hpp"
#include "engine/anim/Animation.hpp"
#include "engine/core/Math.hpp"

// Enough for every eye, and short in a file.
inline float Rounded(float value) { return std::round(value * 10000) / 10000; }
inline Vec2 Rounded(Vec2 v) { return {Rounded(v.x), Rounded(v.y)}; }

// A number that changes over time, as a recipe writes it: "0:0,0.2:15,0.5:-3" is time:value, smooth in
// between. A value with "!" behind it is hit at full speed, "/" leads straight to it, and "_" stays until the next key.
struct MoveKeys {
    struct Key {
        float time, value;
        char mark;   // '!', '/', '_' or 0
    };
    std::vector<Key> keys;

    // "every=0.1" on the line plays them again and again, up to the length of the move.
    MoveKeys(const RecipeLine& line, std::string_view name, float length);
    // As the channel `target` of an animation; its values become base + value * factor. When it loops, the
    // last key leads back to the first.
    void AddTo(Animation& animation, uint32_t target, float base, float factor, bool loops) const;
};
