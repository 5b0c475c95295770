/*
 * Declares a HUD button that mirrors shared ability data: after SetContent has bound it, regular
 * Tick calls bring the picture up to date, and taps arrive at Clicked.
 */
#pragma once
#include "battle_hud/HudButton.hpp"
#include "engine/core/Ptr.hpp"

class AbilityDef;
struct RuvududoAbilityButtonData;

// One of the hero's abilities, with the seconds until it can be used again.
class CmpAbilityButton : public HudButton {
public:
    static Ref<CmpAbilityButton> Spawn(const Ref<Transform>& parent) {
        return ObjFromPrefab<CmpAbilityButton>(parent);
    }
    void SetContent(const Ptr<RuvududoAbilityButtonData>& data);
    void Tick(float dt);
    void Clicked();
    void Cleanup() override;

    bool IsTutorialLocked() const { return tutorialLocked; }
    void TutorialActivate();
    void TutorialClicked();
    // Needs the content to be set, and keeps a pointer to the tip data.
    void SetFtueTipData(const TutorialBattleTips& tipData, int battleNumber);
    void TickFtue(float dt);

    // Null until SetContent; Tick and Clicked do nothing without it.
    Ptr<RuvududoAbilityButtonData> abilityButtonData;

private:
    void OnFirstSpawn() override;
    void SetLocked(bool locked);
    void ShowReady(const char* animation);
    void ShowTap();

    Ref<Transform> Container_Transform, Body_Transform;
    Ref<Sprite> AbilitySprite_Sprite, AbilitySpriteDisabled_Sprite, CooldownShade_Sprite;
    Ref<KivButton> Container_KivButton;
    Ref<Label> CooldownLabel_Label;
    Ref<SkeletonAnimation> ButtonAnim_SkeletonAnimation;

    // Null when the id has no definition, which also keeps the button idle.
    Ptr<AbilityDef> abilityDef;
    std::vector<Ref<Widget>> effects;
    // The first remembers the last tick, to notice the moment a cooldown ends.
    bool wasOnCooldown = false, tutorialLocked = false;
};
