/*
 * Declares a row that Spawn makes and SetContent then fills, as often as the ability to be shown
 * changes.
 */
#pragma once
#include "ui/KivCmp.hpp"

class AbilityDef;
class Label;
class Sprite;

// One ability of a hero, 420 x 88.
class CmpBundleAbility : public KivCmp {
public:
    static Ref<CmpBundleAbility> Spawn(const Ref<Transform>& parent);
    void SetContent(const AbilityDef& ability);

private:
    Ref<Sprite> Icon_Sprite;
    Ref<Label> AbilityTitleLabel_Label, AbilityDescriptionLabel_Label;
};
