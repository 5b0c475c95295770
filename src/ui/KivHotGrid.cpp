/*
 * Shows a long list through a few reused rows and pushes out and enlarges the entries near a hot
 * line in the window. Initialize comes first; each Tick then computes all cells, lends rows to
 * those in the window, takes them back from the others and springs the list back when it has gone
 * past an end. CenterOnIndex and CanMoveVertical read the cells of the last Tick, so they have
 * nothing to work with before it.
 */
#include "ui/KivHotGrid.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/Widget.hpp"

KV_RECORD(KivHotGrid, BaseRefs, DivisionCount, ItemSize, ShiftOffset, ShiftScale, HotIndex, HotCount,
          OffscreenOffset, SpringStrength, DistFactorP, DistFactorS, ClampScrolling, Widget, Collider)

constexpr float MAGIC_BUFFER = 32;          // units past an end before the list springs back
constexpr float TOUCH_BEYOND_ENDS = 4096;   // so that a list can be caught below its last entry

void KivHotGrid::Initialize(std::vector<ISvItem*> items, int divisionCount, const Ref<ScrollView>& scrollView,
                            const Ref<class Panel>& panel, RowAction onPopulate, RowAction onHot,
                            const std::function<ISvItem*()>& addRow) {
    DivisionCount = divisionCount;
    OnPopulateFN = std::move(onPopulate);
    OnHotFN = std::move(onHot);
    PanelRef = panel;
    ScrollViewRef = scrollView;
    if (scrollView) {
        scrollView->FullResetAndSnapAnchors();
        // With ends of its own the content is never pulled beyond the panel's, nor heavy near them.
        scrollView->restrictWithinPanel = scrollView->constrainOnDrag = scrollView->elasticDrag =
            !ClampScrolling;
        scrollView->constrainOffsetMin = scrollView->constrainOffsetMax = Vec2(0);
        scrollView->CanMoveUp = [self = Ref(this)] { return !self || self->CanMoveVertical(true, 0); };
        scrollView->CanMoveDown = [self = Ref(this)] { return !self || self->CanMoveVertical(false, 0); };
    }
    VisibleSize = GetViewSize(panel);
    // One row more than fills the window, because a scrolled list shows parts of entries at both
    // edges: a view of 500 with entries of 120 needs 5 + 1 = 6. ItemSize.y must be above zero.
    const size_t needed = size_t(std::ceil(VisibleSize.y / ItemSize.y)) + 1;
    if (items.empty()) Log::Error("Should have passed at least one item to the grid: " + object->name);
    while (!items.empty() && items.size() < needed) {
        items.push_back(addRow());
        items.back()->SvTrans()->SetLocalPosition(Vec3(0));
    }
    GridItems = std::move(items);
    Populate();
}

void KivHotGrid::Populate() {
    for (ISvItem* row : GridItems) {
        row->SvHot = false;
        // An index of -1 marks the row as free, so the following Tick lends it out and fills it
        // afresh.
        row->SvIndex = -1;
        row->SvTrans()->SetLocalPosition({OffscreenOffset, 0, 0});
        row->SvReset();
    }
}

Vec3 KivHotGrid::GetVisibleCenter() const {
    if (!PanelRef) return Vec3(0);
    const auto corners = PanelRef->WorldCorners();
    return T->ToLocal((corners[0] + corners[2]) * 0.5f);
}

void KivHotGrid::GetVectors(Vec2& center, Vec2& hot) const {
    center = GetVisibleCenter();
    hot = {center.x, HotY()};
}

Vec2 KivHotGrid::GetViewSize(const Ref<class Panel>& panel) {
    const Rect window = panel->Window();
    return {window.width, window.height};
}

float KivHotGrid::HotY() const {
    // The middle of slot HotIndex, counted from the window's top: with the view centred at -300, a
    // height of 600, entries of 100 and HotIndex 2, this is -250.
    return GetVisibleCenter().y + VisibleSize.y / 2 - ItemSize.y * (float(HotIndex) + 0.5f);
}

void KivHotGrid::Tick() {
    if (!PanelRef || !ScrollViewRef) return;
    const Bounds window{GetVisibleCenter(), {VisibleSize / 2.0f, 0}};
    ItemSize.x = std::min(ItemSize.x, VisibleSize.x);
    FinalDivisions.resize(size_t(DivisionCount));
    const float hot = HotY(), reach = ItemSize.y * float(HotCount + 1);
    Bounds content;
    for (int i = 0; i < DivisionCount; ++i) {
        const float y = -ItemSize.y * (float(i) + 0.5f), share = std::abs(y - hot) / reach;
        // With DistFactorP 1.5 and ShiftOffset 40, the push is 40 on the hot line, 10 at half the
        // reach and -20 at its end. Entries beyond get the same -20, so nothing jumps at the
        // border. With a factor of 1 both are 0 there.
        const float push = share < 1 ? (1 - share * DistFactorP) * ShiftOffset
                                     : -std::max(0.0f, DistFactorP - 1) * ShiftOffset;
        const float growth = share < 1 ? std::max(0.0f, (1 - share * DistFactorS) * ShiftScale) : 0;
        Bounds& cell = FinalDivisions[size_t(i)] = {{push, y, 0}, {ItemSize / 2.0f, 0}};
        if (i == 0)
            content = cell;
        else
            content.Encapsulate(cell);
        if (window.Intersects(cell)) {
            ShowEntry(i, push, growth, hot);
        } else if (ISvItem* row = GetItemAt(i)) {
            row->SvIndex = -1;
            row->SvTrans()->SetLocalPosition({push + OffscreenOffset, 0, 0});
        }
    }
    // While a spring is at work no other is started, or each Tick would begin the movement again.
    const bool springs = SpringRef && SpringRef->IsEnabled();
    if (ClampScrolling && !springs && DivisionCount > 0) {
        if (!CanMoveVertical(true, MAGIC_BUFFER))
            CenterOnIndex(FirstHot);
        else if (!CanMoveVertical(false, MAGIC_BUFFER))
            CenterOnIndex(DivisionCount - 1);
    }
    const float height = content.Size().y;
    if (Widget) {
        Widget->SetPivot({0.5f, 1});
        Widget->SetSize(Widget->Width(), int(height));
    }
    if (Collider) {
        Collider->size.y = height + TOUCH_BEYOND_ENDS;
        Collider->offset = {content.center.x, -height / 2};
    }
}

void KivHotGrid::ShowEntry(int index, float push, float growth, float hot) {
    ISvItem* row = GetItemAt(index);
    if (!row) {
        row = GetFreeItem();
        if (!row) return;   // tried again in the next frame
        // Set before OnPopulateFN, which is given only the row and can read from it which entry to
        // show.
        row->SvIndex = index;
        if (OnPopulateFN) OnPopulateFN(*row);
        Show(row->SvTrans());
    }
    const float y = -ItemSize.y * (float(index) + 0.5f);
    row->SvTrans()->SetLocalPosition({push, y, 0});
    row->SvTrans()->SetLocalScale(Vec3(1 + growth));
    const bool isHot = std::abs(y - hot) <= ItemSize.y / 2;
    // OnHotFN is told only of changes, both when the row becomes hot and when it ceases to be;
    // SvHot already holds the new state by then.
    if (std::exchange(row->SvHot, isHot) != isHot && OnHotFN) OnHotFN(*row);
}

void KivHotGrid::CenterOnIndex(int index, std::function<void()> onFinished) {
    if (index < 0 || index >= DivisionCount || !PanelRef) return;
    Vec2 center, hot;
    GetVectors(center, hot);
    const float up = T->ToWorld({0, center.y, 0}).y - T->ToWorld({0, hot.y, 0}).y;
    const Vec2 cell = GetWorldPosition(index);
    SpringRef =
        PanelRef->CenterOn({cell.x, cell.y + up, 0}, false, true, SpringStrength, std::move(onFinished));
}

void KivHotGrid::CenterOnItem(const ISvItem* item) {
    // A free row carries -1, which CenterOnIndex ignores.
    if (item) CenterOnIndex(item->SvIndex);
}

ISvItem* KivHotGrid::GetHotItem() const {
    const auto found = std::ranges::find(GridItems, true, &ISvItem::SvHot);
    return found == GridItems.end() ? nullptr : *found;
}

ISvItem* KivHotGrid::GetItemAt(int index) const {
    for (ISvItem* row : GridItems)
        if (row->SvIndex == index && row->SvTrans()) return row;
    return nullptr;
}

Vec2 KivHotGrid::GetWorldPosition(int index) const {
    return InBounds(FinalDivisions, index) ? Vec2(T->ToWorld(FinalDivisions[size_t(index)].center)) : Vec2(0);
}

bool KivHotGrid::CanMoveVertical(bool up, float buffer) const {
    // Also ensures that back() below has an element to return.
    if (!InBounds(FinalDivisions, FirstHot)) return false;
    // With the hot line at -250 and a buffer of 32, up stays true until the FirstHot entry sinks
    // below -282; the last entry is held likewise to at most -218.
    return up ? FinalDivisions[size_t(FirstHot)].center.y >= HotY() - buffer
              : FinalDivisions.back().center.y <= HotY() + buffer;
}
