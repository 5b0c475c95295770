/*
 * Lets the player rearrange the team by dragging, in two kinds of drag that share one ending. A
 * filled slot can be dropped on another slot to swap the two, or on a collection row to take that
 * row's card; a card from a row is carried by FakeUnitSlot and dropped on a slot or on the hero
 * button. DraggingSlot or DraggingCard marks the running drag, and the move and release handlers
 * do nothing without it. While moving, SnapTo holds the current target in snapTarget so that a
 * preview is rebuilt when the target changes. ExitDrag clears all of this again.
 */
#include "account/PlayerManager.hpp"
#include "account/records/CollectionRecords.hpp"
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
constexpr float FINGER_SEEK_SPEED = 0.65f, FAKE_FADE_SECONDS = 0.2f;
constexpr float SLOT_HIT_SHARE = 0.5f, ROW_HIT_SHARE = 0.85f;   // of their boxes
constexpr float FADE_FROM = 0.75f;                              // of a card's way back to its row

// Shrinks the box around its centre before testing: a box reaching 60 to each side takes a finger
// within 30 of its centre at a share of 0.5. Neighbours thus have a dead zone between them where
// nothing snaps.
static bool IsOver(const Ref<BoxCollider2D>& collider, float share, Vec3 point) {
    const Bounds box = collider->WorldBounds();
    return collider->IsActiveAndEnabled() && Contains2D({box.center, box.extents * share}, point);
}

static Vec3 Finger() { return {KivUICoordinates::MousePosWorld(), 0}; }

void InnerScreenTeam::InitDragging() {
    const auto copySlot = [this] {
        const auto copy = UnitSlotRefs[0]->object->Copy(DragPanel)->GetComponent<UITeam_UnitSlotRefs>();
        SetActiveTo(copy, false);
        // The copies are pictures to look at, so they lose the button and the collider of the slot
        // they were made from.
        copy->SlotButton->DestroyNow();
        copy->SlotButtonC->DestroyNow();
        return copy;
    };
    GhostSlotUI = copySlot();
    GhostSlotUI->transform->SetParent(DeckW->transform);
    FakeUnitSlot = copySlot();
    // The start handler holds the slot itself and not its index, so it stays right after SwapSlots
    // has reordered UnitSlotRefs.
    for (const Slot& slot : UnitSlotRefs) {
        slot->SlotDrag->OnDragStartFN = [this, slot] { OnSlotDrag_Start(slot); };
        slot->SlotDrag->OnDragMoveFN = [this] { OnSlotDrag_Move(); };
        slot->SlotDrag->OnDragReleaseFN = [this](const auto& surface) { OnSlotDrag_Release(surface); };
    }
    UITeam_UnitSlotDrag& fake = *FakeUnitSlot->SlotDrag;
    fake.OnDragStartFN = [this] { OnFakeSlotDrag_Start(); };
    fake.OnDragMoveFN = [this] { OnFakeSlotDrag_Move(); };
    fake.OnDragReleaseFN = [this](const auto& surface) { OnFakeSlotDrag_Release(surface); };
    fake.OnReleaseSeekFN = [this](float progress) { OnFakeSlotDrag_Seek(progress); };
}

bool InnerScreenTeam::IsSlotSeeking() const {
    return std::ranges::any_of(UnitSlotRefs, [](const Slot& slot) { return slot->SlotDrag->IsSeeking(); });
}

// Leaves out the dragged slot, which lies under the finger itself and would otherwise be found as
// its own target. During a card drag DraggingSlot is empty, so no slot is left out. The result is
// empty when the finger is over none.
InnerScreenTeam::Slot InnerScreenTeam::SlotAt(Vec3 point) const {
    for (const Slot& slot : UnitSlotRefs)
        if (slot != DraggingSlot && IsOver(slot->SlotButtonC, SLOT_HIT_SHARE, point)) return slot;
    return {};
}

// Answers whether that is another target than before, whose preview is then undone.
bool InnerScreenTeam::SnapTo(const Ref<Component>& target) {
    if (std::exchange(snapTarget, target) == target) return false;
    for (const Slot& slot : UnitSlotRefs) slot->SetAlpha(1);
    // The row whose card is being dragged stays half transparent through changes of target; the
    // other rows become opaque again.
    for (const Row& row : UnitCardRefs)
        row->SetAlpha(DraggingCard && row->CardData == DraggingCard ? GHOST_ALPHA : 1);
    PopulateTeamStats();
    return true;
}

// What will lie where the dragged slot came from.
void InnerScreenTeam::PopulateGhostSlot(const Ptr<CardDef>& card) {
    SetActiveTo(GhostSlotUI, true);
    GhostSlotUI->Populate(card);
    GhostSlotUI->SetAlpha(GHOST_ALPHA);
    // UnitSlotRefs keeps its order until the drop, so this is still the number of the place the
    // slot was taken from.
    GhostSlotUI->SetNumber(GetSlotIndex(DraggingSlot));
    GhostSlotUI->transform->SetPosition(DraggingSlot->SlotDrag->DragStartP);
}

void InnerScreenTeam::OnSlotDrag_Start(const Slot& slot) {
    // An empty slot can't be dragged, and no drag starts while another runs or a slot is still
    // flying home from a failed drop.
    if (DraggingSlot || !slot->CardData || IsSlotSeeking()) return;
    DraggingSlot = slot;
    SetActiveTo(slot->NumberWidget, false);
    slot->UpgradeButtonW->SetAlpha(0);
    // Taken out of the grid for the length of the drag; ExitDrag puts it back at its index.
    WidgetExtensions::SetParentUI(slot->transform, DragPanel);
    PopulateGhostSlot(slot->CardData);
    // A counter at 2 shows the tip for two drags, as it drops to 1 and 0, and no more once it is
    // negative.
    if (--DragTipCounter >= 0) ShowTipTOK("ui_team_drag_t", "ui_team_drag_m");
}

void InnerScreenTeam::OnSlotDrag_Move() {
    if (!DraggingSlot) return;
    const Vec3 finger = Finger();
    const Slot slot = SlotAt(finger);
    const auto found = std::ranges::find_if(UnitCardRefs, [&](const Row& row) {
        return row->SvIndex >= 0 && row->CardInst && IsOver(row->CardButtonC, ROW_HIT_SHARE, finger);
    });
    // A slot wins over a row when the finger is over both.
    const Row row = slot || found == UnitCardRefs.end() ? Row() : *found;
    if (SnapTo(slot ? Ref<Component>(slot) : Ref<Component>(row))) {
        // The ghost at the old place shows what the drop would bring there: the other slot's card,
        // the row's card, or the dragged card itself when there is no target.
        PopulateGhostSlot(slot ? slot->CardData : row ? row->CardData : DraggingSlot->CardData);
        SetActiveTo(DraggingSlot->NumberWidget, false);
        if (slot) {
            slot->SetAlpha(COVERED_ALPHA);
            DraggingSlot->SetNumber(GetSlotIndex(slot));
        } else if (row) {
            row->SetAlpha(GHOST_ALPHA);
            // The card coming in is given first and the one it replaces second, as in
            // OnFakeSlotDrag_Move.
            PopulateTeamStats(row->CardData->id, DraggingSlot->CardId());
        }
    }
    UITeam_UnitSlotDrag& drag = *DraggingSlot->SlotDrag;
    // Runs on each move, even with an unchanged target. Over a target the slot heads for the
    // target's place, elsewhere it follows the finger at its own speed.
    snapTarget ? drag.SetSeek(snapTarget->transform->Position()) : drag.SetSeek(finger, FINGER_SEEK_SPEED);
}

void InnerScreenTeam::OnSlotDrag_Release(const Ref<SceneObject>& surface) {
    // Slot and card are kept in locals because ExitDrag clears DraggingSlot and equipping may give
    // the slot another card, while the secret is ticked with the card that was dragged.
    const Slot dragged = DraggingSlot;
    if (!dragged) return;
    const auto card = dragged->CardData;
    const Row row = GetComponentSafe<UITeam_UnitCardRefs>(surface);
    const Slot target = GetComponentSafe<UITeam_UnitSlotRefs>(surface);
    const bool swaps = target && target != dragged;
    UITeam_UnitSlotDrag& drag = *dragged->SlotDrag;
    // The way home is set whatever the outcome. A successful drop ends it at once; a failed one
    // leaves it running, and IsSlotSeeking holds off new slot drags meanwhile.
    drag.SetSeek(drag.DragStartP);
    if (swaps || (row && EquipTroopCard(row->CardData, dragged))) {
        drag.EndSeek();
        // Must come before SwapSlots, as it puts the slot back into the grid by its index in the
        // old order.
        ExitDrag(false);
        if (swaps) SwapSlots(dragged, target);
        KSecrets::Tick(eSecretType::DragonDrop, card);
    } else {
        drag.SetCollider(false);
        KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathRing);
        ExitDrag(false);
    }
}

void InnerScreenTeam::SwapSlots(const Slot& dragged, const Slot& target) {
    // Both slots must be in UnitSlotRefs. The indices are read before anything moves, and the same
    // pair is swapped in the deck and in the slots, so that entry i of one still belongs to entry
    // i of the other. With a = 0 and b = 3, ids 10 and 40 become 40 and 10, and the two slots
    // trade places along with them.
    const auto a = size_t(GetSlotIndex(dragged)), b = size_t(GetSlotIndex(target));
    TeamInst& deck = *PlayerManager::CurrentTeam();
    std::swap(deck.equippedCardsDefIds[a], deck.equippedCardsDefIds[b]);
    deck.isEdited = true;
    std::swap(UnitSlotRefs[a], UnitSlotRefs[b]);
    PopulateUnitSlots(false);
    FlashAndPop(dragged->transform);
    FlashAndPop(target->transform);
    KivAudio::PlaySound(eSoundFXType::UI_Team_Button);
}

void InnerScreenTeam::OnFakeSlotDrag_Start() {
    // The row is the one the drag began on. One without a CardInst can't be dragged, and
    // DraggingCard then stays null, which turns the later move and release into no-ops.
    const Row row = GetComponentSafe<UITeam_UnitCardRefs>(FakeUnitSlot->SlotDrag->dragContext);
    if (DraggingCard || !row || !row->CardInst) return;
    DraggingCard = row->CardData;
    SetActiveTo(FakeUnitSlot, true);
    FakeUnitSlot->Populate(DraggingCard);
    SetActiveTo(FakeUnitSlot->NumberWidget, false);
    FakeUnitSlot->UpgradeButtonW->SetAlpha(0);
    SetXY(FakeUnitSlot->transform, Vec2(Finger()));
    // The handle is kept so that the release can stop the fade; otherwise it would go on writing
    // the alpha that OnFakeSlotDrag_Seek sets on the way back.
    fakeFadeCR = GAME::RunCR(KivCR::FadeCR(FakeUnitSlot->SlotWidget, 0, 1, FAKE_FADE_SECONDS));
    FlashAndPop(FakeUnitSlot->transform);
    row->SetAlpha(GHOST_ALPHA);
    row->SlideEquip(false, false);
    // Paired with ExitEquip, which ExitDrag calls for a card drag.
    EnterEquip(row);
    CenterOnCard(DraggingCard->id);
}

void InnerScreenTeam::OnFakeSlotDrag_Move() {
    if (!DraggingCard) return;
    const Slot slot = SlotAt(Finger());
    if (SnapTo(slot)) {
        SetActiveTo(FakeUnitSlot->NumberWidget, false);
        if (slot) {
            slot->SetAlpha(COVERED_ALPHA);
            FakeUnitSlot->SetNumber(GetSlotIndex(slot));
            PopulateTeamStats(DraggingCard->id, slot->CardId());
        }
    }
    UITeam_UnitSlotDrag& drag = *FakeUnitSlot->SlotDrag;
    slot ? drag.SetSeek(slot->transform->Position()) : drag.SetSeek(Finger(), FINGER_SEEK_SPEED);
}

void InnerScreenTeam::OnFakeSlotDrag_Release(const Ref<SceneObject>& surface) {
    const auto card = DraggingCard;
    if (!card) return;
    GAME::StopCR(fakeFadeCR);
    // Looked up afresh, since the card may have no row by the time it is dropped.
    const Row row = GetCardUI(card->id);
    if (IsTroopsMode() && EquipTroopCard(card, GetComponentSafe<UITeam_UnitSlotRefs>(surface))) {
        KSecrets::Tick(eSecretType::DragonDrop, card);
    } else if (IsHeroMode() && row && surface == HeroButton->object) {
        EquipHeroCard(row, HeroButton->transform->Position());
    } else {
        KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathRing);
        // With a row to return to, the fake slot stays visible and flies to the row's picture, and
        // OnFakeSlotDrag_Seek hides it on arrival. Without one it is hidden right here.
        ExitDrag(!row);
        if (!row) return;
        FakeUnitSlot->SlotDrag->SetSeek(row->Picture->transform->Position());
        if (row->SvHot) OfferButtons(row);
        return;
    }
    ExitDrag(true);
}

void InnerScreenTeam::OnFakeSlotDrag_Seek(float progress) {
    // Fades over the last quarter of the way: alpha is 1 at progress 0.75, 0.5 at 0.875 and 0 at
    // 1.
    FakeUnitSlot->SetAlpha(KivMath::Share(progress, 1, FADE_FROM));
    if (progress >= 1) SetActiveTo(FakeUnitSlot, false);
}

// Ends either kind of drag and does nothing when none runs. With resetPosition the slot is sent
// home at once and the fake slot hidden; without it the caller decides how they travel.
void InnerScreenTeam::ExitDrag(bool resetPosition) {
    if (!DraggingSlot && !DraggingCard) return;
    if (const Slot slot = std::exchange(DraggingSlot, {})) {
        WidgetExtensions::SetParentUI(slot->transform, UnitSlotsGrid->transform);
        slot->transform->SetSiblingIndex(GetSlotIndex(slot));
        slot->SetNumber(GetSlotIndex(slot));
        slot->UpgradeButtonW->SetAlpha(1);
        if (resetPosition) {
            slot->SlotDrag->SetSeek(slot->SlotDrag->DragStartP);
            slot->SlotDrag->EndSeek();
        }
    }
    if (std::exchange(DraggingCard, nullptr)) ExitEquip();
    if (resetPosition) SetActiveTo(FakeUnitSlot, false);
    SetActiveTo(GhostSlotUI, false);
    // Comes after both drag fields are cleared, so that the dragged card's row isn't made half
    // transparent again.
    SnapTo({});
    // SnapTo returns early when there was no target, yet the start of a card drag has already
    // dimmed its row, so the rows are reset here in any case.
    for (const Row& row : UnitCardRefs) row->SetAlpha(1);
    HideTip();
}
