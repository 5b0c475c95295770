#pragma once
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"
#include <optional>

class Label;
class Sprite;
class UnitAvatar;
struct BarColors;

// Base of what stands on the field and can be hurt without being a unit, as the dummies of the scripted battle.
class HpBarDummy : public Component {
public:
    float health = 0, hpPercent = 1, lastHpPercent = 1;
};

// The health over a troop or hero, with its level. A hurt unit shows it; a second, smaller bar counts down what a
// status effect has left.
class CmpHpBar : public KivCmp {
public:
    static Ref<CmpHpBar> Spawn(const Ref<Transform>& parent);
    void SetUnit(const Ref<UnitAvatar>& unit);
    void SetTutorialUnit(const Ref<HpBarDummy>& dummy);
    void Tick(float dt);
    void TickTutorial(float dt);
    void SetArmorTime(float ratio);   // time left, 0 to 1
    void SetHpBarDepth(int& next);    // above all bars that had it before
    void ShowSelected(bool show);     // pops up each time
    void Destroy() override;

private:
    void Follow(const BarColors& newColors, float healthPercent, float health, bool isHero);
    void RefreshBar(float dt, float percent, float& lastPercent, float health,
                    std::optional<float> behindTarget);
    void ShowDamage(float damage);
    void TickArmorTime(float dt);
    Color Pulse(Color color, Color towards) const;

    Ref<Widget> HpBar_Widget;
    Ref<Sprite> Bg_Sprite, BehindFill_Sprite, Fill_Sprite, LevelBG_Sprite, ArmorTimeFill_Sprite;
    Ref<Label> Rank_Label;
    Ref<Transform> Crown_Transform, Selected_Transform;
    Ref<Widget> ArmorTime_Widget;

    Ref<UnitAvatar> unit;
    Ref<HpBarDummy> tutorialUnit;
    const BarColors* colors = nullptr;   // of the tuning, which stays
    float lastHPPercent = 1, lastHp = 0, depleteBarV = 0, accumTime = 0;
    float showingArmorRatio = 0, hideArmorWait = 0;
    Vec3 armorTimeV{0};
    RoutineHandle shake;
};
