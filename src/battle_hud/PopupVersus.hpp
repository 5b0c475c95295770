#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/OverlayElement.hpp"
#include "ui/UIBase.hpp"

class CmpSpinner;
class ConnectionState;
class KivButton;
class Label;
class RuvududoDef;
class SkeletonAnimation;
class Sprite;
enum class eServerConnectionEvent;
namespace KV::Morvane::fb {
struct NetMatchNumSearchingUpdate;
struct NetMultiJoinRoomResponse;
}   // namespace KV::Morvane::fb

// Stands between the hub and a battle: searches for an opponent, tells how it goes, and shows who it is. The player's own
// half of the screen is the one where the own castle will stand.
class PopupVersus : public UIBase {
public:
    void OnCreated() override;
    void Init() override;
    void Tick(float dt) override;
    void Cleanup() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

    Ref<KivButton> BG_KivButton, CancelButton_KivButton;
    Ref<Label> StatusLabel_Label, AverageMatchTime_Label, TipLabel_Label;
    Ref<Transform> SpinnerContainer_Transform, SearchingContainer_Transform, BottomContainer_Transform,
        VersusContainer_Transform;
    Ref<Transform> LeftSide_Transform, RightSide_Transform;
    Ref<Label> LeftPlayerName_Label, LeftPlayerTrophyCount_Label, RightPlayerName_Label,
        RightPlayerTrophyCount_Label;
    Ref<Sprite> LeftPlayerBG_Sprite, LeftPortrait_Sprite, LeftPlayerIcon_Sprite, RightPlayerBG_Sprite,
        RightPortrait_Sprite, RightPlayerIcon_Sprite;
    Ref<SkeletonAnimation> LeftHero_SkeletonAnimation, RightHero_SkeletonAnimation;

private:
    struct Side {
        Ref<Transform> shown;   // hero and name
        Ref<Sprite> ground, portrait, icon;
        Ref<Label> name, trophies;
        Ref<SkeletonAnimation> hero;
        float away;   // where it comes from
    };
    struct Player {
        std::string name;
        int64_t trophies;
        int profileIconId, heroCardId;
        std::string skin;
    };
    void ShowSide(const Side& side, const Player& player, bool ours);

    void OnStateChange(ConnectionState& state, ConnectionState& from);
    void OnServerEvent(eServerConnectionEvent event, ConnectionState& from);
    void OnNumSearchingUpdated(const KV::Morvane::fb::NetMatchNumSearchingUpdate& update);
    void ListenToConnection(bool listen);
    void Fail(const char* status, const char* title, const char* message);
    void BackOutOfVersus();
    void OnCancelClicked();
    void SetTipText();
    void NextTip();
    Routine ShowOpponentCR(Ptr<const KV::Morvane::fb::NetMultiJoinRoomResponse> answer);

    Side left, right;
    Ref<CmpSpinner> spinner;
    OverlayElementType previousMask{};
    bool isSearching = false, canEscape = true, isLeaving = false;
    float searchTime = 0, sinceTip = 0;
    int shownDots = -1;
};
