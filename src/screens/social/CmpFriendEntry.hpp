#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpFriends;
class KivButton;
class Label;
class Sprite;
class TextureWidget;
struct FriendData;

// A friend, or somebody who asks to be one, with the one thing that the player can do about it now.
class CmpFriendEntry : public KivCmp {
public:
    static Ref<CmpFriendEntry> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<FriendData>& data, const Ref<CmpFriends>& cmpFriends);
    void Refresh();
    void Tick(float dt);
    uint32_t PlayerId() const;

protected:
    void OnFirstSpawn() override;

private:
    static bool AllowClick();
    std::function<void()> BeginRequest();   // answers what ends it
    void HandleFriendRequest(bool accept);
    void SendChallengeClicked();

    Ref<KivButton> Backing_KivButton, AcceptButton_KivButton, DenyButton_KivButton,
        AcceptChallengeButton_KivButton, SendChallengeButton_KivButton;
    Ref<Transform> Request_Transform, AcceptChallenge_Transform, InBattle_Transform;
    Ref<Sprite> OnlineIcon_Sprite, Picture_Sprite;
    Ref<TextureWidget> PictureTexture_TextureWidget;
    Ref<Label> NameLabel_Label, GuildLabel_Label, TrophyLabel_Label;
    Ref<CmpFriends> _cmpFriends;
    Ptr<FriendData> friendData;
    bool _inServerRequest = false;
};
