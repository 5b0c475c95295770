/*
 * Turns the configured sizes into the screen's height in units and scales its transform so that
 * this height spans 2 world units. When the size changes, it also broadcasts the message that
 * makes anchored rectangles place themselves again.
 */
#include "engine/ui/UIRoot.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(UIRoot, UIRect, manualWidth, manualHeight, fitWidth, fitHeight)

float UIRoot::ActiveHeight() const {
    const float byHeight = float(manualHeight), byWidth = float(manualWidth) / Screen::Aspect();
    // With 1280 x 720 on an aspect of 1.6 the width asks for 800 units: fitting both gives 800,
    // fitting neither 720.
    if (fitWidth && fitHeight) return std::max(byHeight, byWidth);
    if (fitHeight) return byHeight;
    if (fitWidth) return byWidth;
    return std::min(byHeight, byWidth);
}

Vec2 UIRoot::ScreenSize() const { return {ActiveHeight() * Screen::Aspect(), ActiveHeight()}; }

Rect UIRoot::LocalBox() const {
    const Vec2 size = ScreenSize();
    return {-size.x / 2, -size.y / 2, size.x, size.y};
}

void UIRoot::OnEnabled() {
    UIRect::OnEnabled();
    current = this;
    Update();
}

void UIRoot::Update() {
    const Vec2 size = ScreenSize();
    if (size == sizeSeen) return;
    sizeSeen = size;
    transform->SetLocalScale(Vec3(2 / size.y));
    object->Broadcast("UpdateAnchors");
}
