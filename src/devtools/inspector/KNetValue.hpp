#pragma once
#include "engine/core/Value.hpp"

// A value of the running game, held without keeping it alive. Numbers, texts and the like are copied. Objects, shared
// records and whatever lies within them are looked up again at each use, and read as none once they are gone.
class KNetValue {
public:
    using Step = std::function<void*(void* owner)>;

    KNetValue() = default;
    KNetValue(const Value& value);   // what a Ptr, Ref or optional holds stands for it
    template <class T> static KNetValue Of(T value) { return Value::Of(std::move(value)); }
    // What the step finds within this one; it may answer none.
    KNetValue Part(const TypeInfo& declared, Step step) const;

    void* Get() const { return find ? find() : nullptr; }
    explicit operator bool() const { return Get(); }
    const TypeInfo* Type() const { return type; }   // its real one; none when it was none from the beginning
    template <class T> T* GetIf() const {
        return type && type->IsA(TypeOf<T>()) ? static_cast<T*>(Get()) : nullptr;
    }

    bool IsList() const { return type && type->kind == eKind::List; }
    int Count() const;   // of a list, else 0
    bool IsStructure() const {
        return isStructure;
    }   // a record that was handed over by value: nobody's, and nowhere

    using Identity =
        std::pair<const void*, const TypeInfo*>;   // a record and its first field share an address
    Identity Id() const { return {Get(), type}; }
    // Plain values by their content, objects by identity, lists by identity and their length when each was taken.
    // One that has died differs from none.
    static bool AreEqual(const KNetValue& a, const KNetValue& b);

    static bool IsPlain(const TypeInfo& type);   // has a form of its own, and no members
    static const TypeInfo&
    Held(const TypeInfo& declared);   // by a Ptr, Ref or optional; else the type itself

private:
    KNetValue(const TypeInfo& declared, std::function<void*()> place);

    const TypeInfo* type = nullptr;
    std::function<void*()> find;
    int countWhenTaken = 0;
    bool isStructure = false;
};
