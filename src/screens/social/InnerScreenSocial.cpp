/*
 * Runs the social page: a row of tabs over a friends section that does the work on the list, with
 * the overlay elements and navigation buttons changed to suit. OnAwake spawns the section, which
 * has to exist before Init, Tick or a ping reaches the page. Changes to the list go through
 * RefreshFriends, which also redraws the overlay when the first friend comes or the last one goes.
 */
#include "screens/social/InnerScreenSocial.hpp"
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/social/CmpFriends.hpp"
#include "screens/team/KSecrets.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUITools.hpp"
#include "ui/widgets/TabRow.hpp"

KV_RECORD(InnerScreenSocial, UIInnerScreen, Tabs_TabRow, FriendsContent_Transform, Background_TextureWidget)

constexpr Vec2 PICTURE_SIZE{1680, 720};   // of the camp, in units
constexpr int MARGIN = 10;

// Without friends their list has the button that invites one; else it stands below the list.
static bool HasFriends() { return !PlayerManager::playerData->friendData->friends.empty(); }

void InnerScreenSocial::OnAwake() {
    instance = this;
    friendsSection = CmpFriends::Spawn(FriendsContent_Transform);
    // The list is not kept up while the other tab hides it.
    Tabs_TabRow->onSelected = [this](int) {
        if (ShowsFriends()) RefreshFriends();
        RefreshElementBits();
    };
    KivUI::OnScreenResize.Add(this, &InnerScreenSocial::SetBGSize);
}

void InnerScreenSocial::OnDestroyed() { KivUI::OnScreenResize.Remove(this, &InnerScreenSocial::SetBGSize); }

void InnerScreenSocial::Init(bool initialInit) {
    // An initial Init leaves the tab as it is; a later one goes back to the friends without an
    // animation.
    if (!initialInit) SelectTab(eSocialTabType::Friends, true);
    if (!initialInit && !TutorialManager::InAnyTutorial()) {
        ShowSocialElementBits();
        // Init can run while another page is selected, and that page keeps its buttons.
        if (ScreenMain::instance->selected == ScreenType()) ScreenMain::ShowNavButtons(false);
    }
    // Needed only the first time, as the resize event takes care of it afterwards.
    if (!initialized) SetBGSize();
    if (initialInit) {   // who waited when the player logged in is as new as if a ping had told it
        auto& data = PlayerManager::playerData->friendPingData;
        // The stored ping is replaced before the call, so it is already empty while the section
        // handles the old one.
        UpdateFriendPingData(std::exchange(data, Ptr<FriendListPingData>::Make()));
    }
    friendsSection->Init(true);
    if (!initialInit) SlideInElements();
    initialized = true;
}

// The picture is cut, not stretched, and leaves the page beside this one alone.
void InnerScreenSocial::SetBGSize() {
    KivUITools::SetMaxDimensions(Background_TextureWidget, MARGIN);
    // The axis with the larger share shows the whole picture, the other one a part. A screen of
    // 830 by 710 gives 840 by 720, shares of 0.5 and 1, and so the rect {0.25, 0, 0.5, 1}: the
    // middle half. At 1670 by 350 the cut is 1 by 0.5 and starts at 0, as only the width is
    // centred.
    const Vec2 share = (KivUI::cachedSize + float(MARGIN)) / PICTURE_SIZE;
    const Vec2 cut = share / std::max(share.x, share.y);
    Background_TextureWidget->SetUvRect({(1 - cut.x) / 2, 0, cut.x, cut.y});
    friendsSection->AdjustToScreenSize();
}

// Gives the overlay its social elements only when there are friends and their tab is selected,
// else none. The back action goes with them in both cases and leads to Home, with the navigation
// buttons shown again.
RoutineHandle InnerScreenSocial::ShowSocialElementBits() {
    return GAME::ShowOverlayBitsAndBack(
        HasFriends() && ShowsFriends() ? ScreenOverlay::SOCIAL_SHOW_MASK : OverlayElementType::None, [] {
            ScreenMain::ShowNavButtons(true);
            ScreenMain::instance->CenterTo(eMainSelectionType::Home);
        });
}

void InnerScreenSocial::CenteringTo() {
    UIInnerScreen::CenteringTo();
    friendsSection->CenteringTo();
}

void InnerScreenSocial::OnCentered() {
    UIInnerScreen::OnCentered();
    ScreenMain::ShowNavButtons(false);
    GAME::RunCR(ShowElementsAndTipCR());
    KSecrets::Tick(eSecretType::Famous);
}

Routine InnerScreenSocial::ShowElementsAndTipCR() {
    ShowSocialElementBits();
    // Whether there are friends is asked after this wait, so the tip points at the button that
    // fits the list by then.
    co_yield UntilHubIsFree(ScreenType());
    TipTours::ShowOnce(
        SeenFlag::FirstTimeSeeingFriends,
        {{"inviteButton",
          {HasFriends() ? ScreenOverlay::instance->InviteFriendButton() : friendsSection->InviteButton()}}});
}

void InnerScreenSocial::LeavingSocial() { friendsSection->LeavingSocial(); }
void InnerScreenSocial::Tick(float dt) { friendsSection->Tick(dt); }

void InnerScreenSocial::SelectTab(eSocialTabType tabType, bool instant) {
    Tabs_TabRow->Select(int(tabType), instant);
}
bool InnerScreenSocial::IsSwitchingSections() const { return Tabs_TabRow->IsSwitching(); }
bool InnerScreenSocial::ShowsFriends() const {
    return Tabs_TabRow->Selected() == int(eSocialTabType::Friends);
}

void InnerScreenSocial::SlideOutElements() {
    if (ShowsFriends()) friendsSection->SlideOutElements();
}

void InnerScreenSocial::SlideInElements() {
    if (ShowsFriends()) friendsSection->SlideInElements();
}

void InnerScreenSocial::UpdateFriendPingData(const Ptr<FriendListPingData>& friendPingData) {
    friendsSection->UpdateFriendPingData(friendPingData);
}

void InnerScreenSocial::RefreshFriends() {
    friendsSection->Init(false);
    // Compares having friends before and now: going from 0 to 1 redraws the elements, going from 1
    // to 2 does not.
    if (std::exchange(hadFriends, HasFriends()) != HasFriends()) RefreshElementBits();
}

void InnerScreenSocial::RefreshElementBits() {
    // Without this check, a change to the list would replace the overlay elements of whatever page
    // or popup is in front.
    if (ScreenMain::instance->selected == ScreenType() && ScreenMain::instance->hasFocus)
        ShowSocialElementBits();
}

bool InnerScreenSocial::HasChallengeFromPlayer(uint32_t playerId) const {
    return friendsSection->store.HasChallengeFromPlayer(playerId);
}

void InnerScreenSocial::AcceptChallengeFrom(uint32_t playerId) {
    const auto challenge = friendsSection->store.GetChallengeFromPlayer(playerId);
    // The challenge may have gone since the button was drawn; then nothing happens.
    if (!challenge) return;
    // Marked as used before the refresh, so that the list is rebuilt without it. The local pointer
    // still serves the popup.
    friendsSection->store.DeleteChallenge(*challenge);
    RefreshFriends();
    Morvane::ShowSearchingPopup(challenge);
}
