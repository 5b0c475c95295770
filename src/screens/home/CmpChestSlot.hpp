#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class RaritySparkles;
class Sprite;
struct ChestInst;
enum class eRarityType;

// One of the three places for chests on the Home page: empty, filling with crowns, or ready to be opened. It shows what
// changed since it was last seen.
class CmpChestSlot : public KivCmp {
public:
    Ptr<ChestInst> chest;
    int currentProgress = 0;    // crowns that it shows; the chest may have more already
    int currentSlotIndex = 0;   // from the top
    RoutineHandle effectCR;     // plays what has changed

    static Ref<CmpChestSlot> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<ChestInst>& newChest, bool initialInit);
    void Refresh(float effectDelay);
    void OpenClicked();

    Ref<Transform> CollectContainer_Transform, ActiveContainer_Transform, NoChestContainer_Transform;
    Ref<Sprite> ChestIcon_Sprite, Fill_Sprite, FillEffect_Sprite, Crown_Sprite;
    Ref<Label> FillLabel_Label, ArenaLabel_Label, NoChestLabel_Label;
    Ref<KivButton> CollectButtonBg_KivButton, ActiveContainerButton_KivButton,
        NoChestContainerButton_KivButton, ChestIcon_KivButton;
    Ref<RaritySparkles> ChestIcon_RaritySparkles;

protected:
    void OnFirstSpawn() override;

private:
    void ActiveClicked();
    void NoChestClicked();
    Routine SyncCR(float effectDelay);
    Routine ArriveCR();
    void ShowCrowns(float progress, int& told);
    void BecomeReady();
    void SetProgress(float progress, int goal, bool playEffect);
    void RefreshSparkles();
    eRarityType Rarity() const;

    bool doNewChestEffect = false;
};
