/*
 * Shows several leaderboards out of one server answer, with a small pool of rows reused as the
 * list scrolls. TransInCR or Tick starts Fetch, whose answer goes through SetData for the grid and
 * texts and then FlashIn for the rows; ShowTab takes the same two steps with the data at hand. The
 * members currentData, nextFetchTime and attemptedToRefetch steer the reloads. Since currentData
 * is null until an answer comes, and again when it is dropped, each path to Entries or OwnEntry
 * has to check it first.
 */
#include "screens/social/PopupLeaderboards.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "core/StringExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/social/CmpLeaderEntry.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmpGrid.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUITools.hpp"

KV_RECORD(PopupLeaderboards, PopupWindow, tabs, titleLabel_KivLabel, HintLabel_KivLabel, RankLine_Label,
          UpdateLabel_Label, List_ScrollView, Rows_KivCmpInfiniteGrid, seasonIconWidth)

constexpr double KEPT_SECONDS = 180, RETRY_SECONDS = 10;
constexpr int ROWS = 10;
constexpr int ROWS_WITHOUT_SCROLLING = 4;
constexpr float ROW_FADE_SECONDS = 0.1f, ROW_DELAY_SECONDS = 0.05f;

// The member pointers let one piece of code read any of the boards. The table is indexed by
// lbType, so its order, like that of the tabs, has to match eLeaderboardType.
struct Board {
    const char *titleToken, *hintToken;
    std::vector<Ptr<LBEntry>> GetLBRResponse::*entries;
    Ptr<LBEntry> GetLBRResponse::*own;
};
constexpr Board BOARDS[] = {
    {"ui_leaderboard_title", "ui_leaderboard_hint", &GetLBRResponse::lbEntries, &GetLBRResponse::ourEntry},
    {"ui_leaderboard_season_title", "ui_leaderboard_season_hint", &GetLBRResponse::lbSeasonEntries,
     &GetLBRResponse::ourSeasonEntry},
    {"ui_leaderboard_social_title", "ui_leaderboard_social_hint", &GetLBRResponse::lbSocialEntries,
     &GetLBRResponse::ourSocialEntry},
};

void PopupLeaderboards::OnCreated() {
    instance = this;
    for (int i = 0; i < ROWS; ++i)
        preMade.push_back(CmpLeaderEntry::Spawn(Rows_KivCmpInfiniteGrid->transform));
    cmpStack.Init(preMade, 0);
    for (size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->clickCallback = [this, i] { ShowTab(eLeaderboardType(i)); };
}

void PopupLeaderboards::Init() {
    PopupWindow::Init();
    // Data past its time is dropped, which makes TransInCR fetch. Moving the time on keeps the
    // countdown from standing at 0 until then.
    if (Clock::realtime > nextFetchTime) {
        nextFetchTime = Clock::realtime + KEPT_SECONDS;
        currentData = nullptr;
    }
    cmpStack.Init(preMade, 0);
    RankLine_Label->SetText("");
    SetButtons();
}

Routine PopupLeaderboards::TransInCR() {
    co_yield PopupWindow::TransInCR();
    // Nothing can be shown yet; the answer's handler fills the list later.
    if (!currentData) co_return Fetch();
    SetData(currentData);
    FlashIn();
    // Waiting for the flash makes it part of the opening transition.
    co_yield flashCR;
}

// The own profile may have been open above it.
void PopupLeaderboards::OnGainFocus() {
    if (!currentData) return;
    cmpStack.RunFuncOnVisible([this](const Ref<CmpLeaderEntry>& row, int index) {
        SetCmpPosAndContent(index, Rows_KivCmpInfiniteGrid->finalDivisions[size_t(index)], *row);
    });
}

void PopupLeaderboards::Cleanup() { GAME::StopCR(flashCR); }

const std::vector<Ptr<LBEntry>>& PopupLeaderboards::Entries() const {
    return (*currentData).*BOARDS[int(lbType)].entries;
}

const LBEntry* PopupLeaderboards::OwnEntry() const {
    const auto& own = (*currentData).*BOARDS[int(lbType)].own;
    // A rank of 0 or less counts as having no place, and the rank line then shows "?".
    return own && own->rank > 0 ? own.get() : nullptr;
}

void PopupLeaderboards::Fetch() {
    // Only an empty popup shows that it waits; a reload behind a visible board does not disturb
    // it. This stands before the next check so that a popup reopened during a request shows it as
    // well.
    SetWaiting(!currentData);
    // One request at a time: the flag is cleared when the answer or the failure arrives.
    if (std::exchange(attemptedToRefetch, true)) return;
    const auto end = [this](double secondsToNext) {
        SetWaiting(false);
        attemptedToRefetch = false;
        nextFetchTime = Clock::realtime + secondsToNext;
    };
    Ask<GetLBRResponse>(
        "leaderboard/getLeaderboardData", Ptr<AuthenticatedServerRequest>::Make(),
        [this, end](GetLBRResponse& answer) {
            // Has to run before SetData, which may shorten the time to RETRY_SECONDS.
            end(KEPT_SECONDS);
            currentData = Ptr<GetLBRResponse>::Make(std::move(answer));
            // If the popup has closed meanwhile, the data is kept for the next opening.
            if (!IsOpen()) return;
            SetData(currentData);
            FlashIn();
        },
        [end] { end(RETRY_SECONDS); });
}

void PopupLeaderboards::ShowTab(eLeaderboardType type) {
    // A tap on the current tab changes nothing, not even the scroll position.
    if (std::exchange(lbType, type) == type) return;
    SetData(currentData);
    FlashIn();
    FlashAll(tabs[size_t(type)]->transform, GameDefinition().buttonClickHighlight);
}

void PopupLeaderboards::SetData(const Ptr<GetLBRResponse>& data) {
    currentData = data;
    // Only an empty main board is taken this way; the other boards may well be empty and are shown
    // so.
    if (currentData && lbType == eLeaderboardType::Main && Entries().empty()) {   // the server is not ready
        currentData = nullptr;
        nextFetchTime = Clock::realtime + RETRY_SECONDS;
    }
    const int count = currentData ? int(Entries().size()) : 0;
    const auto window = List_ScrollView->OwnPanel();
    Rows_KivCmpInfiniteGrid->Config(count, Vec2(window->WorldBounds().center));
    Rows_KivCmpInfiniteGrid->UpdateDivisions();
    cmpStack.Init(preMade, count);
    List_ScrollView->SetEnabled(true);
    List_ScrollView->ResetPosition();
    List_ScrollView->RestrictWithinBounds(true);
    // Four entries stay fixed, five can be scrolled. The view is switched on above for the reset,
    // even if the last board had left it off.
    List_ScrollView->SetEnabled(count > ROWS_WITHOUT_SCROLLING);
    const std::string rank = currentData && OwnEntry() ? std::to_string(OwnEntry()->rank) : "?";
    RankLine_Label->SetText(currentData ? TextWith("ui_your_rank", "{RANK}", rank) : "");
    SetButtons();
}

void PopupLeaderboards::SetButtons() {
    for (size_t i = 0; i < tabs.size(); ++i)
        KivUITools::SetTabSelected(eLeaderboardType(i) == lbType, tabs[i]->GetComponent<Sprite>());
    titleLabel_KivLabel->SetToken(BOARDS[int(lbType)].titleToken);
    HintLabel_KivLabel->SetToken(BOARDS[int(lbType)].hintToken);
    // No countdown gives -1, so the next Tick writes the label even when the second is the same as
    // before the change of tab.
    countdownSecond = -1;
}

void PopupLeaderboards::Tick(float dt) {
    PopupWindow::Tick(dt);
    // Rounded up, so 9.2 seconds show as 10, and 0 comes only when the time is really reached.
    // That matters because 0 starts the fetch.
    const int second = int(std::ceil(std::max(nextFetchTime - Clock::realtime, 0.0)));
    const auto season = PlayerManager::playerData->seasonInst->Def();
    // The player's season is known, but none is running now. The season tab then tells of the next
    // season instead of the next update, and does not reload on its own.
    const bool isBetweenSeasons =
        season && !DefManager::seasonsDataFile->CurrentSeason(KivApiServer::CurrentDateTime());
    if (lbType != eLeaderboardType::Seasons || !isBetweenSeasons) {
        if (std::exchange(countdownSecond, second) != second) UpdateTickSync();
        if (second == 0 && !attemptedToRefetch && IsOpen()) Fetch();
    } else if (std::exchange(countdownSecond, int(Clock::realtime)) != int(Clock::realtime)) {
        UpdateLabel_Label->SetText(season->NextSeasonDefInTime());
    }
}

void PopupLeaderboards::UpdateTickSync() {
    UpdateLabel_Label->SetText(
        TextWith("updates_in_time", "{TIME}", ToTimeLeftString(TimeSpan::FromSeconds(countdownSecond))));
}

void PopupLeaderboards::LateUpdate() {
    if (!currentData || IsTransOut()) return;
    KivCmpInfiniteGrid& grid = *Rows_KivCmpInfiniteGrid;
    grid.UpdateDivisions();
    // Gives rows to the entries that are in view and fills them through SetCmpPosAndContent.
    cmpStack.UpdateVisibility(grid.isVisible, grid.finalDivisions,
                              [this](int index, const Bounds& bounds, const Ref<CmpLeaderEntry>& row) {
                                  SetCmpPosAndContent(index, bounds, *row);
                              });
}

void PopupLeaderboards::SetCmpPosAndContent(int index, const Bounds& bounds, CmpLeaderEntry& row) {
    const auto& entry = Entries()[size_t(index)];
    const bool isOwn = OwnEntry() && OwnEntry()->rowId == entry->rowId;
    row.transform->SetLocalPosition(bounds.center);
    // The boards are kept for minutes, but a new name or picture shows at once.
    if (const PlayerClientData& player = *PlayerManager::playerData; entry->playerId == player.id) {
        // Written into the kept entry itself, so it lasts until the next answer replaces the
        // board.
        entry->name = player.name;
        entry->profileId = player.profileIconId;
        entry->facebookId = player.facebookData->facebookId;
    }
    if (lbType == eLeaderboardType::Seasons)
        row.SetContent(entry, isOwn, "Currency_SP_Icon", seasonIconWidth);
    else
        row.SetContent(entry, isOwn);
}

void PopupLeaderboards::FlashIn() {
    // Places the rows at once, because the coroutine collects those that are visible as it starts.
    LateUpdate();
    // Two flashes at a time would both set the alpha of the same rows.
    GAME::StopCR(flashCR);
    flashCR = GAME::RunCR(FlashInCurrentVisibleFromTopToBottomCR());
}

Routine PopupLeaderboards::FlashInCurrentVisibleFromTopToBottomCR() {
    // A list of its own, since scrolling can change which rows are visible while the coroutine
    // waits.
    std::vector<Ref<CmpLeaderEntry>> shown;
    cmpStack.RunFuncOnVisible([&](const Ref<CmpLeaderEntry>& row, int) { shown.push_back(row); });
    for (const auto& row : preMade) row->Row_Widget->SetAlpha(0);
    for (const auto& row : shown) {
        // The rows can be destroyed during a wait, which ends the flash.
        if (!row) co_return;
        GAME::RunCR(FadeInCR(row->Row_Widget, 1, ROW_FADE_SECONDS));
        FlashAll(row->transform, GameDefinition().fullFlashHighlight);
        // The delay is half the fade, so neighbours overlap: the first row fades from 0 to 0.1
        // seconds, the second from 0.05 to 0.15.
        co_yield Seconds{ROW_DELAY_SECONDS};
    }
    // Rows that were out of view were made transparent too, and would stay so when scrolled in.
    for (const auto& row : preMade)
        if (row) row->Row_Widget->SetAlpha(1);
}
