/*
 * Declares the list row for one season challenge. Spawn binds the row to a challenge and draws it;
 * after that, Refresh has to be called whenever the challenge's progress or collected state
 * changes.
 */
#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;
struct SeasonChallengeInst;

// One challenge in a list: a tap explains it or, once it is done, collects its season points.
class CmpChallengeEntry : public KivCmp {
public:
    // Refresh and the tap handler use it without a null check.
    Ptr<SeasonChallengeInst> inst;

    static Ref<CmpChallengeEntry> Spawn(const Ref<Transform>& parent,
                                        const Ptr<SeasonChallengeInst>& challenge);
    void Refresh();

private:
    void OnFirstSpawn() override;
    void ClearNewFlag();
    void ShowInfo();
    void Collect();

    // Each state has its own group of widgets. Refresh fills all the groups, and the active
    // transform decides which one is seen.
    Ref<KivButton> ClickOverlay_KivButton;
    Ref<Transform> InProgressState_Transform, CollectState_Transform, CompletedState_Transform,
        NewLabel_Transform;
    Ref<Label> InProgressTitleLabel_Label, CollectTitleLabel_Label, CompletedTitleLabel_Label,
        InProgressTokenAmountLabel_Label, CollectTokenAmountLabel_Label, CompletedTokenAmount_Label,
        InProgressFillLabel_Label, CollectFillLabel_Label;
    Ref<Sprite> InProgressFill_Sprite;
};
