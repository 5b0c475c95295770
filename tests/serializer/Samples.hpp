#pragma once
#include "engine/core/Array.hpp"
#include "engine/core/Ptr.hpp"

enum class eHerb { None = 0, Mint = 1, Sage = 4 };

// A field of every kind that converters are generated for.
struct Potion {
    static inline const std::string HOUSE = "Hollow Oak";

    int price = 0;
    std::vector<Ptr<Potion>> mixedFrom;
    Array<float> doses;
    std::string name;
    bool bitter = false;
    double purity = 0;
    uint64_t batch = 0;
    int16_t heat = 0;
    uint32_t drops = 0;
    int64_t debt = 0;
    eHerb herb = eHerb::None;
    Color color;
    int scratch = 0, place = -1;   // neither travels

    void OnAfterParse(int index) { place = index; }
};
