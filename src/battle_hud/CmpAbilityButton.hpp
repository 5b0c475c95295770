#pragma once
#include "battle/RuvududoPlayerData.hpp"
#include "definitions/AbilityDef.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;

// One of the hero's abilities, with the seconds until it can be used again.
class CmpAbilityButton : public KivCmp {
public:
    static Ref<CmpAbilityButton> Spawn(const Ref<Transform>& parent, int slot);
    void Tick(const RuvududoAbilityButtonData& ability);
    void Clicked();

    Ref<Sprite> CmpAbilityButton_Sprite, Icon_Sprite, Cooldown_Sprite;
    Ref<Label> CooldownLabel_Label;
    Ref<KivButton> CmpAbilityButton_KivButton;

private:
    Ptr<AbilityDef> def;
    int slot = 0;
    bool canUse = false, wasOnCooldown = false;
};
