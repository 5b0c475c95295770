#pragma once
#include "hub/UIInnerScreen.hpp"

class CmpArenaCard;
class CmpChestSlot;
class CmpInfoBox;
class CmpQuest;
class CmpSeason;
class CmpSpinner;
class Grid;
class KivButton;
class KivLabel;
class Label;
struct ChestInst;
struct OpenChestData;

// The page the hub opens on: the way into battle, the player's arena, and the chests.
class InnerScreenHome : public UIInnerScreen {
public:
    static inline Ref<InnerScreenHome> instance;

    ~InnerScreenHome() override;
    eMainSelectionType ScreenType() const override { return eMainSelectionType::Home; }
    void OnAwake() override;
    void Init(bool initialInit) override;
    void OnGainFocus() override;
    void CenteringTo() override;
    void OnCentered() override;
    void Tick(float dt) override;
    void ShowAnew() override;

    // Whether the page waits for the server. Everything around it then refuses to act.
    static bool InNetworkCall();
    bool IsBusy() const override { return InNetworkCall(); }

    void OnPlayButtonClicked(bool ignorePopupCheck);
    void DontShowFullChestWarningAgain() { shownFullChestWarning = true; }
    void RefreshCrownEnergy();
    void UpdateChests(float effectDelay, bool initialInit);
    void RefreshChests(float effectDelay);
    Routine WaitForChestsCR();   // until each shows what it holds

    // InnerScreenHomeChests.cpp: the chest at that place leaves the column, and the completion is told which it was.
    RoutineHandle CollectChestSlotOfIndex(int index,
                                          std::function<void(const Ptr<ChestInst>&)> onFinished = nullptr);
    bool inChestSequence = false;

    Ref<KivButton> PlayButton_KivButton;
    Ref<Transform> PlayGlow_Transform, CrownContainer_Transform, NoCrownContainer_Transform;
    Ref<Label> CrownProgressLabel_Label, NoCrownLabel_Label;
    Ref<KivLabel> ChestDescLabel_KivLabel;
    Ref<Grid> ChestGrid_Grid;
    Ref<CmpArenaCard> ArenaContainer_CmpArenaCard;
    std::vector<Ref<CmpChestSlot>> chestSlots;
    Ref<Transform> SeasonPanel_Transform, QuestContainer_Transform;
    Ref<CmpSeason> seasonCmp;
    Ref<CmpQuest> questComponent;

private:
    // Comes in from its edge of the screen.
    struct SidePanel {
        Ref<Transform> panel;
        Vec3 showing{0};
        float hiddenX = 0;
        RoutineHandle sliding;

        void Slide(bool in);
    };

    // InnerScreenHomeChests.cpp
    void WireChestButtons();
    void ShowChestSlots(bool show);   // and the cards on the other side
    Ref<CmpChestSlot> SlotAt(int place) const;
    void ChestActionEnded(bool changed);
    Routine CollectChestSlotOfIndexCR(int index, std::function<void(const Ptr<ChestInst>&)> onFinished);
    void RefreshOpenAllChestButton();
    void OpenAllChests();
    void ConfirmedOpenAllChests();
    Routine FillAllChestsCR(std::vector<Ptr<OpenChestData>> contents);
    void RefreshWatchAdSection();
    void WatchAdForCrownsClicked();
    void WatchedAdForCrowns(bool success);

    bool AskToOpenChest();
    bool WarnOfMissingCrowns();
    void StartSearching();

    Ref<Transform> SpeedUpContainer_Transform, WatchAdContainer_Transform, WatchAdDisabled_Transform;
    Ref<KivButton> SpeedUpButton_KivButton, WatchAdButton_KivButton;
    Ref<Label> SpeedUpCostLabel_Label, CrownAmountLabel_Label;
    Ref<KivLabel> WatchAdDisabledLabel_KivLabel;
    Ref<CmpSpinner> speedUpSpinner;
    Ref<Transform> InfoBoxContainer_Transform;
    Ref<CmpInfoBox> infoBox;
    std::vector<Vec3> finalChestPositions;   // of the places, and one more below them
    Ref<Transform> ChestContainer_Transform, SeasonContainer_Transform;
    SidePanel chestPanel, seasonPanel;
    int openAllChestCost = 0;
    float crownTimer = 0;   // seconds until the time that is left is written again
    bool shownFullChestWarning = false, shownOutOfCrownEnergyPopup = false;
};
