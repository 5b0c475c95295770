#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Type.hpp"

class Routine;

// Types that no file holds, but getters and methods may have.
KV_VALUE_TYPE(void)
KV_VALUE_TYPE(char)
KV_VALUE_TYPE(Mat4)
KV_VALUE_TYPE(Routine)

struct TypeError : std::runtime_error {
    using runtime_error::runtime_error;
};

bool IsBytes(const TypeInfo& type);   // copied and compared as it lies in memory

// These three see of a record what its record line names. Shared records and objects count by their identity; a copy
// may refer to another object, which `turn` names.
void CopyValue(const TypeInfo& type, const void* from, void* to, Object* (*turn)(Object* object) = nullptr);
bool ValuesEqual(const TypeInfo& type, const void* a, const void* b);
void ZeroValue(const TypeInfo& type, void* value);   // 0, empty or none, whatever the constructor says

const TypeInfo& RealTypeOf(const TypeInfo& declared, const void* record);
// Its ToString where it has one; the name of other classes; "null" for none.
std::string TextOfValue(const TypeInfo& type, const void* value);

// The number of an enumeration of any width.
int64_t ReadEnum(const TypeInfo& type, const void* value);
void WriteEnum(const TypeInfo& type, void* value, int64_t number);

// Calls `call` with each field of the record, those of its bases first.
template <class F> void ForEachField(const TypeInfo& type, const F& call) {
    if (type.base) ForEachField(*type.base, call);
    for (const Field& field : type.fields) call(field);
}

// A value of any type, or none. Copies of a Value share what it holds.
class Value {
public:
    Value() = default;
    Value(const TypeInfo& type, std::shared_ptr<void> data) : type(&type), data(std::move(data)) {}
    template <class T> static Value Of(T value) {
        return {TypeOf<T>(), std::make_shared<T>(std::move(value))};
    }
    static Value New(const TypeInfo& type);   // throws TypeError when it has no default constructor
    static Value CopyOf(const TypeInfo& type, const void* value);

    explicit operator bool() const { return type != nullptr; }
    const TypeInfo* Type() const { return type; }
    void* Data() const { return data.get(); }
    const std::shared_ptr<void>& Shared() const { return data; }

    // What it holds, when that is a T or of a class derived from it.
    template <class T> T* GetIf() const {
        return type && type->IsA(TypeOf<T>()) ? static_cast<T*>(Data()) : nullptr;
    }

    // Both throw TypeError unless it fits: the same type; a whole number for an enumeration; a record of
    // a derived class for a Ptr, a Ref to one for a Ref; none for what can be none or empty.
    void AssignTo(const TypeInfo& wanted, void* place) const;
    template <class T> T As() const {
        if (type == &TypeOf<T>()) return *static_cast<const T*>(Data());
        T result{};
        AssignTo(TypeOf<T>(), &result);
        return result;
    }

    bool operator==(const Value& other) const;
    std::string ToString() const { return type ? TextOfValue(*type, Data()) : "null"; }

private:
    const TypeInfo* type = nullptr;
    std::shared_ptr<void> data;
};
