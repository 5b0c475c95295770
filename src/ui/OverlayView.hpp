#pragma once
#include <functional>

enum class OverlayElementType : int;

// What the overlay showed, and what its back button did: for who takes it over, and gives it back.
struct OverlayView {
    OverlayElementType mask{};
    std::function<void()> backAction;

    void Take();
    void Restore();   // drops the action, which may hold a screen
};
