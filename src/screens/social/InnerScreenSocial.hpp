#pragma once
#include "hub/UIInnerScreen.hpp"

class CmpFriends;
class TabRow;
class TextureWidget;
struct FriendListPingData;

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

    void UpdateFriendPingData(const Ptr<FriendListPingData>& friendPingData);
    void RefreshFriends();
    bool HasChallengeFromPlayer(uint32_t playerId) const;
    void AcceptChallengeFrom(uint32_t playerId);   // and sets off for the match, if there is one

private:
    RoutineHandle ShowSocialElementBits();
    void RefreshElementBits();
    Routine ShowElementsAndTipCR();
    void LeavingSocial();
    bool ShowsFriends() const;
    void SetBGSize();

    bool hadFriends = false;
    Ref<TabRow> Tabs_TabRow;
    Ref<Transform> FriendsContent_Transform;
    Ref<TextureWidget> Background_TextureWidget;
};
