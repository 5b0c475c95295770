#pragma once
#include "core/RoutineHost.hpp"
#include <optional>

class Widget;

// Fades a widget in and out. What lies on it can only be touched while it is shown.
class ToggleWidget {
public:
    explicit ToggleWidget(const Ref<Widget>& widget);   // hidden at first
    void Toggle(bool show, float seconds);

private:
    Ref<Widget> widget;
    std::optional<bool> shown;
    RoutineHandle fade;
};
