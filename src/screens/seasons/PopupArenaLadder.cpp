#include "screens/seasons/PopupArenaLadder.hpp"
#include "account/DevicePersistentData.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "app/PopupChain.hpp"
#include "content/KivDefinition.hpp"
#include "content/Language.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ClickShield.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/rewards/PopupNewCards.hpp"
#include "screens/seasons/ArenaLadderRows.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivHotGrid.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUITools.hpp"
#include "ui/popups/PopupWindow.hpp"

KV_RECORD(PopupArenaLadderContent, void, DoArenaUnlock, CloseAfterUnlock)
KV_RECORD(PopupArenaLadder, PopupWindow, ArenaSmallGrid_KivHotGrid, ArenaLargeGrid_KivHotGrid,
          ArenaSmallSV_ScrollView, ArenaLargeSV_ScrollView, ProgressValue_Label, ProgressFill_Sprite)

constexpr int BATTLE_LEAGUE_ARENAS = 4;   // the lowest; all others are the pro league

static int IndexOfTier(const std::vector<Ptr<ArenaDef>>& list, int tier) {
    const auto found =
        std::ranges::find_if(list, [&](auto& arena) { return arena && arena->tierNumber == tier; });
    return found == list.end() ? -1 : int(found - list.begin());
}

void PopupArenaLadder::SetContent(const UIContent& content) {
    PopupWindow::SetContent(content);
    const auto given = content.As<PopupArenaLadderContent>();
    Content = given ? *given : PopupArenaLadderContent();
    PopulateArenaBar();
}

// The grid gets the one row of its template, and copies of it as it needs them.
template <class Row, class Fill, class Hot>
static void LendRows(KivHotGrid& grid, const Ref<ScrollView>& list, size_t entries,
                     std::vector<Ref<Row>>& rows, Fill fill, Hot hot) {
    rows = {grid.object->template GetComponentInChildren<Row>(true)};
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
    std::ranges::sort(ArenaLargeList, std::greater(), &ArenaDef::tierNumber);
    ArenaSmallList = ArenaLargeList;
    ArenaSmallList.insert(
        ArenaSmallList.begin() + std::max(int(ArenaSmallList.size()) - BATTLE_LEAGUE_ARENAS, 0), nullptr);
    ArenaSmallList.insert(ArenaSmallList.begin(), nullptr);

    const auto fillRow = [this](UIArenaSmallRefs& row) {
        row.Arena_KivButton->clickCallback = [this, &row] { ArenaSmallGrid_KivHotGrid->CenterOnItem(&row); };
        if (const auto& arena = ArenaSmallList[size_t(row.SvIndex)]) return row.ShowArena(arena);
        row.ShowLeague(row.SvIndex == 0 ? "ui_league_pro" : "ui_league_battle");
    };
    LendRows(*ArenaSmallGrid_KivHotGrid, ArenaSmallSV_ScrollView, ArenaSmallList.size(), ArenaSmallRefs,
             fillRow, [this](UIArenaSmallRefs& row) { OnArenaSmallHot(row); });
    LendRows(
        *ArenaLargeGrid_KivHotGrid, ArenaLargeSV_ScrollView, ArenaLargeList.size(), ArenaLargeRefs,
        [this](UIArenaLargeRefs& page) { page.ShowArena(ArenaLargeList[size_t(page.SvIndex)]); },
        [](UIArenaLargeRefs&) {});
}

void PopupArenaLadder::PopulateArenaBar() {
    const int tier = PlayerManager::ArenaTier();
    const int64_t trophies = PlayerManager::Trophies();
    const auto current = DefManager::arenaDefs->GetArenaForTierNumber(tier),
               next = DefManager::arenaDefs->GetArenaForTierNumber(tier + 1);
    const bool isTop = !current || !next || DefManager::arenaDefs->IsMaxArena(tier, UtcNow());
    ProgressFill_Sprite->SetFillAmount(isTop
                                           ? 1
                                           : KivMath::Share(float(trophies), float(current->trophyLowerLimit),
                                                            float(next->trophyUpperLimit)));
    ProgressValue_Label->SetText(ToCommaString(trophies) +
                                 (isTop ? "" : "/" + ToCommaString(next->trophyUpperLimit)));
}

void PopupArenaLadder::OnArenaSmallHot(UIArenaSmallRefs& row) {
    row.ShowHot();
    if (!row.SvHot || !row.ArenaData) return;
    ArenaLargeGrid_KivHotGrid->CenterOnIndex(IndexOfTier(ArenaLargeList, row.ArenaData->tierNumber));
    if (ArenaSmallSV_ScrollView->IsDragging()) KivAudio::PlaySound(eSoundFXType::UI_ArenaSwipe);
}

void PopupArenaLadder::CenterOnCurrentArena() {
    ArenaSmallGrid_KivHotGrid->CenterOnIndex(IndexOfTier(ArenaSmallList, PlayerManager::ArenaTier()));
    ArenaLargeGrid_KivHotGrid->CenterOnIndex(IndexOfTier(ArenaLargeList, PlayerManager::ArenaTier()));
}

void PopupArenaLadder::Tick(float dt) {
    PopupWindow::Tick(dt);
    ArenaLargeGrid_KivHotGrid->Tick();
    ArenaSmallGrid_KivHotGrid->Tick();
    if ((TickTimer -= dt) >= 0) return;
    TickTimer = 1;
    for (const auto& page : ArenaLargeRefs) page->Refresh();
    for (const auto& row : ArenaSmallRefs) row->Refresh();
}

void PopupArenaLadder::LocalizationChanged(eKivLocLanguage newLanguage) {
    PopupWindow::LocalizationChanged(newLanguage);
    ArenaSmallGrid_KivHotGrid->Populate();
    ArenaLargeGrid_KivHotGrid->Populate();
}

Routine PopupArenaLadder::TransInCR() {
    if (!ArenaSmallGrid_KivHotGrid->IsInitialized()) InitializeLists();
    for (const auto& grid : {ArenaLargeGrid_KivHotGrid, ArenaSmallGrid_KivHotGrid}) {
        grid->Populate();   // the player's arena may be another by now
        grid->Tick();
    }
    CenterOnCurrentArena();
    ScreenMain::instance->AlphaHide();
    co_yield PopupWindow::TransInCR();
    if (Content.DoArenaUnlock) unlocking = GAME::RunCR(ArenaUnlockCR());
}

Routine PopupArenaLadder::TransOutCR() {
    ScreenMain::instance->AlphaShow();
    return PopupWindow::TransOutCR();
}

void PopupArenaLadder::Cleanup() {
    GAME::StopCR(unlocking);
    PopupWindow::Cleanup();
}

Routine PopupArenaLadder::ArenaUnlockCR() {
    const int index = IndexOfTier(ArenaLargeList, PlayerManager::ArenaTier());
    if (index >= 0) {
        const ClickShield shield;
        const auto pop = [](const Ref<Transform>& part) { KivUITools::FlashAndPop(part, 0.15f, 0.15f); };
        CenterOnCurrentArena();
        co_yield Seconds{1};
        if (const auto page = static_cast<UIArenaLargeRefs*>(ArenaLargeGrid_KivHotGrid->GetItemAt(index))) {
            pop(page->Top_Transform);
            KivAudio::PlaySound(eSoundFXType::ArenaUnlockFanfare);
            KivAudio::PlaySound(eSoundFXType::ArenaUnlockSound);
            co_yield Seconds{0.5f};
            pop(page->HeroCard_UIArenaCardRefs->transform);
            const auto cards = page->TroopCards();
            for (const auto& card : cards) {
                co_yield Seconds{0.075f};
                pop(card->transform);
            }
            co_yield Seconds{0.25f};
        }
        const Ptr<ArenaDef> arena = ArenaLargeList[size_t(index)];
        const auto card =
            KivDefinition::LookupDefinition<CardDef>(arena->tierNumber == 1 ? -1 : arena->ruvududoId);
        const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(card ? card->typeDefId : -1);
        if (const auto film = hero ? hero->IntroCinematic() : nullptr) {
            const Routine playing = Morvane::PlayCinCR(film, card->Name(), "Standard");
            co_yield playing;
        }
    }
    if (index >= 0) {
        GAME::RunCR(FadeOutCR(panel));
        KivUI::Show<PopupNewCards>();
        co_yield WhileShownCR<PopupNewCards>();
        co_yield FadeInCR(panel);
    }
    if (Content.CloseAfterUnlock) Close();
}
