/*
 * Feeds server answers, written as JSON, to the static account state and checks what it keeps,
 * replaces, marks as new or announces. Most cases build a ReceivedAccount, which fills
 * PlayerManager, then send later answers through PlayerManager or UnseenRewards and read the
 * shared data back. The cases about card screens and profiles load definitions first, since costs
 * and attributes come from there and not from the account. As the state is static, one account has
 * to be gone before the next is made, and a case that adds handlers removes them itself.
 */
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/UnseenRewards.hpp"
#include "account/records/FriendRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Json.hpp"
#include "tests/definitions/LoadedDefinitions.hpp"
#include <doctest/doctest.h>

// An account that the server has sent.
struct ReceivedAccount {
    explicit ReceivedAccount(const std::string& json) {
        PlayerManager::Initialize(Json::Make<PlayerClientData>(json));
    }
    // Runs also when a REQUIRE ends the case early, so the next case does not start with this
    // account's data.
    ~ReceivedAccount() { PlayerManager::StaticCleanup(); }
};

TEST_CASE("a season's challenges are announced when they are complete, and marked when they are new") {
    const ReceivedAccount account(R"({"seasonInst": {"valid": true, "seasonId": 7, "level": 2,
                              "challenges": [{"schemaId": 1, "progress": 4, "goal": 5}, {"schemaId": 2, "goal": 1}]}})");
    // Static because a lambda that becomes a plain function pointer cannot capture. It outlives
    // the case, hence the separate reset to 0.
    static int completed;
    completed = 0;
    void (*count)(const Ptr<SeasonChallengeInst>&) = [](const Ptr<SeasonChallengeInst>& challenge) {
        // Sums ids instead of counting calls, so the total also tells which challenge was
        // announced: 1 twice would give 2, and 3 by mistake at least 3.
        completed += challenge->schemaId;
    };
    PlayerManager::SeasonChallengeCompleted.Add(count);
    PlayerSeasonInst& season = *PlayerManager::playerData->seasonInst;
    // Keeps the challenge itself, to show below that a merge updates it in place and does not put
    // another object there.
    const auto held = season.challenges[0];

    const auto merge = [&](const char* json) { OverwriteInst(season, *Json::Make<PlayerSeasonInst>(json)); };
    merge(R"({"seasonId": 8, "challenges": [{"schemaId": 9}]})");   // not valid
    CHECK(season.seasonId == 7);
    const char* answer = R"({"valid": true, "seasonId": 7, "level": 3,
                             "challenges": [{"schemaId": 1, "progress": 5, "goal": 5}, {"schemaId": 3, "goal": 1}]})";
    // The first merge takes challenge 1 from 4 to 5 of 5 and announces it. The second finds it
    // complete already and must stay silent, as the server may repeat an answer.
    merge(answer);
    merge(answer);
    PlayerManager::SeasonChallengeCompleted.Remove(count);
    CHECK(season.level == 3);
    CHECK(held->progress == 5);
    CHECK(completed == 1);
    // Ids 1, 2 and 3: the answer does not mention 2, which is kept all the same, and 3 is appended
    // and marked as new.
    CHECK(season.challenges.size() == 3);
    CHECK(season.challenges[2]->IsNew());
    CHECK_FALSE(held->IsNew());
}

TEST_CASE("a chest keeps its slot, and a new one takes the lowest that is free") {
    const ReceivedAccount account(R"({"chests": [{"id": 1}, {"id": 2}, {"id": 3}, {"id": 4}, {"id": 5}]})");
    Ptr<ChestInst> extra;
    // There are three slots for five chests: 1, 2 and 3 fill them in order, and the first one left
    // over is handed out through the argument.
    REQUIRE(PlayerManager::TooManyChests(extra));
    CHECK(extra->id == 4);
    CHECK(extra->clientSideSlotIndex == ChestInst::NO_SLOT);

    // Chest 2 is gone, so its slot 1 is free and goes to chest 6. Chest 3 stays in slot 2 although
    // it is now second in the list.
    PlayerManager::SetChests(
        Json::Make<PlayerClientData>(R"({"chests": [{"id": 1}, {"id": 3}, {"id": 6}]})")->chests);
    std::vector<int64_t> bySlot;
    for (int slot = 0; slot < PlayerManager::MAX_CHEST_SLOTS; ++slot)
        bySlot.push_back(PlayerManager::GetChestBySlotIndex(slot)->id);
    CHECK(bySlot == std::vector<int64_t>{1, 6, 3});
    CHECK_FALSE(PlayerManager::TooManyChests(extra));
}

TEST_CASE("who shows a balance hears of every change, of coins before gems") {
    const ReceivedAccount account("{}");
    static std::string heard;
    heard.clear();
    void (*soft)() = [] { heard += std::to_string(PlayerManager::SoftCurrency()) + " coins, "; };
    void (*hard)() = [] { heard += std::to_string(PlayerManager::HardCurrency()) + " gems, "; };
    PlayerManager::SoftCurrencyChanged.Add(soft);
    PlayerManager::HardCurrencyChanged.Add(hard);
    // One call sets both balances but tells two events, coins first. The calls after it change one
    // balance each, and only that one's event is told: 5 + 2 gems, then 50 - 20 coins.
    PlayerManager::SetSoftAndHardCurrencyFromServer(50, 5);
    PlayerManager::ModifyHardCurrency(2);
    PlayerManager::ModifySoftCurrency(-20);
    PlayerManager::SoftCurrencyChanged.Remove(soft);
    PlayerManager::HardCurrencyChanged.Remove(hard);
    CHECK(heard == "50 coins, 5 gems, 7 gems, 30 coins, ");
}

TEST_CASE("an offer that comes again has its new packages, and is not announced again") {
    const ReceivedAccount account(
        R"({"scheduledOfferData": [{"scheduleId": 1, "data": "{\"packageTier\": 1}"}]})");
    // The offer object is held across the update, so the checks below also prove that it is
    // changed in place.
    const auto held = PlayerManager::playerData->scheduledOfferData[0];
    CHECK(held->HeroOfferData()->packageTier == 1);
    // The packages are JSON inside a JSON string. They have been read once by now, so the new
    // string must replace what was read from the old one.
    PlayerManager::UpdatePlayerScheduledOffers({Json::Make<PlayerScheduledOfferData>(
        R"({"scheduleId": 1, "showHeroEventOffer": true, "data": "{\"packageTier\": 2}"})")});
    CHECK(held->HeroOfferData()->packageTier == 2);
    // The update asks for the offer to be shown, but schedule 1 is known already, so the flag
    // stays off.
    CHECK_FALSE(held->showHeroEventOffer);
}

TEST_CASE("rewards: what is new is marked, and another season's points are left alone") {
    const ReceivedAccount account(
        R"({"newFtueStep": 6, "softCurrency": 5, "cards": [{"cardDefId": 1, "level": 1}],
                              "ownedProfileIconIds": [1, 2], "seasonInst": {"valid": true, "seasonId": 8, "sp": 3}})");
    const auto give = [](const char* json) {
        // Rewards are queued first and take effect when the queue is processed.
        UnseenRewards::Add({Json::Make<RewardData>(json)});
        UnseenRewards::Process();
    };
    give(R"({"serverSoftCurrencyBalance": 99})");   // not valid
    CHECK(PlayerManager::playerData->softCurrency == 5);
    // Card 1 is owned, so it only gets its progress; card 2 and skin 3 are new and get marked on
    // the device. The season is 7 while the account is in 8, so its 100 points must not replace
    // the 3.
    give(
        R"({"valid": true, "serverSoftCurrencyBalance": 50, "updatedCards": [{"cardDefId": 1, "level": 1, "progress": 4}, {"cardDefId": 2, "level": 1}],
             "skins": [{"defId": 3}], "profileIcons": [4, 5], "seasonInst": {"valid": true, "seasonId": 7, "sp": 100}})");
    const DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    CHECK(PlayerManager::playerData->softCurrency == 50);
    CHECK(PlayerManager::cards.GetInst(1)->progress == 4);
    CHECK(device.cards == std::vector{2});
    CHECK(device.skins == std::vector{3});
    CHECK_FALSE(PlayerManager::HasProfileIcon(4));   // as many as before: an old answer
    CHECK(PlayerManager::playerData->seasonInst->sp == 3);
}

TEST_CASE("a chest that is opened late does not bring back the balance of then") {
    const ReceivedAccount account(R"({"newFtueStep": 6, "softCurrency": 5})");
    const auto won = Json::Make<RewardData>(
        R"({"valid": true, "serverSoftCurrencyBalance": 50, "chestRewards": [{"rewardData":
            {"valid": true, "serverSoftCurrencyBalance": 50, "updatedCards": [{"cardDefId": 2, "level": 1}]}}]})");
    UnseenRewards::Add({won});
    // Handles the outer reward only. Card 2 lies in the chest's own reward data, so it is not
    // owned yet.
    PlayerManager::ProcessRewardData(*won);
    CHECK_FALSE(PlayerManager::IsCardOwned(2));
    // A newer balance from the server also hands out what still waits in the queue: card 2 is
    // owned right after it, before its chest is opened.
    PlayerManager::SetSoftCurrencyFromServer(80);   // a purchase meanwhile
    CHECK(PlayerManager::IsCardOwned(2));
    // Opening the chest handles the same reward again. Its balance of 50 is older than the 80 and
    // must not come back.
    PlayerManager::ProcessRewardData(*won->chestRewards[0]->rewardData);
    CHECK(PlayerManager::playerData->softCurrency == 80);
}

TEST_CASE("friends and requests that this device did not know are marked, and it forgets who is gone") {
    const ReceivedAccount account(
        R"({"friendData": {"friends": [{"id": 1}, {"id": 2}], "invites": [{"id": 3, "name": "Ada"}]}})");
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    CHECK(device.hasNewFriends);
    CHECK(device.hasNewRequests);
    // Cleared by hand, so that the next check can tell whether the update sets it again.
    device.hasNewFriends = false;
    // The list now holds friend 2 alone, whom the device knows: nothing is marked, and friend 1
    // leaves the cache.
    PlayerManager::UpdateFriends({PlayerManager::GetFriendDataForPlayer(2)});
    CHECK_FALSE(device.hasNewFriends);
    CHECK(device.cachedFriends == std::vector{2u});
    // The invite becomes a friend at once and takes its name along, without another answer from
    // the server.
    PlayerManager::AcceptInviteFromPlayer(3);
    CHECK(PlayerManager::GetFriendName(3) == "Ada");
    CHECK(PlayerManager::playerData->friendData->invites.empty());
}

TEST_CASE("what card screens ask") {
    const LoadedDefinitions definitions{
        {"CardDataFile",
         R"({"cardDefs": [{"id": 1, "cardType": "Hero", "rarity": "Heroic"}, {"id": 5, "cardType": "Troop", "manaCost": 3},
                                          {"id": 6, "cardType": "Spell", "manaCost": 6}, {"id": 7, "cardType": "Troop", "manaCost": 1}]})"},
        {"UnitProgressionsFile", R"({"levelProgressions": [
            {"level": 1, "rarityProgressions": [{}, {}, {}, {}, {}]},
            {"level": 2, "rarityProgressions": [{"amount": 10, "cost": 50}, {}, {}, {}, {"amount": 99}]}]})"},
    };
    const ReceivedAccount account(
        R"({"newFtueStep": 6, "softCurrency": 50, "wildcards": [{"rarity": 0, "amount": 2}],
                              "cards": [{"cardDefId": 1, "level": 1}, {"cardDefId": 5, "level": 1, "progress": 8}, {"cardDefId": 6, "level": 2, "progress": 80}],
                              "teams": [{"ruvududoCardDefId": 1, "equippedCardsDefIds": [6, 5, -1, 7]}]})");
    const auto info = [](int id, bool checkWildcards) {
        return PlayerManager::GetCardInfo(*KivDefinition::LookupDefinition<CardDef>(id), checkWildcards);
    };
    // Level 2 needs 10 cards and 50 coins. Card 5 has 8, so it takes the 2 wildcards to get there.
    CHECK_FALSE(info(5, false).canUpgrade);
    CHECK(info(5, true).canUpgrade);
    // No level 3 is defined, so a progress of 80 does not help card 6.
    CHECK(info(6, true).isMaxed);
    CHECK(info(7, true).isEquipped);
    CHECK_FALSE(info(7, true).isOwned);
    // Card 6 is at its highest level and card 7 is not owned, which leaves 5. With 49 coins, one
    // too few, no card is left.
    CHECK(PlayerManager::GetUpgradableCardForCurrentTeam(true)->cardDefId == 5);
    PlayerManager::SetSoftCurrencyFromServer(49);
    CHECK_FALSE(PlayerManager::GetUpgradableCardForCurrentTeam(true));
    // (6 + 3 + 0 + 1) / 4 = 2.5, where -1 stands for the empty place and costs 0.
    CHECK(PlayerManager::GetTeamStats().avgManaCost == 2.5f);        // the empty place counts
    // Card 7 stands in for card 6, so it counts twice: (1 + 3 + 0 + 1) / 4 = 1.25.
    CHECK(PlayerManager::GetTeamStats(7, 6).avgManaCost == 1.25f);   // one card in another's place
    CHECK(PlayerManager::cards.GetInst(5)->NextLevelIsMax());
    PlayerManager::CurrentTeam()->UpdateTeams({7, -1});
    CHECK_FALSE(info(6, true).isEquipped);
    PlayerManager::DeleteTeam(Ptr<TeamInst>::Make());   // by its index
    CHECK_FALSE(info(7, true).isEquipped);
}

TEST_CASE("what a profile asks") {
    const LoadedDefinitions definitions{
        {"CardDataFile", R"({"cardDefs": [{"id": 1, "cardType": "Hero", "typeDefId": 4}]})"},
        {"RuvududoDataFile",
         R"({"heroes": [{"id": 4, "attributes": [{"attribute": "Health", "baseValue": 100, "growthValue": 10}]}]})"},
    };
    const ReceivedAccount account(
        R"({"newFtueStep": 6, "wins": 1, "losses": 1, "cards": [{"cardDefId": 1, "level": 3}],
                              "teams": [{"ruvududoCardDefId": 1}]})");
    // Card 1 leads by its typeDefId to hero 4, and the level comes from the owned card: 100 + (3 -
    // 1) * 10 = 120. The maximum of 190 is the value at level 10.
    CHECK(PlayerManager::GetCurrentRuvududoAttribVal(Attrib::Health) == 120);
    CHECK(PlayerManager::GetCurrentRuvududoMaxAttribVal(Attrib::Health) == 190);
    CHECK(PlayerManager::GetRuvududoAttribVal(Attrib::Health, 5, 1) == 0);
    CHECK(PlayerManager::PlayerProfileIcon() == "Icon_21");   // for one without a definition
    CHECK_FALSE(PlayerManager::CanShowBountys());

    CHECK(PlayerManager::WinRatioString() == "50%");
    // A draw counts as a game played: 1 of 3 is 33.3%.
    PlayerManager::playerData->draws = 1;
    CHECK(PlayerManager::WinRatioString() == "33.3%");
    // The profile data rounds to whole percents, unlike the string above: 2 of 3 gives 67%.
    CHECK(PlayerProfileData{.wins = 2, .losses = 1}.WinPercent() == "67%");

    // The caller gets an object of its own, so a change to it does not show in the next
    // GetSetting.
    const auto setting = PlayerManager::GetSetting(0);   // never chosen, so not kept
    setting->SetToggle(true);
    CHECK(setting->GetToggle());
    CHECK_FALSE(PlayerManager::GetSetting(0)->GetToggle());
}

TEST_CASE("a news notification outlives a login, at which no news is known yet") {
    const ReceivedAccount account("{}");
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    DefManager::initialized = false;
    device.persistentNews = {Ptr<PersistentNewsNotif>::Make()};
    // Adding a card also drops news notifications that have no matching news. Without definitions
    // that cannot be told, so the notification has to stay; once they are loaded and hold no news,
    // it goes.
    device.AddNewCard(1);
    CHECK(device.persistentNews.size() == 1);
    LoadJSONDefs({});
    device.AddNewCard(2);
    CHECK(device.persistentNews.empty());
}

TEST_CASE("several tips count as seen when all of them are") {
    // The flags are static and not part of an account, so the case clears them itself.
    SeenFlags::currentFlags = SeenFlag::None;
    SeenFlags::SetSeenFlag(SeenFlag::FirstTimeSeeingRuvududo_1, true, false);
    CHECK(SeenFlags::HasSeen(SeenFlag::FirstTimeSeeingRuvududo_1));
    CHECK_FALSE(
        SeenFlags::HasSeen(SeenFlag::FirstTimeSeeingRuvududo_1 | SeenFlag::FirstTimeSeeingRuvududo_3));
}
