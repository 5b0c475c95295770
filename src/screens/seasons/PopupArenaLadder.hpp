#pragma once
#include "ui/popups/PopupWindow.hpp"

class ArenaDef;
class CardDef;
class KivHotGrid;
class Label;
class ScrollView;
class Sprite;
class UIArenaCardRefs;
class UIArenaLargeRefs;
class UIArenaSmallRefs;

struct PopupArenaLadderContent {
    bool DoArenaUnlock = false, CloseAfterUnlock = false;
};

// Of a league's name: its edge and its gradient; and the light behind its shield.
struct LeagueColor_t {
    Color Effect, Top, Bottom, Glow;
};

// All arenas: a ladder of rows, and beside it the page of the row in its middle. It also celebrates a new arena.
class PopupArenaLadder : public PopupWindow {
public:
    std::vector<LeagueColor_t> LeagueColors;   // by tier

    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    void LocalizationChanged(eKivLocLanguage newLanguage) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    // An arena, or else the token of a league's ribbon.
    struct GridItem_t {
        Ptr<ArenaDef> Arena;
        const char* SplitToken = nullptr;
    };

    void InitializeLists();
    void PopulateArenaBar();
    int FindSmallArena(int tier) const;
    int FindLargeArena(int tier) const;
    void OnArenaSmallHot(UIArenaSmallRefs& row);
    void CenterOnCurrentArena();
    void FadeOutSelf();
    void FadeInSelf();
    Routine ArenaUnlockCR();

    // ArenaLadderRows.cpp
    const LeagueColor_t* GetLeagueColor(int tier) const;
    void PopulateArenaSmall(UIArenaSmallRefs& row);
    void PopulatePole(UIArenaSmallRefs& row) const;
    void PopulateArenaLarge(UIArenaLargeRefs& page);
    void PopulateArenaCards(UIArenaLargeRefs& page);
    void PopulateArenaCard(UIArenaCardRefs& card, const Ptr<CardDef>& cardDef);
    void ClickedArenaCard(const UIArenaCardRefs& card);
    void RefreshReleases();
    static void Announce(const Ref<Transform>& part);
    static void PlayUnlockSounds();

    Ref<KivHotGrid> ArenaSmallGrid_KivHotGrid, ArenaLargeGrid_KivHotGrid;
    Ref<ScrollView> ArenaSmallSV_ScrollView, ArenaLargeSV_ScrollView;
    Ref<Label> ProgressValue_Label;
    Ref<Sprite> ProgressFill_Sprite;
    std::vector<GridItem_t> ArenaSmallList;   // both begin with the highest
    std::vector<Ptr<ArenaDef>> ArenaLargeList;
    std::vector<Ref<UIArenaSmallRefs>> ArenaSmallRefs;
    std::vector<Ref<UIArenaLargeRefs>> ArenaLargeRefs;
    PopupArenaLadderContent Content;
    float TickTimer = 0;   // seconds until releases are looked at again
};
