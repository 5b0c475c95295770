/*
 * Tints a single icon with one of two colours that are handed over at spawn.
 */
#include "ui/widgets/CmpPageDot.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(CmpPageDot, KivCmp, pageIcon_Sprite)

Ref<CmpPageDot> CmpPageDot::Spawn(const Ref<Transform>& parent, Color selected, Color notSelected) {
    const auto dot = ObjFromPrefab<CmpPageDot>(parent);
    if (!dot) return {};
    dot->selected = selected;
    dot->notSelected = notSelected;
    // The colours have to be set before this, since SetSelected reads them to tint the icon.
    dot->SetSelected(false);
    return dot;
}

void CmpPageDot::SetSelected(bool status) {
    isSelected = status;
    pageIcon_Sprite->SetColor(status ? selected : notSelected);
}
