#pragma once
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"

class ParticleSystem;
struct KOStarArgs;

// A star that flies in a bow from a unit to a place of the HUD.
class CmpKOStar : public KivCmp {
public:
    // `args` belong to the tuning; without them the star just stands there. `end` lies in the interface's world.
    static Ref<CmpKOStar> Spawn(const KOStarArgs* args, const Ref<Transform>& worldParent, Vec2 end,
                                std::function<void()> onDeath);
    void Destroy() override;

private:
    Routine FlyToCR(const KOStarArgs* args, Ref<Transform> worldParent, Vec2 end);

    Ref<ParticleSystem> KOTracer_ParticleSystem;
    std::function<void()> onDeath;
    RoutineHandle flight;
};
