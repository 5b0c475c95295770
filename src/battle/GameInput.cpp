/*
 * Turns clicks, holds and the stick into orders and sends them to the server. ClickCheck settles
 * at the start of a press whom it serves, then casts a ray and either hands the aimed spell to
 * BattleHud or lets LeadHero ask the touch object what the finger means. CastingTargettedSpell and
 * CancelTargettedSpell set the slot index that ClickCheck reads, where -1 means that nothing is
 * aimed. Orders go out through SendGameInput, and hero moves through SendHero, which also gives
 * the move to the local avatar without waiting for an answer.
 */
#include "account/PlayerManager.hpp"
#include "battle/Arena.hpp"
#include "battle/BattleHud.hpp"
#include "battle/Game.hpp"
#include "battle_hud/MatchEvaluator.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ListPool.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/query/Collider.hpp"
#include "engine/ui/UICamera.hpp"
#include "hub/App.hpp"
#include "net/match/MessageBuilder.hpp"
#include "platform/InputManager.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"

constexpr float RAY_LENGTH = 400;

using enum fb::eGameInputType;

struct Game::Order {
    fb::eGameInputType type;
    int card = 0, ability = 0, emote = 0, unitId = 0;
    // Left empty for orders without a spot, so that a click at (0, 0, 0) still differs from no
    // click at all.
    std::optional<Vec3> place = {};
};

// In every frame of the match. A press belongs to the hero or to the spell that is aimed as it begins, however long it
// lasts.
void Game::ClickCheck() {
    if (!App::input || !KivUI::cameraWorld) return;
    const bool isNew = App::input->GameClicked(), aims = usingTargettedSpellButtonIndex >= 0;
    if (isNew) {
        press = KivUICoordinates::DidClickUiElement() ? ePress::None : aims ? ePress::Spell : ePress::Hero;
        pressedAt = Clock::realtime;
    } else if (!App::input->HasHeldAction(eInputAction::GameClick)) {
        press = ePress::None;
    }
    const Vec2 stick = App::input->player.playerMove;
    const Ref<UnitAvatar>& hero = currentRuvududoAvatar;
    // The stick is a step from where the hero stands, renewed each frame. With visuallyFlip it is
    // reversed: stick (0, 1) becomes the way (0, 0, -1).
    if (stick != Vec2(0) && !isNew && !aims && hero && !hero->dead) {
        const Vec3 way{stick.x, 0, stick.y};
        return SendHero(hero->Position() + (visuallyFlip ? -way : way));
    }
    // A press that has cast its spell still counts as Spell once the aiming ends, so holding on
    // does not send the hero to that spot.
    if (press != (aims ? ePress::Spell : ePress::Hero)) return;
    // A short click acts in its first frame alone; past the hold time the press acts in every
    // frame.
    if (!isNew && Clock::realtime - pressedAt <= PlayerManager::HoldToForceMoveTime()) return;

    static std::vector<RayHit> hits;
    const eLayer layer = aims ? eLayer::SpellPlane : eLayer::GroundPlane;
    CastRay(KivUI::cameraWorld->ScreenRay(App::input->GetMousePosition()), 1u << int(layer), RAY_LENGTH,
            hits);
    std::optional<Vec3> place;
    // Height is dropped before the bound is applied; a ray that hits nothing leaves the place
    // empty.
    if (!hits.empty()) place = arena->KeepRadiallyBound(hits.back().point * Vec3(1, 0, 1), 0);
    if (!aims) return LeadHero(hits, place, isNew);
    if (!place) return;   // it cannot go there
    BattleHud::CastSpell(usingTargettedSpellButtonIndex, *place);
    touch = {};
}

void Game::LeadHero(const std::vector<RayHit>& hits, std::optional<Vec3> ground, bool isNew) {
    auto units = ListPool::Get<uint32_t>(4);
    for (const RayHit& hit : hits)
        if (const auto unit = hit.object->GetComponentInParent<UnitAvatar>()) units.push_back(unit->unitId);
    const FieldTouch::Finger finger{units, ground, UICamera::Touch().dragging};
    const auto order = isNew ? touch.Tap(finger, Clock::realtime) : touch.Hold(finger, Clock::realtime);
    if (isNew && units.empty() && ground) {
        KSpawner::DespawnAll(eSpawnType::GE_TapGroundEffect);
        KSpawner::Spawn(eSpawnType::GE_TapGroundEffect, {}, {.atPos = *ground});
    }
    if (!order) return;
    if (!order->place) return SendGameInput({.type = ClickedUnit, .unitId = int(order->unitId)});
    // Counted once a press, not in each frame of a hold.
    if (isNew) MatchEvaluator::Report(MatchEvaluationAction::Moved, 1);
    SendHero(*order->place);
}

void Game::SendHero(Vec3 place) {
    ftueStoodFor = 0;
    SendGameInput({.type = Click, .place = place});
    if (currentRuvududoAvatar)
        currentRuvududoAvatar->PredictionMove(
            place, currentRuvududoAvatar->unitDef->GetAttribVal(Attrib::Speed, currentRuvududoAvatar->level));
}

void Game::SendGameInput(const Order& order) {
    if (!connection) return;
    // Only x and z are sent: (3, 0, 7) goes out as (3, 7).
    const fb::vec2 click = order.place ? fb::vec2(order.place->x, order.place->z) : fb::vec2();
    MessageBuilder message;
    connection->Send(message.Finish(fb::CreateGameInput(message, order.type, order.card, order.ability,
                                                        order.place ? &click : nullptr, false, order.emote,
                                                        order.unitId)));
}

void Game::SendSummonData(int cardSlot) { SendGameInput({.type = UseCard, .card = cardSlot}); }
void Game::SendSpellData(int slot, Vec3 place) {
    SendGameInput({.type = UseCard, .card = slot, .place = place});
}
void Game::SendAbilityData(int abilitySlot) { SendGameInput({.type = UseAbility, .ability = abilitySlot}); }
void Game::SendClosedTutorialTips() { SendGameInput({.type = ClosedTutorialTips}); }

void Game::SendLeaveTestDeck() {
    if (!std::exchange(sentLeaveTestDeck, true)) SendGameInput({.type = LeaveTestDeck});
}

void Game::SendEmoteData(int emoteId) {
    // With a display length of 3, an emote at second 10 blocks others until second 13.
    if (lastEmote && Clock::realtime - *lastEmote < double(DefManager::emoteDataFile->emoteDisplayLength))
        return;
    lastEmote = Clock::realtime;
    BattleHud::CloseEmoteMenu();
    KivAudio::PlaySound(eSoundFXType::EmoteBubble);
    if (connection && connection->IsConnected())
        SendGameInput({.type = Emote, .emote = emoteId});
    else
        CreateEmote(OurTeamId(), emoteId);
}

void Game::CastingTargettedSpell(int slot, const SpellDef& spell) {
    usingTargettedSpellButtonIndex = slot;
    arena->SetupSpellGroundCollider(spell);
    BattleHud::ShowAiming(slot);
}

void Game::CancelTargettedSpell() {
    // Nothing happens unless a spell was aimed, so a second call changes nothing.
    if (std::exchange(usingTargettedSpellButtonIndex, -1) < 0) return;
    arena->EnableSpellCollider(false);
    BattleHud::ShowAiming(-1);
}
