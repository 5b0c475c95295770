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

    struct Drag {
        Ptr<CardDef> card;   // none: nothing is dragged
        Slot from;           // none: the card comes from the collection
        Slot overSlot;       // below the finger: one of these, or none
        Row overRow;
        Ptr<CardDef> overCard;   // in that one: the row may be lent to another card meanwhile
    };

    explicit DeckDragging(InnerScreenTeam& page);
    void AddRow(const UITeam_UnitCardRefs& row);   // of the collection
    const Drag& Current() const { return drag; }
    void ShowDeck();   // as it would be after letting go
    void Cancel();

private:
    void StartSlot(const Slot& slot);
    void StartCard();
    Drag DragTo(Vec3 point) const;
    void Move();
    void Release(const Ref<SceneObject>& surface);
    bool Accept(const Drag& dropped, const Ref<SceneObject>& surface);
    Drag End();
    void FadeStandIn(float progress);
    const Slot& Held() const { return drag.from ? drag.from : standIn; }   // at the finger

    InnerScreenTeam& page;
    Drag drag;
    Slot standIn;   // follows the finger for a card of the collection
    Slot ghost;     // lies where the dragged slot came from
    int tipsLeft = 3;
    RoutineHandle fadeCR;
};
