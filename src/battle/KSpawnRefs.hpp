#pragma once
#include "engine/core/Curve.hpp"
#include "engine/scene/Component.hpp"

class MeshRenderer;
class ParticleSystem;
class SkeletonAnimation;
class SpriteRenderer;
enum class eSoundFXType;

enum class eSpawnPosType { AtOwner, AtBonePos, AtBonePosAndRot, AtEngineXOwnerZ, AtEngineZOwnerX };

enum class eSpawnFlags {
    Nothing = 0,
    IsAttached = 1,   // goes with its owner
    LivesIfOwnerDies = 2,
    FaceOwnerEngine = 4,   // looks where the castle of its side looks
    KilledIfAnimChanges = 8
};
constexpr eSpawnFlags operator|(eSpawnFlags a, eSpawnFlags b) { return eSpawnFlags(int(a) | int(b)); }
constexpr bool HasAny(eSpawnFlags flags, eSpawnFlags some) { return int(flags) & int(some); }

// How an effect comes, stays and goes.
struct KSpawnParams {
    eSpawnPosType posType = eSpawnPosType::AtOwner;
    eSpawnFlags flags = eSpawnFlags::Nothing;
    std::string attachmentBone;   // of the owner's skeleton
    Vec3 offset{0};               // from the owner's place; not at bones and castles
    float lifetime = 0;           // seconds; 0: until somebody ends it
    int maxSpawns = 0;            // of one owner at once; 0: any number
    eSoundFXType spawnSFX{}, despawnSFX{};
    float scaleDuration = 0;   // seconds from the first scale to the second one; 0: always 1
    Vec3 scaleFrom{1}, scaleTo{1};
    Curve scaleCurve;
    float fadeDuration = 0;   // seconds in which it fades at its end

    bool Has(eSpawnFlags flag) const { return HasAny(flags, flag); }
    bool IsAtBone() const {
        return posType == eSpawnPosType::AtBonePos || posType == eSpawnPosType::AtBonePosAndRot;
    }
};

// A moving drawing of an effect: it begins, goes on, and ends with an animation each, where it has them.
class KSpawnRiridAriv : public Component {
public:
    enum class eState { PlayingStart, PlayingIdle, PlayingEnd, Finished, Manual };

    std::string startAnim, idleAnim, endAnim;
    std::string finalIdleAnim;   // of this showing
    eState state = eState::PlayingStart;
    float timer = 0;   // seconds until the animation ends

    Vec3 startingLocalPos{0};   // in the template
    Ref<SkeletonAnimation> skeleton;
    void OnCreated() override;
};

// A surface whose texture flows.
class KSpawnMeshAnim : public Component {
public:
    Vec2 animSpeed{0.15f, 0};   // textures per second
    float scrollTime = 0;

    Ref<MeshRenderer> renderer;
    void OnCreated() override;
};

// On the root of every effect's template. What it consists of is found when it is first made; orders are those in the
// template, counted from the order of the owner.
class KSpawnRefs : public Component {
public:
    template <class T> struct Part {
        Ref<T> part;
        int startingOrder;
        ColorRange startingColor;
    };
    KSpawnParams params;

    std::vector<Part<KSpawnRiridAriv>> riridArivs;
    std::vector<Part<KSpawnMeshAnim>> meshAnims;
    std::vector<Part<SpriteRenderer>> sprites;
    std::vector<Part<ParticleSystem>> particles;

    void OnCreated() override;
    void Reset();   // to the template's colours, which the last showing may have changed
    void SetSortOrder(int ownerOrder);
    void SetColor(Color color);
    void SetColorAt(Color color, size_t index);
    void SetAlpha(float alpha);

private:
    template <class T> void Find(std::vector<Part<T>>& parts);
};
