/*
 * Ties the three buttons of a help page to functions of PopupHelp that need no object; SetContent
 * has to follow Spawn, which sets no click action itself.
 */
#include "screens/social/CmpHelpInfo.hpp"
#include "engine/core/Record.hpp"
#include "screens/social/PopupHelp.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(CmpHelpInfo, KivCmp, MailButton_KivButton, ForumButton_KivButton, ChatButton_KivButton)

Ref<CmpHelpInfo> CmpHelpInfo::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpHelpInfo>(parent);
}

void CmpHelpInfo::SetContent() {
    MailButton_KivButton->clickCallback = &PopupHelp::SupportEmail;
    ForumButton_KivButton->clickCallback = &PopupHelp::ClickedReddit;
    ChatButton_KivButton->clickCallback = &PopupHelp::ClickedDiscord;
}
