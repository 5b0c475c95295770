#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpSpinner;
class KivButton;
class Label;
class Sprite;
struct PlayerQuestInst;

enum class eQuestState { Locked, Collect, Active, InPreview };

// The quest on the Home page: the one to collect, else the one that runs, else the next.
class CmpQuest : public KivCmp {
public:
    RoutineHandle countUpCR;
    Ref<Transform> Backing_Transform;

    void CheckState();
    void Tick(float dt);
    void OnLanguageChange() { SetContent(_state, questInst); }
    bool InNetworkCall() const { return _waitingForServerCall; }

private:
    void OnFirstSpawn() override;
    void SetContent(eQuestState state, Ptr<PlayerQuestInst> quest);
    void ShowStage(int level);
    void UpdateProgressBar(float current, int goal);
    Routine CountCR(int to, int goal);
    Routine CountUpCR();
    Routine ShowCR();
    void RewardClicked();
    void CollectClicked();

    Ref<Transform> PreviewContainer_Transform, InProgressContainer_Transform, QuestPrizeContainer_Transform,
        LockedContainer_Transform, InProgressLevelBacking_Transform,
        QuestPrizeCollectSpinnerContainer_Transform;
    Ref<Label> QuestTitleLabel_Label, LockedLabel_Label, PreviewDescLabel_Label, PreviewTimeLabel_Label,
        InProgressInfoLabel_Label, InProgressTimeLabel_Label, InProgressFillLabel_Label,
        InProgressLevelLabel_Label;
    Ref<Sprite> InProgressFillBar_Sprite, InProgressQuestTypeIcon_Sprite, InProgressReward_Sprite,
        InProgressBackingLight_Sprite, QuestPrize_Sprite;
    Ref<KivButton> InProgressReward_KivButton, QuestPrizeBackingDark_KivButton;
    Ref<CmpSpinner> _collectSpinner;
    Ptr<PlayerQuestInst> questInst;
    eQuestState _state = eQuestState::Locked;
    int _currentProgress = 0, _currentLevel = 0;   // trail the record while they are counted up
    bool _waitingForServerCall = false;
    int64_t shownSecond = 0;
};
