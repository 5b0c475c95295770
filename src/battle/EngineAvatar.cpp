/*
 * Runs a castle in battle: its entrance, doors, damage, health bars and collapse. SetContent sets
 * these up for a unit; after that each MoveToNewUpdate brings fresh values, from which the doors
 * and the damage state are worked out. What takes time runs beside these updates, in routines and
 * animation callbacks. The bars take requests through barFillCR and barsAreWanted, which decide
 * whether one counts, and dead keeps updates from disturbing a fallen castle.
 */
#include "battle/EngineAvatar.hpp"
#include "battle/BattleStage.hpp"
#include "battle/Game.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(EngineAvatar, UnitAvatar, Visual3D_Transform, FireEmberParticles_ParticleSystem,
          SmallFlameParticles_ParticleSystem, SmokeParticles_ParticleSystem, HpBarAbove_SkeletonAnimation,
          HpBarBelow_SkeletonAnimation)

constexpr float OUT_OF_SIGHT = 10000;
constexpr float INITIAL_VISUAL_OFFSET_X = 4.5f;   // to the side of its place
constexpr float ENTRANCE_DELAY = 0.1f, ENTRANCE_SECONDS = 0.2f;
constexpr float BAR_FADE_SECONDS = 0.3f, BAR_SMOOTHING = 0.5f;
constexpr float FIRST_SHOW_DELAY = 1, FIRST_FILL_DELAY = 2, FIRST_FILL_SECONDS = 1;

void EngineAvatar::SetContent(const MatchUpdate::Unit& unit, uint64_t packetId) {
    PrepareHpBars(Game::IsOurTeam(unit.teamId));   // while it is surely active
    UnitAvatar::SetContent(unit, packetId);
    doors = eEngineVisualState::Closed;
    timeUntilNextSpawn = -1;
    currentDamageStateIndex = 0;
    EnableDamageParticles(false);
    for (const auto& fire : {FireEmberParticles_ParticleSystem, SmallFlameParticles_ParticleSystem})
        Game::SetRendererTintColor(*fire->GetComponent<Renderer>(),
                                   Game::GetTeamColor(teamId).engineParticleColor);

    // A castle that appears after the intro phase stands in its place at once. Otherwise its
    // visual waits far above the field until the entrance or OnMatchStart brings it down, and only
    // then do the bars get their first fill.
    finishedIntroAnimation = Game::instance->gameState != eGameState::IntroAnimation;
    Visual3D_Transform->SetLocalPosition({0, finishedIntroAnimation ? 0 : OUT_OF_SIGHT, 0});
    if (!finishedIntroAnimation) barFillCR = RoutineHost::StartCR(FirstFillCR());
}

void EngineAvatar::MoveToNewUpdate(const MatchUpdate::Unit& unit, uint64_t packetId) {
    UnitAvatar::MoveToNewUpdate(unit, packetId);
    // Doors or damage skins would otherwise go on changing over the collapse.
    if (dead) return;
    // Without a spawn time the value is -1, which closes an open gate and never opens a closed
    // one.
    timeUntilNextSpawn = unit.serializedState.hasSpawnTime ? unit.timeUntilNextSpawn : -1;
    UpdateEngineDoorState();
    UpdateEngineDamageState();
}

void EngineAvatar::OnMatchStart() {
    UnitAvatar::OnMatchStart();
    Visual3D_Transform->SetLocalPosition(Vec3(0));   // in case the server has not waited for its entrance
    finishedIntroAnimation = true;
}

void EngineAvatar::SetAnimation(eRiridArivationType, float, float, eUnitFacingDirection facing, bool) {
    // The requested animation is ignored, as the doors, the entrance and the collapse choose their
    // own; only the facing is taken over.
    if (!dead) Animations().SetFacingDirection(facing);
}

// The gate is open when the troop comes, and closes once the next one is far.
void EngineAvatar::UpdateEngineDoorState() {
    using enum eEngineVisualState;
    if (dead) return;
    const float opening = GetAnimationLength(eRiridArivationType::EngineDoorsOpen),
                closing = GetAnimationLength(eRiridArivationType::EngineDoorsClose);
    // Say opening takes 1 second and closing 0.5. A closed gate starts to open when 1 second or
    // less is left, so it stands open as the troop comes. An open one closes when the time reaches
    // 0 or the next troop is more than 1.5 seconds off, which leaves room to close and open again.
    // A closing gate may turn back; an opening one is left to finish.
    if (doors == Open) {
        if (timeUntilNextSpawn <= 0 || timeUntilNextSpawn > opening + closing) MoveDoors(Closing, Closed);
    } else if (doors != Opening && timeUntilNextSpawn >= 0 && timeUntilNextSpawn <= opening) {
        MoveDoors(Opening, Open);
    }
}

void EngineAvatar::MoveDoors(eEngineVisualState moving, eEngineVisualState moved) {
    using enum eRiridArivationType;
    const bool opens = moving == eEngineVisualState::Opening;
    // Set before the animation starts, so that the next update sees a moving gate and doesn't
    // start it again. The final state comes only from the callback at the animation's end.
    doors = moving;
    KivAudio::PlaySound(opens ? eSoundFXType::EngineDoorOpen : eSoundFXType::EngineDoorClose);
    Animations().PlayAnimation(opens ? EngineDoorsOpen : EngineDoorsClose, 0, 1, false, [this, opens, moved] {
        doors = moved;
        Animations().PlayAnimation(opens ? EngineDoorsOpenIdle : EngineDoorsCloseIdle, 0, 1, true);
    });
}

// The last state whose limit the health has reached. A ruin burns on, even when it is healed.
void EngineAvatar::UpdateEngineDamageState() {
    const std::vector<EngineDamageStates>& states = DefManager::engineData->damageStates;
    size_t now = 0;
    // The limits have to fall from first to last. With 100, 50 and 25 and a health of 0.4, the
    // limits 100 and 50 are at or above 40, so the state is 1.
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i].healthPercent >= healthPercent * 100) now = i;
    // An empty list has to leave here, since states[now] would be out of range. An unchanged state
    // leaves too, so the shake and the skin come only on a change.
    if (states.empty() || std::exchange(currentDamageStateIndex, now) == now) return;
    SafeInvoke(BattleStage::shakeScreen, states[now].onEnterScreenShake);
    Visual_SkeletonAnimation->GetSkeleton().SetSkin(states[now].skinName);
    // Nothing here turns the particles off again; only SetContent does.
    if (now + 1 == states.size()) EnableDamageParticles(true);
}

void EngineAvatar::EnableDamageParticles(bool active) {
    // Read before the switch, so that the burning loop starts only when the flames are newly lit.
    // The smoke is no measure of this, as the collapse turns it on by itself.
    const bool burned = IsActive(SmallFlameParticles_ParticleSystem);
    for (const auto& particles : {FireEmberParticles_ParticleSystem, SmallFlameParticles_ParticleSystem,
                                  SmokeParticles_ParticleSystem})
        SetActiveTo(particles, active);
    if (active && !burned)
        KivAudio::PlaySound(eSoundFXType::EngineBurningLoop,
                            {.loopCondition = [](float) { return Game::IsBeingFought(); }});
}

void EngineAvatar::PrepareHpBars(bool ours) {
    // Routines of an earlier use would go on writing to the bars that are set up below.
    RoutineHost::StopCR(barFadeCR);
    RoutineHost::StopCR(barFillCR);
    const auto prepare = [ours](SkeletonAnimation& bar, const char* animation) {
        const bool fromBehind = Game::IsVisuallyFlipped();
        bar.GetSkeleton().SetSkin(ours ? "Standard" : "Alt");
        bar.GetSkeleton().flipX = fromBehind;
        Vec3 inFront = bar.transform->LocalPosition();
        // The sign is put on the absolute value, so preparing the same bar twice doesn't flip it
        // back behind the castle.
        inFront.z = std::abs(inFront.z) * (fromBehind ? 1.0f : -1.0f);
        bar.transform->SetLocalPosition(inFront);
        const TrackEntryPtr entry = bar.State().Set(0, animation, false);
        entry->timeScale = 0;   // its time is the share of health that is lost
        return entry;
    };
    aboveAnim = prepare(*HpBarAbove_SkeletonAnimation, "Above");
    belowAnim = prepare(*HpBarBelow_SkeletonAnimation, "Below");
    belowVal = belowValV = 0;
    // The wish and the alpha have to agree here: if the wish stayed true, FadeHpBars would ignore
    // the next request to show.
    barsAreWanted = false;
    SetHpBarAlpha(0);
}

// The bars come empty, fill, and go until the castle is hurt. What the screen says in the meantime does not count.
Routine EngineAvatar::FirstFillCR() {
    const auto show = [self = Ref(this)](float lost) {
        if (!self) return;
        self->aboveAnim->SetTime(lost);
        self->belowAnim->SetTime(lost);
    };
    show(1);
    // Calls FadeHpBars directly, because ShowEngineHPBar and HideEngineHPBar refuse while
    // barFillCR runs. The fade in starts after 1 second and takes 0.3, the filling runs from
    // second 2 to 3, and then the bars fade out.
    FadeHpBars(true, FIRST_SHOW_DELAY);
    co_yield KivCR::FloatCounter(show, 1, 0, FIRST_FILL_SECONDS, KivUI::curves().reallyFastToSlow,
                                 FIRST_FILL_DELAY);
    FadeHpBars(false, 0);
}

void EngineAvatar::ShowEngineHPBar(float delay) {
    if (!barFillCR) FadeHpBars(true, delay);
}

void EngineAvatar::HideEngineHPBar() {
    if (!barFillCR) FadeHpBars(false, 0);
}

void EngineAvatar::SetHpBar(float above, float below) {
    if (barFillCR) return;
    // The upper bar shows a loss at once while the lower one trails after it, so the gap between
    // them shows the recent damage.
    belowVal = SmoothDamp(belowVal, below, belowValV, BAR_SMOOTHING, RoutineHost::dt);
    aboveAnim->SetTime(above);
    belowAnim->SetTime(belowVal);
}

void EngineAvatar::FadeHpBars(bool show, float delay) {
    // Repeating the current wish changes nothing, so frequent calls neither restart the fade nor
    // its delay.
    if (std::exchange(barsAreWanted, show) == show) return;
    const auto fade = [self = Ref(this)](float alpha) {
        if (self) self->SetHpBarAlpha(alpha);
    };
    RoutineHost::StopCR(barFadeCR);
    // Starts from the alpha reached so far: a show that is reversed at 0.4 fades from 0.4 down,
    // without a jump. A show still in its delay is simply cancelled.
    barFadeCR = RoutineHost::StartCR(KivCR::FloatCounter(fade, barAlpha, show ? 1 : 0, BAR_FADE_SECONDS,
                                                         KivUI::curves().reallyFastToSlow, delay));
}

void EngineAvatar::SetHpBarAlpha(float alpha) {
    barAlpha = alpha;
    for (const auto& bar : {HpBarAbove_SkeletonAnimation, HpBarBelow_SkeletonAnimation})
        bar->GetSkeleton().color = {1, 1, 1, alpha};
}

Routine EngineAvatar::PlayEngineIntroSequenceCR() {
    if (finishedIntroAnimation) co_return;
    // The owner id is compared after every wait; once it no longer matches, the routine stops
    // instead of moving an object that serves another use.
    const int use = SPN_OwnerId();
    // A castle at a negative x slides in from -4.5, one at 0 or above from 4.5, each ending at 0
    // relative to its place.
    const float side = transform->Position().x < 0 ? -1.0f : 1.0f;
    co_yield Seconds{ENTRANCE_DELAY};
    if (!IsStill(use)) co_return;
    KivAudio::PlaySound(eSoundFXType::EngineSettle);
    co_yield KivCR::Move(Visual3D_Transform, {side * INITIAL_VISUAL_OFFSET_X, 0, 0}, {0, 0, 0},
                         ENTRANCE_SECONDS);
    if (!IsStill(use)) co_return;
    const float length = Animations().PlayAnimation(eRiridArivationType::EngineStopFromWalk);
    co_yield Seconds{length};
    if (!IsStill(use)) co_return;
    Animations().PlayAnimation(eRiridArivationType::EngineDoorsCloseIdle, 0, 1, true);
    finishedIntroAnimation = true;
}

void EngineAvatar::PlayDeathAnimation(bool) {
    // The check for dead is made here only; the routine itself doesn't repeat it.
    if (!dead) RoutineHost::StartCR(PlayEndGameDeathAnimationCR(0));
}

Routine EngineAvatar::PlayEndGameDeathAnimationCR(float) {
    const EngineDeathData& death = GameDefinition().engineDeathData;
    const int use = SPN_OwnerId();
    CommonDeathCleanup();
    HideEngineHPBar();
    SetActiveTo(SmokeParticles_ParticleSystem, true);
    KivAudio::PlaySound(eSoundFXType::EngineSupernova);
    // The closed gate's animation also sets the time: its length is how long the explosions go on.
    const float length = Animations().PlayAnimation(eRiridArivationType::EngineDoorsCloseIdle);
    float sinceExplosion = 0;
    for (float since = 0; since <= length; since += RoutineHost::dt) {
        sinceExplosion += RoutineHost::dt;
        if (sinceExplosion >= death.explosionTime) {
            // Starting again from 0 drops the remainder, so the gaps round up to whole frames:
            // with an explosionTime of 0.25 and frames of 0.1, one comes every 0.3 seconds.
            sinceExplosion = 0;
            const float most = death.explosionRandomness;
            const Vec3 spread{Random::shared.Range(-most, most), Random::shared.Range(-most, most), 0};
            KSpawner::Spawn(eSpawnType::GE_Explosion, {},
                            {.atPos = SPN_Position() + death.explosionCenterOffset + spread});
            SafeInvoke(BattleStage::shakeScreen, eScreenShake::Medium);
        }
        // A length of 0 still gives one pass, which takes the end colour and avoids dividing by 0.
        ShowOverlay(Lerp(death.colorOffsetStart, death.colorOffsetEnd, length > 0 ? since / length : 1));
        co_yield NextFrame{};
        if (!IsStill(use)) co_return;
    }
    SafeInvoke(BattleStage::shakeScreen, eScreenShake::ExtraLarge);
    KSpawner::Spawn(eSpawnType::EngineExplosion_Blue, {}, {.useBlue = ourUnit, .atPos = SPN_Position()});
    Game& game = *Game::instance;
    // Only a fallen enemy castle earns a crown, and only while the game is undecided, the
    // definitions grant one and there is still room for a pip.
    if (!ourUnit && !game.IsGameOver() && DefManager::globalGameDefs->crownForEngineKO &&
        game.CanSpawnCrownPip())
        game.EarnCrown(transform, nullptr);
    KSpawner::Spawn(eSpawnType::GE_ScorchMark, {}, {.atPos = SPN_Position()});
    // Takes the collapse's tint off again, so that the ruin shows in its own colours.
    ShowOverlay(Color::CLEAR);
    Animations().PlayAnimation(eRiridArivationType::EngineDestroyed);   // caves in once, and stays so
}
