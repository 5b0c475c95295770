#include "core/ReflectionExtensions.hpp"

const TypeInfo* GetSqeuenceElementType(const TypeInfo& list) {
    if (list.kind != eKind::List) return nullptr;
    const TypeInfo& element = list.element();
    return element.ptr || element.ref ? &element.element() : &element;
}
