#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/SeasonRecords.hpp"
#include "app/Morvane.hpp"
#include "app/PopupChain.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/ui/ScrollView.hpp"
#include "hub/MainSelection.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/seasons/CmpChallengeSection.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonPopups.hpp"
#include "screens/seasons/SeasonSteps.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"

constexpr int WEEKS = 4;
constexpr int64_t WEEK = 7 * 24 * 60 * 60;   // seconds

void InnerScreenEvents::RecreateChallenges() {
    KivCmp::CleanupKivCmpList(challengeSections);
    const Ptr<SeasonDef> season = RunningSeason();
    if (!season) return;
    const int week = season->CurrentWeekNumber(UtcNow());
    std::vector<Ptr<SeasonChallengeInst>> active, completed;
    int enabled = 0;
    for (const auto& challenge : LiveSeason().challenges) {
        if (!challenge->Def() || !challenge->Def()->enabled) continue;
        ++enabled;
        if (challenge->collected)
            completed.push_back(challenge);
        else if (challenge->type == eSeasonChallengeSchemaType::Daily || challenge->typeId <= week)
            active.push_back(challenge);
    }
    const auto completion = [done = int(completed.size()), enabled] {
        return Formatted("{0}/{1} {2}", done, enabled, KivLoc::GetText("ui_common_complete"));
    };
    float y = 0;
    const auto add = [&](ChallengeSectionContent content) {
        const auto section = CmpChallengeSection::Spawn(ChallengeList_Transform);
        section->SetContent(std::move(content));
        section->transform->SetLocalPosition({0, y, 0});
        y -= section->Height();
        challengeSections.push_back(section);
        return section;
    };
    ActiveSection = add({KivLoc::GetText("ui_common_challenges"), completion,
                         [season] { return season->NextSeasonDefDailyInTime(); },
                         eChallengeSectionState::Active, active});
    for (int later = week + 1; later <= WEEKS; ++later) {
        const DateTime opens = season->startDateTime + TimeSpan::FromSeconds((later - 1) * WEEK);
        add({TextWith("ui_common_week", "{VALUE}", std::to_string(later)),
             [] { return TextWith("ui_common_available_in_time", "{TIME}", ""); },
             [opens] { return ToDayLeftTimeString(opens - UtcNow()); }});
    }
    CompletedSection = add({KivLoc::GetText("ui_common_completed"), completion, nullptr,
                            eChallengeSectionState::Complete, completed});
    ChallengeScrollView_ScrollView->UpdateBounds();
}

void InnerScreenEvents::OnChallengeCollected(const Ref<Transform>& entry, int rewardedSp) {
    if (rewardedSp < 1) return CheckPendingRewards();
    const auto arrived = [self = Ref(this), rewardedSp] {
        if (!self) return;
        self->CheckPendingRewards();
        if (ScreenMain::instance->selected != eMainSelectionType::Home) return;
        Morvane::spEarned = rewardedSp;
        SyncCmpSeason();
    };
    Morvane::SpawnVisualSP(entry, rewardedSp, arrived, GetSpTransformToFlyTo(), entry != KivUI::uiCameraT);
}

Routine InnerScreenEvents::CheckForTodaysChallengeCR() {
    const Ptr<SeasonDef> season = PlayerManager::SeasonsAvailable() ? RunningSeason() : nullptr;
    if (!season) co_return;
    const int day = int((KivApiServer::CurrentDateTime() - season->startDateTime).TotalDays()) + 1;
    int missing = 0;
    for (const auto& place : DefManager::seasonsDataFile->GetChallengesForSeason(season->id)) {
        missing +=
            place->enabled && place->type == eSeasonChallengeSchemaType::Daily && place->typeOrder == day &&
            std::ranges::count(LiveSeason().challenges, place->id, &SeasonChallengeInst::schemaId) == 0;
    }
    if (missing == 0) co_return;
    KivUI::Show<PopupSeasonDaily>(
        SeasonDailyContent{missing, season->dailySPReward, season->dailyGoldReward});
    co_yield WhileShownCR<PopupSeasonDaily>();
    co_yield NextFrame{};
}
