/*
 * Checks the Team page and what opens from it: sorting and scrolling cards, blowing the deck
 * buttons away, levelling a card up, and the portrait and reward views. OnTeamPage starts the game
 * twice, first to create the account and then to load it with a fixed set of cards, and leaves the
 * hub at rest on that page. The cases build on those card ids, so a change to the set changes
 * their expected numbers.
 */
#include "account/records/RewardRecords.hpp"
#include "definitions/CardDef.hpp"
#include "devtools/SceneSearch.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Random.hpp"
#include "engine/ui/Label.hpp"
#include "screens/cards/CmpUnitRosterPortrait.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/CmpRewarded.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "tests/LoggedLines.hpp"
#include "tests/NewCalls.hpp"
#include "tests/app/StartedGame.hpp"
#include "ui/KivButton.hpp"
#include <doctest/doctest.h>

namespace {

// On the Team page, with the cards of the first chests.
struct OnTeamPage : StartedGame {
    OnTeamPage() {
        REQUIRE(Start());
        Stop();
        local.Dev(
            R"(account 1 {"tier": 1, "highestTier": 1, "trophies": 100, "cards": [{"cardDefId": 0, "level": 1}, {"cardDefId": 43, "level": 1},
            {"cardDefId": 5, "level": 1, "progress": 90}, {"cardDefId": 26, "level": 1}, {"cardDefId": 6, "level": 1},
            {"cardDefId": 7, "level": 1}, {"cardDefId": 41, "level": 1}, {"cardDefId": 46, "level": 1},
            {"cardDefId": 32, "level": 2}, {"cardDefId": 12, "level": 3}, {"cardDefId": 31, "level": 1}]})");
        REQUIRE(Start());
        ScreenMain::instance->CenterTo(eMainSelectionType::Team);
        Run(2);
        REQUIRE(ScreenMain::instance->selected == eMainSelectionType::Team);
        INFO(KivUI::GetTopElement()->object->name);
        REQUIRE(KivUI::IsTopUI<ScreenMain>());
    }
};

}   // namespace

static Ptr<CardDef> Card(int id) { return KivDefinition::LookupDefinition<CardDef>(id); }

TEST_CASE("names are ordered as in a dictionary") {
    const std::pair<const char*, const char*> ordered[] = {
        {"abeille", "Zèbre"}, {"Éclair", "Feu"}, {"Ärger", "Biene"}, {"Ёж", "Жук"}, {"アリ", "かめ"}};
    // Byte order would fail here: Z is 90 and a is 97, so Zèbre would come before abeille, and
    // accented letters would follow all plain ones. The keys have to put case and accents aside.
    for (const auto& [first, second] : ordered) {
        INFO(first);
        CHECK((AlphabeticalKey(first) < AlphabeticalKey(second)));
    }
}

TEST_CASE("the secrets' complaints say where they come from") {
    LoggedLines logged;
    // A condition that holds logs nothing, so four calls leave three lines.
    KSecrets::Assert(true, "holds");
    KSecrets::Assert(false);
    KSecrets::Assert(false, "no egg");
    KSecrets::echo("knock");
    CHECK(logged.Take() == std::vector<std::string>{"[KSecrets::Assert]", "[KSecrets::Assert] no egg",
                                                    "[KSecrets::Echo] knock"});
}

TEST_CASE("the Team page") {
    OnTeamPage game;
    const auto team = InnerScreenTeam::instance;

    INFO("in every order the cards that are not owned come last, under their header");
    for (int sorting = 0; sorting < int(eCardSorting::Count); ++sorting) {
        CAPTURE(sorting);
        // Of these seven, the account has 32, 5, 12 and 31. Card 5 is in the deck and left out,
        // which leaves three owned rows. The last four rows are the header and the cards 48, 19
        // and 47, whatever the sorting.
        const auto rows = SortUnitCards({Card(48), Card(19), Card(32), Card(5), Card(47), Card(12), Card(31)},
                                        eCardSorting(sorting), false);
        const auto isOwned = [](const GridItem_t& row) {
            return row.Card && PlayerManager::IsCardOwned(row.Card->id);
        };
        CHECK(std::ranges::count_if(rows, isOwned) == 3);   // the fourth is in the deck
        CHECK(std::none_of(rows.end() - 4, rows.end(), isOwned));
        CHECK((rows.end() - 4)->SplitName == "Not found yet");
    }

    INFO("scrolling makes no objects, and the page at rest allocates nothing");
    game.Run(4);   // until the effects of the arrival are gone
    const int objects = Object::LivingCount();
    team->CardsGrid->CenterOnLast();
    game.Run(8);
    // Makes sure that the grid has really travelled; a count of objects that stays equal would
    // otherwise mean little.
    CHECK(team->CardsGrid->GetHotItem()->SvIndex > 20);
    CHECK(Object::LivingCount() == objects);
    const size_t calls = NewCalls();
    // Frames without the server, whose allocations would be counted too.
    for (int i = 0; i < 120; ++i) RunFrame();
    CHECK(NewCalls() == calls);

    INFO("blown away, the deck buttons come back exactly");
    const auto button = team->PageSlotRefs[1]->transform;
    const Vec3 place = button->LocalPosition();
    // A copy, so that the page keeps its own parameters.
    PageBlowParams blow = team->BlowParams;
    blow.Gravity = 0;         // or one may lie still on the ground
    Random::shared.Seed(1);   // or one may hit a wall just so that it stops turning
    KSecrets::BlowPages(blow);
    game.Run(1);
    CHECK(button->LocalPosition() != place);
    game.Run(3);   // at rest in the air, where they only turn
    const Vec3 rest = button->LocalPosition();
    // Taken for all buttons together: it is enough that one of them has turned between two
    // readings, while the place of the watched button must not change.
    const auto rotations = [&] {
        std::vector<Quat> all;
        for (const auto& page : team->PageSlotRefs) all.push_back(page->transform->LocalRotation());
        return all;
    };
    const auto turned = rotations();
    for (int i = 0; i < 10; ++i) game.Frame();
    CHECK(button->LocalPosition() == rest);
    CHECK(rotations() != turned);
    game.Run(5);
    // Compared exactly, not within a tolerance, so the return has to set the old place and
    // rotation and not merely come near them.
    CHECK(button->LocalPosition() == place);
    CHECK(button->LocalRotation() == Quat(1, 0, 0, 0));

    INFO("the dummy fades in");
    KSecrets::FadeSkel(team->PracticeDummyAnim, true, 0.5f);
    game.Frame();
    CHECK(team->PracticeDummyAnim->GetSkeleton().color.a < 0.5f);
    game.Run(1);
    CHECK(team->PracticeDummyAnim->GetSkeleton().color.a == 1);
}

TEST_CASE("a card's level-up on the caller's prop closes after its last pip, and leaves the prop standing") {
    OnTeamPage game;
    // The test owns this prop and lends it to the screen, which may use it but has to leave it
    // active and no longer marked as levelling up.
    const auto prop = SceneProp::Spawn("display unit");
    int closings = 0;
    const auto screen =
        KivUI::Show<ScreenLevelUp>(LevelUpContent{.autoShowDontFocus = true,
                                                  .propToFocusOn = prop,
                                                  .cardInst = PlayerManager::cards.GetInst(5),
                                                  .finalCardCount = -1,
                                                  .xpAmountToSpawn = 523,
                                                  .onClose = [&] {
                                                      // Runs inside the closing itself, so it proves that
                                                      // the pips are gone at that moment and not only some
                                                      // frames later.
                                                      ++closings;
                                                      CHECK(CmpChestPip::currentChestPips.empty());
                                                  }});
    const auto tap = screen->transform->Find("OffscreenAutomatedTestButton")->GetComponent<KivButton>();
    for (int i = 0; i < 120 && CmpChestPip::currentChestPips.empty(); ++i) game.Frame();
    // The 523 xp come as six pips, not as one for each point.
    CHECK(CmpChestPip::currentChestPips.size() == 1 + 2 + 3);
    CHECK(SceneSearch::FindVisible("cardVal")->GetComponent<Label>()->GetText() == "0/10");
    // Taps in every frame, faster than any player, and still the screen may close only once.
    for (int i = 0; i < 600 && !screen->IsClosed(); ++i) {
        tap->clickCallback();
        game.Frame();
    }
    CHECK(closings == 1);
    CHECK(prop->object->IsActive());
    CHECK_FALSE(prop->levelingUp);
}

// Throws the name when nothing matches, so a renamed part fails the test with a clear word instead
// of a null reference.
template <class T> static Ref<T> Named(const KivCmp& whole, const char* name) {
    for (const auto& part : whole.sceneObject->GetComponentsInChildren<T>(true))
        if (part->object->name == name) return part;
    throw std::runtime_error(name);
}

TEST_CASE("a card as a large portrait with its buttons, and as a bubble that counts its copies") {
    OnTeamPage game;
    const auto portrait = CmpUnitRosterPortrait::Spawn(KivUI::uiCameraT);
    const auto tap = [&](const char* name) {
        const auto button = Named<KivButton>(*portrait, name);
        // Calling the callback directly would also work on a hidden button, which a player cannot
        // press, so those are passed over.
        if (button->object->IsActiveInHierarchy()) button->clickCallback();
    };
    std::string calls;
    for (const int id : {32, 5, 19}) {   // free, in the deck, not found yet
        portrait->SetContent(Card(id), PlayerManager::cards.GetInst(id),
                             {.clickCallback =
                                  [&](int card) {
                                      calls += " chose " + std::to_string(card);
                                      portrait->SetSelected(!portrait->selected);
                                  },
                              .useCallback = [&](int card) { calls += " used " + std::to_string(card); },
                              .validationSelection = [](int card) { return card != 5; }});
        for (const char* button : {"Card", "UseButton", "CancelButton"}) tap(button);
    }
    // Card 32 is chosen, which selects it and brings out its buttons; it is used, and cancelling
    // reports it as chosen again. Card 5 can be chosen, but the validation refuses it and neither
    // button answers. Card 19 is not owned and reports nothing.
    CHECK(calls == " chose 32 used 32 chose 32 chose 5");

    const auto bubble = CmpRewarded::Spawn(KivUI::uiCameraT);
    // Seven copies of card 5.
    bubble->SetContent(Ptr<RewardInst>::Make(RewardInst{eRewardType::Card, 5, 7}), 1, true);
    const auto amount = Named<Label>(*bubble, "CardAmountLabel");
    game.Run(1);
    CHECK(SceneSearch::FindVisible("CardAmountLabel"));
    // Six seconds in, the amount has been counted and its label has left the screen. The reference
    // taken before still reads the final text.
    game.Run(5);
    CHECK(amount->GetText() == "+7");
    CHECK_FALSE(SceneSearch::FindVisible("CardAmountLabel"));
}
