/*
 * Shows the player what the server has to say about the whole game, and tells the server what goes
 * wrong on the device. Version, session, maintenance and ban messages all pass through
 * ShowForGood, which shows each title once and gives the dialogue no way to close. In the other
 * direction HandleLog picks the log lines that matter and SubmitError sends them, held back by a
 * quiet time and by a flag for the report under way. Low memory has its own request and timer, and
 * both kinds of report carry the text from GetUserInfo.
 */
#include "account/GameServiceRecords.hpp"
#include "account/PlayerManager.hpp"
#include "app/BuildSettings.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "core/KivLogger.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/PopupDialogue.hpp"

KV_ENUM(eKivPlatform, Editor, Steam, MAS, Google, IOS, Xiaomi, Switch, UWP, XboxOne, Playstation4, Count)

constexpr float QUIET_SECONDS = 0.5f;        // without error lines before the next one is reported
constexpr float MEMORY_QUIET_SECONDS = 30;   // between two reports of low memory
constexpr const char* ATTENTION = "[ATN]";   // begins lines for developers

// What the server says about the whole game

// A message that the player can only leave with the game, or that lets the server's condition pass.
void Morvane::ShowForGood(const char* titleToken, std::string message, PopupDialogueContent content) {
    // The title token is the key, so a later call with the same title returns here even if its
    // text differs. Ten requests that fail on an expired session lead to one dialogue.
    if (!shownForGood.insert(titleToken).second) return;
    GAME::ShowOverlayBits(OverlayElementType::None);
    content.title = KivLoc::GetText(titleToken);
    content.message = std::move(message);
    // A button, where there is one, leaves the dialogue open, so the player can press it again
    // after coming back from the page it opened.
    content.showCloseButton = content.canCloseWithEscape = content.closeAfterClick = false;
    QueuePopupDialogue(std::move(content));
}

void Morvane::VersionMismatchCallback(const std::string&) {
    ShowForGood("ui_api_version_mismatch_title", KivLoc::GetText("ui_api_version_mismatch_message"),
                {.buttonText = KivLoc::GetText("ui_common_update"),
                 .buttonCallback = [] { KivPlatform::Instance().OpenGameURL(); }});
}

void Morvane::InvalidSessionCallback() {
    ShowForGood("ui_session_expired_popup_title", KivLoc::GetText("ui_session_expired_popup_body"),
                {.showButton = false});
}

void Morvane::InMaintenanceModeCallback() {
    ShowForGood("ui_maintenance_mode_popup_title", KivLoc::GetText("ui_maintenance_mode_popup_message"),
                {.showButton = false});
}

// Without an overlay the warning is dropped and not kept for later; the same goes for
// SetNewVersionTime.
void Morvane::SetMaintenanceModeTime(int time) {
    if (ScreenOverlay::instance) ScreenOverlay::instance->WarnOfMaintenance(time);
}
void Morvane::SetNewVersionTime(int time) {
    if (ScreenOverlay::instance) ScreenOverlay::instance->WarnOfNewVersion(time);
}

void Morvane::Banned(const std::string& playerCode) {
    const std::vector<KivLocSubStringToken> values = {
        {"{EMAIL}", Settings::Get("support-mail", "support@morvane.example")}, {"{PLAYER_ID}", playerCode}};
    std::string message = KivLoc::GetText("ui_banned_popup_message");
    // Each replacement works on the result of the one before, so both placeholders end up filled
    // in the same text.
    for (const auto& value : values) message = value.Replace(message);
    ShowForGood("ui_banned_popup_title", message, {.showButton = false});
}

void Morvane::ServerErrorCallback(const SpecialCaseServerResponse& answer) {
    // The message can be a text token or finished text, and localizedMessage tells which.
    KivLogger::LogWarning("The server could not answer: {0}",
                          answer.localizedMessage ? KivLoc::GetText(answer.message) : answer.message);
}

// What the server is told when something fails here

void Morvane::HandleLog(eLogLevel level, const std::string& text, const std::string& stack) {
    // The mark for developers holds back plain errors alone; an assertion that begins with it is
    // still reported.
    const bool isReported =
        level >= eLogLevel::Assertion || (level == eLogLevel::Error && !text.starts_with(ATTENTION));
    if (!isReported) return;
    if (submitErrorTimer <= 0) SubmitError(text, stack);
    // Restarted by lines that are not sent as well, so a steady stream yields one report. Errors
    // at 0, 0.3, 0.6 and 1.2 seconds send the first and the last, because only the last follows
    // half a second of quiet.
    submitErrorTimer = QUIET_SECONDS;
}

// The server check has to come before the exchange: the other way round, an early error would set
// reportingError with no request to clear it, and no later error would be sent.
void Morvane::SubmitError(const std::string& text, const std::string& stack) {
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
    // Given to the first and the last callback, so that either outcome frees the way for the next
    // report. It holds this, so the application has to outlive the request.
    const auto reported = [this] { reportingError = false; };
    KivApiServer::SendRequest("game/logError", request,
                              {[reported](const std::string&) { reported(); }, nullptr, reported});
}

void Morvane::ReportLowMemory() {
    if (!KivApiServer::IsInitialized() || submitLowMemoryTimer > 0) return;
    // Set only when a report goes out, so warnings in between do not lengthen the wait as they do
    // in HandleLog. Of warnings at 0, 20 and 31 seconds, the first and third are sent.
    submitLowMemoryTimer = MEMORY_QUIET_SECONDS;
    const auto request = Ptr<LowMemoryWarningRequest>::Make();
    request->guid = KivPlatform::Instance().GetGuid();
    request->pId = PlayerManager::PlayerId();
    request->appRunningDuration = runningSeconds;
    request->userInfo = GetUserInfo();
    KivApiServer::SendRequest("game/logMemoryWarning", request, {});
}

// Errors can come before the hub or the overlay exists, so both are tested and their entries stay
// empty until then.
std::string Morvane::GetUserInfo() const {
    std::string screens;
    for (const auto& ui : KivUI::uiStack)
        screens += (screens.empty() ? "" : ",") + std::string(ui->finalType->name);
    const auto& hub = ScreenMain::instance;
    const auto& overlay = ScreenOverlay::instance;
    return "UI Stack: " + screens + "\nMain Screen Tab: " + std::string(hub ? NameOf(hub->selected) : "") +
           "\nStore Tab: \nUI Elements: " + (overlay ? ToString(overlay->currentMask) : "") +
           "\nDevice Model: " + Device::Model() + "\nOS: " + Device::SystemText() +
           "\nMemory: " + std::to_string(Device::MemoryMegabytes());
}
