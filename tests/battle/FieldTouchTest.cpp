/*
 * Plays short sequences of touches into a new FieldTouch and compares what comes back with a
 * table. The first table lists the units under each tap and the id that has to be chosen; the
 * second mixes Tap and Hold at given times and asks only whether an order results. A FieldTouch
 * remembers the touches before, so the order within a case matters and every case starts with its
 * own object.
 */
#include "battle/FieldTouch.hpp"
#include <doctest/doctest.h>

// Zero is the unitId of a tap on bare ground, so units count from 1.
constexpr uint32_t NOBODY = 0, A = 1, B = 2, C = 3;

TEST_CASE("a tap against opponents who stand behind one another chooses one who is under the finger") {
    struct Case {
        const char* what;
        std::vector<std::vector<uint32_t>> taps;
        std::vector<uint32_t> chosen;
    };
    // Where they change places, B was chosen last and now comes first in the list, yet the turn
    // passes to A.
    const Case cases[] = {
        {"a stack, one after the other", {{A, B, C}, {A, B, C}, {A, B, C}, {A, B, C}}, {A, B, C, A}},
        {"they change places", {{A, B}, {A, B}, {B, A}}, {A, B, A}},
        {"again on one of them", {{A, B}, {A}, {A}}, {A, A, A}},
        {"the last one is gone", {{A, B}, {A, B}, {A}}, {A, B, A}},
        {"another one has come", {{A, B}, {A, C}}, {A, C}},
        {"elsewhere, and back", {{A, B}, {C}, {A, B}}, {A, C, A}},
        {"the ground, and back", {{A, B}, {}, {A, B}}, {A, NOBODY, A}}};
    for (const Case& c : cases) {
        INFO(c.what);
        FieldTouch touch;
        std::vector<uint32_t> chosen;
        // Time and ground are the same for each tap, so the choice can depend on nothing but the
        // units. The result is read without asking whether there is one: a tap on the ground has
        // to give an order too.
        for (const auto& units : c.taps)
            chosen.push_back(touch.Tap({.units = units, .ground = Vec3(0)}, 5)->unitId);
        CHECK(chosen == c.chosen);
    }
}

TEST_CASE("a finger sends the hero, and leads him on") {
    struct Touch {
        double at;   // seconds
        bool isTap;
        std::vector<uint32_t> units;
        float x;   // of the ground
        bool hasMoved, isOrder;
    };
    struct Case {
        const char* what;
        std::vector<Touch> touches;
    };
    // In the first case the tap at 5.5 is half a second and 0.2 units from the order at 5 and
    // gives none, while the one at 6.2 counts again.
    const Case cases[] = {
        {"twice to the same place",
         {{5, true, {}, 1, false, true},
          {5.5, true, {}, 1.2f, false, false},
          {6.2, true, {}, 1, false, true}}},
        {"back to it after an attack",
         {{5, true, {}, 1, false, true}, {5.2, true, {A}, 3, false, true}, {5.4, true, {}, 1, false, true}}},
        {"held on the ground",
         {{5, true, {}, 1, false, true},
          {5.09, false, {}, 1, false, false},
          {5.2, false, {A}, 1, false, true}}},
        {"who was chosen walks away from a finger that rests",
         {{5, true, {A}, 1, false, true}, {5.5, false, {}, 1, false, false}}},
        {"drawn away from who was chosen",
         {{5, true, {A}, 1, false, true},
          {5.5, false, {A}, 2, true, false},
          {5.6, false, {}, 3, true, true},
          {5.8, false, {A}, 1, true, true}}},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        FieldTouch touch;
        for (const Touch& t : c.touches) {
            CAPTURE(t.at);
            const FieldTouch::Finger finger{t.units, Vec3(t.x, 0, 0), t.hasMoved};
            CHECK(bool(t.isTap ? touch.Tap(finger, t.at) : touch.Hold(finger, t.at)) == t.isOrder);
        }
    }
}
