#pragma once
#include "account/KivApiServer.hpp"
#include "app/ErrorReports.hpp"
#include "app/FriendPings.hpp"
#include "app/PreloadedAnimations.hpp"
#include "battle/KivCamSettings.hpp"
#include "core/DebugLog.hpp"
#include "engine/core/Clock.hpp"
#include "engine/scene/Component.hpp"
#include "hub/App.hpp"
#include "hub/Rewards.hpp"
#include "net/match/KVServerConnection.hpp"
#include "platform/InputStep.hpp"
#include "platform/KivLocalNotifManager.hpp"
#include <set>

class Bloom;
class Camera;
class DioramaRefs;
class GameDef;
class Scene;
class Texture;
class WorkScript;
struct DeepLink;
struct KivBundle;
struct LinkActivation;
struct PlayerClientData;
struct PopupDialogueContent;
namespace KV::Morvane::fb {
struct NetMultiJoinRoomResponse;
}

enum class ApplicationState { Loading, MainScreen, SearchingForMatch, InBattle };

// The application: starts every service in order, loads, and carries the frame from service to service. There is one
// in the start scene; when the game loads itself again, a new one takes its place.
class Morvane : public Component,
                public App,
                public Rewards,
                public IKivApiServerCallbacks,
                public IKivLocalNotifHandler {
public:
    static inline Ref<Morvane> instance;
    // From the program's start to the hub, without the player's reading time.
    static inline Stopwatch loadingSW;

    Ref<Camera> mainCamera;
    Ref<DioramaRefs> diorama;                       // until a moment after loading
    std::vector<std::string> preloadedAnimations;   // paths of skeletons
    static inline KivCamSettings mainCamSettings;   // for battles: as it was at the start
    std::vector<ServerSettings> matchMakingServers;

    // The one way to the match servers. It outlives the application object.
    static inline std::unique_ptr<KVServerConnection> serverConnection;
    // The connection's, for screens and the battle.
    Event<eServerConnectionEvent, ConnectionState&> OnServerEvent;
    Event<ConnectionState&, ConnectionState&> OnServerStateChange;   // the new state and the old one
    static inline Ptr<Texture> screenFreezeTexture;   // while the connection is too bad to play

    bool loadComplete = false;
    bool inPopupCrazyLand = false;       // the hub shows its messages one after the other
    bool forcedToSeasonScreen = false;   // from the last seconds before a season until it was announced
    bool hasSeenSwitchCardsReminder = false;
    bool showRateUsWhenPossible = false;   // the server said so when a chest was opened
    std::string errorWhileLoading;         // until the player is asked to try again

    ApplicationState State() const { return state; }
    bool InBattle() const { return state == ApplicationState::InBattle; }

    static GameDef& GameDefinition();
    static bool DecrementTimer(float& timer, float dt);   // down to 0; true in the step that gets there

    // What only strong devices should draw, as far as the player wants it.
    static void EnableExtraFX();

    void ShowMainScreen(eMainSelectionType startingScreen, bool runPopupChecks);
    static void FadeInOverlay();
    Routine CheckForPopupCrazinessCR();   // MorvanePopupChain.cpp
    void PlayerProfileClicked();
    void ShowOptions();
    void ShowNews();
    static Routine ShowRateUsCR();   // these two are steps of the popup chain
    static Routine CheckForNewNewsCR();
    void ReloadGame();
    void SyncTime(bool checkIdleCrowns);

    // MorvaneMatch.cpp
    static void MakeManagementCameraMainCamera();   // there is one camera, which takes the settings of either
    static void MakeBattleCameraMainCamera();
    void ConnectToServer();   // searches for a match
    void LeaveMatchMaking();
    void SuccessfullyLeftMatchMaking() { state = ApplicationState::MainScreen; }
    void FindBestLobbyServer();
    void OnJoinedRoom(const KV::Morvane::fb::NetMultiJoinRoomResponse& answer);   // makes the battle
    void LoadGame();
    void SendClientLoaded();
    void ReconnectToMultiServer();   // into the battle that runs
    void CleanupGame();              // the hub's arena takes its place
    static void SetScreenFreeze();
    static void ResetLog() { DebugLog::lines.clear(); }
    template <class... A> static void AddDebugLog(std::string_view text, const A&... arguments) {
        DebugLog::Add(text, arguments...);
    }

    void OnStarted() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroyed() override;
    void OnPaused(bool paused) override;
    void OnFocused(bool focused) override;
    int UpdateOrder() const override { return -100; }   // before the interface turns touches into events

    // Conditions that the server reports with any answer.
    void VersionMismatchCallback(const std::string& version) override;
    void ServerErrorCallback(const SpecialCaseServerResponse& specialResponse) override;
    void InvalidSessionCallback() override;
    void HighLoadCallback() override {}
    void InMaintenanceModeCallback() override;
    void SetMaintenanceModeTime(int64_t time) override;
    void SetNewVersionTime(int64_t time) override;
    void Banned(const std::string& playerCode) override;

    // MorvaneNotifications.cpp
    int GetMaxActiveNotification() override;
    bool AreNotificationsAllowed() override;
    void SetClosingNotifications() override;
    bool IsSpecificNotificationAllowed(eKivLocalNotifType type) override;
    static void ScheduleNewsNotification(const PersistentNewsNotif& news);
    static void KivPluginMessage(const std::string& message);

private:
    // MorvaneSocial.cpp
    void TakeWaitingLink();
    static void Process_LinkActivated(const LinkActivation& activation);
    static void ProcessDeckLink(const DeepLink& link);
    static void ProcessFriendLink(const DeepLink& link);

    // MorvaneLoading.cpp
    Routine LoadingCR();
    Routine CheckInternetConnectionCR();
    Routine AutoDetectLanguageCR();
    Routine PrivacyCR();
    Routine LoginCR();
    Routine LoadDefinitionsCR();
    Routine ShowMainScreenWhenReadyCR(RoutineHandle screens);
    void SetDefaultEffects();
    void InitializePlayerData(const Ptr<PlayerClientData>& player);

    // WorkScene.cpp
    RoutineHandle PreloadUI();   // runs until the hub's screens are there
    void PreloadCMP();
    void PreloadUnits();
    void OnAssetBundleLoaded(KivBundle& bundle);
    RoutineHandle LoadWorkScene(std::string sceneName);
    Routine LoadWorkSceneCR(std::string sceneName);
    void OnSceneLoaded(Scene& scene, WorkScript& script);

    // MorvaneMatch.cpp
    void CreateServerConnection();
    void HookupConnectionListeners();
    void CleanupServerConnection();
    void OnKVServerEvent(eServerConnectionEvent event, ConnectionState& from);
    void OnStateChange(ConnectionState& newState, ConnectionState& oldState) {
        OnServerStateChange(newState, oldState);
    }
    void CheckBestServer(float dt);
    Routine WaitUntilPingCompletedCR();
    RoutineHandle searchCR;
    bool isRejoining = false;   // the battle has answered this loss of its server by joining again

    void ShowForGood(const char* titleToken, std::string message, PopupDialogueContent content);

    static void SetPlatformToken(const std::string& token);
    void InitReplacementTokens();
    void InitializeInput();
    Routine OfferNewContentCR();
    void ForgetMatch();
    Routine ReloadCR();

    InputStep inputStep;
    ErrorReports errorReports;
    FriendPings friendPings;
    PreloadedAnimations animations;
    ApplicationState state = ApplicationState::Loading;
    std::set<std::string> shownForGood;   // titles: however many answers repeat a condition, it is told once
    Ref<Bloom> postProcessor;             // on the main camera
    float resultsTimer = 0;
    int64_t daysBegun = 0;   // until the last frame; 0: not counted yet
    float checkBestServerTimer = 0;
    bool showNewContentPopup = false;
};
