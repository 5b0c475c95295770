/*
 * Takes the player from an empty scene to the hub in one long routine that waits for its steps in
 * turn. Local settings and the first picture come first, then the connection, the login, the
 * definitions and the screens. Steps the game cannot do without go through a loop that asks the
 * player to retry until they succeed; asset bundles and the store are retried in the background.
 * Signals tie callbacks to routines: a callback fires one, the routine waits for it. The login
 * replaces the local settings by the server's, merged with what belongs to the device, so what
 * runs later must read the new ones.
 */
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "app/DioramaRefs.hpp"
#include "app/Morvane.hpp"
#include "app/ScreenLoading.hpp"
#include "content/GameRes.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/KivLogger.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/KivLocalNotifDef.hpp"
#include "definitions/SettingType.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "engine/draw/Bloom.hpp"
#include "engine/draw/GraphicsDriver.hpp"
#include "engine/ui/Panel.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "hub/UIInnerScreen.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "platform/KivPlatform.hpp"
#include "platform/LocalFiles.hpp"
#include "screens/social/PopupGDPR.hpp"
#include "screens/social/PopupOptionsPC.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/CmpBlur.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/popups/PopupDialogue.hpp"

constexpr float FADE_IN_SECONDS = 0.75f;                   // of the hub
constexpr float FIRST_PAUSE = 2, LONGEST_PAUSE = 5 * 60;   // seconds between two attempts

static Routine LoadIAPDefsCR(eLogLevel failure) {
    // Copies of a signal share one state: the lambdas hold copies, and the wait at the end sees
    // what they fire. Each failure has to fire it, or the caller would wait forever.
    const Signal ended;
    const auto fail = [ended, failure](const std::string& problem) {
        Log::Write(failure, problem);
        ended();
    };
    // An exception ends the attempt in the same way as a reported failure, so PersistCR can go on
    // to its next try.
    try {
        KivIAPPlatform::Initialize(ended, [fail](IKivIAPFailureReason reason) {
            fail(Formatted("[IAP] Failed to initialize IAP, error type: {0}", reason));
        });
    } catch (const std::exception& problem) {
        fail(Formatted("[KivIAP] Exception: {0}", problem.what()));
    }
    co_yield ended;
}

// What the game can be played without. It is reported once, and tried again less and less often until it runs.
static Routine PersistCR(Routine (*attempt)(eLogLevel failure), bool (*runs)(), Signal tried) {
    // The pauses are 2, 4, 8 and so on up to 256 seconds; the next would be 512 and is held at
    // 300, as are those after it.
    for (float pause = FIRST_PAUSE;; pause = std::min(pause * 2, LONGEST_PAUSE)) {
        // The signal has not fired during the first attempt, which therefore reports its failure
        // as an error. Later ones write it as information only.
        const eLogLevel failure = tried ? eLogLevel::Info : eLogLevel::Error;
        co_yield attempt(failure);
        if (runs()) break;
        // Whoever waits for the signal goes on after the first attempt, even a failed one, while
        // this loop continues in the background.
        tried();
        co_yield RealSeconds{pause};
    }
    // If the signal has fired already, an attempt failed before this one, and the hub may be
    // showing a page without these contents. A success at the first attempt needs no refresh.
    if (tried) WhenHubIsFree([] { ScreenMain::instance->selectedInnerScreen->ShowAnew(); });
    tried();
}

// From an empty scene to a player standing on the hub.
Routine Morvane::LoadingCR() {
    loadComplete = false;
    LoadLocalSettings();
    if (!Settings::Get("language").empty()) localSettings->initialLanguageSelected = false;   // it counts
    // If the game does not have the system's language, value_or keeps the one in the local
    // settings.
    if (!localSettings->initialLanguageSelected)   // the first picture already speaks the system's language
        localSettings->language = KivLoc::GetAvailableLanguage(KivPlatform::Instance().GetSystemLanguage())
                                      .value_or(localSettings->language);
    KivLoc::LoadLanguageFile(localSettings->language);
    localSettings->ApplySettings();
    if (localSettings->resolutionIndex != 0) PopupOptionsPC::ApplyResolution();
    KivUI::AddOverlayUI<ScreenOverlay>();
    KivUI::Show<ScreenLoading>();
    if (KivPlatform::Instance().SupportsGamepads()) input->ShowVirtualCursor();
    // The overlay is there from now on but stays invisible until FadeInOverlay brings it in with
    // the hub.
    ScreenOverlay::instance->panel->SetAlpha(0);
    PreloadCMP();
    // The listener is added before the default bundles load, so that it hears of them too.
    GameRes::OnAssetBundleLoaded.Add(this, &Morvane::OnAssetBundleLoaded);
    co_yield GameRes::LoadDefaultAssetBundlesCR(nullptr);
    KivAudio::PlayMusic(eMusicType::LoadingScreen, {.loadedClip = GameDefinition().loadingMusic});
    animations.PreloadStaticAnimations(preloadedAnimations);   // not sooner: the first picture would wait

    co_yield CheckInternetConnectionCR();
    co_yield GameRes::LoadLocCR();
    co_yield AutoDetectLanguageCR();
    KivUI::LocalizationChanged(localSettings->language);
    // This is started, not waited for: the remaining bundles load while the player logs in. Nobody
    // holds the signal passed here.
    StartRoutine(PersistCR(GameRes::LoadAllAssetBundlesCR, KivRes::AreAllBundlesLoaded, {}));
    if (!localSettings->sawGDPRPopup) co_yield PrivacyCR();
    co_yield LoginCR();
    KivUI::LocalizationChanged(KivLoc::currentLanguage);

    TutorialManager::LogFtueStep("Loading Defs from server");
    co_yield LoadDefinitionsCR();
    TutorialManager::LogFtueStep("Done loading Defs from server");
    TutorialManager::UpdateScriptedBattleStep("Loaded data.tar.gz");
    ScreenLoading::instance->SetLoadingProgress(0.5f);
    animations.PreloadPlayerAnimations();
    PreloadUnits();
    // The screens are built alongside the steps that follow; ShowMainScreenWhenReadyCR waits for
    // them at the end.
    const RoutineHandle screens = PreloadUI();
    const int64_t consent = PlayerManager::playerData->privacyPolicySeenUnix;
    const auto& defs = DefManager::globalGameDefs;
    // The local flag was tested before the login; this tests the account's own record. A negative
    // value asks in any case, and so does a consent older than the start of the present policy:
    // one at 1000 with a policy from 2000 is asked for anew.
    if (consent < 0 || (defs && DateTime::FromUnixSeconds(consent) < defs->privacyPolicyStartDateTime))
        co_yield PrivacyCR();
    TutorialManager::LogFtueStep("Loading IAP Items");
    const Signal triedStore;
    StartRoutine(PersistCR(LoadIAPDefsCR, KivIAPPlatform::IsInitialized, triedStore));
    // Only the first attempt is waited for, so a store that cannot be reached does not keep the
    // player from the hub.
    co_yield triedStore;
    TutorialManager::LogFtueStep("Done loading IAP Items");
    ScreenLoading::instance->SetLoadingProgress(0.9f);
    TutorialManager::UpdateScriptedBattleStep("Loaded IAP Shop defs");
    co_yield ShowMainScreenWhenReadyCR(screens);
    if (diorama) diorama->Leave();
    // The default has to be in the settings before EnableExtraFX reads them. It also has to come
    // after the login, which replaces the settings.
    if (!localSettings->setDefaultExtraFX) SetDefaultEffects();
    EnableExtraFX();
    // From here on Update pings friends, fetches results and regains crowns.
    loadComplete = true;

    const auto request = Ptr<SendLoadTimeRequest>::Make();
    request->loadMs = int(loadingSW.ElapsedMs());
    if (const auto notification = KivLocalNotifManager::GetNotificationCallback()) {
        KivLogger::Log("[CAME FROM LOCAL NOTIF]==> {0}", eKivLocalNotifType(notification->notifType));
        request->cameFromNotifType = notification->notifType;
    }
    KivApiServer::SendRequest("player/setLoadTime", request, {});
}

// Once on each device: later the player's own choice counts.
void Morvane::SetDefaultEffects() {
    const bool canShow = KivPlatform::Instance().SupportsPostprocessFX() && !GraphicsDriver::isSoftware;
    PlayerManager::UpdateSettingInst(Ptr<SettingsInst>::Make(int(eSettingType::UseExtraFX), canShow ? 1 : 0));
    PlayerDataMediator::SetSettingValue(PlayerManager::settings.GetList());
    localSettings->setDefaultExtraFX = true;
    SaveSettingsLocally();
}

void Morvane::EnableExtraFX() {
    const bool on = PlayerManager::GetSetting(int(eSettingType::UseExtraFX))->GetToggle() &&
                    KivPlatform::Instance().SupportsPostprocessFX();
    instance->postProcessor->SetEnabled(on);
    Device::graphicsTier = on ? 2 : 1;
    KivUI::CurrentSettings()->useBlur = on;
    if (on) return;
    // The list is emptied before the loop, which runs over the old contents. Changes that Enable
    // might make to the list cannot disturb it.
    for (const auto& blur : std::exchange(CmpBlur::activeBlurs, {}))
        if (blur) blur->Enable(false);
}

// Without a reason the connection is to blame.
static Routine AskToRetryCR(std::string reason) {
    // This is noted first, because the reason is moved into the message below.
    const bool isOffline = reason.empty();
    const Signal answered;
    Morvane::QueuePopupDialogue(
        {.title = KivLoc::GetText(isOffline ? "ui_initial_connection_error_title" : "ui_common_error"),
         .message = isOffline ? KivLoc::GetText("ui_initial_connection_error_message") : std::move(reason),
         .showCloseButton = isOffline,
         .canCloseWithEscape = false,
         .buttonText = KivLoc::GetText("ui_common_retry"),
         .buttonCallback = answered});
    co_yield answered;
}

// One attempt after the other until one succeeds, be it while the player still reads that it has failed.
static Routine InsistCR(std::function<void(const Signal& succeeded, const Signal& failed)> attempt) {
    const Signal succeeded;
    while (!succeeded) {
        // Each round needs its own failure signal, as one that has fired stays so. The success
        // signal is shared by all rounds: if an attempt that had failed still succeeds while the
        // question is open, the loop ends after the player's answer without another try.
        const Signal failed;
        attempt(succeeded, failed);
        const KeepWaiting ended{[succeeded, failed] { return !succeeded && !failed; }};
        co_yield ended;
        if (succeeded) co_return;
        // The exchange clears the reason as it takes it. Otherwise a later failure of the
        // connection would be shown with the text of an earlier error.
        co_yield AskToRetryCR(std::exchange(Morvane::instance->errorWhileLoading, ""));
    }
}

Routine Morvane::CheckInternetConnectionCR() {
    ScreenLoading::instance->SetLoadingToken("ui_loading_checking_connection");
    co_yield InsistCR([this](const Signal& succeeded, const Signal& failed) {
        KivApiServer::CheckVersion(
            KivPlatform::Instance().GetPlatformFolder(),
            [succeeded](const CheckVersionResponse&) { succeeded(); },
            [failed](const std::string&) { failed(); },
            [this] {
                // Neither signal fires on this path, so loading stays here behind a message
                // without a button.
                ShowForGood("ui_initial_connection_error_title",
                            KivLoc::GetText("ui_initial_connection_invalid_platform"), {.showButton = false});
            },
            failed);
    });
    co_yield InsistCR([this](const Signal& succeeded, const Signal& failed) {
        const auto take = [this, succeeded, failed](GetServerListResponse& answer) {
            // An answer that arrives but reports no success counts as a failed attempt, like no
            // answer at all.
            if (!answer.success) return failed();
            matchMakingServers = answer.serverData.matchMakingServers;
            KivApiServer::SetStaticUrls(answer.serverData.staticUrls);
            FindBestLobbyServer();
            succeeded();
        };
        KivApiServer::SendRequest<GetServerListResponse>("game/getServers", Ptr<BaseServerRequest>::Make(),
                                                         take, failed);
    });
}

Routine Morvane::AutoDetectLanguageCR() {
    if (!localSettings->initialLanguageSelected) co_yield ScreenLoading::instance->DetectLanguageCR();
    ScreenLoading::instance->ShowLoadingLabels(true);
    co_yield NextFrame{};
}

// The time that the player takes to read is not loading time.
Routine Morvane::PrivacyCR() {
    if (!KivPlatform::Instance().HasPrivacyPolicy()) co_return;
    // PrivacyCR may run twice in one start; each time the stopwatch pauses and then continues from
    // where it stood.
    loadingSW.Stop();
    KivUI::Show<PopupGDPR>();
    co_yield KeepWaiting{[] { return KivUI::IsShowingUI<PopupGDPR>(); }};
    loadingSW.Continue();
    localSettings->sawGDPRPopup = true;
    SaveSettingsLocally();
}

static Routine TellOfSaveFileCR(const char* messageToken, const char* buttonToken) {
    const Signal answered;
    Morvane::QueuePopupDialogue({.title = KivLoc::GetText("ui_common_error"),
                                 .message = TextWith(messageToken, "{FILE}", LocalFiles::GetSaveFilepath()),
                                 .showCloseButton = false,
                                 .canCloseWithEscape = false,
                                 .buttonText = KivLoc::GetText(buttonToken),
                                 .buttonCallback = answered});
    co_yield answered;
}

// What is played without it on the disk would be lost. The file before it may still lead to an account.
static Routine KeepIdentityCR(NewAccountData account) {
    // The new file is written only once the old one has been moved aside, so a failed move never
    // leads to overwriting it. After each failure the player is told, and both steps are tried
    // again.
    while (!LocalFiles::MoveAside(LocalFiles::GetSaveFilepath()) ||
           !KivPlatform::Instance().CreateNewSaveFile(account.guid, account.isLinked))
        co_yield TellOfSaveFileCR("ui_save_file_unwritable", "ui_common_retry");
}

Routine Morvane::LoginCR() {
    ScreenLoading::instance->SetLoadingToken("ui_loading_loading_account");
    KivPlatform& platform = KivPlatform::Instance();
    if (platform.HasUnreadableSaveFile()) {
        co_yield TellOfSaveFileCR("ui_save_file_unreadable", "ui_save_file_go_on");
        platform.InitPlatform();   // it may have been repaired meanwhile
    }
    // A save file that is not linked identifies the player by itself, so the social login is
    // skipped for it.
    if (!platform.saveData || platform.saveData->linked) {
        const Signal ended;
        platform.SocialLogin(ended);
        co_yield ended;
    }
    // The callback shares ownership of this holder, so its result has a place to go whenever the
    // answer comes.
    const auto login = std::make_shared<LoadPlayerResponse>();
    const Routine logIn = InsistCR([login](const Signal& succeeded, const Signal& failed) {
        KivPlatform::Instance().ServerLogin(
            [login, succeeded](const Ptr<PlayerClientData>& player, const NewAccountData& account) {
                login->playerData = player;
                login->newAccountData = account;
                succeeded();
            },
            failed);
    });
    co_yield logIn;
    // A server that this device visits may know its identity, or take it on for a new account. Without one, the games
    // service may have led to an account of another device, which must outlive the link.
    const std::string guid = platform.GetGuid();
    // With the guid A on the device, a new account B is written to disk, while a new account A or
    // an existing account leaves the file alone. Without a guid, whatever account came back is
    // written.
    if (guid.empty() || (login->newAccountData.isNew && login->newAccountData.guid != guid))
        co_yield KeepIdentityCR(login->newAccountData);
    InitializePlayerData(login->playerData);
}

// The server's copy of the settings counts, but for what belongs to this device.
void Morvane::InitializePlayerData(const Ptr<PlayerClientData>& player) {
    KivApiServer::SetPlayerIdAndToken(player->id, player->authToken);
    PlayerManager::Initialize(player);
    if (!player->finishedTutorial) TutorialManager::SetTutorialTrackingId(player->tutorialId);
    if (!PlayerManager::IsFinishedFTUE()) TutorialManager::StartNewFTUE();
    SeenFlags::currentFlags = SeenFlag(player->seenFlags);
    // Both names are references: merged is the server's object, local the present one. The fields
    // must be copied before localSettings is pointed at the merged object below, since the old one
    // may be gone after that.
    MorvanePlayerSettings& merged = *player->settings;
    const MorvanePlayerSettings& local = *localSettings;
    merged.initialLanguageSelected = local.initialLanguageSelected;
    merged.setDefaultExtraFX = local.setDefaultExtraFX;
    merged.musicVolume = local.musicVolume;
    merged.soundVolume = local.soundVolume;
    merged.tipData = local.tipData;
    merged.enableShowPing = local.enableShowPing;
    merged.resolutionIndex = local.resolutionIndex;
    merged.sawGDPRPopup = true;
    localSettings = player->settings;
    localSettings->ApplySettings();
    SaveSettingsLocally();
}

Routine Morvane::LoadDefinitionsCR() {
    ScreenLoading::instance->SetLoadingToken("ui_loading_downloading_defs");
    ScreenLoading::instance->SetLoadingProgress(0.1f);
    co_yield InsistCR([this](const Signal& succeeded, const Signal& failed) {
        StartRoutine(GameRes::LoadDefsCR([this, succeeded, failed](bool loaded) {
            if (loaded) return succeeded();
            // The text is set before the signal fires, because InsistCR takes it as the reason to
            // show once the attempt has failed.
            errorWhileLoading = KivLoc::GetText("ui_failed_to_download_data");
            failed();
        }));
    });
}

static void FadeIn(const Ref<UIBase>& ui) {
    if (ui && ui->panel) GAME::RunCR(KivCR::FadeCR(ui->panel, 0, 1, FADE_IN_SECONDS));
}

void Morvane::FadeInOverlay() { FadeIn(ScreenOverlay::instance); }

Routine Morvane::ShowMainScreenWhenReadyCR(RoutineHandle screens) {
    co_yield screens;
    FadeIn(ScreenMain::instance);
    FadeInOverlay();
    loadingSW.Stop();
    // This ends the Loading state, so server errors from now on become popups instead of reasons
    // to retry. The stopwatch has stopped before, and LoadingCR reads it afterwards.
    ShowMainScreen(eMainSelectionType::Home, true);
}
