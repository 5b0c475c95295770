#include "battle/PropAvatar.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/audio/KivAudio.hpp"
#include "definitions/PropDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PropAvatar, ISpawnOwner)

int PropAvatar::SPN_OwnerId() const { return owner ? owner->SPN_OwnerId() : instanceId; }
int PropAvatar::SPN_TeamId() const { return owner ? owner->SPN_TeamId() : teamId; }
int PropAvatar::SPN_SortOrder() const { return owner ? owner->SPN_SortOrder() : 0; }
bool PropAvatar::SPN_IsFlipped() const { return owner && owner->SPN_IsFlipped(); }

void PropAvatar::SetContent(const MatchUpdate::Prop& created) {
    disposed = false;
    teamId = created.teamId;
    def = KivDefinition::LookupDefinition<PropDef>(created.defId);
    owner = Game::instance->GetUnit(created.ownerId);
    effect = KSpawner::Spawn(def->prefabEffect, this, {.atPos = created.position});
    KivAudio::PlaySound(def->onSpawnSFX);
    if (def->loopSFX == eSoundFXType{}) return;
    KivAudio::PlaySound(def->loopSFX, {.loopCondition = [self = Ref(this), shown = effect](float) {
                            return self && !self->disposed && self->effect == shown && Game::instance &&
                                   !Game::instance->IsGameOver();
                        }});
}

void PropAvatar::Cleanup() {
    if (std::exchange(disposed, true)) return;
    KSpawner::Despawn(effect);
    KivAudio::PlaySound(def->onDeathSFX);
    KivObjectPooling::Despawn(Ref<Component>(this));
}
