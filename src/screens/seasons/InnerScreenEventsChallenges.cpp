/*
 * Builds the season page's list of challenges, sends the points of a collected one to its bar, and
 * offers the daily challenges of today. RecreateChallenges sorts the live record into one active
 * section, one for each week to come and one of completed challenges, stacked from top to bottom.
 * RefreshChallenges only fills those same sections again. OnChallengeCollected leads on to
 * CheckPendingRewards, at once or when the flying points land.
 */
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/SeasonRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/ui/ScrollView.hpp"
#include "hub/App.hpp"
#include "hub/MainSelection.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/seasons/CmpChallengeSection.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/PopupSeasonDaily.hpp"
#include "screens/seasons/SeasonSteps.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"

constexpr int WEEKS = 4;
constexpr int64_t WEEK = 7 * 24 * 60 * 60;   // seconds

using Challenges = std::vector<Ptr<SeasonChallengeInst>>;

static bool IsEnabled(const Ptr<SeasonChallengeInst>& challenge) {
    // A challenge whose definition is gone counts as disabled, so it is neither listed nor
    // counted.
    const auto def = challenge->Def();
    return def && def->enabled;
}

static bool IsCompleted(const Ptr<SeasonChallengeInst>& challenge) {
    return challenge->collected && IsEnabled(challenge);
}

// The daily ones first.
static Challenges GetCompletedChallenges() {
    Challenges completed;
    std::ranges::copy_if(LiveSeason().challenges, std::back_inserter(completed), IsCompleted);
    // The sort is stable, so challenges of one type keep the order they have in the record.
    std::ranges::stable_sort(completed, {}, &SeasonChallengeInst::type);
    return completed;
}

static Challenges GetActiveChallenges(int currentWeekNumber) {
    Challenges active;
    std::ranges::copy_if(LiveSeason().challenges, std::back_inserter(active), [&](const auto& challenge) {
        using enum eSeasonChallengeSchemaType;
        // For a weekly challenge typeId is its week: in week 2 those of weeks 1 and 2 are listed
        // and those of week 3 wait. Any type other than these two is left out.
        return IsEnabled(challenge) && !challenge->collected &&
               (challenge->type == Daily ||
                (challenge->type == Weekly && challenge->typeId <= currentWeekNumber));
    });
    return active;
}

static std::string CompletionText() {
    const Challenges& all = LiveSeason().challenges;
    // Counts the whole season, including weeks that have not opened. A completed challenge must be
    // enabled too, so the first number can't exceed the second.
    return Formatted("{0}/{1} {2}", int(std::ranges::count_if(all, IsCompleted)),
                     int(std::ranges::count_if(all, IsEnabled)), KivLoc::GetText("ui_common_complete"));
}

void InnerScreenEvents::RecreateChallenges() {
    KivCmp::CleanupKivCmpList(challengeSections);
    const Ptr<SeasonDef> season = RunningSeason();
    if (!season) return;
    // Tick compares this with the live record to notice that challenges have come or gone.
    shownChallenges = LiveSeason().challenges.size();
    float y = 0;
    const auto add = [&](ChallengeSectionContent content) {
        const auto section = CmpChallengeSection::Spawn(ChallengeList_Transform);
        section->SetContent(std::move(content));
        // Sections go downwards: after heights of 200 and 150 the third stands at -350. The
        // content is set first, since the height is read right after.
        section->transform->SetLocalPosition({0, y, 0});
        y -= section->Height();
        challengeSections.push_back(section);
        return section;
    };
    const int week = season->CurrentWeekNumber(KivApiServer::CurrentDateTime());
    ActiveSection = add({.title = KivLoc::GetText("ui_common_challenges"),
                         .completionGetter = CompletionText,
                         .timeLeftGetter = [season] { return season->NextSeasonDefDailyInTime(); },
                         .state = eChallengeSectionState::Active,
                         .challengeInsts = GetActiveChallenges(week),
                         .colors = completedColors});
    // In week 2 this adds sections for weeks 3 and 4; in the last week it adds none.
    for (int later = week + 1; later <= WEEKS; ++later) {
        // Week 1 opens with the season, so week 3 opens two weeks after the start.
        const DateTime opens = season->startDateTime + TimeSpan::FromSeconds((later - 1) * WEEK);
        // The time in the text is left empty because timeLeftGetter supplies it separately.
        add({.title = TextWith("ui_common_week", "{VALUE}", std::to_string(later)),
             .completionGetter = [] { return TextWith("ui_common_available_in_time", "{TIME}", ""); },
             .timeLeftGetter = [opens] { return ToTimeLeftString(KivApiServer::GetTimeSpanLeft(opens)); },
             .colors = weeklyColors});
    }
    CompletedSection = add({.title = KivLoc::GetText("ui_common_completed"),
                            .completionGetter = CompletionText,
                            .challengeInsts = GetCompletedChallenges(),
                            .colors = completedColors});
    // The bounds are measured once all sections are in place, and before the list goes back to its
    // top.
    ChallengeScrollView_ScrollView->UpdateBounds();
    ChallengeScrollView_ScrollView->ResetPosition();
}

void InnerScreenEvents::RefreshChallenges() {
    // Sections keep their challenges and places here, so a newly collected one moves to the
    // completed section only with RecreateChallenges.
    for (const auto& section : challengeSections) section->SetContent(section->content);
}

void InnerScreenEvents::OnChallengeCollected(const Ref<Transform>& entry, int rewardedSp) {
    // Without points there is nothing to fly, so the check for rewards is made right away.
    if (rewardedSp < 1) return CheckPendingRewards();
    // Runs when the points land, so the bar doesn't move before they reach it. The page may have
    // gone by then, and Home's bar is only brought along if Home is the page in view.
    const auto arrived = [self = Ref(this), rewardedSp] {
        if (!self) return;
        self->CheckPendingRewards();
        if (ScreenMain::instance->selected != eMainSelectionType::Home) return;
        SyncCmpSeason(rewardedSp);
    };
    Rewards::SpawnVisualSP(entry, rewardedSp, arrived, GetSpTransformToFlyTo(), entry != KivUI::uiCameraT);
}

// By the server's clock: it would refuse the challenges of any other day, again and again.
Routine InnerScreenEvents::CheckForTodaysChallengeCR() {
    const Ptr<SeasonDef> season = PlayerManager::SeasonsAvailable() ? RunningSeason() : nullptr;
    if (!season) co_return;
    // Days run from the hour the season began, not from midnight: 2.4 days in gives 2 + 1 = 3, the
    // third day.
    const int day = int((KivApiServer::CurrentDateTime() - season->startDateTime).TotalDays()) + 1;
    SeasonDailyContent today{.newChallenge = true,
                             .newChallengeSpBonus = season->dailySPReward,
                             .newChallengeCoinBonus = season->dailyGoldReward};
    for (const auto& place : DefManager::seasonsDataFile->GetChallengesForSeason(season->id)) {
        // A challenge already in the record is passed over, so one the player has taken isn't
        // offered again the same day.
        if (place->enabled && place->type == eSeasonChallengeSchemaType::Daily && place->typeOrder == day &&
            std::ranges::count(LiveSeason().challenges, place->id, &SeasonChallengeInst::schemaId) == 0)
            today.challenges.push_back(place);
    }
    if (!today.challenges.empty()) KivUI::Show<PopupSeasonDaily>(today);
}
