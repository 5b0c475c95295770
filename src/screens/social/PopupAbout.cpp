#include "screens/social/PopupAbout.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PopupAbout, PopupWindow)

Routine PopupAbout::TransInCR() { co_yield PopupWindow::TransInCR(); }
