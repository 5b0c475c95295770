#include "battle_hud/CmpAbilityButton.hpp"
#include "battle/Game.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(CmpAbilityButton, KivCmp, CmpAbilityButton_Sprite, Icon_Sprite, Cooldown_Sprite,
          CooldownLabel_Label, CmpAbilityButton_KivButton)

Ref<CmpAbilityButton> CmpAbilityButton::Spawn(const Ref<Transform>& parent, int slot) {
    const auto button = ObjFromPrefab<CmpAbilityButton>(parent);
    if (!button) return {};
    button->slot = slot;
    button->CmpAbilityButton_KivButton->clickCallback = [self = button] { self->Clicked(); };
    return button;
}

void CmpAbilityButton::Tick(const RuvududoAbilityButtonData& ability) {
    if (!def || def->id != ability.abilityDefId) {
        def = KivDefinition::LookupDefinition<AbilityDef>(ability.abilityDefId);
        SetActiveTo(sceneObject, bool(def));
        wasOnCooldown = false;
    }
    if (!def) return;
    canUse = ability.canUse;
    const bool cools = ability.cooldown > 0;
    Icon_Sprite->SetSprite(canUse ? def->uiAbilityIcon : def->uiAbilityIconDisabled);
    CmpAbilityButton_Sprite->SetSprite(canUse ? "Round_Yellow" : "Round_Grey");
    Cooldown_Sprite->SetFillAmount(cools ? Clamp01(ability.cooldown / def->coolDown) : canUse ? 0 : 1);
    SetActiveTo(CooldownLabel_Label, cools);
    if (cools) CooldownLabel_Label->SetNumber(int(std::ceil(ability.cooldown)));
    if (std::exchange(wasOnCooldown, cools) && !cools) {
        WidgetEffects::HighlightClick(sceneObject);
        KivCR::Pop(transform, 0.15f, 0.15f);
    }
}

void CmpAbilityButton::Clicked() {
    if (!canUse) {
        KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
        return;
    }
    Game& game = *Game::instance;
    if (game.usingTargettedSpellButtonIndex >= 0) game.CancelTargettedSpell();
    KivAudio::PlaySound(eSoundFXType::UI_Ability_Button);
    game.SendAbilityData(slot);
}
