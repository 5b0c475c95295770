#pragma once
#include "ui/UIBase.hpp"

class CmpSpinner;
class ConnectionState;
class KivButton;
class Label;
class SkeletonAnimation;
enum class eServerConnectionEvent;
namespace KV::Morvane::fb {
struct NetMultiJoinRoomResponse;
}

// Searches for an opponent, shows who it is, and begins the battle.
class PopupVersus : public UIBase {
public:
    void OnCreated() override;
    void Init() override;
    void Tick(float dt) override;
    void Cleanup() override;

    Ref<KivButton> CancelButton_KivButton;
    Ref<Label> StatusLabel_Label, OwnName_Label, OtherName_Label;
    Ref<Transform> SpinnerContainer_Transform, Found_Transform;
    Ref<SkeletonAnimation> OwnHero_SkeletonAnimation, OtherHero_SkeletonAnimation;

private:
    void OnStateChange(ConnectionState& state, ConnectionState& from);
    void OnServerEvent(eServerConnectionEvent event, ConnectionState& from);
    void Joined(const KV::Morvane::fb::NetMultiJoinRoomResponse& answer);
    Routine BeginCR();

    Ref<CmpSpinner> spinner;
    bool found = false, cancelled = false;
};
