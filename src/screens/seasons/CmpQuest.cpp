#include "screens/seasons/CmpQuest.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "app/PopupChain.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/QuestDataFile.hpp"
#include "definitions/QuestDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/MainSelection.hpp"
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
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/KivUITools.hpp"

KV_RECORD(CmpQuest, KivCmp, Backing_Transform, PreviewContainer_Transform, InProgressContainer_Transform,
          QuestPrizeContainer_Transform, LockedContainer_Transform, InProgressLevelBacking_Transform,
          QuestPrizeCollectSpinnerContainer_Transform, QuestTitleLabel_Label, LockedLabel_Label,
          PreviewDescLabel_Label, PreviewTimeLabel_Label, InProgressInfoLabel_Label,
          InProgressTimeLabel_Label, InProgressFillLabel_Label, InProgressLevelLabel_Label,
          InProgressFillBar_Sprite, InProgressQuestTypeIcon_Sprite, InProgressReward_Sprite,
          InProgressBackingLight_Sprite, QuestPrize_Sprite, InProgressReward_KivButton,
          QuestPrizeBackingDark_KivButton)

constexpr int REWARD_SIZE = 72;
constexpr float STEP_SECONDS = 0.5f;

void CmpQuest::OnFirstSpawn() {
    _collectSpinner = CmpSpinner::Spawn(QuestPrizeCollectSpinnerContainer_Transform);
    _collectSpinner->SetDepth(40);
    InProgressReward_KivButton->clickCallback = [this] { RewardClicked(); };
    QuestPrizeBackingDark_KivButton->clickCallback = [this] { CollectClicked(); };
}

void CmpQuest::CheckState() {
    if (!DefManager::questDataFile || !PlayerManager::QuestsAvailable())
        return SetContent(eQuestState::Locked, nullptr);
    const DateTime now = KivApiServer::CurrentDateTime();
    for (const auto& quest : PlayerManager::quests.GetList())
        if (quest->CanCollect(now)) return SetContent(eQuestState::Collect, quest);
    Ptr<QuestScheduleDef> next;
    for (const auto& slot : DefManager::questDataFile->schedule) {
        if (slot->IsRunning(now) && !PlayerManager::GetQuestInst(*slot)->collected)
            return SetContent(eQuestState::Active, PlayerManager::GetQuestInst(*slot));
        if (slot->enabled && slot->startDateTime > now &&
            (!next || slot->startDateTime < next->startDateTime))
            next = slot;
    }
    SetContent(eQuestState::InPreview, next ? PlayerManager::GetQuestInst(*next) : nullptr);
}

void CmpQuest::SetContent(eQuestState state, Ptr<PlayerQuestInst> quest) {
    if (quest && questInst && quest != questInst) GAME::RunCR(ShowCR());
    _state = state;
    questInst = quest && quest->Stage(0) ? quest : nullptr;
    shownSecond = 0;
    SetActiveTo(LockedContainer_Transform, state == eQuestState::Locked);
    SetActiveTo(PreviewContainer_Transform, state == eQuestState::InPreview && questInst);
    SetActiveTo(InProgressContainer_Transform, state == eQuestState::Active);
    SetActiveTo(QuestPrizeContainer_Transform, state == eQuestState::Collect);
    LockedLabel_Label->SetText(
        TextWith("ui_quests_unlock_at", "{TIER}", ToCommaString(PlayerManager::QuestsTier())));
    QuestTitleLabel_Label->SetText(!questInst ? KivLoc::GetText("ui_quests_locked_title")
                                   : state == eQuestState::InPreview ? KivLoc::GetText("ui_common_new_quest")
                                                                     : quest->Name());
    if (!questInst) return;

    _currentProgress = quest->progress;
    _currentLevel = quest->level;
    InProgressInfoLabel_Label->SetText(quest->Desc());
    PreviewDescLabel_Label->SetText(quest->Desc());
    InProgressQuestTypeIcon_Sprite->SetSprite(quest->IconName());
    SetActiveTo(InProgressLevelBacking_Transform, quest->QuestDef()->Rewards().size() > 1);
    ShowStage(quest->level);
    RewardLook::Of(*quest->Stage(quest->level - 1)->RewardAt(quest->tier))
        .ShowOn(QuestPrize_Sprite, REWARD_SIZE);
    UpdateProgressBar(float(quest->progress), quest->Stage(quest->level)->GoalAt(quest->tier));
    if (const auto style =
            KivDefinition::LookupDefinition<QuestColorStyleDef>(quest->QuestDef()->styleDefId)) {
        InProgressBackingLight_Sprite->SetGradient(style->backingLightColor, style->backingDarkColor);
        InProgressFillBar_Sprite->SetColor(style->progressBarFill);
    }
}

void CmpQuest::ShowStage(int level) {
    InProgressLevelLabel_Label->SetNumber(level + 1);
    RewardLook::Of(*questInst->Stage(level)->RewardAt(questInst->tier))
        .ShowOn(InProgressReward_Sprite, REWARD_SIZE);
}

void CmpQuest::UpdateProgressBar(float current, int goal) {
    InProgressFillLabel_Label->SetText(ToCommaString(int(current)) + "/" + ToCommaString(goal));
    InProgressFillBar_Sprite->SetFillAmount(KivMath::Share(current, 0, float(goal)));
}

void CmpQuest::Tick(float dt) {
    _collectSpinner->Tick(dt);
    const bool isActive = _state == eQuestState::Active && questInst;
    if (isActive && !countUpCR &&
        (_currentProgress != questInst->progress || _currentLevel != questInst->level))
        countUpCR = GAME::RunCR(CountUpCR());
    const DateTime now = KivApiServer::CurrentDateTime();
    if (std::exchange(shownSecond, now.UnixSeconds()) == shownSecond || countUpCR) return;
    if (_state == eQuestState::Locked && PlayerManager::QuestsAvailable()) return CheckState();
    if (!questInst || _state == eQuestState::Collect) return;
    const auto slot = questInst->ScheduleDef();
    if (isActive ? now > slot->endDateTime : now >= slot->startDateTime) return CheckState();
    if (isActive)
        InProgressTimeLabel_Label->SetText(
            TextWith("quest_ends_in", "{TIMESPAN}", ToHMSTimeLeftString(slot->endDateTime - now)));
    else
        PreviewTimeLabel_Label->SetText(TextWith("ui_season_cmp_starts_in", "{TIMESPAN}",
                                                 ToDayLeftTimeString(slot->startDateTime - now)));
}

Routine CmpQuest::CountCR(int to, int goal) {
    return KivCR::FloatCounter(
        [this, goal](float value) {
            if (std::exchange(_currentProgress, int(value)) < int(value)) {
                KivAudio::PlaySound(eSoundFXType::BubbleLevelTick);
                GAME::FlashAndPop(InProgressQuestTypeIcon_Sprite, 0.25f, 0.1f);
            }
            UpdateProgressBar(value, goal);
        },
        float(_currentProgress), float(to), STEP_SECONDS, KivUI::CurrentSettings()->curves.fastToSlow);
}

Routine CmpQuest::CountUpCR() {
    const auto quest = questInst;
    const auto def = quest->QuestDef();
    const auto prize = InProgressReward_Sprite->transform;
    const int before = _currentProgress;
    const auto goal = [&] { return quest->Stage(_currentLevel)->GoalAt(quest->tier); };
    co_yield UntilCalm();
    while (!def->progressiveGrowth && _currentLevel < quest->level) {
        const int reached = goal();
        co_yield CountCR(reached, reached);
        ShowLevelUp(prize->Position(), GameDefinition().epicChestExplosion);
        if (++_currentLevel >= int(def->Rewards().size())) {
            CheckState();
            FlashAll(transform, GameDefinition().fullFlashHighlight);
            co_return;
        }
        ShowStage(_currentLevel);
        KivCR::Pop(prize, 0.1f, 0.1f);
        KivCR::Pop(InProgressLevelBacking_Transform, 0.1f, 0.1f);
        co_yield Seconds{STEP_SECONDS};
        co_yield CountCR(0, reached);
    }
    co_yield CountCR(quest->progress, goal());
    _currentLevel = quest->level;
    if (!def->progressiveGrowth) co_return;

    const RewardInst won{quest->Stage(0)->rewardType, -1, quest->progress - before};
    if (won.amount > 0 && won.rewardType == eRewardType::SP)
        Morvane::SpawnVisualSP(prize, won.amount, nullptr, InnerScreenHome::instance->seasonCmp->SpTarget(),
                               true);
    else if (won.amount > 0 &&
             (won.rewardType == eRewardType::SoftCurrency || won.rewardType == eRewardType::HardCurrency))
        Morvane::SpawnVisualRewards(won, prize);
    GAME::FlashAndPop(InProgressReward_Sprite);
    if (quest->level < 1) co_return;
    InProgressFillLabel_Label->SetText(KivLoc::GetText("ui_common_complete"));
    co_yield Seconds{1};
    CheckState();
}

Routine CmpQuest::ShowCR() {
    co_yield UntilCalm();
    KivUITools::FlashAndPop(transform, 0.1f, 0.2f);
}

void CmpQuest::RewardClicked() {
    if (!questInst) return;
    KivAudio::PlaySound(eSoundFXType::UI_SwipeQuick);
    const auto stage = questInst->Stage(questInst->level);
    const auto chest = KivDefinition::LookupDefinition<ChestDef>(stage->typeDefId);
    if (stage->rewardType == eRewardType::Chest && chest)
        KivUI::Queue<PopupChestInfo>(ChestInfoContent{.def = chest, .showPurchaseButton = false});
}

void CmpQuest::CollectClicked() {
    if (InnerScreenHome::InNetworkCall() || _state != eQuestState::Collect) return;
    _waitingForServerCall = true;
    _collectSpinner->SetActiveTo(true);
    const auto release = [self = Ref(this)] {
        if (!self) return;
        self->_waitingForServerCall = false;
        self->_collectSpinner->SetActiveTo(false);
    };
    PlayerDataMediator::CollectQuestReward(
        questInst->questScheduleId,
        [self = Ref(this), release](const CollectQuestRewardResponse& answer) {
            release();
            if (!self || !answer.success) return;
            KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
            PlayerManager::UpdateQuests(answer.rewardData->quests);
            HandOverRewards(answer.rewardData, {.from = self->transform, .storeTab = eStoreTabType::Daily});
            self->CheckState();
        },
        release);
}
