#pragma once
#include "definitions/SharedEnums.hpp"
#include "engine/core/Curve.hpp"
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class Atlas;
class CmpParticleEffect;
class ParticleSystem;
class Sprite;
class TrailRenderer;
struct ChestPipArgs;

// A small picture that flies from where a reward was shown to where it is counted. While one lives the hub is busy.
class CmpChestPip : public KivCmp {
public:
    struct Flight {
        Ref<Transform> worldParent;   // where it starts
        bool useUIWorldPos = true;    // false: that lies in the world, as a unit or the chest does
        Vec2 end{0};
        Ref<Transform> endTransform;   // followed, in place of `end`
        Gradient gradient;             // of its tail and its glow
        std::string icon;              // empty: a spark
        Ptr<Atlas> atlas;              // none: whichever has it
        Color iconColor;
        std::function<void()> onDeath;   // on arrival; never when it is destroyed before
        float pathTime = -1;             // -1: as the tuning says
        float scaleMult = 1, timeMult = 1;
        int index = 0;   // within its burst: later ones lie above
        eRarityType tailEffectRarity = eRarityType::Null;
        bool ignoreFollowParent = false, ignoreSpawnOffset = false;
    };
    static inline std::vector<Ref<CmpChestPip>> currentChestPips;

    // The arguments belong to the tuning, which stays.
    static Ref<CmpChestPip> Spawn(const ChestPipArgs& args, Flight flight);
    static void DestroyAll();   // none of them arrives
    void Destroy() override;

protected:
    void OnFirstSpawn() override;

private:
    void Dress();
    void AddTailEffect();
    Vec2 StartPoint() const;
    Vec2 EndPoint() const;
    Routine LiveCR();
    Routine FlyToCR(Vec2 start, bool follows);
    Routine PopOutCR();

    Ref<Sprite> MiniIcon_Sprite, MiniIconBG_Sprite;
    Ref<Widget> Body_Widget;
    Ref<TrailRenderer> KOTracer_TrailRenderer;
    Ref<ParticleSystem> Tracer_ParticleSystem;
    const ChestPipArgs* args = nullptr;
    Flight flight;
    float startWidth = 0;   // of the template's trail
    Ref<CmpParticleEffect> tailEffect;
    RoutineHandle lifeCR;
};
