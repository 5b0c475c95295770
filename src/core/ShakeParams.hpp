#pragma once
#include "engine/core/Curve.hpp"

// One kind of shake, edited with the game's tuning. Curves are strengths over the shake's progress; without
// keys the strength stays 1.
struct ShakeParams {
    float time = 0;          // seconds
    float shakeAmount = 0;   // farthest turn, degrees
    Curve rotateCurve;
    Curve positionCurve;
    float posShakeAmount = 0;   // farthest move; 0 leaves the position alone
    float startDelay = 0;
    bool smoothShake = false;    // eases towards each new pose; otherwise it jumps there
    float smoothAmount = 1;      // share of the way per second
    float posSmoothTime = 1;     // seconds
    bool shakeOnZAxis = false;   // turns about z alone; otherwise about x and y
};
