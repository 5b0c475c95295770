#pragma once
#include "engine/core/Type.hpp"
#include <functional>

// Calls `visit` for the record and for every record inside it, in lists too.
void ForEachRecord(const void* record, const TypeInfo& type,
                   const std::function<void(const void* record, const TypeInfo& type)>& visit);

// All fields of a record, those of its bases too.
void ForEachField(const void* record, const TypeInfo& type,
                  const std::function<void(const Field& field, const void* value)>& visit);
