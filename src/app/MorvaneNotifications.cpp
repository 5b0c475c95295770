// What the device will tell the player after the game has lost the focus.
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/KivLocalNotifDef.hpp"
#include "definitions/QuestDataFile.hpp"
#include "definitions/QuestDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "platform/KivPlugin.hpp"

constexpr int64_t HOUR_SECONDS = 3600, SECONDS_IN_A_DAY = 86400;

using enum eKivLocalNotifType;

// Nothing comes of a delay below a second.
static void Queue(eKivLocalNotifType type, int64_t seconds, const std::string& largeIcon = {}) {
    KivLocalNotifManager::QueueLocalNotification(type, seconds, largeIcon, {});
}

// Crowns come whenever the clock passes a multiple of their interval. None when they never come.
static std::optional<int64_t> SecondsUntilCrowns(int missing, int perUpdate, int intervalMinutes) {
    // Both values are divisors below, so zero has to leave here.
    if (perUpdate <= 0 || intervalMinutes <= 0) return std::nullopt;
    const int64_t now = KivApiServer::CurrentUnixTime(), interval = int64_t(intervalMinutes) * 60;
    // Rounds up, as a started update is needed in full: 7 missing crowns at 3 per update take 3
    // updates.
    const int updates = (missing + perUpdate - 1) / perUpdate;
    // The first update comes at the next multiple and not a whole interval from now. With now at
    // 1000, an interval of 300 and 3 updates, the result is (3 + 3) * 300 - 1000 = 800 seconds.
    // Callers pass at least one missing crown, since zero would give a moment that is already
    // past.
    return (now / interval + updates) * interval - now;
}

// Leads to two reminders at most, however many chests there are: one for a full chest and one for
// the chest that is closest to full.
static void QueueChests(const KivLocalNotifDataFile& defs, const GlobalGameDefs& rules) {
    const auto missing = [](const Ptr<ChestInst>& chest) { return chest->goal - chest->progress; };
    const auto iconOf = [](const Ptr<ChestInst>& chest) {
        return chest->Def() ? chest->Def()->GetLargeAndroidNotifIcon() : "";
    };
    Ptr<ChestInst> full, next;
    for (const auto& chest : PlayerManager::playerData->chests) {
        // The first full chest in the list wins, and on a tie the earlier of the unfilled ones.
        // With 0, 12, 5 and 5 missing, full is the first chest and next the third.
        if (missing(chest) <= 0 && !full) full = chest;
        if (missing(chest) > 0 && (!next || missing(chest) < missing(next))) next = chest;
    }
    if (full) Queue(ChestForgotten, defs.noChestsSeconds, iconOf(full));
    if (!next) return;
    if (const auto seconds =
            SecondsUntilCrowns(missing(next), rules.idleCrownsPerUpdate, rules.idleCrownsIntervalMinutes))
        Queue(ChestReady, *seconds, iconOf(next));
}

static void QueueCrownEnergy(const GlobalGameDefs& rules) {
    const PlayerClientData& player = *PlayerManager::playerData;
    auto level = rules.GetPlayerLevelDef(player.level);
    // A player whose level has no definition is measured by the level below, for example 30 in
    // place of 31.
    if (!level) level = rules.GetPlayerLevelDef(player.level - 1);
    if (!level || player.crownEnergy >= level->maxCrowns) return;
    // The reminder comes an hour after the energy is full. With 6 missing, 4 per update, an
    // interval of 10 minutes and 400 seconds of it gone, that is 2 * 600 - 400 + 3600 = 4400
    // seconds.
    if (const auto seconds = SecondsUntilCrowns(level->maxCrowns - player.crownEnergy, rules.crownsPerUpdate,
                                                rules.crownUpdateIntervalMinutes))
        Queue(FullCrownEnergy, *seconds + HOUR_SECONDS);
}

static void QueueSeasons(const SeasonsDataFile& seasons) {
    const DateTime now = KivApiServer::CurrentDateTime();
    if (const auto season = seasons.CurrentSeason(now)) {
        Queue(NewDailyChallenge, season->TimeUntilNextDailyChallenge(now));
        Queue(NextSeasonWeeklyChallengesReady, season->TimeUntilNextWeeklyChallenges(now));
    }
    // Looked up apart from the current season, so the start of the next one is announced between
    // seasons too.
    const auto next = seasons.NextSeason(now);
    if (!next) return;
    const int64_t seconds = (next->startDateTime - now).WholeSeconds();
    // Who has asked for a reminder below the news gets that one.
    const auto& asked = PlayerManager::persistentDeviceData->persistentNews;
    // News are recognised by the same number of seconds left, not by an id.
    // SetClosingNotifications has queued them already, and a match here keeps the player from
    // being told twice.
    if (std::ranges::none_of(asked, [&](const auto& news) { return news->SecondsRemaining() == seconds; }))
        Queue(NewSeasonBegins, seconds);
}

static void QueueNextQuest(const QuestDataFile& quests) {
    const DateTime now = KivApiServer::CurrentDateTime();
    Ptr<QuestScheduleDef> next;
    for (const auto& entry : quests.schedule) {
        // The schedule need not be sorted: the loop keeps the earliest enabled entry that has not
        // begun.
        const bool isComing = entry->enabled && entry->startDateTime >= now;
        if (isComing && (!next || entry->startDateTime < next->startDateTime)) next = entry;
    }
    // Without a coming entry, or without a template for it, there is no name to show and nothing
    // is queued.
    const auto quest =
        next ? KivDefinition::LookupDefinition<QuestTemplateDef>(next->questTemplateId) : nullptr;
    if (!quest) return;
    // Goes past Queue, which has no way to hand over replacements for the text.
    KivLocalNotifManager::QueueLocalNotification(NextScheduledQuest,
                                                 (next->startDateTime - now).WholeSeconds(), "",
                                                 {{"{QUESTNAME}", KivLoc::GetText(quest->nameToken)}});
}

void Morvane::SetClosingNotifications() {
    const auto& defs = DefManager::localNotifDefs;
    const auto& rules = DefManager::globalGameDefs;
    // The helpers below use the definitions and the player's data without asking again, so this
    // check has to stay ahead of them.
    if (!DefManager::initialized || !defs || !rules || !PlayerManager::playerData) return;
    // Has to come before the loop and before QueueSeasons, which both read the list that is left.
    PlayerManager::persistentDeviceData->DropOldNews();
    for (const auto& news : PlayerManager::persistentDeviceData->persistentNews)
        ScheduleNewsNotification(*news);
    // The definitions count in days: 3 days become 259200 seconds. The first absence has a text
    // type of its own, the three later ones share another.
    Queue(MissYou, defs->firstMissYouDays * SECONDS_IN_A_DAY);
    for (const int days : {defs->secondMissYouDays, defs->thirdMissYouDays, defs->fourthMissYouDays})
        Queue(WeMissYou, days * SECONDS_IN_A_DAY);
    QueueChests(*defs, *rules);
    QueueCrownEnergy(*rules);
    if (PlayerManager::ShopAvailable())
        Queue(FreeRewardReady, PlayerManager::playerData->dailyStoreData->expiresAtUnixTimestamp -
                                   KivApiServer::CurrentUnixTime());
    if (DefManager::seasonsDataFile && PlayerManager::SeasonsAvailable())
        QueueSeasons(*DefManager::seasonsDataFile);
    if (DefManager::questDataFile && PlayerManager::QuestsAvailable())
        QueueNextQuest(*DefManager::questDataFile);
}

void Morvane::ScheduleNewsNotification(const PersistentNewsNotif& news) {
    KivLocalNotifManager::QueueNewsNotification(news);
}

// Needs the loaded definitions, unlike SetClosingNotifications, which checks for them.
int Morvane::GetMaxActiveNotification() { return DefManager::localNotifDefs->maxActiveNotifications; }
bool Morvane::AreNotificationsAllowed() { return !localSettings->notificationsDisabled; }

bool Morvane::IsSpecificNotificationAllowed(eKivLocalNotifType type) {
    // The setting is looked up by the number of the type, so reordering the enum changes which
    // number is asked for.
    return PlayerManager::IsNotifEnabled(int(type));
}

void Morvane::KivPluginMessage(const std::string& message) { KivPlugin::HandleJavaMessage(message); }
