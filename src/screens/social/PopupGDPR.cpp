/*
 * Wires the consent popup: one button closes it, the others open the terms and the policy through
 * PopupOptions. Closing also reports to the server.
 */
#include "screens/social/PopupGDPR.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "engine/core/Record.hpp"
#include "screens/social/PopupOptions.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupGDPR, PopupWindow, acceptButton_KivButton, termsButton_KivButton, policyButton_KivButton)

void PopupGDPR::OnCreated() {
    acceptButton_KivButton->clickCallback = [this] { Close(); };
    termsButton_KivButton->clickCallback = &PopupOptions::TermsOfService;
    policyButton_KivButton->clickCallback = &PopupOptions::ShowPrivacyPolicy;
}

Routine PopupGDPR::TransOutCR() {
    // The request is an authenticated one, so with a player id of 0 none is sent. Nothing waits
    // for its answer.
    if (PlayerManager::PlayerId() != 0)
        Ask<SawPPResponse>("player/sawNewestPrivacyPolicy", Ptr<AuthenticatedServerRequest>::Make(), nullptr,
                           nullptr);
    return PopupWindow::TransOutCR();
}
