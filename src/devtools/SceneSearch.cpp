/*
 * Turns a name into the object on the screen that it means. FindVisible walks the scenes from
 * their roots, keeps the objects whose path ends as asked and that pass the test for being seen,
 * and picks one by its number. Touch tests and pixel places both start from the middle of
 * BoundsOf, so they speak of the same point.
 */
#include "devtools/SceneSearch.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/UIRoot.hpp"

constexpr float SEEN_ALPHA = 0.9f;

// Compares the last part of the path with the object's own name, then the part before it with the
// parent's, and so on. "CmpChestSlot/Button" takes a Button directly below a CmpChestSlot,
// whatever stands above that.
static bool EndsWithPath(const SceneObject& object, std::string_view path) {
    const size_t slash = path.rfind('/');
    if (object.name != path.substr(slash == path.npos ? 0 : slash + 1)) return false;
    if (slash == path.npos) return true;
    const auto parent = object.transform->Parent();
    return parent && EndsWithPath(*parent->object, path.substr(0, slash));
}

bool SceneSearch::IsOnInterface(const SceneObject& object) {
    return bool(object.GetComponentInParent<UIRoot>());
}

Bounds SceneSearch::BoundsOf(const SceneObject& object) {
    if (const auto area = object.GetComponent<Collider2D>()) return area->WorldBounds();
    if (const auto rect = object.GetComponent<UIRect>()) return rect->WorldBounds();
    return {object.transform->Position(), Vec3(0)};
}

Vec2 SceneSearch::PixelAt(const SceneObject& object) {
    const Vec2 size = UIRoot::current ? UIRoot::current->ScreenSize() : Vec2(1);
    return (UICamera::UnitsAt(BoundsOf(object).center) / size + 0.5f) *
           Vec2(Screen::Width(), Screen::Height());
}

static bool IsSeen(const SceneObject& object) {
    if (!SceneSearch::IsOnInterface(object)) return true;
    const auto rect = object.GetComponentInParent<UIRect>();
    if (rect && rect->FinalAlpha() <= SEEN_ALPHA) return false;
    return Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(SceneSearch::PixelAt(object));
}

static void Collect(const SceneObject& object, std::string_view path, std::vector<Ref<SceneObject>>& found) {
    if (!object.IsActiveInHierarchy()) return;
    if (EndsWithPath(object, path) && IsSeen(object)) found.push_back(object.transform->object);
    for (const Transform* child : object.transform->Children()) Collect(*child->object, path, found);
}

Ref<SceneObject> SceneSearch::FindVisible(const std::string& name) {
    const size_t mark = name.find('#');
    // Counted from 1. "Button#2" wants the second; "Button#0" and "Button#x" want the first, as
    // atoi yields 0 for both and the least is 1.
    const size_t wanted = mark == name.npos ? 1 : size_t(std::max(std::atoi(name.c_str() + mark + 1), 1));
    std::vector<Ref<SceneObject>> found;
    for (const auto& scene : Scene::All())
        for (const SceneObject* root : scene->Roots())
            Collect(*root, std::string_view(name).substr(0, mark), found);
    if (found.size() < wanted) return {};
    // Without a mark the order of the walk stands, a parent before its children.
    if (mark != name.npos) {
        std::stable_sort(
            found.begin(), found.end(), [](const Ref<SceneObject>& a, const Ref<SceneObject>& b) {
                const Vec2 p = PixelAt(*a), q = PixelAt(*b);
                return std::abs(p.y - q.y) > 4 ? p.y > q.y
                                               : p.x < q.x;   // lines from the top, each from the left
            });
    }
    return found[wanted - 1];
}

bool SceneSearch::IsReachedByTouch(const SceneObject& object) {
    if (!UICamera::current) return false;
    // A hit on something else that covers the middle counts as not reached.
    const auto hit = UICamera::ObjectAt(BoundsOf(object).center, UICamera::current->eventMask);
    return hit && hit->transform->IsBelow(*object.transform);
}
