#pragma once
#include "engine/ui/UIRect.hpp"

// Scales the interface so that the screen is 2 world units high and a fixed number of its own units, whatever the
// window. Anchors to it follow the edges of the screen.
class UIRoot : public UIRect {
public:
    int manualWidth = 1280, manualHeight = 720;
    bool fitWidth = false, fitHeight = true;

    static inline Ref<UIRoot> current;
    float ActiveHeight() const;   // of the screen, in units
    Vec2 ScreenSize() const;      // in units, not rounded

    float Alpha() const override { return 1; }
    void SetAlpha(float) override {}
    Rect LocalBox() const override;

    void OnEnabled() override;
    void Update() override;
    int UpdateOrder() const override { return -60; }   // before touches are turned into units

protected:
    void TakeAnchoredBox(const Rect&) override {}

private:
    Vec2 sizeSeen{0};
};
