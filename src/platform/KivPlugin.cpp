/*
 * Reaches the Android plug-in for storage folders and permissions, and passes local notifications
 * straight to the device services. InitAndroidUtils binds the plug-in, and the folder and
 * permission calls reach it through Bound, which throws while nothing is bound. A permission
 * request parks its three callbacks in static fields and returns. The answer comes later as a
 * message to HandleJavaMessage, which picks one callback and clears the three fields.
 * Notifications and the colour conversion need no binding.
 */
#include "platform/KivPlugin.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivLogger.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Services.hpp"
#include <stdexcept>

using AndroidPermission = KivPlugin::AndroidPermission;
// PermissionString sends these names to the system as they stand, so they must keep Android's own
// spelling: CAMERA becomes "android.permission.CAMERA".
KV_ENUM(AndroidPermission, ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION, ADD_VOICEMAIL, BODY_SENSORS,
        CALL_PHONE, CAMERA, GET_ACCOUNTS, PROCESS_OUTGOING_CALLS, READ_CALENDAR, READ_CALL_LOG, READ_CONTACTS,
        READ_EXTERNAL_STORAGE, READ_PHONE_STATE, READ_SMS, RECEIVE_MMS, RECEIVE_SMS, RECEIVE_WAP_PUSH,
        RECORD_AUDIO, SEND_SMS, USE_SIP, WRITE_CALENDAR, WRITE_CALL_LOG, WRITE_CONTACTS,
        WRITE_EXTERNAL_STORAGE)

static std::string PermissionString(AndroidPermission permission) {
    return "android.permission." + std::string(NameOf(permission));
}

void KivPlugin::InitAndroidUtils() {
    KivPluginClass = Services::Plugin(PackageName);
    // A missing plug-in is just logged here; the throw comes later, from the first call that goes
    // through Bound.
    if (!KivPluginClass)
        KivLogger::LogError(
            "[KivPlugin] ==> KivPlugin -> InitAndroidUtils() KivPluginClass Was Not Found! {0}", PackageName);
}

PluginService& KivPlugin::Bound() {
    if (!KivPluginClass) throw std::logic_error("The plug-in is not bound");
    return *KivPluginClass;
}

std::string KivPlugin::GetInternalPath() { return Bound().GetInternalPath(); }
std::string KivPlugin::GetExternalPath() { return Bound().GetExternalPath(); }

bool KivPlugin::IsPermitted(AndroidPermission permission) {
    KivLogger::Log("[KivPlugin] --Checking Permission");
    return Bound().HasPermission(PermissionString(permission));
}

void KivPlugin::RequestPermission(AndroidPermission permission, std::function<void()> onAllow,
                                  std::function<void()> onDeny, std::function<void()> onDenyAndNeverAskAgain,
                                  const std::string& title, const std::string& reason) {
    // Stored before the request goes out, so that an answer given at once already finds them.
    onAllowPermissionCallback = std::move(onAllow);
    onDenyPermissionCallback = std::move(onDeny);
    onDenyPermissionAndNeverAskAgainCallback = std::move(onDenyAndNeverAskAgain);
    Bound().RequestPermission(PermissionString(permission), title, reason);
}

void KivPlugin::HandleJavaMessage(const std::string& message) {
    KivLogger::Log("[KivPlugin] HandleJavaMessage(string {0})", message);
    // A copy, because the fields are emptied before it runs. A message that is none of the three
    // returns early and leaves the waiting callbacks in place.
    std::function<void()> answer;
    if (message == "OnPermissionAllow")
        answer = onAllowPermissionCallback;
    else if (message == "OnPermissionDeny")
        answer = onDenyPermissionCallback;
    else if (message == "OnPermissionDenyAndNeverAskAgain")
        answer = onDenyPermissionAndNeverAskAgainCallback;
    else
        return;
    // Before the call, which may ask again.
    onAllowPermissionCallback = onDenyPermissionCallback = onDenyPermissionAndNeverAskAgainCallback = nullptr;
    SafeInvoke(answer);
}

void KivPlugin::Android_Notif_Schedule(int id, float delaySeconds, const std::string& title,
                                       const std::string& message, const std::string& smallIcon,
                                       const std::string& largeIcon) {
    // The delay is cut to whole seconds: 90.9 becomes 90, and less than one second becomes 0. The
    // message serves as the ticker too.
    Services::Notifications().Schedule({.id = id,
                                        .delay = int(delaySeconds),
                                        .title = title,
                                        .message = message,
                                        .smallIcon = smallIcon,
                                        .largeIcon = largeIcon,
                                        .ticker = message});
}

void KivPlugin::Android_Notif_Cancel(int id) { Services::Notifications().Cancel(id); }
void KivPlugin::Android_Notif_Clear() { Services::Notifications().CancelAll(); }

int KivPlugin::ColotToInt(Color color) {
    // Without the clamp a share above 1 would spill into the bits of the next channel. Alpha is
    // dropped: (1, 0.2, 0) gives 255, 51 and 0, so 0xFF3300.
    const auto channel = [](float share) { return RoundToInt(Clamp01(share) * 255); };
    return channel(color.r) << 16 | channel(color.g) << 8 | channel(color.b);
}
