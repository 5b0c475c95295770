#include "screens/team/DeckDragging.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/BoundsExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Widget.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/MenuEffects.hpp"
#include "screens/team/TeamRefs.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/WidgetExtensions.hpp"

constexpr float GHOST_ALPHA = 0.5f, COVERED_ALPHA = 0.01f;
constexpr float FINGER_SEEK_SPEED = 0.65f, FADE_SECONDS = 0.2f;
constexpr float SLOT_HIT_SHARE = 0.5f, ROW_HIT_SHARE = 0.85f;   // of their boxes
constexpr float FADE_FROM = 0.75f;                              // of a card's way back to its row

static bool IsOver(const Ref<BoxCollider2D>& collider, float share, Vec3 point) {
    const Bounds box = collider->WorldBounds();
    return collider->IsActiveAndEnabled() && Contains2D({box.center, box.extents * share}, point);
}

static Vec3 Finger() { return {KivUICoordinates::MousePosWorld(), 0}; }

DeckDragging::DeckDragging(InnerScreenTeam& page) : page(page) {
    const auto copySlot = [&] {
        const auto copy =
            page.UnitSlotRefs[0]->object->Copy(page.DragPanel)->GetComponent<UITeam_UnitSlotRefs>();
        SetActiveTo(copy, false);
        copy->SlotButton->DestroyNow();
        copy->SlotButtonC->DestroyNow();
        return copy;
    };
    ghost = copySlot();
    ghost->transform->SetParent(page.DeckW->transform);
    standIn = copySlot();
    for (const Slot& slot : page.UnitSlotRefs) {
        slot->SlotDrag->OnDragStartFN = [this, slot] { StartSlot(slot); };
        slot->SlotDrag->OnDragMoveFN = [this] { MoveSlot(); };
        slot->SlotDrag->OnDragReleaseFN = [this](const auto& surface) { ReleaseSlot(surface); };
    }
    UITeam_UnitSlotDrag& drag = *standIn->SlotDrag;
    drag.OnDragStartFN = [this] { StartCard(); };
    drag.OnDragMoveFN = [this] { MoveCard(); };
    drag.OnDragReleaseFN = [this](const auto& surface) { ReleaseCard(surface); };
    drag.OnReleaseSeekFN = [this](float progress) { FadeStandIn(progress); };
}

void DeckDragging::AddRow(const UITeam_UnitCardRefs& row) { row.CardDrag->customDrag = standIn->SlotDrag; }

bool DeckDragging::IsSlotSeeking() const {
    return std::ranges::any_of(page.UnitSlotRefs,
                               [](const Slot& slot) { return slot->SlotDrag->IsSeeking(); });
}

DeckDragging::Slot DeckDragging::SlotAt(Vec3 point) const {
    for (const Slot& slot : page.UnitSlotRefs)
        if (slot != draggedSlot && IsOver(slot->SlotButtonC, SLOT_HIT_SHARE, point)) return slot;
    return {};
}

// Answers whether that is another target than before, whose preview is then undone.
bool DeckDragging::SnapTo(const Ref<Component>& target, const Ptr<CardDef>& card) {
    if (snapTarget == target && snapCard == card) return false;
    snapTarget = target;
    snapCard = card;
    for (const Slot& slot : page.UnitSlotRefs) slot->SetAlpha(1);
    for (const Row& row : page.UnitCardRefs)
        row->SetAlpha(draggedCard && row->CardData == draggedCard ? GHOST_ALPHA : 1);
    page.PopulateTeamStats();
    return true;
}

// What will lie where the dragged slot came from.
void DeckDragging::ShowGhost(const Ptr<CardDef>& card) {
    SetActiveTo(ghost, true);
    ghost->Populate(card);
    ghost->SetAlpha(GHOST_ALPHA);
    ghost->SetNumber(page.GetSlotIndex(draggedSlot));
    ghost->transform->SetPosition(draggedSlot->SlotDrag->DragStartP);
}

void DeckDragging::StartSlot(const Slot& slot) {
    if (draggedSlot || !slot->CardData || IsSlotSeeking()) return;
    draggedSlot = slot;
    SetActiveTo(slot->NumberWidget, false);
    slot->UpgradeButtonW->SetAlpha(0);
    WidgetExtensions::SetParentUI(slot->transform, page.DragPanel);
    ShowGhost(slot->CardData);
    if (--tipsLeft >= 0) page.ShowTipTOK("ui_team_drag_t", "ui_team_drag_m");
}

void DeckDragging::MoveSlot() {
    if (!draggedSlot) return;
    const Vec3 finger = Finger();
    const Slot slot = SlotAt(finger);
    const auto found = std::ranges::find_if(page.UnitCardRefs, [&](const Row& row) {
        return row->SvIndex >= 0 && row->CardInst && IsOver(row->CardButtonC, ROW_HIT_SHARE, finger);
    });
    const Row row = slot || found == page.UnitCardRefs.end() ? Row() : *found;
    const Ptr<CardDef> card = slot ? slot->CardData : row ? row->CardData : draggedSlot->CardData;
    if (SnapTo(slot ? Ref<Component>(slot) : Ref<Component>(row), card)) {
        ShowGhost(card);
        SetActiveTo(draggedSlot->NumberWidget, false);
        if (slot) {
            slot->SetAlpha(COVERED_ALPHA);
            draggedSlot->SetNumber(page.GetSlotIndex(slot));
        } else if (row) {
            row->SetAlpha(GHOST_ALPHA);
            page.PopulateTeamStats(card->id, draggedSlot->CardId());
        }
    }
    UITeam_UnitSlotDrag& drag = *draggedSlot->SlotDrag;
    snapTarget ? drag.SetSeek(snapTarget->transform->Position()) : drag.SetSeek(finger, FINGER_SEEK_SPEED);
}

void DeckDragging::ReleaseSlot(const Ref<SceneObject>& surface) {
    const Slot dragged = draggedSlot;
    if (!dragged) return;
    const auto card = dragged->CardData;
    const Row row = GetComponentSafe<UITeam_UnitCardRefs>(surface);
    const Slot target = GetComponentSafe<UITeam_UnitSlotRefs>(surface);
    const bool swaps = target && target != dragged;
    UITeam_UnitSlotDrag& drag = *dragged->SlotDrag;
    drag.SetSeek(drag.DragStartP);
    if (swaps || (row && page.EquipTroopCard(row->CardData, dragged))) {
        drag.EndSeek();
        Exit(false);
        if (swaps) page.SwapSlots(dragged, target);
        KSecrets::Tick(eSecretType::DragonDrop, card);
    } else {
        drag.SetCollider(false);
        KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathRing);
        Exit(false);
    }
}

void DeckDragging::StartCard() {
    const Row row = GetComponentSafe<UITeam_UnitCardRefs>(standIn->SlotDrag->dragContext);
    if (draggedCard || !row || !row->CardInst) return;
    draggedCard = row->CardData;
    SetActiveTo(standIn, true);
    standIn->Populate(draggedCard);
    SetActiveTo(standIn->NumberWidget, false);
    standIn->UpgradeButtonW->SetAlpha(0);
    SetXY(standIn->transform, Vec2(Finger()));
    fadeCR = GAME::RunCR(KivCR::FadeCR(standIn->SlotWidget, 0, 1, FADE_SECONDS));
    FlashAndPop(standIn->transform);
    row->SetAlpha(GHOST_ALPHA);
    row->SlideEquip(false, false);
    page.EnterEquip(row);
    page.CenterOnCard(draggedCard->id);
}

void DeckDragging::MoveCard() {
    if (!draggedCard) return;
    const Slot slot = SlotAt(Finger());
    if (SnapTo(slot, slot ? slot->CardData : nullptr)) {
        SetActiveTo(standIn->NumberWidget, false);
        if (slot) {
            slot->SetAlpha(COVERED_ALPHA);
            standIn->SetNumber(page.GetSlotIndex(slot));
            page.PopulateTeamStats(draggedCard->id, slot->CardId());
        }
    }
    UITeam_UnitSlotDrag& drag = *standIn->SlotDrag;
    slot ? drag.SetSeek(slot->transform->Position()) : drag.SetSeek(Finger(), FINGER_SEEK_SPEED);
}

void DeckDragging::ReleaseCard(const Ref<SceneObject>& surface) {
    const auto card = draggedCard;
    if (!card) return;
    GAME::StopCR(fadeCR);
    const Row row = page.GetCardUI(card->id);
    if (page.IsTroopsMode() && page.EquipTroopCard(card, GetComponentSafe<UITeam_UnitSlotRefs>(surface))) {
        KSecrets::Tick(eSecretType::DragonDrop, card);
    } else if (page.IsHeroMode() && row && surface == page.HeroButton->object) {
        page.EquipHeroCard(row, page.HeroButton->transform->Position());
    } else {
        KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathRing);
        Exit(!row);
        if (!row) return;
        standIn->SlotDrag->SetSeek(row->Picture->transform->Position());
        return;
    }
    Exit(true);
}

void DeckDragging::FadeStandIn(float progress) {
    standIn->SetAlpha(KivMath::Share(progress, 1, FADE_FROM));
    if (progress >= 1) SetActiveTo(standIn, false);
}

void DeckDragging::Exit(bool resetPosition) {
    if (!draggedSlot && !draggedCard) return;
    if (const Slot slot = std::exchange(draggedSlot, {})) {
        WidgetExtensions::SetParentUI(slot->transform, page.UnitSlotsGrid->transform);
        slot->transform->SetSiblingIndex(page.GetSlotIndex(slot));
        slot->SetNumber(page.GetSlotIndex(slot));
        slot->UpgradeButtonW->SetAlpha(1);
        if (resetPosition) {
            slot->SlotDrag->SetSeek(slot->SlotDrag->DragStartP);
            slot->SlotDrag->EndSeek();
        }
    }
    if (const auto card = std::exchange(draggedCard, nullptr)) {
        page.ExitEquip();
        if (const Row row = page.GetCardUI(card->id); row && row->SvHot) page.OfferButtons(row);
    }
    if (resetPosition) SetActiveTo(standIn, false);
    SetActiveTo(ghost, false);
    SnapTo({}, nullptr);
    for (const Row& row : page.UnitCardRefs) row->SetAlpha(1);
    page.HideTip();
}
