#pragma once
#include "ui/popups/PopupWindow.hpp"

class ArenaDef;
class KivHotGrid;
class Label;
class ScrollView;
class Sprite;
class UIArenaLargeRefs;
class UIArenaSmallRefs;

struct PopupArenaLadderContent {
    bool DoArenaUnlock = false, CloseAfterUnlock = false;
};

// All arenas: a ladder of rows, and beside it the page of the row in its middle. It also celebrates a new arena.
class PopupArenaLadder : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    void LocalizationChanged(eKivLocLanguage newLanguage) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void Cleanup() override;

private:
    void InitializeLists();
    void PopulateArenaBar();
    void OnArenaSmallHot(UIArenaSmallRefs& row);
    void CenterOnCurrentArena();
    Routine ArenaUnlockCR();

    Ref<KivHotGrid> ArenaSmallGrid_KivHotGrid, ArenaLargeGrid_KivHotGrid;
    Ref<ScrollView> ArenaSmallSV_ScrollView, ArenaLargeSV_ScrollView;
    Ref<Label> ProgressValue_Label;
    Ref<Sprite> ProgressFill_Sprite;
    std::vector<Ptr<ArenaDef>> ArenaLargeList,
        ArenaSmallList;   // the highest first; none stands for a league's ribbon
    std::vector<Ref<UIArenaSmallRefs>> ArenaSmallRefs;
    std::vector<Ref<UIArenaLargeRefs>> ArenaLargeRefs;
    PopupArenaLadderContent Content;
    RoutineHandle unlocking;
    float TickTimer = 0;   // seconds until releases are looked at again
};
