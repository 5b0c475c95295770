#pragma once
#include "ui/KivCmp.hpp"

class CardDef;
class Label;
class Sprite;
class UILiveEffect;

// How many copies of a card the player has, of those that its next level needs. 120 x 24; scale it for more.
class CmpUnitProgressBar : public KivCmp {
public:
    struct Content {
        int level = 0;   // 0 is not shown
        int progress = 0, reqProgress = 0;
        bool maxed = false;
        bool useAlternateLevel = false;   // the level above the bar in place of at its left end
        int addedProgress = 0;            // by a reward
    };
    // Of the player's card, wildcards counted; one that is not owned stands at level 1 without copies.
    static Content ContentFor(const CardDef& card, int addedProgress = 0);

    static Ref<CmpUnitProgressBar> Spawn(const Ref<Transform>& parent);
    void SetContent(const Content& content);
    void SetEmpty();
    void SetToCurrent();
    RoutineHandle FillEffect(float fillTime, int fullSound = 0);   // by the added copies
    void StopFilling();

private:
    void ShowCount(float count, float filled);

    Ref<Label> progressText_Label, levelLabel_Label, levelLabelAlt_Label;
    Ref<Transform> Level_Transform, AlternateLevel_Transform, MaxLevelContainer_Transform;
    Ref<Sprite> progressFilling_Sprite;
    Ref<UILiveEffect> progressFilling_UILiveEffect;
    int progress = 0, reqProgress = 0;
    float finalProgress = 0;
    RoutineHandle fillCR;
};
