#pragma once
#include "core/RoutineHost.hpp"

class Label;
class Sprite;

// A bar with a label "current/maximum" that can count up to a new value. A maximum of 0 counts as reached.
class CountingBar : public Component {
public:
    Ref<Sprite> fill;
    Ref<Label> label;

    void Set(int current, int maximum);   // at once; ends a count
    // onStep is called with each number that appears. A count that is replaced ends without onFinished.
    void CountTo(int final, float seconds, std::function<void(int value)> onStep = nullptr,
                 std::function<void()> onFinished = nullptr);
    int Current() const { return current; }

    void OnDisabled() override { Set(current, maximum); }

private:
    void Show(float value);

    int current = 0, maximum = 0;
    RoutineHandle counting;
};
