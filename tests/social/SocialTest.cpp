/*
 * Sends small inputs through the link reader, the deck parser and the friend list and checks the
 * answers. Link tests go the whole way from an address through LinkActivation to DeepLink, so
 * building, enciphering and reading must agree. The friend test fills the static
 * PlayerManager::playerData that FriendStore consults, and must clear it again.
 */
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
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
    // A second = inside a value does no harm. An unknown number, letters after the digit, a
    // missing type and a repeated one each give None.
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
    // Seven ids, an empty ninth behind the last semicolon, the unknown 999 and the letter x each
    // refuse the whole deck.
    for (const char* ids :
         {"0;5;26;6;7;41;46", "0;5;26;6;7;41;46;43;", "0;5;26;6;7;41;999;43", "0;5;26;6;7;41;x;43"})
        CHECK_FALSE(deckOf(ids));
}

TEST_CASE("friends who wait stand above those who are there, and a used challenge does not come back") {
    PlayerManager::playerData = Ptr<PlayerClientData>::Make();
    FriendListPingData& ping = *PlayerManager::playerData->friendPingData;
    for (const uint32_t id : {2, 3})
        ping.presenceInfo.push_back(Ptr<FriendPresenceData>::Make(FriendPresenceData{id, true}));
    const auto challenge = Ptr<FriendChallengeData>::Make(FriendChallengeData{.id = 30, .challengerId = 3});
    ping.challenges = {challenge};
    PlayerManager::playerData->friendData->friends = {Ptr<FriendData>::Make(FriendData{.id = 3})};
    FriendStore store;
    const FriendData away{.id = 1, .name = "Ada"}, there{.id = 2, .name = "ben"},
        waiting{.id = 3, .name = "Cy"};
    // Both are present, so the challenge from 3 decides. Next, presence outweighs the name, as Ada
    // would come before ben.
    CHECK(store.SortFriends(waiting, there));
    CHECK(store.SortFriends(there, away));
    CHECK(FriendStore::SortRequests(there, waiting));

    store.DeleteChallenge(*challenge);
    CHECK_FALSE(store.HasChallengeFromPlayer(3));
    // The list still holds this same object, so a deleted challenge is remembered by its id, and a
    // new id counts as a new challenge.
    challenge->id = 31;   // asks again
    CHECK(store.HasChallengeFromPlayer(3));
    PlayerManager::playerData->friendData->friends.clear();
    CHECK_FALSE(store.HasChallengeFromPlayer(3));
    // The data is static and would otherwise reach the next test.
    PlayerManager::StaticCleanup();
}
