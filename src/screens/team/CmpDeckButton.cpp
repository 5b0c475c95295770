/*
 * Shows one deck as a button with its hero card and number, and reports clicks to whoever filled
 * it. Spawn yields an unselected button, SetContent gives it a team and a callback, and
 * SetSelection switches its look. SetContent has to come before a selection with sound, since the
 * voice belongs to the hero found there.
 */
#include "screens/team/CmpDeckButton.hpp"
#include "account/records/CollectionRecords.hpp"
#include "content/KivDefinition.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/cards/CardPicture.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/KivButton.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(CmpDeckButton, KivCmp, Card_CardPicture, Card_KivButton, SelectButton_KivButton,
          SelectButtonlabel_Label, selectedOutline_Transform)

Ref<CmpDeckButton> CmpDeckButton::Spawn(const Ref<Transform>& parent) {
    const auto button = ObjFromPrefab<CmpDeckButton>(parent);
    Reset(button->transform);
    button->SetSelection(false, false);
    return button;
}

void CmpDeckButton::OnFirstSpawn() {
    // Both the card and the button below lead to the same handler, so it makes no difference which
    // one is hit.
    Card_KivButton->clickCallback = SelectButton_KivButton->clickCallback = [this] { Clicked(); };
}

void CmpDeckButton::SetContent(const Ptr<TeamInst>& team, std::function<void(CmpDeckButton&)> clicked) {
    // Without a team the card and the hero stay null and index is -1, which gives the question
    // mark. With a team, index 0 reads as 1.
    const auto card = team ? KivDefinition::LookupDefinition<CardDef>(team->ruvududoCardDefId) : nullptr;
    index = team ? team->teamIndex : -1;
    onClick = std::move(clicked);
    pDef = card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
    Card_CardPicture->Show(card);
    SelectButtonlabel_Label->SetText(pDef ? std::to_string(index + 1) : "?");
}

void CmpDeckButton::SetSelection(bool isSelected, bool playSound) {
    selected = isSelected;
    SetActiveTo(selectedOutline_Transform, selected);
    // Highlights are cleared on every change, so that a flash from an earlier selection does not
    // linger on a button that loses it.
    for (const auto& widget : sceneObject->GetComponentsInChildren<Widget>(true))
        WidgetEffects::ClearHighlight(widget);
    WidgetEffects::UseGreyScale(Ref<Widget>(Card_CardPicture->picture), !selected);
    if (!selected) return;
    KivCR::Pop(transform, 0.2f, 0.2f);
    FlashAll(transform, GameDefinition().fullFlashHighlight);
    // The button without a hero has no voice to play and stays silent.
    if (pDef && playSound) pDef->PlayVoice(RuvududoVoiceType::Equiped);
}

void CmpDeckButton::Clicked() {
    if (onClick) onClick(*this);
}
