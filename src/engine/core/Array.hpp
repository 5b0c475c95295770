#pragma once
#include "engine/core/Type.hpp"

// A list whose length is not meant to change. Tools call it "int[]"; everything else takes it for the vector it is.
template <class T> struct Array : std::vector<T> { using std::vector<T>::vector; };

template <class E> struct TypeFor<Array<E>> {
    static const TypeInfo& Get() {
        static const TypeInfo info = [] {
            TypeInfo array = TypeOf<std::vector<E>>();
            array.name = "Array";
            array.isArray = true;
            array.definition = nullptr;
            array.make = &MakeOne<Array<E>>;
            array.destroy = &DestroyOne<Array<E>>;
            return array;
        }();
        return info;
    }
};
