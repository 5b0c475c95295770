#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"

class CardDef;
class Sprite;

// The snippet CardPicture: a card's frame in its rarity, its drawing, and the stud of the rarest ones.
class CardPicture : public Component {
public:
    Ref<Sprite> frame, picture, stud;
    int pictureSize = 92;

    void Show(const Ptr<CardDef>& card);   // none: a mystery
};
