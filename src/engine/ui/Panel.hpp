#pragma once
#include "engine/draw/DrawList.hpp"
#include "engine/ui/UIRect.hpp"

class SpringPanel;
class Widget;
struct PanelBatch;

enum class eClipping {
    None,
    Soft,      // hides what lies outside the window
    Limits,    // has a window, hides nothing
    Outside,   // hides what lies inside: a hole in a dimmed screen
};

// Draws the widgets below it, up to the next panel, in as few calls as possible. Only what changed is written again.
class Panel : public UIRect {
public:
    ~Panel() override;

    eSortingLayer sortingLayer = eSortingLayer::Default;
    int sortingOrder = 0;
    int depth = 0;   // among panels of the same order
    void SetOrder(int value) { sortingOrder = depth = value; }
    // Order and depth of the panels below it count from its own, whenever they came there: a screen, a strip of pages.
    bool isOrderBase = false;
    int FinalOrder() const;
    int FinalDepth() const;

    bool takesTouches = true;   // false: the hit test passes over everything below it

    float Alpha() const override { return alpha; }
    void SetAlpha(float value) override;

    eClipping clipping = eClipping::None;
    Vec2 clipSoftness{0};
    Vec4 ClipRange() const { return clipRange; }   // centre x, y, width, height; without the offset
    bool SetClipRange(Vec4 value);                 // false when it was within 0.001 already
    Vec2 ClipOffset() const { return clipOffset; }
    void SetClipOffset(Vec2 value);   // moves the window against the content that scrolls
    Rect Window() const;              // where things show, in the panel's space
    Rect LocalBox() const override { return Window(); }
    bool HasWindow() const { return clipping != eClipping::None; }
    std::function<void(Panel&)> onClipMoved;
    // Springs the panel until that point of the world lies in the middle of its window.
    Ref<SpringPanel> CenterOn(Vec3 target, bool canMoveH, bool canMoveV, float strength,
                              std::function<void()> onFinished);

    Panel* ParentPanel() const;

    // All panels of these layers, drawn into the list.
    static void DrawAll(DrawList& list, uint32_t layerMask);
    // The place of the panel that this object is in.
    static DrawOrder OrderAround(const Transform& transform);
    // Whether `a` lies above `b`.
    static bool IsAbove(const Panel& a, const Panel& b);

    static inline int refilledWidgets = 0;   // since the program started

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnFieldsWritten() override { AlphaChanged(); }

protected:
    void TakeAnchoredBox(const Rect& box) override;

private:
    friend class Widget;
    const Panel* OrderBase() const;
    void Add(Widget& widget);
    void Remove(Widget& widget);
    void Number(const Transform& from, int& next);   // places in the hierarchy, up to the panels below
    void Sort();
    void Update();
    // False when it belongs to another batch now.
    bool Update(Widget& widget, PanelBatch& batch, bool windowMoved);
    bool UpdatePose(Widget& widget) const;
    void Place(PanelBatch& batch);
    bool Shows(const Widget& widget) const;
    bool Shows(const Widget& widget, const Mat4& toPanel) const;
    void Draw(DrawList& list);

    float alpha = 1;
    Vec4 clipRange{0, 0, 300, 200};
    Vec2 clipOffset{0};
    std::vector<Widget*> widgets;   // in drawing order once sorted
    bool unsorted = false;
    std::vector<std::unique_ptr<PanelBatch>> batches;
    Clip clip;
    Rect windowSeen;
    uint32_t interfaceSeen = 0;
    mutable Ref<Panel> parentPanel;
    mutable uint32_t hierarchySeen = 0;
};

// Whether `a` comes after `b` in the hierarchy, and so is drawn over it when nothing else decides.
bool ComesAfter(const Transform& a, const Transform& b);
