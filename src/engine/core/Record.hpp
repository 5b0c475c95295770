#pragma once
#include "engine/core/Object.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/core/Type.hpp"
#include <bit>

// One line in the .cpp of a class names its fields, private ones too:
//
//     KV_RECORD(CardDef, TimedReleaseDef, cardType, rarity, (cachedName, NotSaved))
//     KV_RECORD(Vote, void, player, yes)
//     KV_ENUM(eCardType, None, Hero, Troop)
//     KV_FLAGS(eOverlayPart, Coins, Gems)
//
// Fields are listed in the order in which files and inspector show them.

#ifndef KV_MODULE   // every target but the engine has its own
#define KV_MODULE "engine"
#endif

// Applies M(context, item) to each item, by rescanning: enough for over 300 items.
#define KV_PARENTHESES ()
#define KV_RESCAN(...) KV_RESCAN4(KV_RESCAN4(KV_RESCAN4(KV_RESCAN4(__VA_ARGS__))))
#define KV_RESCAN4(...) KV_RESCAN3(KV_RESCAN3(KV_RESCAN3(KV_RESCAN3(__VA_ARGS__))))
#define KV_RESCAN3(...) KV_RESCAN2(KV_RESCAN2(KV_RESCAN2(KV_RESCAN2(__VA_ARGS__))))
#define KV_RESCAN2(...) KV_RESCAN1(KV_RESCAN1(KV_RESCAN1(KV_RESCAN1(__VA_ARGS__))))
#define KV_RESCAN1(...) __VA_ARGS__
#define KV_EACH(M, context, ...) __VA_OPT__(KV_RESCAN(KV_EACH_NEXT(M, context, __VA_ARGS__)))
#define KV_EACH_NEXT(M, context, item, ...)                                                                  \
    M(context, item) __VA_OPT__(KV_EACH_AGAIN KV_PARENTHESES(M, context, __VA_ARGS__))
#define KV_EACH_AGAIN() KV_EACH_NEXT

// An item is `name` or `(name, marks...)`.
#define KV_FIRST(first, ...) first
#define KV_SECOND(...) KV_SECOND_OF(__VA_ARGS__)
#define KV_SECOND_OF(first, second, ...) second
#define KV_IF_MARKED(...) ~, 1
#define KV_IS_MARKED(item) KV_SECOND(KV_IF_MARKED item, 0, ~)
#define KV_JOIN(a, b) KV_JOIN2(a, b)
#define KV_JOIN2(a, b) a##b
#define KV_CALL(M, arguments) M arguments
#define KV_NAME(item) KV_CALL(KV_JOIN(KV_NAME_, KV_IS_MARKED(item)), (item))
#define KV_NAME_0(item) item
#define KV_NAME_1(item) KV_FIRST item
#define KV_TEXT_AND_MARKS(item) KV_CALL(KV_JOIN(KV_TEXT_, KV_IS_MARKED(item)), (item))
#define KV_TEXT_0(item) {#item, {}, KV_IS_PUBLIC(item)},
#define KV_TEXT_1(item) KV_TEXT_MARKED item
#define KV_TEXT_MARKED(name, ...) {#name, JoinMarks(__VA_ARGS__), KV_IS_PUBLIC(name)},
#define KV_IS_PUBLIC(name)                                                                                   \
    requires { &Outsider::name; }

#define KV_MEMBER(T, item) , &T::KV_NAME(item)
#define KV_LABEL(T, item) KV_TEXT_AND_MARKS(item)
#define KV_ENUM_VALUE(E, item) {#item, int64_t(E::item)},

#define KV_RECORD(T, Base, ...)                                                                              \
    template <> constinit TypeInfo RecordType<T>::info{.name = #T, .size = sizeof(T), .module = KV_MODULE};  \
    template <class Outsider> struct FieldLabels<T, Outsider> {                                              \
        static constexpr FieldLabel list[] = {KV_EACH(KV_LABEL, T, __VA_ARGS__){}};                          \
    };                                                                                                       \
    template struct RecordLine<T, Base KV_EACH(KV_MEMBER, T, __VA_ARGS__)>;

#define KV_ENUM(E, ...) KV_ENUM_OF_KIND(Enum, E, __VA_ARGS__)
#define KV_FLAGS(E, ...) KV_ENUM_OF_KIND(Flags, E, __VA_ARGS__)
#define KV_ENUM_OF_KIND(Kind, E, ...)                                                                        \
    template <> struct FieldLabels<E> {                                                                      \
        static constexpr EnumValue list[] = {KV_EACH(KV_ENUM_VALUE, E, __VA_ARGS__)};                        \
    };                                                                                                       \
    template <> constinit TypeInfo RecordType<E>::info{.name = #E,                                           \
                                                       .kind = eKind::Kind,                                  \
                                                       .size = sizeof(E),                                    \
                                                       .values = FieldLabels<E>::list,                       \
                                                       .module = KV_MODULE};                                 \
    template struct EnumLine<E>;

struct FieldLabel {
    const char* name = nullptr;
    FieldMark marks;
    bool isPublic = true;
};
// The class once more as a parameter: only through one can a template ask what outsiders may name.
template <class T, class Outsider = T> struct FieldLabels;
template <class... M> constexpr FieldMark JoinMarks(M... marks) { return (FieldMark{} | ... | marks); }

template <class T> constexpr eKind KIND_OF_RECORD =
    std::is_base_of_v<Object, T> ? eKind::Object : eKind::Record;
template <> inline constexpr eKind KIND_OF_RECORD<Vec2> = eKind::Vec2;
template <> inline constexpr eKind KIND_OF_RECORD<Vec3> = eKind::Vec3;
template <> inline constexpr eKind KIND_OF_RECORD<Vec4> = eKind::Vec4;
template <> inline constexpr eKind KIND_OF_RECORD<Quat> = eKind::Quat;
template <> inline constexpr eKind KIND_OF_RECORD<Color> = eKind::Color;
template <> inline constexpr eKind KIND_OF_RECORD<Rect> = eKind::Rect;
template <> inline constexpr eKind KIND_OF_RECORD<Bounds> = eKind::Bounds;

template <class T, class F> Field MakeField(F T::*member, FieldLabel label) {
    return {label.name, &TypeOf<F>, uint32_t(std::bit_cast<ptrdiff_t>(member)), label.marks, label.isPublic};
}

// Only ever instantiated by a record line: naming private members is allowed there and nowhere else.
template <class T, class Base, auto... MEMBERS> struct RecordLine {
    static bool Fill() {
        TypeInfo& info = RecordType<T>::info;
        info.kind = KIND_OF_RECORD<T>;
        if constexpr (!std::is_void_v<Base>) {
            static_assert(std::is_base_of_v<Base, T>);
            static_assert(std::is_polymorphic_v<Base> || !std::is_polymorphic_v<T>,
                          "fields of the base would move: give the base a virtual destructor");
            info.base = &TypeOf<Base>();
        }
        if constexpr (sizeof...(MEMBERS) > 0) {
            static const std::array<Field, sizeof...(MEMBERS)> fields = [] {
                size_t i = 0;
                return std::array<Field, sizeof...(MEMBERS)>{
                    MakeField(MEMBERS, FieldLabels<T>::list[i++])...};
            }();
            info.fields = fields;
        }
        if constexpr (std::is_default_constructible_v<T>) {
            // An object is handed out as its Object: that base comes first in every class of ours.
            info.make = []() -> void* { return new T; };
            info.destroy = [](void* p) { delete static_cast<T*>(p); };
        }
        info.isAbstract = std::is_abstract_v<T>;
        info.isSealed = std::is_final_v<T>;
        // Objects know their type themselves.
        if constexpr (std::is_polymorphic_v<T> && !std::is_base_of_v<Object, T>) {
            info.cppType = &typeid(T);
            info.realType = [](const void* p) -> auto& { return typeid(*static_cast<const T*>(p)); };
        }
        if constexpr (requires(const T& t) { t.ToString(); })
            info.toString = [](const void* p) { return std::string(static_cast<const T*>(p)->ToString()); };
        if constexpr (requires { T::template EventsHandledBy<T>(); })
            info.handled = T::template EventsHandledBy<T>();
        TypeInfo::Register(info);
        return true;
    }
    static inline const bool filled = Fill();
};

template <class E> struct EnumLine {
    static inline const bool filled = (TypeInfo::Register(RecordType<E>::info), true);
};

// The way to make an object that no scene object makes.
template <class T> T* NewObject() { return static_cast<T*>(TypeOf<T>().MakeObject()); }
