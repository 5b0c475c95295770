#pragma once
#include "engine/core/Math.hpp"
#include <optional>
#include <span>

// The shortest way by which `box` gets clear of all that is `taken`; none when there is no room within `farthest`.
std::optional<Vec2> WayToFreePlace(const Rect& box, std::span<const Rect> taken, float farthest = HUGE_VALF);
