#pragma once
#include "engine/core/Record.hpp"

// In place of a record line, for a class that is made from a template. Its TypeFor answers this:
//
//     GenericType<Pair<A, B>, A, B>(PAIR, MakeField(&Pair<A, B>::first, {"first"}), ...)
template <class T, class... Arguments>
const TypeInfo& GenericType(const TypeInfo& definition, std::same_as<Field> auto... eachField) {
    static constexpr TypeGetter arguments[] = {&TypeOf<Arguments>...};
    static const Field fields[] = {eachField...};
    static const TypeInfo info{.name = definition.name,
                               .size = sizeof(T),
                               .fields = fields,
                               .make = &MakeOne<T>,
                               .destroy = &DestroyOne<T>,
                               .module = definition.module,
                               .definition = &definition,
                               .arguments = arguments};
    return info;
}
