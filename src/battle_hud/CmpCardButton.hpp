#pragma once
#include "battle/RuvududoPlayerData.hpp"
#include "core/RoutineHost.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SpellDef.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;

// One of the three cards in hand. What is still missing of its mana lies dark over the picture. A tap plays it, or says
// that it is to be played as soon as it can be; a spell that has to be aimed waits for a place on the field. Once the
// server agrees the card counts down to its troop and makes room for the next one.
class CmpCardButton : public KivCmp {
public:
    static Ref<CmpCardButton> Spawn(const Ref<Transform>& parent, int slot);
    void Tick(const MorvaneCardButtonData& newData);
    void Summon();
    void UnQueue() { isQueued = false; }
    void Summoned();   // the server has agreed
    void Destroy() override;

    Ref<Sprite> Frame_Sprite, Picture_Sprite, Class_Sprite, Missing_Sprite;
    Ref<Transform> MoveContainer_Transform, Glow_Transform, Mana_Transform, CancelIcon_Transform;
    Ref<Label> ManaLabel_Label, CountDownLabel_Label;
    Ref<KivButton> Frame_KivButton;

private:
    void ShowCard();
    bool IsAimed() const;
    Routine SummonCR();

    MorvaneCardButtonData data;
    Ptr<CardDef> def;
    Ptr<SpellDef> spell;
    int slot = 0;
    int shownUse = -1;
    bool isQueued = false;
    RoutineHandle summonCR;
};
