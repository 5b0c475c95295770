/*
 * Runs two playful sequences as coroutines started through GAME::RunCR. In the first, the deck
 * pages get a physics body and a random push, their path is recorded frame by frame, and the
 * record is then played backwards to bring them home. The second is a small state machine for a
 * dummy, whose mood and hit count live in the shared SecretDef. DummySecretCR handles one hit and,
 * once enough have landed, starts the flow that changes the mood, while DummyLoopCR lets an angry
 * dummy strike at the cursor or follow it. The flows that wait on the dummy check its mood again
 * afterwards, since another flow may have changed it meanwhile.
 */
#include "account/PlayerManager.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivRandom.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SecretDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/Animation.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/query/Body2D.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/MenuEffects.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

// The two secrets that play on the Team page: the deck buttons that fly about, and the dummy that hits back.

using eDummyState = KSecrets::eDummyState;

constexpr float BLOW_REST_SECONDS = 2;
constexpr float DUMMY_WAY = 550, WALK_SECONDS = 1;           // units
// The reach is used in two ways: a blow compares it with a squared distance, so it lands within
// about 0.42, while the walk compares it with the plain sideways distance and stops at 0.175.
constexpr float DUMMY_REACH = 0.175f, DUMMY_SPEED = 0.85f;   // of the world; a blow reaches the root of it
constexpr float STUN_SECONDS = 8, DEAD_SECONDS = 6, ATTACK_SECONDS = 0.4f;
// Counted in secret->Ticks, which starts again from zero with each change of mood. The four hits
// that stun are therefore counted from the moment the dummy turned angry, not from the first hit
// of all.
constexpr int HITS_TO_WARN = 2, HITS_TO_ANGER = 6, HITS_TO_STUN = 4, HITS_TO_KILL = 6;
constexpr int ANGRY_EMOTE = 20, DIZZY_EMOTE = 21;
constexpr Color HURT_TINT{1, 0, 0, 1}, DEALT_OUTLINE{1, 0.92f, 0, 1}, TAKEN_OUTLINE{0, 0, 1, 1};

// The battle's puff is drawn by the world's camera, and would lie behind the page.
static void Poof(Vec3 place) { CmpParticleEffect::Spawn(GameDefinition().legCardToUsePoof, Vec2(place)); }

// x is the lower end and y the upper, and both can be drawn.
static float Between(Vec2 range) { return KivRandom::RangeInclusive(range.x, range.y); }

// Does nothing without a Team screen. The share button is put away here and comes back when the
// first page has landed; each page then flies in a flow of its own, with its own random push.
void KSecrets::BlowPages(const PageBlowParams& params) {
    const auto team = InnerScreenTeam::instance;
    if (!team) return;
    team->PlayHeroAnim(eRiridArivationType::Attack);
    KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
    team->SetShareButton(false, false);
    team->ResetEdgeColliders();
    for (const auto& page : team->PageSlotRefs) GAME::RunCR(BlowPageCR(page, params));
}

// One page's whole trip: push, record, freeze, rest, rewind, tidy up. The page may be destroyed
// during any of the waits, so it is tested again after them.
Routine KSecrets::BlowPageCR(Ref<UITeam_PageSlotRefs> page, PageBlowParams params) {
    const auto team = InnerScreenTeam::instance;
    SetActiveTo(team->EdgeCollidersT, true);
    // The page leaves the interface layer for that of the edges while it flies, and is put back
    // once home.
    page->object->layer = int(eLayer::Edges);
    const auto body = page->AddComponent<Body2D>();
    body->mass = params.Mass;
    body->gravityScale = params.Gravity;
    body->OnFieldsWritten();
    // The sideways push and the spin get a random sign, so pages scatter both ways; the upward
    // part keeps the sign of its range.
    body->Push({RandFlip(Between(params.ForceX)), Between(params.ForceY)});
    body->Twist(RandFlip(Between(params.Torque)));
    FlashAll(page->transform);
    Poof(page->transform->Position());

    co_yield RecordPageCR(page, params.Duration);
    if (body) body->FreezePosition();
    co_yield Seconds{BLOW_REST_SECONDS};
    // The body has to go before the rewind, or physics and the recorded positions would both move
    // the page.
    if (body) body->DestroyNow();
    if (!page) co_return;
    // Each page runs this flow, so what should happen once for the whole team is tied to the page
    // with index 0.
    if (page->Index == 0) KivAudio::PlaySound(eSoundFXType::GentleShortWhoosh);
    FlashAll(page->transform);
    co_yield GetThePageBackCR(page, params.Duration);
    if (!page) co_return;

    if (page->Index == 0) {
        KivAudio::PlaySound(eSoundFXType::TroopButtonReady);
        team->SetShareButton(true, true);
    }
    page->object->layer = KivUI::layer;
    // Emptied so that the next flight records from a clean start; leftover entries would be
    // replayed as part of it.
    page->RecordPositions.clear();
    page->RecordRotations.clear();
    SetActiveTo(team->EdgeCollidersT, false);
    FlashAll(page->transform);
}

// Takes one position and one rotation per frame, so the two lists stay equally long. A duration of
// zero still yields one entry as long as the page exists, and the rewind relies on there being at
// least one.
Routine KSecrets::RecordPageCR(Ref<UITeam_PageSlotRefs> page, float duration) {
    for (float time = 0; page && time <= duration; time += RoutineHost::dt) {
        page->RecordPositions.push_back(page->transform->LocalPosition());
        page->RecordRotations.push_back(page->transform->LocalRotation());
        co_yield NextFrame{};
    }
}

// Runs the share from 1 down to 0, so the newest record is shown first and the oldest last. The
// record is picked by share, not by time: with 61 entries, 1 gives entry 60, 0.51 gives 30 and 0
// gives the first, whatever the frame rate is now.
Routine KSecrets::GetThePageBackCR(Ref<UITeam_PageSlotRefs> page, float duration) {
    const auto show = [page](float share) {
        if (!page) return;
        const auto record = size_t(Clamp01(share) * float(page->RecordPositions.size() - 1));
        page->transform->SetLocalPosition(page->RecordPositions[record]);
        page->transform->SetLocalRotation(page->RecordRotations[record]);
    };
    return KivCR::FloatCounter(show, 1, 0, duration);
}

namespace {

// Its flows end when the page is left, which calms it.
struct Dummy {
    // Copies of a Dummy are handed from flow to flow, yet all point to the same secret, so a mood
    // set through one is seen by the others.
    Ptr<SecretDef> secret;
    Ref<SkeletonAnimation> skeleton;

    // False for every mood once the skeleton is gone, which makes this one test enough to end a
    // loop or guard a step.
    bool Is(eDummyState mood) const { return skeleton && secret->State == int(mood); }
    bool IsAngry() const { return Is(eDummyState::AngryIdle1) || Is(eDummyState::AngryIdle2); }
    // The parent is what gets moved and hidden; the skeleton below it plays the animations and is
    // flipped.
    Ref<Transform> Place() const { return skeleton->transform->Parent(); }
    Vec3 Center() const { return skeleton->GetComponent<MeshRenderer>()->WorldBounds().center; }
    // Leaves the animation alone if it is already playing. The loop calls this frame after frame,
    // and setting it anew each time would hold it at its first pose.
    void Loop(const char* name) const {
        const auto& current = skeleton->State().Current(0);
        if (!current || current->GetAnimation().name != name) skeleton->State().Set(0, name, true);
    }
    // The one way to change mood here: it also clears the hit count and sets the animation speed.
    // Death plays once and holds, the other animations repeat.
    void Become(eDummyState mood, const char* animation, float timeScale) const {
        secret->State = int(mood);
        secret->Ticks = 0;
        skeleton->timeScale = timeScale;
        skeleton->State().Set(0, animation, mood != eDummyState::Dead);
    }
    // The mood must be set before the loop starts, because DummyLoopCR reads it once at its
    // beginning and runs for as long as it lasts.
    void BecomeAngry(eDummyState mood) const {
        InnerScreenTeam::instance->DummyEmote(ANGRY_EMOTE);
        Become(mood, "Idle", 2);
        GAME::RunCR(KSecrets::DummyLoopCR(secret, skeleton));
    }
};

// How the dummy takes a hit.
struct Reaction {
    // The hurt animation plays first; after the given seconds the hit is counted and the idle one
    // returns.
    const char *hurt, *idle;
    float vibration, vibrationSeconds;
    int leastDamage, mostDamage;
    float seconds;
};

}   // namespace

// Walking, stunned and dead have no reaction, so hits in those moods are neither shown nor
// counted.
static std::optional<Reaction> ReactionOf(eDummyState mood) {
    switch (mood) {
    case eDummyState::NormalIdle: return Reaction{"Hurt_noWep", "Idle_noWep", 0.3f, 0.1f, 10, 19, 0.25f};
    case eDummyState::AngryIdle1: return Reaction{"Hurt", "Idle", 0.5f, 0.15f, 20, 59, 0.4f};
    case eDummyState::AngryIdle2: return Reaction{"Hurt", "Idle", 0.7f, 0.2f, 20, 59, 0.2f};
    default: return std::nullopt;
    }
}

// Waits out the seconds but returns early if the mood changes or the skeleton disappears. It
// doesn't tell which happened, so callers ask for the mood again.
static Routine StayCR(Dummy dummy, eDummyState mood, float seconds) {
    for (; seconds > 0 && dummy.Is(mood); seconds -= RoutineHost::dt) co_yield NextFrame{};
}

// The step from calm to angry: the secret counts as found, the dummy walks off to the right, turns
// round and starts its first angry loop.
static Routine WalkOffCR(Dummy dummy) {
    KSecrets::SecretFoundFN(*dummy.secret);
    dummy.Become(eDummyState::Walking, "Walk", 1.5f);
    dummy.skeleton->GetSkeleton().flipX = false;
    KivAudio::PlaySound(eSoundFXType::PogoAttackJump);
    KivAudio::PlaySound(eSoundFXType::WindcutterDeath);
    // The material is swapped at the brightest point of the flash, which covers the change.
    KSecrets::FlashSkel(dummy.skeleton, 0.2f, [dummy] {
        InnerScreenTeam::instance->SetDummyMat(false);
        Poof(dummy.Center());
    });
    KSecrets::Vibrate(0.2f, WALK_SECONDS);
    const Vec3 start = dummy.Place()->LocalPosition();
    const Routine walk = KivCR::Move(dummy.Place(), start, start + Vec3(DUMMY_WAY, 0, 0), WALK_SECONDS, {},
                                     false, 0, nullptr, [dummy] { return !dummy.Is(eDummyState::Walking); });
    co_yield walk;
    // If the mood changed or the skeleton went away during the walk, the dummy must not turn
    // angry.
    if (!dummy.Is(eDummyState::Walking)) co_return;
    dummy.skeleton->GetSkeleton().flipX = true;
    dummy.BecomeAngry(eDummyState::AngryIdle1);
}

// Only the cursor of a pad can be hurt.
static void HitCursor(const Dummy& dummy, Vec3 place) {
    // The swing and its sound play in any case; the tint, the rumble and the number need a virtual
    // cursor.
    dummy.skeleton->State().Set(0, "Attack", false);
    KivAudio::PlaySound(eSoundFXType::SquireAttack);
    const InputVirtualCursor* cursor = App::input->GetVirtualCursor();
    if (!cursor) return;
    KSecrets::HighlightSprite(cursor->Icon, HURT_TINT, 0.25f);
    KSecrets::Vibrate(0.2f, 0.1f);
    // The first angry mood deals 10 to 39, the second 40 to 99.
    const int damage = dummy.Is(eDummyState::AngryIdle1) ? KivRandom::RangeInclusive(10, 39)
                                                         : KivRandom::RangeInclusive(40, 99);
    GAME::DamageNumberUI(place, float(damage), TAKEN_OUTLINE, 1);
}

// Handles a single hit. The mood is read at the start and kept, so the reaction, the count and the
// follow-up all belong to the mood in which the hit landed.
Routine KSecrets::DummySecretCR(Ptr<SecretDef> secret, Ref<SkeletonAnimation> skeleton) {
    using enum eDummyState;
    const Dummy dummy{secret, skeleton};
    const auto mood = eDummyState(secret->State);
    const auto reaction = ReactionOf(mood);
    if (!reaction) co_return;
    // While this is set, DummyLoopCR neither turns, strikes nor walks, which leaves the hurt
    // animation undisturbed.
    secret->InSequence = true;
    skeleton->State().Set(0, reaction->hurt, false);
    HighlightSkel(skeleton, HURT_TINT, 0.1f);
    Vibrate(reaction->vibration, reaction->vibrationSeconds);
    KivAudio::PlaySound(eSoundFXType::TakeDamageDummy);
    const int damage = KivRandom::RangeInclusive(reaction->leastDamage, reaction->mostDamage);
    GAME::DamageNumberUI(dummy.Center(), float(damage), DEALT_OUTLINE, 2);
    co_yield Seconds{reaction->seconds};
    // The flag is cleared even if the mood has changed. When two hits overlap, the first to wake
    // clears it and counts, and the other finds it cleared and stops: calm hits at 0 and 0.1
    // seconds wake at 0.25 and 0.35, and count as one.
    if (!std::exchange(secret->InSequence, false) || !dummy.Is(mood)) co_return;

    dummy.Loop(reaction->idle);
    const int hits = ++secret->Ticks;
    // Equality makes the warning come once, on the second hit. The tests below use the mood from
    // the start of the hit, so one hit can't set off two stages.
    if (mood == NormalIdle && hits == HITS_TO_WARN) InnerScreenTeam::instance->DummyEmote(DIZZY_EMOTE);
    if (mood == NormalIdle && hits >= HITS_TO_ANGER) GAME::RunCR(WalkOffCR(dummy));
    if (mood == AngryIdle1 && hits >= HITS_TO_STUN) GAME::RunCR(DummyStunCR(secret, skeleton));
    if (mood == AngryIdle2 && hits >= HITS_TO_KILL) GAME::RunCR(DummyDeathCR(secret, skeleton));
}

// Lives as long as the mood it started in. In the first angry mood the dummy stays put and strikes
// what comes near; in the second it also follows the cursor sideways.
Routine KSecrets::DummyLoopCR(Ptr<SecretDef> secret, Ref<SkeletonAnimation> skeleton) {
    const Dummy dummy{secret, skeleton};
    const auto mood = eDummyState(secret->State);
    const bool follows = mood == eDummyState::AngryIdle2;
    while (dummy.Is(mood)) {
        const Vec3 cursor = App::input->GetVirtualCursorPosition();
        const Vec2 way = Vec2(cursor - dummy.Center());
        // Both sides are squared, which saves a root: an offset of 0.3 and 0.2 gives 0.13 and is
        // near, while 0.4 and 0.2 gives 0.2 and is not.
        const bool isNear = glm::dot(way, way) < DUMMY_REACH;
        const bool acts = skeleton->IsActiveAndEnabled() && InnerScreenTeam::instance->IsTroopsMode() &&
                          !secret->InSequence;
        if (acts && (isNear || follows)) skeleton->GetSkeleton().flipX = way.x < 0;
        if (acts && isNear) {
            HitCursor(dummy, cursor);
            co_yield Seconds{ATTACK_SECONDS};
            // A hit may have stunned or killed the dummy during the swing, and going back to idle
            // would then overwrite that animation.
            if (dummy.IsAngry()) dummy.Loop("Idle");
        } else if (acts && follows) {
            const bool walks = std::abs(way.x) > DUMMY_REACH;
            // Scaled by the frame time for an even pace. Within reach sideways it stands idle,
            // which keeps it from stepping back and forth across the cursor.
            if (walks) AddX(dummy.Place(), std::copysign(DUMMY_SPEED * RoutineHost::dt, way.x));
            dummy.Loop(walks ? "Walk" : "Idle");
        }
        co_yield NextFrame{};
    }
}

// Changing the mood ends the first angry loop. After eight seconds the second mood begins with a
// new loop, this time one that follows.
Routine KSecrets::DummyStunCR(Ptr<SecretDef> secret, Ref<SkeletonAnimation> skeleton) {
    const Dummy dummy{secret, skeleton};
    dummy.Become(eDummyState::Stunned, "Stun", 0.5f);
    KivAudio::PlaySound(eSoundFXType::DummyDeath);
    KivAudio::PlaySound(eSoundFXType::ConvictDeath);
    InnerScreenTeam::instance->DummyEmote(DIZZY_EMOTE);
    co_yield StayCR(dummy, eDummyState::Stunned, STUN_SECONDS);
    if (!dummy.Is(eDummyState::Stunned)) co_return;
    Vibrate(1, 0.2f);
    KivAudio::PlaySound(eSoundFXType::WindcutterDeath);
    dummy.BecomeAngry(eDummyState::AngryIdle2);
}

// The last stage: no flow here leads out of it. The mood is tested before the fade and again
// before hiding, as it can change during either wait.
Routine KSecrets::DummyDeathCR(Ptr<SecretDef> secret, Ref<SkeletonAnimation> skeleton) {
    const Dummy dummy{secret, skeleton};
    dummy.Become(eDummyState::Dead, "Death", 0.5f);
    KivAudio::PlaySound(eSoundFXType::DummyDeath);
    KivAudio::PlaySound(eSoundFXType::GryphonDeath);
    FlashSkel(skeleton, 0.2f);
    Poof(dummy.Place()->Position());
    InnerScreenTeam::instance->PlayHeroAnim(eRiridArivationType::Victory);
    PlayerManager::CurrentRuvududoDef()->PlayVoice(RuvududoVoiceType::Victory);
    co_yield StayCR(dummy, eDummyState::Dead, DEAD_SECONDS);
    if (dummy.Is(eDummyState::Dead)) co_yield FadeSkelCR(skeleton, false, 0.35f);
    if (dummy.Is(eDummyState::Dead)) SetActiveTo(dummy.Place(), false);
}

// Half the time goes up and half down, so 0.2 seconds peaks at 0.1. The callback runs only if the
// skeleton still exists, so it may use it; an empty one is allowed.
Routine KSecrets::FlashSkelCR(Ref<SkeletonAnimation> skeleton, float duration, std::function<void()> atPeak) {
    co_yield FadeHighlightCR(skeleton, 0, 1, duration / 2);
    if (skeleton) SafeInvoke(atPeak);
    co_yield FadeHighlightCR(skeleton, 1, 0, duration / 2);
}

// Half-way to the colour, and back to white.
static Routine TintCR(std::function<void(Color)> tint, Color color, float duration) {
    // The smaller of the share and its remainder rises to 0.5 and falls again. For pure red, a
    // share of 0.25 gives green and blue of 0.75, 0.5 gives 0.5, and 1 is white again.
    const auto show = [=](float share) { tint(Lerp(Color::WHITE, color, std::min(share, 1 - share))); };
    return KivCR::FloatCounter(show, 0, 1, duration);
}

Routine KSecrets::HighlightSkelCR(Ref<SkeletonAnimation> skeleton, Color color, float duration) {
    const auto tint = [skeleton](Color now) {
        if (!skeleton || !skeleton->IsValid()) return;
        // Keeps the present opacity, so a tint that overlaps a fade doesn't make the skeleton
        // solid again.
        now.a = skeleton->GetSkeleton().color.a;
        skeleton->GetSkeleton().color = now;
    };
    return TintCR(tint, color, duration);
}

// Unlike the skeleton's tint this sets opacity too, and it ends on plain white whatever colour the
// sprite had before.
Routine KSecrets::HighlightSpriteCR(Ref<Sprite> sprite, Color color, float duration) {
    const auto tint = [sprite](Color now) {
        if (sprite) sprite->SetColor(now);
    };
    return TintCR(tint, color, duration);
}

Routine KSecrets::FadeSkelCR(Ref<SkeletonAnimation> skeleton, bool fadeIn, float duration) {
    return FadeSkelBetweenCR(skeleton, fadeIn ? 0 : 1, fadeIn ? 1 : 0, duration);
}

// Starts the flash and returns at once; a flow that needs to wait for the end yields FlashSkelCR
// instead. The three starters below work the same way.
void KSecrets::FlashSkel(const Ref<SkeletonAnimation>& skeleton, float duration,
                         std::function<void()> atPeak) {
    GAME::RunCR(FlashSkelCR(skeleton, duration, std::move(atPeak)));
}

void KSecrets::HighlightSkel(const Ref<SkeletonAnimation>& skeleton, Color color, float duration) {
    GAME::RunCR(HighlightSkelCR(skeleton, color, duration));
}

void KSecrets::HighlightSprite(const Ref<Sprite>& sprite, Color color, float duration) {
    GAME::RunCR(HighlightSpriteCR(sprite, color, duration));
}

void KSecrets::FadeSkel(const Ref<SkeletonAnimation>& skeleton, bool fadeIn, float duration) {
    GAME::RunCR(FadeSkelCR(skeleton, fadeIn, duration));
}

// Does nothing unless a controller is the current device, so callers needn't check.
void KSecrets::Vibrate(float intensity, float duration) {
    if (App::input->IsDeviceController()) App::input->VibrateController(intensity, duration);
}
