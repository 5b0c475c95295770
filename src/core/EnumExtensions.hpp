/*
 * Turns enum values into texts through Formatted, so a value without a name comes out as its
 * number.
 */
#pragma once
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/StringExtensions.hpp"

template <class E>
concept Enumeration = std::is_enum_v<E>;

template <Enumeration E> std::string ToStringNice(E value) {
    return Replaced(Formatted("{0}", value), "_", " ");
}
template <Enumeration E> std::string ToStringLower(E value) { return LowerCase(Formatted("{0}", value)); }
template <Enumeration E> std::string ToStringUpper(E value) { return UpperCase(Formatted("{0}", value)); }
// The unused argument only lets the type be deduced from a value.
template <Enumeration E> E RandomValue(E = {}) { return E(RandomElement(TypeOf<E>().values).value); }
