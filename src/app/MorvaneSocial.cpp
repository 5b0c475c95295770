// The ways to options and news; and shared links.
#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "app/DeepLink.hpp"
#include "app/Morvane.hpp"
#include "core/ListExtensions.hpp"
#include "hub/HubState.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/social/FriendMessages.hpp"
#include "screens/social/FriendStore.hpp"
#include "screens/social/InnerScreenSocial.hpp"
#include "screens/social/PopupDevNews.hpp"
#include "screens/social/PopupOptions.hpp"
#include "screens/social/PopupRateUs.hpp"
#include "screens/team/PopupCopyDeck.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

// A tap that comes while HubTakesTaps() is false is dropped, not kept for later; the same holds
// for the news below.
void Morvane::ShowOptions() {
    if (HubTakesTaps()) KivUI::Show<PopupOptions>(PopupOptionsContent::PauseTutorial());
}

void Morvane::ShowNews() {
    if (HubTakesTaps()) KivUI::Queue<PopupDevNews>();
}

Routine Morvane::ShowRateUsCR() {
    // On other platforms the first test ends the routine and the flag stays as it is. On mobile
    // std::exchange clears the flag while reading it, so one request leads to one popup.
    if (!KivPlatform::IsMobile() || !std::exchange(instance->showRateUsWhenPossible, false)) co_return;
    const Signal gone = QueueMessage<PopupRateUs>();
    co_yield gone;
}

Routine Morvane::CheckForNewNewsCR() {
    // The first session is tested before the device data is read, so new players are not met with
    // news.
    if (PlayerManager::IsFirstSession() || !PlayerManager::persistentDeviceData->HasNews()) co_return;
    const Signal gone = QueueMessage<PopupDevNews>();
    co_yield gone;
}

void Morvane::TakeWaitingLink() {
    auto& waiting = KivPlatform::Instance().activationLinkQueue;
    // These tests leave the link in the queue, so a link that comes too early is tried again at
    // the next call.
    if (waiting.empty() || inPopupCrazyLand || !loadComplete || TutorialManager::InNewFTUE()) return;
    const bool waitsForLink = TutorialManager::InAnyTutorial() && KivUI::IsTopUI<ScreenMain>();
    // In a tutorial with ScreenMain on top the link is taken even if IsHubFree() says no. One call
    // takes one link; others wait their turn.
    if (waitsForLink || IsHubFree()) Process_LinkActivated(Dequeue(waiting));
}

void Morvane::Process_LinkActivated(const LinkActivation& activation) {
    const DeepLink link = DeepLink::Read(activation);
    // The link has already left the queue here, so one of another type is dropped silently.
    if (link.type == eDeepLinkType::Deck) ProcessDeckLink(link);
    if (link.type == eDeepLinkType::Friend) ProcessFriendLink(link);
}

void Morvane::ProcessDeckLink(const DeepLink& link) {
    const auto deck = link.Deck();
    if (!deck) return;
    const auto name = link.parameters.find("name");
    // A link without a name still opens the popup, with an empty name.
    KivUI::Show<PopupCopyDeck>(
        PopupCopyDeckContent{deck, name == link.parameters.end() ? "" : name->second, true});
}

static void OnFriendLinkAnswer(HandleFriendLinkResponse& answer) {
    // A refusal ends the handler before the friend data is read.
    if (const char* refusal = RefusalOf(answer)) return TellWhenHubIsFree(ErrorMessage(refusal));
    // Entries with id 0 do not count as friends. An empty list, or one with nothing but such
    // entries, is reported as not found and nothing is stored.
    if (std::ranges::none_of(answer.friendData->friends, [](auto& entry) { return entry->id != 0; }))
        return TellWhenHubIsFree(ErrorMessage("ui_invite_friend_not_found"));
    TellWhenHubIsFree(SuccessMessage("ui_friend_link_accepted"));
    PlayerManager::SetFriendData(answer.friendData);
    const FriendPresenceData& presence = *answer.friendPresenceData;
    if (answer.hasPresenceData) FriendStore::PresenceOf(presence.id) = presence;
    // The data is stored before this, so the page, if there is one, refreshes from the new list.
    if (const auto& page = InnerScreenSocial::instance) page->RefreshFriends();
}

void Morvane::ProcessFriendLink(const DeepLink& link) {
    const auto code = link.parameters.find("friendCode");
    if (code == link.parameters.end()) return;
    // The answer arrives later in a free function, which needs nothing from this call.
    KivApiServer::SendRequest<HandleFriendLinkResponse>(
        "friends/handleFriendLink", With<HandleFriendLinkRequest>(code->second), &OnFriendLinkAnswer);
}
