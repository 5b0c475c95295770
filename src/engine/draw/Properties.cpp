/*
 * Numbers the names of shader properties and keeps their values sorted by number. Because of the
 * sorting, two sets with equal contents compare equal in whatever order they were filled.
 */
#include "engine/draw/Properties.hpp"
#include <algorithm>
#include <string>

int PropertyId(std::string_view name) {
    static std::vector<std::string> names;
    const auto found = std::find(names.begin(), names.end(), name);
    // The number is the place in a list that only grows, so it stays valid until the program ends.
    if (found != names.end()) return int(found - names.begin());
    names.emplace_back(name);
    return int(names.size()) - 1;
}

void Properties::Set(int id, Vec4 value) {
    const auto at =
        std::lower_bound(values.begin(), values.end(), id, [](const Value& v, int i) { return v.id < i; });
    if (at != values.end() && at->id == id) {
        at->value = value;
    } else {
        values.insert(at, {id, value});
    }
}

void Properties::Remove(int id) {
    std::erase_if(values, [id](const Value& v) { return v.id == id; });
}

// The pointer holds only until the next Set or Remove, which may move the values; null means not
// set.
const Vec4* Properties::Find(int id) const {
    for (const Value& v : values) {
        if (v.id == id) return &v.value;
    }
    return nullptr;
}
