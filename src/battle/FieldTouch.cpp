#include "battle/FieldTouch.hpp"
#include "core/ListExtensions.hpp"

constexpr double LEAD_SECONDS = 0.1;       // between two orders of a press that leads
constexpr double LAST_CLICK_TIMEOUT = 1;   // within it a tap on the same place says nothing new
constexpr float SQR_CLICK_DISTANCE = 0.1f;

static bool IsNear(Vec3 a, Vec3 b) { return glm::dot(a - b, a - b) <= SQR_CLICK_DISTANCE; }

uint32_t FieldTouch::Choose(std::span<const uint32_t> units) {
    if (HasChosen() && !Contains(units, chosen.back())) chosen.clear();
    // Whose turn is the longest ago, or has not come yet.
    const uint32_t next = *std::ranges::min_element(units, {}, [this](uint32_t id) {
        const auto turn = std::ranges::find(chosen, id);
        return turn == chosen.end() ? -1 : turn - chosen.begin();
    });
    std::erase(chosen, next);
    chosen.push_back(next);
    return next;
}

FieldTouch::Order FieldTouch::GoTo(Vec3 place, double now) {
    lastPlace = place;
    lastOrder = now;
    return {.place = place};
}

std::optional<FieldTouch::Order> FieldTouch::Tap(const Finger& finger, double now) {
    if (!finger.units.empty()) {
        lastPlace.reset();   // back to it is a new order
        return Order{.unitId = Choose(finger.units)};
    }
    chosen.clear();
    if (!finger.ground) return {};
    if (lastPlace && now - lastOrder <= LAST_CLICK_TIMEOUT && IsNear(*finger.ground, *lastPlace)) return {};
    return GoTo(*finger.ground, now);
}

std::optional<FieldTouch::Order> FieldTouch::Hold(const Finger& finger, double now) {
    // He may walk away from under a finger that rests.
    if (HasChosen() && (!finger.hasMoved || Contains(finger.units, chosen.back()))) return {};
    chosen.clear();
    if (!finger.ground || now - lastOrder <= LEAD_SECONDS) return {};
    return GoTo(*finger.ground, now);
}
