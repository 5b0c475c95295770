/*
 * Brings in the title, the picture and the back label one after the other, with sound, an
 * explosion and sparkles around the picture. TransInCR hides all three before the window's own
 * transition runs, so none of them shows too early. Tick closes the open popup on a tap, and
 * Cleanup ends the sparkles.
 */
#include "screens/rewards/PopupNewCards.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/RendererExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(PopupNewCards, PopupWindow, TitleLabel_Label, BackLabel_Label, Controller_Sprite,
          Sparkles_RaritySparkles)

constexpr float STEP_SECONDS = 0.3f;

static void BringIn(const Ref<Widget>& part) {
    part->SetAlpha(1);
    GAME::FlashAndPop(part);
}

Routine PopupNewCards::TransInCR() {
    TitleLabel_Label->SetAlpha(0);
    Controller_Sprite->SetAlpha(0);
    BackLabel_Label->SetAlpha(0);
    KivAudio::PlaySound(eSoundFXType::ChestCollect);
    co_yield PopupWindow::TransInCR();
    BringIn(TitleLabel_Label);
    co_yield Seconds{STEP_SECONDS};
    BringIn(Controller_Sprite);
    // A copy, since the scale is doubled for this popup only and the tuning has to keep its own
    // value.
    ParticleEffectArgs explosion = GameDefinition().wildCardHitExplosion;
    explosion.scale *= 2;
    CmpParticleEffect::Spawn(explosion, Vec2(Controller_Sprite->transform->Position()));
    KivAudio::PlaySound(eSoundFXType::ChestCollect);
    // The condition ties the sparkles to the panel's alpha: at 0.95 it holds, at 0.9 or below it
    // doesn't.
    Sparkles_RaritySparkles->Show(
        eRarityType::Legendary, [this] { return panel->Alpha() > 0.9f; }, 2);
    co_yield Seconds{STEP_SECONDS};
    BringIn(BackLabel_Label);
}

void PopupNewCards::Tick(float dt) {
    PopupWindow::Tick(dt);
    if (IsOpen() && App::input->SystemClicked()) Close();
}

void PopupNewCards::Cleanup() { Sparkles_RaritySparkles->Hide(); }
