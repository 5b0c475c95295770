/*
 * Runs the friends page: a scrolling list of requests and friends, and characters that slide and
 * fade with it. Init refills the list from the player's record and updates the challenge mark;
 * UpdateFriendPingData replaces the ping data and queues banners for new challenges. Slides and
 * fades run as routines in RoutineHost, with one handle for each kind, so that a new one stops the
 * old.
 */
#include "screens/social/CmpFriends.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/RecordLists.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/social/CmpFriendSection.hpp"
#include "ui/KivCmpGrid.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(CmpFriends, KivCmp, FriendList_Transform, Characters_Transform, BottomSpacer_Transform,
          ContentScroll_Panel, ContentScroll_ScrollView, Content_KivCmpGrid, Bigkin_SkeletonAnimation,
          Ruvududo_SkeletonAnimation, Trooper_SkeletonAnimation, Smallkin_SkeletonAnimation)

constexpr float SLIDE_SECONDS = 0.2f, FADE_SECONDS = 0.1f;
constexpr float LIST_SHARE = 0.8425926f;   // of the screen's height

Ref<CmpFriends> CmpFriends::Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpFriends>(parent); }

void CmpFriends::OnFirstSpawn() {
    _requestSection = CmpFriendSection::Spawn(Content_KivCmpGrid->transform);
    friendSection = CmpFriendSection::Spawn(Content_KivCmpGrid->transform);
    BottomSpacer_Transform->SetSiblingIndex(2);
    // Slide measures from these two positions, so they are read before anything has moved.
    _initialFriendListPosition = FriendList_Transform->LocalPosition();
    _initialCharacterPosition = Characters_Transform->LocalPosition();
}

// The window hangs from the list's upper edge.
void CmpFriends::AdjustToScreenSize() {
    // The range holds centre x, centre y, width and height. A screen 1080 high gives a height of
    // about 910 centred at -455, which keeps the upper edge at 0.
    const Vec4 window = ContentScroll_Panel->ClipRange();
    const float height = LIST_SHARE * KivUI::cachedSize.y;
    ContentScroll_Panel->SetClipRange({window.x, -height / 2, window.z, height});
}

void CmpFriends::Init(bool resetScroll) {
    if (sceneObject->IsActiveInHierarchy()) FillList(resetScroll);   // or else when the page is entered
    const auto& challenges = PlayerManager::playerData->friendPingData->challenges;
    // The mark is updated even while the page is hidden and its list is left unfilled.
    if (ScreenMain::instance)
        ScreenMain::instance->ShowChallengeMark(std::ranges::any_of(
            challenges, [this](auto& c) { return store.HasChallengeFromPlayer(c->challengerId); }));
}

void CmpFriends::FillList(bool resetScroll) {
    const PlayerFriendData& lists = *PlayerManager::playerData->friendData;
    SetActiveTo(_requestSection->sceneObject, !lists.invites.empty());
    _requestSection->SetContent(this, lists.invites, eFriendSectionType::Request,
                                "ui_friend_section_requests");
    friendSection->SetContent(this, lists.friends, eFriendSectionType::Friend, "ui_friend_section_friends");
    // The sections need their content before the grid places them, and the bounds are taken after
    // that, or scrolling would go by the old heights.
    Content_KivCmpGrid->Execute();
    ScrollView& list = *ContentScroll_ScrollView;
    list.UpdateBounds();
    if (resetScroll) list.ResetPosition();
    list.SetSpringDrag();
    // Pulling the list back during a drag would work against the player's finger.
    if (!list.IsDragging()) list.RestrictWithinBounds(true);
}

Ref<Transform> CmpFriends::InviteButton() const { return friendSection->InviteButton(); }

// Request rows are left out because their Tick returns at once.
void CmpFriends::Tick(float dt) { friendSection->Tick(dt); }

void CmpFriends::UpdateFriendPingData(const Ptr<FriendListPingData>& data) {
    // The old data is kept for comparison: with challenge 4 before and 4 and 5 now, only 5 is
    // queued. A challenger who is not found among the friends is skipped.
    const auto before = std::exchange(PlayerManager::playerData->friendPingData, data);
    for (const auto& challenge : data->challenges) {
        const auto challenger = PlayerManager::GetFriendDataForPlayer(challenge->challengerId);
        if (challenger && !Find(before->challenges, &FriendChallengeData::id, challenge->id))
            ScreenOverlay::instance->QueueFriendChallengeRequest(challenger);
    }
}

void CmpFriends::KillCurrentSlideCR() { RoutineHost::StopCR(_currentSlideCR); }

// The list leaves to the right, the characters to the left.
void CmpFriends::Slide(float to) {
    KillCurrentSlideCR();
    // The routine can outlast the page, so it holds a Ref and tests it at every step.
    const auto place = [self = Ref(this)](float share) {
        if (!self) return;
        const float way = share * KivUI::cachedSize.x;
        SetLocalX(self->FriendList_Transform, self->_initialFriendListPosition.x + way);
        SetLocalX(self->Characters_Transform, self->_initialCharacterPosition.x - way);
    };
    // The slide starts where the list stands, so an interrupted one goes on without a jump: 270
    // from home on a width of 1080 is 0.25. The target is a share of the width as well.
    const float now =
        (FriendList_Transform->LocalPosition().x - _initialFriendListPosition.x) / KivUI::cachedSize.x;
    _currentSlideCR = RoutineHost::StartCR(KivCR::FloatCounter(place, now, to, SLIDE_SECONDS));
}

void CmpFriends::FadeSkeletons(bool fadeIn) {
    // The characters are captured instead of the page, and each is tested before its alpha is set.
    const auto show = [characters =
                           std::array{Bigkin_SkeletonAnimation, Ruvududo_SkeletonAnimation,
                                      Trooper_SkeletonAnimation, Smallkin_SkeletonAnimation}](float alpha) {
        for (const auto& character : characters)
            if (character && character->IsValid()) character->GetSkeleton().color.a = alpha;
    };
    RoutineHost::StopCR(fadeCR);
    fadeCR = RoutineHost::StartCR(KivCR::Fade(show, fadeIn ? 0 : 1, fadeIn ? 1 : 0, FADE_SECONDS));
}
