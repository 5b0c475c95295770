/*
 * Ticks the ClickedAbout secret once the popup's opening transition has run through.
 */
#include "screens/social/PopupAbout.hpp"
#include "engine/core/Record.hpp"
#include "screens/team/KSecrets.hpp"

KV_RECORD(PopupAbout, PopupWindow)

Routine PopupAbout::TransInCR() {
    co_yield PopupWindow::TransInCR();
    KSecrets::Tick(eSecretType::ClickedAbout);
}
