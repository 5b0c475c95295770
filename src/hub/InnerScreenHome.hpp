/*
 * Declares the hub's home page, which turns the player's chests, crowns and arena standing into
 * labels, sprites and slots. The base class drives it through Init and Tick, and other code
 * reaches it through the static instance. The public references are bound to scene objects when
 * the page awakes and can't be used before that.
 */
#pragma once
#include "hub/UIInnerScreen.hpp"

class CmpChestSlot;
class Grid;
class KivButton;
class Label;
class Sprite;

// The page the hub opens on: the way into battle, the player's arena, and the chests.
class InnerScreenHome : public UIInnerScreen {
public:
    // Set in OnAwake, so it is empty until the page has been created.
    static inline Ref<InnerScreenHome> instance;

    eMainSelectionType ScreenType() const override { return eMainSelectionType::Home; }
    void OnAwake() override;
    void Init(bool initialInit) override;
    void Tick(float dt) override;
    void OnLanguageChanged() override;

    void OnPlayButtonClicked();
    void RefreshCrownEnergy();
    // Takes the chests from the player's data and then refreshes; initialInit shows them without
    // the arrival effect. effectDelay is the wait in seconds before a slot starts to animate.
    void UpdateChests(float effectDelay, bool initialInit);
    void RefreshChests(float effectDelay);

    // These names take part in the binding through the record in the source file, so rename them
    // there and in the scene as well.
    Ref<KivButton> PlayButton_KivButton, ArenaBackground_KivButton;
    Ref<Transform> CrownContainer_Transform, TrainingContainer_Transform, TrophyContainer_Transform;
    Ref<Label> CrownProgressLabel_Label, ArenaNameLabel_Label, LeagueLabel_Label, TrophyLabel_Label, ChestDescLabel_Label;
    Ref<Grid> ChestGrid_Grid;
    Ref<Sprite> ArenaIcon_Sprite, TrophyFill_Sprite, TrainingBar1_Sprite, TrainingBar2_Sprite;
    Ref<Sprite> TrainingMatch1_Sprite, TrainingMatch2_Sprite, TrainingMatch3_Sprite;
    Ref<Transform> TrainingCheck1_Transform, TrainingCheck2_Transform, TrainingCheck3_Transform;

private:
    void SetInitialArenaComponent();
    void OnArenaClicked();
    // Empty until the first UpdateChests, and of fixed size from then on.
    std::vector<Ref<CmpChestSlot>> chestSlots;
};
