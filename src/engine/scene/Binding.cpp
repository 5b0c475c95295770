/*
 * Fills reference fields by matching their names with objects in a tree. The names are split once
 * per class and cached; binding then clears the fields and walks the tree, setting those that
 * match. Names are compared exactly, so the root's name is tidied beforehand.
 */
#include "engine/scene/Binding.hpp"

std::string_view BoundChild(const Field& field) {
    const TypeInfo& type = field.type();
    if (type.kind != eKind::Ref) return {};
    std::string_view name = field.name;
    const std::string_view component = type.element().name;
    // `TitleLabel_KivLabel` with the class KivLabel leaves `TitleLabel_`, and so `TitleLabel`. A
    // bare `KivLabel` leaves nothing and is not bound.
    if (!name.ends_with(component)) return {};
    name.remove_suffix(component.size());
    return name.ends_with('_') ? name.substr(0, name.size() - 1) : std::string_view();
}

// The bound fields of a class by the names of their objects, worked out once.
using BoundFields = std::unordered_multimap<std::string_view, const Field*>;

// The keys are views into the field names, so the type descriptions must outlive this cache.
// Inherited fields are included.
static const BoundFields& BoundFieldsOf(const TypeInfo& type) {
    static auto& known = *new std::unordered_map<const TypeInfo*, BoundFields>;
    const auto [place, isNew] = known.try_emplace(&type);
    if (!isNew) return place->second;
    for (const TypeInfo* t = &type; t; t = t->base) {
        for (const Field& field : t->fields) {
            if (const auto child = BoundChild(field); !child.empty()) place->second.emplace(child, &field);
        }
    }
    return place->second;
}

static void Bind(const SceneObject& object, const BoundFields& fields, Object& self) {
    for (auto [at, end] = fields.equal_range(object.name); at != end; ++at) {
        const Field& field = *at->second;
        for (Component* component : object.Components()) {
            // The class must be the same: a derived component does not match.
            if (&component->Type() == &field.type().element())
                field.type().ref->set(field.In(&self), component);
        }
    }
    for (const Transform* child : object.transform->Children()) Bind(*child->object, fields, self);
}

void BindChildren(SceneObject& root, Object& self) {
    std::string& name = root.name;
    for (size_t at; (at = name.find("(Clone)")) != name.npos;) name.erase(at, 7);
    std::erase(name, ' ');
    const BoundFields& fields = BoundFieldsOf(self.Type());
    // Cleared first, so that a field whose object is gone does not keep its earlier target.
    for (const auto& [child, field] : fields) field->type().ref->set(field->In(&self), nullptr);
    Bind(root, fields, self);
}

void BindOwnChildren(Component& component) {
    if (!BoundFieldsOf(component.Type()).empty()) BindChildren(*component.object, component);
}
