/*
 * Sends a report with the reason of the tapped button and tells the player the outcome after the
 * popup has closed. SetContent has to bring the player's id before a tap. The answer reaches
 * ReportMade, which stores it and closes the window, and OnClosed turns it into a dialogue.
 */
#include "screens/social/PopupReportPlayer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "content/audio/SoundTypes.hpp"
#include "engine/core/Record.hpp"
#include "screens/social/FriendMessages.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(ReportContent, void, otherPlayerId)
KV_RECORD(PopupReportPlayer, PopupWindow, NameButton_KivButton, SuspiciousButton_KivButton,
          AbuseButton_KivButton)

void PopupReportPlayer::OnCreated() {
    // The reason is fixed for each button, but _otherPlayerId is read at the tap, so wiring once
    // serves whichever player is set later.
    const auto wire = [this](const Ref<KivButton>& button, eReportReason reason) {
        const auto report = [this, reason] {
            AskOnce([&](auto then, auto) { PlayerDataMediator::ReportPlayer(_otherPlayerId, reason, then); },
                    [this](bool reported) { ReportMade(reported); });
        };
        button->Subscribe(report, int(eSoundFXType::UI_Click));
    };
    wire(NameButton_KivButton, eReportReason::Name);
    wire(SuspiciousButton_KivButton, eReportReason::Suspicious);
    wire(AbuseButton_KivButton, eReportReason::Abuse);
}

void PopupReportPlayer::SetContent(const UIContent& content) {
    if (const auto report = content.As<ReportContent>()) _otherPlayerId = report->otherPlayerId;
    _reportMade = false;
}

void PopupReportPlayer::ReportMade(bool reported) {
    _reportMade = true;
    wasAccepted = reported;
    Close();
}

void PopupReportPlayer::OnClosed() {
    // Reads and clears in one step: closing without an answer shows nothing, and one answer gives
    // one dialogue.
    if (!std::exchange(_reportMade, false)) return;
    KivUI::Show<PopupDialogue>(wasAccepted ? OkMessage("ui_report_title", "ui_report_body")
                                           : ErrorMessage("ui_social_no_answer"));
}
