#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

// Equality and hash of one kind of key. Each also serves a standard map as its hasher.
template <class Key, class Self> struct KeyComparer {
    static bool Equals(const Key& a, const Key& b) { return a == b; }
    size_t operator()(const Key& key) const noexcept { return uint32_t(Self::GetHashCode(key)); }
};
struct IntComparer : KeyComparer<int32_t, IntComparer> {
    static int GetHashCode(int32_t key) { return key; }
};
struct LongComparer : KeyComparer<int64_t, LongComparer> {
    static int GetHashCode(int64_t key) { return int(key); }   // the high half is dropped
};
struct StringComparer : KeyComparer<std::string, StringComparer> {
    static int GetHashCode(const std::string& key) { return int(std::hash<std::string>()(key)); }
};

template <class T> using IntMap = std::unordered_map<int32_t, T, IntComparer>;
template <class T> using LongMap = std::unordered_map<int64_t, T, LongComparer>;
template <class T> using StringMap = std::unordered_map<std::string, T, StringComparer>;
