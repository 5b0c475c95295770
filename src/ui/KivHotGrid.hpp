#pragma once
#include "ui/UIBase.hpp"

class BoxCollider2D;
class ScrollView;
class Spring;

// A row that a long list lends to one entry after another.
class ISvItem {
public:
    virtual ~ISvItem() = default;
    virtual Ref<Transform> SvTrans() const = 0;
    virtual void SvReset() = 0;   // back to its empty look
    int SvIndex = -1;             // the entry it shows; -1: free
    bool SvHot = false;           // it lies on the hot position
};

// A vertical list of any length with a handful of rows. One position of its window, the hot one, marks the entry that
// the list points at: rows near it are pushed aside and grow.
class KivHotGrid : public BaseRefs {
public:
    int DivisionCount = 4;   // entries
    Vec2 ItemSize{100};
    float ShiftOffset = 0, ShiftScale = 0;   // push and growth of the hot row
    int HotIndex = 0;                        // cells from the top of the window
    int FirstHot = 0;                        // the first entry that can lie there: headings above it cannot
    int HotCount = 3;                        // cells around it that are pushed and grow
    float OffscreenOffset = 666;             // where free rows wait
    float SpringStrength = 16;
    float DistFactorP = 1, DistFactorS = 1;   // how fast push and growth fall off
    bool ClampScrolling = true;               // springs back so that an entry always lies on the hot position
    Ref<class Widget> Widget;
    Ref<BoxCollider2D> Collider;
    std::vector<Bounds> FinalDivisions;   // cells, in the space of T

    using RowAction = std::function<void(ISvItem&)>;
    // The rows must outlive the list. Missing ones are made by `addRow`, a copy of the first below T.
    void Initialize(std::vector<ISvItem*> items, int divisionCount, const Ref<ScrollView>& scrollView,
                    const Ref<class Panel>& panel, RowAction onPopulate, RowAction onHot,
                    const std::function<ISvItem*()>& addRow);
    bool IsInitialized() const { return ScrollViewRef && PanelRef && OnPopulateFN; }
    void Tick();       // once a frame
    void Populate();   // frees every row: the entries have changed

    void CenterOnIndex(int index, std::function<void()> onFinished = nullptr);
    void CenterOnItem(const ISvItem* item);
    void CenterOnFirst(std::function<void()> onFinished = nullptr) {
        CenterOnIndex(0, std::move(onFinished));
    }
    void CenterOnLast(std::function<void()> onFinished = nullptr) {
        CenterOnIndex(DivisionCount - 1, std::move(onFinished));
    }

    ISvItem* GetHotItem() const;
    ISvItem* GetItemAt(int index) const;
    ISvItem* GetFreeItem() const { return GetItemAt(-1); }
    Vec2 GetWorldPosition(int index) const;
    Vec3 GetVisibleCenter() const;                    // of the window, in the space of T
    void GetVectors(Vec2& center, Vec2& hot) const;   // that, and the hot position
    static Vec2 GetViewSize(const Ref<class Panel>& panel);
    bool CanMoveVertical(bool up, float buffer) const;

private:
    float HotY() const;
    void ShowEntry(int index, float push, float growth, float hot);

    Vec2 VisibleSize{0};
    RowAction OnPopulateFN, OnHotFN;
    std::vector<ISvItem*> GridItems;
    Ref<class Panel> PanelRef;
    Ref<ScrollView> ScrollViewRef;
    Ref<Spring> SpringRef;
};
