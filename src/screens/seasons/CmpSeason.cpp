#include "screens/seasons/CmpSeason.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/SeasonRecords.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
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
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpSeason, KivCmp, SeasonActiveContainer_Transform, SeasonInactiveContainer_Transform,
          ChallengeGrid_Transform, NoChallenges_Transform, SeasonImage_Sprite, ProgressBarFill_Sprite,
          ProgressStarIcon_Sprite, SeasonImage_KivButton, ButtonBg_KivButton, SeasonNameLabel_Label,
          SeasonEndTitleLabel_Label, SeasonInactiveLabel_Label, ProgressLevelLabel_Label,
          ProgressBarLabel_Label, ButtonLabel_Label)

constexpr size_t MOST_ROWS = 3;
constexpr float ROW_HEIGHT = 62, COUNT_SECONDS = 0.25f;

void CmpSeason::OnFirstSpawn() {
    SeasonImage_KivButton->clickCallback = [this] { GoToSeasons(false); };
    ButtonBg_KivButton->clickCallback = [this] { GoToSeasons(!LiveSeason().HasPass()); };
}

Ref<Transform> CmpSeason::SpTarget() const { return ProgressBarLabel_Label->transform; }

CmpSeason::Progress CmpSeason::LiveProgress() {
    const PlayerSeasonInst& live = LiveSeason();
    return live.Maxed() ? Progress{true, live.overdriveBasicLevel, live.overdriveBasicSP}
                        : Progress{false, live.level, live.sp};
}

void CmpSeason::Initialize() {
    wasAvailable = PlayerManager::SeasonsAvailable();
    const auto before = std::exchange(shownSeason, wasAvailable ? RunningSeason() : nullptr);
    const auto pictured = RunningSeason() ? RunningSeason() : ComingSeason();
    SetActiveTo(SeasonActiveContainer_Transform, bool(shownSeason));
    SetActiveTo(SeasonInactiveContainer_Transform, !shownSeason);
    if (pictured) SeasonImage_Sprite->SetSprite(pictured->SmallIcon());
    SeasonImage_Sprite->SetEffect(eUIEffect::Grayscale, !shownSeason);
    shownSecond = 0;
    if (shownSeason) {
        const bool willCount = before == shownSeason && (isCounting || Morvane::spEarned > 0);
        if (!willCount) shown = LiveProgress();
        return ShowSeason();
    }
    SeasonNameLabel_Label->SetText(KivLoc::GetText(wasAvailable ? "ui_new_season" : "ui_common_seasons"));
    SeasonEndTitleLabel_Label->SetText(
        KivLoc::GetText(wasAvailable ? "ui_coming_soon_title" : "ui_seasons_tease"));
    SeasonInactiveLabel_Label->SetText(wasAvailable ? ""
                                                    : TextWith("ui_seasons_unlock_at", "{TIER}",
                                                               ToCommaString(PlayerManager::SeasonsTier())));
}

static const char* ButtonToken(bool hasPass, int pending) {
    if (pending < 1) return hasPass ? "ui_season_details" : "ui_season_cmp_button_become_a_vip";
    if (hasPass)
        return pending > 1 ? "ui_season_cmp_button_claim_rewards_plural"
                           : "ui_season_cmp_button_claim_rewards_singular";
    return pending > 1 ? "ui_season_cmp_button_claim_premium_rewards_plural"
                       : "ui_season_cmp_button_claim_premium_rewards_singular";
}

void CmpSeason::ShowSeason() {
    const int pending = LiveSeason().level - LiveSeason().collectedPremRewardLevel;
    SeasonNameLabel_Label->SetText(shownSeason->Name());
    ButtonLabel_Label->SetText(
        TextWith(ButtonToken(LiveSeason().HasPass(), pending), "{AMOUNT}", ToCommaString(pending)));
    ShowBar();
    // After a match the rows stay, so that a challenge that it has finished can be collected here.
    const bool keepsRows =
        Morvane::spEarned > 0 || std::ranges::any_of(_challengeCmps, [](auto& row) {
            return row->inst->IsReady() && std::ranges::count(LiveSeason().challenges, row->inst) > 0;
        });
    keepsRows && !_challengeCmps.empty() ? RefreshChallenges() : RecreateChallenges();
}

void CmpSeason::RecreateChallenges() {
    auto open = LiveSeason().challenges;
    std::erase_if(open, [](auto& challenge) {
        return !challenge->Def() || challenge->collected || challenge->IsReady();
    });
    std::ranges::sort(open, {}, [](auto& challenge) {
        return std::tuple(challenge->goal - challenge->progress, challenge->Def()->difficulty,
                          challenge->challengeDefId);
    });
    CleanupKivCmpList(_challengeCmps);
    for (size_t i = 0; i < std::min(open.size(), MOST_ROWS); ++i) {
        _challengeCmps.push_back(CmpChallengeEntry::Spawn(ChallengeGrid_Transform, open[i]));
        _challengeCmps.back()->transform->SetLocalPosition({0, -(ROW_HEIGHT + 6) * float(i), 0});
    }
    SetActiveTo(NoChallenges_Transform, open.empty());
}

void CmpSeason::RefreshChallenges() {
    for (const auto& row : _challengeCmps) row->Refresh();
}

int CmpSeason::Required() const {
    const auto next = DefManager::seasonsDataFile->GetLevelDef(shown.level + 1);
    return shown.isOverdrive || !next ? LiveSeason().Def()->overdriveBasicSpRequired : next->spRequired;
}

void CmpSeason::ShowBar() {
    ProgressStarIcon_Sprite->SetSprite(shown.isOverdrive ? "Icon_LevelStar" : "SeasonStar");
    ProgressLevelLabel_Label->SetNumber(shown.level + 1);
    ProgressBarLabel_Label->SetText(ToCommaString(shown.points) + "/" + ToCommaString(Required()));
    ProgressBarFill_Sprite->SetFillAmount(KivMath::Share(float(shown.points), 0, float(Required())));
}

void CmpSeason::Tick() {
    const DateTime now = KivApiServer::CurrentDateTime();
    if (shownSecond == now.UnixSeconds()) return;
    const bool isAvailable = PlayerManager::SeasonsAvailable();
    if (isAvailable != wasAvailable || (isAvailable && RunningSeason() != shownSeason)) Initialize();
    shownSecond = now.UnixSeconds();
    if (!isAvailable) return;
    if (shownSeason)
        return SeasonEndTitleLabel_Label->SetText(
            TextWith("ui_season_ends_in", "{TIMESPAN}", ToDayLeftTimeString(shownSeason->endDateTime - now)));
    const auto next = ComingSeason();
    if (!next) return;
    if (!NewSeasonIsNear())
        return SeasonInactiveLabel_Label->SetText(
            TextWith("next_season_in_time", "{TIME}", ToDayLeftTimeString(next->startDateTime - now)));
    if (!ScreenMain::instance->NOT_IN_TRANSITION() || ScreenMain::IsBusy() ||
        TutorialManager::InAnyTutorial())
        return;
    Morvane::instance->forcedToSeasonScreen = true;
    ScreenMain::instance->CenterTo(eMainSelectionType::Events);
}

Routine CmpSeason::CountCR(int to) {
    return KivCR::IntCounter(
        [self = Ref(this)](int value) {
            if (!self) return;
            self->shown.points = value;
            self->ShowBar();
        },
        shown.points, to, COUNT_SECONDS, KivUI::CurrentSettings()->curves.reallyFastToSlow);
}

// Of several levels of the overdrive one is played.
Routine CmpSeason::UpdateLevelBarsCR() {
    if (!shownSeason || std::exchange(isCounting, true)) co_return;
    const auto isBehind = [this] {
        return Progress{shown.isOverdrive, shown.level, INT_MAX} < LiveProgress();
    };
    while (shownSeason && isBehind()) {
        co_yield CountCR(Required());
        const bool reachesTop = shown.level + 1 >= DefManager::seasonsDataFile->MaxLevel();
        shown = shown.isOverdrive ? Progress{true, LiveProgress().level}
                : reachesTop      ? Progress{true}
                                  : Progress{false, shown.level + 1};
        ShowBar();
        KivCR::Pop(ProgressLevelLabel_Label->transform, 0.2f, 0.2f);
        KivCR::Pop(ProgressStarIcon_Sprite->transform, 0.2f, 0.5f);
        ShowLevelUp(SpTarget()->Position(), GameDefinition().seasonNormalLevelUpFX);
        co_yield Seconds{1};
    }
    co_yield CountCR(LiveProgress().points);
    isCounting = false;
    Initialize();
}

void CmpSeason::GoToSeasons(bool openPassOffers) {
    if (!shownSeason || HubIsMoving() || InnerScreenHome::InNetworkCall() ||
        Morvane::instance->inPopupCrazyLand)
        return;
    willOpenSeasonPassOffers = openPassOffers;
    ScreenMain::instance->CenterTo(eMainSelectionType::Events);
    if (openPassOffers) GAME::RunCR(OpenSeasonPassPopupCR());
}

Routine CmpSeason::OpenSeasonPassPopupCR() {
    while (ScreenMain::instance->IN_TRANSITION()) co_yield NextFrame{};
    if (ScreenMain::instance->selected == eMainSelectionType::Events)
        InnerScreenEvents::instance->ClickedSeasonPass();
    willOpenSeasonPassOffers = false;
}
