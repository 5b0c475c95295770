#pragma once
#include "ui/KivCmp.hpp"

class EmoteDef;
class Sprite;
class UnitAvatar;

// What a player says without words, in a bubble over the hero.
class CmpEmote : public KivCmp {
public:
    static Ref<CmpEmote> Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpEmote>(parent); }
    void SetContent(const EmoteDef& emote, const Ref<UnitAvatar>& hero);
    void Tick(float dt);

    Ref<Sprite> Icon_Sprite;
    Ref<Transform> PrimaryEmojiFrame_Transform;

private:
    void Follow();
    Ref<UnitAvatar> hero;   // without it the bubble stays where it was
    float timeLeft = 0;
};
