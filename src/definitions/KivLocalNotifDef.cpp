/*
 * Ties the values and fields of the local notification records to the names that the record macros
 * use, and finds a record by its type. A type's number serves as the record's id, so no separate
 * table is kept.
 */
#include "definitions/KivLocalNotifDef.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eKivLocalNotifType, ChestReady, ChestForgotten, MissYou, WeMissYou, ForgotDailyCrownChest_NOT_USED,
        NewDailyCrownsAvailable_NOT_USED, CommonChestReady_NOT_USED, RareChestReady_NOT_USED,
        EpicChestReady_NOT_USED, LegendaryChestReady_NOT_USED, HeroicChestReady_NOT_USED, NextScheduledQuest,
        FreeRewardReady, NewSeasonBegins, NewDailyChallenge, FullCrownEnergy, NextSeasonWeeklyChallengesReady,
        Count, NewsNotif)
KV_ENUM(eKivLocalNotifCategoryType, None, Chests, CrownEnergy, Reminders, Quests, Seasons, COUNT)
KV_RECORD(KivLocalNotifDef, KivDefinition, titleToken, messageToken, priority, androidVibrate,
          androidLightBlink, androidPlaySound, androidIconLarge, androidIconSmall, category)
KV_RECORD(KivLocalNotifDataFile, void, maxActiveNotifications, notificationDefs, firstMissYouDays,
          secondMissYouDays, thirdMissYouDays, fourthMissYouDays, noChestsSeconds, forgotDailyCrownsSeconds)

Ptr<KivLocalNotifDef> KivLocalNotifDataFile::GetNotificationForType(int type) const {
    // FullCrownEnergy is 15, for example, so it looks up the definition with id 15.
    return KivDefinition::LookupDefinition<KivLocalNotifDef>(type);
}

std::vector<std::string> KivLocalNotifDataFile::ErrorCheck() const {
    // Just the record for news is demanded here; a record absent for another type is not reported.
    if (GetNotificationForType(int(eKivLocalNotifType::NewsNotif))) return {};
    return {"there is no record 10000, from which notifications of news take their icons"};
}
