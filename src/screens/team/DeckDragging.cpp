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
#include "ui/KivUITools.hpp"
#include "ui/WidgetExtensions.hpp"

constexpr float GHOST_ALPHA = 0.5f, COVERED_ALPHA = 0.01f;
constexpr float FINGER_SEEK_SPEED = 0.65f, FADE_SECONDS = 0.2f;
constexpr float SLOT_HIT_SHARE = 0.5f, ROW_HIT_SHARE = 0.85f;   // of their boxes
constexpr float FADE_FROM = 0.75f;                              // of a card's way back to its row

// The share shrinks the box around its center: at 0.5, a box 100 wide reacts only to the middle
// 50. Neighbors thus leave a gap in which nothing is hit.
static bool IsOver(const Ref<BoxCollider2D>& collider, float share, Vec3 point) {
    const Bounds box = collider->WorldBounds();
    return collider->IsActiveAndEnabled() && Contains2D({box.center, box.extents * share}, point);
}

static Vec3 Finger() { return {KivUICoordinates::MousePosWorld(), 0}; }

DeckDragging::DeckDragging(InnerScreenTeam& page) : page(page) {
    // Both extra slots are copies of the page's first one, so the page must have its slots before
    // this object is made. They lose their buttons, as they only serve for show and for carrying.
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
    standIn->SlotDrag->OnDragStartFN = [this] { StartCard(); };
    standIn->SlotDrag->OnReleaseSeekFN = [this](float progress) { FadeStandIn(progress); };
    for (const Slot& slot : page.UnitSlotRefs)
        slot->SlotDrag->OnDragStartFN = [this, slot] { StartSlot(slot); };
    auto slots = page.UnitSlotRefs;
    slots.push_back(standIn);
    for (const Slot& slot : slots) {
        slot->SlotDrag->OnDragMoveFN = [this] { Move(); };
        slot->SlotDrag->OnDragReleaseFN = [this](const auto& surface) { Release(surface); };
    }
}

void DeckDragging::AddRow(const UITeam_UnitCardRefs& row) { row.CardDrag->customDrag = standIn->SlotDrag; }

// Draws everything anew from drag, so calling it with an empty record also undoes all that a drag
// has changed.
void DeckDragging::ShowDeck() {
    for (int i = 0; const Slot& slot : page.UnitSlotRefs) {
        const bool isHeld = slot == drag.from;
        WidgetExtensions::SetParentUI(slot->transform,
                                      isHeld ? page.DragPanel : page.UnitSlotsGrid->transform);
        // Slots return to the grid by index, which puts a slot that was held back in its old
        // place. The counter advances for the held one too, so the numbers stay tied to the
        // positions.
        if (!isHeld) slot->transform->SetSiblingIndex(i);
        slot->SetNumber(i++);
        // The held card settles on this very spot, so the slot beneath it all but disappears.
        slot->SetAlpha(slot == drag.overSlot ? COVERED_ALPHA : 1);
        slot->UpgradeButtonW->SetAlpha(isHeld ? 0 : 1);
    }
    for (const Row& row : page.UnitCardRefs)
        row->SetAlpha(drag.card && (row == drag.overRow || row->CardData == drag.card) ? GHOST_ALPHA : 1);

    SetActiveTo(ghost, bool(drag.from));
    if (drag.from) {
        // The ghost previews what would end up in the slot left behind: the card under the held
        // one, or the held card itself while it is over nothing.
        ghost->Populate(drag.overSlot || drag.overRow ? drag.overCard : drag.card);
        ghost->SetAlpha(GHOST_ALPHA);
        ghost->SetNumber(page.GetSlotIndex(drag.from));
        ghost->transform->SetPosition(drag.from->SlotDrag->DragStartP);
    }
    if (drag.card) {
        Held()->SetNumber(page.GetSlotIndex(drag.overSlot));
        SetActiveTo(Held()->NumberWidget, bool(drag.overSlot));
    }

    // The first card is the one that would join the deck, the second the one that would leave it.
    // Swapping two slots changes no member, so the plain totals stay.
    if (drag.overRow)
        page.PopulateTeamStats(drag.overCard->id, drag.card->id);
    else if (!drag.from && drag.overCard)
        page.PopulateTeamStats(drag.card->id, drag.overCard->id);
    else
        page.PopulateTeamStats();
}

void DeckDragging::StartSlot(const Slot& slot) {
    const bool isSeeking =
        std::ranges::any_of(page.UnitSlotRefs, [](const Slot& one) { return one->SlotDrag->IsSeeking(); });
    // Nothing new starts while another card is held or a slot is still flying back, nor from an
    // empty slot.
    if (drag.card || !slot->CardData || isSeeking) return;
    drag = {.card = slot->CardData, .from = slot};
    ShowDeck();
    if (--tipsLeft >= 0) page.ShowTipTOK("ui_team_drag_t", "ui_team_drag_m");
}

void DeckDragging::StartCard() {
    const Row row = GetComponentSafe<UITeam_UnitCardRefs>(standIn->SlotDrag->dragContext);
    if (drag.card || !row || !row->CardInst) return;
    // The missing from marks a card from the list, and the other methods tell the two kinds of
    // drag apart by it.
    drag = {.card = row->CardData};
    SetActiveTo(standIn, true);
    standIn->Populate(drag.card);
    standIn->UpgradeButtonW->SetAlpha(0);
    SetXY(standIn->transform, Vec2(Finger()));
    fadeCR = GAME::RunCR(KivCR::FadeCR(standIn->SlotWidget, 0, 1, FADE_SECONDS));
    KivUITools::FlashAndPop(standIn->transform);
    ShowDeck();
    row->SlideEquip(false, false);
    page.EnterEquip(row);
    page.CenterOnCard(drag.card->id);
}

// Only works out the next state and changes nothing. Slots are tested before rows, so they win
// where both overlap, and the slot that the card came from does not count as a target. Rows count
// only for a card from the deck.
DeckDragging::Drag DeckDragging::DragTo(Vec3 point) const {
    for (const Slot& slot : page.UnitSlotRefs)
        if (slot != drag.from && IsOver(slot->SlotButtonC, SLOT_HIT_SHARE, point))
            return {drag.card, drag.from, slot, {}, slot->CardData};
    if (drag.from)
        for (const Row& row : page.UnitCardRefs)
            if (row->SvIndex >= 0 && row->CardInst && IsOver(row->CardButtonC, ROW_HIT_SHARE, point))
                return {drag.card, drag.from, {}, row, row->CardData};
    return {drag.card, drag.from};
}

void DeckDragging::Move() {
    if (!drag.card) return;
    const Drag before = std::exchange(drag, DragTo(Finger()));
    // Redraws only when the target changes, not on every movement of the finger. The row needs no
    // comparison of its own here, as its card stands in overCard.
    if (drag.overSlot != before.overSlot || drag.overCard != before.overCard) ShowDeck();
    UITeam_UnitSlotDrag& item = *Held()->SlotDrag;
    if (drag.overSlot)
        item.SetSeek(drag.overSlot->transform->Position());
    else if (drag.overRow)
        item.SetSeek(drag.overRow->transform->Position());
    else
        item.SetSeek(Finger(), FINGER_SEEK_SPEED);
}

void DeckDragging::Release(const Ref<SceneObject>& surface) {
    if (!drag.card) return;
    // The drag ends before the drop is carried out, so the page changes its deck with nothing
    // held. The copy still knows where the card came from.
    const Drag dropped = End();
    if (Accept(dropped, surface)) {
        SetActiveTo(standIn, false);
        KSecrets::Tick(eSecretType::DragonDrop, dropped.card);
        return;
    }
    KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathRing);
    if (const Slot& slot = dropped.from) {
        slot->SlotDrag->SetSeek(slot->SlotDrag->DragStartP);
        slot->SlotDrag->SetCollider(false);
    } else if (const Row row = page.GetCardUI(dropped.card->id)) {
        standIn->SlotDrag->SetSeek(row->Picture->transform->Position());
    } else {
        SetActiveTo(standIn, false);
    }
}

// The surface under the finger decides. From a slot, a row means that its card takes that slot,
// and anything else is tried as a swap. From the list, a troop goes to a slot, while a hero is
// taken only by the hero button. False sends the card back.
bool DeckDragging::Accept(const Drag& dropped, const Ref<SceneObject>& surface) {
    const Slot slot = GetComponentSafe<UITeam_UnitSlotRefs>(surface);
    if (dropped.from) {
        const Row row = GetComponentSafe<UITeam_UnitCardRefs>(surface);
        return row ? page.EquipTroopCard(row->CardData, dropped.from) : page.SwapSlots(dropped.from, slot);
    }
    if (page.IsTroopsMode()) return page.EquipTroopCard(dropped.card, slot);
    const Row row = page.GetCardUI(dropped.card->id);
    if (!row || surface != page.HeroButton->object) return false;
    page.EquipHeroCard(row, page.HeroButton->transform->Position());
    return true;
}

// What was at the finger is still there.
DeckDragging::Drag DeckDragging::End() {
    GAME::StopCR(fadeCR);
    // The record is emptied before ShowDeck, which therefore draws the deck at rest.
    const Drag ended = std::exchange(drag, {});
    ShowDeck();
    page.HideTip();
    // Only StartCard enters the equip state, so a drag from a slot has none to leave.
    if (ended.from) return ended;
    page.ExitEquip();
    if (const Row row = page.GetCardUI(ended.card->id); row && row->SvHot) page.OfferButtons(row);
    return ended;
}

void DeckDragging::Cancel() {
    if (!drag.card) return;
    End();
    SetActiveTo(standIn, false);
}

void DeckDragging::FadeStandIn(float progress) {
    standIn->SetAlpha(KivMath::Share(progress, 1, FADE_FROM));
    if (progress >= 1) SetActiveTo(standIn, false);
}
