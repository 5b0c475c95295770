#pragma once
#include "core/ReflectionExtensions.hpp"
#include "devtools/inspector/KNetValue.hpp"

enum class KVarFlags { None = 0, Static = 1, Extension = 2 };   // bits

// Something of an object that the console sees: a field, a property, a method, or an entry of a list.
// What goes wrong in reading, writing or calling is logged, and answers none.
struct KNetVarInfo {
    std::string_view Name;
    const TypeInfo* MetaType = nullptr;     // as declared; of a method what it returns
    const MemberInfo* MetaInfo = nullptr;   // none for an entry
    int Index = -1;                         // of an entry
    std::string_view MetaGrep;
    KVarFlags Flags = KVarFlags::None;

    // A class's own members before those of its base, then its methods. Worked out once.
    static const std::vector<KNetVarInfo>& GetVarsInfo(const TypeInfo& type);
    static bool IsValidType(const TypeInfo& type);
    static KNetVarInfo Wrap(const MemberInfo& member);
    static KNetVarInfo WrapSeqElement(const TypeInfo& elementType, int index) {
        return {.MetaType = &elementType, .Index = index};
    }

    KNetValue GetValue(const KNetValue& target) const;
    void SetValue(const KNetValue& target,
                  const Value& value) const;   // nothing happens to what is only read
    Value Invoke(const KNetValue& target) const;
    // A structure travels with the id of none, and its members would be taken for the next values. So none for what
    // cannot be none throws TypeError.
    void ExpectNoStructure(const Value& received) const;

    const MemberInfo* AsField() const { return As(eMemberKind::Field); }
    const MemberInfo* AsProperty() const { return As(eMemberKind::Property); }
    const MemberInfo* AsMethod() const { return As(eMemberKind::Method); }
    bool IsField() const { return AsField(); }
    bool IsProperty() const { return AsProperty(); }
    bool IsMethod() const { return AsMethod(); }
    bool IsStatic() const { return int(Flags) & int(KVarFlags::Static); }
    bool IsExtension() const { return int(Flags) & int(KVarFlags::Extension); }
    template <class T> const T* GetAttribte() const {
        return MetaInfo ? GetAttribute<T>(*MetaInfo) : nullptr;
    }
    std::string ToString() const { return std::string(MetaType->name) + " " + std::string(Name); }

private:
    const MemberInfo* As(eMemberKind kind) const {
        return MetaInfo && MetaInfo->kind == kind ? MetaInfo : nullptr;
    }
};
