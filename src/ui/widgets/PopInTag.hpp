#pragma once
#include "core/RoutineHost.hpp"

// A small tag such as "New!" that jumps onto what it marks.
class PopInTag : public Component {
public:
    void PopIn(float delay = 0);
    void Hide();

private:
    RoutineHandle popping;
};
