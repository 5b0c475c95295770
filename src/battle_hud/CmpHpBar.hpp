#pragma once
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"

class Label;
class Sprite;
class UnitAvatar;
struct BarColors;

// The health over a troop or hero, with its level. A hurt unit shows it; a second, smaller bar counts down what a
// status effect has left.
class CmpHpBar : public KivCmp {
public:
    static Ref<CmpHpBar> Spawn(const Ref<Transform>& parent, const Ref<UnitAvatar>& unit);
    void Tick(float dt);
    void SetArmorTime(float timeLeft);   // 0 to 1
    void SetHpBarDepth(int& next);       // above all bars that had it before
    void Destroy() override;

    Ref<Widget> CmpHpBar_Widget;
    Ref<Sprite> BehindFill_Sprite, Fill_Sprite, LevelTag_Sprite, ArmorTimeFill_Sprite;
    Ref<Label> LevelLabel_Label;
    Ref<Transform> ArmorTime_Transform, Crown_Transform;

private:
    void ShowDamage(float damage);

    Ref<UnitAvatar> unit;
    float lastHp = 0, behindVelocity = 0, accumTime = 0;
    float armorTime = 0, hideArmorWait = 0;
    RoutineHandle highlight;
};
