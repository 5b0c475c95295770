/*
 * Checks what the device services answer to links, purchases, sign-in and advertisements. Settings
 * pick the outcome of a purchase or sign-in, a request is made, and RunSeconds then runs frames
 * until the answer has had time to arrive. The store is one shared object, so the purchase test
 * takes its callbacks back when done.
 */
#include "engine/device/Services.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "platform/MobileAds.hpp"
#include <doctest/doctest.h>

static void RunSeconds(float seconds) {
    Clock::UseFixedStep(0);
    for (float left = seconds; left > 0; left -= Clock::STEP) RunFrame();
}

TEST_CASE("links keep their payload as it was written") {
    const auto link = LinkActivation::Read("https://morvane.example/copydeck.php/?q=aB+c/d==&deck=MTs=#top");
    // The value runs from the first = to the next &, so + and the closing == stay as they are;
    // #top belongs to no parameter.
    CHECK(link.parameters.at("q") == "aB+c/d==");
    CHECK(link.parameters.at("deck") == "MTs=");
    CHECK(LinkActivation::Read("https://morvane.example").parameters.empty());
    CHECK_FALSE(Services::OpenLink("file:///etc/passwd"));
    CHECK_FALSE(Services::OpenLink("https://a.example/ --new"));
}

TEST_CASE("every purchase ends in one report, as the setting says") {
    StoreService& store = Services::Store();
    std::string report;
    store.onBought = [&](const std::string& id, const std::string& receipt) {
        // A receipt without a Payload field lengthens the report, which then fails the comparison.
        report += "bought " + id + (receipt.find("\"Payload\"") == receipt.npos ? " without a receipt" : "");
    };
    store.onFailed = [&](const std::string& id, ePurchaseProblem why) {
        report += "failed " + id + std::to_string(int(why));
    };
    bool ready = false;
    store.Start(
        {"gems"}, [&] { ready = true; }, nullptr);
    RunSeconds(0.1f);
    CHECK(ready);
    CHECK(store.Product("gems").available);
    CHECK_FALSE(store.Product("other").exists);
    struct Case {
        std::string outcome, product, report;
    };
    for (const Case& c : {Case{"", "gems", "bought gems"},
                          {"cancelled", "gems", "failed gems4"},
                          {"", "other", "failed other2"}}) {
        INFO(c.report);
        report.clear();
        Settings::Set("store", c.outcome);
        store.Buy(c.product);
        // The answer must not arrive within Buy itself, but in a later frame.
        CHECK(report.empty());
        RunSeconds(1);
        CHECK(report == c.report);
    }
    // The callbacks refer to locals of this test and must not outlive it.
    store.onBought = nullptr;
    store.onFailed = nullptr;
}

TEST_CASE("signing in always answers, with the player of the setting or none") {
    for (const std::string name : {"Mira", "none"}) {
        INFO(name);
        Settings::Set("games", name);
        int answers = 0;
        Services::Games().Authenticate([&](bool worked) {
            ++answers;
            CHECK(worked == (name == "Mira"));
        });
        RunSeconds(0.1f);
        CHECK(answers == 1);
        // The second pass also shows that Mira's name does not linger after a failed sign-in.
        CHECK(Services::Games().Name() == (name == "Mira" ? name : ""));
    }
}

TEST_CASE("an advertisement takes its time, and a second tap shows no second one") {
    int ended = 0;
    MobileAds ads(false);
    for (int tap = 0; tap < 2; ++tap) ads.ShowInterstitial(eAdNetwork::Auto, [&] { ++ended; });
    RunSeconds(1.5f);
    // The end comes between 1.5 and 2.5 seconds; the second tap neither prolongs it nor gets a
    // callback.
    CHECK(ads.IsShowingInterstitial());
    CHECK(ended == 0);
    RunSeconds(1);
    CHECK_FALSE(ads.IsShowingInterstitial());
    CHECK(ended == 1);
}
