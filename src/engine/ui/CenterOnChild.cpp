/*
 * Moves a scroll view's list so that a chosen transform lies in the middle of its window. Recenter
 * picks a child from the momentum and the drag and hands it to CenterOn, which starts a spring;
 * InstaCenterOn jumps instead. Both remember the object in centered, which the next Recenter needs
 * for turning pages.
 */
#include "engine/ui/CenterOnChild.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/UICamera.hpp"

KV_RECORD(CenterOnChild, Component, springStrength, nextPageThreshold)
KV_RECORD(WrapContent, Component)

constexpr float FLING_SECONDS = 2;   // how far ahead a fling is followed to find where it would come to rest

ScrollView* CenterOnChild::View() {
    if (!view) view = object->GetComponentInParent<ScrollView>();
    return view.Get();
}

static Vec3 CenterOf(const Panel& panel) {
    const auto corners = panel.WorldCorners();
    return (corners[0] + corners[2]) * 0.5f;
}

void CenterOnChild::Recenter() {
    ScrollView* list = View();
    if (!list || !list->OwnPanel()) return;
    const Vec3 travel = list->CurrentMomentum() *
                        (60 * SpringShare(list->dampenStrength, FLING_SECONDS) / list->dampenStrength);
    // The content will still move by travel, so the child that arrives in the middle now lies that
    // far before it: with 300 to go to the right, 300 left of the centre.
    const Vec3 aim = CenterOf(*list->OwnPanel()) - travel;
    std::vector<Transform*> entries;
    for (Transform* child : transform->Children())
        if (child->object->IsActiveInHierarchy()) entries.push_back(child);
    // Without entries there is no closest one to point at.
    if (entries.empty()) return;
    const auto closest = std::ranges::min_element(
        entries, {}, [&](const Transform* t) { return glm::distance(t->Position(), aim); });
    size_t chosen = size_t(closest - entries.begin());
    // Only when the closest child is still the centred one. With a threshold of 50, a horizontal
    // drag of -80 turns from entry 2 to entry 3; at either end it stays.
    if (nextPageThreshold > 0 && centered == entries[chosen]->object) {
        const Vec2 total = UICamera::Touch().total;
        const float along = list->CanMoveHorizontally() ? total.x : total.y;
        if (along > nextPageThreshold && chosen > 0) --chosen;
        if (along < -nextPageThreshold && chosen + 1 < entries.size()) ++chosen;
    }
    CenterOn(entries[chosen]);
}

Vec3 CenterOnChild::WayTo(const ScrollView& list, const Transform& target) const {
    const Panel& panel = *list.OwnPanel();
    Vec3 way = panel.transform->ToLocal(target.Position()) - panel.transform->ToLocal(CenterOf(panel));
    if (!list.CanMoveHorizontally()) way.x = 0;
    if (!list.CanMoveVertically()) way.y = 0;
    return {way.x, way.y, 0};
}

void CenterOnChild::CenterOn(const Ref<Transform>& target) {
    ScrollView* list = View();
    if (target && list && list->OwnPanel()) {
        centered = target->object;
        SpringPanel::Begin(*list->object, list->transform->LocalPosition() - WayTo(*list, *target),
                           springStrength)
            ->onFinished = onFinished;
    } else {
        centered = nullptr;
    }
    // Told at once, not when the spring arrives, and with none when there was nothing to centre
    // on.
    if (onCenter) onCenter(centered);
}

void CenterOnChild::InstaCenterOn(const Ref<Transform>& target) {
    ScrollView* list = View();
    if (target && list && list->OwnPanel()) {
        centered = target->object;
        const Vec3 way = WayTo(*list, *target);
        list->transform->SetLocalPosition(list->transform->LocalPosition() - way);
        // The clip offset takes back what the position lost, so the window stays in place while
        // the content moves.
        list->OwnPanel()->SetClipOffset(list->OwnPanel()->ClipOffset() + Vec2(way));
    } else {
        centered = nullptr;
    }
    if (onCenter) onCenter(centered);
}
