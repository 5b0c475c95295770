#include "battle_hud/CmpCardButton.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(CmpCardButton, KivCmp, CmpCardButton_Sprite, Picture_Sprite, Class_Sprite, Missing_Sprite,
          Glow_Transform, ManaLabel_Label, CmpCardButton_KivButton)

Ref<CmpCardButton> CmpCardButton::Spawn(const Ref<Transform>& parent, std::function<void()> onClick) {
    const auto button = ObjFromPrefab<CmpCardButton>(parent);
    if (button) button->CmpCardButton_KivButton->clickCallback = std::move(onClick);
    return button;
}

void CmpCardButton::Refresh(const MatchUpdate::PlayerInfo::CardSpawnData& card, float mana, bool isChosen) {
    if (std::exchange(shownCard, card.defId) != card.defId ||
        std::exchange(shownUse, card.useNumber) != card.useNumber) {
        const auto def = KivDefinition::LookupDefinition<CardDef>(card.defId);
        SetActiveTo(sceneObject, bool(def));
        if (!def) return;
        cost = int(def->manaCost);
        CmpCardButton_Sprite->SetSprite("Card_" + std::string(NameOf(def->rarity)));
        Picture_Sprite->SetSprite(def->IconName());
        Class_Sprite->SetSprite(GetSmallIcon(def->archetype));
        ManaLabel_Label->SetNumber(cost);
        KivCR::Pop(transform, 0.2f, 0.2f);
    }
    const float missing = cost > 0 ? std::clamp(1 - mana / float(cost), 0.0f, 1.0f) : 0;
    Missing_Sprite->SetFillAmount(missing);
    WidgetEffects::UseGreyScale(Picture_Sprite, missing > 0);
    SetActiveTo(Glow_Transform, card.canUse || isChosen);
    CmpCardButton_Sprite->transform->SetLocalPosition({0, isChosen ? 20.0f : 0.0f, 0});
}
