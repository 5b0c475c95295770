#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Routine.hpp"

class KivButton;

// The moves that all guided flows are made of.

Vec3 OnOverlay(Vec3 pointOfInterface);

// The hand stays on the button until the player has tapped it. Only the last presses it then.
Routine PointAtCR(Ref<KivButton> button);
Routine PointAtCR(Ref<KivButton> button, Vec2 area);
Routine PointAndPressCR(Ref<KivButton> button);
