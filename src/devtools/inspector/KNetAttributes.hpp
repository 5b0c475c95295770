#pragma once
#include "engine/core/Members.hpp"

// Of a class or member that the console never sees. On a field, the marks Hidden and NotSaved say the same.
struct KNetIgnore {};
// Of a property or method that the console may use: without it neither is shown.
struct KNetFun {};
// Chooses, behind what the console asks for, which members it sees of the object that this one holds. The mark SearchText
// on a field says the same.
struct KNetGrep {
    std::string Value;
};
