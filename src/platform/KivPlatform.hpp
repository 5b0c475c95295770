#pragma once
#include "engine/core/Ptr.hpp"
#include <functional>
#include <string>

class AchievementDef;
struct NewAccountData;
struct PlayerClientData;

enum class eKivPlatform {
    Editor, Steam, MAS, Google, IOS, Xiaomi, Switch, UWP, XboxOne, Playstation4, Count
};

// Who this device is to the server. Without it the player begins anew.
struct KivPlatformData {
    std::string guid;
    bool linked = false;   // to an account of the system's games service
    bool isNew = false;
};

// Where the game meets the system that it runs on. This is the desktop; other systems change what differs there.
class KivPlatform {
public:
    using LoginCallback = std::function<void(const Ptr<PlayerClientData>&, const NewAccountData&)>;

    static KivPlatform& Instance();
    virtual ~KivPlatform() = default;

    Ptr<KivPlatformData> saveData;   // none before this device's first login

    virtual void InitPlatform();
    virtual eKivPlatform GetPlatformType() const { return eKivPlatform::Editor; }
    virtual std::string GetPlatformFolder() const { return "android"; }   // the server's name for our content
    virtual bool SupportsPostprocessFX() const { return true; }
    virtual bool HasPrivacyPolicy() const { return true; }

    // The system's games service; the completion comes whatever the player decides there.
    virtual void SocialLogin(std::function<void()> completion);
    // Completes with the player's id there; without one when there is no such service, or the player gave up.
    virtual void FacebookLogin(std::function<void(const std::string& userId)> completion);
    virtual void SubmitAchProgress(const AchievementDef&, float /*0 to 1*/) {}   // to the games service

    // One of the two is called.
    virtual void ServerLogin(LoginCallback completed, std::function<void()> failed);

    std::string GetGuid() const { return saveData ? saveData->guid : ""; }
    void CreateNewSaveFile(const std::string& guid, bool linked);

protected:
    KivPlatform() = default;
};
