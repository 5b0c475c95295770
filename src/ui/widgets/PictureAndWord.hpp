#pragma once
#include "engine/scene/Component.hpp"

class Label;
class Sprite;

// Puts a text, and the picture before it if that is shown, in the middle of their parent together.
void CenterTogether(const Ref<Sprite>& picture, const Ref<Label>& text, float gap = 4);

// Keeps a button's picture and word together in its middle, however long the word is in the player's language.
class PictureAndWord : public Component {
public:
    Ref<Sprite> picture;
    Ref<Label> word;
    Ref<Transform> mark;   // lies over the picture; not every button has one

    void LateUpdate() override;

private:
    float centeredWidth = -1;   // of the word
};
