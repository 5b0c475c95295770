#include "screens/home/PopupCollectIdleCrowns.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/ChestServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupCollectIdleCrownsContent, void, numIdleCrowns)
KV_RECORD(PopupCollectIdleCrowns, PopupWindow, MessageLabel_Label, CollectButton_KivButton,
          SpinnerContainer_Transform)

constexpr float COUNT_DELAY = 0.5f;   // seconds, in which the popup leaves

void PopupCollectIdleCrowns::OnCreated() {
    CollectButton_KivButton->clickCallback = [this] { CollectClicked(); };
    spinner = CmpSpinner::Spawn(SpinnerContainer_Transform);
}

void PopupCollectIdleCrowns::SetContent(const UIContent& content) {
    PopupWindow::SetContent(content);
    const auto waiting = content.As<PopupCollectIdleCrownsContent>();
    const int crowns = waiting ? waiting->numIdleCrowns : 0;
    const char* token =
        crowns < 2 ? "popup_collect_idle_crowns_singular_desc" : "popup_collect_idle_crowns_plural_desc";
    MessageLabel_Label->SetText(Replaced(KivLoc::GetText(token), "{AMOUNT}", ToCommaString(crowns)));
    SetWaiting(false);
}

void PopupCollectIdleCrowns::Tick(float dt) {
    PopupWindow::Tick(dt);
    spinner->Tick(dt);
}

void PopupCollectIdleCrowns::SetWaiting(bool waits) {
    inServerRequest = waits;
    spinner->SetActiveTo(waits);
    SetActiveTo(CollectButton_KivButton, !waits);
}

void PopupCollectIdleCrowns::CollectClicked() {
    if (inServerRequest || !IsOpen()) return;
    SetWaiting(true);
    const Ref self(this);
    Ask<CollectIdleCrownsResponse>(
        "player/collectIdleCrowns", With<CollectIdleCrownsRequest>(),
        [self](auto&) {
            if (InnerScreenHome::instance) InnerScreenHome::instance->UpdateChests(COUNT_DELAY, false);
            if (!self) return;
            self->SetWaiting(false);
            self->Close();
        },
        [self] {
            if (self) self->SetWaiting(false);
        });
}
