#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "engine/core/DateTime.hpp"

enum class Month {
    January = 1,
    February,
    March,
    April,
    May,
    June,
    July,
    August,
    September,
    October,
    November,
    December
};

// A moment in UTC, for editors that have a field for each part.
struct SerializableDateTime {
    int year = 2018;
    Month month = Month::January;
    int day = 0;
    int hour = 0;
    int minute = 0;

    DateTime ToDateTime() const;   // never, when there is no such day or time
    bool Valid() const { return ToDateTime().IsSet(); }
    std::string GetDateString() const;   // 12.30.2025, in the order of the language
};

// A button below a piece of news.
struct KivLink {
    std::string URL;
    std::string loc_token;

    std::string GetFinalLabel() const;
};

class NewsDef : public KivDefinition {
public:
    static constexpr int FIRST_NOTIFICATION_ID = 10000;

    bool iconIsURL = false;   // to be downloaded
    std::string icon;
    std::string infoBoxIcon;
    std::string infoBoxSubtitleToken;
    SerializableDateTime showTime;
    bool showNotifyMe = false;
    SerializableDateTime notifTime;
    std::string title_loc_token;
    std::string body_loc_token;
    std::string notifTitle_loc_token;
    std::string notifBody_loc_token;
    std::vector<KivLink> kivLinks;
    bool showAvailableFor = false;   // for availableMinutes, and with the time that is left
    int availableMinutes = 0;

    bool Available(DateTime now) const;
    int PersistentNewsId() const { return FIRST_NOTIFICATION_ID + id; }
    std::string Title() const;
    std::string Body() const;
    std::string NotifTitle() const;
    std::string NotifBody() const;

    std::vector<std::string> ErrorCheck() const override;
};

class NewsDataFile : public KivJSONDefinitionFile<NewsDataFile> {
public:
    std::vector<Ptr<NewsDef>> newsTemplates;
    int infoBoxShowHours = 48;

    // The newest first. They stay as they were at the first question.
    const std::vector<Ptr<NewsDef>>& GetSortedAvailableNews();

private:
    std::optional<std::vector<Ptr<NewsDef>>> sortedNews;
};
