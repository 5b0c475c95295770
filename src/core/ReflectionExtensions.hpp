#pragma once
#include "engine/core/Type.hpp"

inline bool IsA(const TypeInfo& type, const TypeInfo& other) { return type.IsA(other); }

// What a list holds: the record itself when it holds shared records or references. None for other types.
const TypeInfo* GetSqeuenceElementType(const TypeInfo& list);
