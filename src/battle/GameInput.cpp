#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "battle/Arena.hpp"
#include "battle/Game.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/SpellDef.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/query/Collider.hpp"
#include "net/match/MessageBuilder.hpp"
#include "platform/InputManager.hpp"
#include "ui/KivUICoordinates.hpp"

constexpr float RAY_LENGTH = 400;
constexpr float DRAG_MOVE_TIME = 0.15f;       // a press that is held for longer leads the hero on
constexpr float DRAG_MOVE_FREQUENCY = 0.1f;   // seconds between two orders of such a press
constexpr float LAST_CLICK_TIMEOUT = 1;       // within it a tap on the same place says nothing new
constexpr float SAME_PLACE_SQR = 0.1f;

// In every frame of the match. A tap on the field sends the hero there, one on an opponent makes him its target, and
// after a spell was chosen it says where the spell goes.
void Game::ClickCheck(float dt) {
    sincePress += dt;
    sinceMoveSent += dt;
    lastClickTime += dt;
    const bool isNew = Morvane::input->GameClicked();
    const bool isHeld = Morvane::input->HasHeldAction(eInputAction::GameClick);
    if (isNew) {
        clickHeld = !KivUICoordinates::DidClickUiElement();   // a press belongs to where it began
        sincePress = 0;
    }
    if (!isHeld) clickHeld = isDragMoving = false;
    if (!clickHeld) return;
    isDragMoving = sincePress > DRAG_MOVE_TIME;
    if (isNew || isDragMoving) SendClicks(isNew);
}

void Game::SendClicks(bool isNew) {
    static std::vector<RayHit> hits;
    const bool aims = usingTargettedSpellButtonIndex >= 0;
    const eLayer layer = aims ? eLayer::SpellPlane : eLayer::GroundPlane;
    CastRay(camera->ScreenRay(Input::Pointer()), 1u << int(layer), RAY_LENGTH, hits);
    if (hits.empty()) {
        if (aims && isNew) CancelTargettedSpell();
        return;
    }
    const Vec3 ground = hits.back().point * Vec3(1, 0, 1);
    const Vec3 place = arena->KeepRadiallyBound(ground, 0);
    if (aims) {
        if (isNew) SendSpellData(usingTargettedSpellButtonIndex, place);
        return;
    }
    if (isNew) {
        for (const RayHit& hit : hits)
            if (const auto unit = hit.object->GetComponentInParent<UnitAvatar>())
                return Send(fb::eGameInputType::ClickedUnit, 0, 0, Vec3(0), 0, int(unit->unitId));
        const Vec3 moved = place - lastClickPos;
        if (lastClickTime <= LAST_CLICK_TIMEOUT && glm::dot(moved, moved) <= SAME_PLACE_SQR) return;
        KSpawner::Spawn(eSpawnType::GE_TapGroundEffect, {}, {.atPos = place});
    } else if (sinceMoveSent <= DRAG_MOVE_FREQUENCY) {
        return;
    }
    lastClickPos = place;
    lastClickTime = sinceMoveSent = 0;
    Send(fb::eGameInputType::Click, 0, 0, place, 0, 0);
    if (currentRuvududoAvatar)
        currentRuvududoAvatar->PredictionMove(place,
                                              PlayerManager::GetCurrentRuvududoAttribVal(Attrib::Speed));
}

void Game::Send(fb::eGameInputType type, int card, int ability, Vec3 place, int emote, int unitId) {
    const fb::vec2 click(place.x, place.z);
    MessageBuilder message;
    Morvane::serverConnection->Send(
        message.Finish(fb::CreateGameInput(message, type, card, ability, &click, false, emote, unitId)));
}

void Game::SendSummonData(int cardSlot) { Send(fb::eGameInputType::UseCard, cardSlot, 0, Vec3(0), 0, 0); }
void Game::SendAbilityData(int slot) { Send(fb::eGameInputType::UseAbility, 0, slot, Vec3(0), 0, 0); }
void Game::SendClosedTutorialTips() { Send(fb::eGameInputType::ClosedTutorialTips, 0, 0, Vec3(0), 0, 0); }

void Game::SendSpellData(int cardSlot, Vec3 place) {
    KivAudio::PlaySound(eSoundFXType::UI_Team_Button);
    Send(fb::eGameInputType::UseCard, cardSlot, 0, place, 0, 0);
    CancelTargettedSpell();
}

void Game::SendEmoteData(int emoteId) {
    if (Clock::realtime - lastEmote < DefManager::emoteDataFile->emoteDisplayLength) return;
    lastEmote = Clock::realtime;
    KivAudio::PlaySound(eSoundFXType::EmoteBubble);
    Send(fb::eGameInputType::Emote, 0, 0, Vec3(0), emoteId, 0);
}

void Game::CastingTargettedSpell(const SpellDef& spell) { arena->SetupSpellGroundCollider(spell); }
void Game::CancelTargettedSpell() {
    usingTargettedSpellButtonIndex = -1;
    arena->EnableSpellCollider(false);
}
