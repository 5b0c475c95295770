/*
 * Plays the life of a dummy in the scripted battle, from fading in to fading out. SetContent has
 * to come first: it makes the health bar and sets up the body, unseen, for SpawnAnimationCR to
 * reveal. Tick then turns health into the share that the bar shows. Death removes the bar, plays
 * the fall and ends in VanishCR, which sets deathComplete.
 */
#include "tutorial/TutorialUnit.hpp"
#include "battle/Game.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "tutorial/ScreenTutorial.hpp"

KV_RECORD(TutorialUnit, Component, Visual_SkeletonAnimation, Target_Transform, originalMaterial, swapMaterial)

constexpr float SPAWN_STEP = 0.1f, DEATH_FADE = 0.5f;   // seconds
constexpr int THEIR_TEAM = 1;

void TutorialUnit::SetContent(float newHealth, float newMaxHealth, eUnitFacingDirection facing,
                              const char* idleAnimation) {
    deathComplete = false;
    health = newHealth;
    maxHealth = newMaxHealth;
    // The bar starts full whatever the health is; the first Tick brings in the real share.
    hpPercent = lastHpPercent = 1;
    hpBar = CmpHpBar::Spawn(ScreenTutorial::instance->transform);
    hpBar->SetTutorialUnit(this);

    SkeletonAnimation& body = *Visual_SkeletonAnimation;
    body.Replace(originalMaterial, swapMaterial);
    body.initialFlipX = facing == eUnitFacingDirection::Left;
    body.Initialize();
    body.GetSkeleton().color.a = 0;
    // Animations carry their own sounds: the event's number says which one to play.
    body.State().AddEventHandler([](TrackEntry&, const AnimationEvent& event) {
        if (event.name == "Sound") KivAudio::PlaySound(event.intValue);
    });
    PlayAnimation(idleAnimation, true);
    ShowSelectionMarker(false);
}

Routine TutorialUnit::FadeCR(float from, float to, float seconds) {
    // Holds the body rather than the unit and checks it at each step, so a fade that outlasts the
    // body does nothing.
    const auto setAlpha = [body = Visual_SkeletonAnimation](float alpha) {
        if (body) body->GetSkeleton().color.a = alpha;
    };
    return KivCR::Fade(setAlpha, from, to, seconds);
}

// Takes about 0.3 seconds: a wait, the effect with the fade, and another wait.
Routine TutorialUnit::SpawnAnimationCR() {
    co_yield Seconds{SPAWN_STEP};
    UnitAvatar::CreateSpawnEffect(transform->Position(), Game::GetTeamColor(THEIR_TEAM), false);
    co_yield FadeCR(0, 1, SPAWN_STEP);
    co_yield Seconds{SPAWN_STEP};
}

void TutorialUnit::ShowSelectionMarker(bool show) {
    SetActiveTo(Target_Transform, show);
    if (hpBar) hpBar->ShowSelected(show);
}

void TutorialUnit::Tick(float dt) {
    // The old share moves to lastHpPercent as the new one is stored. From full, 50 of 200 gives
    // 0.25 and a last value of 1; health below 0 counts as 0. It needs a maxHealth above 0.
    lastHpPercent = std::exchange(hpPercent, std::max(health, 0.0f) / maxHealth);
    if (hpBar) hpBar->TickTutorial(dt);
}

void TutorialUnit::PlayDeathAnimationAndEffects(const char* deathAnimation) {
    // The member is emptied first, so the marker call below and later ticks find no bar.
    if (hpBar) std::exchange(hpBar, {})->Destroy();
    ShowSelectionMarker(false);
    // The fade waits for the end of the fall.
    PlayAnimation(deathAnimation, false, [this] { StartRoutine(VanishCR()); });
}

Routine TutorialUnit::VanishCR() {
    Game::CreateUnitDeathParticles(transform->Position(), Game::GetTeamColor(THEIR_TEAM));
    co_yield FadeCR(1, 0, DEATH_FADE);
    // Set last, so whoever waits for it sees the body gone.
    deathComplete = true;
}

void TutorialUnit::PlayAnimation(const char* name, bool loop, std::function<void()> onComplete) {
    const TrackEntryPtr entry = Visual_SkeletonAnimation->State().Set(0, name, loop);
    // A loop drops its onComplete.
    if (!loop && onComplete) entry->onComplete = [onComplete](TrackEntry&) { onComplete(); };
    Visual_SkeletonAnimation->Advance(0);
}
