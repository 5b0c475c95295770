/*
 * Loads definition files from short JSON texts and checks what the game reads from them: records
 * by id, references between records, release dates, names, levels and chest contents. The
 * definitions are state shared by the whole program, and a load replaces the complete set.
 * CheckDefinitions gives problems back as lines and leaves what it has loaded in place, so several
 * tests end with an empty load to keep their records from staying behind.
 */
#include "account/records/RewardRecords.hpp"
#include "content/GameRes.hpp"
#include "content/KivDataMessage.hpp"
#include "content/KivLoc.hpp"
#include "definitions/AIDataFile.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDataFile.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/ProcessedRiridArivationDataFile.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "tests/definitions/LoadedDefinitions.hpp"
#include <doctest/doctest.h>

TEST_CASE("definition files are taken over together or not at all") {
    const LoadedDefinitions loaded{
        {"CardDataFile", R"({"cardDefs": [{"id": 5, "cardType": 2, "manaCost": 3}]})"},
        {"BattleDefsFile", R"({"matchLength": 150, "experienceTiers": [100, 200, 300]})"},
        {"VersionInfo", R"({"version": "2.0", "hash": "abc"})"}};
    CHECK(DefManager::initialized);
    CHECK(DefManager::battleDefsFile->matchLength == 150);
    CHECK(DefManager::battleDefsFile->maxMana == 10);   // no key: the usual value
    // The file gives the steps between tiers, the method their sums: 100, 100 + 200, 300 + 300.
    CHECK(DefManager::battleDefsFile->ExperienceTiers() == std::vector{100, 300, 600});
    CHECK(DefManager::versionInfo.hash == "abc");

    // The broken file comes after a good one.
    CHECK_THROWS(LoadJSONDefs({{"CardDataFile", R"({"cardDefs": [{"id": 5, "manaCost": 9}, {"id": 6}]})"},
                               {"SkinDataFile", R"({"skins": [{"id": 1, "lockedDateString": "soon"}]})"}}));
    CHECK(DefManager::initialized);   // matches go on with the old ones
    CHECK(KivDefinition::LookupDefinition<CardDef>(5)->manaCost == 3);
    CHECK_FALSE(KivDefinition::LookupDefinition<CardDef>(6));
    // The good file had two cards; none of it is taken over, as the date "soon" broke the load.
    CHECK(DefManager::cardDataFile->cardDefs.size() == 1);

    // A load does not add to the old set: the file with battle values is gone, and the version
    // falls back to NOHASH.
    LoadJSONDefs({{"CardDataFile", R"({"cardDefs": [{"id": 6, "cardType": 4}]})"}});
    CHECK_FALSE(DefManager::battleDefsFile);
    CHECK_FALSE(KivDefinition::LookupDefinition<CardDef>(5));
    CHECK(CardDef::GetCardsOfType(eCardType::Troop).empty());
    CHECK(CardDef::GetCardsOfType(eCardType::Spell).size() == 1);
    CHECK(DefManager::versionInfo.hash == "NOHASH");
}

template <class T> static void RequireRecords(std::initializer_list<int> ids) {
    for (const int id : ids) {
        const auto def = KivDefinition::LookupDefinition<T>(id);
        // CHECK and not REQUIRE, so one run names the further ids that are absent or switched off
        // as well.
        CHECK_MESSAGE((def && def->enabled), TypeOf<T>().name, " ", id);
    }
}

TEST_CASE("the packed content keeps every rule, and has what the game asks for by its id") {
    // The list starts with a problem, so the test fails if the loading does not call the function
    // below.
    std::vector<std::string> problems{"nothing was loaded"};
    GameRes::loadDefinitions = [&](const GameRes::Texts& texts) { problems = CheckDefinitions(texts); };
    GameRes::EditorLoadDefsFromDisk();
    // The function refers to a local list and must not stay set after the test.
    GameRes::loadDefinitions = nullptr;
    for (const std::string& problem : problems) FAIL_CHECK(problem);

    // These lookups work because the check leaves the packed definitions loaded.
    RequireRecords<CardDef>({5, 6, 7, 26, 41, 46, EngineDef::DEFAULT_ENGINE_CARD_ID});
    RequireRecords<TeamFighterDef>({18, 21});
    RequireRecords<StatusEffectDef>({StatusEffectDef::INVULNERABLE_ID});
    RequireRecords<ArenaDef>({ArenaDef::TRAINING_ARENA_ID});
    RequireRecords<PlayerProfileIconDef>({0, 6, 7, 17});
    RequireRecords<ChestDef>({5, 6, 7, 17, 28});
    CHECK(DefManager::riridArivationDataFile->GetEngineFiringBoneData(eSkelBoneType::Ranged_Point_0));
    LoadJSONDefs({});
}

TEST_CASE("a check names the file, the record and what is wrong") {
    std::vector<std::string> problems = CheckDefinitions(
        {{"CardDataFile",
          R"({"cardDefs": [{"id": 300, "niceName": "Pike", "enabled": true, "cardType": 2, "speed": 1},
                                           {"id": 9, "typeDefId": -1}, {"id": 9, "typeDefId": -2}]})"},
         {"CardFile", "{\"ö\": 1}"}});
    std::sort(problems.begin(), problems.end());
    std::string lines;
    for (const std::string& problem : problems) lines += problem + '\n';
    // A record is named by id and niceName, or by its place where a key is unknown. The id 300
    // exceeds the limit of 254. The two records 9 are not marked enabled and get a single remark,
    // for the id they share.
    CHECK(lines == R"(CardDataFile: cardDefs 300 (Pike): arenaUnlockId: there is no ArenaDef 0
CardDataFile: cardDefs 300 (Pike): id 300 cannot travel through a match, only 1 to 254
CardDataFile: cardDefs 300 (Pike): it has an invalid typeDefId of 0, TeamFighterDef wasnt found
CardDataFile: cardDefs 9 (): another one has this id
CardDataFile: cardDefs[0]: unknown key "speed"
CardFile: it is not plain ASCII; what players read belongs in the texts
CardFile: there is no such file
)");
    LoadJSONDefs({});
}

TEST_CASE("no record refers to what there is not") {
    struct Case {
        const char *file, *records, *missing;
    };
    // 77 is defined nowhere in the one file that is given, so a reference to it points at nothing.
    // The last case is about an enabled record without its killedByToken.
    const Case cases[] = {
        {"SeasonsDataFile",
         R"("seasonDefs": [{"startDate": "2026-01-01", "endDate": "2026-02-01", "enabled": true, "seasonChestDefId": 77}])",
         "77, ChestDef"},
        {"SeasonsDataFile",
         R"("seasonDefs": [{"startDate": "2026-01-01", "endDate": "2026-02-01", "enabled": true, "heroId": 77}])",
         "RuvududoDef 77"},
        {"SeasonsDataFile",
         R"("seasonDefs": [{"startDate": "2026-01-01", "endDate": "2026-02-01", "enabled": true, "overdriveBasicRewardDefId": 77}])",
         "SeasonRewardDef 77"},
        {"SeasonsDataFile", R"("challengeSchemaDefs": [{"enabled": true, "challengeDefId": 77}])",
         "SeasonChallengeDef 77"},
        {"QuestDataFile",
         R"("questTemplates": [{"enabled": true, "rewards": [{"rewardType": 6, "typeDefId": 77}]}])",
         "77, ChestDef"},
        {"ArenaDataFile", R"("arenas": [{"enabled": true, "ruvududoId": 77}])", "77, CardDef"},
        {"ChestDataFile", R"("tutorialChestDefs": [{"rewards": [{"rewardType": 7, "defId": 77}]}])",
         "77, CardDef"},
        {"DailyBonusInitiativeDataFile",
         R"("dailyBonusRewardDefs": [{"enabled": true, "reward": {"rewardType": 8, "defId": 77}}])",
         "77, EmoteDef"},
        {"SpellDataFile", R"("spells": [{"enabled": true, "values": [{"desc": "status", "baseValue": 77}]}])",
         "StatusEffectDef 77"},
        {"TeamFighterDataFile", R"("teamFighters": [{"enabled": true}])", "killedByToken"},
    };
    for (const Case& c : cases) {
        INFO(std::string(c.records));
        const auto problems = CheckDefinitions({{c.file, "{" + std::string(c.records) + "}"}});
        // Other remarks may come along, because the other files are not given; one with the
        // expected words is enough.
        CHECK(std::ranges::any_of(problems, [&](auto& p) { return p.find(c.missing) != p.npos; }));
    }
    LoadJSONDefs({});
}

TEST_CASE("a unit's animations must be in its skeleton") {
    const LoadedDefinitions loaded{{"CardDataFile", "{}"}};
    const auto skeleton = Ptr<SkeletonData>::Make();
    skeleton->animations.emplace_back().name = "Idle";
    using enum eRiridArivationType;
    struct Case {
        Ptr<SkeletonData> skeleton;
        std::vector<RiridArivationEntry> entries;
        std::string error;
    };
    // Two types may share an animation. In the last case Walk is not in the skeleton, and index 1
    // counts from 0.
    const Case cases[] = {
        {skeleton, {{Idle, "Idle"}, {Victory, "Idle"}}, ""},
        {nullptr, {{Idle, "Idle"}}, "Troop id 7 usual did not load its skeleton data"},
        {skeleton, {}, "Troop id 7 usual has an NULL/empty animationEntries!!"},
        {skeleton, {{Idle, "Idle"}, {Move, "Walk"}}, "Troop id 7 usual AnimationEntry at index 1"},
    };
    for (const Case& c : cases) {
        INFO(c.error);
        KivRiridArivationDef def;
        def.skeletonData = c.skeleton;
        def.animationEntries = c.entries;
        std::vector<KivDataMessage> messages;
        KivRiridArivationDef::Validate("Troop", def, 7, messages, "usual");
        // A fault gives exactly one message: without a skeleton, the entries are not reported in
        // addition.
        REQUIRE(messages.size() == (c.error.empty() ? 0 : 1));
        if (!messages.empty()) CHECK(messages[0].message.starts_with(c.error));
    }
}

TEST_CASE("cards are ordered by rarity, then by mana") {
    // The file has the cards in reverse: expected are 1 (rarity 0, mana 4), 2 (rarity 0, mana 5),
    // 3 (rarity 1, mana 3). By mana alone card 3 would come first.
    const LoadedDefinitions loaded{{"CardDataFile", R"({"cardDefs": [{"id": 3, "rarity": 1, "manaCost": 3},
        {"id": 2, "rarity": 0, "manaCost": 5}, {"id": 1, "rarity": 0, "manaCost": 4}]})"}};
    auto cards = KivDefinition::GetDefs<CardDef>();
    std::ranges::sort(cards, CardDef::RarityComparer);
    CHECK(std::ranges::is_sorted(cards, {}, &CardDef::id));
}

TEST_CASE("content is released in stages by the device's clock") {
    struct Case {
        const char *what, *mystery, *locked, *available;
        eTimedReleaseState state;
    };
    // The latest stage whose date has been reached counts, the second itself included. Before the
    // available date the state is Locked even without a locked date, and before a mystery date
    // that lies ahead it is NotAvailable.
    const Case cases[] = {
        // it is noon on the 15th
        {"no dates", "", "", "", eTimedReleaseState::Available},
        {"from this second on", "", "", "2026-01-15 12:00:00", eTimedReleaseState::Available},
        {"a second too early", "", "", "2026-01-15 12:00:01", eTimedReleaseState::Locked},
        {"before it is locked", "2026-01-01 00:00:00", "2026-02-01 00:00:00", "2026-03-01 00:00:00",
         eTimedReleaseState::Mystery},
        {"before all", "2026-02-01 00:00:00", "2026-02-01 00:00:00", "2026-03-01 00:00:00",
         eTimedReleaseState::NotAvailable},
    };
    SetDeviceTime("2026-01-15 12:00:00");
    for (const Case& c : cases) {
        INFO(std::string(c.what));
        SkinDef skin;
        skin.mysteryDateString = c.mystery;
        skin.lockedDateString = c.locked;
        skin.availableDateString = c.available;
        // This has to follow the assignment of the date texts and come before the question for the
        // state.
        skin.SetReleaseTimes();
        CHECK(skin.CurrentReleaseState(UtcNow()) == c.state);
        // Named with its class, the call reaches the check in TimedReleaseDef and passes by one
        // that SkinDef may have.
        CHECK(skin.TimedReleaseDef::ErrorCheck().empty());
    }
}

TEST_CASE("the last arena that players can reach now") {
    const LoadedDefinitions loaded{{"ArenaDataFile", R"({"arenas": [
        {"id": 10, "tierNumber": 0, "enabled": true}, {"id": 11, "tierNumber": 1, "enabled": true},
        {"id": 12, "tierNumber": 2, "enabled": true, "availableDateString": "2030-01-01 00:00:00"},
        {"id": 13, "tierNumber": 3}]})"}};
    SetDeviceTime("2026-01-15 12:00:00");
    struct Case {
        std::string_view what;
        int tier, id;
        bool last;
    };
    // An arena is found by its tier even when it is locked or switched off (12 and 13). It is the
    // last one when the next tier has no arena that is enabled and already released: for tier 1
    // the next is 12, which waits for 2030.
    const Case cases[] = {
        {"another follows", 0, 10, false},
        {"the next one is still locked", 1, 11, true},
        {"the next one is switched off", 2, 12, true},
        {"no next one", 3, 13, true},
        {"no such tier", 4, -1, true},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(c.tier);
        const bool last = DefManager::arenaDefs->IsMaxArena(c.tier, UtcNow());
        CHECK((arena ? arena->id : -1) == c.id);
        CHECK(last == c.last);
    }
}

TEST_CASE("names follow the language") {
    const LoadedDefinitions loaded{{"CardDataFile", R"({"cardDefs": [{"id": 5}]})"},
                                   {"ArenaDataFile", R"({"arenas": [{"id": 1, "tierNumber": 2}]})"},
                                   {"SkinDataFile", R"({"skins": [{"id": 4}]})"}};
    // Arena 1 has tier 2: its name goes by the id, its league by the tier, so the league comes
    // from league_2.
    const std::string english = "token;text\ncard_name_5;Hedgehog\narena_name_1;Vale\nskin_name_4;Forest\n"
                                "league_2;Acorn\nui_common_league;League\n"
                                "ui_recharge_time;Back in {TIME}\ndate_time_seconds;{TIME}s\n"
                                "ui_reward_type_7;{AMOUNT} x {NAME}\nui_common_icon;Picture\n";
    // The German texts have no skin name and no word for league; English fills these gaps, which
    // gives Forest and League below.
    KivLoc::SetLocalizationFilesFromServer(
        {{eKivLocLanguage::English, english},
         {eKivLocLanguage::German, "token;text\ncard_name_5;Igel\narena_name_1;Tal\nleague_2;Eichel\n"}});
    const auto card = KivDefinition::LookupDefinition<CardDef>(5);
    const auto arena = KivDefinition::LookupDefinition<ArenaDef>(1);
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(4);
    CHECK(card->Name() + arena->Name() + skin->Name() + arena->FullLeagueName() ==
          "HedgehogValeForestAcorn League");
    AbilityDef ability;
    ability.coolDown = 2.5f;
    // 2.5 goes through two texts: date_time_seconds makes 2.5s of it, and that replaces {TIME} in
    // ui_recharge_time.
    CHECK(ability.CoolDownString() == "Back in 2.5s");
    CHECK(RewardInst{eRewardType::Card, 5, 3}.Desc() == "3 x Hedgehog");
    // No icons are loaded, so the general word for an icon is used.
    CHECK(RewardInst{eRewardType::ProfileIcon, 1, 1}.ValueName() == "Picture");
    KivLoc::ChangeLanguage(eKivLocLanguage::German);
    // The same objects now give other names, so a caller must not keep a name across a change of
    // language.
    CHECK(card->Name() + arena->Name() + skin->Name() + arena->FullLeagueName() ==
          "IgelTalForestEichel League");
}

TEST_CASE("attributes of a unit grow with its card") {
    const LoadedDefinitions loaded{
        {"RuvududoDataFile", R"({"heroes": [{"id": 3, "attackEvents": 2, "attributes": [
        {"attribute": 0, "baseValue": 100, "growthValue": 10}, {"attribute": 0, "baseValue": 7},
        {"attribute": 2, "baseValue": 50}, {"attribute": 4, "baseValue": 2}]}]})"}};
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(3);
    // Attribute 0 is listed twice, and the first entry counts: 100 and not 7.
    CHECK(hero->GetAttribVal(Attrib::Health, 1) == 100);
    // Growth counts from level 1: 100 + (3 - 1) * 10 = 120.
    CHECK(hero->GetAttribVal(Attrib::Health, 3) == 120);
    CHECK(hero->GetAttribGrowth(Attrib::Health) == 10);
    // 190 is the value at level 10: 100 + 9 * 10.
    CHECK(hero->GetMaxAttribVal(Attrib::Health) == 190);
    CHECK(hero->GetAttribVal(Attrib::Speed, 5) == 0);
    CHECK(hero->GetFinalDPS(1) == 50);
    CHECK(hero->GetVoice(RuvududoVoiceType::Victory) == 11003);
}

TEST_CASE("levels: what a player or a card works towards") {
    const LoadedDefinitions loaded{
        {"GlobalGameDefs",
         R"({"privacyPolicyStartDate": "2018-05-25", "privacyPolicyStartHour": 7, "levelDefs": [
              {"level": 1, "enabled": true}, {"level": 2, "enabled": true, "xpRequired": 20}, {"level": 3}]})"},
        {"UnitProgressionsFile", R"({"levelProgressions": [
              {"level": 1, "rarityProgressions": [{"amount": 1}]},
              {"level": 2, "rarityProgressions": [{"amount": 4}]}]})"}};
    const GlobalGameDefs& global = *DefManager::globalGameDefs;
    // Asked with level 1, it gives the entry of level 2, which is what the player works towards.
    CHECK(global.GetPlayerLevelDef(1)->xpRequired == 20);
    CHECK_FALSE(global.GetPlayerLevelDef(2));   // switched off
    CHECK(global.privacyPolicyStartDateTime.ToText() == "2018-05-25 07:00:00");

    struct Case {
        std::string_view what;
        int level;
        eRarityType rarity;
        int cards;   // 0: no step
        bool maxed;
    };
    // The step is that of the next level: level 0 gives the 1 card of level 1, level 1 the 4 cards
    // of level 2. Epic has no entry in the lists, which gives no step but does not count as maxed.
    const Case cases[] = {
        {"a card that is not owned yet", 0, eRarityType::Common, 1, false},
        {"to the last level", 1, eRarityType::Common, 4, false},
        {"at the last level", 2, eRarityType::Common, 0, true},
        {"a rarity without steps", 1, eRarityType::Epic, 0, false},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        // Starts at the opposite of what is expected, so the method has to set it in these cases,
        // even when it finds no step.
        bool maxed = !c.maxed;
        const auto step =
            DefManager::unitProgressionFile->GetProgressionForLevelAndRarity(c.level, c.rarity, &maxed);
        CHECK((step ? step->amount : 0) == c.cards);
        CHECK(maxed == c.maxed);
    }
}

TEST_CASE("what a chest holds grows with its tier") {
    struct Case {
        std::string_view what;
        ChestCardReward cards;
        float tier;
        int smallest, largest;
    };
    // The amount is baseAmount + growthAmount * (tier - 1), and the largest adds the variance: 10
    // + 2.5 * 2 = 15, then 15 * 1.2 = 18. A maxAmount cuts the 18 down to 16. At tier 0 the sum of
    // 7.5 becomes 7, while in the fourth case the largest, 5 * 1.5 = 7.5, becomes 8. The smallest
    // is raised to 1 even where the largest stays 0.
    const Case cases[] = {
        {"two tiers up", {.baseAmount = 10, .growthAmount = 2.5f, .variance = 0.2f}, 3, 15, 18},
        {"with a limit",
         {.baseAmount = 10, .growthAmount = 2.5f, .variance = 0.2f, .maxAmount = 16},
         3,
         15,
         16},
        {"the first matches", {.baseAmount = 10, .growthAmount = 2.5f}, 0, 7, 7},
        {"halves go to the even neighbour", {.baseAmount = 5, .variance = 0.5f}, 1, 5, 8},
        {"at least one", {}, 1, 1, 0},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        const ChestAmounts amounts = c.cards.GetAmountsForTier(c.tier);
        CHECK(amounts.smallest == c.smallest);
        CHECK(amounts.largest == c.largest);
    }
}

TEST_CASE("a chest with fixed contents promises these") {
    const LoadedDefinitions loaded{
        {"CardDataFile", R"({"cardDefs": [{"id": 3, "rarity": 4}, {"id": 4, "rarity": 4, "typeDefId": 1}]})"},
        {"ChestDataFile",
         R"({"chestDefs": [{"id": 1, "goldRewards": {"chance": 1, "baseAmount": 9}, "overrideRewards": [
            {"rewardType": 7, "defId": 3, "amount": 2}, {"rewardType": 7, "defId": 4, "amount": 1}]}, {"id": 2}],
            "tutorialChestDefs": [{"chestDefId": 2, "rewards": [{"rewardType": 2, "amount": 50}]}]})"}};
    const auto gift = KivDefinition::LookupDefinition<ChestDef>(1);
    // Cards 3 and 4 both have rarity 4, so their amounts add up: 2 + 1 = 3. Fixed contents do not
    // grow, so tier 3 changes nothing.
    CHECK(gift->cardRewards[4].GetAmountsForTier(3).smallest == 3);
    // The file asks for gold with a chance of 1, but the fixed contents take its place.
    CHECK(gift->goldRewards.chance == 0);
    // The tutorial list names chest 2 by chestDefId and fixes its gold at 50, even for tier 0.
    CHECK(KivDefinition::LookupDefinition<ChestDef>(2)->goldRewards.GetAmountsForTier(0).smallest == 50);
}

TEST_CASE("the computer opponent's files are checked, and not loaded") {
    const auto problems = CheckDefinitions(
        {{"AIDataFile", R"({"overrideMatchValues": [{"streakNumber": 2}, {"streakNumber": 2}]})"},
         {"AIActionDataFile", R"({"emoteData": [{"id": 4}, {"id": 4}]})"}});
    // A shared value is reported once for the pair, and the lines follow the order of the files.
    CHECK(problems ==
          std::vector<std::string>{"AIDataFile: overrideMatchValues has the streak 2 more than once",
                                   "AIActionDataFile: emoteData 4 (): another one has this id"});
    CHECK(KivDefinition::GetDefs<EmoteAIData>().empty());
}
