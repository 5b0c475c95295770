#pragma once
#include "engine/core/Members.hpp"

// Remarks for tools that show and edit records, given in a KV_MEMBERS line. The game reads none of them.

enum class eDisplay { None = 0, Bitmask = 1, MultiLine = 2, EnumList = 4, ResPath = 8 };

struct DisplayAttribute {
    eDisplay DisplayFlags = eDisplay::None;
    const TypeInfo* MetaType = nullptr;   // whose names or resources are offered
};
inline constexpr DisplayAttribute RESOURCE_PATH{eDisplay::ResPath};

struct NoteAttribute {
    std::string Value;
};
struct BitMaskAttribute {};      // a whole number that is edited bit by bit
struct ReadonlyAttribute {};     // shown, not edited
struct ReflectiveAttribute {};   // of a class
struct ShowAttribute {};         // a method that gets a button
