#include "battle/EngineAvatar.hpp"
#include "battle/BattleStage.hpp"
#include "battle/Game.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "tuning/GameDef.hpp"

KV_RECORD(EngineAvatar, UnitAvatar, Visual3D_Transform, Burning_Transform, HpBarAbove_SkeletonAnimation,
          HpBarBelow_SkeletonAnimation)

constexpr float OUT_OF_SIGHT = 10000;
constexpr float ENTRANCE_FROM = 4.5f;   // to the side of its place
constexpr float ENTRANCE_DELAY = 0.1f, ENTRANCE_SECONDS = 0.2f;
constexpr float BAR_FADE_SECONDS = 0.3f, BAR_SMOOTHING = 0.5f;

void EngineAvatar::SetContent(const MatchUpdate::Unit& unit, uint64_t packetId) {
    UnitAvatar::SetContent(unit, packetId);
    finishedIntroAnimation = false;
    doors = eEngineVisualState::Closed;
    currentDamageStateIndex = 0;
    barAlpha = belowValue = belowVelocity = 0;
    SetActiveTo(Burning_Transform, false);
    const bool entersLater = Game::instance->gameState == eGameState::IntroAnimation;
    Visual3D_Transform->SetLocalPosition({0, entersLater ? OUT_OF_SIGHT : 0, 0});
    const auto prepare = [this](SkeletonAnimation& bar, const char* animation) {
        bar.GetSkeleton().SetSkin(ourUnit ? "Standard" : "Alt");
        bar.GetSkeleton().color = Color::CLEAR;
        bar.GetSkeleton().flipX = BattleStage::current.visuallyFlip;   // seen from behind
        Vec3 inFront = bar.transform->LocalPosition();
        inFront.z = std::abs(inFront.z) * (BattleStage::current.visuallyFlip ? 1.0f : -1.0f);
        bar.transform->SetLocalPosition(inFront);
        const TrackEntryPtr entry = bar.State().Set(0, animation, false);
        entry->timeScale = 0;   // its time is the share of health that is lost
        return entry;
    };
    above = prepare(*HpBarAbove_SkeletonAnimation, "Above");
    below = prepare(*HpBarBelow_SkeletonAnimation, "Below");
}

void EngineAvatar::MoveToNewUpdate(const MatchUpdate::Unit& unit, uint64_t packetId) {
    UnitAvatar::MoveToNewUpdate(unit, packetId);
    if (dead) return;
    UpdateEngineDoorState(unit.serializedState.hasSpawnTime ? unit.timeUntilNextSpawn : -1);
    UpdateEngineDamageState();
}

void EngineAvatar::Tick(float dt) {
    UnitAvatar::Tick(dt);
    ShowHpBar(dt);
}

// The gate is open when the troop comes, and closes once the next one is far.
void EngineAvatar::UpdateEngineDoorState(float untilNextSpawn) {
    using enum eEngineVisualState;
    const float opening = animations->GetAnimationLength(eRiridArivationType::EngineDoorsOpen),
                closing = animations->GetAnimationLength(eRiridArivationType::EngineDoorsClose);
    if (doors == Open) {
        if (untilNextSpawn <= 0 || untilNextSpawn > opening + closing) MoveDoors(Closing, Closed);
    } else if (doors != Opening && untilNextSpawn >= 0 && untilNextSpawn <= opening) {
        MoveDoors(Opening, Open);
    }
}

void EngineAvatar::MoveDoors(eEngineVisualState moving, eEngineVisualState moved) {
    using enum eRiridArivationType;
    const bool opens = moving == eEngineVisualState::Opening;
    doors = moving;
    KivAudio::PlaySound(opens ? eSoundFXType::EngineDoorOpen : eSoundFXType::EngineDoorClose);
    animations->PlayAnimation(opens ? EngineDoorsOpen : EngineDoorsClose, 0, 1, false, [this, opens, moved] {
        doors = moved;
        animations->PlayAnimation(opens ? EngineDoorsOpenIdle : EngineDoorsCloseIdle, 0, 1, true);
    });
}

// The last state whose limit the health has reached. A ruin burns on, even when it is healed.
void EngineAvatar::UpdateEngineDamageState() {
    const std::vector<EngineDamageStates>& states = DefManager::engineData->damageStates;
    size_t now = 0;
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i].healthPercent >= HealthPercent() * 100) now = i;
    if (states.empty() || std::exchange(currentDamageStateIndex, now) == now) return;
    if (BattleStage::shakeScreen) BattleStage::shakeScreen(states[now].onEnterScreenShake);
    Visual_SkeletonAnimation->GetSkeleton().SetSkin(states[now].skinName);
    if (now + 1 < states.size()) return;
    SetActiveTo(Burning_Transform, true);
    KivAudio::PlaySound(eSoundFXType::EngineBurningLoop, {.loopCondition = [](float) {
                            return Game::instance && !Game::instance->IsGameOver();
                        }});
}

// Seen only while the castle is hurt.
void EngineAvatar::ShowHpBar(float dt) {
    const float lost = 1 - HealthPercent();
    const float wanted = lost > 0 && lost < 1 ? 1 : 0;
    const float step = dt / BAR_FADE_SECONDS;
    barAlpha += std::clamp(wanted - barAlpha, -step, step);
    belowValue = SmoothDamp(belowValue, lost, belowVelocity, BAR_SMOOTHING, dt);
    above->SetTime(lost);
    below->SetTime(belowValue);
    for (const auto& bar : {HpBarAbove_SkeletonAnimation, HpBarBelow_SkeletonAnimation})
        bar->GetSkeleton().color = {1, 1, 1, barAlpha};
}

Routine EngineAvatar::PlayEngineIntroSequenceCR() {
    const uint32_t id = unitId;
    const float side = transform->Position().x < 0 ? -1.0f : 1.0f;
    co_yield Seconds{ENTRANCE_DELAY};
    if (!IsStill(id)) co_return;
    KivAudio::PlaySound(eSoundFXType::EngineSettle);
    co_yield KivCR::Move(Visual3D_Transform, {side * ENTRANCE_FROM, 0, 0}, {0, 0, 0}, ENTRANCE_SECONDS);
    if (!IsStill(id)) co_return;
    const float length = animations->PlayAnimation(eRiridArivationType::EngineStopFromWalk);
    co_yield Seconds{length};
    if (!IsStill(id)) co_return;
    animations->PlayAnimation(eRiridArivationType::EngineDoorsCloseIdle, 0, 1, true);
    finishedIntroAnimation = true;
}

void EngineAvatar::PlayDeathAnimation() {
    if (!dead) RoutineHost::StartCR(PlayEndGameDeathAnimationCR(0));
}

Routine EngineAvatar::PlayEndGameDeathAnimationCR(float) {
    const EngineDeathData& death = GameDefinition().engineDeathData;
    const uint32_t id = unitId;
    CommonDeathCleanup();
    SetActiveTo(Burning_Transform, true);
    KivAudio::PlaySound(eSoundFXType::EngineSupernova);
    const float length = animations->PlayAnimation(eRiridArivationType::EngineDoorsCloseIdle);
    float sinceExplosion = 0;
    for (float since = 0; since <= length; since += RoutineHost::dt) {
        sinceExplosion += RoutineHost::dt;
        if (sinceExplosion >= death.explosionTime) {
            sinceExplosion = 0;
            const float most = death.explosionRandomness;
            const Vec3 spread{Random::shared.Range(-most, most), Random::shared.Range(-most, most), 0};
            KSpawner::Spawn(eSpawnType::GE_Explosion, {},
                            {.atPos = SPN_Position() + death.explosionCenterOffset + spread});
            if (BattleStage::shakeScreen) BattleStage::shakeScreen(eScreenShake::Medium);
        }
        ShowOverlay(Lerp(death.colorOffsetStart, death.colorOffsetEnd, since / length));
        co_yield NextFrame{};
        if (!IsStill(id)) co_return;
    }
    if (BattleStage::shakeScreen) BattleStage::shakeScreen(eScreenShake::ExtraLarge);
    KSpawner::Spawn(eSpawnType::EngineExplosion_Blue, {}, {.useBlue = ourUnit, .atPos = SPN_Position()});
    KSpawner::Spawn(eSpawnType::GE_ScorchMark, {}, {.atPos = SPN_Position()});
    ShowOverlay(Color::CLEAR);
    animations->PlayAnimation(eRiridArivationType::EngineDestroyed, 0, 1, true);
}
