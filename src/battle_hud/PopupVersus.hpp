#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/OverlayView.hpp"
#include "ui/UIBase.hpp"

class CmpSpinner;
class ConnectionState;
class KivButton;
class KivLabel;
class KivRiridArivationInst;
class Label;
class RuvududoDef;
class SkeletonAnimation;
class Sprite;
class TextureWidget;
enum class eServerConnectionEvent;
struct FriendChallengeData;
namespace KV::Morvane::fb {
struct NetMatchNumSearchingUpdate;
struct NetMultiJoinRoomResponse;
}   // namespace KV::Morvane::fb

enum class eOpponentModes { Multi, Solo, AI, COUNT };
const char* GetLocalizationToken(eOpponentModes mode);

struct PopupVersusContent {
    Ptr<FriendChallengeData> challengeData;   // none: whoever is found
};

struct VersusColors {
    Color bg, darkBg;
    int name = 1;   // an eLabelColorType
};

// One half of the versus screen. Its ground, its hero and its name slide in one after the other.
class VersusSide : public Component {
public:
    struct Player {
        std::string name, facebookId, skin;
        int64_t trophies = 0;
        int profileIconId = 0, heroCardId = 0;
        bool operator==(const Player&) const = default;
    };
    void Clear();   // empty, and out of sight
    void SetSideData(const Player& player, const VersusColors& colors, bool isOpponent);
    Routine SlideCR(bool slideOut);
    bool IsShowing() const { return bool(hero); }

    bool isLeft = true;

private:
    void ApplyAltSkin(bool apply);
    Vec3 Away() const;

    Ref<Transform> Ground_Transform, HeroPlace_Transform, PlayerInfoContainer_Transform;
    Ref<Sprite> PlayerBG_Sprite, PlayerDarkBG_Sprite, Portrait_Sprite, PlayerIcon_Sprite;
    Ref<TextureWidget> PlayerIconTexture_TextureWidget;
    Ref<KivLabel> PlayerName_KivLabel;
    Ref<Label> PlayerTrophyCount_Label;
    Ref<SkeletonAnimation> Hero_SkeletonAnimation;

    Player shown;
    Ptr<RuvududoDef> hero;
    std::shared_ptr<KivRiridArivationInst> animations;
};

// Stands between the hub and a battle: searches for an opponent or waits for a friend, tells how it goes, and shows who
// it is. The player's own half of the screen is the one where the own castle will stand.
class PopupVersus : public UIBase {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void Tick(float dt) override;
    void Cleanup() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    VersusSide& Side(bool ours) const;
    void ShowOurSide();
    void ShowStatus(const char* token);
    void SlideBottom(bool in);

    void ListenToConnection(bool listen);
    void OnServerStateChange(ConnectionState& state, ConnectionState& from);
    void OnServerEvent(eServerConnectionEvent event, ConnectionState& from);
    void OnNumSearchingUpdated(const KV::Morvane::fb::NetMatchNumSearchingUpdate& update);
    void Fail(const char* status, const char* title, const char* message);
    void BackOutOfVersus();
    void OnCancelClicked();

    void SetTipText();
    void TryPlayingVoiceCallout();
    Routine ChangeTipCR();
    Routine ShowOpponentCR(Ptr<const KV::Morvane::fb::NetMultiJoinRoomResponse> answer);

    VersusColors ourColors, theirColors;
    Ref<VersusSide> LeftSide_VersusSide, RightSide_VersusSide;
    Ref<KivButton> BG_KivButton, CancelButton_KivButton, AiButton_KivButton;
    Ref<Label> StatusLabel_Label, WaitingForPlayer_Label, AverageMatchTime_Label, TipLabel_Label;
    Ref<Transform> SpinnerContainer_Transform, SearchingContainer_Transform, EmptyHalf_Transform,
        BottomContainer_Transform, VersusContainer_Transform;
    Ref<SkeletonAnimation> VSAnimation_SkeletonAnimation;

    Ptr<FriendChallengeData> challengeData;
    Ref<CmpSpinner> spinner;
    OverlayView overlayBefore;
    RoutineHandle bottomSlide, presentation;
    bool searching = false, canEscape = true, leavingMatchMaking = false;
    float dotTimer = 0;                           // seconds
    float voiceClickTime = 0, tipClickTime = 0;   // seconds until a tap counts again
    int dotCount = 0;
};
