/*
 * Picks the platform for the device and holds the general behaviour that the phone classes
 * override in part. InitPlatform loads the save file, sets up ads and listens for links. A login
 * counts only if its answer brings usable keys. Receipts are unpacked in VerifyReceipt and go on
 * to the virtual VerifyPurchasePayload, so a subclass only has to send its own request. saveData
 * is the state shared by the save file methods: loaded at the start, replaced by CreateNewSaveFile
 * and written by SaveDataFileToDisk.
 */
#include "platform/KivPlatform.hpp"
#include "account/KivApiServer.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/PurchaseServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "definitions/SettingsDef.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "engine/device/Services.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivAndroidPlatform.hpp"
#include "platform/KivIOSPlatform.hpp"
#include "platform/LocalFiles.hpp"
#include "ui/KivUICoordinates.hpp"

KV_ENUM(eKivPlatform, Editor, Steam, MAS, Google, IOS, Xiaomi, Switch, UWP, XboxOne, Playstation4, Count)
KV_RECORD(KivPlatformData, void, (guid, Hidden), linked, isNew)

KivPlatform& KivPlatform::Instance() {
    // Built on the first call and kept until the program ends; the language runs this initializer
    // once even if several threads arrive together.
    static const std::unique_ptr<KivPlatform> instance = [] {
        switch (Device::System()) {
        case eSystem::Android: return std::unique_ptr<KivPlatform>(new KivAndroidPlatform);
        case eSystem::IPhone: return std::unique_ptr<KivPlatform>(new KivIOSPlatform);
        default: return std::unique_ptr<KivPlatform>(new KivPlatform);
        }
    }();
    // Looked up on each call, so setting or clearing standIn takes effect at once. The real
    // platform is built in either case.
    return standIn ? *standIn : *instance;
}

eKivPlatformFlags KivPlatform::GetPlatformFlags() const { return eKivPlatformFlags::PC; }
std::string KivPlatform::GetNoProductInfoText() const {
    return KivLoc::GetText("ui_failed_to_load_iap_products_general");
}

std::string KivPlatform::GetSystemLanguage() const { return Device::Language(); }

std::string KivPlatform::StripUnicodeCharacters(std::string name) {
    // In UTF-8 every byte of a character beyond ASCII is above 0x7F, so whole characters vanish
    // and no fragments stay: "Café" becomes "Caf". The cast matters where char is signed, as such
    // bytes would be negative there and pass as ASCII.
    std::erase_if(name, [](char c) { return static_cast<unsigned char>(c) > 0x7F; });
    return name;
}

InputManager& KivPlatform::GetInputManager() { return NullInputManager::Instance(); }

bool KivPlatform::Ads_Supported() const { return !Settings::Is("ads", "unsupported"); }

void KivPlatform::Ads_Init() {
    // A second call changes nothing. In the editor ADS stays null unless the setting has a value,
    // so the methods below have to check it.
    if (ADS || (GetPlatformType() == eKivPlatform::Editor && Settings::Get("ads").empty())) return;
    ADS = std::make_unique<MobileAds>(GetPlatformType() == eKivPlatform::IOS);
}

void KivPlatform::Ads_SetNetworks(std::vector<eAdNetwork> video, std::vector<eAdNetwork> interstitial) {
    if (ADS) ADS->SetNetworks(std::move(video), std::move(interstitial));
}

void KivPlatform::Ads_ShowVideo(std::function<void(bool)> completion, eAdNetwork network) {
    // Without ads the completion gets true at once, so the caller is not left waiting for a video
    // that cannot come.
    ADS ? ADS->ShowVideo(std::move(completion), network) : SafeInvoke(completion, true);
}

void KivPlatform::Ads_ShowInterstitial(eAdNetwork network, std::function<void()> completion) {
    if (ADS) ADS->ShowInterstitial(network, std::move(completion));
}

void KivPlatform::InitPlatform() {
    saveData = LocalFiles::LoadDataFile<KivPlatformData>(LocalFiles::GetSaveFilepath(), true);
    if (Ads_Supported()) {
        const std::vector networks{eAdNetwork::EngineAds, eAdNetwork::AdMob};
        // Has to come before the networks are set, because Ads_SetNetworks does nothing while ADS
        // is null.
        Ads_Init();
        Ads_SetNetworks(networks, networks);
    }
    // The listener keeps this, so the platform must live as long as links can arrive.
    Services::ListenToLinks([this](const LinkActivation& activation) { HandleDeepLink(activation); });
}

// There is none here.
void KivPlatform::SocialLogin(std::function<void()> completion) { SafeInvoke(completion); }

// The stand-in grants whatever is asked.
void KivPlatform::FacebookLogin(const std::string& /*readPermission*/,
                                std::function<void(const std::string& userId)> completion) {
    // The id is read after authentication has ended, not before. The outcome is ignored, so
    // completion also runs after a failure, with whatever id there is then.
    Services::SocialNetwork().Authenticate([completion = std::move(completion)](bool) {
        SafeInvoke(completion, Services::SocialNetwork().Id());
    });
}

constexpr size_t SESSION_KEY = 32;   // bytes

// Measures the decoded bytes, not the text: a key of 32 bytes takes 44 characters in Base64, the
// last one being padding. Text that cannot be decoded makes the decoder throw, which counts as no
// key here and does not escape into the login.
static bool IsSessionKey(const std::string& encoded) {
    try {
        return Cipher::FromBase64(encoded).size() == SESSION_KEY;
    } catch (const std::exception&) {
        return false;
    }
}

// Without both keys no match could be joined.
static bool IsUsable(const PlayerClientData& player) {
    return player.id != 0 && IsSessionKey(player.clientWriteKeyEncoded) &&
           IsSessionKey(player.serverWriteKeyEncoded);
}

std::function<void(LoadPlayerResponse&)> KivPlatform::LoginAnswer(LoginCallback completed,
                                                                  std::function<void()> failed) {
    return [completed = std::move(completed), failed = std::move(failed)](LoadPlayerResponse& answer) {
        // success is tested first because playerData is dereferenced right after it. An answer
        // that claims success but brings id 0 or a bad key ends in failed, so completed never
        // receives such an account.
        if (answer.success && IsUsable(*answer.playerData))
            completed(answer.playerData, answer.newAccountData);
        else
            SafeInvoke(failed);
    };
}

void KivPlatform::ServerLogin(LoginCallback completed, std::function<void()> failed) {
    const auto request = Ptr<EditorLoadPlayerRequest>::Make();
    request->guid = GetGuid();
    request->language = KivLoc::currentLanguage;
    // failed covers both a rejected answer and a failed request.
    KivApiServer::SendRequest<LoadPlayerResponse>("editor/login", request,
                                                  LoginAnswer(std::move(completed), failed), failed);
}

void KivPlatform::LinkSocialAccount(LinkCallback completion) { SafeInvoke(completion, false, false); }
void KivPlatform::UnlinkSocialAccount(std::function<void(bool)> completion) { SafeInvoke(completion, false); }

void KivPlatform::VerifyReceipt(const Purchase& purchase, const std::string& receipt,
                                PurchaseCallback completion) {
    // The receipt is JSON around a Payload, and only that inner part is passed on. If it cannot be
    // read or is empty, the server is not asked and completion gets null, which KivIAP takes as no
    // verdict and not as a refusal.
    PurchaseReceipt read;
    if (Json::Read(receipt, read) && !read.Payload.empty())
        VerifyPurchasePayload(purchase, read.Payload, std::move(completion));
    else
        SafeInvoke(completion, nullptr);
}

// There is no real store here, so the payload proves nothing.
void KivPlatform::VerifyPurchasePayload(const Purchase& purchase, const std::string& payload,
                                        PurchaseCallback completion) {
    // Filled by position, with the empty braces for the base record, so the values must follow the
    // order of the record's fields. Unlike the iOS request this one names the product.
    const auto request =
        Ptr<EditorVerifyPurchaseRequest>::Make(EditorVerifyPurchaseRequest{{},
                                                                           purchase.product,
                                                                           purchase.scheduleType,
                                                                           purchase.scheduleId,
                                                                           purchase.limitedStoreId,
                                                                           purchase.limitedStoreItemId,
                                                                           payload});
    KivApiServer::SendRequest<VerifyPurchaseResponse>("editor/verifyPurchase", request,
                                                      PurchaseAnswer(completion),
                                                      [completion] { SafeInvoke(completion, nullptr); });
}

std::function<void(VerifyPurchaseResponse&)> KivPlatform::PurchaseAnswer(PurchaseCallback completion) {
    return [completion = std::move(completion)](VerifyPurchaseResponse& answer) {
        // There are two levels of success. If the answer itself has none, completion gets null and
        // the purchase stays pending; a refusal that is to be refunded must come as a successful
        // answer whose purchaseResult says no.
        SafeInvoke(completion, answer.success ? answer.purchaseResult : nullptr);
    };
}

void KivPlatform::ShowMoreGames() const {
    // The address given here applies when the setting is absent.
    Services::OpenLink(Settings::Get("games-page", "https://morvane.example/games"));
}

void KivPlatform::OpenStorePage() {
    Services::OpenLink(Settings::Get("store-page", "https://morvane.example/store"));
}

void KivPlatform::Share(const std::string& text) {
    Services::Share(text);
    // The text has been shared by now; only the confirmation at the pointer needs the overlay, so
    // its absence is no reason to stop.
    if (ScreenOverlay::instance)
        ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("ui_share_copied"),
                                                   Vec3(KivUICoordinates::MousePosWorld(), 0));
}

void KivPlatform::QueueUpDeepLink(const LinkActivation& activation) {
    // Links are compared by address alone. If one address arrives twice, the first activation
    // stays in the queue and the second is dropped, whatever else it carries.
    if (std::ranges::count(activationLinkQueue, activation.address, &LinkActivation::address) == 0)
        activationLinkQueue.push_back(activation);
}

bool KivPlatform::HasUnreadableSaveFile() const {
    // An empty guid alone may just mean a first start; only together with an existing file does it
    // show that loading failed. It tells this apart only after InitPlatform has tried to load.
    return GetGuid().empty() && Files::Exists(LocalFiles::GetSaveFilepath());
}

bool KivPlatform::CreateNewSaveFile(const std::string& guid, bool linked) {
    // The new data counts in memory even if the write fails, as the result speaks only of the
    // disk.
    saveData = Ptr<KivPlatformData>::Make(KivPlatformData{guid, linked, false});
    return SaveDataFileToDisk();
}

bool KivPlatform::SaveDataFileToDisk() const {
    // saveData is dereferenced unchecked, so it must have been loaded or created before.
    return LocalFiles::SaveDataFile(LocalFiles::GetSaveFilepath(), *saveData, true);
}
