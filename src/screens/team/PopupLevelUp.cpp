/*
 * Presents a new player level with its bonus and plays the celebration for it. TransInCR starts
 * the effect, and after a fixed wait AfterEffectCR brings in the button. What the button does
 * depends on onClick: it either hands control back through the content's onClose for a further
 * level, or closes the popup. Content must be set before the effect runs, since AfterEffectCR
 * reads the level from it.
 */
#include "screens/team/PopupLevelUp.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/KivButton.hpp"
#include "ui/UIContent.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/popups/PopupWindow.hpp"

KV_RECORD(PlayerLevelUpContent, void, newLevel)
KV_RECORD(PopupLevelUp, PopupWindow, levelLabel_Label, messageLabel_Label, statsLabel_Label,
          iconLevelUp_Sprite, Stars_Transform, collectButton_Sprite, collectButton_KivButton)

constexpr float EFFECT_SECONDS = 0.7f;

void PopupLevelUp::OnCreated() {
    instance = this;
    collectButton_KivButton->clickCallback = [this] { OnCloseClicked(); };
}

void PopupLevelUp::SetContent(const UIContent& given) {
    // Content of another type is ignored, and whatever was shown before stays.
    if (!given.As<PlayerLevelUpContent>()) return;
    content = given.As<PlayerLevelUpContent>();
    onClick = nullptr;
    closeWithEscape = false;
    levelLabel_Label->SetNumber(content->newLevel);
    const auto& def = content->lastLevelDef;
    // With no bonus to name, only the level number has been renewed; the texts and the icon below
    // stay as they are.
    if (!def) return;
    const std::string type = std::to_string(int(def->upgradeType)),
                      name = KivLoc::GetText("level_up_name_" + type);
    messageLabel_Label->SetText(KivLoc::GetText("level_up_aquire_bonus"));
    iconLevelUp_Sprite->SetSprite("Icon_LevelToken" + type);
    // The value is a fraction: 0.05 is shown as 5. The bonus name goes into the text that already
    // holds the number.
    statsLabel_Label->SetText(
        Replaced(TextWith("level_up_desc", "{VALUE}", std::to_string(RoundToInt(def->upgradeValue * 100))),
                 "{BONUS_NAME}", name));
}

Routine PopupLevelUp::TransInCR() {
    // Hidden before the window comes in, because the button fades in only after the effect.
    collectButton_Sprite->SetAlpha(0);
    co_yield PopupWindow::TransInCR();
    LevelUpEffect();
    // Cleanup lifts this suspension again, so the two calls must stay paired.
    ScreenOverlay::instance->SuspendClickShield(true);
}

void PopupLevelUp::LevelUpEffect() {
    KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
    FlashAll(Window_Transform);
    CmpParticleEffect::Spawn(GameDefinition().wildCardHitExplosion,
                             Vec2(iconLevelUp_Sprite->transform->Position()));
    for (Transform* star : Stars_Transform->Children()) KivCR::Pop(star, 0.2f, 0.2f);
    StartRoutine(AfterEffectCR());
}

Routine PopupLevelUp::AfterEffectCR() {
    co_yield Seconds{EFFECT_SECONDS};
    // Showing level 5 to a player at level 7 offers the next one; showing level 7 offers to close.
    content->newLevel < int(PlayerManager::PlayerLevel()) ? ShowNextButton() : ShowCloseButton();
}

void PopupLevelUp::ShowNextButton() { StartRoutine(ShowNextCR()); }
void PopupLevelUp::ShowCloseButton() { StartRoutine(ShowCloseCR()); }

Routine PopupLevelUp::ShowNextCR() {
    co_yield FadeInCR(collectButton_Sprite);
    // Set after the fade, so a tap on the half-visible button does nothing.
    onClick = [this] { NextLevelup(); };
}

Routine PopupLevelUp::ShowCloseCR() {
    co_yield FadeInCR(collectButton_Sprite);
    onClick = [this] { Close(); };
    closeWithEscape = true;
}

// The callback is taken out before it runs, so a second tap finds none and a callback set
// meanwhile isn't overwritten.
void PopupLevelUp::OnCloseClicked() { SafeInvoke(std::exchange(onClick, nullptr)); }

void PopupLevelUp::NextLevelup() {
    StartRoutine(FadeOutCR(collectButton_Sprite));
    SafeInvoke(content->onClose);
}

// Also when another screen has taken its place: the bar would stand still for good.
void PopupLevelUp::Cleanup() {
    if (ScreenOverlay::instance) ScreenOverlay::instance->SuspendClickShield(false);
    if (content) SafeInvoke(content->onClose);
}
