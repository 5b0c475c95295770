/*
 * Buys gems and offers through a store and a server that can each be told to fail, and checks that
 * the player gets what was paid for exactly once. Buyer extends StartedGame: Begin starts a
 * purchase and clears the counters, then Play runs frames, counts and closes recaps and messages
 * as they come, and PlayToEnd goes on until success or failure is reported. The cases compare
 * these counters, the gems and the store's pending payments.
 */
#include "account/records/PlayerClientData.hpp"
#include "devtools/SceneSearch.hpp"
#include "engine/device/Services.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "screens/store/PopupOffer.hpp"
#include "tests/app/StartedGame.hpp"
#include "ui/KivButton.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include <doctest/doctest.h>

constexpr const char* PRODUCT = "gems_80";
constexpr int GEMS = 80;

// A player who buys gems, and reads every message that comes of it.
struct Buyer : StartedGame {
    int successes = 0, failures = 0, messages = 0, recaps = 0;
    bool wasRecap = false;

    static int64_t Gems() { return PlayerManager::playerData->hardCurrency; }
    static bool IsShieldUp() {
        return ScreenOverlay::instance->transform->Find("PurchasingClickShield")->object->IsActive();
    }

    // The callbacks keep a pointer to this Buyer, so it has to live until the purchase has
    // reported its end.
    void Begin(const char* product) {
        successes = failures = messages = recaps = 0;
        KivIAPPlatform::PurchaseProduct(
            product, {.onSuccess = [this](const auto&) { ++successes; }, .onFailed = [this] { ++failures; }});
    }
    void Play(int frames) {
        for (int i = 0; i < frames; ++i) {
            Frame();
            const bool isRecap = KivUI::IsShowingUI<PopupCollectedRecap>();
            // Counts a recap only in the frame in which it appears: exchange gives the state of
            // the frame before, so one that stays for several frames adds 1.
            recaps += !std::exchange(wasRecap, isRecap) && isRecap;
            KivUI::CloseIfShowing<PopupCollectedRecap>();
            if (!KivUI::IsTopUI<PopupDialogue>() || !KivUI::GetTopElement()->IsOpen()) continue;
            ++messages;
            SceneSearch::FindVisible("yesButton")->GetComponent<KivButton>()->clickCallback();
        }
    }
    void PlayToEnd() {
        // The 40 frames after the result leave time for a message to open and be answered.
        for (int i = 0; i < 6000 && successes + failures == 0; ++i) Play(1);
        Play(40);
    }
    void StartAgain() {
        Stop();
        REQUIRE(Start());
        Play(200);   // the game asks about it on the free hub
    }
};

TEST_CASE("however a purchase ends, the shield comes down and what was paid arrives once") {
    Buyer game;
    REQUIRE(game.Start());

    struct Case {
        const char *what, *product, *store, *server;
        bool isPaid, arrivesAtOnce;
        int messages;
    };
    const Case cases[] = {
        {"bought", PRODUCT, "bought", "faults none", true, true, 1},
        {"first answer lost", PRODUCT, "bought", "fail editor/verifyPurchase", true, true, 1},
        {"no such product", "gems_1", "bought", "faults none", false, false, 0},
        {"cancelled", PRODUCT, "cancelled", "faults none", false, false, 0},
        {"declined", PRODUCT, "declined", "faults none", false, false, 0},
        {"store gone", PRODUCT, "unavailable", "faults none", false, false, 1},
        {"never to be delivered, so paid back", "bundle_purse", "bought", "faults none", false, false, 1},
        {"refused by the server", PRODUCT, "bought", "refuse editor/verifyPurchase", true, false, 1},
        {"verification never arrives", PRODUCT, "bought", "drop editor/verifyPurchase 3", true, false, 1},
        {"verified, but every answer lost", PRODUCT, "bought", "fail editor/verifyPurchase 3", true, true, 1},
        {"a server that is mute for a minute", PRODUCT, "bought", "stall editor/verifyPurchase 5", true,
         false, 1},
    };
    for (const Case& c : cases) {
        INFO(std::string(c.what));
        const int64_t before = Buyer::Gems();
        Settings::Set("store", c.store);
        game.local.Dev(c.server);
        game.Begin(c.product);
        game.Play(1);
        // After one frame the shield is up for the products that go to the store; the unknown one
        // is turned down without it.
        CHECK(Buyer::IsShieldUp() == (c.product != std::string("gems_1")));
        game.PlayToEnd();
        CHECK_FALSE(Buyer::IsShieldUp());
        CHECK(game.successes == int(c.arrivesAtOnce));
        CHECK(game.failures == int(!c.arrivesAtOnce));
        CHECK(game.messages == c.messages);
        // A payment without a verified answer is reported as a failure first. Within these 2000
        // frames, some 33 seconds, the game has to ask again, and the gems then come with a recap.
        if (c.isPaid && !c.arrivesAtOnce) game.Play(2000);   // the game asks again by itself
        CHECK(Buyer::Gems() == before + (c.isPaid ? GEMS : 0));
        CHECK(game.recaps == int(c.isPaid && !c.arrivesAtOnce));
        CHECK(Services::Store().Pending().empty());
    }

    INFO("killed between paying and verifying");
    const int64_t before = Buyer::Gems();
    game.local.server.reset();
    game.Begin(PRODUCT);
    // The store still says bought from the last row, so the payment goes through while no server
    // can verify it. The game is stopped as soon as it is pending. The first start afterwards has
    // to deliver the gems, and the second must not add them again.
    for (int i = 0; i < 600 && Services::Store().Pending().empty(); ++i) game.Frame();
    game.Stop();
    game.local.Restart();
    for (int start = 0; start < 2; ++start) {
        game.StartAgain();
        CHECK(Buyer::Gems() == before + GEMS);
        CHECK(Services::Store().Pending().empty());
    }
}

TEST_CASE("an offer that a purchase has begun is announced once, and can be bought there") {
    Buyer game;
    REQUIRE(game.Start());
    game.local.Dev(R"(account 1 {"tier": 1, "highestTier": 1})");
    game.Begin("gems_1200");
    game.PlayToEnd();
    // Comes back to the hub and tells whether an offer has opened by itself. Play answers
    // dialogues and recaps on the way but leaves the offer on top.
    const auto isAnnounced = [&] {
        Morvane::instance->ShowMainScreen(eMainSelectionType::Home, true);
        game.Play(120);
        return KivUI::IsTopUI<PopupOffer>();
    };
    REQUIRE(isAnnounced());

    const size_t offers = PlayerManager::GetActiveOffers().size();
    SceneSearch::FindVisible("CmpOffer/BgImage")->GetComponent<KivButton>()->clickCallback();
    game.Play(120);
    CHECK(KivUI::IsShowingUI<ScreenChestUnlock>());
    // Buying the offer uses it up, so one less is active and the hub does not announce it again.
    CHECK(PlayerManager::GetActiveOffers().size() == offers - 1);
    CHECK_FALSE(isAnnounced());
    CHECK_FALSE(ToastPause::IsOn());
}
