#pragma once
#include "net/match/MatchUpdate.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;

// One of the hero's three abilities, with the seconds until it can be used again.
class CmpAbilityButton : public KivCmp {
public:
    static Ref<CmpAbilityButton> Spawn(const Ref<Transform>& parent, std::function<void()> onClick);
    void Refresh(const MatchUpdate::PlayerInfo::RuvududoAbilityData& ability);

    Ref<Sprite> CmpAbilityButton_Sprite, Icon_Sprite;
    Ref<Label> CooldownLabel_Label;
    Ref<KivButton> CmpAbilityButton_KivButton;
};
