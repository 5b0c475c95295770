/*
 * Builds the members of a type when they are first asked for and keeps them until the program
 * ends. TypeMembers::Of turns the stored fields into members first, then lets the type's
 * `describe` add to them through Take, which finds fields by name and so needs them in place.
 * Access goes through closures that receive the target as a plain pointer.
 */
#include "engine/core/Members.hpp"

void MemberInfo::Take(eAccess access) {
    isSetterPublic = false;
    if (access == eAccess::NonPublic) isPublic = false;
}

void MemberInfo::Take(const char* parameterName) {
    // Texts name the parameters from left to right: each takes the first that is still unnamed.
    const auto unnamed = std::ranges::find(parameters, std::string_view(), &ParameterInfo::name);
    if (unnamed == parameters.end())
        throw TypeError(std::string(name) + " has no parameter for " + parameterName);
    unnamed->name = parameterName;
}

MemberInfo PropertyOf(std::string_view name, const MemberInfo& getter, const MemberInfo& setter) {
    MemberInfo property{.name = name,
                        .kind = eMemberKind::Property,
                        .type = getter.invoke ? getter.type : setter.parameters.at(0).type,
                        .isStatic = (getter.invoke ? getter : setter).isStatic};
    if (getter.invoke) property.get = [call = getter.invoke](void* target) { return call(target, {}); };
    if (setter.invoke)
        property.set = [call = setter.invoke](void* target, const Value& value) {
            call(target, {&value, 1});
        };
    return property;
}

// Holds the address of the field, also in the closures, so the type's fields must not move
// afterwards.
static MemberInfo MemberOf(const Field& field) {
    return {.name = field.name,
            .type = field.type,
            .field = &field,
            .isPublic = field.isPublic,
            .isSetterPublic = field.isPublic,
            .marks = field.marks,
            .get = [&field](void* target) { return Value::CopyOf(field.type(), field.In(target)); },
            .set = [&field](void* target,
                            const Value& value) { value.AssignTo(field.type(), field.In(target)); }};
}

void TypeMembers::Take(MemberInfo member) {
    // Only members with a stored field are matched, so methods that share a name stand side by
    // side.
    const auto stored =
        std::ranges::find_if(members, [&](const MemberInfo& m) { return m.field && m.name == member.name; });
    if (stored == members.end()) {
        if (!member.type) throw TypeError("There is no field " + std::string(member.name) + " to be marked");
        // A member without a type is a mere remark from Marked; one with a type takes over the
        // field's place in the list, its storage and its marks.
        members.push_back(std::move(member));
    } else if (member.type) {
        member.field = stored->field;
        member.Take(stored->marks);
        *stored = std::move(member);
    } else {
        stored->Take(member.marks);
        stored->attributes.insert(stored->attributes.end(), member.attributes.begin(),
                                  member.attributes.end());
    }
}

const TypeMembers& TypeMembers::Of(const TypeInfo& type) {
    // References handed out stay valid, since an unordered_map does not move its elements when it
    // grows.
    static auto& known = *new std::unordered_map<const TypeInfo*, TypeMembers>;
    if (const auto found = known.find(&type); found != known.end()) return found->second;
    TypeMembers made;
    for (const Field& field : type.fields) made.members.push_back(MemberOf(field));
    // If this throws, nothing has been entered yet, and the next call begins again.
    if (type.describe) type.describe(made);
    for (MemberInfo& member : made.members) member.declaringType = &type;
    return known.emplace(&type, std::move(made)).first->second;
}
