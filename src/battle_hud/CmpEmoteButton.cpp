/*
 * Shows the picture of one emote and, while its click is enabled, sends the id of that emote to
 * the running battle.
 */
#include "battle_hud/CmpEmoteButton.hpp"
#include "battle/Game.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/EmoteDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(CmpEmoteButton, KivCmp, Sprite_Sprite, Sprite_KivButton)

void CmpEmoteButton::SetContent(int id) {
    emoteId = id;
    const auto def = KivDefinition::LookupDefinition<EmoteDef>(id);
    // An id without a definition hides the picture, but emoteId still takes the new value.
    SetActiveTo(Sprite_Sprite, bool(def));
    if (def) Sprite_Sprite->SetSprite(def->IconName());
}

void CmpEmoteButton::SetButtonFunctionality(bool enabled) {
    Sprite_KivButton->clickCallback = nullptr;
    if (enabled) Sprite_KivButton->clickCallback = [this] { EmoteClick(); };
}

void CmpEmoteButton::EmoteClick() const {
    if (Game::instance) Game::instance->SendEmoteData(emoteId);
}
