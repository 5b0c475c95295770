#pragma once
#include "engine/core/Object.hpp"
#include "engine/core/Routine.hpp"
#include <functional>
#include <string_view>

class KivButton;
class Transform;

// One of the store's tabs, made of the snippet StoreTab. The selected one stands higher.
class StoreNavigationButton {
public:
    void Bind(const Ref<Transform>& tab, std::function<void()> onClick);   // not called while it moves
    void SetIcon(std::string_view sprite);
    void Show(bool show);
    void ShowNewMark(bool show);
    void Select(bool select);

private:
    Ref<Transform> place;   // in the row
    Ref<KivButton> button;
    RoutineHandle movement;
    bool selected = false;
};
