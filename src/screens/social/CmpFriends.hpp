#pragma once
#include "screens/social/FriendStore.hpp"
#include "ui/KivCmp.hpp"

class CmpFriendSection;
class KivCmpGrid;
class Panel;
class ScrollView;
class SkeletonAnimation;

// Requests and friends in one list, beside four characters at their camp fire.
class CmpFriends : public KivCmp {
public:
    FriendStore store;

    static Ref<CmpFriends> Spawn(const Ref<Transform>& parent);
    void Init(bool resetScroll);   // from the player's record
    void Tick(float dt);
    void UpdateFriendPingData(const Ptr<FriendListPingData>& data);   // what is new in it gets a banner

    Ref<Transform> InviteButton() const;   // in the list, while it is empty
    void AdjustToScreenSize();
    void SlideInElements() { Slide(0); }
    void SlideOutElements() { Slide(1); }
    void KillCurrentSlideCR();
    void CenteringTo() { FadeSkeletons(true); }
    void LeavingSocial() { FadeSkeletons(false); }

protected:
    void OnFirstSpawn() override;

private:
    void FillList(bool resetScroll);
    void Slide(float to);   // 0 is in place, 1 beyond the screen's edge
    void FadeSkeletons(bool fadeIn);

    Ref<Transform> FriendList_Transform, Characters_Transform, BottomSpacer_Transform;
    Ref<Panel> ContentScroll_Panel;
    Ref<ScrollView> ContentScroll_ScrollView;
    Ref<KivCmpGrid> Content_KivCmpGrid;
    Ref<SkeletonAnimation> Bigkin_SkeletonAnimation, Ruvududo_SkeletonAnimation, Trooper_SkeletonAnimation,
        Smallkin_SkeletonAnimation;
    Ref<CmpFriendSection> _requestSection, friendSection;
    Vec3 _initialCharacterPosition{0}, _initialFriendListPosition{0};
    RoutineHandle _currentSlideCR, fadeCR;
};
