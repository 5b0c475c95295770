/*
 * Reads values from short texts and prints them again, from plain numbers up to curves and
 * records.
 */
#include "engine/core/TypeText.hpp"
#include "engine/core/Curve.hpp"
#include "engine/core/Record.hpp"
#include <doctest/doctest.h>

enum class eSide : int { Unknown = -1, Left = 0, Right = 1 };
KV_ENUM(eSide, Unknown, Left, Right)
enum class ePart : uint64_t { None = 0, Coins = 1, Gems = 2, Last = 1ull << 63 };
KV_FLAGS(ePart, None, Coins, Gems, Last)
struct Anchor {
    eSide side = eSide::Left;
    Vec2 offset{0};
    int distance = 5;
};
KV_RECORD(Anchor, void, side, offset, distance)

template <class T> static void CheckText(const char* text, const char* printed) {
    INFO(std::string(text));
    T value{};
    // Without an expected print the text has to be refused.
    CHECK(ParseValue(text, value) == (printed != nullptr));
    if (!printed) return;
    CHECK(PrintValue(value) == printed);
    // What was printed is read and printed once more: the printed form must be stable, even where
    // the first text was written differently.
    T again{};
    CHECK(ParseValue(printed, again));
    CHECK(PrintValue(again) == printed);
}

TEST_CASE("values of every type are read from texts and written as the same") {
    CheckText<bool>("1", "true");
    CheckText<bool>("yes", nullptr);
    CheckText<uint8_t>("255", "255");
    CheckText<uint8_t>("256", nullptr);
    CheckText<int>("12px", nullptr);
    // Blanks around a number are dropped, those of a text are kept.
    CheckText<float>(" -0.25 ", "-0.25");
    CheckText<std::string>(" as it is, ", " as it is, ");
    CheckText<eSide>("Unknown", "Unknown");
    CheckText<eSide>("7", "7");
    CheckText<eSide>("Up", nullptr);
    CheckText<ePart>("Gems, Last", "Gems, Last");
    CheckText<ePart>("0", "None");
    CheckText<Vec3>("140 20", "140 20 0");
    // One number fills the three parts, while two leave z at 0.
    CheckText<Vec3>("2", "2 2 2");
    CheckText<Vec3>("1 2 3 4", nullptr);
    CheckText<Quat>("90", "0 0 90");
    CheckText<Color>("#ffcc00", "#FFCC00");
    CheckText<Color>("1 0.5 0.25 0.1", "1 0.5 0.25 0.1");
    CheckText<Bounds>("1 2 3 4 5 6", "1 2 3 4 5 6");
    // distance is left out and keeps the 5 of its constructor.
    CheckText<Anchor>("Right 3 4", "Right 3 4 5");
    CheckText<Anchor>("Right x", nullptr);
    CheckText<std::vector<Vec2>>("0 1, 2 3", "0 1, 2 3");
    CheckText<std::vector<std::string>>("a b, c", "a b, c");
    // Keys without slopes get those of the straight line between them, here 1; a single slope
    // serves both sides.
    CheckText<Curve>("0  0, 1 1", "0 0 1 1, 1 1 1 1");
    CheckText<Curve>("0 0 4, 1 1 0", "0 0 4 4, 1 1 0 0");
    // Two keys at the same time are refused.
    CheckText<Curve>("0 0, 0 1", nullptr);
    CheckText<Gradient>("0 #FF0000, 1 #00FF0080", "0 #FF0000, 1 #00FF0080");
    CheckText<ColorRange>("#FF0000 | #0000FF", "#FF0000 | #0000FF");
    CheckText<ColorRange>("0 #FFFFFF, 1 #FFFFFF00", "0 #FFFFFF, 1 #FFFFFF00");
}
