#pragma once
#include "battle/ISpawnOwner.hpp"
#include "battle/KSpawnRefs.hpp"
#include "definitions/SpawnTypes.hpp"
#include "engine/core/Ptr.hpp"
#include <optional>

enum class eSpawnState { Dead, Alive, Dying };

// One effect that is shown, or was: whoever holds it can see by its state.
struct KSpawnItem {
    eSpawnType type = eSpawnType::None;
    eSpawnState state = eSpawnState::Dead;
    Ref<KSpawnRefs> refs;
    KSpawnParams params;
    Ref<ISpawnOwner> owner;
    int ownerId = 0;   // 0: nobody's
    int teamId = -1;
    std::optional<Vec3> tracerEnd;   // where it jumps in its second frame, so that its trail draws a line

    std::string prefabName;
    float timer = 0;   // seconds until it goes, then until it has to be gone
    float scaleT = 0, fadeT = 0;
    float facingX = 1;   // -1: mirrored
    int attachmentBone = -1;
    int frame = 0;
    bool hadValidOwnerAtSpawn = false, ignoreTS = false, infiniteLife = false;

    bool IsValid() const { return bool(refs); }
    std::string ToString() const;
};

struct KSpawnOptions {
    std::optional<bool> useBlue;   // the owner's side when missing
    bool ignoreTS = false;         // keeps its speed in slow motion
    std::optional<Vec3> atPos;     // in place of the owner's
    Ref<Transform> parent;
    std::optional<Color> color;
    std::optional<KSpawnParams> params;   // in place of the template's
    std::string idleAnim;
};

// Shows the short-lived effects of a battle: sparks, explosions, trails, marks on the ground. Each has a template of
// its name in the bundle `fx`; those of the other side end in Red in place of Blue. Their objects are used again.
struct KSpawner {
    using Item = Ptr<KSpawnItem>;   // none when nothing could be shown

    static void Initialize() { isInitialized = true; }    // once the application runs
    static void Tick(float dtScaled, float dtUnscaled);   // once a frame

    static Item Spawn(eSpawnType type, const Ref<ISpawnOwner>& owner = {}, const KSpawnOptions& options = {});

    static void Despawn(const Item& item);   // fades, and lets particles finish their way
    static void DespawnNow(const Item& item);
    // None, 0 and Nothing leave that open.
    static void DespawnAll(eSpawnType type = eSpawnType::None, int ownerId = 0,
                           eSpawnFlags hasFlags = eSpawnFlags::Nothing,
                           eSpawnFlags missFlags = eSpawnFlags::Nothing);
    static void DespawnAllNow();
    static void DestroyAll();   // before the game loads itself again

    static void FindBonesAgain(int ownerId);             // its skeleton is another one now
    static Item GetItem(eSpawnType type, int ownerId);   // the oldest one
    // On every part that has it.
    static void PlayAnimation(const Item& item, const std::string& animation, bool loop);
    // Returns its seconds.
    static float PlayAnimEX(const Item& item, size_t index, const std::string& animation, bool loop);
    static void SetColorEX(const Item& item, Color value);
    static void SetColorAtEX(const Item& item, Color value, size_t index);
    static void SetAlphaEX(const Item& item, float value);

    static bool CanSpawn();
    static std::string GetPrefabName(eSpawnType type, bool useBlue);

private:
    static Item TakeSurplus(const std::string& prefabName, int ownerId);

    static inline bool isInitialized = false;
    static inline std::vector<Item> active;   // oldest first
};
