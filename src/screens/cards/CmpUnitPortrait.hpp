#pragma once
#include "ui/KivCmp.hpp"

class Animator;
class CardPicture;
class KivButton;
class KivLabel;
class Label;
class Sprite;

// A card of a deck, 106 x 136. A tap explains it.
class CmpUnitPortrait : public KivCmp {
public:
    struct Options {
        bool darkenIfUnowned = false;
        bool useTransferArrow = false;   // towards the player's own deck below it
        bool equipped = false;           // the player's deck has it already
        int level = 0;                   // 0 is not shown
        bool tooltip = false;
    };
    int cardDefId = -1;
    bool equipped = false;

    static Ref<CmpUnitPortrait> Spawn(const Ref<Transform>& parent);
    void SetContent(int cardId, Options options);
    void Flash();   // the arrow
    void FlashAndPop();
    Routine PlayTransferAnimationCR();

protected:
    void OnFirstSpawn() override;

private:
    Ref<CardPicture> Card_CardPicture;
    Ref<KivButton> Card_KivButton;
    Ref<KivLabel> LockedLabel_KivLabel;
    Ref<Label> LevelValue_Label;
    Ref<Transform> LevelBG_Transform, IconBorder_Transform;
    Ref<Sprite> IconSprite_Sprite;
    Ref<Animator> Arrow_Animator;
};
