/*
 * Decides which news a player sees, and supplies their texts and dates in the current language.
 * Dates are kept as separate parts and become a DateTime when they are compared or checked. The
 * data file filters its news by Available once, sorts them and then hands out the same list.
 */
#include "definitions/NewsDef.hpp"
#include "account/KivApiServer.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(Month, January, February, March, April, May, June, July, August, September, October, November,
        December)
KV_RECORD(SerializableDateTime, void, year, month, day, hour, minute)
KV_RECORD(KivLink, void, URL, loc_token)
KV_RECORD(NewsDef, KivDefinition, iconIsURL, icon, infoBoxIcon, infoBoxSubtitleToken, showTime, showNotifyMe,
          notifTime, title_loc_token, body_loc_token, notifTitle_loc_token, notifBody_loc_token, kivLinks,
          showAvailableFor, availableMinutes)
KV_RECORD(NewsDataFile, void, newsTemplates, infoBoxShowHours)

DateTime SerializableDateTime::ToDateTime() const {
    // The parts go through text so that the parser judges whether the date exists. The default day
    // 0 gives 2018-01-00, which is no date, so a field nobody filled in counts as invalid.
    const std::string text =
        Formatted("{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:00", year, int(month), day, hour, minute);
    return DateTime::FromText(text).value_or(DateTime());
}

static const char* DateFormat(eKivLocLanguage language) {
    using enum eKivLocLanguage;
    // {0} is the month, {1} the day and {2} the year. 30 December 2025 is 30.12.2025 in German and
    // 2025/12/30 in Japanese.
    switch (language) {
    case English: return "{0}.{1}.{2}";
    case German:
    case Russian: return "{1}.{0}.{2}";
    case Chinese:
    case Japanese: return "{2}/{0}/{1}";
    case Korean: return "{2}. {0}. {1}.";
    default: return "{1}/{0}/{2}";
    }
}

std::string SerializableDateTime::GetDateString() const {
    return Formatted(DateFormat(KivLoc::currentLanguage), int(month), day, year);
}

std::string KivLink::GetFinalLabel() const { return KivLoc::GetText(loc_token); }

bool NewsDef::Available(DateTime now) const {
    const DateTime start = showTime.ToDateTime();
    if (!enabled || now < start) return false;
    // The end is excluded: news shown from 12:00 for 90 minutes are gone at 13:30. The product is
    // 64 bits wide because an int would overflow above 35,791,394 minutes.
    return !showAvailableFor || now < start + TimeSpan::FromSeconds(60 * int64_t(availableMinutes));
}

std::string NewsDef::Title() const { return KivLoc::GetText(title_loc_token); }
std::string NewsDef::Body() const { return KivLoc::GetText(body_loc_token); }
std::string NewsDef::NotifTitle() const { return KivLoc::GetText(notifTitle_loc_token); }
std::string NewsDef::NotifBody() const { return KivLoc::GetText(notifBody_loc_token); }

std::vector<std::string> NewsDef::ErrorCheck() const {
    if (!showTime.Valid()) return {"there is no such showTime"};
    // notifTime matters only with showNotifyMe; otherwise it may keep its invalid default.
    if (showNotifyMe && !notifTime.Valid()) return {"there is no such notifTime"};
    return {};
}

const std::vector<Ptr<NewsDef>>& NewsDataFile::GetSortedAvailableNews() {
    if (sortedNews) return *sortedNews;
    // Filled before the loop, so that an empty result is remembered too and not worked out again.
    sortedNews.emplace();
    for (const auto& news : newsTemplates)
        if (news->Available(KivApiServer::CurrentDateTime())) sortedNews->push_back(news);
    // Newest means the highest id, not the latest showTime.
    std::stable_sort(sortedNews->begin(), sortedNews->end(), [](auto& a, auto& b) { return a->id > b->id; });
    return *sortedNews;
}
