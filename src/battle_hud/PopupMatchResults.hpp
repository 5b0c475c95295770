#pragma once
#include "ui/PopupWindow.hpp"

class KivButton;
class Label;

// Who won, and what it brought.
class PopupMatchResults : public PopupWindow {
public:
    void OnCreated() override;
    void Init() override;

    Ref<Label> titleLabel_Label, scoreLabel_Label, trophiesLabel_Label, coinsLabel_Label;
    Ref<KivButton> continueButton_KivButton;
};
