#pragma once
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"

class Label;
class Sprite;
struct DamageNumberConfig;

// A number that pops up over a unit, grows, rises and fades. The greater the amount, the more it makes of itself.
class CmpDamage : public KivCmp {
public:
    static void ShowDamage(const Ref<Transform>& unit, float amount, bool ours);
    static void ShowHealed(const Ref<Transform>& unit, float amount, bool ours);
    static void ShowMana(const Ref<Transform>& unit, float amount);   // in halves
    static void CleanupAllCurrent();
    void Destroy() override;

    Ref<Widget> CmpDamage_Widget;
    Ref<Label> amount_Label;
    Ref<Sprite> Icon_Sprite;

private:
    static void Show(const Ref<Transform>& unit, const DamageNumberConfig& config, float amount, bool ours,
                     const char* prefix);
    Routine ShowNumberEffectCR(Ref<Transform> unit, const DamageNumberConfig& config, float size);

    static inline std::vector<Ref<CmpDamage>> currentCmps;
    RoutineHandle effect;
};
