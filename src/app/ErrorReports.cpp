/*
 * Reports error lines and low memory to the server, with a description of the device and of what
 * is on the screen. Tick counts down the pauses between reports and must run each frame, since
 * nothing else moves the timers on. Errors come in through HandleLog, while low memory is noticed
 * by Tick from the main window.
 */
#include "app/ErrorReports.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "app/BuildSettings.hpp"
#include "core/KivLogger.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Device.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "ui/KivUI.hpp"

constexpr float QUIET_SECONDS = 0.5f;      // without error lines before the next one is reported
constexpr float LOW_MEMORY_SECONDS = 30;   // between two reports of it

static std::string GetUserInfo() {
    std::string screens;
    // Names are joined by commas, and empty places in the stack are skipped.
    for (const auto& ui : KivUI::uiStack)
        if (ui) screens += (screens.empty() ? "" : ",") + std::string(ui->finalType->name);
    // Either may be null when an error comes early or late; its entry is then left blank.
    const auto& hub = ScreenMain::instance;
    const auto& overlay = ScreenOverlay::instance;
    return Formatted("UI Stack: {0}\nMain Screen Tab: {1}\nStore Tab: {6}\nUI Elements: {2}\n"
                     "Device Model: {3}\nOS: {4}\nMemory: {5}",
                     screens, hub ? NameOf(hub->selected) : "", overlay ? ToString(overlay->currentMask) : "",
                     Device::Model(), Device::SystemText(), Device::MemoryMegabytes(),
                     InnerScreenStore::SelectedTabName());
}

void ErrorReports::Tick(float dt) {
    totalRunningTime += dt;
    submitErrorTimer -= dt;
    submitLowMemoryTimer -= dt;
    if (const Window* window = Engine::MainWindow(); window && window->lowMemory) HandleLowMemory();
}

void ErrorReports::HandleLog(eLogLevel level, const std::string& text, const std::string& stack) {
    // Levels from Assertion up are reported whatever their text. A plain error is left out when it
    // starts with the attention prefix.
    const bool isReported = level >= eLogLevel::Assertion ||
                            (level == eLogLevel::Error && !text.starts_with(KivLogger::ATTENTION_PREFIX));
    if (!isReported) return;
    if (submitErrorTimer <= 0) SubmitError(text, stack);
    // Restarted by each such line, sent or not, so a steady stream gives one report. With errors
    // at 0, 0.3 and 0.6 seconds only the first is sent, and the next can follow from 1.1 on.
    submitErrorTimer = QUIET_SECONDS;
}

// The flag is raised only when the server is initialized, because the second half of the condition
// is not reached otherwise. Raising it too early would block later reports, as no answer would
// lower it.
void ErrorReports::SubmitError(const std::string& text, const std::string& stack) {
    // One at a time: without a server each report would only lead to the next.
    if (!KivApiServer::IsInitialized() || std::exchange(reportingError, true)) return;
    const auto& platform = KivPlatform::Instance();
    const auto request = Ptr<LogErrorRequest>::Make();
    request->guid = platform.GetGuid();
    request->pId = PlayerManager::PlayerId();
    request->logMessage = text;
    request->stackTrace = stack;
    request->userInfo = GetUserInfo();
    request->platformName = NameOf(platform.GetPlatformType());
    request->platformBundleName = platform.GetPlatformFolder();
    request->buildNumber = BuildSettings::BUILD_NUMBER;
    // Given to the request twice, so that the flag is lowered by either handler. It holds this, so
    // the object must outlive the request.
    const auto reported = [this] { reportingError = false; };
    KivApiServer::SendRequest("game/logError", request,
                              {[reported](const std::string&) { reported(); }, nullptr, reported});
}

void ErrorReports::HandleLowMemory() {
    // Tick calls this in each frame while the window says that memory is low; the timer leaves one
    // report in 30 seconds.
    if (submitLowMemoryTimer > 0) return;
    submitLowMemoryTimer = LOW_MEMORY_SECONDS;
    const auto request = Ptr<LowMemoryWarningRequest>::Make();
    request->guid = KivPlatform::Instance().GetGuid();
    request->pId = PlayerManager::PlayerId();
    request->appRunningDuration = totalRunningTime;
    request->userInfo = GetUserInfo();
    // Needs no handlers, since the timer alone limits these reports and reportingError is not
    // involved.
    KivApiServer::SendRequest("game/logMemoryWarning", request, {});
}
