/*
 * Works out where the cells of lists and carousels lie. KivCmpGrid moves its children itself,
 * while the other three only fill arrays of bounds for their users to apply. The infinite and
 * cycle grids also mark which cells meet the visible window, and their arrays are current only
 * after UpdateDivisions. TakeSize passes the total size of a grid to the widget and collider
 * beside it.
 */
#include "ui/KivCmpGrid.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widget.hpp"
#include "ui/RelativeBounds.hpp"

KV_RECORD(KivCmpGrid, Component, padding, vertical, shiftEntire, reverse, useOverrideSize, overrideSize,
          maxColCount, colliderOffset)
KV_RECORD(KivCmpInfiniteGrid, Component, individualSize, padding, visibleBounds, vertical, shiftEntire)
KV_RECORD(KivCmpDivider, Component, padding)
KV_RECORD(KivCmpCycleGrid, Component, divisions, individualSize, padding, visibleBounds, vertical,
          zShiftFromCenter, selectedIndex, wrapAroundCount, transitionTime, transitionCurve)

// The widget hangs below the object; the collider lies before it when everything does.
static void TakeSize(const Component& grid, Vec2 size, bool vertical, bool shiftEntire, Vec2 colliderOffset) {
    if (const auto widget = grid.GetComponent<Widget>()) {
        widget->SetPivot({0.5f, 1});
        widget->SetSize(int(size.x), int(size.y));
    }
    if (const auto box = grid.GetComponent<BoxCollider2D>()) {
        box->fit = false;
        box->size = size;
        box->offset = colliderOffset;
        if (shiftEntire) box->offset -= vertical ? Vec2(0, size.y / 2) : Vec2(size.x / 2, 0);
    }
}

void KivCmpGrid::Execute() {
    std::vector<RelativeBounds> cells;
    Vec2 next(0);   // where the next cell begins
    float rowOffset = 0, widest = 0;
    int inRow = 0;
    std::vector<Transform*> children(transform->Children().begin(), transform->Children().end());
    if (reverse) std::ranges::reverse(children);
    for (Transform* child : children) {
        if (!child->object->IsActive()) continue;
        // Cleared before measuring, or the child's old place would count in its bounds and a
        // second run would give another layout.
        child->SetLocalPosition(Vec3(0));
        const Bounds measured = useOverrideSize ? Bounds{Vec3(0), Vec3(overrideSize / 2.0f, 0)}
                                                : WidgetBounds(*transform, *child->object);
        const Vec2 size = Vec2(measured.Size()) + padding, middle(measured.center);
        // Cells are first laid out from zero upwards and shifted later. In a row, widths of 30 and
        // 50 with a padding of 10 give centres at 20 and 70.
        const Vec2 center =
            vertical ? Vec2(middle.x, next.y + size.y / 2) : Vec2(next.x + size.x / 2, middle.y - rowOffset);
        next = center + size / 2.0f;
        cells.emplace_back(child, measured, true).bounds = {Vec3(center, 0), Vec3(size / 2.0f, 0)};
        widest = std::max(widest, next.x);
        // With maxColCount 0 this is never equal, as inRow is at least 1 here, so the row goes on
        // without end.
        if (++inRow != maxColCount) continue;
        rowOffset += size.y;
        next.x = 0;
        inRow = 0;
    }
    if (cells.empty()) return TakeSize(*this, Vec2(0), vertical, shiftEntire, colliderOffset);

    const Vec2 whole = vertical ? Vec2(0, next.y) : Vec2(widest, 0);
    // A row 100 wide with centres at 20 and 70 moves to -30 and 20 when centred, or to -80 and -30
    // with shiftEntire.
    const Vec2 shift = shiftEntire ? whole : whole / 2.0f;
    Bounds total = cells.front().bounds;
    total.center -= Vec3(shift, 0);
    for (RelativeBounds& cell : cells) {
        cell.bounds.center -= Vec3(shift, 0);
        cell.SetTransformToCenter();
        total.Encapsulate(cell.bounds);
    }
    TakeSize(*this, Vec2(total.Size()), vertical, shiftEntire, colliderOffset);
}

void KivCmpInfiniteGrid::OnCreated() {
    if (transform->Parent()) visibleBoundsWorldCenter = Vec2(transform->Parent()->Position());
}

void KivCmpInfiniteGrid::Config(int newDivisions, Vec2 newCenter) {
    divisions = newDivisions;
    visibleBoundsWorldCenter = newCenter;
}

void KivCmpInfiniteGrid::UpdateDivisions() {
    const Vec2 size = individualSize + padding;
    const Vec2 step = (vertical ? Vec2(0, size.y) : Vec2(size.x, 0)) * (shiftEntire ? 1.0f : 0.5f);
    // The window stands still in the world while this object scrolls, so its centre in local space
    // has to be found anew each time.
    visibleBounds.center = transform->ToLocal(Vec3(visibleBoundsWorldCenter, 0));
    finalDivisions.resize(size_t(divisions));
    isVisible.resize(size_t(divisions));
    Bounds total;
    for (size_t i = 0; i < finalDivisions.size(); ++i) {
        // For a column with size.y 20 and shiftEntire, the centres lie at -10, -30 and -50;
        // without it they lie at 0, -10 and -20.
        finalDivisions[i] = {Vec3(Vec2(0, size.y / 2) - step * float(i + 1), 0), Vec3(size / 2.0f, 0)};
        isVisible[i] = finalDivisions[i].Intersects(visibleBounds);
        if (i == 0)
            total = finalDivisions[i];
        else
            total.Encapsulate(finalDivisions[i]);
    }
    TakeSize(*this, Vec2(total.Size()), vertical, shiftEntire, Vec2(0));
}

void KivCmpDivider::Init(int divisions) {
    const auto widget = GetComponent<Widget>();
    if (!widget) return;
    const Rect box = widget->LocalBox();
    const float width = box.width / float(divisions);
    boundsDivisions.clear();
    // A box from -45 to 45 cut in three gives centres at -30, 0 and 30. Padding widens each column
    // around its centre without moving it.
    for (int i = 0; i < divisions; ++i)
        boundsDivisions.push_back({Vec3(box.x + width * (float(i) + 0.5f), box.Center().y, 0),
                                   Vec3(Vec2(width, box.height) + padding, 0) * 0.5f});
}

void KivCmpCycleGrid::UpdateDivisions() {
    if (inTransition) return;
    const Vec3 middle = visibleBounds.center = transform->Position();
    const Vec2 size = individualSize + padding;
    const int selected = divisions > 0 ? selectedIndex % divisions : 0;
    finalDivisions.resize(size_t(divisions));
    isVisible.resize(size_t(divisions));
    for (int i = 0; i < divisions; ++i) {
        int place = i;
        // With 8 divisions, wrapAroundCount 3 and cell 0 selected, only distances above 5 qualify:
        // cells 6 and 7 take places -2 and -1.
        if (divisions >= 2 && std::abs(selected - i) > divisions - wrapAroundCount)
            place += selected >= i ? divisions : -divisions;
        const float cells = float(place - selected);
        // Depends on i and not on place, so a cell that goes round keeps its height.
        const float down = vertical ? (float(i) + 0.5f) * size.y : 0;
        Bounds& cell = finalDivisions[size_t(i)];
        cell = {middle + Vec3(cells * size.x, -down, std::abs(cells) * zShiftFromCenter),
                Vec3(size / 2.0f, 0)};
        isVisible[size_t(i)] = cell.Intersects(visibleBounds);
    }
}

Routine KivCmpCycleGrid::TransitionCR(int newIndex, std::function<void()> onFinished) {
    const auto from = finalDivisions;
    selectedIndex = newIndex;
    // Must run after from is copied, since it overwrites finalDivisions, and before inTransition
    // is set, since it then returns at once.
    UpdateDivisions();
    const auto to = finalDivisions;
    inTransition = true;
    // With a time of 0.5 and frames of 0.2, the shares are taken at 0.4, 0.8 and 1. A time of 0
    // skips the loop and leaves the cells at their targets.
    for (float elapsed = 0; elapsed < transitionTime;) {
        elapsed += Clock::dt;
        const float share = transitionCurve.At(Clamp01(elapsed / transitionTime));
        for (size_t i = 0; i < to.size() && i < from.size(); ++i) {
            finalDivisions[i].center = LerpUnclamped(from[i].center, to[i].center, share);
            isVisible[i] = finalDivisions[i].Intersects(visibleBounds);
        }
        if (elapsed < transitionTime) co_yield NextFrame{};
    }
    inTransition = false;
    SafeInvoke(onFinished);
}
