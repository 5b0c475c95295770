/*
 * Copies values in two ways: through JSON text into a record of a given type, or directly, by a
 * first copy whose pointers are then led to copies of their own. The direct way keeps one table
 * from original to copy for the whole run, so that shared records stay shared and cycles come to
 * an end.
 */
#include "core/MiscExtensions.hpp"

using Copies = std::unordered_map<const void*, std::shared_ptr<void>>;   // by their originals

Value FromJson(std::string_view json, const TypeInfo& type) {
    const Value record = Value::New(type);
    return Json::Read(json, record.Data(), type) ? record : Value();
}

// Replaces each shared record that the value holds by its copy.
static void Detach(const TypeInfo& type, void* value, Copies& copies) {
    if (type.list) {
        for (size_t i = 0; i < type.list->size(value); ++i)
            Detach(type.element(), type.list->at(value, i), copies);
    } else if (type.kind != eKind::Ptr) {
        ForEachField(type, [&](const Field& field) { Detach(field.type(), field.In(value), copies); });
    } else if (const void* original = type.ptr->get(value)) {
        if (!copies.contains(original)) {
            // By the real type, as the record may be of a type derived from the declared one.
            const Value copy = Value::CopyOf(RealTypeOf(type.element(), original), original);
            copies[original] = copy.Shared();   // before its fields: they may lead back to it
            Detach(*copy.Type(), copy.Data(), copies);
        }
        type.ptr->set(value, copies[original]);
    }
}

Value DeepCopy(const TypeInfo& type, const void* value) {
    const Value copy = Value::CopyOf(type, value);
    Copies copies;
    Detach(type, copy.Data(), copies);
    return copy;
}
