#pragma once
#include "engine/scene/Component.hpp"

class Widget;

enum class eSliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// A value from 0 to 1 that the finger sets on a track.
class Slider : public Component {
public:
    eSliderDirection direction = eSliderDirection::LeftToRight;
    Ref<Widget> foreground;   // its size shows the value
    Ref<Transform> thumb;
    int steps = 0;   // 0: any value
    std::function<void()> onChange;
    std::function<void()> onDragFinished;   // the finger has let go
    static inline Ref<Slider> current;      // the one whose onChange is running

    float Value() const { return value; }
    void SetValue(float newValue, bool notify = true);

    void OnStarted() override { Show(); }
    void OnPressed(bool down) override;
    void OnDragged(Vec2 delta) override;

protected:
    virtual void Show();   // the value, on the parts
    bool IsHorizontal() const { return direction <= eSliderDirection::RightToLeft; }
    bool IsInverted() const { return int(direction) % 2 == 1; }
    virtual float ValueAt(Vec2 share) const;   // of a touch, as a share of the track

private:
    void FollowFinger();
    float value = 1;
};

// A slider whose foreground is as long as the share of the content that can be seen.
class ScrollBar : public Slider {
public:
    void SetBarSize(float share);

protected:
    void Show() override;
    float ValueAt(Vec2 share) const override;

private:
    float barSize = 1;
};
