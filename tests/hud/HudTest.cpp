/*
 * Tests the battle's display without the game screen that normally drives it: card and ability
 * buttons, bars, prompts and results. Most tests use LessonHud, which fills the player data, makes
 * the buttons from it and ticks them in Play. A test changes that data or the mask of visible
 * parts, lets time pass and looks up the outcome in the scene by its path. The last three tests
 * call plain functions and need no scene.
 */
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "battle/RuvududoPlayerData.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/FreePlace.hpp"
#include "battle_hud/MatchEvaluator.hpp"
#include "battle_hud/PopupMatchResults.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SpellDef.hpp"
#include "devtools/SceneSearch.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivPlatform.hpp"
#include "tests/battle/Battle.hpp"
#include "tests/framework/Framework.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include <doctest/doctest.h>

// A slot whose card is 255 stays without a border, so three slots show two borders.
constexpr int HEDGEHOG = 5, TIGER = 26, EMPTY = 255;

// Derives from the manager to reach its static state, which it sets directly in place of starting
// a tutorial. LessonHud clears that state again when it ends.
struct Lesson : TutorialManager {
    static void Begin() {
        _instance = std::make_shared<Lesson>();
        _activeTutorial = TutorialType::ScriptedBattle;
    }
};

// The overlay as the scripted battle uses it: without ScreenGame, account and server.
struct LessonHud : PackedDefinitions, Framework {
    RuvududoPlayerData player;
    std::vector<Ref<CmpCardButton>> cards;
    std::vector<Ref<CmpAbilityButton>> abilities;

    // The lesson is set first, and the overlay screen is added before BattleOverlay is set up
    // through its instance. Each slot index is the length of the list before the entry is added,
    // so the slots count from 0 in the order of the ids.
    LessonHud() {
        Lesson::Begin();
        KivUI::AddOverlayUI<ScreenOverlay>();
        BattleOverlay::instance->SetUp(true, 10);
        for (const int card : {HEDGEHOG, TIGER, EMPTY})
            player.cardButtons.push_back(Ptr<MorvaneCardButtonData>::Make(
                MorvaneCardButtonData{.slotIndex = int(player.cardButtons.size()), .cardDefId = card}));
        for (const int ability : {60, 61, 7})
            player.abilityButtons.push_back(Ptr<RuvududoAbilityButtonData>::Make(RuvududoAbilityButtonData{
                .slotIndex = int(player.abilityButtons.size()), .abilityDefId = ability}));
        CreateButtons();
    }
    // Runs while the buttons and the Framework still exist, since members and bases are destroyed
    // only after this body.
    ~LessonHud() { TutorialManager::StaticCleanup(); }

    // Tests call this again after changing something that a button takes in when it is made, such
    // as its card or the platform.
    void CreateButtons() {
        ScreenGame::CreateTeamFighterButtons(cards, player);
        ScreenGame::CreateAbilityButtons(abilities, player);
    }
    // Time goes in steps of a tenth of a second, and the buttons are ticked by hand before the
    // engine runs. Less than one step does nothing.
    void Play(float seconds) {
        for (int frame = 0; frame < int(seconds * 10); ++frame) {
            for (const auto& card : cards) card->Tick(0.1f), card->TickFtue(0.1f);
            for (const auto& ability : abilities) ability->Tick(0.1f), ability->TickFtue(0.1f);
            Run(0.1f);
        }
    }
    // Time has to pass before a test looks, as the parts need not appear or vanish within the
    // call.
    void Show(int mask) {
        GAME::ShowOverlayBits(OverlayElementType(mask));
        Play(0.6f);
    }
};

// A path may end in a number that picks one of several matches, counted from 1: IconBorder#2 is
// the border of the second card. Sees only answers whether it is there, while Seen ends the test
// with the path if it is not.
static bool Sees(const std::string& path) { return bool(SceneSearch::FindVisible(path)); }
template <class T> static Ref<T> Seen(const std::string& path) {
    const auto object = SceneSearch::FindVisible(path);
    REQUIRE_MESSAGE(object, path);
    return object->GetComponent<T>();
}
// Gives the opacity of the pointing finger, 0 when it is hidden and 1 when it is shown. The -1 for
// a button without a finger matches neither, so a missing one cannot pass for a hidden one.
static float FingerOf(const KivCmp& button) {
    for (const auto& skeleton : button.sceneObject->GetComponentsInChildren<SkeletonAnimation>(true))
        if (skeleton->object->name == "PointerAnim") return skeleton->GetSkeleton().color.a;
    return -1;
}

TEST_CASE_FIXTURE(LessonHud, "the mask shows a lesson's own buttons, with locks and fingers") {
    Show(256);
    CHECK(Sees("AbilitySprite#3"));
    CHECK_FALSE(Sees("IconBorder"));
    // 768 is 256 + 512: the abilities stay and the cards join them.
    Show(768);
    CHECK(Sees("IconBorder#2"));
    CHECK_FALSE(Sees("IconBorder#3"));
    CHECK(Sees("Lock"));

    const TutorialBattleTips tips{.cardSummonTimeLimit = 1,
                                  .cardDefId = TIGER,
                                  .cardNumUses = 1,
                                  .abilityUseTimeLimit = 1,
                                  .abilityDefId = 60,
                                  .abilityNumUses = 1};
    for (const auto& card : cards) card->SetFtueTipData(tips), card->TutorialActivate();
    for (const auto& ability : abilities) ability->SetFtueTipData(tips, 1), ability->TutorialActivate();
    // Of the abilities 60, 61 and 7 only the last is locked, although the tip speaks of 60 alone.
    CHECK_FALSE(abilities[1]->IsTutorialLocked());
    CHECK(abilities[2]->IsTutorialLocked());
    // The tips wait for one second. After 0.7 no finger may show; after another 0.8, at 1.5 in
    // all, it points to the tiger's card and to ability 60, but not to the hedgehog's.
    Play(0.7f);
    CHECK(FingerOf(*cards[1]) == 0);
    Play(0.8f);
    CHECK(FingerOf(*cards[0]) == 0);
    CHECK(FingerOf(*cards[1]) == 1);
    CHECK(FingerOf(*abilities[0]) == 1);
    CHECK(Sees("Lock#2"));

    // The buttons come back with the locks and fingers of their earlier use unless these are
    // reset, which the checks below look for.
    CreateButtons();   // from the pool
    Play(0.2f);
    CHECK_FALSE(Sees("Lock#2"));
    for (const auto& card : cards) CHECK(FingerOf(*card) == 0);
}

TEST_CASE_FIXTURE(LessonHud, "a shade lies over an ability as long as it rests") {
    const auto sprites = abilities[0]->sceneObject->GetComponentsInChildren<Sprite>(true);
    const auto shade = std::ranges::find(sprites, "CooldownShade",
                                         [](const Ref<Sprite>& sprite) { return sprite->object->name; });
    REQUIRE(shade != sprites.end());
    const float whole = KivDefinition::LookupDefinition<AbilityDef>(60)->coolDown;
    for (const float share : {0.5f, 0.25f, 0.0f}) {
        // The shade is the rest of the cooldown as a share of the whole, so it is set from the
        // definition's own value and needs no fixed number of seconds.
        player.abilityButtons[0]->cooldown = whole * share;
        player.abilityButtons[0]->canUse = share == 0;
        abilities[0]->Tick(0.1f);
        CHECK((*shade)->FillAmount() == doctest::Approx(share));
    }
}

TEST_CASE_FIXTURE(LessonHud,
                  "a played card counts down, and the next one comes with its own picture and cost") {
    Show(768);
    cards[0]->TutorialActivate();
    cards[0]->TutorialClick(2.5f);
    // The data names the next card at once, but the button has to wait for the end of its
    // countdown before it shows it.
    player.cardButtons[0]->cardDefId = 46;
    // Seconds are rounded up: 2.5 reads 3, and 1.5 a second later reads 2. The 2.5 seconds played
    // after that carry it past the end.
    CHECK(Seen<Label>("CountDownLabel")->GetText() == "3");
    Play(1);
    CHECK(Seen<Label>("CountDownLabel")->GetText() == "2");
    Play(2.5f);
    const auto next = KivDefinition::LookupDefinition<CardDef>(46);
    CHECK(Seen<Sprite>("MoveContainer/Sprite#1")->SpriteName() == next->IconName());
    CHECK(Seen<Label>("ManaReqLabel#1")->GetText() == std::to_string(next->manaCost));
    CHECK_FALSE(player.cardButtons[0]->canUse);

    // Here the button learns of the use from the raised number and not from a click, so it changes
    // its picture in a single step and without a countdown.
    player.cardButtons[1]->useNumber = 1;   // the computer has played for us
    player.cardButtons[1]->cardDefId = 46;
    Play(0.1f);
    CHECK(Seen<Sprite>("MoveContainer/Sprite#2")->SpriteName() == next->IconName());
}

TEST_CASE_FIXTURE(LessonHud,
                  "a repeating spell shows the card that was played last, and costs as much more") {
    const auto echo = CardDef::GetCardsOfType(eCardType::Spell).front();
    const auto tiger = KivDefinition::LookupDefinition<CardDef>(TIGER);
    // Set before the buttons are made again, together with the card in the slot, so that they are
    // built for a repeating spell.
    KivDefinition::LookupDefinition<SpellDef>(echo->typeDefId)->availabilityBasedOnPrevCard = true;
    player.cardButtons[0]->cardDefId = echo->id;
    CreateButtons();
    Show(768);
    // Nothing has been played yet, so the spell still shows its own picture.
    CHECK(Seen<Sprite>("MoveContainer/Sprite#1")->SpriteName() == echo->IconName());
    // Picture and cost come from two separate fields, and both have to be set. With costs of 1 for
    // the spell and 4 for the card before it, the label would read 5.
    player.lastCardUsedDefId = TIGER;
    player.manaOfLastTroopCard = tiger->manaCost;
    Play(0.2f);
    CHECK(Seen<Sprite>("MoveContainer/Sprite#1")->SpriteName() == tiger->IconName());
    CHECK(Seen<Label>("ManaReqLabel#1")->GetText() == std::to_string(echo->manaCost + tiger->manaCost));
}

TEST_CASE_FIXTURE(LessonHud, "bars and mana take the values that they are given") {
    Show(int(ScreenOverlay::PLAYING_SHOW_MASK));
    ScreenGame::RuvududoVisualUpdate(true, 0.4f, 0.4f);
    CHECK(Seen<Sprite>("RuvududoHealthFill#1")->FillAmount() == doctest::Approx(0.4));
    ScreenGame::UpdateManaSection(0, 3.5f, 10);
    CHECK(Seen<Sprite>("ManaBarFill")->FillAmount() == doctest::Approx(0.35));
    // The bar shows the exact share, 3.5 of 10, but the number is cut to the mana that can be
    // spent.
    CHECK(Seen<Label>("ManaLabel")->GetText() == "3");
    // A maximum of 0 must give an empty bar and not the result of 0 / 0, which would equal
    // nothing.
    ScreenGame::UpdateManaSection(0, 0, 0);
    CHECK(Seen<Sprite>("ManaBarFill")->FillAmount() == 0);

    const auto dummy = SceneObject::Make("Dummy")->AddComponent<HpBarDummy>();
    dummy->transform->SetPosition({0, 0, 10});
    const auto bar = CmpHpBar::Spawn(BattleOverlay::HealthBars());
    bar->SetTutorialUnit(dummy);
    // The bar of an unhurt unit stays hidden, and appears with the first tick after health is
    // lost.
    CHECK_FALSE(Sees("HpBar/Fill"));
    dummy->hpPercent = 0.25f;
    bar->TickTutorial(0.1f);
    CHECK(Seen<Sprite>("HpBar/Fill")->FillAmount() == 0.25f);
}

TEST_CASE_FIXTURE(LessonHud, "prompts end with the battle") {
    BattleOverlay& overlay = *BattleOverlay::instance;
    overlay.ShowScore(1, 0);
    overlay.UseRespawnTimerLabel(8, 3);
    overlay.UseChooseTargetLabel(true);
    // Tips are shown one after the other: at 1.5 seconds the first has had its 0.5 and the second
    // is on. The second would last well beyond the final check, so only Cleanup can have removed
    // it.
    overlay.QueueBattleTip({"first", 0.5f});
    overlay.QueueBattleTip({"second", 5});
    Play(1.5f);
    CHECK(Seen<Label>("IconTipDesc")->GetText() == "second");
    const auto prompts = {"LeftScore", "RespawningLabel", "CancelLabel", "IconTipDesc"};
    for (const char* prompt : prompts) CHECK_MESSAGE(Sees(prompt), prompt);
    overlay.Cleanup();
    Play(1);
    for (const char* prompt : prompts) CHECK_FALSE_MESSAGE(Sees(prompt), prompt);
}

TEST_CASE_FIXTURE(LessonHud, "the results show each player's own hearts and trophies") {
    // The popup tells its two sides apart by this player: id 1 is in team 0, so that team's
    // numbers belong under Our and the others under Their.
    PlayerManager::playerData = Ptr<PlayerClientData>::Make();
    PlayerManager::playerData->id = 1;
    PlayerManager::playerData->tier = 1;
    Battle::Create(0);
    KivUI::Show<PopupMatchResults>(PopupMatchResultContent{
        {.gameMode = eGameMode::DirectChallenge,
         .winningTeam = 0,
         .Team0Data = {.PlayerId = 1, .HeroKOs = 2, .TrophyDelta = 30, .PlayerType = ePlayerType::Player},
         .Team1Data = {.Team = 1, .HeroKOs = 1, .TrophyDelta = -29}}});
    Run(5);
    for (const auto& [side, hearts, trophies] : {std::tuple("Our", 2, "+30"), {"Their", 1, "-29"}}) {
        const auto panel = SceneSearch::FindVisible(side);
        REQUIRE(panel);
        const auto sprites = panel->GetComponentsInChildren<Sprite>();
        // Only the white hearts count, as a container in another colour is one that was not won.
        CHECK(std::ranges::count_if(sprites, [](const Ref<Sprite>& sprite) {
                  return sprite->object->name == "CmpLifeContainerInner" &&
                         sprite->GetColor() == Color::WHITE;
              }) == hearts);
        CHECK(Seen<Label>(side + std::string("/Trophies/StatsTrophiesValue"))->GetText() == trophies);
    }
    // The game and the player data are static and outlive the fixture, so they are cleared by hand
    // to keep them out of the next test.
    Game::instance = nullptr;
    PlayerManager::StaticCleanup();
}

// Acts as platform and input manager in one. It registers itself in both static places before it
// is initialized, and takes itself out again at the end, so it must not outlive the test that
// needs it.
struct PadPlatform : KivPlatform, InputManager {
    PadPlatform() {
        standIn = this;
        App::input = this;
        Initialize();
    }
    ~PadPlatform() override {
        standIn = nullptr;
        App::input = nullptr;
    }
    bool SupportsGamepads() const override { return true; }
    // The 7 only has to agree in these three functions. Other actions get 0, which has neither a
    // key nor an icon, so a single button carries a hint.
    int GetActionId(std::string_view name) const override { return name == "Card1" ? 7 : 0; }
    std::string GetActionKeyboardName(int id) const override { return id == 7 ? "Q" : ""; }
    std::string GetActionGamepadIcon(int id) const override { return id == 7 ? "Icon_Up" : ""; }
};

TEST_CASE_FIXTURE(LessonHud, "with pads, the hint on a button follows the device in use") {
    Show(768);
    CHECK_FALSE(Sees("KeyboardKey"));
    PadPlatform platform;
    // The first buttons were made without this platform and have no hints, so they are made again.
    CreateButtons();
    CHECK(Seen<Label>("KeyboardKey")->GetText() == "Q");
    CHECK_FALSE(Sees("ControllerIcon"));
    // Nothing announces the change of device; the buttons notice it in their own ticks.
    platform.CurrentDevice = eInputDevice::XBoxPad;
    Play(0.3f);
    CHECK_FALSE(Sees("KeyboardKey"));
    CHECK(Seen<Sprite>("ControllerIcon")->SpriteName() == "Icon_Up");
}

TEST_CASE("a number goes the shortest way to a place of its own") {
    struct Case {
        std::string_view what;
        std::vector<Rect> taken;
        Vec2 way;
    };
    const Rect number{0, 0, 60, 30}, ceiling{-500, 35, 1000, 500};
    // Rectangles are given as x, y, width and height, and touching edges do not count as overlap.
    // In the third row the other number covers -10 to 20 in height, so 20 up beats 40 down. The
    // ceiling at 35 then blocks the way up, since the number would reach 50. In the last row down
    // would take 70 and right 65, so 55 to the left is shortest.
    const Case cases[] = {
        {"side by side", {{60, 0, 60, 30}}, {0, 0}},
        {"a little in another", {{50, 0, 60, 30}}, {-10, 0}},
        {"on top of one", {{0, -10, 60, 30}}, {0, 20}},
        {"no room above", {{0, -10, 60, 30}, ceiling}, {0, -40}},
        {"nor below", {{5, -10, 60, 30}, {5, -40, 60, 30}, ceiling}, {-55, 0}},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        CHECK(WayToFreePlace(number, c.taken) == c.way);
    }
}

TEST_CASE("the dots of a countdown come as its second goes by") {
    // Pairs of the number shown and its dots. With three dots a second has four parts: 2.9 has
    // none yet, 2.6 one, 2.3 two and 2.1 three. At exactly 2 the dots start over while the number
    // is still 3, and below zero it stays at 1.
    const std::pair<float, std::pair<int, int>> cases[] = {{2.9f, {3, 0}}, {2.6f, {3, 1}}, {2.3f, {3, 2}},
                                                           {2.1f, {3, 3}}, {2, {3, 0}},    {-0.01f, {1, 0}}};
    for (const auto& [timeLeft, shown] : cases) {
        INFO(timeLeft);
        CHECK(RespawnCount(timeLeft, 3) == shown);
    }
}

TEST_CASE("the coach names the first thing that the player left out") {
    using enum MatchEvaluationType;
    using enum MatchEvaluationAction;
    // The order is the coach's own order of importance: each step first expects its fault to be
    // named and then makes up for it, so that the next one comes up. The last two just reach their
    // limits on average: health (300 + 300 + 600) / 3 = 400, then damage (10 + 10 + 10 + 130) / 4
    // = 40, while health stays at 400.
    const std::pair<MatchEvaluationType, void (*)()> steps[] = {
        {FailedToMoveOrMakeTarget, [] { MatchEvaluator::Report(Moved, 1); }},
        {FailedToSummon, [] { MatchEvaluator::ReportSummon(300, 10); }},
        {FailedToUseSkill, [] { MatchEvaluator::Report(UsedSkill, 1); }},
        {FailedToMoveOrTargetMoreThenTwice, [] { MatchEvaluator::Report(MadeTarget, 2); }},
        {FailedToSummonMoreThenTwice, [] { MatchEvaluator::ReportSummon(300, 10); }},
        {FailedToUseSkillMoreThenTwice, [] { MatchEvaluator::Report(UsedSkill, 1); }},
        {AverageHPOfSummonedTroopsWasLessThen400, [] { MatchEvaluator::ReportSummon(600, 10); }},
        {AverageDPSOfSummonedTroopsWasLessThen40, [] { MatchEvaluator::ReportSummon(400, 130); }},
    };
    // The reports are kept in static state, so what earlier matches left has to be cleared first.
    MatchEvaluator::Init();
    for (const auto& [missing, makeUp] : steps) {
        CHECK(MatchEvaluator::FirstFailed() == missing);
        makeUp();
    }
    CHECK(MatchEvaluator::GetFinalTip().empty());
}
