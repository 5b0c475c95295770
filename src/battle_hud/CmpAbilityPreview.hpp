/*
 * Declares a small panel for one ability, filled by SetContent and highlighted on demand by
 * ShowEffect.
 */
#pragma once
#include "ui/KivCmp.hpp"

class AbilityDef;
class Label;
class Sprite;

// Tells what an ability does.
class CmpAbilityPreview : public KivCmp {
public:
    static Ref<CmpAbilityPreview> Spawn(const Ref<Transform>& parent) {
        return ObjFromPrefab<CmpAbilityPreview>(parent);
    }
    void SetContent(const AbilityDef& ability, bool isUltimate);
    void ShowEffect();

    // Kept for users of the preview; its own look doesn't depend on it.
    bool isUltimate = false;

private:
    Ref<Sprite> Icon_Sprite;
    Ref<Label> AbilityTitle_Label, AbilityDescription_Label;
};
