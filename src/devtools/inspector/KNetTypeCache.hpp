#pragma once
#include "core/ReflectionExtensions.hpp"

// The numbers and names by which the console knows types. An id is the hash of the name in the source, so it is the
// same in every build.
struct KNetTypeCache {
    static int GetTypeId(const TypeInfo& type) { return GetTypeId(SourceName(type)); }
    static int GetTypeId(std::string_view sourceName);
    static const TypeInfo* GetById(int id);   // none for an unknown one
    static const TypeInfo* GetByName(std::string_view sourceName) { return GetById(GetTypeId(sourceName)); }
    static const std::string& GetNiceName(const TypeInfo& type);   // int32[], List<Card>, Outer.Inner
    static const TypeList& GetRuntimeTypes();   // all classes and enumerations, and the types of their fields
    static void Clear();
};
