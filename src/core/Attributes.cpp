/*
 * Lists the flag names and the attribute records with their fields; MetaType of DisplayAttribute
 * is left out.
 */
#include "core/Attributes.hpp"
#include "engine/core/Record.hpp"

KV_FLAGS(eDisplay, None, Bitmask, MultiLine, EnumList, ResPath)
KV_RECORD(DisplayAttribute, void, DisplayFlags)
KV_RECORD(NoteAttribute, void, Value)
KV_RECORD(BitMaskAttribute, void)
KV_RECORD(ReadonlyAttribute, void)
KV_RECORD(ReflectiveAttribute, void)
KV_RECORD(ShowAttribute, void)
