#pragma once
#include "battle_hud/CmpHpBar.hpp"
#include "engine/core/Ptr.hpp"
#include "net/match/MatchEnums.hpp"

class Material;
class SkeletonAnimation;

// A dummy of the scripted battle. It has no definition and no number: the script lowers its health and tells it to fall.
class TutorialUnit : public HpBarDummy {
public:
    float maxHealth = 0;
    bool deathComplete = false;   // it has fallen and faded

    void SetContent(float newHealth, float newMaxHealth, eUnitFacingDirection facing,
                    const char* idleAnimation);
    Routine SpawnAnimationCR();   // it is invisible before
    void ShowSelectionMarker(bool show);
    void Tick(float dt);
    void PlayDeathAnimationAndEffects(const char* deathAnimation);
    void PlayAnimation(const char* name, bool loop, std::function<void()> onComplete = nullptr);

private:
    Routine FadeCR(float from, float to, float seconds);
    Routine VanishCR();

    Ref<SkeletonAnimation> Visual_SkeletonAnimation;
    Ref<Transform> Target_Transform;
    Ptr<Material> originalMaterial, swapMaterial;
    Ref<CmpHpBar> hpBar;   // none after its death
};
