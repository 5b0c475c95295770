/*
 * Builds a row from its prefab and copies an ability's icon, name and description into it;
 * SetContent keeps no link to the ability, so showing later changes takes another call.
 */
#include "screens/cards/CmpBundleAbility.hpp"
#include "definitions/AbilityDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(CmpBundleAbility, KivCmp, Icon_Sprite, AbilityTitleLabel_Label, AbilityDescriptionLabel_Label)

Ref<CmpBundleAbility> CmpBundleAbility::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpBundleAbility>(parent);
}

void CmpBundleAbility::SetContent(const AbilityDef& ability) {
    Icon_Sprite->SetSprite(ability.uiAbilityIcon);
    AbilityTitleLabel_Label->SetText(ability.Name());
    AbilityDescriptionLabel_Label->SetText(ability.Desc());
}
