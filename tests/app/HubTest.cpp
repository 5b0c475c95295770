/*
 * Plays the game against a server in the same process and checks what the player meets on the hub:
 * starting, reloading, losing the server, searching for a match, balances and levels. Every case
 * builds a StartedGame and moves time on through it frame by frame. A situation is set up on the
 * server, by commands to game.local.Dev, or in statics of the running game such as PlayerManager
 * and Morvane. Accounts are changed on the server while the game is stopped, so the next start
 * reads them.
 */
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "devtools/SceneSearch.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/draw/GraphicsDriver.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/UICamera.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivAndroidPlatform.hpp"
#include "platform/LocalFiles.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/rewards/SceneProp.hpp"
#include "screens/social/PopupGDPR.hpp"
#include "screens/team/PopupLevelUp.hpp"
#include "tests/NewCalls.hpp"
#include "tests/app/StartedGame.hpp"
#include "tests/server/LocalServer.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include "ui/popups/PopupPurchaseConfirm.hpp"
#include <doctest/doctest.h>

TEST_CASE("a device comes back to its account, and the pages open with the player's arena") {
    StartedGame game;
    REQUIRE(game.Start());
    CHECK(PlayerManager::PlayerId() == 1);
    const std::string guid = KivPlatform::Instance().GetGuid();
    CHECK_FALSE(guid.empty());
    CHECK_FALSE(PlayerManager::SeasonsAvailable());
    game.Run(1);
    const std::string chosen = game.local.Dev("received player/setSettingValue");
    const char* extraEffects = GraphicsDriver::isSoftware ? R"("settingId":5,"selectedIndex":0)"
                                                          : R"("settingId":5,"selectedIndex":1)";
    CHECK(chosen.find(extraEffects) != chosen.npos);
    game.Stop();

    // Tier 3 gives the account the seasons that it lacked as a new one above; the load that
    // follows picks the change up.
    game.local.Dev(R"(account 1 {"tier": 3, "highestTier": 3, "trophies": 1000})");
    REQUIRE(game.Load());   // the season announces itself this time, so the hub does not come to rest
    CHECK(PlayerManager::PlayerId() == 1);
    CHECK(KivPlatform::Instance().GetGuid() == guid);
    CHECK(PlayerManager::SeasonsAvailable());
    CHECK(PlayerManager::ShopAvailable());
    game.Run(1);
    CHECK(game.local.Dev("received player/setSettingValue") == chosen);   // from then on the player decides
}

TEST_CASE("a server that is down when the game starts is asked again when the player says so") {
    StartedGame game;
    // Without a server object Frame runs only the game, so requests meet nobody. The scene is
    // loaded directly because Start would wait for a hub that cannot come.
    game.local.server.reset();
    SceneLoader::Load("Game", false);
    const auto isAsked = [] { return KivUI::IsTopUI<PopupDialogue>() && KivUI::GetTopElement()->IsOpen(); };
    for (int i = 0; i < 6000 && !isAsked(); ++i) game.Frame();
    REQUIRE(isAsked());

    game.local.Restart();
    for (const auto& button : KivUI::GetTopElement()->object->GetComponentsInChildren<KivButton>())
        if (button->object->name == "yesButton") button->clickCallback();
    CHECK(game.UntilReady());
}

TEST_CASE("no identity is lost: the player is told of one that cannot be written or read") {
    StartedGame game;
    const std::string file = LocalFiles::GetSaveFilepath();
    // Starts the game and runs it until a dialogue is open. The id of 0 shows that no account was
    // taken up behind the message.
    const auto startUntilTold = [&] {
        game.Stop();
        SceneLoader::Load("Game", false);
        const auto isTold = [] {
            return KivUI::IsTopUI<PopupDialogue>() && KivUI::GetTopElement()->IsOpen();
        };
        for (int i = 0; i < 20000 && !isTold(); ++i) game.Frame();
        REQUIRE(isTold());
        CHECK(PlayerManager::PlayerId() == 0);
    };
    const auto goOn = [&] {
        SceneSearch::FindVisible("yesButton")->GetComponent<KivButton>()->clickCallback();
        REQUIRE(game.UntilReady());
        return PlayerManager::PlayerId();
    };
    std::filesystem::create_directories(file + ".part");   // in the way of writing it
    startUntilTold();
    std::filesystem::remove(file + ".part");
    CHECK(goOn() == 1);

    const std::string good = Files::ReadText(file), broken = good.substr(1);
    Files::Write(file, broken);
    startUntilTold();
    Files::Write(file, good);
    CHECK(goOn() == 1);

    Files::Write(file, broken);
    startUntilTold();
    // The file is still broken when the player goes on, so a new account, 2, takes over. The
    // broken text is kept beside it under .old1 instead of being lost.
    CHECK(goOn() == 2);
    CHECK(Files::ReadText(file + ".old1") == broken);
}

TEST_CASE("an account that the games service led to stays on the second device when the link ends") {
    // Serves as the platform while it lives. It is declared before the game and so destroyed after
    // it: ~StartedGame can still stop the game with the platform present.
    struct Android : KivAndroidPlatform {
        Android() {
            standIn = this;
            Settings::Set("games", "Mira");
        }
        ~Android() override {
            ForceLogout();
            standIn = nullptr;
        }
    } android;
    StartedGame game;
    REQUIRE(game.Start());
    // In the first round the save file is gone, as on a second device, so the games service has to
    // lead back to account 1. That round ends the link, and the second must reach account 1 with
    // the file, no longer connected.
    for (const bool isLinked : {true, false}) {
        game.Stop();
        if (isLinked) LocalFiles::DeleteFile(LocalFiles::GetSaveFilepath());
        REQUIRE(game.Start());
        CHECK(PlayerManager::PlayerId() == 1);
        CHECK(PlayerManager::IsConnectedWithPlatformAccount() == isLinked);
        bool isEnded = false;
        android.UnlinkSocialAccount([&](bool) { isEnded = true; });
        while (!isEnded) game.Frame();
    }
}

TEST_CASE("the game loads itself again as often as it is asked to, in the same memory") {
    StartedGame game;
    REQUIRE(game.Start());
    size_t before = 0;
    for (int i = 0; i < 10; ++i) {
        Morvane::instance->ReloadGame();
        game.Frame();
        REQUIRE(game.UntilReady());
        // Measured after the second reload. The eight that follow may add less than 10,000 bytes
        // together, so a steady loss of 1,250 bytes per reload already fails.
        if (i == 1) before = AllocatedBytes();   // by now everything has been there once
    }
    CHECK(AllocatedBytes() < before + 10'000);
}

TEST_CASE("the hub rests, alone and under a popup: nothing is allocated, nothing is written again") {
    bool withPopup = false;
    SUBCASE("alone") {}
    SUBCASE("under a popup") { withPopup = true; }
    StartedGame game;
    REQUIRE(game.Start());
    if (withPopup) GAME::ShowYesNo(nullptr, nullptr, "Title", "", "", "Question?");
    game.Run(5);
    CHECK(KivUI::IsShowingPopup() == withPopup);
    size_t calls = 0;
    const int refilled = Panel::refilledWidgets;
    for (int i = 0; i < 120; ++i) {
        const size_t before = NewCalls();
        // RunFrame is called instead of Frame, so that allocations of the server are not counted
        // against the game.
        RunFrame();
        calls += NewCalls() - before;
    }
    CHECK(calls == 0);
    CHECK_FALSE(ScreenOverlay::instance->IsClickShieldUp());
    CHECK(Panel::refilledWidgets == refilled);
}

// Reads the first label of that name from the overlay's objects, not from what is visible. An
// unknown name gives a question mark.
static std::string TextOf(const char* label) {
    for (const auto& found : ScreenOverlay::instance->object->GetComponentsInChildren<Label>(true))
        if (found->object->name == label) return found->GetText();
    return "?";
}

TEST_CASE("the overlay shows what a mask names, with the wildcards that the player has by then") {
    StartedGame game;
    REQUIRE(game.Start());
    ScreenOverlay& overlay = *ScreenOverlay::instance;
    const auto wildcards = Ptr<WildcardInst>::Make();
    wildcards->rarity = eRarityType::Epic;
    wildcards->amount = 1234;
    PlayerManager::wildcards.AddInst(wildcards, true);
    struct Case {
        OverlayElementType mask;
        const char *shown, *hidden;
    };
    // From the second row on, the hidden name is what the row before has shown, so each change of
    // mask must also take away what the last one brought.
    for (const Case& c :
         {Case{ScreenOverlay::TEAM_SHOW_MASK, "WildcardEpicLabel", "profileName"},
          {ScreenOverlay::SOCIAL_SHOW_MASK, "InviteFriendButtonBacking", "WildcardEpicLabel"},
          {ScreenOverlay::MAIN_SHOW_MASK, "LeaderboardButton", "InviteFriendButtonBacking"}}) {
        INFO(std::string(c.shown));
        overlay.ShowElementBits(c.mask);
        while (overlay.inScreenTransition) game.Frame();
        CHECK(SceneSearch::FindVisible(c.shown));
        CHECK_FALSE(SceneSearch::FindVisible(c.hidden));
    }
    CHECK(TextOf("WildcardEpicLabel") == "1,234");
}

TEST_CASE("an element of the overlay hides beyond its own edge, and is found by its type") {
    using enum OverlayElementType;
    using enum HUDHideDirection;
    struct Case {
        OverlayElementType type;
        HUDHideDirection direction;
        Vec2 mirrored, bySize;
    };
    // The containers stand at (10, -20). Mirrored, the coordinate along the hiding axis changes
    // its sign and doubles: -20 becomes 40 for the timers, 10 becomes -20 at the sides. By size,
    // it is replaced by 300 with the sign of the direction. The other coordinate stays.
    const Case cases[] = {{timer, Up, {10, 40}, {10, 300}},
                          {timer, Down, {10, 40}, {10, -300}},
                          {leftInfo, Left, {-20, -20}, {-300, -20}},
                          {rightInfo, Right, {-20, -20}, {300, -20}}};
    // Not started: it is here for its setup and its cleanup, which runs after the elements,
    // declared later, are gone.
    const StartedGame game;
    OverlayElement::List elements;
    for (const Case& c : cases) {
        const auto container = SceneObject::Make("Container")->AddComponent<Widget>();
        container->transform->SetLocalPosition({10, -20, 0});
        elements.push_back(std::make_unique<OverlayElement>(c.type, c.direction, container, 0, 2));
    }
    for (const bool bySize : {false, true}) {
        for (const auto type : {timer, leftInfo, rightInfo})
            OverlayElement::UpdatePositionsOfType(type, elements, bySize ? 300 : OverlayElement::MIRRORED);
        OverlayElement::InstantHideAll(elements);
        for (size_t i = 0; i < elements.size(); ++i)
            CHECK(Vec2(elements[i]->transform->LocalPosition()) ==
                  (bySize ? cases[i].bySize : cases[i].mirrored));
        OverlayElement::InstantShowAll(elements);
    }
    // The index counts within one type. The timers are elements 0 and 1, so index 2 is past the
    // end, and overtime has no element; both give null.
    CHECK(OverlayElement::GetElementAtIndex(timer, elements, 1) == elements[1].get());
    CHECK_FALSE(OverlayElement::GetElementAtIndex(timer, elements, 2));
    CHECK_FALSE(OverlayElement::GetElementAtIndex(overtime, elements, 0));
    // A predicate that says no overrules a matching type, while an element without one is wanted
    // by its type.
    elements[0]->showPredicate = [] { return false; };
    CHECK_FALSE(elements[0]->IsWantedBy(timer));
    CHECK(elements[1]->IsWantedBy(timer));
}

TEST_CASE("what the hub offers to templates and tools") {
    StartedGame game;
    REQUIRE(game.Start());
    CHECK(eMainSelectionTypeExtensions::GetLOCToken(eMainSelectionType::Store) == "Store");

    int spent = 0;
    // The first price is exactly the balance and can be paid, which runs the callback at once; the
    // second is one gem more and must not run it.
    for (const int64_t beyond : {0, 1})
        Morvane::HardCurrencySpendInterrupt(PlayerManager::playerData->hardCurrency + beyond,
                                            [&] { ++spent; });
    CHECK(spent == 1);

    SeasonRewardDef coins, gems;
    coins.rewardType = eRewardType::SoftCurrency;
    gems.rewardType = eRewardType::HardCurrency;
    CHECK(Morvane::SortSeasonRewards(coins, gems) < 0);

    ScreenMain::CreateDisplayUnits();
    REQUIRE(ScreenMain::currentDisplayUnits.size() == 6);
    CHECK(ScreenMain::currentDisplayUnits.back()->index == 5);
    CHECK_FALSE(ScreenMain::currentDisplayUnits.back()->object->IsActive());
    // The list is static and would outlive the hub. The reload has to empty it, or it would go on
    // holding units of the scene that is gone.
    Morvane::instance->ReloadGame();
    game.Frame();
    CHECK(ScreenMain::currentDisplayUnits.empty());
    CHECK(game.UntilReady());
}

// Takes the present touch for the game, between the reading of the input and the interface.
struct TouchTaker : Component {
    bool takes = false;
    void Update() override {
        if (takes) Morvane::input->ConsumeSystemClick();
    }
    // A later place would let the interface hear of the touch before it is taken, an earlier one
    // would come before there is a touch to take.
    int UpdateOrder() const override { return -75; }
};
KV_RECORD(TouchTaker, Component)

TEST_CASE("the interface hears of both mouse buttons, but not of a click that the game has consumed") {
    struct Case {
        std::string_view what;
        int button;
        bool takesPress, takesRelease, clicks;
    };
    StartedGame game;
    REQUIRE(game.Start());
    const auto taker = SceneObject::Make("Taker")->AddComponent<TouchTaker>();
    const auto& play = InnerScreenHome::instance->PlayButton_KivButton;
    int clicks = 0;
    play->clickCallback = [&] { ++clicks; };
    Input::MovePointer(SceneSearch::PixelAt(*play->object));
    // A click needs both halves, so taking the press alone or the release alone is enough to lose
    // it.
    for (const Case& c : {Case{"left", 0, false, false, true},
                          {"right", 1, false, false, true},
                          {"press consumed", 0, true, false, false},
                          {"release consumed", 0, false, true, false}}) {
        INFO(c.what);
        clicks = 0;
        for (const bool down : {true, false}) {
            taker->takes = down ? c.takesPress : c.takesRelease;
            Input::SetButton(c.button, down);
            game.Frame();
        }
        // Even a consumed release must end the touch, or the next row would begin with one still
        // held.
        CHECK_FALSE(UICamera::IsTouching());
        game.Run(1);
        CHECK(clicks == int(c.clicks));
    }
}

TEST_CASE("a server that is gone leaves few requests waiting and no memory taken, and the game goes on when "
          "it is back") {
    StartedGame game;
    REQUIRE(game.Start());
    game.local.server.reset();
    // A minute is 3600 frames, 60 to the second, and the time is asked for once a second, with
    // nobody there to answer.
    const auto minutes = [](int count) {
        for (int i = 0; i < 3600 * count; ++i) {
            if (i % 60 == 0) Morvane::instance->SyncTime(true);
            RunFrame();
        }
    };
    // The first minute lets memory settle. The four after it bring 240 more calls to SyncTime,
    // which may leave less than 20,000 bytes behind, about 83 for each.
    minutes(1);
    const size_t before = AllocatedBytes();
    minutes(4);
    CHECK(KivApiServer::WaitingRequests() < 5);
    CHECK(AllocatedBytes() < before + 20'000);

    game.local.Restart();
    for (int i = 0; i < 3000 && KivApiServer::WaitingRequests() > 0; ++i) game.Frame();
    CHECK(KivApiServer::WaitingRequests() == 0);
    CHECK(ScreenMain::instance->NOT_IN_TRANSITION());
}

TEST_CASE("a server that turns the player away says why, in a message without a way out") {
    const std::pair<const char*, const char*> cases[] = {{"banned AB12", "AB12"},
                                                         {"invalidSession", "another"}};
    for (const auto& [condition, word] : cases) {
        INFO(std::string(condition));
        StartedGame game;
        REQUIRE(game.Start());
        game.local.Dev(std::string("condition ") + condition);
        // The condition shows itself when the game calls the server, and choosing a team makes it
        // do so.
        PlayerDataMediator::SetCurrentTeam(0);
        game.Run(1);
        const auto message = SceneSearch::FindVisible("messageLabel");
        REQUIRE(message);
        CHECK(message->GetComponent<Label>()->GetText().find(word) != std::string::npos);
        CHECK_FALSE(SceneSearch::FindVisible("yesButton"));
    }
}

TEST_CASE("every end of a search leads back to the hub") {
    StartedGame game;
    REQUIRE(game.Start());
    Morvane& application = *Morvane::instance;
    using enum eServerConnectionEvent;
    for (const auto event : {Disconnect, ConnectTimeout, FailedToConnect, LeftMatchMaking, VersionMismatch}) {
        INFO(NameOf(event));
        application.ConnectToServer();
        for (int i = 0; i < 1200 && application.State() != ApplicationState::SearchingForMatch; ++i)
            game.Frame();
        REQUIRE(application.State() == ApplicationState::SearchingForMatch);
        KVServerConnection& connection = *Morvane::serverConnection;
        // The event is raised by hand, with the state left as it is. No frame runs before the
        // check, so the way back must be complete when RaiseEvent returns.
        connection.RaiseEvent(event, connection.State());
        CHECK(application.State() == ApplicationState::MainScreen);
    }

    // Twice while the servers are still pinged, which goes on.
    application.matchMakingServers.push_back(application.matchMakingServers[0]);
    // The first server is now in the list twice, so there is more than one to ping and the pinging
    // reaches into both searches.
    application.FindBestLobbyServer();
    for (int search = 0; search < 2; ++search) {
        application.ConnectToServer();
        game.Frame();
        REQUIRE(Morvane::serverConnection->pingInProgress);
        application.LeaveMatchMaking();
    }
    // Ten seconds let the pings end. Their result must not bring back a search that the player has
    // left.
    game.Run(10);
    CHECK_FALSE(Morvane::serverConnection->pingInProgress);
    CHECK(application.State() == ApplicationState::MainScreen);
}

TEST_CASE("balances wait for the rewards that fly to them, and levels fill one after the other") {
    StartedGame game;
    REQUIRE(game.Start());
    ScreenOverlay& overlay = *ScreenOverlay::instance;
    PlayerClientData& player = *PlayerManager::playerData;
    // More than 32 bits can hold, so a balance cut short on its way to the label would show.
    player.softCurrency = 5'000'000'000;
    game.Run(1);
    CHECK(TextOf("softCurVal") == "5,000,000,000");

    {
        // While this lives, the label keeps its number although the balance changes; the end of
        // the block lets it follow again.
        const BalancePause held;
        player.softCurrency += 50;
        // The balance is 50 ahead of the label. Each call adds 20 to what is shown: 20, 40, and
        // then 50 instead of 60, because counting stops at the real balance. The fourth call has
        // nothing left to add.
        for (const char* shown : {"5,000,000,000", "5,000,000,020", "5,000,000,040", "5,000,000,050"}) {
            game.Run(3);
            CHECK(TextOf("softCurVal") == shown);
            overlay.CountUpCurrentCurrency(eCurrencyType::SoftCurrency, 20);
        }
    }
    player.softCurrency = 7;
    game.Run(1);
    CHECK(TextOf("softCurVal") == "7");

    const uint32_t level = player.level;
    player.level += 2;
    player.xp = 1;
    game.Run(2);
    CHECK(TextOf("profileLevel") != std::to_string(level + 2));   // one after the other
    // Each level brings a popup of its own that waits for a press, so two levels need two.
    for (int gained = 0; gained < 2; ++gained) {
        game.Run(6);
        REQUIRE(KivUI::IsShowingUI<PopupLevelUp>());
        PopupLevelUp::instance->Dim_KivButton->RunButtonCode();
    }
    game.Run(5);
    CHECK_FALSE(KivUI::IsShowingUI<PopupLevelUp>());
    CHECK(TextOf("profileLevel") == std::to_string(level + 2));
    CHECK(TextOf("LevelBarLabel").starts_with("1/"));
}

TEST_CASE("missing coins are paid with gems, and the purchase goes on") {
    StartedGame game;
    REQUIRE(game.Start());
    game.Stop();
    game.local.Dev(R"(account 1 {"softCurrency": 40, "hardCurrency": 10})");
    REQUIRE(game.Start());
    bool isBought = false;
    GAME::ShowNotEnoughSoftCurrency(100, [&] { isBought = true; });
    game.Run(1);
    REQUIRE(KivUI::IsTopUI<PopupPurchaseConfirm>());
    const auto& popup = KivUI::GetTopElement()->transform;
    popup->Find("Window/CurrencyContainer/CmpCurrencyButton/buyButton")
        ->object->GetComponent<KivButton>()
        ->RunButtonCode();
    for (int i = 0; i < 600 && !isBought; ++i) game.Frame();
    CHECK(isBought);
    // Of the price of 100, 60 coins are missing. At 25 coins a gem, 2 gems would bring only 50, so
    // 3 are taken and bring 75, which leaves 115 coins and 7 gems. The price itself is not taken
    // off, as the purchase here only sets isBought.
    CHECK(PlayerManager::playerData->softCurrency == 40 + 3 * 25);
    CHECK(PlayerManager::playerData->hardCurrency == 10 - 3);
}
