/*
 * Checks the order of turns in euler angles, the way back from a rotation to angles, and damping
 * towards a target.
 */
#include "engine/core/Math.hpp"
#include <doctest/doctest.h>

TEST_CASE("euler angles turn about z, then x, then y, and are read back in [0, 360)") {
    const Vec3 right = FromEuler({0, 90, 90}) * Vec3(1, 0, 0);   // z brings +x to +y, y leaves that alone
    CHECK(glm::distance(right, Vec3(0, 1, 0)) < 1e-5f);
    for (const Vec3 angles : {Vec3(10, 20, 30), Vec3(350, 200, 100), Vec3(0, 0, 270)}) {
        CHECK(glm::distance(ToEuler(FromEuler(angles)), angles) < 1e-2f);
    }
}

TEST_CASE("smooth damping arrives without passing the target") {
    float velocity = 0, value = 0;
    for (int i = 0; i < 120; ++i) {
        value = SmoothDamp(value, 10, velocity, 0.3f, 1 / 60.0f);
        CHECK(value <= 10);
    }
    // 120 steps of 1/60 s are 2 s, more than six times the 0.3 s of smoothing, so little of the
    // way is left.
    CHECK(value == doctest::Approx(10).epsilon(0.001));
}
