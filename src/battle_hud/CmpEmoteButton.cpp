#include "battle_hud/CmpEmoteButton.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/EmoteDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(CmpEmoteButton, KivCmp, Icon_Sprite, CmpEmoteButton_KivButton)

Ref<CmpEmoteButton> CmpEmoteButton::Spawn(const Ref<Transform>& parent, std::function<void(int)> onClick) {
    const auto button = ObjFromPrefab<CmpEmoteButton>(parent);
    if (button)
        button->CmpEmoteButton_KivButton->clickCallback = [self = button, onClick = std::move(onClick)] {
            onClick(self->emoteId);
        };
    return button;
}

void CmpEmoteButton::SetContent(int id) {
    emoteId = id;
    const auto def = KivDefinition::LookupDefinition<EmoteDef>(id);
    SetActiveTo(sceneObject, bool(def));
    if (def) Icon_Sprite->SetSprite(def->IconName());
}
