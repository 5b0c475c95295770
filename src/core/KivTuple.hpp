/*
 * A pair of values that can serve as a key in hashed containers and be described to the engine's
 * type system. Equality compares both items, and the hash combines the same two, so equal pairs
 * hash alike. Tuple::Create deduces the item types from its arguments.
 */
#pragma once
#include "core/Formatted.hpp"
#include "core/KivUtils.hpp"
#include "engine/core/GenericType.hpp"

// Two values as one key.
template <class T1, class T2> struct KivTuple {
    T1 Item1{};
    T2 Item2{};

    bool operator==(const KivTuple&) const = default;
    bool Equals(const Value& other) const {
        // The type is compared first, so As is reached only for a value of exactly this pair type.
        return other.Type() == &TypeOf<KivTuple>() && other.As<KivTuple>() == *this;
    }
    int GetHashCode() const { return KivUtils::CombineHashCodes(Item1, Item2); }
    std::string ToString() const { return Formatted("[{0}, {1}]", Item1, Item2); }
};

struct Tuple {
    template <class T1, class T2> static KivTuple<T1, T2> Create(T1 item1, T2 item2) {
        return {std::move(item1), std::move(item2)};
    }
};

template <class T1, class T2> struct std::hash<KivTuple<T1, T2>> {
    // Going through uint32_t keeps a negative hash code from being sign-extended when size_t is
    // wider.
    size_t operator()(const KivTuple<T1, T2>& tuple) const { return uint32_t(tuple.GetHashCode()); }
};

inline constexpr TypeInfo KIV_TUPLE{.name = "KivTuple", .module = "game", .isDefinition = true};
template <class T1, class T2> struct TypeFor<KivTuple<T1, T2>> {
    using T = KivTuple<T1, T2>;
    static const TypeInfo& Get() {
        return GenericType<T, T1, T2>(KIV_TUPLE, MakeField(&T::Item1, {"Item1"}),
                                      MakeField(&T::Item2, {"Item2"}));
    }
};
