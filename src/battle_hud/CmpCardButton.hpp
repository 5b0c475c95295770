#pragma once
#include "net/match/MatchUpdate.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;

// One of the three cards in hand. What is still missing of its mana lies dark over the picture.
class CmpCardButton : public KivCmp {
public:
    static Ref<CmpCardButton> Spawn(const Ref<Transform>& parent, std::function<void()> onClick);
    void Refresh(const MatchUpdate::PlayerInfo::CardSpawnData& card, float mana, bool isChosen);

    Ref<Sprite> CmpCardButton_Sprite, Picture_Sprite, Class_Sprite, Missing_Sprite;
    Ref<Transform> Glow_Transform;
    Ref<Label> ManaLabel_Label;
    Ref<KivButton> CmpCardButton_KivButton;

private:
    int shownCard = -1, shownUse = -1;
    int cost = 0;
};
