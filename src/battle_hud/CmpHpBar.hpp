#pragma once
#include "ui/KivCmp.hpp"

class Label;
class Sprite;
class UnitAvatar;

// Health and level above a unit. At full health troops show none.
class CmpHpBar : public KivCmp {
public:
    static Ref<CmpHpBar> Spawn(const Ref<Transform>& parent, const UnitAvatar& unit, int level);
    void Follow(const UnitAvatar& unit);

    Ref<Sprite> Fill_Sprite, LevelTag_Sprite;
    Ref<Label> LevelLabel_Label;
    Ref<Transform> Crown_Transform;
};
