/*
 * Plays a client against a LocalServer and checks what becomes of its account: login, settings,
 * decks, links to a games service and saving on a full disk. Most tests log in, build a request
 * from the returned player with AskedBy, send it with Ask and look at the answer. Dev reads or
 * changes the stored account directly, and "account 1" is the first one made on that server. Each
 * LocalServer has accounts of its own, so a test does not see those of another.
 */
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "definitions/SettingType.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Files.hpp"
#include "tests/server/LocalServer.hpp"
#include <csignal>
#include <doctest/doctest.h>
#include <set>
#include <sys/resource.h>

TEST_CASE("an account is found again by its device, also after the server has started anew") {
    LocalServer local;
    const LoadPlayerResponse first = local.LogIn();
    CHECK(first.newAccountData.isNew);
    // A login without a guid makes another account each time.
    CHECK(local.LogIn().playerData->id != first.playerData->id);

    auto settings = AskedBy<SaveSettingsRequestData>(*first.playerData);
    settings.language = eKivLocLanguage::Korean;
    CHECK(local.Ask<BaseServerResponse>("player/saveSettings", Json::Write(settings)).success);
    // The same request is sent again after the restart, so the session itself must have been
    // stored and not just the account.
    local.Restart();
    settings.soundEnabled = true;   // the session goes on
    CHECK(local.Ask<BaseServerResponse>("player/saveSettings", Json::Write(settings)).success);
    CHECK(local.Dev("account 1").find(R"("soundEnabled":true)") != std::string::npos);
    local.Dev(R"(account 1 {"facebookData": {"guid": "identity"}})");
    CHECK(local.Dev("account 1").find("identity") == std::string::npos);

    // Logging in by guid finds the first account, although a second one has been made since.
    const LoadPlayerResponse again = local.LogIn(first.newAccountData.guid);
    CHECK(!again.newAccountData.isNew);
    CHECK(again.playerData->id == first.playerData->id);
    CHECK(again.playerData->settings->language == eKivLocLanguage::Japanese);

    const auto old = local.Ask<SpecialCaseServerResponse>("player/saveSettings", Json::Write(settings));
    CHECK(old.invalidSession);   // the new login has ended it
}

TEST_CASE("a player who visits another server has an account on each, with one identity") {
    LocalServer home, away;
    away.LogIn();   // so that the accounts' numbers differ
    // first is complete before visit is initialized, so its guid can be used in the same
    // declaration.
    const LoadPlayerResponse first = home.LogIn(), visit = away.LogIn(first.newAccountData.guid);
    // To the other server the guid is unknown. It makes a new account but keeps the given guid, so
    // the same one works on both.
    CHECK(visit.newAccountData.isNew);
    CHECK(visit.newAccountData.guid == first.newAccountData.guid);
    CHECK(away.LogIn(first.newAccountData.guid).playerData->id == visit.playerData->id);
    CHECK(home.LogIn(first.newAccountData.guid).playerData->id == first.playerData->id);
    // A text that is no guid is not taken over as one: the answer carries a guid of the usual
    // length.
    CHECK(home.LogIn("' OR 1").newAccountData.guid.size() == first.newAccountData.guid.size());
}

TEST_CASE("an account keeps only settings that there are") {
    LocalServer local;
    auto request = AskedBy<SetSettingValueRequest>(*local.LogIn().playerData);
    constexpr int RETALIATE = int(eSettingType::AutoRetaliate);
    // Only the first pair is valid. The next two choose an option that the setting does not have,
    // and the last names a setting that does not exist.
    for (const auto& [id, choice] : {std::pair(RETALIATE, 0), {RETALIATE, 2}, {RETALIATE, -1}, {40000, 0}})
        request.settings.push_back(Ptr<SettingsInst>::Make(id, choice));
    const auto answer = local.Ask<SetSettingValueResponse>("player/setSettingValue", Json::Write(request));
    CHECK(answer.settings.size() == 1);
    CHECK(local.Dev("account 1").find(R"("settingInsts":[{"settingId":1,"selectedIndex":0}])") !=
          std::string::npos);
}

// No file that this program writes grows beyond so many bytes.
struct FullDisk {
    explicit FullDisk(uintmax_t bytes) {
        // By default the signal for passing the limit ends the process. Ignored, it lets the write
        // fail with an error that the server can handle. It stays ignored after the destructor.
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit is lowered. The hard one stays, or the destructor could not raise
        // the limit again without privileges.
        const rlimit now{bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &now);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
    rlimit before{};
};

TEST_CASE("on a full disk the server says that it keeps nothing, and still answers who only asks") {
    LocalServer local;
    const PlayerClientData player = *local.LogIn().playerData;
    auto request = AskedBy<SetCurrentTeamRequest>(player);
    request.teamIndex = 1;
    // Sends the same request each time, so that its outcome depends on the disk alone.
    const auto choose = [&] {
        return local.Ask<SpecialCaseServerResponse>("player/setCurrentTeam", Json::Write(request));
    };
    // Reads the team from the stored account and not from the answer, which shows what has really
    // been kept.
    const auto choice = [&] { return Json::Make<PlayerClientData>(local.Dev("account 1"))->teamId; };
    const std::string question = Json::Write(AskedBy<AuthenticatedServerRequest>(player));
    CHECK(local.Ask<BaseServerResponse>("friends/ping", question).success);
    {
        // The limit is the present size of the write-ahead log, so nothing more can be appended to
        // it. The inner block ends the limit before the last attempt.
        const FullDisk full(std::filesystem::file_size(local.folder / "data/accounts.db-wal"));
        CHECK(choose().message == "ui_server_cannot_save");
        // The refused choice must not linger in memory either: the account still shows the old
        // team.
        CHECK(choice() == 0);
        local.Dev("clock 60");
        CHECK(local.Ask<BaseServerResponse>("friends/ping", question).success);
    }
    CHECK_FALSE(choose().error);
    CHECK(choice() == 1);
}

TEST_CASE("the dragon keeps its level in accounts from before it changed its number") {
    LocalServer local;
    local.LogIn();
    // The account has 21 and 32 in one team, so the change of numbers has to swap them: [21, 5,
    // 32] becomes [32, 5, 21]. Replacing one after the other would make both the same.
    local.Dev(
        R"(account 1 {"cards": [{"cardDefId": 21, "level": 7}], "teams": [{"equippedCardsDefIds": [21, 5, 32]}]})");
    for (int start = 0; start < 2; ++start) {   // the second one finds all in order
        // A user_version of 0 marks the accounts as not yet converted. The plain restart then must
        // change nothing, since a second swap would bring the old numbers back.
        start == 0 ? local.ChangeAccounts("PRAGMA user_version = 0") : local.Restart();
        const std::string account = local.Dev("account 1");
        CHECK(account.find(R"("cardDefId":32,"level":7)") != std::string::npos);
        CHECK(account.find(R"("equippedCardsDefIds":[32,5,21])") != std::string::npos);
    }
}

TEST_CASE("a new account can be played with") {
    LocalServer local;
    const PlayerClientData player = *local.LogIn().playerData;
    // Collects the owned cards first, so that each hero, engine and slot of the teams can be
    // looked up in it.
    std::set<int> owned;
    for (const auto& card : player.cards) owned.insert(card->cardDefId);
    bool hasCurrentTeam = false;
    for (const auto& team : player.teams) {
        // teamId has to match the index of some team, so the result is gathered over all of them.
        hasCurrentTeam |= team->teamIndex == player.teamId;
        CHECK(owned.contains(team->ruvududoCardDefId));
        CHECK(owned.contains(team->engineCardDefId));
        CHECK(team->equippedCardsDefIds.size() == 6);
        for (const int id : team->equippedCardsDefIds) CHECK(owned.contains(id));
    }
    CHECK(hasCurrentTeam);
    CHECK(player.newFtueStep == 6);
    CHECK(player.dailyStoreData->expiresAtUnixTimestamp > 0);

    // A second account shows that keys and player code are made anew for each one and are not
    // constants.
    const PlayerClientData next = *local.LogIn().playerData;
    CHECK(Cipher::FromBase64(player.clientWriteKeyEncoded).size() == 32);
    CHECK(Cipher::FromBase64(player.serverWriteKeyEncoded).size() == 32);
    CHECK(player.clientWriteKeyEncoded != next.clientWriteKeyEncoded);
    CHECK(player.playerCode != next.playerCode);

    // This kind of account starts at step 0, where the default one of LocalServer starts at 6.
    LocalServer forNewPlayers(eNewAccount::NewPlayer);
    const LoadPlayerResponse first = forNewPlayers.LogIn();
    CHECK(first.playerData->newFtueStep == 0);
    forNewPlayers.Dev("match 1 won 1");   // the next battle's tips go by it
    // The count of won battles is part of the login answer, so another login is needed to see it.
    CHECK(forNewPlayers.LogIn(first.newAccountData.guid).playerData->trainingBattlesWon == 1);
}

TEST_CASE("a games service leads a player's second device to the account, and belongs to one player") {
    LocalServer local;
    const auto logIn = [&](const std::string& guid, const std::string& googlePlayId) {
        AndroidLoadPlayerRequest request;
        request.guid = guid;
        request.googlePlayId = googlePlayId;
        return local.Ask<LoadPlayerResponse>("android/login", Json::Write(request));
    };
    const LoadPlayerResponse first = logIn("", "g1");
    CHECK(first.newAccountData.isLinked);
    // No guid is sent, as from a new device. The googlePlayId alone leads to the account.
    CHECK(logIn("", "g1").playerData->id == first.playerData->id);

    const LoadPlayerResponse other = logIn("", "");
    CHECK(!other.newAccountData.isLinked);
    auto link = AskedBy<AndroidLinkAccountRequest>(*other.playerData);
    link.googlePlayId = "g1";
    // g1 already belongs to the first account and is refused. The same request with a free id then
    // succeeds, and from there on g2 leads to the second account.
    CHECK(local.Ask<AndroidLinkAccountResponse>("android/linkAccount", Json::Write(link)).platformIdInUse);
    link.googlePlayId = "g2";
    CHECK(local.Ask<AndroidLinkAccountResponse>("android/linkAccount", Json::Write(link)).success);
    CHECK(logIn("", "g2").playerData->id == other.playerData->id);
}

TEST_CASE("a deck holds only cards that its player owns, each once and in its place") {
    LocalServer local;
    const PlayerClientData player = *local.LogIn().playerData;
    auto team = AskedBy<SaveTeamRequestData>(player);
    team.engineCardDefId = 43;
    // Here -1 is an empty slot. The list comes back as it was sent, gaps included.
    team.equippedCardsDefIds = {26, 5, -1, -1, -1, -1};
    const auto saved = local.Ask<SaveTeamInstanceResponse>("player/saveTeam", Json::Write(team));
    CHECK(saved.success);
    CHECK(saved.team->equippedCardsDefIds == team.equippedCardsDefIds);
    struct Case {
        std::string_view what;
        int hero;
        std::vector<int> slots;
    };
    const Case refused[] = {{"unknown card", 0, {999}},
                            {"card that is not owned", 0, {32}},
                            {"troop as hero", 5, {26}},
                            {"hero in a slot", 0, {0}},
                            {"a card twice", 0, {5, 5}}};
    // The request is reused with only hero and slots replaced, so the engine accepted above cannot
    // be the cause of a refusal.
    for (const Case& c : refused) {
        INFO(c.what);
        team.ruvududoCardDefId = c.hero;
        team.equippedCardsDefIds = c.slots;
        CHECK(!local.Ask<SaveTeamInstanceResponse>("player/saveTeam", Json::Write(team)).success);
    }

    auto copy = AskedBy<CopyDeckRequest>(player);
    copy.heroCardDefId = 3;
    copy.engineId = 44;
    copy.deckCards = {32, 17, 19, 26, 13, 15};
    const auto copied = local.Ask<CopyDeckResponse>("player/copyDeck", Json::Write(copy));
    // Hero 3 is not owned, so hero 0 stays.
    CHECK(copied.decks.at(0)->ruvududoCardDefId == 0);
    // Of the copied cards only 26 arrives, in slot 3 where the copied deck has it. It leaves slot
    // 0, since a card may be in a deck only once, and 5 keeps slot 1 because 17 does not come.
    CHECK(copied.decks.at(0)->equippedCardsDefIds == std::vector{-1, 5, -1, 26, -1, -1});
    copy.deckCards = {5, 5, 5};
    CHECK(!local.Ask<CopyDeckResponse>("player/copyDeck", Json::Write(copy)).success);

    auto plainSkin = AskedBy<EquipSkinRequest>(player);
    plainSkin.skinDefId = -1;
    for (const int card : {0, 5, 3}) {   // the own hero, a troop, a hero who is not owned
        plainSkin.cardDefId = card;
        CHECK(local.Ask<EquipSkinResponse>("player/equipSkin", Json::Write(plainSkin)).success ==
              (card == 0));
    }
}
