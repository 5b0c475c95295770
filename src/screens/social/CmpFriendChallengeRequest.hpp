#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;
struct FriendData;

// The banner with which a friend asks for a match. The overlay moves it.
class CmpFriendChallengeRequest : public KivCmp {
public:
    Ref<Widget> Banner_Widget;

    static Ref<CmpFriendChallengeRequest> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<FriendData>& challenger);
    void ShowAcceptButton(bool show);

protected:
    void OnFirstSpawn() override;

private:
    Ref<Sprite> Picture_Sprite;
    Ref<Label> ChallengeLabel_Label;
    Ref<KivButton> BannerAcceptButton_KivButton;
    Ptr<FriendData> friendData;
};
