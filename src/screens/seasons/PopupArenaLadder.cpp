/*
 * Shows the arenas in two linked lists, a small one with league headings and a large one with a
 * page for each arena, and plays the unlock of a new arena. TransInCR builds the lists at the
 * first opening, fills them again at later ones, centres both on the player's arena and runs
 * ArenaUnlockCR if the content asks for it. The grids reuse a few row objects for all entries, so
 * what a row shows is valid just until it is filled again. A small row that becomes hot moves the
 * large list along. The main screen is hidden from the opening until the popup begins to close.
 */
#include "screens/seasons/PopupArenaLadder.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivDefinition.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "platform/InputManager.hpp"
#include "screens/rewards/PopupNewCards.hpp"
#include "screens/seasons/ArenaLadderRows.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"

KV_RECORD(PopupArenaLadderContent, void, DoArenaUnlock, CloseAfterUnlock)
KV_RECORD(LeagueColor_t, void, Effect, Top, Bottom, Glow)
KV_RECORD(PopupArenaLadder, PopupWindow, LeagueColors, ArenaSmallGrid_KivHotGrid, ArenaLargeGrid_KivHotGrid,
          ArenaSmallSV_ScrollView, ArenaLargeSV_ScrollView, ProgressValue_Label, ProgressFill_Sprite)

constexpr int BATTLE_LEAGUE_ARENAS = 4;   // the lowest; all others are the pro league
constexpr int FIRST_TIER = 1;             // whose hero the player has met in training

// The unlock, in seconds.
constexpr float LONGEST_CENTERING = 1, PAGE_PAUSE = 0.5f, CARD_PAUSE = 0.075f, CARDS_PAUSE = 0.25f;

void PopupArenaLadder::SetContent(const UIContent& content) {
    const auto given = content.As<PopupArenaLadderContent>();
    // Content of another type, or none, is replaced by a default one, so the rest of the class can
    // read Content without a test.
    Content = given ? *given : PopupArenaLadderContent();
    PopulateArenaBar();
}

// The grid gets the one row of its template, and copies of it as it needs them.
template <class Row, class Fill, class Hot>
static void LendRows(KivHotGrid& grid, const Ref<ScrollView>& list, size_t entries,
                     std::vector<Ref<Row>>& rows, Fill fill, Hot hot) {
    // Begins with the template's own row. Copies made later are added behind it, so the list holds
    // all rows the grid can be using.
    rows = {grid.object->template GetComponentInChildren<Row>(true)};
    // The casts hold because this grid gets no rows but those of type Row handed out here. The
    // last callback keeps references to the grid and the row list, so both must live as long as
    // the grid may ask for rows; the lists passed in are members of the popup.
    grid.Initialize(
        {rows.front().Get()}, int(entries), list, list->OwnPanel(),
        [fill](ISvItem& row) { fill(static_cast<Row&>(row)); },
        [hot](ISvItem& row) { hot(static_cast<Row&>(row)); },
        [&]() -> ISvItem* {
            rows.push_back(rows.front()->object->Copy(grid.transform)->template GetComponent<Row>());
            return rows.back().Get();
        });
}

void PopupArenaLadder::InitializeLists() {
    for (const auto& arena : KivDefinition::GetDefs<ArenaDef>())
        if (arena->enabled && !arena->IsNotAvailable(UtcNow())) ArenaLargeList.push_back(arena);
    // Highest tier first. The battle league heading is placed by counting from the end, which is
    // right only in this order.
    std::ranges::sort(ArenaLargeList, std::greater(), &ArenaDef::tierNumber);
    ArenaSmallList = {{.SplitToken = "ui_league_pro"}};
    for (const auto& arena : ArenaLargeList) ArenaSmallList.push_back({arena});
    // Ten arenas give the pro heading, six arenas, the battle heading and the last four. With
    // fewer than four arenas the count is limited to what there is, so the insertion cannot fall
    // in front of the pro heading.
    ArenaSmallList.insert(ArenaSmallList.end() - std::min(int(ArenaLargeList.size()), BATTLE_LEAGUE_ARENAS),
                          {.SplitToken = "ui_league_battle"});

    LendRows(
        *ArenaSmallGrid_KivHotGrid, ArenaSmallSV_ScrollView, ArenaSmallList.size(), ArenaSmallRefs,
        [this](UIArenaSmallRefs& row) { PopulateArenaSmall(row); },
        [this](UIArenaSmallRefs& row) { OnArenaSmallHot(row); });
    // Nothing happens when a large page becomes hot: the link runs from the small list to the
    // large one and not back, so the two cannot keep moving each other.
    LendRows(
        *ArenaLargeGrid_KivHotGrid, ArenaLargeSV_ScrollView, ArenaLargeList.size(), ArenaLargeRefs,
        [this](UIArenaLargeRefs& page) { PopulateArenaLarge(page); }, [](UIArenaLargeRefs&) {});
}

void PopupArenaLadder::PopulateArenaBar() {
    const int tier = PlayerManager::ArenaTier();
    const int64_t trophies = PlayerManager::Trophies();
    const auto current = DefManager::arenaDefs->GetArenaForTierNumber(tier),
               next = DefManager::arenaDefs->GetArenaForTierNumber(tier + 1);
    // Tested before the limit is read, because next may be null. At the top the bar is full and
    // the label shows the trophies without a limit.
    const bool isTop = !current || !next || DefManager::arenaDefs->IsMaxArena(tier, UtcNow());
    ProgressFill_Sprite->SetFillAmount(isTop ? 1 : float(trophies) / float(next->trophyUpperLimit));
    ProgressValue_Label->SetText(ToCommaString(trophies) +
                                 (isTop ? "" : "/" + ToCommaString(next->trophyUpperLimit)));
}

// Headings carry no arena and are passed over, but they count in the index. Among ten arenas the
// highest has index 1 here and 0 in the large list, the lowest 11 and 9, so the two searches
// cannot stand in for each other. Without a match the answer is -1.
int PopupArenaLadder::FindSmallArena(int tier) const {
    const auto found = std::ranges::find_if(
        ArenaSmallList, [&](auto& item) { return item.Arena && item.Arena->tierNumber == tier; });
    return found == ArenaSmallList.end() ? -1 : int(found - ArenaSmallList.begin());
}

int PopupArenaLadder::FindLargeArena(int tier) const {
    const auto found = std::ranges::find(ArenaLargeList, tier, &ArenaDef::tierNumber);
    return found == ArenaLargeList.end() ? -1 : int(found - ArenaLargeList.begin());
}

// The sound belongs to the player's own dragging.
void PopupArenaLadder::OnArenaSmallHot(UIArenaSmallRefs& row) {
    // Comes before the return below, so that the ring also goes out on a row that is no longer
    // hot.
    SetActiveTo(row.Ring_Transform, row.SvHot);
    // A heading can become hot too, but has no arena to show, so the large list stays where it is.
    if (!row.SvHot || !row.ArenaData) return;
    ArenaLargeGrid_KivHotGrid->CenterOnIndex(FindLargeArena(row.ArenaData->tierNumber));
    const auto isPointedAt = [pointer = App::input->GetMousePosition()](const Ref<Component>& part) {
        return KivUICoordinates::RaycastHit(part->object, pointer);
    };
    // Rows also become hot when the list is centred by code. The pointer has to be on the grid or
    // on one of the arena buttons for the sound to play.
    if (isPointedAt(ArenaSmallGrid_KivHotGrid) ||
        std::ranges::any_of(ArenaSmallRefs, isPointedAt, &UIArenaSmallRefs::ArenaButton_KivButton))
        KivAudio::PlaySound(eSoundFXType::UI_ArenaSwipe);
}

void PopupArenaLadder::CenterOnCurrentArena() {
    ArenaSmallGrid_KivHotGrid->CenterOnIndex(FindSmallArena(PlayerManager::ArenaTier()));
    ArenaLargeGrid_KivHotGrid->CenterOnIndex(FindLargeArena(PlayerManager::ArenaTier()));
}

// Started without being waited for, so callers go on while the panel fades. Where the end of a
// fade matters, FadeInCR is awaited directly.
void PopupArenaLadder::FadeOutSelf() { GAME::RunCR(FadeOutCR(panel)); }
void PopupArenaLadder::FadeInSelf() { GAME::RunCR(FadeInCR(panel)); }

void PopupArenaLadder::Tick(float dt) {
    PopupWindow::Tick(dt);
    ArenaLargeGrid_KivHotGrid->Tick();
    ArenaSmallGrid_KivHotGrid->Tick();
    if ((TickTimer -= dt) >= 0) return;
    // The timer is set and not added to, so a frame of three seconds leads to one refresh and not
    // to several in a row.
    TickTimer = 1;
    RefreshReleases();
}

void PopupArenaLadder::LocalizationChanged(eKivLocLanguage newLanguage) {
    PopupWindow::LocalizationChanged(newLanguage);
    // Filling the rows again is what brings the new language into them; the row objects stay the
    // same.
    ArenaSmallGrid_KivHotGrid->Populate();
    ArenaLargeGrid_KivHotGrid->Populate();
}

// The unlock is a part of the opening, during which nothing of a popup takes touches.
Routine PopupArenaLadder::TransInCR() {
    // Done once for the life of the grids. Later openings keep the lists and just fill the rows
    // anew.
    if (!ArenaSmallGrid_KivHotGrid->IsInitialized()) InitializeLists();
    for (const auto& grid : {ArenaLargeGrid_KivHotGrid, ArenaSmallGrid_KivHotGrid}) {
        grid->Populate();   // the player's arena may be another by now
        grid->Tick();
    }
    CenterOnCurrentArena();
    ScreenMain::instance->AlphaHide();
    // Awaited before the unlock, so that its effects start with the popup already in view.
    co_yield PopupWindow::TransInCR();
    if (!Content.DoArenaUnlock) co_return;
    co_yield ArenaUnlockCR();
    if (Content.CloseAfterUnlock) Close();
}

Routine PopupArenaLadder::TransOutCR() {
    // This method is no coroutine itself: the main screen begins to return as soon as it is
    // called, before the routine it hands back has run.
    ScreenMain::instance->AlphaShow();
    return PopupWindow::TransOutCR();
}

static Routine IntroduceHeroCR(Ptr<ArenaDef> arena) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(arena->ruvududoId);
    const auto hero = card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
    // Without a card or a hero definition there is no film, and the unlock goes straight on to the
    // new cards.
    if (!hero || arena->tierNumber == FIRST_TIER) co_return;
    const Routine film = Rewards::PlayCinCR(hero->IntroCinematic(), card->Name(), "Standard");
    co_yield film;
}

Routine PopupArenaLadder::ArenaUnlockCR() {
    const int index = FindLargeArena(PlayerManager::ArenaTier());
    CenterOnCurrentArena();
    // The player's arena may be missing from the list, which holds just those enabled and
    // available. Then there is no page to unlock, and the index must not be used further down.
    if (index < 0) co_return;
    const auto hotPage = [this] {
        return static_cast<UIArenaLargeRefs*>(ArenaLargeGrid_KivHotGrid->GetHotItem());
    };
    // Waits until the page of the new arena is the hot one, but for one second at most, so that a
    // list that does not settle cannot hold up the opening. No item may be hot at first, hence the
    // test before SvIndex is read.
    for (float waited = 0; waited < LONGEST_CENTERING && !(hotPage() && hotPage()->SvIndex == index);
         waited += RoutineHost::dt)
        co_yield NextFrame{};
    co_yield Seconds{PAGE_PAUSE};

    // Fetched after the waiting, since the hot row changes while the list is moving.
    const Ref<UIArenaLargeRefs> page = hotPage();
    if (!page) co_return;
    Announce(page->Top_Transform);
    PlayUnlockSounds();
    co_yield Seconds{PAGE_PAUSE};
    Announce(page->HeroCard_UIArenaCardRefs->transform);
    // The troop cards follow the hero one by one, 0.075 seconds apart, so eight of them take 0.6
    // seconds.
    for (const auto& card : page->TroopCardRefs) {
        co_yield Seconds{CARD_PAUSE};
        Announce(card->transform);
    }
    co_yield Seconds{CARDS_PAUSE};

    FadeOutSelf();   // else it would flash up between the film and the new cards
    co_yield IntroduceHeroCR(ArenaLargeList[size_t(index)]);
    // The loop also counts the time in which the popup is still coming in, so that it does not end
    // too soon, and it ends at once if there is no popup.
    const auto newCards = KivUI::Show<PopupNewCards>();
    while (newCards && (newCards->IsOpen() || newCards->IsTransIn())) co_yield NextFrame{};
    // If the popup is to close after the unlock, it stays faded out and TransInCR closes it.
    // Otherwise the panel, hidden for the film, has to be brought back here.
    if (!Content.CloseAfterUnlock) co_yield FadeInCR(panel);
}
