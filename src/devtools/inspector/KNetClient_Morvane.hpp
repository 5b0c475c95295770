#pragma once
#include "devtools/inspector/KNetClient.hpp"

class UnitAvatar;
struct DevicePersistentData;
struct PlayerClientData;

// What a console sees first. It shows the properties that are marked KNetFun.
class InspectClass {
public:
    Ptr<PlayerClientData> ClientData() const;
    Vec2 UITeamDragDT() const;   // when a press on the Team page becomes a drag
    void SetUITeamDragDT(Vec2 value);
    float UITeamCurveMax() const;   // of its collection's momentum; 0 without the page
    void SetUITeamCurveMax(float value);
    Ref<UnitAvatar> HeroAvatar() const;   // both none without a battle
    Ref<UnitAvatar> EnemyAvatar() const;
    Ptr<DevicePersistentData> DeviceData() const;
};

class KNetClient_Morvane : public KNetClient {
public:
    static void AddToScene();   // when a console's address is set, and the scene has no client yet

    Ptr<InspectClass> InspectMe = Ptr<InspectClass>::Make();

    KNetValue GetInspectObject() override { return KNetValue::Of(InspectMe); }

protected:
    std::vector<std::string> GetSecrets() override;
};
