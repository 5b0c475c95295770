#include "battle_hud/CmpEmote.hpp"
#include "battle/UnitAvatar.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivUICoordinates.hpp"

KV_RECORD(CmpEmote, KivCmp, Icon_Sprite)

void CmpEmote::SetContent(int emoteId, const Ref<UnitAvatar>& of) {
    const auto def = KivDefinition::LookupDefinition<EmoteDef>(emoteId);
    if (!def) return;
    Icon_Sprite->SetSprite(def->IconName());
    hero = of;
    timeLeft = DefManager::emoteDataFile->emoteDisplayLength;
    SetActiveTo(sceneObject, true);
    Follow();
    KivCR::Pop(transform, 0.2f, 0.4f);
}

void CmpEmote::Follow() {
    if (hero)
        transform->SetPosition(
            KivUICoordinates::WorldToUI(hero->SPN_Position() + Vec3(hero->HpBarOffset(), 0)));
}

void CmpEmote::Tick(float dt) {
    if (timeLeft <= 0) return;
    timeLeft -= dt;
    if (timeLeft <= 0)
        SetActiveTo(sceneObject, false);
    else
        Follow();
}
