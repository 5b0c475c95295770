#include "app/DeepLink.hpp"
#include "core/StringCipher.hpp"
#include "engine/device/Services.hpp"
#include "hub/App.hpp"
#include "screens/social/FriendStore.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include <doctest/doctest.h>

static DeepLink Opened(const std::string& address) { return DeepLink::Read(LinkActivation::Read(address)); }

TEST_CASE("a link counts only when all of it makes sense") {
    using enum eDeepLinkType;
    CHECK(
        Opened(App::GetDeepLinkUrl("friends.php", Friend, "friendCode=AB", "")).parameters.at("friendCode") ==
        "AB");
    CHECK(Opened("https://morvane.example/").type == None);
    CHECK(Opened("https://morvane.example/?q=not-enciphered").type == None);
    const std::pair<const char*, eDeepLinkType> cases[] = {
        {"type=1&name=a=b", Deck}, {"type=2", Friend}, {"type=3", None},        {"type=0", None},
        {"type=1x", None},         {"name=Ada", None}, {"type=2&type=2", None},
    };
    for (const auto& [plain, type] : cases) {
        const std::string text = plain;
        CAPTURE(text);
        CHECK(Opened("https://morvane.example/?q=" + EncryptString(plain)).type == type);
    }
}

TEST_CASE("a deck link has the hero first and the castle last") {
    const PackedDefinitions definitions;
    const auto deckOf = [](const std::string& ids) {
        return Opened(App::GetDeepLinkUrl("copydeck.php", eDeepLinkType::Deck, "deck=" + ids, "deck=x"))
            .Deck();
    };
    const auto deck = deckOf("0;5;26;6;7;41;46;43");
    REQUIRE(deck);
    CHECK(deck->equippedCardsDefIds == std::vector{5, 26, 6, 7, 41, 46});
    CHECK(deck->engineCardDefId == 43);
    for (const char* ids :
         {"0;5;26;6;7;41;46", "0;5;26;6;7;41;46;43;", "0;5;26;6;7;41;999;43", "0;5;26;6;7;41;x;43"})
        CHECK_FALSE(deckOf(ids));
}

TEST_CASE("a ping is the whole truth, and a used challenge does not come back") {
    const auto online = [](uint32_t id) {
        return Ptr<FriendPresenceData>::Make(FriendPresenceData{id, true});
    };
    const auto from = [](uint32_t challenger, uint32_t id) {
        return Ptr<FriendChallengeData>::Make(FriendChallengeData{.id = id, .challengerId = challenger});
    };
    FriendStore store;
    store.UpdatePresenceData({online(1)}, true);
    store.UpdatePresenceData({online(2)}, false);
    CHECK(store.IsPlayerOnline(1));
    store.UpdatePresenceData({online(2), online(3)}, true);
    CHECK_FALSE(store.IsPlayerOnline(1));

    CHECK(store.UpdateChallenges({from(2, 20), from(3, 30)}, true).newChallengers.size() == 2);
    CHECK(store.UpdateChallenges({from(3, 30)}, true).newChallengers.empty());
    CHECK_FALSE(store.HasChallengeFromPlayer(2));
    const FriendData away{.id = 1, .name = "Ada"}, there{.id = 2, .name = "ben"},
        waiting{.id = 3, .name = "Cy"};
    CHECK(store.SortFriends(waiting, there));
    CHECK(store.SortFriends(there, away));
    CHECK(FriendStore::SortRequests(there, waiting));

    store.DeleteChallenge(30);
    CHECK_FALSE(store.UpdateChallenges({from(3, 30)}, true).any);
    CHECK(store.UpdateChallenges({from(3, 31)}, true).any);
    CHECK(store.UpdateChallenges({from(3, 32)}, true).newChallengers.size() == 1);
}
