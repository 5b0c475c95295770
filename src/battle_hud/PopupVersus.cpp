#include "battle_hud/PopupVersus.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "battle/Game.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/DebugLog.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "net/match/ConnectToMatchServerState.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/Messages.hpp"
#include "net/match/PingServersState.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(PopupVersus, UIBase, BG_KivButton, CancelButton_KivButton, StatusLabel_Label,
          AverageMatchTime_Label, TipLabel_Label, SpinnerContainer_Transform, SearchingContainer_Transform,
          BottomContainer_Transform, VersusContainer_Transform, LeftSide_Transform, RightSide_Transform,
          LeftPlayerName_Label, LeftPlayerTrophyCount_Label, RightPlayerName_Label,
          RightPlayerTrophyCount_Label, LeftPlayerBG_Sprite, LeftPortrait_Sprite, LeftPlayerIcon_Sprite,
          RightPlayerBG_Sprite, RightPortrait_Sprite, RightPlayerIcon_Sprite, LeftHero_SkeletonAnimation,
          RightHero_SkeletonAnimation)

constexpr Color OUR_GROUND{0.106f, 0.557f, 0.941f, 1}, THEIR_GROUND{0.933f, 0.231f, 0.298f, 1},
    EMPTY_GROUND{0.298f, 0.231f, 0.624f, 1};
constexpr float AWAY = 900;   // units: beyond the edge of the screen
constexpr float BOTTOM_HEIGHT = 130;
constexpr float SLIDE_SECONDS = 0.2f;
constexpr float DOT_INTERVAL = 0.5f;
constexpr int MAX_DOTS = 4;
constexpr float TIP_PAUSE = 0.5f;     // between two taps that ask for another one
constexpr int SHORTEST_AVERAGE = 3;   // seconds that are told as long as nobody knows better
constexpr float BEFORE_OPPONENT = 1, VERSUS_SECONDS = 2, WHITE_SECONDS = 0.1f;

void PopupVersus::OnCreated() {
    left = {
        LeftSide_Transform,   LeftPlayerBG_Sprite,         LeftPortrait_Sprite,        LeftPlayerIcon_Sprite,
        LeftPlayerName_Label, LeftPlayerTrophyCount_Label, LeftHero_SkeletonAnimation, -AWAY};
    right = {RightSide_Transform,         RightPlayerBG_Sprite,
             RightPortrait_Sprite,        RightPlayerIcon_Sprite,
             RightPlayerName_Label,       RightPlayerTrophyCount_Label,
             RightHero_SkeletonAnimation, AWAY};
    spinner = CmpSpinner::Spawn(SpinnerContainer_Transform);
    CancelButton_KivButton->clickCallback = [this] { OnCancelClicked(); };
    BG_KivButton->clickCallback = [this] { NextTip(); };
}

void PopupVersus::ListenToConnection(bool listen) {
    Morvane& application = *Morvane::instance;
    application.OnServerStateChange.Remove(this, &PopupVersus::OnStateChange);
    application.OnServerEvent.Remove(this, &PopupVersus::OnServerEvent);
    if (!listen) return;
    application.OnServerStateChange.Add(this, &PopupVersus::OnStateChange);
    application.OnServerEvent.Add(this, &PopupVersus::OnServerEvent);
}

void PopupVersus::Init() {
    UIBase::Init();
    isSearching = isLeaving = false;
    canEscape = true;
    sinceTip = 0;
    const bool oursIsLeft = PlayerManager::PreferLeftSide();
    const Side &ours = oursIsLeft ? left : right, &theirs = oursIsLeft ? right : left;
    const PlayerClientData& player = *PlayerManager::playerData;
    const int heroCard = PlayerManager::CurrentTeam()->ruvududoCardDefId;
    SetActiveTo(theirs.shown, false);
    theirs.ground->SetColor(EMPTY_GROUND);
    ShowSide(ours,
             {player.name, player.trophies, player.profileIconId, heroCard,
              PlayerManager::GetEquippedSkinNameForHeroCardDefId(heroCard)},
             true);
    KivAudio::PlaySound(eSoundFXType::VsScreenPlayer_1);

    SearchingContainer_Transform->SetLocalPosition({oursIsLeft ? 340 : -340, 0, 0});
    SetActiveTo(SearchingContainer_Transform, true);
    SetActiveTo(VersusContainer_Transform, false);
    SetActiveTo(AverageMatchTime_Label, false);
    StatusLabel_Label->SetText(KivLoc::GetText("ui_connection_state_connecting"));
    spinner->SetActiveTo(true);
    SetTipText();
    ListenToConnection(true);
    Morvane::instance->ConnectToServer();
}

Routine PopupVersus::TransInCR() {
    previousMask = ScreenOverlay::instance->currentMask;
    GAME::ShowOverlayBits(OverlayElementType::None);
    RoutineHost::StartCR(KivCR::Move(BottomContainer_Transform, {0, -BOTTOM_HEIGHT, 0}, Vec3(0),
                                     windowTransSpeed(), KivUI::curves().transIn));
    co_yield FadeInCR(panel);
}

Routine PopupVersus::TransOutCR() {
    GAME::ShowOverlayBits(previousMask);
    Morvane::nextMatchDeckIndex = -1;
    Morvane::nextMatchIsPracticeMatch = false;
    co_yield FadeOutCR(panel);
}

void PopupVersus::ShowSide(const Side& side, const Player& player, bool ours) {
    side.ground->SetColor(ours ? OUR_GROUND : THEIR_GROUND);
    side.portrait->SetSprite(ours ? "Portrait_Own" : "Portrait_Opponent");
    side.name->SetText(player.name);
    side.trophies->SetComma(int(player.trophies));
    const auto icon = KivDefinition::LookupDefinition<PlayerProfileIconDef>(player.profileIconId);
    side.icon->SetSprite(icon ? icon->SpriteName() : "");

    const auto card = KivDefinition::LookupDefinition<CardDef>(player.heroCardId);
    const auto hero = card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
    side.hero->data = hero ? Assets::Load<SkeletonData>(hero->animationDef->skeletonDataPath) : nullptr;
    side.hero->Initialize();
    if (side.hero->IsValid()) side.hero->GetSkeleton().SetSkin(player.skin);
    SetActiveTo(side.shown, true);
    RoutineHost::StartCR(
        KivCR::Move(side.shown, {side.away, 0, 0}, Vec3(0), SLIDE_SECONDS, KivUI::curves().reallyFastToSlow));
}

void PopupVersus::Tick(float dt) {
    UIBase::Tick(dt);
    spinner->Tick(dt);
    sinceTip += dt;
    if (IsOpen() && hasFocus && canEscape && !isLeaving && IsBackPressed()) OnCancelClicked();
    if (!isSearching) return;
    searchTime += dt;
    const int dots = int(searchTime / DOT_INTERVAL) % (MAX_DOTS + 1);
    if (std::exchange(shownDots, dots) != dots)
        StatusLabel_Label->SetText(KivLoc::GetText("ui_connection_state_searching") +
                                   std::string(size_t(dots), '.'));
}

void PopupVersus::OnStateChange(ConnectionState& state, ConnectionState&) {
    if (dynamic_cast<PingServersState*>(&state)) {
        StatusLabel_Label->SetText(KivLoc::GetText("ui_connection_state_finding_servers"));
    } else if (const auto search = dynamic_cast<ConnectToMatchServerState*>(&state)) {
        isSearching = true;
        searchTime = 0;
        shownDots = -1;
        search->OnNumSearchingUpdated = [self = Ref(this)](const auto& update) {
            if (self) self->OnNumSearchingUpdated(update);
        };
    } else if (const auto room = dynamic_cast<JoinMultiServerState*>(&state)) {
        isSearching = false;
        SetActiveTo(AverageMatchTime_Label, false);
        StatusLabel_Label->SetText(KivLoc::GetText("ui_connection_state_joining_game"));
        room->OnJoinedRoom = [self = Ref(this)](const auto& answer) {
            if (self) self->StartRoutine(self->ShowOpponentCR(answer));
        };
    }
}

static void ReportFailure() {
    const KVServerConnection& connection = *Morvane::serverConnection;
    PlayerDataMediator::LogFailedToConnect(connection.bestServerIndex, connection.pingServerResults,
                                           DebugLog::lines);
}

void PopupVersus::OnServerEvent(eServerConnectionEvent event, ConnectionState& state) {
    switch (event) {
    case eServerConnectionEvent::Connect:
        if (!dynamic_cast<JoinMultiServerState*>(&state)) return;
        canEscape = false;
        StatusLabel_Label->SetText(KivLoc::GetText("ui_connection_state_match_found"));
        if (const auto hero = PlayerManager::CurrentRuvududoDef())
            KivAudio::PlayVoice(hero->GetVoice(RuvududoVoiceType::MatchFound));
        return;
    case eServerConnectionEvent::ConnectTimeout:
        ReportFailure();
        return Fail("ui_connection_timed_out", "ui_connection_timed_out_title",
                    "ui_connection_timed_out_message");
    case eServerConnectionEvent::FailedToConnect:
        ReportFailure();
        return Fail("ui_connection_failed_to_connect", "ui_connection_failed_to_connect_title",
                    "ui_connection_failed_to_connect_message");
    case eServerConnectionEvent::VersionMismatch:
        return Fail("ui_connection_failed_to_connect", "ui_connection_version_mismatch_title",
                    "ui_connection_version_mismatch_message");
    case eServerConnectionEvent::Disconnect:
        ReportFailure();
        return Fail("ui_connection_failed_to_connect", "ui_connection_lost_title",
                    "ui_connection_lost_message");
    case eServerConnectionEvent::LeftMatchMaking:
        Morvane::instance->SuccessfullyLeftMatchMaking();
        return BackOutOfVersus();
    }
}

void PopupVersus::Fail(const char* status, const char* title, const char* message) {
    StatusLabel_Label->SetText(KivLoc::GetText(status));
    Morvane::QueuePopupDialogue({.title = KivLoc::GetText(title),
                                 .message = KivLoc::GetText(message),
                                 .buttonText = KivLoc::GetText("ui_common_ok")});
    BackOutOfVersus();
}

void PopupVersus::BackOutOfVersus() {
    ListenToConnection(false);
    ScreenMain::ShowMainHudElements();
    Close();
}

void PopupVersus::OnCancelClicked() {
    if (!std::exchange(isLeaving, true)) Morvane::instance->LeaveMatchMaking();
}

void PopupVersus::OnNumSearchingUpdated(const fb::NetMatchNumSearchingUpdate& update) {
    const auto average = TimeSpan::FromSeconds(
        update.AverageMatchTime() > 0 ? int64_t(update.AverageMatchTime()) : SHORTEST_AVERAGE);
    SetActiveTo(AverageMatchTime_Label, true);
    AverageMatchTime_Label->SetText(Replaced(KivLoc::GetText("ui_average_match_time"), "{VALUE}",
                                             KivLoc::ToCondensedHMSLeftString(average)));
}

// Tips for everybody and for the player's arena, each once before the first one comes again.
void PopupVersus::SetTipText() {
    TipData& tips = Morvane::localSettings->tipData;
    const int tier = PlayerManager::ArenaTier();
    if (tips.currentTips.empty() || tips.currentPlayerTier != tier) {
        tips = {.currentPlayerTier = tier};
        KivLoc::GetTokensBeginningWith("ui_loading_tip_", tips.currentTips);
        KivLoc::GetTokensBeginningWith("arena_tip_" + std::to_string(tier), tips.currentTips);
        Shuffle(tips.currentTips);
    }
    if (tips.currentTips.empty()) return;
    TipLabel_Label->SetText(KivLoc::GetTextPT(tips.currentTips.back()));
    tips.currentTips.pop_back();
}

void PopupVersus::NextTip() {
    if (sinceTip < TIP_PAUSE) return;
    sinceTip = 0;
    SetTipText();
    KivCR::Pop(TipLabel_Label->transform, 0.1f, 0.05f);
}

Routine PopupVersus::ShowOpponentCR(Ptr<const fb::NetMultiJoinRoomResponse> answer) {
    ListenToConnection(false);
    canEscape = false;
    spinner->SetActiveTo(false);
    const auto battle = Game::Create(Morvane::serverConnection.get(), *answer);
    RoutineHost::StartCR(KivCR::Move(BottomContainer_Transform, Vec3(0), {0, -BOTTOM_HEIGHT, 0},
                                     windowTransSpeed(), KivUI::curves().transOut));
    co_yield Seconds{BEFORE_OPPONENT};
    SetActiveTo(SearchingContainer_Transform, false);
    for (const fb::PlayerData* player : *answer->GameData()->PlayerData()) {
        if (player->Id() == PlayerManager::PlayerId()) continue;
        const auto skin = KivDefinition::LookupDefinition<SkinDef>(player->HeroSkinDefId());
        ShowSide(PlayerManager::PreferLeftSide() ? right : left,
                 {battle->theirPlayerData.name, int64_t(player->Trophies()), int(player->ProfileIconId()),
                  battle->theirPlayerData.heroCard->cardDefId,
                  skin ? skin->SkelSkinName() : PlayerManager::DEFAULT_SKIN_NAME},
                 false);
    }
    KivAudio::PlaySound(eSoundFXType::VsScreenPlayer_2);
    co_yield Seconds{SLIDE_SECONDS * 2};
    SetActiveTo(VersusContainer_Transform, true);
    KivCR::Pop(VersusContainer_Transform, 0.3f, 1);
    co_yield Seconds{VERSUS_SECONDS};
    co_yield ScreenOverlay::instance->FadeOverlayCR(Color::WHITE, 0, 1, WHITE_SECONDS);
    if (Morvane::serverConnection->IsConnected()) {
        Morvane::instance->LoadGame();
        co_return;
    }
    ScreenOverlay::instance->FadeOverlaySprite(0);
    Fail("ui_connection_failed_to_connect", "ui_connection_lost_title", "ui_connection_lost_message");
}

void PopupVersus::Cleanup() {
    spinner->SetActiveTo(false);
    ListenToConnection(false);
    UIBase::Cleanup();
}
