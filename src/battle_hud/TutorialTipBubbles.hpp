#pragma once
#include "engine/scene/Component.hpp"

class Animator;
class Widget;

struct TutoralBattleTipBubbleData {
    Ref<Widget> bubbleWidget;   // with an animator that has the states "TutorialIn" and "TutorialOut"
    float delay = 0;            // seconds after which the next one comes without a tap

    Ref<Animator> GetAnimator() const;
};

struct TutorialBattleTipBubbles {
    std::vector<TutoralBattleTipBubbleData> tipBubbles;
};

// Explains the HUD before the first battles, one bubble after the other. A tap after the last one lets the fight begin.
class TutorialTipBubbles : public Component {
public:
    std::vector<TutorialBattleTipBubbles> tutorialTipBubbles;   // by the number of the battle

    void OnCreated() override;
    void Show(int battle);   // one without a set has no bubbles, and goes on at once
    void HideTutorialTipBubbles();
    void HideAtOnce();
    void Tick();
    bool IsShowing() const { return bool(current); }

private:
    Routine ShowTutorialBattleTipBubblesCR();
    Routine HideTutorialBattleTipBubblesCR();

    Ref<Widget> TutorialTipBG_Widget;
    Ref<Transform> TutorialTapToContinue_Transform;

    const TutorialBattleTipBubbles* current = nullptr;
    float originalBgAlpha = 1;
    bool clickedForNextBubble = false;
    RoutineHandle showCR, hideCR;
};
