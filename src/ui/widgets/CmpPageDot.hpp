#pragma once
#include "engine/core/Math.hpp"
#include "ui/KivCmp.hpp"

class Sprite;

// One of the dots that tell which of several pages is shown.
class CmpPageDot : public KivCmp {
public:
    static Ref<CmpPageDot> Spawn(const Ref<Transform>& parent, Color selected, Color notSelected);
    void SetSelected(bool status);
    bool IsSelected() const { return isSelected; }

    Ref<Sprite> pageIcon_Sprite;

private:
    Color selected, notSelected;
    bool isSelected = false;
};
