#include "account/PlayerManager.hpp"
#include "battle/Arena.hpp"
#include "battle/BattleHud.hpp"
#include "battle/Game.hpp"
#include "battle_hud/MatchEvaluator.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/query/Collider.hpp"
#include "hub/App.hpp"
#include "net/match/MessageBuilder.hpp"
#include "platform/InputManager.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"

constexpr float RAY_LENGTH = 400;
constexpr float DRAG_MOVE_FREQUENCY = 0.1f;   // seconds between two orders of such a press
constexpr float LAST_CLICK_TIMEOUT = 1;       // within it a tap on the same place says nothing new
constexpr float SQR_CLICK_DISTANCE = 0.1f;

using enum fb::eGameInputType;

struct Game::Order {
    fb::eGameInputType type;
    int card = 0, ability = 0, emote = 0, unitId = 0;
    std::optional<Vec3> place = {};
};

// In every frame of the match. A tap on the field sends the hero there, one on an opponent makes him its target, and
// after a spell was chosen it says where the spell goes.
void Game::ClickCheck(float dt) {
    if (!App::input || !KivUI::cameraWorld) return;
    sincePress += dt;
    sinceMoveSent += dt;
    lastClickTime += dt;
    const bool isNew = App::input->GameClicked();
    if (isNew) {
        clickHeld = !KivUICoordinates::DidClickUiElement();   // a press belongs to where it began
        sincePress = 0;
    } else if (!App::input->HasHeldAction(eInputAction::GameClick)) {
        clickHeld = false;
    }
    const Vec2 stick = App::input->player.playerMove;
    const Ref<UnitAvatar>& hero = currentRuvududoAvatar;
    if (stick != Vec2(0) && !isNew && usingTargettedSpellButtonIndex < 0 && hero && !hero->dead) {
        const Vec3 way{stick.x, 0, stick.y};
        return SendHero(hero->Position() + (visuallyFlip ? -way : way));
    }
    // A press that is held for longer than the player has chosen leads the hero on.
    if (!clickHeld || (!isNew && sincePress <= PlayerManager::HoldToForceMoveTime())) return;

    static std::vector<RayHit> hits;
    const bool aims = usingTargettedSpellButtonIndex >= 0;
    const eLayer layer = aims ? eLayer::SpellPlane : eLayer::GroundPlane;
    CastRay(KivUI::cameraWorld->ScreenRay(App::input->GetMousePosition()), 1u << int(layer), RAY_LENGTH,
            hits);
    if (aims) return AimSpell(hits, isNew);

    std::vector<Ref<UnitAvatar>> tapped;
    for (const RayHit& hit : hits)
        if (const auto unit = hit.object->GetComponentInParent<UnitAvatar>()) tapped.push_back(unit);
    if (isNew) {
        if (const auto unit = SelectUnit(tapped)) {
            lastClickTime = HUGE_VALF;   // back to the same place is a new order
            return SendGameInput({.type = ClickedUnit, .unitId = int(unit->unitId)});
        }
    } else if (!tapped.empty() && !selectedUnits.empty()) {
        return;   // the finger rests on whom it chose
    }
    selectedUnits.clear();
    if (!hits.empty()) WalkTo(arena->KeepRadiallyBound(hits.back().point * Vec3(1, 0, 1), 0), isNew);
}

Ref<UnitAvatar> Game::SelectUnit(const std::vector<Ref<UnitAvatar>>& tapped) {
    const auto isOther = [this](const auto& unit) { return std::ranges::count(selectedUnits, unit) == 0; };
    const auto other = std::ranges::find_if(tapped, isOther);
    if (other != tapped.end() || tapped.empty()) {
        selectedUnitIndex = size_t(other - tapped.begin());
        selectedUnits = tapped;
    } else {
        selectedUnitIndex = (selectedUnitIndex + 1) % selectedUnits.size();
    }
    return selectedUnits.empty() ? nullptr : selectedUnits[selectedUnitIndex];
}

void Game::AimSpell(const std::vector<RayHit>& hits, bool isNew) {
    if (hits.empty() && !isNew) return;
    selectedUnits.clear();
    clickHeld = false;   // the same press does not go on to lead the hero
    if (!hits.empty())
        BattleHud::CastSpell(usingTargettedSpellButtonIndex,
                             arena->KeepRadiallyBound(hits[0].point * Vec3(1, 0, 1), 0));
    CancelTargettedSpell();
}

void Game::WalkTo(Vec3 place, bool isNew) {
    if (isNew) {
        KSpawner::DespawnAll(eSpawnType::GE_TapGroundEffect);
        KSpawner::Spawn(eSpawnType::GE_TapGroundEffect, {}, {.atPos = place});
        const Vec3 moved = place - lastClickPos;
        if (lastClickTime <= LAST_CLICK_TIMEOUT && glm::dot(moved, moved) <= SQR_CLICK_DISTANCE) return;
        MatchEvaluator::Report(MatchEvaluationAction::Moved, 1);
    } else if (sinceMoveSent <= DRAG_MOVE_FREQUENCY) {
        return;
    }
    lastClickPos = place;
    lastClickTime = sinceMoveSent = 0;
    SendHero(place);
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

void Game::CastingTargettedSpell(const SpellDef& spell) { arena->SetupSpellGroundCollider(spell); }

void Game::CancelTargettedSpell() {
    BattleHud::CancelTargettedSpells();
    usingTargettedSpellButtonIndex = -1;
    if (arena) arena->EnableSpellCollider(false);
}
