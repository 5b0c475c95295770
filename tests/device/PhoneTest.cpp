/*
 * Plays the plug-in's and platform's phone calls with settings in place of the player's choices.
 * The Phone fixture makes the system look like Android and passes the plug-in's messages to the
 * game. A test then sends a request, lets frames run and looks at callbacks, files or log lines
 * for the answer. Settings outlive a test, so the fixture sets the system anew.
 */
#include "app/Morvane.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Services.hpp"
#include "platform/KivPhonePlatform.hpp"
#include "platform/KivPlugin.hpp"
#include "tests/LoggedLines.hpp"
#include <doctest/doctest.h>

namespace {

struct Phone {
    Phone() {
        Clock::UseFixedStep(0);
        Settings::Set("system", "android");
        Services::ListenToPlugin(&Morvane::KivPluginMessage);
    }
    // The listener is shared state, so it is taken away again before the next test.
    ~Phone() { Services::ListenToPlugin(nullptr); }
    static void AwaitAnswer() {
        for (int i = 0; i < 3; ++i) RunFrame();
    }
};

}   // namespace

TEST_CASE_FIXTURE(Phone, "a request for a permission is answered once, as the player chose") {
    KivPlugin::InitAndroidUtils();
    CHECK(KivPlugin::GetInternalPath() == Files::DataFolder());
    CHECK(KivPlugin::GetExternalPath() == Files::DataFolder());
    constexpr auto CAMERA = KivPlugin::AndroidPermission::CAMERA;
    for (const std::string choice : {"deny", "never", "allow"}) {
        INFO(choice);
        Settings::Set("permission", choice);
        std::string heard;
        // The callbacks append, so a second answer would show as "denydeny" and fail the
        // comparison below.
        KivPlugin::RequestPermission(
            CAMERA, [&] { heard += "allow"; }, [&] { heard += "deny"; }, [&] { heard += "never"; }, "", "");
        // A message of another name must not count as an answer, and the deny after AwaitAnswer
        // comes too late to change one.
        KivPlugin::HandleJavaMessage("OnSomethingElse");
        AwaitAnswer();
        KivPlugin::HandleJavaMessage("OnPermissionDeny");
        CHECK(heard == choice);
        CHECK(KivPlugin::IsPermitted(CAMERA) == (choice == "allow"));
    }
    // Holds because "allow" is the last choice of the loop.
    CHECK(Services::Plugin(KivPlugin::PackageName)->HasPermission("android.permission.CAMERA"));

    Settings::Set("system", "");
    LoggedLines logged;
    KivPlugin::InitAndroidUtils();
    CHECK(logged.Take().size() == 1);
    CHECK_THROWS(KivPlugin::GetInternalPath());
}

TEST_CASE_FIXTURE(Phone, "the plug-in's notifications are cancelled by their own ids") {
    const auto listed = [] { return Files::ReadText(Files::DataFolder() + "/notifications.txt"); };
    KivPlugin::Android_Notif_Schedule(1, 60, "Chest", "is full", "", "");
    KivPlugin::Android_Notif_Schedule(2, 90.9f, "Quest", "begins", "", "");
    KivPlugin::Android_Notif_Cancel(1);
    // The cancelled Chest is gone, and the 90.9 seconds of Quest count as 90.
    CHECK(listed() == DateTime::FromUnixSeconds(Clock::UnixSeconds() + 90).ToText() + "  Quest: begins  \n");
    KivPlugin::Android_Notif_Clear();
    CHECK(listed().empty());
    // 0.2 x 255 = 51 = 0x33, and the alpha of 0.5 leaves no trace in the number.
    CHECK(KivPlugin::ColotToInt({1, 0.2f, 0, 0.5f}) == 0xFF3300);
}

TEST_CASE_FIXTURE(Phone, "the social network hears of the game once its library has started") {
    using Lines = std::vector<std::string>;
    const Lines active{"Social network: the game is active"};
    LoggedLines logged;
    Settings::Set("socialKit", "broken");
    KivPhonePlatform::InitFB();
    AwaitAnswer();
    CHECK(logged.Take() == Lines{"Failed to Initialize the Facebook SDK"});

    Settings::Set("socialKit", "");
    KivPhonePlatform::InitFB();
    AwaitAnswer();
    CHECK(logged.Take() == active);
    KivPhonePlatform::InitFB();   // at once from now on
    CHECK(logged.Take() == active);
}
