#pragma once
#include "engine/core/Members.hpp"

// Of a class or member that the console never sees. On a field, the marks Hidden and NotSaved say the same.
struct KNetIgnore {};
// Of a property or method that the console may use: without it neither is shown.
struct KNetFun {};
// More text to find a member by, as the mark SearchText is.
struct KNetGrep {
    std::string Value;
};
