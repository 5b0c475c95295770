/*
 * Declares the component that shows a single quest, with its states, widgets and routines. Its
 * user spawns it under a parent, calls Tick regularly and may call CheckState to have the quest
 * chosen anew. The members hold what is on the screen, which can lag behind the player's record
 * while progress is counted up.
 */
#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpSpinner;
class KivButton;
class Label;
class Sprite;
struct CollectQuestRewardResponse;
struct PlayerQuestInst;
struct RewardInst;

// InPreview also stands for having no quest to show; questInst is then null.
enum class eQuestState { Locked, Collect, Active, InPreview };

// The quest on the Home page: the one to collect, else the one that runs, else the next.
class CmpQuest : public KivCmp {
public:
    // While this count runs, TickActive starts no second one and leaves the quest in place.
    RoutineHandle countUpCR;
    Ref<Transform> Backing_Transform;

    static Ref<CmpQuest> Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpQuest>(parent); }
    static std::string GetRewardSpriteName(const RewardInst& reward);

    void CheckState();
    void Tick();
    // Passing the same quest rewrites the texts without playing the entrance effect.
    void OnLanguageChange() { SetContent(questInst); }
    // True from the tap on collect until the server has answered or the call has failed.
    bool InNetworkCall() const { return _waitingForServerCall; }

private:
    void OnFirstSpawn() override;
    void SetState(eQuestState state, const Ptr<PlayerQuestInst>& quest);
    void SetContent(Ptr<PlayerQuestInst> quest);
    void ShowQuest();
    void ShowReward(const Ref<Sprite>& target, int level) const;
    int GoalOf(int level) const;
    void UpdateProgressBar(int current, int max, float fill);
    void UpdateLevelRewardLabel(int level);
    void TickActive();
    void TickPreview();

    Routine CountUpCR();
    Routine CountCR(int target);
    Routine PayOutCR(int amount);
    Routine LevelUpCR(int reachedGoal);
    Routine ShowCR();

    void RewardClicked();
    void CollectClicked();
    void SetWaiting(bool waiting);
    void OnCollected(const CollectQuestRewardResponse& answer);

    Ref<Transform> PreviewContainer_Transform, InProgressContainer_Transform, QuestPrizeContainer_Transform,
        LockedContainer_Transform, InProgressLevelBacking_Transform,
        QuestPrizeCollectSpinnerContainer_Transform;
    Ref<Label> QuestTitleLabel_Label, QuestTitleDisabledLabel_Label, LockedLabel_Label,
        PreviewDescLabel_Label, PreviewTimeLabel_Label, InProgressInfoLabel_Label, InProgressTimeLabel_Label,
        InProgressFillLabel_Label, InProgressLevelLabel_Label;
    Ref<Sprite> InProgressFillBar_Sprite, InProgressFillBacking_Sprite, InProgressQuestTypeIcon_Sprite,
        InProgressReward_Sprite, InProgressBackingLight_Sprite, InProgressBackingDark_Sprite,
        QuestPrize_Sprite;
    Ref<KivButton> InProgressReward_KivButton, QuestPrizeBackingDark_KivButton;
    Ref<CmpSpinner> _collectSpinner;
    // Null when locked, when nothing is scheduled, or when the chosen quest has no first stage.
    Ptr<PlayerQuestInst> questInst;
    eQuestState _state = eQuestState::Locked;
    int _currentProgress = 0, _currentLevel = 0;   // trail the record while they are counted up
    bool _waitingForServerCall = false;
    // Empty after each change of content, which makes the next tick write the label.
    std::optional<int64_t> shownSeconds;   // of whichever countdown runs
};
