#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/device/Services.hpp"
#include "platform/MobileAds.hpp"
#include <functional>
#include <string>

class AchievementDef;
class InputManager;
struct NewAccountData;
struct LoadPlayerResponse;
struct PlayerClientData;
struct PurchaseResult;
struct VerifyPurchaseResponse;
enum class eKivPlatformFlags;

enum class eKivPlatform {
    Editor,
    Steam,
    MAS,
    Google,
    IOS,
    Xiaomi,
    Switch,
    UWP,
    XboxOne,
    Playstation4,
    Count
};

// Who this device is to the server. Without it the player begins anew.
struct KivPlatformData {
    std::string guid;
    bool linked = false;   // to an account of the system's games service
    bool isNew = false;
};

// What the store has sold. The rest tells where in the game it was offered; -1: nowhere special.
struct Purchase {
    std::string product;
    int scheduleType = -1, scheduleId = -1;   // of a timed offer
    int limitedStoreId = -1, limitedStoreItemId = -1;
};

// Where the game meets the system that it runs on. This is the desktop; the phones change what differs there. The
// device says which of them runs, or the setting "system" does.
class KivPlatform {
public:
    using LoginCallback = std::function<void(const Ptr<PlayerClientData>&, const NewAccountData&)>;

    static KivPlatform& Instance();
    static inline KivPlatform* standIn = nullptr;   // takes its place, for tests
    virtual ~KivPlatform() = default;

    Ptr<KivPlatformData> saveData;                     // none before this device's first login
    std::vector<LinkActivation> activationLinkQueue;   // they wait until the hub is idle

    static eKivPlatform CurrentType() { return Instance().GetPlatformType(); }
    static bool IsGoogle() { return CurrentType() == eKivPlatform::Google; }
    static bool IsSteam() { return CurrentType() == eKivPlatform::Steam; }
    // Switches of the build, for what only some editions have. This one has none of it.
    static bool IsPC() { return false; }
    static bool IsMobile() { return false; }

    virtual void InitPlatform();
    virtual void Tick() {}
    virtual void Shutdown() {}
    virtual eKivPlatform GetPlatformType() const { return eKivPlatform::Editor; }
    virtual eKivPlatformFlags GetPlatformFlags() const;   // which of the player's settings exist here
    virtual std::string GetPlatformFolder() const { return "android"; }   // the server's name for our content
    virtual bool SupportsPostprocessFX() const { return true; }
    virtual float GetUIScaling() const { return 1; }   // of what stands at the corners of the screen
    virtual std::string GetSystemLanguage() const;     // such as "de_DE"
    virtual bool HasPrivacyPolicy() const { return true; }
    virtual bool SupportsFacebook() const { return true; }
    virtual std::string GetNoProductInfoText() const;
    virtual InputManager& GetInputManager();
    virtual bool SupportsGamepads() const { return false; }
    virtual bool SupportsDeckShare() const { return true; }
    static bool IsTooltipON() { return false; }   // of things that the pointer rests on

    static std::string StripUnicodeCharacters(std::string name);   // the server keeps names of plain letters

    // The system's games service; the completion comes whatever the player decides there.
    virtual void SocialLogin(std::function<void()> completion);
    virtual bool IsAuthenticated() const { return true; }
    virtual std::string GetPlatformId() const { return GetGuid(); }
    virtual void ForceLogout() {}

    // Ties the account to the player of the games service, who then finds it again on every device.
    using LinkCallback = std::function<void(bool success, bool platformIdInUse)>;
    virtual void LinkSocialAccount(LinkCallback completion);
    virtual void UnlinkSocialAccount(std::function<void(bool success)> completion);
    // Completes with the player's id there; without one when there is no such service, or the player gave up.
    virtual void FacebookLogin(const std::string& readPermission,
                               std::function<void(const std::string& userId)> completion);
    virtual void SubmitAchProgress(const AchievementDef&, float /*0 to 1*/) {}   // to the games service

    // Has the server confirm a purchase and say what it has brought. Completes without a result when it does not.
    using PurchaseCallback = std::function<void(const Ptr<PurchaseResult>&)>;
    void VerifyReceipt(const Purchase& purchase, const std::string& receipt, PurchaseCallback completion);

    // Videos. A desktop has none and pays at once, unless the setting "ads" asks for the stand-in of the phones'.
    // The completion of a video always comes, with true when it was watched to its end.
    bool Ads_Supported() const;   // everywhere, but for `--set ads=unsupported`
    void Ads_Init();
    void Ads_SetNetworks(std::vector<eAdNetwork> video, std::vector<eAdNetwork> interstitial);
    void Ads_ShowVideo(std::function<void(bool)> completion, eAdNetwork network = eAdNetwork::Auto);
    void Ads_ShowInterstitial(eAdNetwork network, std::function<void()> completion);
    bool Ads_IsVideoReady() const { return !ADS || ADS->IsVideoReady(); }
    bool Ads_IsInterstialReady(eAdNetwork network = eAdNetwork::Auto) const {
        return !ADS || ADS->IsInterstitialReady(network);
    }
    bool Ads_IsShowingInterstitial() const { return ADS && ADS->IsShowingInterstitial(); }
    void Ads_ShowBanner(BannerPosition) {}   // no system has banners
    void Ads_HideBanner() {}
    bool Ads_IsShowingBanner() const { return false; }

    // Pages outside the game. Settings hold their addresses.
    virtual void ShowMoreGames() const;
    static void OpenStorePage();   // where the game's updates are
    virtual void OpenRateUsLink() const {}
    virtual void OpenGameURL() const {}
    static void Share(const std::string& text);   // by way of the clipboard, and the player is told so
    void HandleDeepLink(const LinkActivation& activation) { HandleDeepLinkInternal(activation); }
    void QueueUpDeepLink(const LinkActivation& activation);

    // One of the two is called.
    virtual void ServerLogin(LoginCallback completed, std::function<void()> failed);

    std::string GetGuid() const { return saveData ? saveData->guid : ""; }
    bool HasUnreadableSaveFile() const;
    bool CreateNewSaveFile(const std::string& guid, bool linked);   // whether it is on the disk
    bool SaveDataFileToDisk() const;

protected:
    KivPlatform() = default;
    virtual void HandleDeepLinkInternal(const LinkActivation& activation) { QueueUpDeepLink(activation); }
    std::unique_ptr<MobileAds> ADS;
    static std::function<void(LoadPlayerResponse&)> LoginAnswer(LoginCallback completed,
                                                                std::function<void()> failed);
    virtual void VerifyPurchasePayload(const Purchase& purchase, const std::string& payload,
                                       PurchaseCallback completion);
    static std::function<void(VerifyPurchaseResponse&)> PurchaseAnswer(PurchaseCallback completion);
};
