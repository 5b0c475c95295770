#pragma once
#include "engine/scene/Component.hpp"

class Widget;

// Colours a widget by what the finger does, and passes clicks on.
class Button : public Component {
public:
    Ref<Widget> target;   // the widget on this object when none
    Color normal{1, 1, 1, 1}, pressed{0.72f, 0.72f, 0.72f, 1}, disabled{0.5f, 0.5f, 0.5f, 1};
    std::function<void()> onClick;

    void OnEnabled() override { Show(normal); }
    void OnDisabled() override { Show(disabled); }
    void OnPressed(bool down) override { Show(down ? pressed : normal); }
    void OnClicked() override {
        if (onClick) onClick();
    }

private:
    void Show(Color color);
};
