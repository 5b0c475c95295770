#pragma once
#include "engine/scene/Component.hpp"

class KivButton;

// Opens each of the generic popups, for UI/Kit/Popups.
class PopupGallery : public Component {
public:
    Ref<KivButton> twoInARow, locked, question, card, purchase;

    void OnStarted() override;
};
