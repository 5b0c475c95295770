#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "engine/scene/Component.hpp"

class CmpFreeItem;
class CmpSpinner;
class Grid;
struct RewardData;

// Items of the store that are free one after the other. The first has its time, and the row moves on when it is taken.
class FreeItemRow : public Component {
public:
    void OnCreated() override;
    void Refresh();   // from the account as it is now
    void Tick();

private:
    void Refill();
    void Click(CmpFreeItem& tile);
    void Take();
    Routine TakeCR(Ptr<RewardData> rewarded);
    Routine SlideCR();

    Ref<Transform> FreeItemSubtitle_Transform, FreeItemSpinner_Transform;
    Ref<Grid> FreeItemGrid_Grid;
    Ref<CmpSpinner> spinner;
    std::vector<Ref<CmpFreeItem>> tiles;   // from left to right
    Ref<CmpFreeItem> spare;                // the next to come in from the right
    std::vector<Vec2> places;
    RoutineHandle taking;
};
