#pragma once
#include "engine/core/Curve.hpp"
#include "tutorial/PopupTipContent.hpp"
#include "ui/OverlayView.hpp"
#include "ui/UIBase.hpp"

class KivButton;
class Label;
class SkeletonAnimation;
class Sprite;
class UIKivTypeWriter;

// A short tour of the screen below: a hole in the dark moves from one thing to the next, and a dialog beside it tells
// what that is. Its content is a PopupTipContent; TipTours has those that are shown once.
class PopupTip : public UIBase {
public:
    float centerOnTime = 0.5f, nextScaleIn = 0.3f, nextScaleOut = 0.175f;   // seconds

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    bool CanCloseWithEscape() override { return false; }
    void Tick(float dt) override;
    void OnScreenSizeChange() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    PopupTipStage& Stage() { return curContent->stages[size_t(currentStageIndex)]; }
    bool HasCutout();
    Bounds Target();   // these boxes and points lie in the popup's own space
    void SetCurrentStage();
    void SetCurrentDestinations();
    void SetCutout(const Bounds& box);
    Routine TweenCR(std::function<void(float)> show, float seconds);
    Routine MoveCutoutCR(Bounds from, Bounds to, float seconds);
    Routine MoveDialogCR(Vec2 from, Vec2 to);
    Routine MoveBoundsCR(bool opening);
    Routine NextStageCR();
    void SetText(int index);
    Routine TypewritterFinishedCR();
    Routine FingerCR();
    void FadePointer();
    Routine FollowTargetCR();
    void NextTip();

    Ref<Panel> ClipPanel_Panel;
    Ref<Sprite> CutoutRing_Sprite, TipIcon_Sprite;
    Ref<Transform> IconContainer_Transform, NextContainer_Transform, PointerContainer_Transform;
    Ref<Label> TitleLabel_Label, DescLabel_Label, NextLabel_Label;
    Ref<UIKivTypeWriter> DescLabel_UIKivTypeWriter;
    Ref<SkeletonAnimation> Pointer_SkeletonAnimation;
    Ref<KivButton> TapButton_KivButton;

    Ptr<PopupTipContent> curContent;
    Bounds cutout;
    Vec2 dialogStart{0}, dialogEnd{0};
    int currentStageIndex = 0, currentIndex = 0;
    bool finishedTyping = false, finishedSettingStage = false, tappedButton = false;
    float speedMult = 1;
    OverlayView overlayBefore;
    RoutineHandle sweepCR, buttonCR, followCR;
};
