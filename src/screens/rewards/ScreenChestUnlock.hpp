#pragma once
#include "definitions/SharedEnums.hpp"
#include "hub/MainSelection.hpp"
#include "platform/Pauses.hpp"
#include "ui/UIBase.hpp"

class ChestDef;
class ChestStage;
class CmpParticleEffect;
class CmpUnlockedItem;
class KivButton;
class Label;
class SceneProp;
class Sprite;
class TextureWidget;
struct ChestPipArgs;
struct OpenChestData;
struct RewardInst;

struct ScreenChestUnlockContent {
    std::vector<Ptr<OpenChestData>> data;   // at least one
    eMainSelectionType mainScreenTab = eMainSelectionType::Home;
    eStoreTabType storeTab = eStoreTabType::Chests;
    std::function<void()> completeCallback;
};

// Opens chests in the hub's scene, one after the other, and gives the player what they hold: one reward a beat, which
// a tap hurries. ScreenOverlay::ShowRewards leads here.
class ScreenChestUnlock : public UIBase {
public:
    static inline Ref<ScreenChestUnlock> instance;
    int chestsLeft = 0;                // after the present one
    bool finishedTransition = false;   // the last chest is done

    // Of the template. The camera sees that much of the world on a screen of the standard size.
    Vec2 chestPosition{0}, chestFocusSize{0}, chestFocusOffset{0};
    float chestScale = 1, numberCountingTime = 1.5f, showingHeroCardWait = 1.3f;

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void Tick(float dt) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void Cleanup() override;

private:
    void SetupForOpenChestData(const OpenChestData& data);
    Routine OpenAllChestsCR();
    Routine OpenChestCR(Ptr<OpenChestData> data, bool setData);
    Routine BuildUpCR();
    Routine FlyOutCR(const ChestPipArgs* args);
    Routine ChargeUpCR();
    Routine ShowItemCR(Ref<CmpUnlockedItem> item, const ChestPipArgs* args);
    Routine DockCR(Ref<CmpUnlockedItem> item, const ChestPipArgs* args);
    Routine RecapCR();
    void ShowItemsLeft(int count);
    void OnClickedToSkip();
    void SetSkipButton(bool on);
    void EndGlow();
    Vec2 ChestMouth() const;   // in the interface's world

    Ref<KivButton> SkipButton_KivButton, OffscreenAutomatedTestButton_KivButton;
    Ref<Label> nameLabel_Label, amountLeftVal_Label, ChestamountLeftVal_Label;
    Ref<Widget> ChestUnlocked_Widget, unlockedItemsDock_Widget;
    Ref<TextureWidget> Vignette_TextureWidget;
    Ref<Sprite> EffectDim_Sprite;
    Ref<Transform> blackCardBar_Transform, ChestAmount_Transform, unlockedItems_Transform,
        itemPosition_Transform;

    Ptr<ScreenChestUnlockContent> content;
    Ref<SceneProp> currentChestDisplayUnit;
    Ref<ChestStage> stage;
    Ptr<ChestDef> chestDef;
    size_t chestsApplied = 0;
    std::vector<Ptr<RewardInst>> currentRewardInsts;   // in the order in which they come
    std::vector<Ref<CmpUnlockedItem>> newRewards, currentOnScreenCmps;
    std::vector<int> newCards;
    Ref<CmpParticleEffect> glow;   // burns before a legendary reward
    eRarityType currentItemRarity = eRarityType::Null;
    float dimEffectAmount = 0, dimEffectV = 0, vignetteAmount = 0, vignetteV = 0, legendaryGlowAmount = 0;
    int clickedSkipCount = 0, currentSoundIndex = 0;
    bool useDimEffect = false, playsLoop = false, shieldState = false;
    std::optional<ToastPause> toasts;
    std::optional<BalancePause> balances;
    bool canClickToSkip = false, clickedToSpeedupTransition = false, shouldSkipAll = false,
         clickedOffscreenButton = false;
};
