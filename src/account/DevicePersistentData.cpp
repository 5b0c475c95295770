/*
 * Keeps what this device has shown or marked as new, and writes it to a local file. Most changes
 * go through helpers that save only when a list has really changed. Save first drops news
 * reminders that are over, so writing also tidies that list. News comes from DefManager and the
 * time from KivApiServer; before the news is loaded, the queries see an empty list.
 */
#include "account/DevicePersistentData.hpp"
#include "account/KivApiServer.hpp"
#include "account/records/StoreRecords.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/KivLocalNotifDef.hpp"
#include "definitions/NewsDef.hpp"
#include "engine/core/Record.hpp"
#include "platform/LocalFiles.hpp"

KV_RECORD(SavedInputData, void, UseRightStick)
KV_RECORD(PersistentNewsNotif, void, notifId, notifDateTicks, newsDefId)
KV_RECORD(KnownMatches, void, playerId, wins, losses, draws, server, highestTier)
KV_RECORD(DevicePersistentData, void, cards, seenNews, skins, emotes, seasonChallenges, disabledNotifGroups,
          Input, persistentNews, lastSeenDailyItemsUnixStamp, lastSeenAdEndUnixStamp, currentIcons,
          highestArenaSeen, showUnlockedTier, shownBountysUnlocked, shownQuestDialog, seenVIPShardAmount,
          seenFriendInvites, cachedFriends, hasNewFriends, hasNewRequests, knownMatches)

constexpr int64_t TICKS_PER_MS = 10000;

// Ticks count from DateTime::NEVER. The division drops what is below a millisecond: 25,000 ticks
// lie 2 ms after it.
static DateTime FromTicks(int64_t ticks) { return {DateTime::NEVER + ticks / TICKS_PER_MS}; }
static int64_t ToTicks(DateTime time) { return (time.unixMs - DateTime::NEVER) * TICKS_PER_MS; }

PersistentNewsNotif::PersistentNewsNotif(const NewsDef& news)
    : notifId(news.PersistentNewsId()), notifDateTicks(ToTicks(news.notifTime.ToDateTime())),
      newsDefId(news.id) {}

Ptr<NewsDef> PersistentNewsNotif::Def() const { return KivDefinition::LookupDefinition<NewsDef>(newsDefId); }
std::string PersistentNewsNotif::Title() const { return Def()->NotifTitle(); }
std::string PersistentNewsNotif::Body() const { return Def()->NotifBody(); }

// Uses the date stored with the reminder, whereas DropOldNews goes by the date in the definition.
int PersistentNewsNotif::SecondsRemaining() const {
    return int((FromTicks(notifDateTicks) - KivApiServer::CurrentDateTime()).WholeSeconds());
}

void DevicePersistentData::Save() {
    DropOldNews();
    LocalFiles::SaveDataFile(LocalFiles::GetDevicePersistentDataPath(), *this, false);
}

void DevicePersistentData::DropOldNews() {
    // Every lookup would fail then, and the saved reminders would all be erased as unknown.
    if (!DefManager::initialized) return;   // at login no piece of news is known yet
    const auto now = KivApiServer::CurrentDateTime();
    std::erase_if(persistentNews, [now](const Ptr<PersistentNewsNotif>& notif) {
        const auto news = notif->Def();
        // A reminder due at this very moment stays; one whose news was removed or disabled goes
        // whatever its date.
        return !news || !news->enabled || news->notifTime.ToDateTime() < now;
    });
}

bool DevicePersistentData::HasNewCardsOfType(eCardType type) const {
    return std::ranges::any_of(CardDef::GetCardsOfType(type),
                               [this](auto& card) { return IsCardNew(card->id); });
}

// The empty list is static because a reference to it is returned.
static const std::vector<Ptr<NewsDef>>& AvailableNews() {
    static const std::vector<Ptr<NewsDef>> none;
    return DefManager::newsDataFile ? DefManager::newsDataFile->GetSortedAvailableNews() : none;
}

bool DevicePersistentData::HasNews() const {
    return std::ranges::any_of(AvailableNews(), [this](auto& news) { return IsNewsNew(news->id); });
}

// Adds to the list directly instead of through Add, which would write the file once for each item.
void DevicePersistentData::SeenNewsItems() {
    for (const auto& news : AvailableNews())
        if (IsNewsNew(news->id)) seenNews.push_back(news->id);
    Save();
}

void DevicePersistentData::AddPersistentNewsNotif(const NewsDef& news) {
    // One reminder for each piece of news: a second call keeps the first one, with the date it
    // stored.
    if (std::ranges::any_of(persistentNews, [&](auto& notif) { return notif->newsDefId == news.id; })) return;
    persistentNews.push_back(Ptr<PersistentNewsNotif>::Make(news));
}

void DevicePersistentData::AddNewDailyItemSeenStamp(int64_t stamp) {
    lastSeenDailyItemsUnixStamp = stamp;
    Save();
}

void DevicePersistentData::AddNewAdSeenStamp(int64_t stamp) {
    lastSeenAdEndUnixStamp = stamp;
    Save();
}

// The list holds the disabled groups, so disabling adds and enabling removes. Both save, but only
// if that changed something.
void DevicePersistentData::SetNotifGroupDisabled(bool disable, eKivLocalNotifCategoryType category) {
    disable ? Add(disabledNotifGroups, category) : Clear(disabledNotifGroups, category);
}

// Offers of the two types have separate lists, so equal ids do not clash. An offer of another type
// counts as unseen.
bool DevicePersistentData::HasSeenScheduledOffer(const PlayerScheduledOfferData& offer) const {
    if (offer.scheduleType == eScheduledOfferType::Time) return Has(timedOffers, offer.scheduleId);
    return offer.scheduleType == eScheduledOfferType::Event && Has(eventOffers, offer.scheduleId);
}

// Note skips ids already listed and does not save, since these lists last only as long as the
// process.
void DevicePersistentData::SetOfferSeen(const PlayerScheduledOfferData& offer) {
    if (offer.scheduleType == eScheduledOfferType::Time) Note(timedOffers, offer.scheduleId);
    if (offer.scheduleType == eScheduledOfferType::Event) Note(eventOffers, offer.scheduleId);
}
