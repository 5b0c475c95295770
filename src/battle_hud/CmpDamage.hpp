#pragma once
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"

class Label;

// A number that pops up where something was hit, rises and fades.
class CmpDamage : public KivCmp {
public:
    static void Show(const Ref<Transform>& parent, Vec3 uiPosition, int damage);
    Ref<Label> CmpDamage_Label;

private:
    Routine RiseCR(Vec3 from);
};
