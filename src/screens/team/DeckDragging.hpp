#pragma once
#include "engine/core/Routine.hpp"
#include "screens/team/TeamRefs.hpp"

class InnerScreenTeam;

// Dragging on the Team page, one thing at a time: a slot of the deck, onto another slot or a card of the collection; or
// such a card, onto a slot or the hero.
class DeckDragging {
public:
    using Slot = Ref<UITeam_UnitSlotRefs>;
    using Row = Ref<UITeam_UnitCardRefs>;

    explicit DeckDragging(InnerScreenTeam& page);
    void AddRow(const UITeam_UnitCardRefs& row);   // of the collection
    void Exit(bool resetPosition);
    const Slot& DraggedSlot() const { return draggedSlot; }
    const Ptr<CardDef>& DraggedCard() const { return draggedCard; }

private:
    void StartSlot(const Slot& slot);
    void MoveSlot();
    void ReleaseSlot(const Ref<SceneObject>& surface);
    void StartCard();
    void MoveCard();
    void ReleaseCard(const Ref<SceneObject>& surface);
    void FadeStandIn(float progress);
    bool IsSlotSeeking() const;
    Slot SlotAt(Vec3 point) const;
    bool SnapTo(const Ref<Component>& target, const Ptr<CardDef>& card);
    void ShowGhost(const Ptr<CardDef>& card);

    InnerScreenTeam& page;
    Slot draggedSlot;
    Ptr<CardDef> draggedCard;    // its row may be lent to another card meanwhile
    Slot standIn;                // follows the finger for the card
    Slot ghost;                  // lies where the dragged slot came from
    Ref<Component> snapTarget;   // the slot or row under the finger
    Ptr<CardDef> snapCard;       // that it holds
    int tipsLeft = 3;
    RoutineHandle fadeCR;
};
