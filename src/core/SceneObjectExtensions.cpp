/*
 * Shortcuts for working on the tree of scene objects: switching them on and off, finding or adding
 * components, children and parents, and destroying them. Many object versions pass the work to the
 * object's transform and turn the result back with ObjectOf or ObjectsOf. The path functions share
 * one walk, OperateOnRelativeAtPath, and differ only in the step that looks for the next object
 * and in what they do when it is not found. The Clear functions collect their targets in a list
 * first and then destroy from its end.
 */
#include "core/SceneObjectExtensions.hpp"
#include "core/Formatted.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/query/Collider2D.hpp"

// Answers whether anything changed; SetActive is not called when the state is already the wanted
// one.
bool SetActiveTo(const Ref<SceneObject>& object, bool value) {
    if (object->IsActive() == value) return false;
    object->SetActive(value);
    return true;
}

bool SetActiveTo(const Ref<Component>& component, bool value) {
    return SetActiveTo(component->object, value);
}
void Show(const Ref<SceneObject>& object) { SetActiveTo(object, true); }
void Show(const Ref<Component>& component) { SetActiveTo(component, true); }
void Hide(const Ref<SceneObject>& object) { SetActiveTo(object, false); }
void Hide(const Ref<Component>& component) { SetActiveTo(component, false); }

// A missing component counts as inactive, while SetActiveTo needs one that exists.
bool IsActive(const Ref<Component>& component) { return component && component->object->IsActive(); }

// Only direct children are switched, not what lies below them. The count is taken once before the
// loop, so each child is tested in case its place has become empty.
void SetChildrenActive(const Ref<Transform>& parent, bool value) {
    for (int i = 0, count = parent->ChildCount(); i < count; ++i)
        if (const auto child = parent->Child(i)) SetActiveTo(child, value);
}

void SetEnabledTo(const Ref<Component>& component, bool value) {
    if (component) component->SetEnabled(value);
}

// Goes down through all levels, the object itself first.
void SetLayerRecursive(const Ref<SceneObject>& object, int layer) {
    object->layer = layer;
    for (Transform* child : object->transform->Children()) SetLayerRecursive(child->object, layer);
}

void SetLayerRecursive(const Ref<SceneObject>& object, std::string_view layerName) {
    SetLayerRecursive(object, LayerNamed(layerName));
}

bool HasComponent(ObjectOrComponent source, const TypeInfo& type) { return source->Find(type); }

// A name that the type table does not know gives false, not an error.
bool HasComponent(ObjectOrComponent source, std::string_view componentName) {
    const TypeInfo* type = TypeInfo::Find(componentName);
    return type && HasComponent(source, *type);
}

Ref<Component> AddComponent(ObjectOrComponent target, const TypeInfo& type) {
    // Refuses types without a make function and types not derived from Component, before the
    // target is touched.
    if (!type.make || !type.IsA(TypeOf<Component>()))
        throw std::invalid_argument(Formatted("{0} is no component that can be made", type.name));
    return &target->AddComponent(type);
}

Ref<Component> GetOrAddComponent(ObjectOrComponent target, const TypeInfo& type) {
    const Ref<Component> found = target->Find(type);
    return found ? found : AddComponent(target, type);
}

// The result is a list of its own, so ClearComponents can walk it while components leave the
// object.
std::vector<Ref<Component>> GetAllComponents(const Ref<SceneObject>& object) {
    return {object->Components().begin(), object->Components().end()};
}

std::vector<Ref<Object>> GetAllComponentsIncludingSelf(const Ref<SceneObject>& object) {
    std::vector<Ref<Object>> all{object};
    all.insert(all.end(), object->Components().begin(), object->Components().end());
    return all;
}

std::vector<std::string> GetComponentsNames(const Ref<SceneObject>& object) {
    std::vector<std::string> names;
    for (const Component* component : object->Components()) names.emplace_back(component->Type().name);
    return names;
}

Ref<Animator> GetAnimator(ObjectOrComponent source) { return source->GetComponent<Animator>(); }
Ref<Collider2D> GetCollider(ObjectOrComponent source) { return source->GetComponent<Collider2D>(); }
Ref<SpriteRenderer> GetRenderer(ObjectOrComponent source) { return source->GetComponent<SpriteRenderer>(); }
std::vector<Ref<SpriteRenderer>> GetRenderers(ObjectOrComponent source) {
    return source->GetComponentsInChildren<SpriteRenderer>();
}

Ref<SceneObject> CreateGo(std::string_view name, const Ref<Transform>& parent) {
    return SceneObject::Make(name, parent);
}

// The new object starts without a parent, and setParent alone decides how it is tied into the
// tree. The first parameter is not used.
Ref<SceneObject> AddRelative(const Ref<SceneObject>&, std::string_view name,
                             const std::function<void(const Ref<Transform>&)>& setParent) {
    const auto made = CreateGo(name);
    setParent(made->transform);
    return made;
}

Ref<SceneObject> AddChild(const Ref<SceneObject>& parent, std::string_view name) {
    return CreateGo(name, parent->transform);
}

Ref<SceneObject> AddParent(const Ref<SceneObject>& child, std::string_view name) {
    // Here the new object is the upper one: the callback moves the child under it, not the other
    // way round.
    return AddRelative(child, name, [inner = child->transform](const Ref<Transform>& made) {
        SetParentAndReset(inner, made);
    });
}

// A recursive search may find the name at any depth, but a new object is always placed directly
// under parent.
Ref<SceneObject> GetOrAddChild(const Ref<SceneObject>& parent, std::string_view name, bool recursive) {
    const auto found = GetChild(parent, name, recursive);
    return found ? found : AddChild(parent, name);
}

Ref<SceneObject> GetOrAddParent(const Ref<SceneObject>& child, std::string_view name) {
    const auto found = GetParent(child, name);
    return found ? found : AddParent(child, name);
}

// Passes none through, so that a search without a result or a root without a parent needs no test
// by the callers.
static Ref<SceneObject> ObjectOf(const Ref<Transform>& t) { return t ? t->object : nullptr; }

Ref<SceneObject> GetChild(const Ref<SceneObject>& inside, std::string_view wanted, bool recursive) {
    return ObjectOf(GetChild(inside->transform, wanted, recursive));
}

// Searches depth first: everything below one child is looked at before the next child. If the
// first child holds a deeper "X" and the second child is itself called "X", a recursive search
// finds the deeper one. The starting transform is not compared.
Ref<Transform> GetChild(const Ref<Transform>& inside, std::string_view wanted, bool recursive) {
    for (const Ref<Transform> child : inside->Children()) {
        if (child->object->name == wanted) return child;
        if (const auto below = recursive ? GetChild(child, wanted, true) : nullptr) return below;
    }
    return nullptr;
}

Ref<SceneObject> GetFirstChild(const Ref<SceneObject>& parent) {
    return ObjectOf(parent->transform->Child(0));
}

// Climbs until the name fits or no parent is left, which gives none. The child's own name is not
// compared.
Ref<SceneObject> GetParent(const Ref<SceneObject>& child, std::string_view wanted) {
    const auto parent = ObjectOf(child->transform->Parent());
    return !parent || parent->name == wanted ? parent : GetParent(parent, wanted);
}

Ref<SceneObject> GetChildWithTag(const Ref<SceneObject>& object, std::string_view tag) {
    for (const auto& t : object->GetComponentsInChildren<Transform>())
        if (t->object->tag == tag) return t->object;
    return nullptr;
}

std::string GetParentName(const Ref<SceneObject>& source) {
    const auto parent = source->transform->Parent();
    return parent ? parent->object->name : "";
}

// RelativeStep takes the name first and the object second, so this and ParentStep turn the
// arguments around for the searches.
static Ref<SceneObject> ChildStep(std::string_view name, const Ref<SceneObject>& from) {
    return GetChild(from, name);
}
static Ref<SceneObject> ParentStep(std::string_view name, const Ref<SceneObject>& from) {
    return GetParent(from, name);
}

Ref<SceneObject> GetChildAtPath(const Ref<SceneObject>& inside, std::string_view childPath,
                                bool throwIfNotFound) {
    return GetRelativeAtPath(inside, "child", childPath, throwIfNotFound, ChildStep);
}

// The path is read from the inside out: "a/b" looks for a above the start, and then for b above a.
Ref<SceneObject> GetParentAtPath(const Ref<SceneObject>& from, std::string_view parentPath,
                                 bool throwIfNotFound) {
    return GetRelativeAtPath(from, "parent", parentPath, throwIfNotFound, ParentStep);
}

Ref<SceneObject> GetOrAddChildAtPath(const Ref<SceneObject>& inside, std::string_view childPath) {
    return GetOrAddRelativeAtPath(inside, childPath, ChildStep,
                                  [](auto name, auto from) { return AddChild(from, name); });
}

Ref<SceneObject> GetOrAddParentAtPath(const Ref<SceneObject>& from, std::string_view parentPath) {
    return GetOrAddRelativeAtPath(from, parentPath, ParentStep,
                                  [](auto name, auto child) { return AddParent(child, name); });
}

Ref<SceneObject> GetRelativeAtPath(const Ref<SceneObject>& from, std::string_view relative,
                                   std::string_view path, bool throwIfNotFound, const RelativeStep& get) {
    const auto check = [&](auto, auto, const Ref<SceneObject>& found) {
        // Runs after each segment, so the first one that is missing throws, with the whole path in
        // the message. Without throwIfNotFound the none goes on and ends the walk.
        if (!found && throwIfNotFound)
            throw std::runtime_error(Formatted("{0} wasn't found at path `{1}`", relative, path));
        return found;
    };
    return OperateOnRelativeAtPath(from, path, check, get);
}

Ref<SceneObject> GetOrAddRelativeAtPath(const Ref<SceneObject>& from, std::string_view path,
                                        const RelativeStep& get, const RelativeStep& add) {
    // Objects that exist are used again, and new ones are made from the first gap on. For the
    // child path "a/b/c" with only a present, b is added under a and then c under the new b.
    const auto orAdd = [&](auto segment, auto previous, auto found) {
        return found ? found : add(segment, previous);
    };
    return OperateOnRelativeAtPath(from, path, orAdd, get);
}

// For each segment, get looks from the current object, and operate then decides what becomes the
// next one, given the segment, the current object and what was found.
Ref<SceneObject> OperateOnRelativeAtPath(const Ref<SceneObject>& inside, std::string_view path,
                                         const RelativeOperation& operate, const RelativeStep& get) {
    if (!inside) throw std::invalid_argument("inside");
    Ref<SceneObject> current = inside;
    // Empty pieces count as segments: "a//b" also asks for an object with an empty name between a
    // and b. Once current is none, the remaining segments are skipped.
    for (const auto segment : SplitAt(path, '/', eEmptyPieces::Kept))
        if (current) current = operate(segment, current, get(segment, current));
    // Ending where it began is answered with none, so callers never get the start back as a
    // result.
    return current == inside ? nullptr : current;
}

static std::vector<Ref<SceneObject>> ObjectsOf(const std::vector<Ref<Transform>>& transforms) {
    std::vector<Ref<SceneObject>> objects;
    for (const auto& t : transforms) objects.push_back(t->object);
    return objects;
}

// The flag has no effect here.
std::vector<Ref<SceneObject>> GetChildren(const Ref<SceneObject>& parent, bool) {
    return ObjectsOf(GetChildren(parent->transform));
}
std::vector<Ref<SceneObject>> GetParents(const Ref<SceneObject>& object) {
    return ObjectsOf(GetParents(object->transform));
}

// Builds the name from the root down, with dots between: Root.Middle.Leaf. An object without a
// parent gives just its own name.
std::string GetLongName(const Ref<SceneObject>& object) {
    const auto parent = object->transform->Parent();
    return parent ? GetLongName(parent->object) + "." + object->name : object->name;
}

// Picks the way to destroy by the actual type, and the IsA tests are what make the two
// static_casts valid. Nothing happens to none.
void Destroy(const Ref<Object>& object) {
    if (!object) return;
    if (object->Type().IsA(TypeOf<Component>())) return static_cast<Component&>(*object).Destroy();
    if (!object->Type().IsA(TypeOf<SceneObject>())) return object->Kill();
    auto& leaving = static_cast<SceneObject&>(*object);
    // Taken out of the tree first, so searches from the former parent no longer meet it, even if
    // the destruction itself takes effect later.
    leaving.transform->SetParent({}, false);
    leaving.Destroy();
}

void DestroyAllChildren(ObjectOrComponent parent) {
    // Calls the object's own Destroy, not the function above, and so skips the step that detaches
    // each child.
    for (Transform* child : parent->transform->Children()) child->object->Destroy();
}

// Asks for the first child again each time, which ends only because DestroyNow takes the child
// from its parent at once. A delayed Destroy in its place could loop forever.
void DestroyAllChildrenImmediate(ObjectOrComponent parent) {
    while (const auto child = GetFirstChild(parent)) child->DestroyNow();
}

// Leaves the first entry alone, and without a predicate destroys all the others. Of {a, b, c} it
// visits c, then b. The loop does not run for an empty list or a single entry, because i starts at
// the size and must be above 1.
template <class T>
static void DestroyAllButFirst(const std::vector<T>& all, const std::function<bool(const T&)>& predicate) {
    for (size_t i = all.size(); i > 1; --i)
        if (!predicate || predicate(all[i - 1])) Destroy(all[i - 1]);
}

// Relies on the object's own transform being first in the list, so that the object survives.
// Objects at every depth are put to the predicate, not just direct children.
void ClearChildren(const Ref<SceneObject>& object,
                   const std::function<bool(const Ref<SceneObject>&)>& predicate) {
    DestroyAllButFirst(ObjectsOf(object->GetComponentsInChildren<Transform>()), predicate);
}

// The first component in the object's list always stays, and the predicate is not asked about it.
void ClearComponents(const Ref<SceneObject>& object,
                     const std::function<bool(const Ref<Component>&)>& predicate) {
    DestroyAllButFirst(GetAllComponents(object), predicate);
}
