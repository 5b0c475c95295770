/*
 * Works out a rectangle's final alpha and its anchored place. FinalAlpha and ParentRect are
 * computed on demand and cached against version counters, so a change elsewhere costs nothing
 * until the next reading. UpdateAnchors first brings the targets' own anchors up to date, then
 * compares a hash of targets and parent with the last one, and hands a new box in the parent's
 * space to TakeAnchoredBox when they differ. The frame walk, enabling or starting lead there
 * depending on anchorUpdate, a message in all three modes.
 */
#include "engine/ui/UIRect.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eAnchorUpdate, EveryFrame, OnEnable, OnStart)
KV_RECORD(UIAnchor, void, target, relative, absolute)
KV_RECORD(UIRect, Component, leftAnchor, rightAnchor, bottomAnchor, topAnchor, anchorUpdate)

static EffectiveList<UIRect> anchoredEveryFrame;

Ref<UIRect> UIRect::ParentRect() const {
    if (parentSeen != Transform::interfaceVersion) {
        parentSeen = Transform::interfaceVersion;
        // The search begins at the parent's object, or the rectangle could find itself.
        const Ref<Transform> above = transform->Parent();
        parentRect = above ? above->object->GetComponentInParent<UIRect>() : nullptr;
    }
    return parentRect;
}

float UIRect::FinalAlpha() const {
    const uint32_t version = alphaVersion + Transform::interfaceVersion;   // both only grow
    if (alphaSeen != version) {
        const UIRect* parent = ParentRect().Get();
        // The recursion refreshes stale values above on its way: 0.5 here under 0.8 gives 0.4, and
        // siblings then reuse the parent's result.
        finalAlpha = Alpha() * (parent ? parent->FinalAlpha() : 1);
        alphaSeen = version;
    }
    return finalAlpha;
}

UIRect::Corners UIRect::LocalCorners() const {
    const Rect b = LocalBox();
    return {Vec3(b.x, b.y, 0), {b.x, b.Top(), 0}, {b.Right(), b.Top(), 0}, {b.Right(), b.y, 0}};
}

UIRect::Corners UIRect::WorldCorners() const {
    Corners corners = LocalCorners();
    for (Vec3& c : corners) c = transform->ToWorld(c);
    return corners;
}

Bounds UIRect::WorldBounds() const {
    const Rect b = LocalBox();
    return TransformBounds(transform->Matrix(), {{b.Center(), 0}, {b.width / 2, b.height / 2, 0}});
}

bool UIRect::IsAnchored() const {
    return leftAnchor.target || rightAnchor.target || bottomAnchor.target || topAnchor.target;
}

uint32_t UIRect::AnchorState() const {
    uint32_t state = 0;
    for (const UIAnchor* a : {&leftAnchor, &rightAnchor, &bottomAnchor, &topAnchor}) {
        const Transform* target = a->target.Get();
        if (!target) continue;
        state = state * 31 + target->Version();
        if (const auto rect = target->object->GetComponent<UIRect>()) {
            // The box counts too, since a target can change its size while its transform stays the
            // same.
            const Rect box = rect->LocalBox();
            for (const float v : {box.x, box.y, box.width, box.height})
                state = state * 31 + std::bit_cast<uint32_t>(v);
        }
    }
    if (const auto parent = transform->Parent()) state = state * 31 + parent->Version();
    return state;
}

// Where the target's sides lie in the space of `from`: x or y of its low and high side.
static std::pair<float, float> SidesOf(const Transform& target, const Transform* from, int axis) {
    const auto local = [&](Vec3 world) { return from ? from->ToLocal(world) : world; };
    const auto rect = target.object->GetComponent<UIRect>();
    // With both sides equal, relative has no effect and absolute alone shifts the anchored side.
    if (!rect) {
        const float at = local(target.Position())[axis];
        return {at, at};
    }
    const auto corners = rect->WorldCorners();
    return {local(corners[0])[axis], local(corners[2])[axis]};
}

void UIRect::UpdateAnchors() {
    // The mark is frame + 1, so that 0 can mean not running even in frame 0. It is cleared once
    // the targets are done: it stops re-entry only, and a later call in the same frame works
    // again.
    if (!IsAnchored() || anchorsFrame == Clock::frame + 1) return;   // a ring of targets ends here
    anchorsFrame = Clock::frame + 1;
    for (const UIAnchor* a : {&leftAnchor, &rightAnchor, &bottomAnchor, &topAnchor})
        if (const auto target = a->target)
            if (const auto rect = target->object->GetComponent<UIRect>()) rect->UpdateAnchors();
    anchorsFrame = 0;

    const uint32_t state = AnchorState();
    if (state == anchorStateSeen) return;

    const Transform* parent = transform->Parent().Get();
    const Vec3 position = transform->LocalPosition(), scale = transform->LocalScale();
    const Rect own = LocalBox();
    Vec2 low{position.x + own.x * scale.x, position.y + own.y * scale.y};
    Vec2 high{position.x + own.Right() * scale.x, position.y + own.Top() * scale.y};
    // The size before anchoring, for an axis with one anchored side: a box from 10 to 110 whose
    // right side goes to 300 ends up from 200 to 300.
    const Vec2 size = high - low;
    const auto place = [&](const UIAnchor& lowAnchor, const UIAnchor& highAnchor, int axis) {
        const auto side = [&](const UIAnchor& a) {
            // A target from -640 to 640 with relative 0.25 and absolute 10 puts the side at -640 +
            // 320 + 10 = -310.
            const auto [from, to] = SidesOf(*a.target, parent, axis);
            return LerpUnclamped(from, to, a.relative) + float(a.absolute);
        };
        if (lowAnchor.target) low[axis] = side(lowAnchor);
        if (highAnchor.target) high[axis] = side(highAnchor);
        if (lowAnchor.target && !highAnchor.target) high[axis] = low[axis] + size[axis];
        if (highAnchor.target && !lowAnchor.target) low[axis] = high[axis] - size[axis];
    };
    place(leftAnchor, rightAnchor, 0);
    place(bottomAnchor, topAnchor, 1);
    TakeAnchoredBox({low.x, low.y, high.x - low.x, high.y - low.y});
    // Taken anew, since placing this rectangle can also move a target below it; the earlier state
    // would then differ at the next update and place it again for nothing.
    anchorStateSeen = AnchorState();
}

void UIRect::ResetAnchors() { anchorStateSeen = 0; }

void UIRect::UpdateAllAnchors() {
    anchoredEveryFrame.Walk("UpdateAnchors", [](UIRect& rect) { rect.UpdateAnchors(); });
}

void UIRect::OnCreated() { ++Transform::interfaceVersion; }   // it may stand between others

void UIRect::OnEnabled() {
    AlphaChanged();
    // Asked only here: a rectangle that gets its first target while enabled joins the frame walk
    // when it is next enabled.
    if (!IsAnchored()) return;
    if (anchorUpdate == eAnchorUpdate::EveryFrame) anchoredEveryFrame.Add(*this);
    if (anchorUpdate != eAnchorUpdate::OnStart) UpdateAnchors();
}

void UIRect::OnDisabled() {
    AlphaChanged();
    anchoredEveryFrame.Remove(*this);
}

void UIRect::OnStarted() {
    if (anchorUpdate == eAnchorUpdate::OnStart) UpdateAnchors();
}

// The root broadcasts this when the screen size changes, so that rectangles anchored only on
// enabling or starting follow it too.
void UIRect::Receive(std::string_view message) {
    if (message != "UpdateAnchors") return;
    ResetAnchors();
    UpdateAnchors();
}
