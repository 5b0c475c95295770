#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

class KivLocalNotifDef;
enum class eKivLocalNotifType;
struct KivLocSubStringToken;
struct PersistentNewsNotif;

// Travels with every notification, and comes back when the player starts the game with it.
struct LocalNotifCallback {
    int notifType = 0;   // or the persistent id of a piece of news
    int64_t creationUnix = 0;
};

class IKivLocalNotifHandler {
public:
    virtual ~IKivLocalNotifHandler() = default;
    virtual int GetMaxActiveNotification() = 0;
    virtual bool AreNotificationsAllowed() = 0;
    virtual void SetClosingNotifications() = 0;
    virtual bool IsSpecificNotificationAllowed(eKivLocalNotifType type) = 0;
};

// Has the device remind the player while the game is away. Nothing is scheduled while it has the focus.
class KivLocalNotifManager {
public:
    // Also whenever the focus comes back: takes back all that was scheduled or is shown.
    static void Init(IKivLocalNotifHandler* handler, int numNotifications);
    static void SetClosingNotifications();

    static void QueueLocalNotification(eKivLocalNotifType type, int64_t secondsDelay,
                                       const std::string& alternateLargeIcon,
                                       const std::vector<KivLocSubStringToken>& tokens);
    // Whatever is switched off.
    static void QueueNewsNotification(const PersistentNewsNotif& persistentNotif);
    static void CancelLocalNotification(int type);
    static void CancelNewsNotifications(const std::vector<int>& notifIds);
    static void CancelAllNotifications();
    static void ClearDisplayedNotifications();
    static bool IsSpecificNotificationAllowed(eKivLocalNotifType type);

    static std::string GetNotifCallbackJson(int type);
    static std::optional<LocalNotifCallback> GetNotificationCallback();   // of the one that started the game

private:
    static void Schedule(std::string title, std::string body, int type, int64_t secondsLeft,
                         const KivLocalNotifDef& def, const std::string& alternateLargeIcon);

    static inline IKivLocalNotifHandler* _handler = nullptr;
    // Only types without a definition stay here, so any other may be scheduled several times.
    static inline std::set<int> _scheduledNotifications;
};
