#pragma once
#include "engine/scene/SceneObject.hpp"

// Copies a tree of scene objects: the named fields of its components, and the links inside the tree.
// Callbacks, routines and whatever else has no name stay behind.
class ObjectCopier {
public:
    // The copy belongs to no scene yet and hears nothing before it does.
    static SceneObject& Copy(const SceneObject& original);

private:
    struct Plan;
    static const Plan& PlanOf(const TypeInfo& type);
    void MakeTree(const SceneObject& original, SceneObject& copy);
    void Remember(const Object& original, Object& copy);
    static void CopyFields(const Plan& plan, const void* from, void* to);
    static Object* Turn(Object* object);

    std::vector<std::pair<const Component*, Component*>> components;   // originals and copies
    std::vector<uint32_t> slots;                                       // of all originals
    static inline std::vector<Object*> copies;   // by the slot of their original, while a copy is made
};
