#pragma once
#include "hub/UIInnerScreen.hpp"

class CmpFriends;
class TabRow;
class TextureWidget;
struct FriendChallengeData;
struct FriendListPingData;
struct FriendPresenceData;

enum class eSocialTabType { Friends, Guild, COUNT };

// The page of the friends. The rest of the game reaches their list, and what is known about them, through it.
class InnerScreenSocial : public UIInnerScreen {
public:
    static inline Ref<InnerScreenSocial> instance;

    Ref<CmpFriends> friendsSection;

    eMainSelectionType ScreenType() const override { return eMainSelectionType::Social; }
    void OnAwake() override;
    void OnDestroyed() override;
    void Init(bool initialInit) override;
    void CenteringTo() override;
    void OnCentered() override;
    void OnLeft() override { LeavingSocial(); }
    void Tick(float dt) override;
    void ShowElementBits() override { ShowSocialElementBits(); }

    void SelectTab(eSocialTabType tabType, bool instant);
    bool IsSwitchingSections() const;
    void SlideOutElements();   // these two only while the friends are shown
    void SlideInElements();

    void UpdateFriendPingData(const Ptr<FriendListPingData>& friendPingData, bool fromRefresh);
    void UpdatePresenceData(const Ptr<FriendPresenceData>& presence);
    void RefreshFriends();
    void DeleteChallenge(const FriendChallengeData& challenge);
    bool HasChallengeFromPlayer(uint32_t playerId) const;
    bool AcceptChallengeFrom(uint32_t playerId);   // and sets off for the match; false when there is none

private:
    RoutineHandle ShowSocialElementBits();
    void RefreshElementBits();
    Routine ShowElementsAndTipCR();
    void LeavingSocial();
    bool ShowsFriends() const;
    void SetBGSize();
    void OnChallengeOver(uint32_t challengeId);

    bool hadFriends = false;
    Ref<TabRow> Tabs_TabRow;
    Ref<Transform> FriendsContent_Transform;
    Ref<TextureWidget> Background_TextureWidget;
};
