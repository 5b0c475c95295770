#include "screens/social/PopupGDPR.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Services.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupGDPR, PopupWindow, acceptButton_KivButton, termsButton_KivButton, policyButton_KivButton)

static std::function<void()> Opening(const char* setting, const char* page) {
    return [=] { Services::OpenLink(Settings::Get(setting, page)); };
}

void PopupGDPR::OnCreated() {
    acceptButton_KivButton->clickCallback = [this] { Close(); };
    termsButton_KivButton->clickCallback = Opening("terms-page", "https://morvane.example/terms");
    policyButton_KivButton->clickCallback = Opening("privacy-page", "https://morvane.example/privacy");
}

Routine PopupGDPR::TransOutCR() {
    if (PlayerManager::PlayerId() != 0)
        KivApiServer::SendRequest<SawPPResponse>(
            "player/sawNewestPrivacyPolicy", Ptr<AuthenticatedServerRequest>::Make(),
            [player = PlayerManager::playerData](SawPPResponse& answer) {
                if (answer.success) player->privacyPolicySeenUnix = answer.privacyPolicySeenUnix;
            });
    return PopupWindow::TransOutCR();
}
