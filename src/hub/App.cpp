/*
 * Gives the pages a set of static calls for settings, popups, tooltips and shared links, and
 * passes the real work on to the managers, the server interface and the UI layer. The settings
 * live in one shared record that both ways of saving read, so loading has to come before either.
 * Popup calls take their content by value and move it on, either into the UI queue or straight to
 * being shown. A report of failure goes through the hub's waiting rules, so that it doesn't break
 * into whatever the player is doing by then.
 */
#include "hub/App.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/StoreRecords.hpp"
#include "battle_hud/PopupVersus.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/StringCipher.hpp"
#include "definitions/CardDef.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/HubState.hpp"
#include "platform/KivPlatform.hpp"
#include "platform/LocalFiles.hpp"
#include "platform/WebPages.hpp"
#include "screens/social/PopupPlayerProfile.hpp"
#include "screens/store/PopupIAPPurchaseConfirm.hpp"
#include "screens/store/PopupLimitedShop.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/UITooltip.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include "ui/popups/PopupPurchaseConfirm.hpp"

// Leaves a record in place even when the loader returns none. Both save methods dereference it
// without a test and rely on that.
void App::LoadLocalSettings() {
    localSettings =
        LocalFiles::LoadDataFile<MorvanePlayerSettings>(LocalFiles::GetLocalSettingsFilePath(), false);
    if (!localSettings) localSettings = Ptr<MorvanePlayerSettings>::Make();
}

void App::SaveSettingsLocally() { LocalFiles::SaveSettingsLocally(*localSettings); }

// Copies field by field, so a new setting reaches the server only when it gets a line here. The
// preferred side is asked of PlayerManager, while the other values come from the local record.
void App::SaveSettingsToServer() {
    const auto request = Ptr<SaveSettingsRequestData>::Make();
    request->musicEnabled = localSettings->musicEnabled;
    request->soundEnabled = localSettings->soundEnabled;
    request->preferLeftSide = PlayerManager::PreferLeftSide();
    request->enableTapFx = localSettings->enableTapFx;
    request->notificationsDisabled = localSettings->notificationsDisabled;
    request->language = localSettings->language;
    KivApiServer::SendRequest("player/saveSettings", request, {});
}

void App::QueuePopupDialogue(PopupDialogueContent content) {
    KivUI::Queue<PopupDialogue>(std::move(content));
}

// The order matters: the queue is checked first so that a waiting message from the server can open
// and be found by the test after it. Otherwise the general error would be added to the precise
// one. With no popup given, the message waits until the hub is at rest.
void App::TellThatItFailed(const Ref<UIBase>& popup) {
    KivUI::CheckQueue();                               // what the server has said may wait there
    if (KivUI::IsShowingUI<PopupDialogue>()) return;   // the server has said why
    WhenFreeOn(popup,
               [] { KivUI::Show<PopupDialogue>(OkMessage("ui_common_error", "ui_social_no_answer")); });
}

void App::QueuePopupConfirm(YesNoContent content) { KivUI::Queue<PopupConfirmChoice>(std::move(content)); }

void App::QueuePopupConfirmPurchase(PurchaseConfirmContent content) {
    KivUI::Queue<PopupPurchaseConfirm>(std::move(content));
}

void App::ShowPopupConfirmPurchase(PurchaseConfirmContent content) {
    KivUI::Show<PopupPurchaseConfirm>(std::move(content));
}

void App::QueuePopupConfirmIAPPurchase(IAPPurchaseConfirmContent content) {
    KivUI::Queue<PopupIAPPurchaseConfirm>(std::move(content));
}

void App::ShowPopupConfirmIAPPurchase(IAPPurchaseConfirmContent content) {
    KivUI::Show<PopupIAPPurchaseConfirm>(std::move(content));
}

// A null shop is passed over silently, so callers may hand on a listing without testing it.
void App::HandleLimitedShopListing(const Ptr<LimitedShopInst>& shop) {
    if (shop) KivUI::Show<PopupLimitedShop>(shop);
}

void App::ShowSearchingPopup(const Ptr<FriendChallengeData>& challengeData) {
    KivUI::Queue<PopupVersus>(PopupVersusContent{challengeData});
}

void App::ShowProfilePopup(uint32_t playerId) {
    KivUI::Show<PopupPlayerProfile>(PopupPlayerProfileContent{playerId});
}

// The callback is passed on only when the check succeeds. Nothing is deducted here and no result
// is returned, so the spending itself belongs in the callback.
void App::HardCurrencySpendInterrupt(int64_t cost, const std::function<void()>& ifAffordable) {
    if (PlayerManager::CanAffordHardCurrencyCost(cost)) SafeInvoke(ifAffordable);
}

void App::SaveCurrentTeam() { PlayerDataMediator::UpdateTeamInstRequest(PlayerManager::CurrentTeam()); }

std::string App::GetLevelText(int level) { return KivLoc::GetText("ui_level") + " " + std::to_string(level); }

// Builds the content for a spell card first and then changes it for other cards. When there is no
// card or tooltips are off, the receiver isn't touched, and a button that is used again keeps the
// tooltip it had.
void App::SetCardTooltip(const Ptr<CardDef>& card, const Ref<KivButton>& button, const Ref<Widget>& icon,
                         bool clickForMore, bool showArrow) {
    if (!card || !KivPlatform::IsTooltipON()) return;
    UITooltipContent content{.Type = eTooltipType::HudAbility, .Title = card->Name(), .Desc = card->Desc()};
    // Other cards show rounded damage and health in place of their description, which gives way to
    // the click hint or to nothing. clickForMore therefore has no effect on a spell card.
    if (!card->IsSpellCard()) {
        const CardStats stats = PlayerManager::GetCardStats(*card);
        content.Type = eTooltipType::UnitSlot;
        content.Desc = clickForMore ? KivLoc::GetText("ui_click_for_info") : "";
        content.Stat1 = std::to_string(RoundToInt(stats.dps));
        content.Stat2 = std::to_string(RoundToInt(stats.hp));
    }
    content.ShowArrow = showArrow;
    UITooltipReceiverEX::SetTooltipEX(button->object, icon, std::move(content), false);
}

// Type and query are encrypted together as one value, while the additional parameters stay
// readable. A type of 2 with the query "id=5" encrypts "type=2&id=5", and the page "clan" then
// gives "morvane/clan/?q=" and the result, after the base address. The additional parameters
// follow with "&" because the link already has its "?", so they must not bring a separator of
// their own.
std::string App::GetDeepLinkUrl(const std::string& page, eDeepLinkType type, const std::string& queryString,
                                const std::string& additionalWebsiteParams) {
    const std::string payload = EncryptString("type=" + std::to_string(int(type)) + "&" + queryString);
    const std::string link = WebPages::SharedLinks() + "morvane/" + page + "/?q=" + payload;
    return additionalWebsiteParams.empty() ? link : link + "&" + additionalWebsiteParams;
}
