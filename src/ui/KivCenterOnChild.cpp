/*
 * Moves a scroll view's panel so that one child of a list comes to rest at its middle or top.
 * Choose picks the child, Clamp keeps the goal within the content, and OffsetTo turns it into a
 * movement that a spring carries out or InstaCenterOn applies at once. mCenteredObject holds the
 * last choice, which Choose reads to decide whether a drag turns a page. KivCenterOnClick hands
 * its object to the nearest such list, or springs the panel itself when there is none.
 */
#include "ui/KivCenterOnChild.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/CenterOnChild.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/UICamera.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(KivCenterOnChild, Component, springStrength, nextPageThreshold, topSettleOffset, botSettleOffset,
          leftSettleOffset, rightSettleOffset, isHorizontalSV, UseSelectClosestToCenter,
          CenterOnClosestWhenDragFinished, CenterOnPanelTop, CenterOnPanelTopPadding)
KV_RECORD(KivCenterOnClick, Component)

constexpr float FLING_STRENGTH = 9, FLING_SECONDS = 2;   // how far a fling carries the choice along
constexpr float FLING_SHARE = 0.01f;                     // of the momentum's amount
constexpr float CLICK_SPRING = 6;

template <class T> static Ref<T> FirstEnabledAbove(const SceneObject& object) {
    for (Ref<Transform> t = object.transform; t; t = t->Parent())
        if (const auto found = t->object->GetComponent<T>(); found && found->IsEnabled()) return found;
    return {};
}

bool KivCenterOnChild::FindScrollView() {
    // What follows runs only until a scroll view is found, so the drag handlers are wrapped once
    // and not again on each call.
    if (mScrollView) return true;
    mScrollView = FirstEnabledAbove<ScrollView>(*object);
    if (!mScrollView) {
        SetEnabled(false);
        return false;
    }
    mScrollView->kivCenterOnChild = this;
    SettleAfter(mScrollView->onDragFinished);
    for (const auto& bar : {mScrollView->horizontalScrollBar, mScrollView->verticalScrollBar})
        if (bar) SettleAfter(bar->onDragFinished);
    return true;
}

// PanelPoint, Choose, Clamp and OffsetTo use mScrollView and its panel without a test, so their
// callers must pass this check first.
bool KivCenterOnChild::IsInList() { return FindScrollView() && mScrollView->OwnPanel(); }

void KivCenterOnChild::SettleAfter(std::function<void()>& onDragFinished) {
    // The old handler is copied before the assignment, so the new one calls it and not itself.
    onDragFinished = [self = Ref(this), before = onDragFinished] {
        SafeInvoke(before);
        if (self && self->IsEnabled() && self->CenterOnClosestWhenDragFinished)
            self->RecenterOnClosestToCenter();
    };
}

void KivCenterOnChild::OnCreated() {
    grid = object->GetComponentInChildren<Grid>();
    FindScrollView();
}

void KivCenterOnChild::OnEnabled() {
    if (mScrollView) mScrollView->kivCenterOnChild = this;
}

void KivCenterOnChild::OnDisabled() {
    if (mScrollView && mScrollView->kivCenterOnChild == this) mScrollView->kivCenterOnChild = nullptr;
}

Vec3 KivCenterOnChild::PanelPoint(bool top) const {
    const auto c = mScrollView->OwnPanel()->WorldCorners();
    return (top ? c[1] + c[2] : c[0] + c[2]) * 0.5f;
}

Ref<Transform> KivCenterOnChild::Choose(Vec3 center) const {
    const float travel = 60 * SpringShare(FLING_STRENGTH, FLING_SECONDS) / FLING_STRENGTH;
    // Coasting brings to the middle what now lies on the opposite side: if the list will still
    // travel by +30, the entry at center - 30 is the one that arrives, hence the minus.
    const Vec3 aim =
        center - mScrollView->CurrentMomentum() * (travel * mScrollView->momentumAmount * FLING_SHARE);
    std::vector<Ref<Transform>> entries;
    if (grid)
        entries = grid->Entries();
    else
        entries.assign(transform->Children().begin(), transform->Children().end());

    int index = -1, rank = 0, active = 0;
    float nearest = INFINITY;
    for (int i = 0; i < int(entries.size()); ++i) {
        if (!entries[size_t(i)]->object->IsActiveInHierarchy()) continue;
        const float distance = glm::distance(entries[size_t(i)]->Position(), aim);
        if (distance < nearest) {
            nearest = distance;
            index = i;
            rank = active;
        }
        ++active;
    }
    if (index < 0) return {};
    const Ref<Transform> closest = entries[size_t(index)];
    // A page is turned only while the child centred last is still the closest. Once the drag has
    // brought another one nearer, that one is taken.
    if (nextPageThreshold <= 0 || !mCenteredObject || mCenteredObject != closest->object) return closest;

    const Vec3 total = transform->Rotation() * Vec3(UICamera::Touch().total, 0);
    const float dragged = mScrollView->movement == eScrollMovement::Horizontal ? total.x
                          : mScrollView->movement == eScrollMovement::Vertical ? total.y
                                                                               : glm::length(total);
    const bool wraps = bool(GetComponent<WrapContent>());
    // In a horizontal list with a threshold of 40, a drag of +55 from rank 2 gives entry 1, and
    // one of -55 gives entry 3. Past either end, WrapContent makes the choice go round.
    if (dragged > nextPageThreshold)
        return rank >= 1 ? entries[size_t(rank - 1)] : wraps ? entries.back() : entries.front();
    if (dragged < -nextPageThreshold)
        return rank + 1 < int(entries.size()) ? entries[size_t(rank + 1)]
               : wraps                        ? entries.front()
                                              : entries.back();
    return closest;
}

Vec3 KivCenterOnChild::Clamp(Vec3 p) const {
    const auto corners = mScrollView->OwnPanel()->WorldCorners();
    const Vec2 half = glm::abs(Vec2(corners[2] - corners[0])) * 0.5f;
    const Bounds content = TransformBounds(mScrollView->transform->Matrix(), mScrollView->ContentBounds());
    // For content from 0 to 100 and a panel 20 wide, low is 10 and high is 90, so a goal of 4
    // becomes 10 plus leftSettleOffset. Content shorter than the panel makes low exceed high; the
    // order of the tests below then lines it up at the left, or at the top when vertical.
    const Vec2 low = Vec2(content.Min()) + half, high = Vec2(content.Max()) - half;   // where the ends meet
    if (isHorizontalSV) {
        if (p.x < low.x) return {low.x + leftSettleOffset, high.y, 0};
        if (p.x > high.x) return {high.x + rightSettleOffset, low.y, 0};
    } else {
        if (p.y > high.y) return {low.x, high.y + topSettleOffset, 0};
        if (p.y < low.y) return {low.x, low.y + botSettleOffset, 0};
    }
    return p;
}

Vec3 KivCenterOnChild::OffsetTo(Vec3 goal, Vec3 panelCenter) const {
    const auto panel = mScrollView->OwnPanel();
    const Vec3 offset = panel->transform->ToLocal(goal) - panel->transform->ToLocal(panelCenter);
    return {mScrollView->CanMoveHorizontally() ? offset.x : 0,
            mScrollView->CanMoveVertically() ? offset.y : 0, 0};
}

void KivCenterOnChild::CenterOnPoint(const Ref<SceneObject>& target, Vec3 p, float topPadding) {
    if (!IsInList()) return;
    mCenteredObject = target;
    const Vec3 center = PanelPoint(false);
    // With the middle at 0, the top edge at 50 and no padding, a target at 20 gives -30; bringing
    // -30 to the middle lifts the target to 50. Clamp comes after this, so near the content's ends
    // the target may stop elsewhere.
    if (CenterOnPanelTop) p.y -= PanelPoint(true).y - center.y + CenterOnPanelTopPadding + topPadding;
    const auto& panel = mScrollView->OwnPanel();
    SpringPanel::Begin(*panel->object, panel->transform->LocalPosition() - OffsetTo(Clamp(p), center),
                       springStrength)
        ->onFinished = onFinished;
    // Called as the spring starts; onFinished is handed to the spring instead.
    SafeInvoke(onCenter, mCenteredObject);
}

void KivCenterOnChild::CenterOn(const Ref<Transform>& target, float topPadding) {
    if (target) CenterOnPoint(target->object, target->Position(), topPadding);
}
void KivCenterOnChild::CenterOn(Vec3 point, float topPadding) { CenterOnPoint({}, point, topPadding); }

void KivCenterOnChild::InstaCenterOn(const Ref<Transform>& target) {
    if (!IsInList()) return;
    mCenteredObject = nullptr;
    if (target) {
        mCenteredObject = target->object;
        const auto panel = mScrollView->OwnPanel();
        const Vec3 offset = OffsetTo(Clamp(target->Position()), PanelPoint(false));
        // A spring still running would pull the panel away from the place set below.
        mScrollView->DisableSpring();
        panel->transform->SetLocalPosition(panel->transform->LocalPosition() - offset);
        // The clip offset moves against the panel by the same amount, so the window stays put
        // while the content shifts under it.
        panel->SetClipOffset(panel->ClipOffset() + Vec2(offset));
    }
    SafeInvoke(onCenter, mCenteredObject);
}

static void ClickButtonOf(const Ref<Transform>& child) {
    if (const auto button = child->object->GetComponentInChildren<KivButton>()) button->RunButtonCode();
}

void KivCenterOnChild::RecenterOnClosestToCenter() {
    if (!IsInList() || transform->ChildCount() == 0) return;
    // Chosen once for both the centring and the click, because CenterOn changes mCenteredObject,
    // which Choose depends on.
    const auto chosen = Choose(PanelPoint(false));
    CenterOn(chosen);
    if (chosen && UseSelectClosestToCenter) ClickButtonOf(chosen);
}

void KivCenterOnChild::Recenter() {
    if (!IsInList() || transform->ChildCount() == 0) return;
    CenterOn(Choose(PanelPoint(CenterOnPanelTop)));
}

void KivCenterOnChild::SelectClosestToCenter() {
    if (!IsInList() || !UseSelectClosestToCenter) return;
    const auto chosen = Choose(PanelPoint(false));
    const auto button = chosen ? chosen->object->GetComponentInChildren<KivButton>() : nullptr;
    if (!button || button == lastSelectedButton) return;   // once per visit
    // Stored before the button runs, so a call back into this method from the button's code finds
    // it already selected.
    lastSelectedButton = button;
    button->RunButtonCode();
}

void KivCenterOnClick::OnClicked() {
    if (const auto list = FirstEnabledAbove<KivCenterOnChild>(*object)) return list->CenterOn(transform);
    const auto panel = FirstEnabledAbove<Panel>(*object);
    if (!panel || !panel->HasWindow()) return;
    // In an unscaled panel, an object at (120, -40) gives the goal (-120, 40), which brings it to
    // the origin of the panel's parent.
    Vec3 goal = -panel->transform->ToLocal(transform->Position());
    if (const auto view = panel->GetComponent<ScrollView>()) {
        if (!view->CanMoveHorizontally()) goal.x = panel->transform->LocalPosition().x;
        if (!view->CanMoveVertically()) goal.y = panel->transform->LocalPosition().y;
    }
    SpringPanel::Begin(*panel->object, goal, CLICK_SPRING);
}
