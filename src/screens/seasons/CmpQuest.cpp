/*
 * Picks one quest from the player's records, shows it as locked, ready to collect, running or
 * coming up, and plays the progress made since it was last shown. CheckState chooses quest and
 * state, SetState and SetContent store them and switch the containers, and Tick has to be called
 * regularly to run the countdowns and choose again when a deadline passes. While a quest runs,
 * Tick starts CountUpCR once the shown numbers differ from the record; that routine raises them
 * step by step and ends in CheckState. The collect button sends a server call whose answer hands
 * over the rewards and leads to CheckState again.
 */
#include "screens/seasons/CmpQuest.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/QuestDataFile.hpp"
#include "definitions/QuestDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/HubState.hpp"
#include "hub/MainSelection.hpp"
#include "hub/PopupChain.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/seasons/CmpSeason.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/CmpText.hpp"

KV_RECORD(CmpQuest, KivCmp, Backing_Transform, PreviewContainer_Transform, InProgressContainer_Transform,
          QuestPrizeContainer_Transform, LockedContainer_Transform, InProgressLevelBacking_Transform,
          QuestPrizeCollectSpinnerContainer_Transform, QuestTitleLabel_Label, QuestTitleDisabledLabel_Label,
          LockedLabel_Label, PreviewDescLabel_Label, PreviewTimeLabel_Label, InProgressInfoLabel_Label,
          InProgressTimeLabel_Label, InProgressFillLabel_Label, InProgressLevelLabel_Label,
          InProgressFillBar_Sprite, InProgressFillBacking_Sprite, InProgressQuestTypeIcon_Sprite,
          InProgressReward_Sprite, InProgressBackingLight_Sprite, InProgressBackingDark_Sprite,
          QuestPrize_Sprite, InProgressReward_KivButton, QuestPrizeBackingDark_KivButton)

constexpr int REWARD_SIZE = 72, SPINNER_DEPTH = 40;
constexpr int MOST_GEMS = 50;   // that fly
constexpr float STEP_SECONDS = 0.5f, COMPLETE_SECONDS = 1, POP_SECONDS = 0.1f;
constexpr float LONGEST_FLIGHT = 3;   // seconds; pips can be taken away before they land

static RoutineHandle Whiten(const Ref<Widget>& widget) {
    return WidgetEffects::Highlight(widget, {.highlightMax = 1, .time = 0.2f});
}

static void Burst(const Ref<Transform>& at) {
    KivAudio::PlaySound(eSoundFXType::LevelupBurst);
    CmpParticleEffect::Spawn(GameDefinition().epicChestExplosion, Vec2(at->Position()));
}

// Currencies have fixed icons; for chests and random cards the sprite depends on the particular
// reward, so RewardLook decides. Other types give an empty name.
std::string CmpQuest::GetRewardSpriteName(const RewardInst& reward) {
    switch (reward.rewardType) {
    case eRewardType::HardCurrency: return "Icon_Reward_Gems";
    case eRewardType::SoftCurrency: return "Icon_Reward_Coins";
    case eRewardType::Crown: return "Icon_Crown";
    case eRewardType::SP: return "Icon_SP";
    case eRewardType::Chest:
    case eRewardType::RandomCardOfRarity: return RewardLook::Of(reward).sprite;
    default: return "";
    }
}

// SetWaiting uses the spinner without a check, so it has to be spawned here, before the first tap
// on the collect button.
void CmpQuest::OnFirstSpawn() {
    _collectSpinner = CmpSpinner::Spawn(QuestPrizeCollectSpinnerContainer_Transform);
    _collectSpinner->SetDepth(SPINNER_DEPTH);
    InProgressReward_KivButton->clickCallback = [this] { RewardClicked(); };
    QuestPrizeBackingDark_KivButton->clickCallback = [this] { CollectClicked(); };
}

// The first match wins: locked, then a quest to collect, then a running one that is not yet
// collected, then the earliest that is still to start. An unclaimed prize therefore hides a quest
// that is already running.
void CmpQuest::CheckState() {
    // The data file is tested here because its schedule is read below without another check.
    if (!DefManager::questDataFile || !PlayerManager::QuestsAvailable())
        return SetState(eQuestState::Locked, nullptr);
    // One moment serves both searches, so that no quest is judged by a later clock than another.
    const DateTime now = KivApiServer::CurrentDateTime();
    for (const auto& quest : PlayerManager::quests.GetList())
        if (quest->CanCollect(now)) return SetState(eQuestState::Collect, quest);
    Ptr<QuestScheduleDef> next;
    for (const auto& slot : DefManager::questDataFile->schedule) {
        // A running quest that was already collected is passed over, which lets the preview of the
        // next one appear before this one's time is up.
        if (slot->IsRunning(now) && !PlayerManager::GetQuestInst(*slot)->collected)
            return SetState(eQuestState::Active, PlayerManager::GetQuestInst(*slot));
        // Keeps the earliest start: slots that begin in 5, 2 and 7 hours leave the one with 2. On
        // equal starts the one listed first stays, because the comparison is strict.
        if (slot->enabled && slot->startDateTime >= now &&
            (!next || slot->startDateTime < next->startDateTime))
            next = slot;
    }
    // With nothing scheduled the state is still InPreview, but without a quest; SetContent then
    // shows just the disabled title.
    SetState(eQuestState::InPreview, next ? PlayerManager::GetQuestInst(*next) : nullptr);
}

// A quest without a first stage counts as no quest, since the display code reads stages without
// testing them. The state is kept even so.
void CmpQuest::SetState(eQuestState state, const Ptr<PlayerQuestInst>& quest) {
    _state = state;
    SetContent(quest && quest->Stage(0) ? quest : nullptr);
}

// Takes its own copy of the pointer, because OnLanguageChange passes the very member that is
// assigned here.
void CmpQuest::SetContent(Ptr<PlayerQuestInst> quest) {
    // Compared before the member is overwritten. The same quest in a new state or language is
    // redrawn without the entrance effect of ShowCR.
    const bool isAnother = quest && quest != questInst;
    questInst = std::move(quest);
    // Forces the next tick to write its countdown, even if the number of seconds is the same: the
    // language or the label in use may have changed.
    shownSeconds.reset();
    LockedLabel_Label->SetText(
        DefManager::arenaDefs->TextWithArena("ui_quests_unlock_at", PlayerManager::QuestsTier()));
    SetActiveTo(QuestTitleLabel_Label, bool(questInst));
    SetActiveTo(QuestTitleDisabledLabel_Label, !questInst);
    SetActiveTo(LockedContainer_Transform, _state == eQuestState::Locked);
    SetActiveTo(PreviewContainer_Transform, questInst && _state == eQuestState::InPreview);
    SetActiveTo(InProgressContainer_Transform, questInst && _state == eQuestState::Active);
    SetActiveTo(QuestPrizeContainer_Transform, questInst && _state == eQuestState::Collect);
    if (questInst) ShowQuest();
    if (isAnother) GAME::RunCR(ShowCR());
}

// Copies the record into the shown progress and level, so no difference is left for TickActive to
// count up. During CountUpCR this would overwrite the numbers that the routine works on.
void CmpQuest::ShowQuest() {
    const PlayerQuestInst& quest = *questInst;
    _currentProgress = quest.progress;
    _currentLevel = quest.level;
    // A quest with a single reward has no levels worth numbering.
    SetActiveTo(InProgressLevelBacking_Transform, quest.QuestDef()->Rewards().size() > 1);
    InProgressQuestTypeIcon_Sprite->SetSprite(quest.IconName());
    const int goal = GoalOf(quest.level);
    UpdateProgressBar(quest.progress, goal, KivMath::Share(float(quest.progress), 0, float(goal)));
    UpdateLevelRewardLabel(quest.level);
    ShowReward(InProgressReward_Sprite, quest.level);
    ShowReward(QuestPrize_Sprite, quest.level - 1);   // the last level that was reached is the one that pays
    QuestTitleLabel_Label->SetText(_state == eQuestState::InPreview ? KivLoc::GetText("ui_common_new_quest")
                                                                    : quest.Name());
    InProgressInfoLabel_Label->SetText(quest.Desc());
    PreviewDescLabel_Label->SetText(quest.Desc());

    // Without a style the colours of the previous quest remain. This has to stay the last step, as
    // the return would skip whatever came after it.
    const auto style = KivDefinition::LookupDefinition<QuestColorStyleDef>(quest.QuestDef()->styleDefId);
    if (!style) return;
    InProgressBackingLight_Sprite->SetColor(style->backingLightColor);
    InProgressBackingDark_Sprite->SetColor(style->backingDarkColor);
    InProgressFillBacking_Sprite->SetColor(style->progressBarBg);
    InProgressFillBar_Sprite->SetColor(style->progressBarFill);
}

void CmpQuest::ShowReward(const Ref<Sprite>& target, int level) const {
    ShowFitted(target, nullptr, GetRewardSpriteName(*questInst->Stage(level)->RewardAt(questInst->tier)),
               REWARD_SIZE);
}

// Needs a quest and a level that has a stage; neither is tested here.
int CmpQuest::GoalOf(int level) const { return questInst->Stage(level)->GoalAt(questInst->tier); }

// Text and bar are passed separately so the bar can move smoothly between whole numbers: at a
// counted value of 7.6 the text says 7 while the fill is worked out from 7.6.
void CmpQuest::UpdateProgressBar(int current, int max, float fill) {
    InProgressFillLabel_Label->SetText(ToCommaString(current) + "/" + ToCommaString(max));
    InProgressFillBar_Sprite->SetFillAmount(fill);
}

// Levels count from 0 in the record and from 1 on the screen.
void CmpQuest::UpdateLevelRewardLabel(int level) { InProgressLevelLabel_Label->SetNumber(level + 1); }

// First catches two changes that no countdown reports: quests became available, or the shown prize
// has been collected. CheckState runs before the countdowns, so these already work with the new
// quest and state.
void CmpQuest::Tick() {
    const bool isOpen =
        _state == eQuestState::Locked && DefManager::questDataFile && PlayerManager::QuestsAvailable();
    const bool isOver = questInst && questInst->collected && _state == eQuestState::Collect;
    if (isOpen || isOver) CheckState();
    if (questInst && _state == eQuestState::Active) TickActive();
    if (questInst && _state == eQuestState::InPreview) TickPreview();
}

void CmpQuest::TickActive() {
    const TimeSpan left = KivApiServer::GetTimeSpanLeft(questInst->ScheduleDef()->endDateTime);
    const int64_t seconds = left.WholeSeconds();
    // The exchange stores the new second and compares it with the old, so the label is written
    // once a second. After a reset the stored value is empty, which differs from every number.
    if (std::exchange(shownSeconds, seconds) != seconds)
        InProgressTimeLabel_Label->SetText(
            seconds < 0 ? "" : TextWith("quest_ends_in", "{TIMESPAN}", ToTimeLeftString(left)));
    // The countdown text goes on during a count, but the quest must not be replaced under the
    // routine. An end that falls into the count is acted on afterwards.
    if (countUpCR) return;
    if (seconds < 0) return CheckState();
    // Both are compared, because progress alone can look unchanged: 10 points on level 0 and 10
    // points on level 1 are not the same.
    if (_currentProgress != questInst->progress || _currentLevel != questInst->level)
        countUpCR = GAME::RunCR(CountUpCR());
}

void CmpQuest::TickPreview() {
    const TimeSpan left = KivApiServer::GetTimeSpanLeft(questInst->ScheduleDef()->startDateTime);
    const int64_t seconds = left.WholeSeconds();
    // Tested before the text is written, so a negative time is not shown; CheckState can now find
    // the quest running.
    if (seconds < 0) return CheckState();
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    PreviewTimeLabel_Label->SetText(
        TextWith("ui_season_cmp_starts_in", "{TIMESPAN}", ToTimeLeftString(left)));
}

// Moves the shown numbers towards the record, one level per round. From 8 of 10 on level 0 to a
// record of level 1 with 3 points, it counts to 10, plays the level-up, then counts from 0 to 3. A
// progressive quest gets one round and a payout instead.
Routine CmpQuest::CountUpCR() {
    // The record is read after this wait, so progress that arrives in the meantime is counted too.
    co_yield KeepWaiting{[] { return HubIsMoving() || !KivUI::IsTopUI<ScreenMain>(); }};
    const Ptr<QuestTemplateDef> def = questInst->QuestDef();
    for (;;) {
        const int start = _currentProgress, goal = GoalOf(_currentLevel);
        // The record's progress belongs to its own level. While the shown level is behind, the bar
        // has to be filled to that level's goal first.
        const bool passesLevel = _currentLevel < questInst->level;
        const int target = passesLevel ? goal : questInst->progress;
        co_yield CountCR(target);
        // Pays what was counted in this round: from 40 to 55 it is 15. The start was saved above
        // because CountCR changes _currentProgress.
        if (def->progressiveGrowth) co_yield PayOutCR(target - start);
        if (def->progressiveGrowth || !passesLevel) break;

        co_yield Whiten(InProgressReward_Sprite);
        // The next CountCR starts from this value.
        _currentProgress = 0;
        // Leaves before a stage past the last is asked for: with three rewards, the step from
        // level 2 to 3 ends the loop.
        if (++_currentLevel >= int(def->Rewards().size())) break;
        // _currentLevel is already the new one, so the goal just reached has to be handed over.
        co_yield LevelUpCR(goal);
    }
    // Brings the display in line with the record and decides whether the prize can be collected;
    // the burst is kept for that case.
    CheckState();
    if (_state != eQuestState::Collect) co_return;
    Burst(QuestPrize_Sprite->transform);
    FlashAll(transform, GameDefinition().fullFlashHighlight);
}

// The goal is read once, at the start, and holds for the whole count.
Routine CmpQuest::CountCR(int target) {
    return KivCR::FloatCounter(
        [this, goal = GoalOf(_currentLevel)](float value) {
            // The counter delivers fractions, but sound and pop come just when the whole number
            // changes: from 8 to 10 they play at 9 and at 10.
            if (std::exchange(_currentProgress, int(value)) != int(value)) {
                KivAudio::PlaySound(eSoundFXType::BubbleLevelTick);
                GAME::FlashAndPop(InProgressQuestTypeIcon_Sprite, 0.25f, POP_SECONDS,
                                  &GameDefinition().fullFlashHighlight);
            }
            UpdateProgressBar(_currentProgress, goal, KivMath::Share(value, 0, float(goal)));
        },
        float(_currentProgress), float(target), STEP_SECONDS, KivUI::curves().fastToSlow);
}

// False when there is no place for that kind of reward to fly to.
static bool Fly(const RewardInst& won, const Ref<Transform>& from, std::function<void()> onFirstDeath) {
    // When nothing flies the callback is dropped uncalled, so the caller must look at the result
    // before it waits.
    if (won.amount < 1) return false;
    if (won.rewardType == eRewardType::SP)
        Rewards::SpawnVisualSP(from, won.amount, std::move(onFirstDeath),
                               InnerScreenHome::instance->seasonCmp->SpTarget(), true);
    else if (won.rewardType == eRewardType::SoftCurrency || won.rewardType == eRewardType::HardCurrency)
        Rewards::SpawnVisualRewards(won, from, {.onFirstDeath = std::move(onFirstDeath)});
    else
        return false;
    return true;
}

// What a progressive quest has dropped in the match.
Routine CmpQuest::PayOutCR(int amount) {
    // Serves both as the callback of the flight and as the flag tested below, so the copy handed
    // over has to share its state with this one.
    const Signal hasLanded;
    // The kind comes from the first stage, the amount from the progress just counted and not from
    // the stage.
    const RewardInst won{questInst->Stage(0)->rewardType, -1, amount};
    const bool flies = Fly(won, InProgressReward_Sprite->transform, hasLanded);
    co_yield Whiten(InProgressReward_Sprite);
    // Waits for the first piece to land, but no longer than the limit; without a flight it does
    // not wait at all.
    for (float waited = 0; flies && !hasLanded && waited < LONGEST_FLIGHT; waited += RoutineHost::dt)
        co_yield NextFrame{};
    // Until the first level is reached the numbers stay as they are. Otherwise the completion text
    // replaces them until CheckState redraws the label.
    if (questInst->level < 1) co_return;
    InProgressFillLabel_Label->SetText(KivLoc::GetText("ui_common_complete"));
    co_yield Seconds{COMPLETE_SECONDS};
}

// Expects _currentLevel to be raised already, while the bar still stands full at the previous
// goal.
Routine CmpQuest::LevelUpCR(int reachedGoal) {
    const Ref<Transform> reward = InProgressReward_Sprite->transform;
    ShowReward(InProgressReward_Sprite, _currentLevel);
    Burst(reward);
    KivCR::Pop(reward, POP_SECONDS, 0.1f);
    KivCR::Pop(InProgressLevelBacking_Transform, POP_SECONDS, 0.1f);
    CmpText::Spawn(KivUI::uiOverlay->transform, reward->Position(), GameDefinition().seasonLevelUpEffect,
                   KivLoc::GetText("ui_level_up"));
    // Removes the highlight that CountUpCR put on the icon, now that the new reward has taken the
    // old one's place.
    WidgetEffects::ClearHighlight(InProgressReward_Sprite);
    UpdateLevelRewardLabel(_currentLevel);
    co_yield Seconds{STEP_SECONDS};
    // Runs the bar backwards against the old goal: with a goal of 40, a fill of 0.5 reads 20/40.
    const Routine drain = KivCR::FloatCounter(
        [this, reachedGoal](float fill) {
            UpdateProgressBar(int(float(reachedGoal) * fill), reachedGoal, fill);
        },
        1, 0, STEP_SECONDS);
    co_yield drain;
    // Now the new goal appears, with the bar empty for the next round of CountUpCR.
    UpdateProgressBar(0, GoalOf(_currentLevel), 0);
}

Routine CmpQuest::ShowCR() {
    co_yield UntilCalm();
    FlashAll(transform, GameDefinition().fullFlashHighlight);
    co_yield KivCR::Pop(transform, POP_SECONDS, 0.2f);
}

// The sound answers a tap on whatever reward is shown, but the popup needs a chest whose
// definition can be found.
void CmpQuest::RewardClicked() {
    if (!questInst) return;
    KivAudio::PlaySound(eSoundFXType::UI_SwipeQuick);
    const auto stage = questInst->Stage(questInst->level);
    const auto chest = KivDefinition::LookupDefinition<ChestDef>(stage->typeDefId);
    if (stage->rewardType == eRewardType::Chest && chest)
        KivUI::Queue<PopupChestInfo>(ChestInfoContent{.def = chest, .showPurchaseButton = false});
}

// The waiting flag is raised before the request goes out, so InNetworkCall reports it from the
// first moment.
void CmpQuest::CollectClicked() {
    if (InnerScreenHome::InNetworkCall()) return;
    SetWaiting(true);
    // The answer may come when this component is gone, so both callbacks hold a Ref and test it.
    PlayerDataMediator::CollectQuestReward(
        questInst->questScheduleId,
        [self = Ref(this)](const CollectQuestRewardResponse& answer) {
            if (self) self->OnCollected(answer);
        },
        [self = Ref(this)] {
            // The failure message stands outside the test: the player is told even when the
            // component no longer exists.
            if (self) self->SetWaiting(false);
            App::TellThatItFailed();
        });
}

void CmpQuest::SetWaiting(bool waiting) {
    _waitingForServerCall = waiting;
    _collectSpinner->SetActiveTo(waiting);
}

void CmpQuest::OnCollected(const CollectQuestRewardResponse& answer) {
    SetWaiting(false);
    KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    const auto& rewards = answer.rewardData->rewards;
    // The list is tested for being empty before its front is read. A first reward of 300 gems
    // gives a count of 50, one of 20 gives 20; other kinds pass -1.
    const bool isGems = !rewards.empty() && rewards.front()->rewardType == eRewardType::HardCurrency;
    HandOverRewards(answer.rewardData,
                    {.from = transform,
                     .reveal = false,
                     .flight = {.countOverride = isGems ? std::min(rewards.front()->amount, MOST_GEMS) : -1},
                     .storeTab = eStoreTabType::Daily});
    if (answer.rewardData->chestRewards.empty()) FlashAll(transform, GameDefinition().fullFlashHighlight);
    // Should the record not be marked as collected yet, Tick chooses again once it is.
    CheckState();
}
