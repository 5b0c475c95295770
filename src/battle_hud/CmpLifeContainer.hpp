#pragma once
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"

class Grid;
class Sprite;
class UILiveEffect;

// One life of a hero, as a heart.
class CmpLifeContainer : public KivCmp {
public:
    static Ref<CmpLifeContainer> Spawn(const Ref<Transform>& parent, bool isEnemy);
    // As many as a hero has at the start, in the place of those in `hearts`.
    static void SpawnRow(std::vector<Ref<CmpLifeContainer>>& hearts, Grid& grid, bool isEnemy);

    void SetActive(bool active, bool playActiveEffect);   // the effect: it shakes and shatters
    void SetPulsing(bool on);                             // a lost one stays still
    void Destroy() override;

private:
    void ShowColor();

    Ref<Sprite> CmpLifeContainerInner_Sprite;
    Ref<UILiveEffect> CmpLifeContainerInner_UILiveEffect;
    bool active = true, isEnemy = false;
    RoutineHandle shake;
};
