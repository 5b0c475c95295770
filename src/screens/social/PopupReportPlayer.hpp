#pragma once
#include "ui/popups/PopupWindow.hpp"

struct ReportContent {
    uint32_t otherPlayerId = 0;
};

// Three reasons to report a player. A tap on one sends it.
class PopupReportPlayer : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void OnClosed() override;

private:
    void ReportMade(bool reported);

    Ref<KivButton> NameButton_KivButton, SuspiciousButton_KivButton, AbuseButton_KivButton;
    uint32_t _otherPlayerId = 0;
    bool _reportMade = false, wasAccepted = false;
};
