#pragma once
#include "engine/scene/SceneObject.hpp"

// Fills the fields of `self` that are named after a child of its template and the class of a component there:
//
//     Ref<KivLabel> TitleLabel_KivLabel;   // the KivLabel of the object "TitleLabel"
//
// Inactive objects count; of several with one name the last one does. What the tree lacks becomes none. The root
// loses "(Clone)" and blanks from its name first.
void BindChildren(SceneObject& root, Object& self);

// The same for a component and its own object, unless its class has no such fields. The engine does this before
// OnCreated.
void BindOwnChildren(Component& component);

// The object's name in the name of such a field, or an empty text for any other field.
std::string_view BoundChild(const Field& field);
