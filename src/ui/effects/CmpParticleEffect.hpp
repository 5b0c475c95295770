#pragma once
#include "engine/core/Math.hpp"
#include "ui/KivCmp.hpp"

class ParticleSystem;
struct ParticleEffectArgs;

// Particles above the widgets of the interface. It goes when its last particle has gone.
class CmpParticleEffect : public KivCmp {
public:
    struct Options {
        bool infiniteLife = false;         // until TurnOffLooping or Destroy
        std::function<bool()> isVisible;   // asked every frame
        std::function<void()> onDeath;
        int sortingOrder = -1;   // for effects that are sorted as a group
    };
    static Ref<CmpParticleEffect> Spawn(const ParticleEffectArgs& args, Vec2 worldPos, Options options);
    static Ref<CmpParticleEffect> Spawn(const ParticleEffectArgs& args, Vec2 worldPos) {
        return Spawn(args, worldPos, Options());
    }

    void TurnOffLooping();   // goes with the last particle; what plays once plays to its end
    void SetEffectActive(bool active);
    void Destroy() override;   // at once

    static void TickCurrent();   // once a frame
    static void StaticCleanup();

private:
    void PrepareForUI(const ParticleEffectArgs& args);

    Options options;
    Ref<SceneObject> spawnedInEffect;
    std::vector<Ref<ParticleSystem>> systems;
};
