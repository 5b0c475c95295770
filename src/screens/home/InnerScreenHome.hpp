#pragma once
#include "hub/UIInnerScreen.hpp"

class CmpArenaCard;
class CmpChestSlot;
class Grid;
class KivButton;
class KivLabel;
class Label;

// The page the hub opens on: the way into battle, the player's arena, and the chests.
class InnerScreenHome : public UIInnerScreen {
public:
    static inline Ref<InnerScreenHome> instance;

    ~InnerScreenHome() override;
    eMainSelectionType ScreenType() const override { return eMainSelectionType::Home; }
    void OnAwake() override;
    void Init(bool initialInit) override;
    void Tick(float dt) override;
    void OnLanguageChanged() override;

    // Whether the page waits for the server. Everything around it then refuses to act.
    static bool InNetworkCall();
    bool IsBusy() const override { return InNetworkCall(); }

    void OnPlayButtonClicked(bool ignorePopupCheck);
    void DontShowFullChestWarningAgain() { shownFullChestWarning = true; }
    void RefreshCrownEnergy();
    void UpdateChests(float effectDelay, bool initialInit);
    void RefreshChests(float effectDelay);
    Routine WaitForChestsCR();   // until each shows what it holds

    Ref<KivButton> PlayButton_KivButton;
    Ref<Transform> PlayGlow_Transform, CrownContainer_Transform, NoCrownContainer_Transform;
    Ref<Label> CrownProgressLabel_Label, NoCrownLabel_Label;
    Ref<KivLabel> ChestDescLabel_KivLabel;
    Ref<Grid> ChestGrid_Grid;
    Ref<CmpArenaCard> ArenaContainer_CmpArenaCard;
    std::vector<Ref<CmpChestSlot>> chestSlots;

private:
    void ChestActionEnded(bool changed);
    bool AskToOpenChest();
    bool WarnOfMissingCrowns();
    void StartSearching();

    float crownTimer = 0;   // seconds until the time that is left is written again
    bool shownFullChestWarning = false, shownOutOfCrownEnergyPopup = false;
};
