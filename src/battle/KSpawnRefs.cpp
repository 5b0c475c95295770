/*
 * Gathers the drawable parts below an effect's root, with their order and colour in the template,
 * and recolours or reorders them together. OnCreated fills the four lists; the later calls walk
 * them and skip parts that are gone. Each kind keeps its colour elsewhere: a skeleton in itself, a
 * mesh in a tint override, a sprite in its own field, particles in their start range. Reset has to
 * come before any new colour, since it writes over all of these.
 */
#include "battle/KSpawnRefs.hpp"
#include "content/audio/SoundTypes.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eSpawnPosType, AtOwner, AtBonePos, AtBonePosAndRot, AtEngineXOwnerZ, AtEngineZOwnerX)
KV_FLAGS(eSpawnFlags, Nothing, IsAttached, LivesIfOwnerDies, FaceOwnerEngine, KilledIfAnimChanges)
KV_RECORD(KSpawnParams, void, posType, flags, attachmentBone, offset, lifetime, maxSpawns, spawnSFX,
          despawnSFX, scaleDuration, scaleFrom, scaleTo, scaleCurve, fadeDuration)
KV_RECORD(KSpawnRiridAriv, Component, startAnim, idleAnim, endAnim)
KV_RECORD(KSpawnMeshAnim, Component, animSpeed)
KV_RECORD(KSpawnRefs, Component, params)

void KSpawnRiridAriv::OnCreated() {
    skeleton = GetComponent<SkeletonAnimation>();
    startingLocalPos = transform->LocalPosition();
}

void KSpawnMeshAnim::OnCreated() { renderer = GetComponent<MeshRenderer>(); }

static ColorRange ColorOf(const SpriteRenderer& part) { return {.color = part.color}; }
static ColorRange ColorOf(const ParticleSystem& part) { return part.startColor; }
// Skeletons and meshes get a default colour here; Reset paints them white and doesn't read it.
static ColorRange ColorOf(const Component&) { return {}; }

template <class T> void KSpawnRefs::Find(std::vector<Part<T>>& parts) {
    parts.clear();
    for (const Ref<T>& part : object->GetComponentsInChildren<T>(true)) {
        const Ref<Renderer> renderer = part->object->template GetComponent<Renderer>();
        parts.push_back({part, renderer ? renderer->SortingOrder() : 0, ColorOf(*part)});
    }
}

void KSpawnRefs::OnCreated() {
    Find(riridArivs);
    Find(meshAnims);
    Find(sprites);
    Find(particles);
}

// Adds the template's order to the owner's: a part of order 2 with an owner at 100 gets 102. It
// starts from the stored order, so calls in every frame don't add up.
void KSpawnRefs::SetSortOrder(int ownerOrder) {
    const auto set = [&](const auto& parts) {
        for (const auto& [part, order, color] : parts)
            if (const auto renderer = part ? part->object->template GetComponent<Renderer>() : nullptr)
                renderer->SetSortingOrder(ownerOrder + order);
    };
    set(riridArivs);
    set(meshAnims);
    set(sprites);
    set(particles);
}

static const int TINT_COLOR_ID = PropertyId("_TintColor");

static void Paint(const Ref<KSpawnRiridAriv>& part, Color color) {
    if (part && part->skeleton && part->skeleton->IsValid()) part->skeleton->GetSkeleton().color = color;
}
static void Paint(const Ref<KSpawnMeshAnim>& part, Color color) {
    if (part && part->renderer) part->renderer->overrides.Set(TINT_COLOR_ID, color);
}
static void Paint(const Ref<SpriteRenderer>& part, Color color) {
    if (part) part->color = color;
}
// One colour replaces the whole start range, which is why Reset puts back the stored range itself.
static void Paint(const Ref<ParticleSystem>& part, Color color) {
    if (part) part->startColor = {.color = color};
}

void KSpawnRefs::Reset() {
    for (const auto& [part, order, color] : riridArivs) Paint(part, Color::WHITE);
    for (const auto& [part, order, color] : sprites) Paint(part, color.color);
    for (const auto& [part, order, color] : particles)
        if (part) part->startColor = color;
    for (const auto& [part, order, color] : meshAnims) {
        Paint(part, Color::WHITE);
        if (part) part->scrollTime = 0;
    }
}

template <class T>
static void PaintAt(const std::vector<KSpawnRefs::Part<T>>& parts, Color color, size_t index) {
    if (index < parts.size()) Paint(parts[index].part, color);
}

// The index counts in each list by itself: 0 colours the first skeleton, mesh, sprite and particle
// system. Shorter lists are passed over.
void KSpawnRefs::SetColorAt(Color color, size_t index) {
    PaintAt(riridArivs, color, index);
    PaintAt(meshAnims, color, index);
    PaintAt(sprites, color, index);
    PaintAt(particles, color, index);
}

void KSpawnRefs::SetColor(Color color) {
    const size_t most = std::max({riridArivs.size(), meshAnims.size(), sprites.size(), particles.size()});
    for (size_t i = 0; i < most; ++i) SetColorAt(color, i);
}

void KSpawnRefs::SetAlpha(float alpha) {
    for (const auto& [part, order, color] : riridArivs)
        if (part && part->skeleton && part->skeleton->IsValid())
            part->skeleton->GetSkeleton().color.a = alpha;
    for (const auto& [part, order, color] : meshAnims) {
        if (!part || !part->renderer) continue;
        // Only alpha changes: a tint of (1, 0, 0, 1) at alpha 0.5 becomes (1, 0, 0, 0.5). A mesh
        // without a tint counts as white.
        const Vec4* tint = part->renderer->overrides.Find(TINT_COLOR_ID);
        part->renderer->overrides.Set(TINT_COLOR_ID, tint ? Vec4(Vec3(*tint), alpha) : Vec4(1, 1, 1, alpha));
    }
    for (const auto& [part, order, color] : sprites)
        if (part) part->color.a = alpha;
    for (const auto& [part, order, color] : particles)
        if (part) part->startColor.color.a = part->startColor.otherColor.a = alpha;
}
