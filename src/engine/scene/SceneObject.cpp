/*
 * Runs the life of scene objects: making, copying, switching on and off, and destroying. A new
 * object is built asleep, gets a parent or a scene, and only then has its active state refreshed,
 * which wakes its components. Destroying goes the other way: switch off, let the components leave,
 * unlink the top, then kill the whole tree. Component calls can change the hierarchy, so the
 * components concerned are first gathered as references and checked again before each call.
 */
#include "engine/scene/SceneObject.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/ObjectCopier.hpp"
#include "engine/scene/Scene.hpp"

KV_ENUM(eLayer, Unknown, Default, UI, GroundPlane, SpellPlane, Edges)
KV_RECORD(SceneObject, Object, name, tag, layer, active)

static std::vector<Ref<SceneObject>> toDestroy;

int LayerNamed(std::string_view name) { return int(ValueOf<eLayer>(name).value_or(eLayer::Unknown)); }

SceneObject& SceneObject::MakeInactive(std::string_view name) {
    auto& made = *NewObject<SceneObject>();
    made.name = name;
    // The transform is thus the first component, which the copier relies on when it skips one.
    made.transform = static_cast<Transform*>(&made.AddComponent(TypeOf<Transform>()));
    return made;
}

Ref<SceneObject> SceneObject::Make(std::string_view name, const Ref<Transform>& parent) {
    SceneObject& made = MakeInactive(name);
    if (parent)
        made.transform->SetParent(parent, false);
    else
        Scene::Active().MoveHere(made);
    made.RefreshActive();
    return &made;
}

// Wakes nothing; the callers do so when the copy is in its final place.
SceneObject& SceneObject::CopyInto(const Ref<Transform>& parent) const {
    SceneObject& copy = ObjectCopier::Copy(*this);
    copy.name += "(Clone)";
    if (parent)
        copy.transform->Enter(*parent);
    else
        Scene::Active().MoveHere(copy);
    return copy;
}

Ref<SceneObject> SceneObject::Copy(const Ref<Transform>& parent) const {
    SceneObject& copy = CopyInto(parent);
    copy.RefreshActive();
    return &copy;
}

Ref<SceneObject> SceneObject::Copy(Vec3 position, const Quat& rotation, const Ref<Transform>& parent) const {
    SceneObject& copy = CopyInto(parent);
    // Placed before the refresh, so components already see the final position when they are
    // created.
    copy.transform->SetPosition(position);
    copy.transform->SetRotation(rotation);
    copy.RefreshActive();
    return &copy;
}

Scene* SceneObject::OwnScene() const {
    // Only the pointer of the topmost object counts. The answer is null for a tree that is in no
    // scene.
    const Transform* top = transform.Get();
    while (top->parent) top = top->parent;
    return top->object->scene;
}

Component& SceneObject::AddComponent(const TypeInfo& type) {
    auto& component = static_cast<Component&>(*type.MakeObject());
    component.object = this;
    component.transform = transform;
    // Listed before Create runs, so that look-ups made there find it. On an inactive object both
    // calls below wait for a later refresh.
    components.push_back(&component);
    if (activeInHierarchy) {
        component.Create();
        component.RefreshEffective();
    }
    return component;
}

Component* SceneObject::Find(const TypeInfo& type) const {
    for (Component* c : components)
        if (c->Type().IsA(type)) return c;
    return nullptr;
}

Component* SceneObject::FindBelow(const TypeInfo& type, bool includeInactive) const {
    // An inactive object hides its whole branch from the search, even children whose own switch is
    // on.
    if (!includeInactive && !activeInHierarchy) return nullptr;
    if (Component* found = Find(type)) return found;
    for (const Transform* child : transform->children)
        if (Component* found = child->object->FindBelow(type, includeInactive)) return found;
    return nullptr;
}

Component* SceneObject::FindAbove(const TypeInfo& type) const {
    for (const Transform* t = transform.Get(); t; t = t->parent)
        if (Component* found = t->object->Find(type)) return found;
    return nullptr;
}

static void Collect(const SceneObject& object, bool includeInactive, std::vector<Ref<Component>>& found) {
    if (!includeInactive && !object.IsActiveInHierarchy()) return;
    for (Component* c : object.Components()) found.push_back(c);
    for (Transform* child : object.transform->Children()) Collect(*child->object, includeInactive, found);
}

void SceneObject::ForEachBelow(bool includeInactive, const std::function<void(Component&)>& call) const {
    // References turn empty when an earlier call destroys their component. Components added
    // meanwhile are not called.
    std::vector<Ref<Component>> found;
    Collect(*this, includeInactive, found);
    for (const auto& c : found)
        if (c) call(*c);
}

void SceneObject::Broadcast(std::string_view message) {
    ForEachBelow(true, [&](Component& c) { Guarded("Receive", [&] { c.Receive(message); }); });
}

void SceneObject::SetActive(bool value) {
    if (active == value) return;
    active = value;
    RefreshActive();
}

void SceneObject::CollectChanged(bool parentActive, std::vector<Ref<Component>>& changed) {
    // If a hidden parent is shown and its child has its own switch off, the child stays at false,
    // and the walk stops there without touching anything below it.
    const bool now = active && parentActive;
    if (now == activeInHierarchy) return;   // then nothing below changes either
    activeInHierarchy = now;
    for (Component* c : components) changed.push_back(c);
    for (Transform* child : transform->children) child->object->CollectChanged(now, changed);
}

void SceneObject::RefreshActive(std::span<SceneObject* const> objects) {
    std::vector<Ref<Component>> changed;
    for (SceneObject* object : objects) {
        const Transform* parent = object->transform->parent;
        // A root without a scene counts as hidden, which keeps templates and unfinished copies
        // asleep.
        object->CollectChanged(parent ? parent->object->activeInHierarchy : object->scene != nullptr,
                               changed);
    }
    // What these calls do may hide or destroy parts again: each call looks at the state of that moment.
    for (const auto& c : changed)
        if (c && c->object->activeInHierarchy) c->Create();
    // A second pass, so every component still active has been created before the first one is
    // enabled.
    for (const auto& c : changed) {
        if (!c) continue;
        c->RefreshEffective();
        // Asked again because the line before may have destroyed it. Routines end when the object
        // is hidden, not when just the component is switched off.
        if (c && !c->object->activeInHierarchy) c->StopRoutines();
    }
}

// The same object may be listed twice or be destroyed earlier; its reference is then empty and
// gets skipped.
void SceneObject::Destroy() { toDestroy.push_back(this); }

void SceneObject::DestroyNow() {
    if (!IsAlive()) return;
    Leave();
    if (!IsAlive()) return;   // a component's last words destroyed it again
    // Only the top is unlinked, as everything below goes with it.
    if (Transform* parent = transform->parent)
        std::erase(parent->children, transform.Get());
    else if (scene)
        scene->Remove(*this);
    KillTree();
}

// Switched off first: what is added in somebody's last words stays idle. All of the tree still exists meanwhile.
void SceneObject::Leave() {
    // The calls made by this may already destroy the object, hence the question in the next line.
    SetActive(false);
    if (IsAlive()) ForEachBelow(true, [](Component& c) { c.Leave(); });
}

void SceneObject::KillTree() {
    // Children go first, then attached objects and components, and the object itself last, since
    // its lists are needed until then.
    for (Transform* child : transform->children) child->object->KillTree();
    for (Object* o : attached) o->Kill();
    for (Component* c : components) c->Kill();
    Kill();
}

void SceneObject::DestroyPending() {
    Component::DestroyPending();
    for (size_t i = 0; i < toDestroy.size(); ++i)   // may grow
        if (toDestroy[i]) toDestroy[i]->DestroyNow();
    toDestroy.clear();
}
