/*
 * Shows a prop by one effect and its sounds, from SetContent to Cleanup. Sort order and flip are
 * read from the owner as long as it is in the same use as at the start; after that they fall back
 * to 0 and not flipped.
 */
#include "battle/PropAvatar.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/audio/KivAudio.hpp"
#include "definitions/PropDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PropAvatar, ISpawnOwner)

bool PropAvatar::HasOwner() const { return owner && owner->IsStill(ownerUse); }
int PropAvatar::SPN_SortOrder() const { return HasOwner() ? owner->SPN_SortOrder() : 0; }
bool PropAvatar::SPN_IsFlipped() const { return HasOwner() && owner->SPN_IsFlipped(); }

void PropAvatar::SetContent(const MatchUpdate::Prop& created) {
    BeginNextUse();
    disposed = false;
    teamId = created.teamId;
    object->name = (teamId == 0 ? "PROP-T1-" : "PROP-T2-") + std::to_string(created.defId);
    def = KivDefinition::LookupDefinition<PropDef>(created.defId);
    owner = Game::instance->GetUnit(created.ownerId);
    // The number of this use tells the owner from a later one in the same object.
    ownerUse = owner ? owner->SPN_OwnerId() : 0;
    effect = KSpawner::Spawn(def->prefabEffect, this, {.atPos = created.position});
    KivAudio::PlaySound(def->onSpawnSFX);
    if (def->loopSFX == eSoundFXType{}) return;
    // Comparing the use ends the loop even when the object already serves another prop.
    const auto playLoopedSound = [self = Ref(this), use = SPN_OwnerId()](float) {
        return self && self->IsStill(use) && !self->disposed && Game::IsBeingFought();
    };
    KivAudio::PlaySound(def->loopSFX, {.loopCondition = playLoopedSound});
}

void PropAvatar::DirectUpdate(const MatchUpdate::Prop& prop) {
    if (prop.createFrame) transform->SetPosition(prop.position);
}

void PropAvatar::Cleanup() {
    if (std::exchange(disposed, true)) return;
    KSpawner::Despawn(effect);
    KivAudio::PlaySound(def->onDeathSFX);
    KivObjectPooling::Despawn(object, "Prop");
}
