#pragma once
#include "ui/KivCmp.hpp"

class KivButton;
class Sprite;

// One of the things that a player can say in a battle.
class CmpEmoteButton : public KivCmp {
public:
    static Ref<CmpEmoteButton> Spawn(const Ref<Transform>& parent) {
        return ObjFromPrefab<CmpEmoteButton>(parent);
    }
    void SetContent(int emoteId);   // -1: an empty place
    void SetButtonFunctionality(bool enabled);

private:
    void OnFirstSpawn() override { SetButtonFunctionality(true); }
    void EmoteClick() const;

    Ref<Sprite> Sprite_Sprite;
    Ref<KivButton> Sprite_KivButton;
    int emoteId = -1;
};
