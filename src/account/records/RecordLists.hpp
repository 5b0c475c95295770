#pragma once
#include "engine/core/Ptr.hpp"
#include <vector>

// Lists whose records are told apart by one field.

template <class T, class Key>
Ptr<T> Find(const std::vector<Ptr<T>>& list, Key T::*key, std::type_identity_t<Key> value) {
    for (const auto& held : list)
        if ((*held).*key == value) return held;
    return nullptr;
}

// The held record with that key, or a new one behind the others.
template <class T, class Key>
Ptr<T> Hold(std::vector<Ptr<T>>& list, Key T::*key, std::type_identity_t<Key> value) {
    if (const auto held = Find(list, key, value)) return held;
    auto record = Ptr<T>::Make();
    (*record).*key = value;
    list.push_back(record);
    return record;
}
