#pragma once
#include "devtools/inspector/KNetVarInfo.hpp"
#include "engine/core/Bytes.hpp"
#include <map>

// A member as the console last heard of it.
struct KNetVar {
    KNetVarInfo Info;
    KNetValue LastValue;

    KNetValue GetValue(const KNetValue& target) const { return Info.GetValue(target); }
    void SetValue(const KNetValue& target, const Value& value);   // which is then no news to the console
    Value Invoke(const KNetValue& target) const { return Info.Invoke(target); }
};

struct KNetObject {
    int Id = 0;
    KNetValue Value;
    const TypeInfo* RTType = nullptr;
    std::vector<KNetVar> Variables;   // as they were written: the console counts them so

    bool IsIList() const { return ::IsIList(*RTType); }
    std::string ToString() const;
};

// The objects and lists of an inspection, by the ids that the console knows them by.
class KNetGraph : public std::map<int, KNetObject> {
public:
    Bytes Buffer;   // what was sent

    KNetObject* GetObjectById(int id) { return contains(id) ? &at(id) : nullptr; }
    void SyncVariables();   // what each member holds now becomes its last value
    map AsDictionary() const { return *this; }
    std::string ToString() const { return "Count=" + std::to_string(size()); }
};
