#pragma once
#include <cstdint>
#include <unordered_map>

template <class T> using IntMap = std::unordered_map<int32_t, T>;
