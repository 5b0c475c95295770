/*
 * Describes the notifications a device can show: one record for each kind, with its texts, Android
 * options and category, and one file that holds these records with the limits and waiting times.
 * The enum's numbers are the ids of the records, which is how GetNotificationForType gets from one
 * to the other.
 */
#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"

// What the device tells while the game is closed.
enum class eKivLocalNotifType {
    ChestReady,
    ChestForgotten,
    MissYou,
    WeMissYou,
    // The unused values hold their places because the numbers are ids: without this one
    // NextScheduledQuest would fall from 11 to 10 and find another record.
    ForgotDailyCrownChest_NOT_USED,
    NewDailyCrownsAvailable_NOT_USED,
    CommonChestReady_NOT_USED,
    RareChestReady_NOT_USED,
    EpicChestReady_NOT_USED,
    LegendaryChestReady_NOT_USED,
    HeroicChestReady_NOT_USED,
    NextScheduledQuest,
    FreeRewardReady,
    NewSeasonBegins,
    NewDailyChallenge,
    FullCrownEnergy,
    NextSeasonWeeklyChallengesReady,
    Count,
    // Equal to NewsDef::FIRST_NOTIFICATION_ID, to which a piece of news adds its own id: news 3
    // becomes 10003. It stands after Count, which therefore stays 17.
    NewsNotif = 10000
};

// What players can switch off.
enum class eKivLocalNotifCategoryType { None, Chests, CrownEnergy, Reminders, Quests, Seasons, COUNT };

class KivLocalNotifDef : public KivDefinition {   // its id is an eKivLocalNotifType
public:
    std::string titleToken;
    std::string messageToken;
    int priority = 0;
    bool androidVibrate = true;
    bool androidLightBlink = true;
    bool androidPlaySound = true;
    std::string androidIconLarge;
    std::string androidIconSmall;
    eKivLocalNotifCategoryType category = eKivLocalNotifCategoryType::None;
};

class KivLocalNotifDataFile : public KivJSONDefinitionFile<KivLocalNotifDataFile> {
public:
    int maxActiveNotifications = 5;
    std::vector<Ptr<KivLocalNotifDef>> notificationDefs;
    int firstMissYouDays = 1;   // after the game was closed
    int secondMissYouDays = 3;
    int thirdMissYouDays = 15;
    int fourthMissYouDays = 30;
    int noChestsSeconds = 5;
    int forgotDailyCrownsSeconds = 5;

    Ptr<KivLocalNotifDef> GetNotificationForType(int type) const;
    std::vector<std::string> ErrorCheck() const override;
};
