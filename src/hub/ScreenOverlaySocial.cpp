/*
 * Opens the social popups from the overlay and shows friends' challenges as banners, one after the
 * other. A challenge enters a queue, and one routine empties it whenever the hub is free.
 * CheckForFriendChallenges starts that routine, and has to be called again when its conditions
 * were not met before.
 */
#include "account/records/FriendRecords.hpp"
#include "app/Morvane.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/social/CmpFriendChallengeRequest.hpp"
#include "screens/social/InnerScreenSocial.hpp"
#include "screens/social/PopupInviteFriend.hpp"
#include "screens/social/PopupLeaderboards.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

constexpr Vec3 BANNER_WAY{0, 150, 0};
constexpr float BANNER_MOVE_SECONDS = 0.2f, BANNER_SECONDS = 5;

void ScreenOverlay::ShowLeaderboard() {
    if (HubTakesTaps()) KivUI::Queue<PopupLeaderboards>();
}

void ScreenOverlay::InviteFriendClicked() {
    if (HubTakesTaps()) KivUI::Queue<PopupInviteFriend>();
}

Ref<Transform> ScreenOverlay::InviteFriendButton() const {
    return InviteFriendButtonBacking_KivButton->transform;
}
void ScreenOverlay::ShowNewIconMark(bool show) { SetActiveTo(NewIconUnlocked_Transform, show); }

void ScreenOverlay::QueueFriendChallengeRequest(const Ptr<FriendData>& challenger) {
    _queuedFriendChallenges.push_back(challenger);
    CheckForFriendChallenges();
}

void ScreenOverlay::CheckForFriendChallenges() {
    // A running routine picks up new entries by itself; a second one would lay its banner over the
    // first.
    if (_showingFriendRequestsCR || _queuedFriendChallenges.empty()) return;
    // Without a chosen server, or with another screen on top, the challenge stays in the queue for
    // a later call.
    if (Morvane::serverConnection->bestServerIndex != -1 && KivUI::IsTopUI<ScreenMain>())
        _showingFriendRequestsCR = StartRoutine(ShowFriendChallengesCR());
}

Routine ScreenOverlay::ShowFriendChallengesCR() {
    while (!_queuedFriendChallenges.empty()) {
        // Not among the hub's messages: they would go on over the match.
        co_yield UntilHubIsFree();
        // Taken out only after the wait, so the test below also drops a challenge that was
        // withdrawn meanwhile.
        const auto challenger = Dequeue(_queuedFriendChallenges);
        const auto& page = InnerScreenSocial::instance;
        if (!page || !page->HasChallengeFromPlayer(challenger->id)) continue;
        const auto banner = CmpFriendChallengeRequest::Spawn(FriendChallengeContainer_Transform);
        banner->SetContent(challenger);
        co_yield KivCR::Move(banner->transform, BANNER_WAY, Vec3(0), BANNER_MOVE_SECONDS);
        // The yield is the loop's step: the button is set anew in each frame for five seconds. It
        // goes when the hub is busy or the challenge is gone, while the banner stays its full
        // time.
        for (const double end = Clock::time + BANNER_SECONDS; Clock::time < end; co_yield NextFrame{})
            banner->ShowAcceptButton(IsHubFree() && page->HasChallengeFromPlayer(challenger->id));
        banner->ShowAcceptButton(false);
        // Runs beside the move below and takes the same 0.2 seconds. The banner came from y 150 to
        // 0 and leaves towards -150.
        StartRoutine(KivCR::FadeCR(banner->Banner_Widget, 1, 0, BANNER_MOVE_SECONDS));
        co_yield KivCR::Move(banner->transform, Vec3(0), -BANNER_WAY, BANNER_MOVE_SECONDS);
        co_yield NextFrame{};   // the fade has ended, too
        banner->Destroy();
    }
}
