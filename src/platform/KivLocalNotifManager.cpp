/*
 * Schedules reminders on the device and takes them back. Both Queue methods end in Schedule, which
 * gives each reminder its type or news id and the current time as data; GetNotificationCallback
 * reads this back when the game starts. Init has to come first, since ordinary reminders need the
 * handler's consent and are dropped without one. News does not ask the handler.
 */
#include "platform/KivLocalNotifManager.hpp"
#include "account/DevicePersistentData.hpp"
#include "account/KivApiServer.hpp"
#include "content/KivLoc.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/KivLocalNotifDef.hpp"
#include "definitions/NewsDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Services.hpp"
#include "ui/Colors.hpp"

KV_RECORD(LocalNotifCallback, void, notifType, creationUnix)

static Ptr<KivLocalNotifDef> DefOf(eKivLocalNotifType type) {
    // Null until the definitions are loaded, and the callers then schedule nothing.
    return DefManager::localNotifDefs ? DefManager::localNotifDefs->GetNotificationForType(int(type))
                                      : nullptr;
}

void KivLocalNotifManager::Init(IKivLocalNotifHandler* handler, int numNotifications) {
    _handler = handler;
    _scheduledNotifications.clear();
    // Types count from 0, so with 3 of them the ids 0, 1 and 2 are cancelled here.
    // CancelAllNotifications then covers the rest, such as news, whose ids are not in this range.
    for (int type = 0; type < numNotifications; ++type) CancelLocalNotification(type);
    CancelAllNotifications();
    ClearDisplayedNotifications();
}

void KivLocalNotifManager::SetClosingNotifications() {
    if (_handler) _handler->SetClosingNotifications();
}

void KivLocalNotifManager::QueueLocalNotification(eKivLocalNotifType type, int64_t secondsDelay,
                                                  const std::string& alternateLargeIcon,
                                                  const std::vector<KivLocSubStringToken>& tokens) {
    if (!_handler || !_handler->AreNotificationsAllowed() || !IsSpecificNotificationAllowed(type)) return;
    if (int(_scheduledNotifications.size()) >= _handler->GetMaxActiveNotification()) return;
    if (!_scheduledNotifications.insert(int(type)).second) return;
    const auto def = DefOf(type);
    if (!def) return;
    std::string title = KivLoc::GetText(def->titleToken), message = KivLoc::GetText(def->messageToken);
    // Each token works on the text that the one before has left, so a later token also replaces
    // its mark inside an earlier replacement.
    for (const KivLocSubStringToken& token : tokens) {
        title = token.Replace(title);
        message = token.Replace(message);
    }
    // This also takes the type out of the set again, which is why a later call for it is not
    // turned away above.
    CancelLocalNotification(int(type));
    Schedule(title, message, int(type), secondsDelay, *def, alternateLargeIcon);
}

void KivLocalNotifManager::QueueNewsNotification(const PersistentNewsNotif& persistentNotif) {
    CancelLocalNotification(persistentNotif.notifId);
    const auto def = DefOf(eKivLocalNotifType::NewsNotif);
    // News whose definition is gone is skipped. The general NewsNotif definition is needed too,
    // because it supplies the icons.
    if (!persistentNotif.Def() || !def) return;
    // The persistent id takes the place of the type, so the data leads back to this piece of news.
    // The empty icon selects the definition's own.
    Schedule(persistentNotif.Title(), persistentNotif.Body(), persistentNotif.notifId,
             persistentNotif.SecondsRemaining(), *def, "");
}

void KivLocalNotifManager::CancelLocalNotification(int type) {
    _scheduledNotifications.erase(type);
    Services::Notifications().Cancel(type);
}

void KivLocalNotifManager::CancelNewsNotifications(const std::vector<int>& notifIds) {
    for (const int id : notifIds) CancelLocalNotification(id);
}

void KivLocalNotifManager::CancelAllNotifications() { Services::Notifications().CancelAll(); }
void KivLocalNotifManager::ClearDisplayedNotifications() { Services::Notifications().ClearShown(); }

bool KivLocalNotifManager::IsSpecificNotificationAllowed(eKivLocalNotifType type) {
    return _handler && _handler->IsSpecificNotificationAllowed(type);
}

// The time is that of scheduling, not that of display.
std::string KivLocalNotifManager::GetNotifCallbackJson(int type) {
    return Json::Write(LocalNotifCallback{type, KivApiServer::CurrentUnixTime()});
}

std::optional<LocalNotifCallback> KivLocalNotifManager::GetNotificationCallback() {
    const std::string data = Services::Notifications().LaunchData();
    LocalNotifCallback callback;
    // Missing and unreadable data both give nullopt, so a caller never sees a half-filled
    // callback.
    if (data.empty() || !Json::Read(data, callback)) return std::nullopt;
    return callback;
}

void KivLocalNotifManager::Schedule(std::string title, std::string body, int type, int64_t secondsLeft,
                                    const KivLocalNotifDef& def, const std::string& alternateLargeIcon) {
    // Drops what is due now or already over: 0 and -5 end here, 1 is scheduled. News whose time
    // has run out would otherwise still be handed to the device.
    if (secondsLeft < 1) return;
    NotificationService& device = Services::Notifications();
    // The text serves as message and as ticker, so it is copied while the title can be moved. The
    // delay is narrowed to int, which holds about 68 years in seconds.
    device.Schedule({.id = device.UnusedId(),
                     .delay = int(secondsLeft),
                     .title = std::move(title),
                     .message = body,
                     .smallIcon = def.androidIconSmall,
                     .largeIcon = alternateLargeIcon.empty() ? def.androidIconLarge : alternateLargeIcon,
                     .data = GetNotifCallbackJson(type),
                     .ticker = body,
                     .lightColor = Colors::activePurple});
}
