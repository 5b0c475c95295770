#pragma once
#include "engine/core/Value.hpp"

// A second line, below the record line, for what is no stored field:
//
//     KV_MEMBERS(Door, ReflectiveAttribute(),                         // an attribute of the class
//                Marked("key", NoteAttribute{"opens it"}),            // of a field of the record line
//                Property("IsOpen", &Door::IsOpen, &Door::SetOpen),   // nullptr in place of what it lacks
//                StaticField("KIND", &Door::KIND),
//                Method("Knock", &Door::Knock, "times", ShowAttribute()),   // texts name the parameters
//                Extension("Paint", &Paint, "door", "color"))
//
// Members take attributes, the marks of fields and eAccess. A property with the name of a field takes its place, so
// that whoever writes it by name goes through the setter. Attributes are small records with a record line.
// Nothing of this is built before somebody asks.
#define KV_MEMBERS(T, ...)                                                                                   \
    template <> struct MembersLine<T> {                                                                      \
        static void Describe(TypeMembers& members) { members.Add(__VA_ARGS__); }                             \
        static inline const bool known = (RecordType<T>::info.describe = &Describe);                         \
    };
template <class T> struct MembersLine;   // a class that makes it its friend may name private members there

enum class eMemberKind { Field, Property, Method };
enum class eAccess { NonPublic, NonPublicSetter };

struct ParameterInfo {
    std::string_view name;
    TypeGetter type = nullptr;
};

// A field, property or method. Targets are records of the declaring type; static members take none.
struct MemberInfo {
    std::string_view name;
    eMemberKind kind = eMemberKind::Field;
    TypeGetter type = nullptr;   // of a method: what it returns
    const TypeInfo* declaringType = nullptr;
    const Field* field = nullptr;   // where it is stored, unless it is static or computed
    bool isPublic = true, isSetterPublic = true, isStatic = false, isExtension = false;
    FieldMark marks;
    std::vector<Value> attributes;
    std::vector<ParameterInfo> parameters;

    // Each is none when the member cannot do that. Values that do not fit throw TypeError.
    std::function<Value(void* target)> get;
    std::function<void(void* target, const Value& value)> set;
    std::function<Value(void* target, std::span<const Value> arguments)> invoke;

    bool Has(FieldMark mark) const { return (marks.flags & mark.flags) != 0; }

    void Take(FieldMark mark) { marks = marks | mark; }
    void Take(eAccess access);
    void Take(const char* parameterName);
    template <class A> void Take(A attribute) { attributes.push_back(Value::Of(std::move(attribute))); }
};

struct TypeMembers {
    std::vector<Value> attributes;
    // Those that the type declares itself: its fields, then its second line.
    std::vector<MemberInfo> members;

    static const TypeMembers& Of(const TypeInfo& type);   // main thread only

    template <class... Items> void Add(Items... items) { (Take(std::move(items)), ...); }

private:
    void Take(MemberInfo member);
    template <class A> void Take(A attribute) { attributes.push_back(Value::Of(std::move(attribute))); }
};

// What a pointer to a function or member function says about it.
template <class Owner, class Result, class... A> struct CallOf {
    template <class F> static MemberInfo Describe(std::string_view name, F function) {
        MemberInfo method{.name = name,
                          .kind = eMemberKind::Method,
                          .type = &TypeOf<std::decay_t<Result>>,
                          .isStatic = std::is_void_v<Owner>,
                          .parameters = {ParameterInfo{{}, &TypeOf<std::decay_t<A>>}...}};
        method.invoke = [function](void* target, std::span<const Value> arguments) {
            if (arguments.size() != sizeof...(A)) throw TypeError("Wrong number of arguments");
            if (!std::is_void_v<Owner> && !target) throw TypeError("No target");
            if constexpr (std::is_void_v<Result>)
                return Call(function, target, arguments, std::index_sequence_for<A...>()), Value();
            else
                return Value::Of(Call(function, target, arguments, std::index_sequence_for<A...>()));
        };
        return method;
    }

private:
    template <class F, size_t... I>
    static auto Call(F function, void* target, std::span<const Value> arguments, std::index_sequence<I...>) {
        if constexpr (std::is_void_v<Owner>)
            return (void)target, (void)arguments, function(arguments[I].template As<std::decay_t<A>>()...);
        else
            return (void)arguments,
                   (static_cast<Owner*>(target)->*function)(arguments[I].template As<std::decay_t<A>>()...);
    }
};
template <class R, class... A> CallOf<void, R, A...> CallFor(R (*)(A...));
template <class T, class R, class... A> CallOf<T, R, A...> CallFor(R (T::*)(A...));
template <class T, class R, class... A> CallOf<T, R, A...> CallFor(R (T::*)(A...) const);

template <class F, class... Marks> MemberInfo Method(std::string_view name, F function, Marks... marks) {
    MemberInfo method = decltype(CallFor(function))::Describe(name, function);
    (method.Take(marks), ...);
    return method;
}

// A static function whose first parameter is the target.
template <class F, class... Marks> MemberInfo Extension(std::string_view name, F* function, Marks... marks) {
    MemberInfo method = Method(name, function, marks...);
    method.isExtension = true;
    return method;
}

MemberInfo PropertyOf(std::string_view name, const MemberInfo& getter, const MemberInfo& setter);

template <class Getter, class Setter, class... Marks>
MemberInfo Property(std::string_view name, Getter getter, Setter setter, Marks... marks) {
    const auto accessor = []<class F>(F function) {
        if constexpr (std::is_null_pointer_v<F>)
            return MemberInfo();
        else
            return Method({}, function);
    };
    MemberInfo property = PropertyOf(name, accessor(getter), accessor(setter));
    (property.Take(marks), ...);
    return property;
}

template <class T, class... Marks>
MemberInfo StaticField(std::string_view name, T* variable, Marks... marks) {
    MemberInfo field{.name = name, .type = &TypeOf<std::remove_const_t<T>>, .isStatic = true};
    field.get = [variable](void*) { return Value::Of(*variable); };
    if constexpr (!std::is_const_v<T>)
        field.set = [variable](void*, const Value& value) { *variable = value.As<T>(); };
    (field.Take(marks), ...);
    return field;
}

template <class... Marks> MemberInfo Marked(std::string_view field, Marks... marks) {
    MemberInfo remarks{.name = field};
    (remarks.Take(marks), ...);
    return remarks;
}
