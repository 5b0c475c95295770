#include "screens/team/SecretScenes.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivRandom.hpp"
#include "core/NumberExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SecretDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/Animation.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Settings.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/query/Body2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include "platform/InputManager.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/MenuEffects.hpp"
#include "screens/team/TeamRefs.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUITools.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

enum class eDummyState { NormalIdle, Walking, AngryIdle1, Stunned, AngryIdle2, Dead };

constexpr float BLOW_SECONDS = 3, BLOW_REST_SECONDS = 2, BLOW_GRAVITY = 30;
constexpr float DUMMY_WAY = 60;                              // units: to the edge of the stage
constexpr float DUMMY_REACH = 0.175f, DUMMY_SPEED = 0.85f;   // in the world, where the screen is 2 high
constexpr float STUN_SECONDS = 8, DEAD_SECONDS = 6;
constexpr int ANGRY_EMOTE = 20, DIZZY_EMOTE = 21;

static void Poof(Vec3 place) { CmpParticleEffect::Spawn(GameDefinition().legCardToUsePoof, Vec2(place)); }

static Routine BlowPageCR(Ref<InnerScreenTeam> team, Ref<UITeam_PageSlotRefs> page) {
    const auto t = page->transform;
    const auto force = [] { return KivRandom::RangeInclusive(1.0f, 2.0f); };
    page->IsFlying = true;
    SetActiveTo(team->EdgeCollidersT, true);
    page->object->layer = int(eLayer::Edges);
    const auto body = page->AddComponent<Body2D>();
    body->gravityScale = BLOW_GRAVITY;
    body->OnFieldsWritten();
    body->Push({RandFlip(force()), force()});
    body->Twist(RandFlip(force()));
    KivUITools::FlashIt(t);
    Poof(t->Position());

    std::vector<std::pair<Vec3, Quat>> poses;
    for (float time = 0; t && time < BLOW_SECONDS; time += RoutineHost::dt) {
        poses.emplace_back(t->LocalPosition(), t->LocalRotation());
        co_yield NextFrame{};
    }
    if (body) body->DestroyNow();
    co_yield Seconds{BLOW_REST_SECONDS};
    if (!t) co_return;
    if (page->Index == 0) KivAudio::PlaySound(eSoundFXType::GentleShortWhoosh);
    KivUITools::FlashIt(t);
    for (float left = BLOW_SECONDS;; left -= RoutineHost::dt) {
        const auto& [place, turn] = poses[size_t(Clamp01(left / BLOW_SECONDS) * float(poses.size() - 1))];
        t->SetLocalPosition(place);
        t->SetLocalRotation(turn);
        if (left <= 0) break;
        co_yield NextFrame{};
        if (!t) co_return;
    }
    if (page->Index == 0) {
        KivAudio::PlaySound(eSoundFXType::TroopButtonReady);
        team->SetShareButton(true, true);
    }
    page->object->layer = KivUI::layer;
    page->IsFlying = false;
    SetActiveTo(team->EdgeCollidersT, false);
    KivUITools::FlashIt(t);
}

bool TurnSafe(SecretDef& secret, int pageIndex) {
    const auto team = InnerScreenTeam::instance;
    if (!team || team->PageSlotRefs[0]->IsFlying) return false;
    const std::string code = Settings::Get("SAFE_CODE", "12321");
    const char turned = char('1' + pageIndex);
    if (secret.Ticks >= std::ssize(code) || code[size_t(secret.Ticks)] != turned) {
        secret.Ticks = 0;
        if (!code.starts_with(turned)) return false;
    }
    if (++secret.Ticks != secret.GoalTicks) return false;
    team->PlayHeroAnim(eRiridArivationType::Attack);
    KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
    team->SetShareButton(false, false);
    for (const auto& page : team->PageSlotRefs) GAME::RunCR(BlowPageCR(team, page));
    return true;
}

namespace {

// Its flows end when the page begins anew, which calms it.
struct Dummy {
    Ptr<SecretDef> secret;
    Ref<InnerScreenTeam> team = InnerScreenTeam::instance;
    Ref<SkeletonAnimation> skeleton = team->PracticeDummyAnim;

    bool Is(eDummyState mood) const { return skeleton && secret->State == int(mood); }
    bool IsAngry() const { return Is(eDummyState::AngryIdle1) || Is(eDummyState::AngryIdle2); }
    Ref<Transform> Place() const { return skeleton->transform->Parent(); }
    Vec3 Center() const { return skeleton->GetComponent<MeshRenderer>()->WorldBounds().center; }
    void Loop(const char* name) const {
        const auto& current = skeleton->State().Current(0);
        if (!current || current->GetAnimation().name != name) skeleton->State().Set(0, name, true);
    }
    void Become(eDummyState mood, const char* animation, float timeScale) const {
        secret->State = int(mood);
        secret->Ticks = 0;
        skeleton->timeScale = timeScale;
        skeleton->State().Set(0, animation, mood != eDummyState::Dead);
    }
    Routine Flash() const { return FadeHighlightCR(skeleton, 1, 0, 0.2f); }
};

}   // namespace

static Routine StayCR(Dummy dummy, eDummyState mood, float seconds) {
    for (; seconds > 0 && dummy.Is(mood); seconds -= RoutineHost::dt) co_yield NextFrame{};
}

static Routine DummyLoopCR(Dummy dummy, eDummyState mood) {
    dummy.team->DummyEmote(ANGRY_EMOTE);
    dummy.Become(mood, "Idle", 2);
    dummy.skeleton->GetSkeleton().flipX = true;
    while (dummy.Is(mood)) {
        const Vec2 way = Vec2(Morvane::input->GetVirtualCursorPosition() - dummy.Center());
        const bool isNear = glm::dot(way, way) < DUMMY_REACH, follows = mood == eDummyState::AngryIdle2;
        const bool acts = IsActive(dummy.team) && dummy.team->IsTroopsMode() && !dummy.secret->InSequence;
        if (acts && (isNear || follows)) dummy.skeleton->GetSkeleton().flipX = way.x < 0;
        if (acts && isNear) {
            dummy.skeleton->State().Set(0, "Attack", false);
            KivAudio::PlaySound(eSoundFXType::SquireAttack);
            co_yield Seconds{0.4f};
            if (dummy.IsAngry()) dummy.Loop("Idle");
        } else if (acts && follows) {
            const bool walks = std::abs(way.x) > DUMMY_REACH;
            if (walks) AddX(dummy.Place(), std::copysign(DUMMY_SPEED * RoutineHost::dt, way.x));
            dummy.Loop(walks ? "Walk" : "Idle");
        }
        co_yield NextFrame{};
    }
}

static Routine DummyWalkCR(Dummy dummy) {
    KSecrets::SecretFoundFN(*dummy.secret);
    dummy.Become(eDummyState::Walking, "Walk", 1.5f);
    KivAudio::PlaySound(eSoundFXType::PogoAttackJump);
    KivAudio::PlaySound(eSoundFXType::WindcutterDeath);
    GAME::RunCR(dummy.Flash());
    dummy.team->SetDummyMat(false);
    Poof(dummy.Center());
    for (float time = 0; time < 1 && dummy.Is(eDummyState::Walking); time += RoutineHost::dt) {
        ModLocalX(dummy.Place(), DUMMY_WAY * RoutineHost::dt);
        co_yield NextFrame{};
    }
    if (dummy.Is(eDummyState::Walking)) co_yield DummyLoopCR(dummy, eDummyState::AngryIdle1);
}

static Routine DummyStunCR(Dummy dummy) {
    dummy.Become(eDummyState::Stunned, "Stun", 0.5f);
    KivAudio::PlaySound(eSoundFXType::DummyDeath);
    KivAudio::PlaySound(eSoundFXType::ConvictDeath);
    dummy.team->DummyEmote(DIZZY_EMOTE);
    co_yield StayCR(dummy, eDummyState::Stunned, STUN_SECONDS);
    if (!dummy.Is(eDummyState::Stunned)) co_return;
    KivAudio::PlaySound(eSoundFXType::WindcutterDeath);
    co_yield DummyLoopCR(dummy, eDummyState::AngryIdle2);
}

static Routine DummyDeathCR(Dummy dummy) {
    dummy.Become(eDummyState::Dead, "Death", 0.5f);
    KivAudio::PlaySound(eSoundFXType::DummyDeath);
    KivAudio::PlaySound(eSoundFXType::GryphonDeath);
    GAME::RunCR(dummy.Flash());
    Poof(dummy.Place()->Position());
    dummy.team->PlayHeroAnim(eRiridArivationType::Victory);
    KivAudio::PlayVoice(PlayerManager::CurrentRuvududoDef()->GetVoice(RuvududoVoiceType::Victory));
    co_yield StayCR(dummy, eDummyState::Dead, DEAD_SECONDS);
    if (dummy.Is(eDummyState::Dead)) co_yield FadeSkelCR(dummy.skeleton, 1, 0, 0.35f);
    if (dummy.Is(eDummyState::Dead)) SetActiveTo(dummy.Place(), false);
}

static Routine DummySecretCR(Dummy dummy) {
    using enum eDummyState;
    SecretDef& secret = *dummy.secret;
    const auto mood = eDummyState(secret.State);
    const bool isCalm = mood == NormalIdle;
    secret.InSequence = true;
    dummy.skeleton->State().Set(0, isCalm ? "Hurt_noWep" : "Hurt", false);
    dummy.skeleton->GetSkeleton().color = {1, 0.5f, 0.5f, 1};
    KivAudio::PlaySound(eSoundFXType::TakeDamageDummy);
    GAME::DamageNumberUI(
        dummy.Center(), float(isCalm ? KivRandom::RangeInclusive(10, 19) : KivRandom::RangeInclusive(20, 59)),
        {1, 0.92f, 0, 1}, 2);
    co_yield Seconds{0.1f};
    if (dummy.skeleton) dummy.skeleton->GetSkeleton().color = Color::WHITE;
    const float rest = isCalm ? 0.15f : mood == AngryIdle1 ? 0.3f : 0.1f;
    co_yield Seconds{rest};
    if (!std::exchange(secret.InSequence, false) || !dummy.Is(mood)) co_return;

    dummy.Loop(isCalm ? "Idle_noWep" : "Idle");
    const int hits = ++secret.Ticks;
    if (isCalm && hits == 2) dummy.team->DummyEmote(DIZZY_EMOTE);
    if (isCalm && hits >= 6) GAME::RunCR(DummyWalkCR(dummy));
    if (mood == AngryIdle1 && hits >= 4) GAME::RunCR(DummyStunCR(dummy));
    if (mood == AngryIdle2 && hits >= 6) GAME::RunCR(DummyDeathCR(dummy));
}

void HitDummy(const Ptr<SecretDef>& secret) {
    if (!InnerScreenTeam::instance || secret->InSequence) return;
    const Dummy dummy{secret};
    if (dummy.Is(eDummyState::NormalIdle) || dummy.IsAngry()) GAME::RunCR(DummySecretCR(dummy));
}
