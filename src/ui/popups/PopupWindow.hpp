#pragma once
#include "ui/OverlayElement.hpp"
#include "ui/UIBase.hpp"

class Sprite;

// Base of popups that slide a window in over a darkened screen. What the overlay showed comes back at the end.
class PopupWindow : public UIBase {
public:
    Routine TransInCR() override;
    Routine TransOutCR() override;

    Ref<Sprite> Dim_Sprite;
    Ref<Transform> Window_Transform;

protected:
    OverlayElementType previousMask = OverlayElementType::None;
};
