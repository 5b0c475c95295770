/*
 * Fills an icon, a title and a description from an ability definition, and can draw attention to
 * them with a flash and a pop.
 */
#include "battle_hud/CmpAbilityPreview.hpp"
#include "core/KivCR.hpp"
#include "definitions/AbilityDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(CmpAbilityPreview, KivCmp, Icon_Sprite, AbilityTitle_Label, AbilityDescription_Label)

void CmpAbilityPreview::SetContent(const AbilityDef& ability, bool ultimate) {
    isUltimate = ultimate;
    Icon_Sprite->SetSprite(ability.uiAbilityIcon);
    AbilityTitle_Label->SetText(ability.Name());
    AbilityDescription_Label->SetText(ability.Desc());
}

void CmpAbilityPreview::ShowEffect() {
    // The flash touches the icon alone, while the pop scales the whole preview.
    WidgetEffects::HighlightClick(Icon_Sprite);
    KivCR::Pop(transform, 0.1f, 0.1f);
}
