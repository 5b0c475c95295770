#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Routine.hpp"

class KivButton;

// The moves that all guided flows are made of.

KeepWaiting UntilOverlayRests();
Vec3 OnOverlay(Vec3 pointOfInterface);

// The hand stays on the button until the player has tapped it. Only the second presses it then.
Routine PointAtCR(Ref<KivButton> button);
Routine PointAndPressCR(Ref<KivButton> button);
