#pragma once
#include "battle_hud/CmpInputImage.hpp"
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class SkeletonAnimation;
class Sprite;
struct TutorialBattleTips;
struct UITooltipContent;

// What the buttons of cards and abilities have in common: the hint of their key, and for beginners a lock and a
// finger that points at them.
class HudButton : public KivCmp {
public:
    void TutorialInitialize();   // the scripted battle presses the button, not the player
    void TutorialShowPointer(bool show);
    float PointerAlpha() const;
    const Ref<KivButton>& Button() const { return button; }
    virtual void Cleanup();   // at the end of the match
    void Destroy() override;

    CmpInputImage InputCmp;

protected:
    HudButton() = default;

    // `actionName` is that of the input without the number of the slot.
    void Initialize(const Ref<KivButton>& tapped, std::function<void()> onClick, const char* actionName,
                    int slot);
    void ShowLock(bool locked);
    static void SetTooltip(const Ref<SceneObject>& target, const Ref<Widget>& icon, UITooltipContent content);

    Ref<KivButton> button;
    const TutorialBattleTips* tutorialTipData = nullptr;   // of the definitions, which outlast a battle
    float currentTutorialTipTimer = 0;
    int currentTutorialUseCount = 0;
    RoutineHandle tapFingerCR;
    float fingerRest = 0;   // seconds for which tapFingerCR goes on after the finger has gone

private:
    void FTUELockedClick(int slot) const;
    Routine FadePointerCR(float to);
    void SetPointerAlpha(float alpha);

    Ref<SkeletonAnimation> PointerAnim_SkeletonAnimation;
    Ref<Transform> FTUELockedContainer_Transform;
    Ref<KivButton> FTUEAbilitySprite_KivButton;
    Ref<Sprite> ControllerIcon_Sprite;
    Ref<Label> KeyboardKey_Label;
    int pointerEvents = 0;
};
