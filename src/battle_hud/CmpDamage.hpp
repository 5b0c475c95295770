#pragma once
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"
#include <optional>

class Label;
class Sprite;
struct DamageNumberConfig;

// A number that pops up, grows, rises and fades. The greater the amount, the more it makes of itself. Those of a unit
// begin above its health bar, and lean left and right by turns. Each keeps clear of the older ones, of the HUD
// and, where there is room, of all units.
class CmpDamage : public KivCmp {
public:
    struct Options {
        const char* prefix = "";
        Color outlineColor;
        int variation = 1;   // 1: the first colours of the config
        Ref<Transform> followTransform;
        std::optional<Vec3> atPoint;
        bool spawnInUI = false;   // the place is one of the interface already
    };
    // `config` belongs to the tuning; without one the number is left as it is.
    static Ref<CmpDamage> Spawn(const Ref<Transform>& parent, const DamageNumberConfig* config, float amount,
                                const Options& options);
    static void CleanupAllCurrent();
    void Destroy() override;

private:
    void ShowAmount(const DamageNumberConfig& config, float amount, float size, const Options& options);
    Routine ShowNumberEffectCR(const DamageNumberConfig* config, float size, Options options);
    Vec2 WayOutOfCrowd();

    Ref<Widget> CmpDamage_Widget;
    Ref<Label> amount_Label;
    Ref<Sprite> Icon_Sprite;

    static inline std::vector<Ref<CmpDamage>> currentCmps;
    RoutineHandle effect;
    Rect box;            // that it takes at its full size, in its parent
    size_t covers = 0;   // as there is no room beside them: 1 troops, 2 heroes, too
};
