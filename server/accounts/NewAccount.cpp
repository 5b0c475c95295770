#include "server/accounts/NewAccount.hpp"
#include "server/accounts/Rewards.hpp"

constexpr int HERO_CARD = 0;
constexpr int BASE_CARD = 43;
constexpr int FIRST_DECK[] = {5, 26, 6, 7, 41, 46};
constexpr int DECKS = 3;
constexpr int EMOTE_SLOTS = 4;
constexpr int PROFILE_ICONS[] = {0, 6, 7, 17};
constexpr std::pair<int, int> FIRST_CHESTS[] = {{1, 10}, {1, 4}, {2, 0}};   // and the crowns in them
constexpr int CHEST_CROWNS = 10;
constexpr int FIRST_SEASON = 1;
constexpr int DAILY_ITEMS = 6;
constexpr int ADS_A_DAY = 5;
constexpr int CHEST_RUSHES_A_DAY = 3;
constexpr int DAY = 24 * 60 * 60;   // seconds

constexpr int FTUE_FINISHED = 6;
constexpr int64_t ALL_TIPS_SEEN = -1;

static void FillCollection(PlayerClientData& player) {
    player.cards = {Ptr<CardInst>::Make(HERO_CARD), Ptr<CardInst>::Make(BASE_CARD)};
    for (const int id : FIRST_DECK) player.cards.push_back(Ptr<CardInst>::Make(id));
    for (int i = 0; i < DECKS; ++i) {
        player.teams.push_back(Ptr<TeamInst>::Make(
            TeamInst{.teamIndex = i,
                     .ruvududoCardDefId = HERO_CARD,
                     .engineCardDefId = BASE_CARD,
                     .equippedCardsDefIds = {std::begin(FIRST_DECK), std::end(FIRST_DECK)}}));
    }
    for (int i = 0; i < int(eRarityType::COUNT); ++i) {
        player.wildcards.push_back(Ptr<WildcardInst>::Make(WildcardInst{eRarityType(i), 0}));
    }
    for (int i = 0; i < EMOTE_SLOTS; ++i) player.emotes.push_back(Ptr<EmoteInst>::Make(EmoteInst{i, i}));
    for (const auto& [id, crowns] : FIRST_CHESTS) {
        const auto place = int64_t(player.chests.size());
        player.chests.push_back(Ptr<ChestInst>::Make(
            ChestInst{.id = place + 1, .chestDefId = id, .progress = crowns, .goal = CHEST_CROWNS}));
    }
    player.profileIconId = PROFILE_ICONS[0];
    player.ownedProfileIconIds = {std::begin(PROFILE_ICONS), std::end(PROFILE_ICONS)};
    for (int i = 1; i < int(ePlayerStatType::COUNT); ++i) {
        player.stats.push_back(Ptr<PlayerStat>::Make(PlayerStat{ePlayerStatType(i)}));
    }
    for (int i = 1; i < int(eSecretType::Count); ++i) {
        player.secrets.push_back(Ptr<SecretInst>::Make(SecretInst{eSecretType(i)}));
    }
}

void FillNewAccount(PlayerClientData& player, eNewAccount kind, int64_t nowUnix) {
    player.name = "Player " + std::to_string(player.id);
    player.level = 1;
    player.softCurrency = 500;
    player.hardCurrency = 50;
    player.crownEnergy = 30;
    player.lastCrownUpdateUnix = int(nowUnix);
    player.privacyPolicySeenUnix = -1;
    FillCollection(player);

    player.seasonInst->valid = true;
    player.seasonInst->seasonId = FIRST_SEASON;
    player.seasonInst->seasonPassId = -1;

    if (kind == eNewAccount::NewPlayer) return;
    player.finishedTutorial = true;
    player.newFtueStep = FTUE_FINISHED;
    player.newCardTutorialStep = player.cardUpgradeTutorialStep = 1;
    player.spellCardTutorialStep = player.upgradeHeroTutorialStep = 1;
    player.seenFlags = ALL_TIPS_SEEN;
}

void BeginDay(PlayerClientData& player, int64_t nowUnix) {
    if (player.dailyStoreData->expiresAtUnixTimestamp > nowUnix) return;
    const int tomorrow = int((nowUnix / DAY + 1) * DAY);

    auto store = Ptr<PlayerDailyStoreData>::Make();
    store->expiresAtUnixTimestamp = tomorrow;
    for (int slot = 0; slot < DAILY_ITEMS; ++slot) {
        auto item = Ptr<PlayerDailyStoreItem>::Make();
        // Another order of the same cards every day.
        const int card = FIRST_DECK[size_t(tomorrow / DAY + slot) % std::size(FIRST_DECK)];
        item->reward = slot == 0 ? MakeReward(eRewardType::SoftCurrency, -1, 50)
                                 : MakeReward(eRewardType::Card, card, 10);
        item->cost = slot == 0 ? 0 : 100;
        item->stockLimited = true;
        item->stockRemaining = 1;
        store->items.push_back(item);
    }
    player.dailyStoreData = store;

    AdData& ads = *player.currentAdData;
    ads.rewardsLeft = ADS_A_DAY;
    ads.chestRushesLeft = CHEST_RUSHES_A_DAY;
    ads.RACAdGoal = 1;
    ads.nextDayDatetimeUNIX = ads.nextDayChestRushUNIX = tomorrow;
    if (player.currentFreeItemData->rewards.empty()) {
        player.currentFreeItemData->rewards = {MakeReward(eRewardType::SoftCurrency, -1, 25)};
    }
}
