#pragma once
#include "engine/core/Math.hpp"

// Where something is that the server moves. Between two snapshots it goes on as it went; what a snapshot corrects is
// blended out over the next frames, unless it is so much that a jump looks better.
struct ServerPlace {
    static constexpr float JUMP_DISTANCE = 2;
    static constexpr float ERROR_KEPT = 0.975f;   // from one frame to the next

    Vec3 position{0}, errorOffset{0}, velocity{0}, destination{0};

    void Begin(Vec3 place) {
        position = destination = place;
        errorOffset = velocity = Vec3(0);
    }
    void Correct(Vec3 place) {
        errorOffset = position + errorOffset - place;
        if (glm::length(errorOffset) > JUMP_DISTANCE) errorOffset = Vec3(0);
        position = place;
    }
    // Where to show it in this frame.
    Vec3 Advance(float dt) {
        errorOffset *= ERROR_KEPT;
        const Vec3 shown = position + errorOffset, step = velocity * dt;
        if (glm::length(step) < glm::distance(position, destination)) {
            position += step;
        } else {
            position = destination;
            velocity = Vec3(0);
        }
        return shown;
    }
};
