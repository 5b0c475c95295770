/*
 * Walks records by their type information, each before what it holds. ForEachRecord and VisitValue
 * call each other through lists, pointers and nested records. Nothing notes what was visited:
 * shared records are visited again, and a ring of pointers would not end.
 */
#include "Records.hpp"

using RecordVisitor = std::function<void(const void*, const TypeInfo&)>;

void ForEachField(const void* record, const TypeInfo& type,
                  const std::function<void(const Field&, const void*)>& visit) {
    for (const TypeInfo* t = &type; t; t = t->base)
        for (const Field& field : t->fields) visit(field, field.In(record));
}

static void VisitValue(const void* value, const TypeInfo& type, const RecordVisitor& visit) {
    if (type.list) {
        void* list = const_cast<void*>(value);
        for (size_t i = 0; i < type.list->size(list); ++i)
            VisitValue(type.list->at(list, i), type.element(), visit);
    } else if (type.kind == eKind::Ptr) {
        // An empty pointer is passed over, so `visit` gets no null from here.
        if (const void* held = type.ptr->get(value)) ForEachRecord(held, type.element(), visit);
    } else if (type.kind == eKind::Record) {
        ForEachRecord(value, type, visit);
    }
}

void ForEachRecord(const void* record, const TypeInfo& type, const RecordVisitor& visit) {
    visit(record, type);
    ForEachField(record, type,
                 [&](const Field& field, const void* value) { VisitValue(value, field.type(), visit); });
}
