#pragma once
#include "ui/KivCmp.hpp"

class KivButton;
class Sprite;

// One of the things that a player can say in a battle.
class CmpEmoteButton : public KivCmp {
public:
    static Ref<CmpEmoteButton> Spawn(const Ref<Transform>& parent, std::function<void(int emoteId)> onClick);
    void SetContent(int emoteId);   // -1: an empty place

    Ref<Sprite> Icon_Sprite;
    Ref<KivButton> CmpEmoteButton_KivButton;

private:
    int emoteId = -1;
};
