/*
 * Shows the running season with its level bar, button and a few challenges, or a notice when
 * seasons are locked or the next has yet to begin. Initialize chooses between these, and Tick
 * calls it again when the season or its availability changes. The bars keep their own level and
 * points, so they can stay at the old values until UpdateLevelBarsCR counts them up to the record
 * and ends in Initialize. Taps move the hub to the events page, for players without a pass
 * together with the pass offers.
 */
#include "screens/seasons/CmpSeason.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/SeasonRecords.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/HubState.hpp"
#include "hub/MainSelection.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/seasons/CmpChallengeEntry.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpSeason, KivCmp, SeasonActiveContainer_Transform, SeasonInactiveContainer_Transform,
          NoChallenges_Transform, NewSeasonInTitle_Transform, ProgressContainer_Transform,
          OverdriveContainer_Transform, ProgressStarIcon_Transform, OverdriveStarIcon_Transform,
          ChallengeGrid_Grid, SeasonImage_Sprite, InactiveIcon_Sprite, ProgressBarFill_Sprite,
          OverdriveBarFill_Sprite, SeasonImage_KivButton, ButtonBg_KivButton, SeasonNameLabel_Label,
          SeasonEndTitleLabel_Label, SeasonInactiveLabel_Label, NewSeasonInTime_Label,
          ProgressLevelLabel_Label, ProgressBarLabel_Label, OverdriveLevelLabel_Label,
          OverdriveBarLabel_Label, ButtonLabel_Label)

constexpr size_t MOST_ROWS = 3;
constexpr float COUNT_SECONDS = 0.25f, LEVEL_UP_SECONDS = 1;

// Zero or fewer pending rewards give the plain texts, exactly 1 the singular and 2 or more the
// plural. Without a pass the same count is announced as premium rewards.
static const char* ButtonToken(bool hasPass, int pending) {
    if (pending < 1) return hasPass ? "ui_season_details" : "ui_season_cmp_button_become_a_vip";
    if (hasPass)
        return pending > 1 ? "ui_season_cmp_button_claim_rewards_plural"
                           : "ui_season_cmp_button_claim_rewards_singular";
    return pending > 1 ? "ui_season_cmp_button_claim_premium_rewards_plural"
                       : "ui_season_cmp_button_claim_premium_rewards_singular";
}

// Puts the challenge with the least left to do first: 3 of 5 comes before 0 of 4, as 2 is less
// than 4. Ties go by difficulty and then by id, which keeps the order stable between calls. Both
// definitions must exist.
bool CmpSeason::SortPossibleChallenges(const Ptr<SeasonChallengeInst>& a, const Ptr<SeasonChallengeInst>& b) {
    const auto rank = [](const SeasonChallengeInst& challenge) {
        return std::tuple(challenge.goal - challenge.progress, challenge.Def()->difficulty,
                          challenge.challengeDefId);
    };
    return rank(*a) < rank(*b);
}

void CmpSeason::OnFirstSpawn() {
    // Both bars have the same shape, so counting and level-up work on either through a pointer.
    levelBar = {ProgressStarIcon_Transform, ProgressLevelLabel_Label, ProgressBarLabel_Label,
                ProgressBarFill_Sprite};
    overdriveBar = {OverdriveStarIcon_Transform, OverdriveLevelLabel_Label, OverdriveBarLabel_Label,
                    OverdriveBarFill_Sprite};
    SeasonImage_KivButton->clickCallback = [this] { GoToSeasons(); };
    // The pass is looked up at the tap, so a pass bought in the meantime changes what the button
    // does.
    ButtonBg_KivButton->clickCallback = [this] {
        LiveSeason().HasPass() ? GoToSeasons() : GoToSeasonsAndOpenSeasonPassPopup();
    };
}

// Flying points head for the label of the bar that is visible now.
Ref<Transform> CmpSeason::SpTarget() const {
    return (ShowsOverdrive() ? overdriveBar : levelBar).pointsLabel->transform;
}

// The hub centres on Home before it plays the points of a match: those are still to be counted.
void CmpSeason::Initialize() {
    // Remembered so that Tick can notice when availability changes.
    wasAvailable = PlayerManager::SeasonsAvailable();
    // The previous season is needed below, to tell a redraw from a change of season.
    const auto before = std::exchange(shownSeason, wasAvailable ? RunningSeason() : nullptr);
    // Lets the next Tick do its work even within the same second.
    shownSecond = 0;
    SetActiveTo(SeasonActiveContainer_Transform, bool(shownSeason));
    SetActiveTo(SeasonInactiveContainer_Transform, !shownSeason);
    SetActiveTo(NewSeasonInTitle_Transform, false);
    NewSeasonInTime_Label->SetText("");
    // The old numbers are kept just for the same season, and then while a count runs or earned
    // points still wait to be played. A new season takes its numbers from the record at once.
    if (shownSeason)
        InitializeForCurrentSeason(before == shownSeason &&
                                   (isCounting || PlayerManager::playerData->spEarned > 0));
    else if (wasAvailable)
        InitializeForNextSeason();
    else
        InitializeForNotUnlocked();
}

void CmpSeason::InitializeForNotUnlocked() {
    // Teases with the running season or, failing that, the coming one.
    ShowIcon(RunningSeason() ? RunningSeason() : ComingSeason());
    InactiveIcon_Sprite->SetSprite("Icon_LockedLarge");
    SeasonInactiveLabel_Label->SetText(
        DefManager::arenaDefs->TextWithArena("ui_seasons_unlock_at", PlayerManager::SeasonsTier()));
    SeasonNameLabel_Label->SetText(KivLoc::GetText("ui_common_seasons"));
    SeasonEndTitleLabel_Label->SetText(KivLoc::GetText("ui_seasons_tease"));
}

void CmpSeason::InitializeForCurrentSeason(bool keepsProgress) {
    const PlayerSeasonInst& live = LiveSeason();
    ShowIcon(shownSeason);
    SeasonNameLabel_Label->SetText(shownSeason->Name());
    // When progress is kept, the bars go on showing the values from before the match, as the start
    // of the coming count.
    if (!keepsProgress) {
        levelBar.level = live.level;
        levelBar.points = live.sp;
        overdriveBar.level = live.overdriveBasicLevel;
        overdriveBar.points = live.overdriveBasicSP;
    }
    ShowBars();
    ShowButton();
    TickForCurrentSeason();

    // A challenge that was finished in its row stays there until it is collected.
    const bool holdsPrize = std::ranges::any_of(_challengeCmps, [&](auto& row) {
        // The row must also belong to the live season's list, so a finished challenge of an
        // earlier season does not keep the old rows.
        return row->inst->IsReady() && std::ranges::count(live.challenges, row->inst) > 0;
    });
    // Refreshing keeps the rows and their order; creating them anew drops the finished ones and
    // fills up with others.
    keepsProgress || holdsPrize ? RefreshChallenges() : RecreateChallenges();
}

void CmpSeason::InitializeForNextSeason() {
    ShowIcon(ComingSeason());
    InactiveIcon_Sprite->SetSprite("SeasonStar");
    SetActiveTo(NewSeasonInTitle_Transform, bool(ComingSeason()));
    SeasonInactiveLabel_Label->SetText("");
    SeasonNameLabel_Label->SetText(KivLoc::GetText("ui_new_season"));
    SeasonEndTitleLabel_Label->SetText(KivLoc::GetText("ui_coming_soon_title"));
}

// Relies on shownSeason being set already: without a running season the image is grey and takes no
// taps. A null season leaves the previous picture.
void CmpSeason::ShowIcon(const Ptr<SeasonDef>& season) {
    if (season) SeasonImage_Sprite->SetSprite(season->SmallIcon());
    SeasonImage_Sprite->SetEffect(UIEffectType::Grayscale, !shownSeason);
    SeasonImage_Sprite->GetComponent<BoxCollider2D>()->SetEnabled(bool(shownSeason));
}

void CmpSeason::ShowButton() {
    // With level 12 reached and premium rewards collected up to 9, 3 are pending. The difference
    // is formed in 64 bits and capped before it is narrowed to int.
    const int pending =
        int(std::min<int64_t>(int64_t(LiveSeason().level) - LiveSeason().collectedPremRewardLevel,
                              DefManager::seasonsDataFile->MaxLevel()));
    ButtonLabel_Label->SetText(
        TextWith(ButtonToken(LiveSeason().HasPass(), pending), "{AMOUNT}", ToCommaString(pending)));
}

// Works on a copy of the list, so filtering and sorting leave the player's record alone.
void CmpSeason::RecreateChallenges() {
    auto open = LiveSeason().challenges;
    // Entries without a definition have to go before the sort, which reads the difficulty from it.
    std::erase_if(open, [](auto& challenge) {
        return !challenge->Def() || challenge->collected || challenge->IsReady();
    });
    std::ranges::sort(open, SortPossibleChallenges);
    CleanupKivCmpList(_challengeCmps);
    for (size_t i = 0; i < std::min(open.size(), MOST_ROWS); ++i) {
        _challengeCmps.push_back(CmpChallengeEntry::Spawn(ChallengeGrid_Grid->transform, open[i]));
        _challengeCmps.back()->transform->SetSiblingIndex(int(i));
    }
    ChallengeGrid_Grid->Reposition();
    // Judged by the open challenges alone: if all are finished or collected, the notice appears.
    SetActiveTo(NoChallenges_Transform, open.empty());
}

void CmpSeason::RefreshChallenges() {
    for (const auto& row : _challengeCmps) row->Refresh();
}

// Goes by the level on the bar, not the one in the record, so the overdrive appears when the count
// has reached the last level and not before.
bool CmpSeason::ShowsOverdrive() const {
    return shownSeason && levelBar.level >= DefManager::seasonsDataFile->MaxLevel();
}

// The bar is recognised by its address, so callers must pass the member itself and not a copy. On
// the last level there is no next definition and the result is 0.
int CmpSeason::Required(const Bar& bar) const {
    if (&bar == &overdriveBar) return shownSeason->overdriveBasicSpRequired;
    const auto next = DefManager::seasonsDataFile->GetLevelDef(bar.level + 1);
    return next ? next->spRequired : 0;
}

void CmpSeason::ShowBars() {
    const bool isOverdrive = ShowsOverdrive();
    SetActiveTo(ProgressContainer_Transform, !isOverdrive);
    SetActiveTo(OverdriveContainer_Transform, isOverdrive);
    const Bar& bar = isOverdrive ? overdriveBar : levelBar;
    // Levels count from 0, so a stored 4 is shown as 5.
    bar.levelLabel->SetText(ToCommaString(bar.level + 1));
    bar.pointsLabel->SetText(ToCommaString(bar.points) + "/" + ToCommaString(Required(bar)));
    bar.fill->SetFillAmount(KivMath::Share(float(bar.points), 0, float(Required(bar))));
}

// Does its work at most once per second of the server's clock, however often it is called.
void CmpSeason::Tick() {
    const int64_t second = KivApiServer::CurrentUnixTime();
    if (shownSecond == second) return;
    const bool isAvailable = PlayerManager::SeasonsAvailable();
    // The seasons are compared just while they are available. When locked, shownSeason is null by
    // choice, and a running season would otherwise cause a new Initialize every second.
    if (isAvailable != wasAvailable || (isAvailable && RunningSeason() != shownSeason)) {
        Initialize();
        ScreenMain::instance->RefreshNotifFlags();   // what an ended season left can no longer be collected
    }
    // Has to follow Initialize, which sets it to 0.
    shownSecond = second;
    if (isAvailable) shownSeason ? TickForCurrentSeason() : TickForNextSeason();
}

void CmpSeason::TickForCurrentSeason() {
    const TimeSpan left = shownSeason->endDateTime - KivApiServer::CurrentDateTime();
    SeasonEndTitleLabel_Label->SetText(TextWith("ui_season_ends_in", "{TIMESPAN}", ToTimeLeftString(left)));
}

// The last seconds are counted down on the season's page, as soon as the hub can go there.
void CmpSeason::TickForNextSeason() {
    const auto next = ComingSeason();
    if (!next) return;
    if (!NewSeasonIsNear())
        return NewSeasonInTime_Label->SetText(
            ToTimeLeftString(next->startDateTime - KivApiServer::CurrentDateTime()));
    // Nothing is noted down when the hub is not free; Tick simply tries again in the next second.
    if (!ScreenMain::instance->NOT_IN_TRANSITION() || ScreenMain::IsBusy() ||
        TutorialManager::InAnyTutorial() || InnerScreenEvents::instance->IsStartingSeason())
        return;
    Morvane::instance->forcedToSeasonScreen = true;
    ScreenMain::instance->CenterTo(eMainSelectionType::Events);
}

// Of several levels of the overdrive one is played.
Routine CmpSeason::UpdateLevelBarsCR() {
    // A second start ends here without touching the flag of the first. While the flag is set,
    // Initialize leaves the bars' numbers alone.
    if (!shownSeason || std::exchange(isCounting, true)) co_return;
    while (shownSeason && levelBar.level < LiveSeason().level) co_yield LevelUpCR(&levelBar);
    // On the last level the ordinary bar has nothing left to count, and the overdrive takes over.
    if (!ShowsOverdrive()) co_yield CountCR(&levelBar, LiveSeason().sp);
    // With 2 shown and 5 in the record, just the step to 3 is played; the rest is left to
    // Initialize.
    if (overdriveBar.level < LiveSeason().overdriveBasicLevel) co_yield LevelUpCR(&overdriveBar);
    if (ShowsOverdrive()) co_yield CountCR(&overdriveBar, LiveSeason().overdriveBasicSP);
    // Cleared before Initialize, which would otherwise take the count as still running and keep
    // the shown numbers instead of copying the record.
    isCounting = false;
    Initialize();
}

// The season may end meanwhile.
Routine CmpSeason::CountCR(Bar* bar, int to) {
    if (bar->points == to) co_return;
    const Routine count = KivCR::IntCounter(
        [this, bar](int value) {
            // The value runs on to its end, but drawing stops without a season, because ShowBars
            // may read the required points from it.
            bar->points = value;
            if (shownSeason) ShowBars();
        },
        bar->points, to, COUNT_SECONDS, KivUI::curves().reallyFastToSlow);
    co_yield count;
}

// Fills the bar before it moves on: level 3 with 80 of 100 counts to 100, then becomes level 4
// with 0.
Routine CmpSeason::LevelUpCR(Bar* bar) {
    if (shownSeason) co_yield CountCR(bar, Required(*bar));
    // Tested again, as the season can end during the count.
    if (!shownSeason) co_return;
    ++bar->level;
    bar->points = 0;
    ShowBars();
    co_yield PlayLevelUpEffects(bar->pointsLabel->transform->Position(), bar->star,
                                bar->levelLabel->transform);
}

// Neither pop is waited for; the caller is held for the fixed pause alone.
Routine CmpSeason::PlayLevelUpEffects(Vec3 position, Ref<Transform> starIconT, Ref<Transform> levelLabelT) {
    KivCR::Pop(levelLabelT, 0.2f, 0.2f);
    KivCR::Pop(starIconT, 0.2f, 0.5f);
    ShowLevelUp(position, GameDefinition().seasonNormalLevelUpFX);
    co_yield Seconds{LEVEL_UP_SECONDS};
}

bool CmpSeason::CanNavigate() const { return HubTakesTaps() && !Morvane::instance->inPopupCrazyLand; }

void CmpSeason::GoToSeasons() {
    if (CanNavigate()) ScreenMain::instance->CenterTo(eMainSelectionType::Events);
}

void CmpSeason::GoToSeasonsAndOpenSeasonPassPopup() {
    if (CanNavigate()) GAME::RunCR(GoToSeasonsAndOpenSeasonPassPopupCR());
}

// It also waits for what the page plays on arrival, during which that refuses to open the offers.
Routine CmpSeason::GoToSeasonsAndOpenSeasonPassPopupCR() {
    // Raised before the hub starts to move, so it is already set on arrival, and lowered at the
    // end whether or not the offers were opened.
    willOpenSeasonPassOffers = true;
    ScreenMain::instance->CenterTo(eMainSelectionType::Events);
    while (ScreenMain::instance->IN_TRANSITION()) co_yield NextFrame{};
    // The hub may have come to rest on another page, and then the offers stay closed.
    if (ScreenMain::instance->selected == eMainSelectionType::Events)
        InnerScreenEvents::instance->ClickedSeasonPass();
    willOpenSeasonPassOffers = false;
}
