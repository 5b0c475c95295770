#pragma once
#include "engine/core/Math.hpp"
#include <string_view>
#include <vector>

// The number of a shader property; names are looked up once and kept as numbers.
int PropertyId(std::string_view name);

// Values for shader properties. A single number lies in x, a colour in x to w.
class Properties {
public:
    void Set(int id, Vec4 value);
    void Set(int id, float value) { Set(id, Vec4(value, 0, 0, 0)); }
    void Set(int id, Color c) { Set(id, Vec4(c.r, c.g, c.b, c.a)); }
    void Remove(int id);
    const Vec4* Find(int id) const;
    bool IsEmpty() const { return values.empty(); }
    bool operator==(const Properties&) const = default;

private:
    struct Value {
        int id;
        Vec4 value;
        bool operator==(const Value&) const = default;
    };
    std::vector<Value> values;   // by id; there are a handful at most
};
