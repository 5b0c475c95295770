#pragma once
#include "engine/core/Type.hpp"

struct CONST {
    static constexpr int UNASSIGNED = -1;
    static constexpr int NOTFOUND = -1;

    // As declared, "Smoke_Death_Blue": names of effects, bones and bundles are made of it.
    template <class E> static std::string_view NameOf(E value) { return ::NameOf(value); }
};
