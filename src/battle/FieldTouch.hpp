#pragma once
#include "engine/core/Math.hpp"
#include <optional>
#include <span>
#include <vector>

// What a finger on the field tells the hero. A tap sends him to that place or against that opponent; each further tap on
// the same ones gives the next of them. A press that is held leads him on.
class FieldTouch {
public:
    struct Finger {
        std::span<const uint32_t> units = {};   // opponents under it, by their ids, the nearest first
        std::optional<Vec3> ground = {};
        bool hasMoved = false;   // since it came down, farther than a hand trembles
    };
    struct Order {
        uint32_t unitId = 0;         // to attack
        std::optional<Vec3> place;   // to go to, if it is no attack
    };

    // None when it says nothing new. `now` is in seconds.
    std::optional<Order> Tap(const Finger& finger, double now);
    std::optional<Order> Hold(const Finger& finger, double now);
    void Forget(uint32_t unitId) { std::erase(chosen, unitId); }   // it has left the field
    bool HasChosen() const { return !chosen.empty(); }             // an opponent, by the last tap

private:
    uint32_t Choose(std::span<const uint32_t> units);
    Order GoTo(Vec3 place, double now);

    std::vector<uint32_t> chosen;   // by taps on the same ones, the last of them at the end
    std::optional<Vec3> lastPlace;
    double lastOrder = 0;   // to go there
};
