/*
 * Copies a tree in two passes. The first makes all objects and components and notes each copy in a
 * table under its original's slot; the second copies the fields of each component pair. A link may
 * point to any part of the tree, so no field can be copied before the first pass is through. The
 * second pass follows a plan that is worked out once per class.
 */
#include "engine/scene/ObjectCopier.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Value.hpp"

// What there is to copy of a class, neighbouring plain fields as one.
struct ObjectCopier::Plan {
    struct Part {
        uint32_t offset, size;
        const TypeInfo* type;   // none for bytes
    };
    std::vector<Part> parts;

    // Base fields come first, and nested records are flattened by adding up offsets: a field at 4
    // in a record at 16 lands at 20.
    void Add(const TypeInfo& type, uint32_t offset) {
        if (type.base) Add(*type.base, offset);
        for (const Field& field : type.fields) {
            if (field.Has(NotSaved)) continue;
            const TypeInfo& fieldType = field.type();
            const uint32_t place = offset + field.offset;
            if (fieldType.kind == eKind::Record)
                Add(fieldType, place);
            else if (!IsBytes(fieldType))
                parts.push_back({place, fieldType.size, &fieldType});
            else if (!parts.empty() && !parts.back().type && parts.back().offset + parts.back().size == place)
                parts.back().size += fieldType.size;
            else
                parts.push_back({place, fieldType.size, nullptr});
        }
    }
};

const ObjectCopier::Plan& ObjectCopier::PlanOf(const TypeInfo& type) {
    static auto& plans = *new std::unordered_map<const TypeInfo*, Plan>;
    // References into this map stay valid when it grows, so a plan may be held while others are
    // added.
    const auto [place, isNew] = plans.try_emplace(&type);
    if (isNew) place->second.Add(type, 0);
    return place->second;
}

void ObjectCopier::CopyFields(const Plan& plan, const void* from, void* to) {
    for (const Plan::Part& part : plan.parts) {
        const void* source = static_cast<const char*>(from) + part.offset;
        void* target = static_cast<char*>(to) + part.offset;
        if (part.type)
            CopyValue(*part.type, source, target, &Turn);
        else
            std::memcpy(target, source, part.size);
    }
}

// What belongs to the original's own tree is replaced by its copy.
Object* ObjectCopier::Turn(Object* object) {
    // A slot past the end or without an entry means an object outside the tree, and the link to it
    // stays as it is.
    Object* copy = object->slot < copies.size() ? copies[object->slot] : nullptr;
    return copy ? copy : object;
}

void ObjectCopier::Remember(const Object& original, Object& copy) {
    if (copies.size() <= original.slot) copies.resize(original.slot + 1);
    copies[original.slot] = &copy;
    slots.push_back(original.slot);
}

void ObjectCopier::MakeTree(const SceneObject& original, SceneObject& copy) {
    copy.tag = original.tag;
    copy.layer = original.layer;
    copy.active = original.active;
    Remember(original, copy);
    // The copy already has its transform, so the two are only paired, and the loop below starts at
    // the second component.
    Remember(*original.transform, *copy.transform);
    components.emplace_back(original.transform.Get(), copy.transform.Get());
    copy.components.reserve(original.components.size());
    for (const Component* component : original.Components().subspan(1)) {
        Component& made = copy.AddComponent(component->Type());
        Remember(*component, made);
        components.emplace_back(component, &made);
    }
    copy.transform->children.reserve(original.transform->children.size());
    for (const Transform* child : original.transform->children) {
        SceneObject& childCopy = SceneObject::MakeInactive(child->object->name);
        childCopy.transform->Enter(*copy.transform);
        MakeTree(*child->object, childCopy);
    }
}

SceneObject& ObjectCopier::Copy(const SceneObject& original) {
    ObjectCopier copier;
    SceneObject& copy = SceneObject::MakeInactive(original.name);
    copier.MakeTree(original, copy);
    for (const auto& [from, to] : copier.components) CopyFields(PlanOf(from->Type()), from, to);
    // Slots left filled would turn links in a later copy into parts of this one.
    for (const uint32_t slot : copier.slots) copies[slot] = nullptr;
    return copy;
}
