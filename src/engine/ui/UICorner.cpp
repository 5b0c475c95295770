/*
 * Puts its object at x and y times half the screen size, keeping z, and again when that size
 * changes: 1 and -1 on 1280 x 720 give (640, -360).
 */
#include "engine/ui/UICorner.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/UIRoot.hpp"

KV_RECORD(UICorner, Component, x, y)

void UICorner::Place() {
    if (!UIRoot::current) return;
    sizeSeen = UIRoot::current->ScreenSize();
    transform->SetLocalPosition(
        {float(x) * sizeSeen.x / 2, float(y) * sizeSeen.y / 2, transform->LocalPosition().z});
}

void UICorner::Update() {
    if (UIRoot::current && UIRoot::current->ScreenSize() != sizeSeen) Place();
}
