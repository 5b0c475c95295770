/*
 * Sets up the application's services, drives them frame by frame, and takes them down for a
 * reload. The start ends by launching the loading routine; from then on the update passes input,
 * platform, server traffic, battle and tutorial along in a fixed order, and adds the hub's polling
 * once loading is complete and a player is known. Conditions that the server reports arrive as
 * callbacks, which become a lasting message, a reason to retry or a delayed popup, depending on
 * the state. A reload empties what is class-wide before the scene starts again, as static state
 * would otherwise pass to the next instance.
 */
#include "app/Morvane.hpp"
#include "account/CrownEnergy.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/RewardRecords.hpp"
#include "app/BuildSettings.hpp"
#include "app/DioramaRefs.hpp"
#include "battle/BattleStage.hpp"
#include "battle/CmpTip.hpp"
#include "battle/Game.hpp"
#include "battle/KSpawner.hpp"
#include "battle_hud/CmpDamage.hpp"
#include "content/GameRes.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/KivLogger.hpp"
#include "core/NumberExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/Definitions.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/KivLocalNotifDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "engine/draw/Bloom.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/UICamera.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "platform/KivPlatform.hpp"
#include "platform/WebPages.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/CmpRewarded.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/CmpBlur.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/popups/PopupDialogue.hpp"

#ifdef KV_DEBUG
#include "devtools/inspector/KNetClient_Morvane.hpp"
#endif

KV_RECORD(Morvane, Component, mainCamera, diorama, preloadedAnimations)

constexpr float RESULTS_DELAY = 1, RESULTS_RETRY = 15;   // seconds on the free hub
constexpr int64_t DAY = 24 * 60 * 60;
constexpr double SERVER_ERROR_SECONDS = 60;   // before one is told again

// Bonuses have new days from midnight on, the season from the hour at which it began.
static int64_t DaysBegun() {
    const int64_t now = KivApiServer::CurrentUnixTime();
    const auto season = PlayerManager::playerData->seasonInst->Def();
    // The sum grows by one at either boundary, so a change is enough to notice a new day. With a
    // season begun at 10:00 on day 100, it is 102 + 1 = 103 at 09:00 on day 102, 102 + 2 = 104
    // from 10:00 on, and 103 + 2 = 105 after midnight.
    return now / DAY + (season ? (now - season->startDateTime.UnixSeconds()) / DAY : 0);
}

void Morvane::OnStarted() {
    static bool listening = false;
    // The hook outlives this object, so it is added once per process and goes through instance
    // instead of capturing this. After a reload it reaches the new object; with none alive,
    // nothing is passed on.
    if (!std::exchange(listening, true))
        Log::AddMainThreadHook([](eLogLevel level, const std::string& text, const std::string& stack) {
            if (instance) instance->errorReports.HandleLog(level, text, stack);
        });
    instance = this;
#ifdef KV_DEBUG
    KNetClient_Morvane::AddToScene();
#endif
    ResetLog();
    resultsTimer = RESULTS_DELAY;
    mainCamSettings = KivCamSettings::Get(*mainCamera);
    postProcessor = mainCamera->object->AddComponent<Bloom>();
    postProcessor->threshold = 0.85f;
    postProcessor->strength = 0.35f;
    postProcessor->SetEnabled(false);
    InitReplacementTokens();
    KivUI::Init(KivUI::CurrentSettings(), mainCamera);
    KivUI::CurrentSettings()->useBlur = KivPlatform::Instance().SupportsPostprocessFX();
    BattleStage::shakeScreen = &GAME::ScreenShake;
    KSpawner::Initialize();
    InitializeInput();
    WidgetEffects::ClickHighlightArgs = GameDefinition().buttonClickHighlight;
    Label::ToHMSTimeLeftStringFn = [](double seconds) {
        return ToTimeLeftString(TimeSpan::FromSeconds(int64_t(seconds)));
    };
    Label::ToCommaStringFn = [](int value) { return ToCommaString(value); };
    KivAudio::Init(object);
    KivLocalNotifManager::Init(this, int(eKivLocalNotifType::Count));
    Services::ListenToPlugin(&KivPluginMessage);
    KivApiServer::Initialize(Settings::Get("server"), API_VERSION, this);
    KivRes::Initialize();
    GameRes::loadDefinitions = &LoadJSONDefs;
    CreateServerConnection();
    Device::KeepAwake(true);
    KivPlatform::Instance().InitPlatform();
    // Loading uses the input, the server API and the bloom component that were set up above, so it
    // starts last.
    StartRoutine(LoadingCR());
}

void Morvane::SetPlatformToken(const std::string& token) {
    // On a desktop ui_chest_unlocked becomes ui_chest_unlocked_pc, elsewhere ui_chest_unlocked_m.
    // A token in the list below therefore needs a text under both names.
    KivLoc::SetTokenReplacement(token, token + (KivPlatform::IsPC() ? "_pc" : "_m"));
}

void Morvane::InitReplacementTokens() {
    // Tokens whose text differs between a phone and a desktop.
    for (const char* token :
         {"ui_chests_tap_for_next_chest", "ui_loading_tip_31", "ui_loading_tip_27", "ui_loading_tip_11",
          "ui_loading_tip_1", "ui_loading_tip_0", "ui_chest_unlocked", "ui_chest_tap_to_start",
          "ui_setting_enable_tap_fx", "ui_tip_desc_2_1", "ui_tutorial_battle_1_tip_our_abilities",
          "post_match_tip_0", "new_ftue_move_tip", "ui_tap_to_continue"})
        SetPlatformToken(token);
}

void Morvane::InitializeInput() {
    // Both the start and a regained focus come here, and a second call changes nothing until
    // OnDestroyed has set input to null. The lambdas below read input when they are called, not
    // when they are made.
    if (input) return;
    input = &KivPlatform::Instance().GetInputManager();
    input->Initialize();
    UIBase::CustomBackPressFN = [] { return input->SystemBack(); };
    UICamera::buttons = {.isDown = [](int button) { return input->IsMouseButtonDown(button); },
                         .isUp = [](int button) { return input->IsMouseButtonUp(button); },
                         .isHeld = [](int button) { return input->IsMouseButtonHeld(button); },
                         .pointer = [] { return input->GetMousePosition(); },
                         .axis = [](std::string_view name) { return input->GetAxis(name); }};
}

void Morvane::OnDestroyed() {
    GameRes::OnAssetBundleLoaded.Remove(this, &Morvane::OnAssetBundleLoaded);
    // After a reload the new object may have run OnStarted before this one is destroyed. Input,
    // hooks and platform are then in its use, and clearing them would leave it without input. The
    // listener above is bound to this object, so it goes in either case.
    if (instance && instance.Get() != this) return;   // its successor has begun already
    input = nullptr;
    screenFreezeTexture = nullptr;
    UIBase::CustomBackPressFN = nullptr;
    UICamera::buttons = {};
    KivPlatform::Instance().Shutdown();
}

void Morvane::Update() {
    const float dt = Clock::dt;
    inputStep.TickInput(*input, InBattle(), Clock::unscaledDt);
    KivPlatform::Instance().Tick();
    KivApiServer::Tick();
    KivUI::Tick(dt);
    KivAudio::Tick(dt);
    CmpParticleEffect::TickCurrent();
    CmpRewarded::TickAll();
    RoutineHost::dt = dt;
    if (InBattle() && Game::instance) Game::instance->Tick(dt);   // before new snapshots come
    serverConnection->Tick(dt);
    TutorialManager::Tick(dt);
    KSpawner::Tick(dt, Clock::unscaledDt);   // after all who may have spawned something
    TakeWaitingLink();
    CheckBestServer(dt);
    // DaysBegun and RegainCrowns read the player's data, so this block needs a player who has
    // logged in.
    if (loadComplete && PlayerManager::PlayerId() != 0 && !TutorialManager::InNewFTUE()) {
        friendPings.Tick(dt);
        // The results tell all that a day brings, too.
        if (const int64_t before = std::exchange(daysBegun, DaysBegun()); before != 0 && before != daysBegun)
            PlayerDataMediator::ExpectResults();
        // A lost answer may take minutes: meanwhile no others line up behind it.
        if (!PlayerDataMediator::ExpectsResults())
            resultsTimer = RESULTS_DELAY;
        else if (IsHubFree() && KivApiServer::WaitingRequests() == 0 && DecrementTimer(resultsTimer, dt)) {
            // DecrementTimer has left the timer at 0, where it would stay for good. The new value
            // allows another attempt if the results are still expected then. It counts down only
            // in frames in which the hub is free and no request waits.
            resultsTimer = RESULTS_RETRY;
            PlayerDataMediator::CheckMatchResults(nullptr);
        }
        const bool regained = RegainCrowns(*PlayerManager::playerData, KivApiServer::CurrentUnixTime());
        if (regained && InnerScreenHome::instance) InnerScreenHome::instance->RefreshCrownEnergy();
    }
    // This stands outside the condition above, so it also runs while the game loads and no player
    // is known yet.
    errorReports.Tick(dt);
}

// Tips follow what has moved in this frame, and end on what the player did in it.
void Morvane::LateUpdate() {
    CmpTip::TickCurrent(Clock::dt);
    if (Game::instance) Game::instance->usedAbility = false;
}

bool Morvane::DecrementTimer(float& timer, float dt) {
    // A timer at 0 is at rest and reports nothing, so the end is told once. From 1 with steps of
    // 0.4 it goes to 0.6, 0.2 and 0: the third call returns true, the fourth false until someone
    // sets the timer again.
    if (timer <= 0) return false;
    timer = std::max(timer - dt, 0.0f);
    return timer == 0;
}

void Morvane::OnPaused(bool paused) {
    if (!paused) SyncTime(true);
}

void Morvane::OnFocused(bool focused) {
    if (instance.Get() != this) return;   // not started yet
    InitializeInput();
    focused ? input->OnGainFocus() : input->OnLoseFocus();
    if (!focused) return KivLocalNotifManager::SetClosingNotifications();
    KivLocalNotifManager::Init(this, int(eKivLocalNotifType::Count));
    SyncTime(true);
}

GameDef& Morvane::GameDefinition() { return ::GameDefinition(); }

void Morvane::ShowMainScreen(eMainSelectionType startingScreen, bool runPopupChecks) {
    state = ApplicationState::MainScreen;
    KivUI::Show<ScreenMain>(ScreenMainContent{startingScreen}, {.clearStack = true});
    if (runPopupChecks && startingScreen == eMainSelectionType::Home)
        GAME::RunCR(CheckForPopupCrazinessCR());
    else
        ScreenOverlay::instance->CountUpGoals();
}

void Morvane::PlayerProfileClicked() {
    if (HubTakesTaps()) ShowProfilePopup(PlayerManager::PlayerId());
}

// The server's clock comes with every answer. This one also tells whether its files have changed.
void Morvane::SyncTime(bool checkIdleCrowns) {
    // Nothing is sent while another sync is held, while the question about new content is pending,
    // or before there is a player. A call turned away here is dropped, not made up for later.
    if (KivApiServer::Holds<TimeSyncRequest>() || showNewContentPopup || PlayerManager::PlayerId() == 0)
        return;
    const auto request = Ptr<TimeSyncRequest>::Make();
    request->checkIdleCrowns = checkIdleCrowns;
    request->platform = KivPlatform::Instance().GetPlatformFolder();
    const auto take = [this, checkIdleCrowns](SyncTimeResponse& answer) {
        if (!answer.success) return;
        if (GameRes::AreAssetsDifferent(answer.staticData)) {
            // This is set before the routine starts: as long as it stands, SyncTime sends nothing
            // that could lead to a second question.
            showNewContentPopup = true;
            StartRoutine(OfferNewContentCR());
        }
        if (!checkIdleCrowns) return;
        PlayerManager::playerData->numIdleCrowns = answer.idleCrowns;
        // Other pages have nothing to show of them: the player may be building a deck there.
        if (answer.idleCrowns > 0) WhenHubIsFree([this] { GAME::RunCR(CheckForPopupCrazinessCR()); });
    };
    KivApiServer::SendRequest<SyncTimeResponse>("game/timeSync", request, take);
}

// There is no way past this question: it waits until the player comes to Home, and the server has all that he changed.
Routine Morvane::OfferNewContentCR() {
    // Both conditions are tested together in each check, so the wait ends at a moment when no
    // request is under way and Home is free. Waiting for one after the other would let the first
    // lapse meanwhile.
    co_yield KeepWaiting{[home = UntilHubIsFree(eMainSelectionType::Home)] {
        return KivApiServer::WaitingRequests() > 0 || home.test();
    }};
    showNewContentPopup = false;
    GAME::ShowOverlayBits(OverlayElementType::None);
    QueuePopupDialogue({.title = KivLoc::GetText("ui_new_content_title"),
                        .message = KivLoc::GetText("ui_new_content_desc"),
                        .showCloseButton = false,
                        .canCloseWithEscape = false,
                        .buttonText = KivLoc::GetText("ui_common_reload"),
                        .buttonCallback = [this] { ReloadGame(); }});
}

// The connection and what the next match was to be are class-wide, so they would outlast the scene.
void Morvane::ForgetMatch() {
    // The exchange sets Game::instance to null before Cleanup runs, so whatever looks for a
    // running game during the cleanup finds none.
    if (Game::instance) std::exchange(Game::instance, nullptr)->Cleanup();
    CleanupServerConnection();
    serverConnection->challengeData = nullptr;
    nextMatchIsPracticeMatch = false;
}

void Morvane::ReloadGame() { GAME::RunCR(ReloadCR()); }

// At the end of a frame: until the new scene nothing updates that would miss what goes here.
Routine Morvane::ReloadCR() {
    co_yield EndOfFrame{};
    // First all that still runs and would touch what goes below.
    ForgetMatch();
    TutorialManager::StaticCleanup();
    KivIAPPlatform::StaticCleanup();
    KivApiServer::StaticCleanup();
    PlayerDataMediator::StaticCleanup();
    CmpChestPip::DestroyAll();
    CmpDamage::CleanupAllCurrent();

    KSpawner::DestroyAll();
    CmpParticleEffect::StaticCleanup();
    CmpTip::StaticCleanup();
    CmpRewarded::StaticCleanup();
    PlayerManager::StaticCleanup();
    ScreenMain::StaticCleanup();
    KivDefinition::StaticCleanup();
    KivObjectPooling::StaticCleanup();
    CmpBlur::StaticClean();
    // The instances of all other screens test as none once their scene has gone.
    ScreenOverlay::instance = nullptr;
    ScreenMain::instance = nullptr;
    KivRes::UnloadAllBundles();
    KivRes::UnloadUnused();
    // The scene brings a new Morvane, whose OnStarted sets the services up again and whose own
    // flags start from their defaults.
    SceneLoader::ReloadActive();
}

// A message that the player can only leave with the game, or that lets the server's condition pass. It takes nobody out
// of a match: the answers after it still say so.
void Morvane::ShowForGood(const char* titleToken, std::string message, PopupDialogueContent content) {
    if (Game::Running() || (serverConnection && serverConnection->IsConnected())) return;
    // The title is noted only after the test above. A condition reported during a match is thus
    // not counted as told, and the next answer that repeats it can still show the message. The set
    // belongs to this object, so a reload starts with an empty one.
    if (!shownForGood.insert(titleToken).second) return;
    GAME::ShowOverlayBits(OverlayElementType::None);
    content.title = KivLoc::GetText(titleToken);
    content.message = std::move(message);
    // These override whatever the caller passed. As a click does not close the message either, the
    // update button can open the store page again and again while the message stays.
    content.showCloseButton = content.canCloseWithEscape = content.closeAfterClick = false;
    content.mustBeSeen = true;
    QueuePopupDialogue(std::move(content));
}

void Morvane::VersionMismatchCallback(const std::string&) {
    ShowForGood(
        "ui_api_version_mismatch_title", KivLoc::GetText("ui_api_version_mismatch_message"),
        {.buttonText = KivLoc::GetText("ui_common_update"), .buttonCallback = &KivPlatform::OpenStorePage});
}

void Morvane::InvalidSessionCallback() {
    ShowForGood("ui_session_expired_popup_title", KivLoc::GetText("ui_session_expired_popup_body"),
                {.showButton = false});
}

void Morvane::InMaintenanceModeCallback() {
    ShowForGood("ui_maintenance_mode_popup_title", KivLoc::GetText("ui_maintenance_mode_popup_message"),
                {.showButton = false});
}

void Morvane::SetMaintenanceModeTime(int64_t time) {
    // Before loading has added the overlay there is nothing to show the time on, and it is
    // dropped.
    if (ScreenOverlay::instance) ScreenOverlay::instance->SetMaintenanceModeStartTime(time);
}
void Morvane::SetNewVersionTime(int64_t time) {
    if (ScreenOverlay::instance) ScreenOverlay::instance->SetNewVersionStartTime(time);
}

void Morvane::Banned(const std::string& playerCode) {
    const std::vector<KivLocSubStringToken> values = {{"{EMAIL}", WebPages::SupportMail()},
                                                      {"{PLAYER_ID}", playerCode}};
    std::string message = KivLoc::GetText("ui_banned_popup_message");
    for (const auto& value : values) message = value.Replace(message);
    ShowForGood("ui_banned_popup_title", message, {.showButton = false});
}

// What the game asks by itself would repeat it again and again.
void Morvane::ServerErrorCallback(const SpecialCaseServerResponse& answer) {
    const std::string message = answer.localizedMessage ? KivLoc::GetText(answer.message) : answer.message;
    KivLogger::LogWarning("The server could not answer: {0}", message);
    // While loading, no popup is made here: AskToRetryCR takes the text as its reason and empties
    // it. A later error overwrites one that has not been taken yet.
    if (state == ApplicationState::Loading) return void(errorWhileLoading = message);
    static double toldAt = -SERVER_ERROR_SECONDS;
    // The starting value of -60 lets the very first error through, even at time 0. After one told
    // at 100, another at 150 is dropped and one at 160 is shown. An empty message leaves toldAt as
    // it is, so it does not hold back a real one.
    if (message.empty() || Clock::realtime - toldAt < SERVER_ERROR_SECONDS) return;
    toldAt = Clock::realtime;
    const auto isOutsideMatch = [] { return instance && instance->state == ApplicationState::MainScreen; };
    // In a match or a search the popup waits for the main screen. The minute counts from the
    // error, not from when the popup appears. The condition asks the instance of the moment, which
    // may have changed since.
    RoutineHost::RunWhen(isOutsideMatch, [message] {
        KivUI::Show<PopupDialogue>(PopupDialogueContent{.title = KivLoc::GetText("ui_common_error"),
                                                        .message = message,
                                                        .buttonText = KivLoc::GetText("ui_common_ok")});
    });
}
