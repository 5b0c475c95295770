#pragma once
#include "engine/core/Math.hpp"
#include <functional>
#include <string>
#include <string_view>

struct KivUtils {
    static std::string ToStringIdName(int id, std::string_view niceName);   // Id: 7 (Knight)
    static std::string ColorToHex(Color color);                             // FF8000, without the alpha

    // One equality for all types; what is destroyed equals none.
    template <class T> static bool GenericEquals(const T& a, const T& b) { return a == b; }
    template <class L> static bool AreEqual(const L& a, const L& b) {
        return std::equal(a.begin(), a.end(), b.begin(), b.end());
    }
    template <class T> static void Swap(T& a, T& b) { std::swap(a, b); }

    template <class... T> static int CombineHashCodes(const T&... items) {
        uint32_t code = 17;
        ((code = code * 31 + uint32_t(std::hash<T>()(items))), ...);
        return int(code);
    }
};
