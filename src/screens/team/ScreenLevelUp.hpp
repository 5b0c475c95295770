#pragma once
#include "screens/rewards/SceneProp.hpp"
#include "screens/team/CardValues.hpp"
#include "ui/UIBase.hpp"

enum class eSpawnType;
class CardDef;
class CardPicture;
class CmpParticleEffect;
class CmpStatIncrease;
class KivButton;
class Label;
class Sprite;
class UIContent;
class UILiveEffect;
class Widget;
struct CardInst;
struct KSpawnItem;

struct LevelUpContent {
    bool autoShowDontFocus = false;          // begins at once, and the camera stays
    Ref<SceneProp> propToFocusOn;            // that shows the card already; none: the screen has its own
    std::optional<Bounds> boundsToFocusOn;   // in place of the prop's
    Ptr<CardInst> cardInst;
    std::vector<eRiridArivationType> cheerAnimSequence;
    int currentCardCount = 10, maxCardCount = 10;   // before: held, and needed
    int nextCardCount = 10, finalCardCount = 10;    // afterwards: needed, and held
    bool maxed = false;
    int wildcardsUsed = 0, currentLevel = 0, finalLevel = 0, xpAmountToSpawn = 0;
    std::vector<StatIncreaseContent> statsIncreased;
    std::function<void()> onClose;   // none: the hub is shown again
};

// A card has reached its next level: its figure cheers in the hub's scene, the values count up, and the experience flies
// to the player's level. A first tap hurries that; one after the end closes.
class ScreenLevelUp : public UIBase {
public:
    static inline Ref<ScreenLevelUp> instance;

    Vec2 focusSizePadding{0}, focusOffset{0}, lightSiloOffset{0}, lightSiloScale{1};   // in the world
    float componentSlideInTime = 0.3f, numberCountingTime = 1, cardCountDownTime = 0.5f;
    float vignetteSmoothingTime = 3;
    Curve cardCountDownCurve;
    EffectTimes rareEffectTiming, epicEffectTiming, legendaryEffectTiming;

    static void SpawnInXPPip(float scaleMult, std::function<void()> onDeath);

    void OnCreated() override;
    void SetContent(const UIContent& given) override;
    void Init() override;
    void Tick(float dt) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void Cleanup() override;

private:
    void SpawnRows();
    void ResetLeftSide();
    Bounds ShowProp();   // answers where it stands
    void FitOwnProp();
    void OnCamFocused();
    Routine LevelUpCR();
    Routine levelUpBarDrainCR();
    Routine ShowRowsCR();
    float PipWait() const;
    void SpawnLevelUpEffect(eSpawnType FXType);
    void Burst();
    void ShowCount(int count, int needed);
    void ShowLastLevel();
    void ShowWildcardsUsed();
    void SetBarColors(bool canUpgrade);
    void AddSelectionLight();
    void TickLight();
    void OffscreenTestButtonClicked();
    void HurryOrClose(bool passesShield, bool withSound);
    float Hurried(float seconds) const;

    Ref<Widget> LeftSide_Widget, SpellCardContainer_Widget, WildcardUsedContainer_Widget;
    Ref<Transform> level_Transform, nameBar_Transform, MaxLevel_Transform, increasedStatsGrid_Transform,
        CenterLight_Transform, DimLeft_Transform, DimRight_Transform, Title_Transform;
    Ref<Label> levelValLabel_Label, cardVal_Label, nameLabel_Label, WildcardUsedLabel_Label,
        ContinueLabel_Label;
    Ref<Sprite> levelBarFill_Sprite, WildcardUsedIcon_Sprite;
    Ref<CardPicture> SpellCard_CardPicture;
    Ref<UILiveEffect> ContinueLabel_UILiveEffect;
    Ref<KivButton> OffscreenAutomatedTestButton_KivButton;

    Ptr<LevelUpContent> levelUpContent;
    Ptr<CardDef> card;
    Ref<SceneProp> screenProp, currentProp;
    Ref<SceneObject> stage;   // in the world: the veil over the hub, and the light
    Ptr<KSpawnItem> lightSiloFX;
    Ref<CmpParticleEffect> maxLevelGlowCmp;
    std::vector<Ref<CmpStatIncrease>> increasedStatCmps;
    Vec3 _wildcardUsedStartPos{0};
    float currentGoalFill = 1, currentFillV = 0;
    bool useVignette = false;   // the light closes in on the figure
    float _currentSelectionX = 0, selectionXV = 0, _currentLightWidth = 0, widthV = 0;   // units
    float currentAlpha = 0, alphaV = 0;                                                  // of the silo
    bool finishedTransition = false, clickedToSpeedupTransition = false, canClickToSkip = false;
};
