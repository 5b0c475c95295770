/*
 * Tells how many crowns are waiting and collects them with one request, sent from the button or by
 * a tap on the dim. The local count, the chests of the home screen and the popup itself change
 * only in the callback that receives the answer, so until then the popup stays open with its
 * number.
 */
#include "screens/home/PopupCollectIdleCrowns.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/ChestServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupCollectIdleCrownsContent, void, numIdleCrowns)
KV_RECORD(PopupCollectIdleCrowns, PopupWindow, MessageLabel_Label, CollectButton_KivButton)

constexpr float COUNT_DELAY = 0.5f;   // seconds, in which the popup leaves

void PopupCollectIdleCrowns::OnCreated() {
    CollectButton_KivButton->clickCallback = [this] { CollectClicked(); };
}

void PopupCollectIdleCrowns::SetContent(const UIContent& content) {
    const auto waiting = content.As<PopupCollectIdleCrownsContent>();
    const int crowns = waiting ? waiting->numIdleCrowns : 0;
    // 0 and 1 take the singular text, 2 and more the plural. Missing content counts as 0.
    const char* token =
        crowns < 2 ? "popup_collect_idle_crowns_singular_desc" : "popup_collect_idle_crowns_plural_desc";
    MessageLabel_Label->SetText(TextWith(token, "{AMOUNT}", ToCommaString(crowns)));
}

void PopupCollectIdleCrowns::CollectClicked() {
    AskOnce(Asking<CollectIdleCrownsResponse>("player/collectIdleCrowns", With<CollectIdleCrownsRequest>()),
            [this](auto&) {
                // Nothing is read from the answer, so the local count has to be cleared here.
                PlayerManager::playerData->numIdleCrowns = 0;
                InnerScreenHome::instance->UpdateChests(COUNT_DELAY, false);
                Close();
            });
}
