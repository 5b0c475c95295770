#include "battle_hud/CmpAbilityButton.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(CmpAbilityButton, KivCmp, CmpAbilityButton_Sprite, Icon_Sprite, CooldownLabel_Label,
          CmpAbilityButton_KivButton)

Ref<CmpAbilityButton> CmpAbilityButton::Spawn(const Ref<Transform>& parent, std::function<void()> onClick) {
    const auto button = ObjFromPrefab<CmpAbilityButton>(parent);
    if (button) button->CmpAbilityButton_KivButton->clickCallback = std::move(onClick);
    return button;
}

void CmpAbilityButton::Refresh(const MatchUpdate::PlayerInfo::RuvududoAbilityData& ability) {
    const auto def = KivDefinition::LookupDefinition<AbilityDef>(int(ability.defId));
    SetActiveTo(sceneObject, bool(def));
    if (!def) return;
    Icon_Sprite->SetSprite(ability.canUse ? def->uiAbilityIcon : def->uiAbilityIconDisabled);
    CmpAbilityButton_Sprite->SetSprite(ability.canUse ? "Round_Yellow" : "Round_Grey");
    const bool cools = ability.cooldown > 0.05f;
    SetActiveTo(CooldownLabel_Label, cools);
    if (cools) CooldownLabel_Label->SetNumber(int(std::ceil(ability.cooldown)));
}
