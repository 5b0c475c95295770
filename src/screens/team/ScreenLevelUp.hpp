#pragma once
#include "screens/rewards/SceneProp.hpp"
#include "screens/team/CardValues.hpp"
#include "ui/UIBase.hpp"

class CmpStatIncrease;
class CardDef;
class CardPicture;
class CmpParticleEffect;
class Label;
class SceneProp;
class Sprite;
class UIContent;
class UILiveEffect;
class Widget;

struct LevelUpContent {
    Ptr<CardDef> card;
    int currentCardCount = 0, maxCardCount = 0;   // before: held, and needed
    int finalCardCount = 0, nextCardCount = 0;    // afterwards
    bool maxed = false, gainsPlayerLevel = false;
    int wildcardsUsed = 0, currentLevel = 0, finalLevel = 0, xpAmountToSpawn = 0;
    std::vector<StatIncreaseContent> statsIncreased;
    std::function<void()> onClose;
};

// A card has reached its next level: its figure cheers in the hub's scene, the values count up, and the experience flies
// to the player's level. A first tap hurries that; one after the end closes.
class ScreenLevelUp : public UIBase {
public:
    static inline Ref<ScreenLevelUp> instance;
    static inline bool& inLevelUpSequence = SceneProp::inLevelUpSequence;

    void OnCreated() override;
    void OnDestroyed() override;
    void SetContent(const UIContent& given) override;
    void Init() override;
    void Tick(float dt) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void Cleanup() override;

private:
    void ShowFigure();
    void ShowCount(int count, int needed);
    void SpawnLevelUpEffect();
    void SpawnXPPips();
    void ShowNewLevel();
    Routine LevelUpCR();

    Ref<Widget> LeftSide_Widget, SpellCardContainer_Widget, WildcardUsedContainer_Widget;
    Ref<Transform> level_Transform, nameBar_Transform, MaxLevel_Transform, increasedStatsGrid_Transform;
    Ref<Label> levelValLabel_Label, cardVal_Label, nameLabel_Label, WildcardUsedLabel_Label,
        ContinueLabel_Label;
    Ref<Sprite> levelBarFill_Sprite, WildcardUsedIcon_Sprite;
    Ref<CardPicture> SpellCard_CardPicture;
    Ref<UILiveEffect> ContinueLabel_UILiveEffect;

    Ptr<LevelUpContent> content;
    Ref<SceneProp> screenProp;
    Ref<SceneObject> stage;   // in the world: the veil over the hub, and the light
    Ref<CmpParticleEffect> maxLevelGlowCmp;
    std::vector<Ref<CmpStatIncrease>> increasedStatCmps;
    Vec3 _wildcardUsedStartPos{0};
    float currentGoalFill = 1, currentFillV = 0;
    bool finishedTransition = false, clickedToSpeedupTransition = false, canClickToSkip = false;
};
