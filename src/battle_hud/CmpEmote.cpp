#include "battle_hud/CmpEmote.hpp"
#include "battle/UnitAvatar.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"

KV_RECORD(CmpEmote, KivCmp, Icon_Sprite, PrimaryEmojiFrame_Transform)

constexpr float OVER_HEAD = 84;       // units from the hero's health bar to the middle of the bubble
constexpr float ROOM_AT_TOP = 235;    // units for both players' bars and the bubble
constexpr float TO_THE_SIDE = 1.4f;   // for each unit that it cannot rise

void CmpEmote::SetContent(const EmoteDef& emote, const Ref<UnitAvatar>& of) {
    Icon_Sprite->SetSprite(emote.IconName());
    hero = of;
    timeLeft = DefManager::emoteDataFile->emoteDisplayLength;
    Tick(0);
    KivCR::Pop(transform, 0.2f, 0.4f);
}

void CmpEmote::Follow() {
    if (!hero) return;
    transform->SetPosition(KivUICoordinates::WorldToUI(hero->SPN_Position() + Vec3(hero->HpBarOffset(), 0)));
    // At the far edge the bars would hide it: there it stands beside the head, towards the middle.
    const Vec3 place = transform->LocalPosition();
    const float over = std::max(place.y + ROOM_AT_TOP - KivUI::cachedSize.y / 2, 0.0f);
    const float aside = place.x > 0 ? -over : over;
    PrimaryEmojiFrame_Transform->SetLocalPosition({aside * TO_THE_SIDE, OVER_HEAD - over, 0});
}

void CmpEmote::Tick(float dt) {
    if (timeLeft <= 0) return;
    timeLeft -= dt;
    if (hero && hero->dead) hero = {};
    // It would give away a hero who hides.
    SetActiveTo(sceneObject, timeLeft > 0 && !(hero && hero->SPN_IsHidden()));
    Follow();
}
