#pragma once
#include "engine/core/Math.hpp"
#include <functional>
#include <string>

class PluginService;

// The bridge to our plug-in on Android: folders of the storage, and permissions. Its answers come as messages.
class KivPlugin {
public:
    static constexpr const char* PackageName = "kivell.kivlib.Plugin";

    enum class AndroidPermission {
        ACCESS_COARSE_LOCATION,
        ACCESS_FINE_LOCATION,
        ADD_VOICEMAIL,
        BODY_SENSORS,
        CALL_PHONE,
        CAMERA,
        GET_ACCOUNTS,
        PROCESS_OUTGOING_CALLS,
        READ_CALENDAR,
        READ_CALL_LOG,
        READ_CONTACTS,
        READ_EXTERNAL_STORAGE,
        READ_PHONE_STATE,
        READ_SMS,
        RECEIVE_MMS,
        RECEIVE_SMS,
        RECEIVE_WAP_PUSH,
        RECORD_AUDIO,
        SEND_SMS,
        USE_SIP,
        WRITE_CALENDAR,
        WRITE_CALL_LOG,
        WRITE_CONTACTS,
        WRITE_EXTERNAL_STORAGE
    };

    static void InitAndroidUtils();   // before the next four, which throw without the plug-in
    static std::string GetInternalPath();
    static std::string GetExternalPath();
    static bool IsPermitted(AndroidPermission permission);
    // One at a time: a second request takes the first one's place.
    static void RequestPermission(AndroidPermission permission, std::function<void()> onAllow,
                                  std::function<void()> onDeny, std::function<void()> onDenyAndNeverAskAgain,
                                  const std::string& title, const std::string& reason);
    static void HandleJavaMessage(const std::string& message);

    // Past KivLocalNotifManager, with ids of the caller's own.
    static void Android_Notif_Schedule(int id, float delaySeconds, const std::string& title,
                                       const std::string& message, const std::string& smallIcon,
                                       const std::string& largeIcon);
    static void Android_Notif_Cancel(int id);
    static void Android_Notif_Clear();
    static int ColotToInt(Color color);   // 0xRRGGBB

private:
    static PluginService& Bound();

    static inline PluginService* KivPluginClass = nullptr;
    static inline std::function<void()> onAllowPermissionCallback, onDenyPermissionCallback,
        onDenyPermissionAndNeverAskAgainCallback;
};

// The store's own question for a review, which no system of ours asks.
struct NativeReviewRequest {
    static void RequestReview() {}
};
