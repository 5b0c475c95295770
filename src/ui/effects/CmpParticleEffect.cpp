/*
 * Spawns particle prefabs over the interface, adapts them to the given arguments and ends each
 * effect once its particle systems are gone. Spawn sets up the component, PrepareForUI configures
 * the particles, and the effect joins a shared list that TickCurrent walks every frame. The
 * systems destroy their own objects when they finish, and TickCurrent notices this by their empty
 * Refs. Destroy is the one way out: it leaves the list, removes the particles and reports the
 * death.
 */
#include "ui/effects/CmpParticleEffect.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/scene/Template.hpp"
#include "tuning/EffectTuning.hpp"
#include "ui/KivUI.hpp"
#include "ui/UIBase.hpp"

KV_RECORD(CmpParticleEffect, KivCmp)

constexpr int ABOVE_WIDGETS = 9999;

// Effects that were given particles, in the order of their spawning. Destroy takes them out;
// TickCurrent drops those that vanished otherwise.
static std::vector<Ref<CmpParticleEffect>> currentEffects;

Ref<CmpParticleEffect> CmpParticleEffect::Spawn(const ParticleEffectArgs& args, Vec2 worldPos,
                                                Options options) {
    const auto effect =
        ObjFromPrefab<CmpParticleEffect>(KivUI::uiOverlay ? KivUI::uiOverlay->transform : KivUI::uiCameraT);
    if (!effect) return {};
    effect->options = std::move(options);
    effect->transform->SetLocalScale(Vec3(1));   // its last owner may have had another size
    effect->transform->SetPosition(Vec3(worldPos, 0));
    // The offset is added in the parent's units, after the world position has been turned into a
    // local one.
    effect->transform->SetLocalPosition(effect->transform->LocalPosition() + Vec3(args.spawnOffset, 0));
    effect->transform->SetLocalEuler(Vec3(args.rotation, 0));
    // Without a prefab the effect ends at once: onDeath has already run when Spawn returns, and
    // the effect never enters the list.
    if (!args.prefab) {
        effect->Destroy();
        return effect;
    }
    effect->spawnedInEffect = args.prefab->Instantiate(effect->transform);
    effect->PrepareForUI(args);
    currentEffects.push_back(effect);
    if (effect->options.infiniteLife) return effect;
    // By then the component may be showing something else.
    RoutineHost::DelayedFunction(
        [effect, shown = effect->spawnedInEffect] {
            // The particles are tested first: if they have gone, the effect itself is not touched.
            if (shown && effect->spawnedInEffect == shown) effect->TurnOffLooping();
        },
        args.lifeTime);
    return effect;
}

static eSortingLayer LayerOf(std::string_view name) {
    return name == "FG" ? eSortingLayer::FG : name == "MidBG" ? eSortingLayer::MidBG : eSortingLayer::Default;
}

// Needs options to be set already, because the sorting order of the groups comes from them.
void CmpParticleEffect::PrepareForUI(const ParticleEffectArgs& args) {
    spawnedInEffect->transform->SetLocalScale(Vec3(args.scale));
    // Centred on the component, but the depth that the prefab brings is kept.
    spawnedInEffect->transform->SetLocalPosition({0, 0, spawnedInEffect->transform->LocalPosition().z});
    SetLayerRecursive(spawnedInEffect, KivUI::layer);
    if (args.useAltSortLayer)
        for (const auto& group : spawnedInEffect->GetComponentsInChildren<SortingGroup>(true)) {
            group->sortingLayer = LayerOf(args.altSortingLayer);
            group->sortingOrder = options.sortingOrder + args.sortingOrderOffset;
        }
    systems = spawnedInEffect->GetComponentsInChildren<ParticleSystem>(true);
    for (const auto& system : systems) {
        // This empties the Refs in systems as the particles run out, which TickCurrent relies on
        // to end the effect.
        system->stopAction = eStopAction::DestroyObject;
        if (args.useOverrideColor) system->startColor = {.color = args.overrideColor};
        // Assigned after the single colour, so the gradient wins if both are asked for.
        if (args.useOverrideGradient) system->startColor = args.overrideGradient;
        if (args.useOverrideRateOverDist) system->ratePerUnit = args.overrideRateOverDist;
        if (args.useOverrideRateOverTime) system->ratePerSecond = args.overrideRateOverTime;
        if (system->startSize.x > 0) system->startSize += args.sizeOffset;
    }
    // Added rather than set, so renderers keep their order among themselves: 2 and 5 become 10001
    // and 10004.
    for (const auto& renderer : spawnedInEffect->GetComponentsInChildren<ParticleRenderer>(true))
        renderer->SetSortingOrder(renderer->SortingOrder() + ABOVE_WIDGETS);
    spawnedInEffect->SetActive(true);
}

// Particles already in the air live on; only the supply stops. Systems that have finished leave
// empty Refs, which are passed over.
void CmpParticleEffect::TurnOffLooping() {
    for (const auto& system : systems)
        if (system && system->looping) system->StopEmitting();
}

void CmpParticleEffect::SetEffectActive(bool active) {
    if (spawnedInEffect) SetActiveTo(spawnedInEffect, active);
}

void CmpParticleEffect::Destroy() {
    std::erase(currentEffects, Ref(this));
    if (spawnedInEffect) spawnedInEffect->Destroy();
    spawnedInEffect = {};
    systems.clear();
    // The callback is taken out before it runs, so a second Destroy, even from within it, does not
    // report the death again.
    SafeInvoke(std::exchange(options.onDeath, nullptr));
    KivCmp::Destroy();
}

void CmpParticleEffect::TickCurrent() {
    // Backwards, so that erasing an entry moves only those already visited. If five effects shrink
    // to one during the first step, indices 3 to 1 are skipped and 0 is still visited.
    for (size_t i = currentEffects.size(); i-- > 0;) {
        if (i >= currentEffects.size()) continue;   // the end of one may have ended others
        // A copy, because Destroy erases the entry from the list while the effect is in use.
        const Ref<CmpParticleEffect> effect = currentEffects[i];
        if (!effect) {
            currentEffects.erase(currentEffects.begin() + ptrdiff_t(i));
            continue;
        }
        // An effect whose prefab holds no particle system at all ends here on its first tick.
        const bool lives =
            std::ranges::any_of(effect->systems, [](const auto& system) { return bool(system); });
        if (!lives)
            effect->Destroy();
        else if (effect->options.isVisible)
            effect->SetEffectActive(effect->options.isVisible());
    }
}

void CmpParticleEffect::StaticCleanup() {
    // The list is emptied first, so that the erasing in Destroy does not disturb this loop.
    for (const auto& effect : std::exchange(currentEffects, {}))
        if (effect) effect->Destroy();
}
