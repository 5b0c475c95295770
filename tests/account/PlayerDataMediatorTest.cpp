/*
 * Tests login, cards, decks, chests, seasons, profiles and purchases against a local server. Most
 * tests log in with PlayingClient, set up the account or faults through Dev, call
 * PlayerDataMediator and let both sides run with Until until a callback or a state shows the end.
 * The faults differ in what they leave behind: after "fail" the server has done the work and only
 * its answer is lost, after "drop" it has done nothing. What the client knows of the player is
 * static in PlayerManager, so tests read it there, and read the server's own copy through Dev.
 */
#include "account/SeenFlags.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "core/RoutineHost.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Settings.hpp"
#include "engine/scene/SceneObject.hpp"
#include "platform/KivAndroidPlatform.hpp"
#include "platform/KivIOSPlatform.hpp"
#include "platform/LocalFiles.hpp"
#include "tests/account/ApiClient.hpp"
#include <doctest/doctest.h>

// A player on the hub.
struct PlayingClient : ApiClient {
    // REQUIRE ends the test here if the login fails, as the checks after it would mean nothing.
    PlayingClient() { REQUIRE(LogIn()); }
    // With JSON the command changes the account on the server; without it, it answers with the
    // account as the server has it.
    void Change(const std::string& json) { local.Dev("account 1 " + json); }
};

TEST_CASE("a device keeps its account, and a login without an answer has failed") {
    ApiClient client;
    REQUIRE(client.LogIn());
    const uint32_t id = PlayerManager::PlayerId();
    CHECK(id != 0);
    CHECK(PlayerManager::clientWriteKey.size() == 32);
    // Client and server both start anew, so the same id afterwards has to come from what was
    // stored.
    client.Forget();
    client.local.Restart();
    KivApiServer::Initialize(client.local.server->Url(), API_VERSION, &client.application);
    REQUIRE(client.LogIn());
    CHECK(PlayerManager::PlayerId() == id);

    client.local.Dev("empty editor/login 1");
    CHECK_FALSE(client.LogIn());
}

TEST_CASE("a login counts when both keys for match packets came whole") {
    // The using declaration makes LoginAnswer public in this struct, so that the test can call it
    // directly.
    struct Platform : KivPlatform {
        using KivPlatform::LoginAnswer;
    };
    // 32 bytes make 44 characters of Base64. The question marks below have the same length, so
    // that case fails by its characters alone.
    const std::string key = Cipher::ToBase64(Bytes(32, 7));
    struct Case {
        std::string_view what;
        std::string clientKey, serverKey;
        bool isUsable;
    };
    // Each bad case spoils one key and leaves the other good, so checking only one of them would
    // not do.
    const Case cases[] = {
        {"two keys", key, key, true},
        {"a key is missing", key, "", false},
        {"31 bytes", Cipher::ToBase64(Bytes(31, 7)), key, false},
        {"33 bytes", key, Cipher::ToBase64(Bytes(33, 7)), false},
        {"no Base64", key, std::string(key.size(), '?'), false},
        {"more than Base64", key + "\n", key, false},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        std::string heard;
        LoadPlayerResponse answer;
        answer.success = true;
        answer.playerData->id = 1;
        answer.playerData->clientWriteKeyEncoded = c.clientKey;
        answer.playerData->serverWriteKeyEncoded = c.serverKey;
        // LoginAnswer makes a handler out of the two callbacks, and the handler gets the answer at
        // once, without a server.
        Platform::LoginAnswer([&](auto&, auto&) { heard += "completed"; },
                              [&] { heard += "failed"; })(answer);
        CHECK(heard == (c.isUsable ? "completed" : "failed"));
    }
}

TEST_CASE("an improved card changes in the hands of who shows it") {
    PlayingClient client;
    // Three cards are one short of the upgrade, and the only wildcard fills the gap. The upgrade
    // costs 20 coins: 1000 become 980.
    client.Change(
        R"({"softCurrency": 1000, "cards": [{"cardDefId": 5, "level": 1, "progress": 3}], "wildcards": [{"rarity": 0, "amount": 1}]})");
    client.Forget();
    REQUIRE(client.LogIn());

    // Fetched once, before the upgrade. The checks below read this same object, so they would
    // notice if a new one had taken its place.
    const auto card = PlayerManager::cards.GetInst(5);
    std::string heard;
    const auto upgrade = [&] {
        // Without this, the answer to the call before would end the wait at once.
        heard.clear();
        PlayerDataMediator::UpgradeCard(
            *card, [&](const UpgradeCardResponse&) { heard = "improved"; }, [&] { heard = "refused"; });
        client.Until([&] { return !heard.empty(); });
        return heard;
    };
    client.local.Dev("fail player/upgradeCard 2");   // improved at once, and told at last: that happens once
    CHECK(upgrade() == "improved");                  // with the wildcard in place of the fourth card
    CHECK(card->level == 2);
    CHECK(card->progress == 0);
    CHECK(PlayerManager::GetWildcardCount(eRarityType::Common) == 0);
    CHECK(PlayerManager::playerData->softCurrency == 980);
    CHECK(upgrade() == "refused");
    // Now it is a refusal whose answers get lost, and it must not come out as an improvement.
    client.local.Dev("fail player/upgradeCard 3");
    CHECK(upgrade() == "refused");
    CHECK(card->level == 2);
}

TEST_CASE("a request ends when it is known what became of it") {
    struct Case {
        const char* what;
        std::vector<const char*> faults;
        // Whether the first callback has to run; otherwise the second one must.
        bool isHeard;
        // The gems that are left after the first of the two exchanges.
        int gems;
    };
    // When the attempts are used up, player/lostAnswer is asked what became of the request. Faults
    // there may delay the verdict but not change it: 90 gems are left if the server has exchanged
    // 10, and 100 if it got nothing.
    const Case cases[] = {
        {"all answers get lost", {"fail player/exchangeHardForSoft 3"}, true, 90},
        {"it never arrives", {"drop player/exchangeHardForSoft 3"}, false, 100},
        {"the server is silent for long",
         {"fail player/exchangeHardForSoft 3", "drop player/lostAnswer 5"},
         true,
         90},
        {"the server cannot tell for long",
         {"fail player/exchangeHardForSoft 3", "garbage player/lostAnswer 2", "fail player/lostAnswer 4"},
         true,
         90},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        // A new client for each case, so that neither gems nor unused faults carry over.
        PlayingClient client;
        client.Change(R"({"softCurrency": 0, "hardCurrency": 100})");
        REQUIRE(client.LogIn());
        for (const char* fault : c.faults) client.local.Dev(fault);
        std::string heard;
        const auto exchange = [&] {
            PlayerDataMediator::ExchangeHardForSoft(
                10, [&] { heard += "done "; }, [&] { heard += "failed "; });
        };
        exchange();
        // Waits for the empty queue and not for a callback, so that a second callback for the same
        // request would show up in the text.
        CHECK(client.Until([] { return KivApiServer::WaitingRequests() == 0; }));
        CHECK(heard == (c.isHeard ? "done " : "failed "));
        CHECK(PlayerManager::HardCurrency() == c.gems);
        exchange();
        CHECK(client.Until([] { return KivApiServer::WaitingRequests() == 0; }));
        // The second exchange takes just 10 more, so nothing of the first one is still to come or
        // is done twice.
        CHECK(PlayerManager::HardCurrency() == c.gems - 10);
    }
}

TEST_CASE("the balance is right though the server refuses what it has carried out already") {
    PlayingClient client;
    client.Change(R"({"softCurrency": 1000, "cards": [{"cardDefId": 5, "level": 1, "progress": 4}]})");
    REQUIRE(client.LogIn());
    client.local.Dev("fail player/upgradeCard 1");
    PlayerDataMediator::UpgradeCard(*PlayerManager::cards.GetInst(5), nullptr);
    // When no fault is left, the first attempt has reached the server and been carried out. The
    // other request has to slip in before the next attempt.
    REQUIRE(client.Until([&] { return client.local.Dev("faults").empty(); }));
    auto another = AskedBy<UpdateSeenFlagsRequest>(*PlayerManager::playerData);
    another.requestId = 1 << 20;   // the server remembers only its last answer
    // Posted directly, past the client's queue, where it would have to wait behind the upgrade.
    client.local.Post("/v1.0.4/player/updateSeenFlags", Json::Write(another));
    CHECK(client.Until([] { return KivApiServer::WaitingRequests() == 0; }));
    // The 20 coins are gone although the repeated request was refused, because the first attempt
    // did upgrade the card.
    CHECK(PlayerManager::playerData->softCurrency == 980);
}

TEST_CASE("a busy server is left in peace, and in the end has all that the player did") {
    for (const int lostAnswers : {1, 3}) {   // after the first, the next attempt is turned away
        INFO(lostAnswers);
        PlayingClient client;
        client.Change(R"({"softCurrency": 0, "hardCurrency": 100})");
        REQUIRE(client.LogIn());
        client.local.Dev("fail player/exchangeHardForSoft " + std::to_string(lostAnswers));
        bool ended = false;
        PlayerDataMediator::ExchangeHardForSoft(10, [&] { ended = true; });
        // Asked for while the exchange is still open, so this has to survive the busy time as
        // well.
        SeenFlags::SetSeenFlag(SeenFlag::JustUnlockedQuests, true, true);
        REQUIRE(client.Until([&] { return client.local.Dev("faults").empty(); }));
        client.local.Dev("condition highLoad");
        // Until adds 0.005 seconds in each round, so ten seconds need about 2000 of its 5000
        // rounds at most.
        client.Until([end = Clock::realtime + 10] { return Clock::realtime > end; });
        // Each callback writes one space here, so fewer than 10 in ten seconds shows that attempts
        // have pauses between them.
        CHECK(std::ranges::count(client.application.heard, ' ') < 10);
        // Being turned away counts as silence, not as a server that cannot tell, and the exchange
        // stays open meanwhile.
        CHECK(KivApiServer::IsSilent());
        CHECK_FALSE(KivApiServer::CannotTell());
        CHECK_FALSE(ended);

        client.local.Dev("condition none");
        CHECK(client.Until([] { return KivApiServer::WaitingRequests() == 0; }));
        CHECK(ended);
        CHECK(PlayerManager::HardCurrency() == 90);
        const auto flags = std::to_string(int64_t(SeenFlags::currentFlags));
        // Looks at the server's copy, as the client's flags would be right even if they had never
        // been sent.
        CHECK(client.local.Dev("account 1").find(R"("seenFlags":)" + flags) != std::string::npos);
    }
}

TEST_CASE("a small request that always fails is given up, and holds up no other") {
    PlayingClient client;
    // Far more than the attempts that are made, so the request cannot succeed within this test.
    client.local.Dev("drop player/updateSeenFlags 100");
    SeenFlags::SendInCurrentFlags();
    for (const int deck : {1, 2}) {
        PlayerDataMediator::SetCurrentTeam(deck);
        CHECK(client.Until([] { return KivApiServer::WaitingRequests() == 0; }));
    }
    // Four lines for both rounds together: the request is not repeated without end while decks are
    // chosen.
    CHECK(std::ranges::count(client.local.Dev("received player/updateSeenFlags"), '\n') == 4);
}

TEST_CASE("the deck chosen last is the one that fights, whatever became of the answers") {
    PlayingClient client;
    const auto choose = [](int deck) {
        // The assignment changes the client's own copy first, and its value is what the server is
        // told.
        PlayerDataMediator::SetCurrentTeam(PlayerManager::playerData->teamId = deck);
    };
    const auto arrives = [&](int deck) {
        // No deck may be on its way any more, otherwise the server's copy could still be that of
        // an earlier choice.
        REQUIRE(client.Until([] { return !PlayerDataMediator::IsSavingTeams(); }));
        return client.local.Dev("account 1").find(R"("teamId":)" + std::to_string(deck)) != std::string::npos;
    };
    client.local.Dev("fail player/setCurrentTeam 3");
    // Deck 2 is chosen first and last, with 1 between. The last choice must not be left out for
    // being equal to the first.
    for (const int deck : {2, 1, 2}) choose(deck);
    CHECK(arrives(2));
    // Two losses are made up for by the third attempt. The three losses further down use up the
    // attempts, and the choice has to arrive all the same.
    client.local.Dev("drop player/setCurrentTeam 2");
    choose(1);
    CHECK(arrives(1));
    client.local.Dev("drop player/setCurrentTeam 3");
    choose(0);
    CHECK(arrives(0));
    client.local.Dev("fail player/lostAnswer 3");   // the server cannot tell that it got nothing
    client.local.Dev("drop player/setCurrentTeam 3");
    choose(2);
    CHECK(arrives(2));
}

TEST_CASE("a deck stays as the player has it while answers about earlier ones come late") {
    PlayingClient client;
    const auto deck = PlayerManager::CurrentTeam();
    client.local.Dev("fail player/saveTeam 3");
    for (int edit = 0; edit < 3; ++edit) {
        // Each edit moves the first card to the end and sends the deck again, so answers about
        // older orders come in when the deck is already different.
        std::ranges::rotate(deck->equippedCardsDefIds, deck->equippedCardsDefIds.begin() + 1);
        PlayerDataMediator::UpdateTeamInstRequest(deck);
    }
    const std::vector<int> chosen = deck->equippedCardsDefIds;
    const auto isSent = [&] {
        // This runs in every round of Until, so it catches even a short return to an older order.
        CHECK(deck->equippedCardsDefIds == chosen);
        return !PlayerDataMediator::IsSavingTeams();
    };
    CHECK(client.Until(isSent));
    // After a new login the deck comes from the server, which shows that the last edit was stored
    // there.
    client.Forget();
    REQUIRE(client.LogIn());
    CHECK(PlayerManager::CurrentTeam()->equippedCardsDefIds == chosen);
}

TEST_CASE(
    "what the server refuses of decks and outfits is taken back, and what the player does meanwhile stays") {
    PlayingClient client;
    const auto host = SceneObject::Make("host");
    host->AddComponent<RoutineHost>();
    const auto deck = PlayerManager::CurrentTeam(), other = PlayerManager::teams.GetInst(2);
    const int hero = deck->ruvududoCardDefId, notOwned = 12, index = PlayerManager::playerData->teamId;
    const std::vector<int> before = deck->equippedCardsDefIds;
    client.local.Dev("refuse player/setCurrentTeam");
    // Four changes go out in a row: a choice that is refused, a deck with a card that the player
    // does not own, a skin, and a valid edit of another deck. The first three have to be taken
    // back, and the fourth has to stay.
    PlayerDataMediator::SetCurrentTeam(PlayerManager::playerData->teamId = 1);
    deck->equippedCardsDefIds[0] = notOwned;
    PlayerDataMediator::UpdateTeamInstRequest(deck);
    PlayerManager::UpdateCardSkinEquipInstance(Ptr<CardSkinEquip>::Make(CardSkinEquip{hero, 1}));
    PlayerDataMediator::EquipSkin(hero, 1, nullptr);
    std::ranges::rotate(other->equippedCardsDefIds, other->equippedCardsDefIds.begin() + 1);
    const std::vector<int> edited = other->equippedCardsDefIds;
    PlayerDataMediator::UpdateTeamInstRequest(other);
    // The old index is the sign that is waited for; deck and skin have to be back by then, too.
    CHECK(client.Until([&] { return PlayerManager::playerData->teamId == index; }));
    CHECK(deck->equippedCardsDefIds == before);
    CHECK(PlayerManager::GetEquippedSkinId(hero) == PlayerManager::DEFAULT_SKIN_ID);
    CHECK(other->equippedCardsDefIds == edited);

    client.local.Dev("fail player/setCurrentTeam 4");   // it has carried this out, and cannot tell
    client.local.Dev("fail player/lostAnswer 6");
    PlayerDataMediator::SetCurrentTeam(PlayerManager::playerData->teamId = 2);
    CHECK(client.Until([] { return KivApiServer::WaitingRequests() == 0; }));
    // Not knowing the outcome is no refusal, so the choice must not be taken back.
    CHECK(PlayerManager::playerData->teamId == 2);
    host->Destroy();
}

TEST_CASE("an invitation is sent once, though the first answers got lost") {
    PlayingClient client;
    const auto request = Ptr<InviteFriendRequest>::Make();
    // This is the server's own helper and not the client's login; its player is the one who gets
    // invited.
    request->playerCode = client.local.LogIn().playerData->playerCode;
    client.local.Dev("fail friends/sendInvite 2");
    std::string heard;
    KivApiServer::SendRequest<InviteFriendResponse>(
        "friends/sendInvite", request,
        [&](InviteFriendResponse& answer) { heard = answer.hasPendingRequest ? "sent before" : "sent"; });
    client.Until([&] { return !heard.empty(); });
    // If a repeated request were carried out anew, it would find the invitation of the first one
    // and report it as pending.
    CHECK(heard == "sent");
}

TEST_CASE("a setting changes in the hands of who shows it") {
    PlayingClient client;
    const auto choose = [&](int option) {
        PlayerDataMediator::SetSettingValue({Ptr<SettingsInst>::Make(3, option)});
        return client.Until([&] { return PlayerManager::GetSetting(3)->selectedIndex == option; });
    };
    REQUIRE(choose(2));
    // Held across the second change: the same object has to show 3 afterwards.
    const auto held = PlayerManager::GetSetting(3);
    REQUIRE(choose(3));
    CHECK(held->selectedIndex == 3);
}

TEST_CASE("chests: one request at a time, the others move up, and no answer frees the buttons again") {
    PlayingClient client;
    // None means that no chest request is under way, so the next one would be accepted.
    const auto idle = [] { return PlayerDataMediator::curChestServerAction == eChestServerAction::None; };
    const auto& chests = PlayerManager::playerData->chests;
    const auto first = chests.at(0), last = chests.at(1);
    const int64_t coins = PlayerManager::playerData->softCurrency;
    int answers = 0;
    client.local.Dev("fail player/openChest 3");
    PlayerDataMediator::OpenChest(first, [&] { ++answers; });
    // Comes while the first request still runs and is ignored: one answer is counted, not two, and
    // the second chest stays closed.
    PlayerDataMediator::OpenChest(last, [&] { ++answers; });
    REQUIRE(client.Until(idle));
    CHECK(answers == 1);
    CHECK(PlayerManager::playerData->softCurrency > coins);
    // The opened chest has left the list, and the other one has moved from place 1 to 0 as the
    // same object.
    CHECK(chests.at(0) == last);

    const int crowns = last->progress;
    client.local.Dev(R"(account 1 {"crownEnergy": 0, "tier": 1})");
    client.local.Dev("clock 86400");   // what comes back meanwhile counts in the match
    client.local.Dev("match 1 won 3");
    bool merged = false;
    PlayerDataMediator::CheckMatchResults(
        [&](const MatchResultsResponse& answer) { merged = answer.success; });
    REQUIRE(client.Until([&] { return merged; }));
    CHECK(PlayerManager::playerData->wins == 1);
    // The three crowns of the match go into the chest that was held all along, so its pointer is
    // still the current one.
    CHECK(last->progress == crowns + 3);
    CHECK(chests.size() == 2);   // with the match's own
}

TEST_CASE(
    "season points of a match are taken once, however often the server tells of it and answers get lost") {
    PlayingClient client;
    client.Change(R"({"crownEnergy": 9, "tier": 1})");
    const auto crowns = [&] {
        // No answer yet. After a timeout this value comes back and fails the comparison with the
        // expected crowns.
        int heard = -1;
        PlayerDataMediator::CheckMatchResults(
            [&](const MatchResultsResponse& answer) { heard = answer.crownsToSpawn; });
        client.Until([&] { return heard != -1; });
        return heard;
    };
    client.local.Dev("match 1 lost 1");
    client.local.Dev("clock 86400");   // the answer is one that the server remembers
    client.local.Dev("fail player/checkMatchResults 3");
    CHECK(crowns() == 1);
    const PlayerClientData& player = *PlayerManager::playerData;
    const int points = player.spEarned;
    CHECK(points > 0);
    // The same match is told of again: its crown is reported as before, but the points stay as
    // they are.
    CHECK(crowns() == 1);
    CHECK(player.spEarned == points);
    CHECK(player.lostPreviousMatch);
    // A new match counts again, so the points are not just frozen after the first one, and the win
    // clears the mark of the defeat.
    client.local.Dev("match 1 won 2");
    CHECK(crowns() == 2);
    CHECK(player.spEarned > points);
    CHECK_FALSE(player.lostPreviousMatch);
}

TEST_CASE("results are expected of the server that has the match: on another one somebody else may have the "
          "number") {
    PlayingClient client;
    PlayerDataMediator::ExpectResults();
    CHECK(PlayerDataMediator::ExpectsResults());
    // The expectation belongs to the server that was set when it was noted, so with another
    // address it no longer holds.
    Settings::Set("server", "http://127.0.0.1:1");
    CHECK_FALSE(PlayerDataMediator::ExpectsResults());
    Settings::Set("server", "");
}

TEST_CASE("chests can be unlocked, rushed for gems, and given up when they have no place") {
    PlayingClient client;
    client.Change(
        R"({"hardCurrency": 1000, "chests": [{"id": 1, "chestDefId": 1, "goal": 5}, {"id": 2, "chestDefId": 1},
        {"id": 3, "chestDefId": 1}, {"id": 4, "chestDefId": 1}, {"id": 5, "chestDefId": 1}]})");
    const auto held = [&] {
        // Waits for the running request first, so that the chests are counted after its answer.
        client.Until([] { return PlayerDataMediator::curChestServerAction == eChestServerAction::None; });
        return PlayerManager::playerData->chests.size();
    };
    // Unlocking keeps all five chests, as it only starts one.
    PlayerDataMediator::UnlockChest(PlayerManager::GetChest(1), nullptr);
    CHECK(held() == 5);
    // Rushing chest 1 costs gems and uses it up, which leaves 2, 3, 4 and 5.
    PlayerDataMediator::RushChest(PlayerManager::GetChest(1));
    CHECK(held() == 4);
    CHECK(PlayerManager::HardCurrency() < 1000);
    // Three chests have a place, so of the remaining four only the last, number 5, is given up.
    PlayerDataMediator::AbandonExtraChests();
    CHECK(held() == 3);
    CHECK_FALSE(PlayerManager::GetChest(5));
}

TEST_CASE("letters beyond ASCII reach the server as question marks, one each") {
    PlayingClient client;
    bool ended = false;
    PlayerDataMediator::ChangeName(
        "Zoë 星", [&](auto&) { ended = true; }, [&] { ended = true; });
    REQUIRE(client.Until([&] { return ended; }));
    // In UTF-8 the two letters take two and three bytes. Replaced byte by byte, they would become
    // five question marks instead of two.
    CHECK(client.local.Dev("received player/changeName").find(R"("newName":"Zo? ?")") != std::string::npos);
}

TEST_CASE("an arena is announced once, when a match leads there") {
    PlayingClient client;
    std::string announced;
    for (int match = 0; match < 4; ++match) {
        PlayerDataMediator::ExpectResults();
        client.local.Dev("match 1 won 0");
        REQUIRE(client.LogIn());   // who has closed the game before the results hears of the arena here
        bool answered = false;
        // Cleared after the login, so that a 1 in the text can come only from the results of this
        // match.
        PlayerManager::persistentDeviceData->showUnlockedTier = false;
        PlayerDataMediator::CheckMatchResults([&](const MatchResultsResponse&) { answered = true; });
        REQUIRE(client.Until([&] { return answered; }));
        announced += PlayerManager::persistentDeviceData->showUnlockedTier ? '1' : '0';
    }
    // One digit for each match: the third win leads to the arena, and the fourth does not announce
    // it again.
    CHECK(announced == "0010");   // three won battles of training
    CHECK(PlayerManager::SocialAvailable());
}

TEST_CASE("profiles are shown one at a time, and the link to Facebook is made and ended") {
    PlayingClient client;
    int found = 0;
    const auto view = [&](uint32_t id) {
        // A profile adds 1 and a missing one adds 100, so the sum tells which answers came.
        PlayerDataMediator::ViewPlayerProfile(
            id, [&](const Ptr<PlayerProfileData>& profile) { found += profile ? 1 : 100; });
    };
    view(1);
    // Ignored while the first view runs. With the unknown player 99 the sum is 1 + 100 = 101; a
    // second profile would make it 102.
    view(1);
    client.Until([&] { return found != 0; });
    view(99);
    client.Until([&] { return found > 1; });
    CHECK(found == 101);

    int ended = 0;
    const auto toggle = [&](const std::string& facebookId) {
        Settings::Set("social", facebookId);
        const int before = ended;
        PlayerManager::ToggleFacebook([&] { ++ended; });
        PlayerManager::ToggleFacebook([&] { ended += 100; });   // nothing while the first one runs
        client.Until([&] { return ended > before; });
        return PlayerManager::FacebookLinked();
    };
    // The same call makes the link and ends it, so the answers alternate. The third one makes it
    // again, although three answers get lost.
    CHECK(toggle("f1"));
    CHECK_FALSE(toggle("f1"));
    client.local.Dev("fail player/linkFacebookAccount 3");
    CHECK(toggle("f1"));
    // Three toggles add 1 each. Had one of the calls made meanwhile been carried out, there would
    // be 100 more.
    CHECK(ended == 3);
}

TEST_CASE("a season's points become levels, and their rewards are collected once") {
    PlayingClient client;
    client.Change(
        R"({"hardCurrency": 1000, "seasonInst": {"valid": true, "seasonId": 1, "seasonPassId": -1}})");
    // The season was changed on the server only, so the client starts anew and gets it with the
    // login.
    client.Forget();
    REQUIRE(client.LogIn());
    int answers = 0;
    PlayerDataMediator::PurchaseSeasonTierUp(PlayerManager::playerData->seasonInst->seasonId,
                                             [&](auto&) { ++answers; });
    REQUIRE(client.Until([&] { return answers == 1; }));
    CHECK(PlayerManager::playerData->seasonInst->HasPendingRewards());
    std::string collected;
    const auto collect = [&](const CollectPendingSeasonRewardsResponse& answer) {
        collected += answer.noRewards ? "nothing " : "rewards ";
    };
    PlayerDataMediator::CollectPendingSeasonRewards(collect);
    // Asked for before the first answer is there. It is answered as well, but the rewards are
    // already taken.
    PlayerDataMediator::CollectPendingSeasonRewards(collect);
    // Both words have 8 characters with their space, so more than 15 means that both answers have
    // come.
    client.Until([&] { return collected.size() > 15; });
    CHECK(collected == "rewards nothing ");
    CHECK_FALSE(PlayerManager::playerData->seasonInst->HasPendingRewards());
}

TEST_CASE("each system has the server confirm what its store reports as bought") {
    PlayingClient client;
    KivPlatform& desktop = KivPlatform::Instance();
    // These two share the session of the desktop login, so no login of their own is needed.
    KivAndroidPlatform android;
    KivIOSPlatform iphone;
    struct Case {
        KivPlatform& platform;
        const char *operation, *receipt, *sent;
    };
    // Each platform has its own operation and fields. Android's payload is JSON within a string,
    // and its parts are sent as separate fields; on the desktop and on iOS the payload goes out as
    // it is.
    const Case cases[] = {
        {desktop, "editor/verifyPurchase", R"({"Store": "any", "Payload": "p"})",
         R"("identifier":"gems","scheduleType":1,"scheduleId":2,"limitedStoreId":-1,"limitedStoreItemId":-1,"payload":"p"})"},
        {android, "android/verifyPurchase", R"({"Payload": "{\"json\": \"{}\", \"signature\": \"s\"}"})",
         R"("pId":1,"json":"{}","signature":"s","scheduleType":1,)"},
        {iphone, "ios/verifyPurchase", R"({"TransacitonID": "7", "Payload": "p"})",
         R"("pId":1,"payload":"p","scheduleType":1,)"},
        {iphone, "ios/verifyPurchase", "", ""},   // the store has reported nothing
    };
    for (const Case& c : cases) {
        INFO(std::string(c.receipt));
        bool isEnded = false;
        c.platform.VerifyReceipt(
            {.product = "gems", .scheduleType = 1, .scheduleId = 2}, c.receipt,
            [&](const Ptr<PurchaseResult>& result) { isEnded = !result || !result->success; });
        // The flag is set only by a missing or unsuccessful result. A purchase reported as
        // successful would leave it false, and the wait would time out.
        CHECK(client.Until([&] { return isEnded; }));
        // Compares only a part of what the server received, so fields such as the request's id do
        // not matter.
        CHECK(client.local.Dev(std::string("received ") + c.operation).find(c.sent) != std::string::npos);
    }
}
