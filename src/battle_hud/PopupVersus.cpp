/*
 * Takes the player from the search for a match to the loaded battle. Init shows our side, starts
 * to listen to the connection and connects; from then on the server's states and events drive the
 * screen. A search can be cancelled until a room is being joined. Then ShowOpponentCR slides in
 * the other side, shows the emblem and loads the game, while Tick watches the connection in place
 * of the events. Failures and a confirmed cancel both end in BackOutOfVersus.
 */
#include "battle_hud/PopupVersus.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/DebugLog.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "net/match/ChallengeServerState.hpp"
#include "net/match/ConnectToMatchServerState.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/Messages.hpp"
#include "net/match/PingServersState.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(PopupVersusContent, void)
KV_RECORD(VersusColors, void, bg, darkBg, name)
KV_RECORD(VersusSide, Component, isLeft, Ground_Transform, HeroPlace_Transform, PlayerInfoContainer_Transform,
          PlayerBG_Sprite, PlayerDarkBG_Sprite, Portrait_Sprite, PlayerIcon_Sprite,
          PlayerIconTexture_TextureWidget, PlayerName_KivLabel, PlayerTrophyCount_Label,
          Hero_SkeletonAnimation)
KV_RECORD(PopupVersus, UIBase, ourColors, theirColors, LeftSide_VersusSide, RightSide_VersusSide,
          BG_KivButton, CancelButton_KivButton, AiButton_KivButton, StatusLabel_Label, WaitingForPlayer_Label,
          AverageMatchTime_Label, TipLabel_Label, SpinnerContainer_Transform, SearchingContainer_Transform,
          EmptyHalf_Transform, BottomContainer_Transform, VersusContainer_Transform,
          VSAnimation_SkeletonAnimation)

constexpr float SIDE_MARGIN = 120;   // units that a side lies beyond its edge of the screen
constexpr float HALF_MIDDLE = 340;   // from the middle of the screen
constexpr float BOTTOM_HEIGHT = 130;
constexpr float SLIDE_SECONDS = 0.2f, SLIDE_STEP = 0.1f, BOTTOM_SECONDS = 0.15f;
constexpr float DOT_INTERVAL = 0.5f;
constexpr int MAX_DOTS = 4;
constexpr float VOICE_PAUSE = 3, TIP_PAUSE = 0.5f;   // between two taps that ask for another one
constexpr int SHORTEST_AVERAGE = 3;                  // seconds that are told as long as nobody knows better
constexpr float BEFORE_OPPONENT = 1, VERSUS_SECONDS = 2, WHITE_SECONDS = 0.1f;

const char* GetLocalizationToken(eOpponentModes mode) {
    switch (mode) {
    case eOpponentModes::Multi: return "ui_setting_multi";
    case eOpponentModes::Solo: return "ui_setting_solo";
    case eOpponentModes::AI: return "ui_setting_ai";
    default: return "MODE UNDEFINED";
    }
}

// With a screen 1280 units wide the left side waits at -(640 + 120) = -760 and the right one at
// 760.
Vec3 VersusSide::Away() const {
    return {(KivUI::cachedSize.x / 2 + SIDE_MARGIN) * (isLeft ? -1.0f : 1.0f), 0, 0};
}

void VersusSide::Clear() {
    StopRoutines();
    // Has to come before hero is emptied, as ApplyAltSkin does nothing without it. The routines
    // are stopped before that, so that no slide moves the parts any more.
    ApplyAltSkin(false);
    hero = nullptr;
    animations = nullptr;
    for (const auto& part : {Ground_Transform, HeroPlace_Transform, PlayerInfoContainer_Transform})
        Hide(part);
}

void VersusSide::SetSideData(const Player& player, const VersusColors& colors, bool isOpponent) {
    // ShowOurSide runs at each change of the server state, and an unchanged player must not
    // restart the hero's animation. After Clear hero is empty, so the side is filled anew even for
    // the same player.
    if (hero && player == shown) return;
    shown = player;
    for (const auto& part : {Ground_Transform, HeroPlace_Transform, PlayerInfoContainer_Transform})
        Show(part);
    PlayerBG_Sprite->SetColor(colors.bg);
    PlayerDarkBG_Sprite->SetColor(colors.darkBg);
    Portrait_Sprite->SetSprite(isOpponent ? "Portrait_Opponent" : "Portrait_Own");
    PlayerName_KivLabel->SetText(player.name);
    PlayerName_KivLabel->SetColorId(colors.name);
    PlayerTrophyCount_Label->SetText(ToCommaString(player.trophies));
    ProfilePicture::Show(player.profileIconId, PlayerIcon_Sprite, PlayerIconTexture_TextureWidget,
                         player.facebookId);

    const auto card = KivDefinition::LookupDefinition<CardDef>(player.heroCardId);
    // A card without a definition leaves hero empty. The name and the trophies stay on view and
    // just the hero's place is hidden.
    hero = card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
    SetActiveTo(HeroPlace_Transform, bool(hero));
    if (!hero) return;
    animations = std::make_shared<KivRiridArivationInst>(nullptr, hero->animationDef, hero,
                                                         Hero_SkeletonAnimation, false);
    animations->Initialize(isLeft ? eUnitFacingDirection::Right : eUnitFacingDirection::Left, player.skin);
    animations->PlayAnimation(eRiridArivationType::ScreenVersus, 0, 1, true);
    ApplyAltSkin(isOpponent);
}

void VersusSide::ApplyAltSkin(bool apply) {
    if (hero) SwapMaterials(*hero, *Hero_SkeletonAnimation, apply);
}

// Moves three parts over the same distance. On the way in, Move gets 0, 0.1 and 0.2 as its last
// argument for ground, hero and info; on the way out all get 0. The info goes last, so the routine
// waits for that one only.
Routine VersusSide::SlideCR(bool slideOut) {
    const Vec3 from = slideOut ? Vec3(0) : Away(), to = slideOut ? Away() : Vec3(0);
    const float step = slideOut ? 0 : SLIDE_STEP;
    const Curve& curve = KivUI::curves().hugeOverShoot;
    StartRoutine(KivCR::Move(Ground_Transform, from, to, SLIDE_SECONDS, curve));
    StartRoutine(KivCR::Move(HeroPlace_Transform, from, to, SLIDE_SECONDS, curve, false, step));
    co_yield KivCR::Move(PlayerInfoContainer_Transform, from, to, SLIDE_SECONDS, curve, false, 2 * step);
}

static void StartAiMatch() {
    // Clicks count only while an opponent is being searched; in any other state the cast gives
    // null and nothing happens.
    if (const auto search = dynamic_cast<ConnectToMatchServerState*>(&Morvane::serverConnection->State()))
        search->StartAiMatch();
}

void PopupVersus::OnCreated() {
    spinner = CmpSpinner::Spawn(SpinnerContainer_Transform);
    CancelButton_KivButton->clickCallback = [this] { OnCancelClicked(); };
    AiButton_KivButton->clickCallback = &StartAiMatch;
    BG_KivButton->clickCallback = [this] { TryPlayingVoiceCallout(); };
}

// The content is optional; without it this is an ordinary search and not a challenge. Exactly one
// of the two labels is made active: the friend's name for a challenge, the status for a search.
void PopupVersus::SetContent(const UIContent& content) {
    const auto given = content.As<PopupVersusContent>();
    challengeData = given ? given->challengeData : nullptr;
    SetActiveTo(SearchingContainer_Transform, !TutorialManager::InNewFTUE());
    SetActiveTo(WaitingForPlayer_Label, bool(challengeData));
    SetActiveTo(StatusLabel_Label, !challengeData);
    if (!challengeData) return;
    const bool isChallenged = challengeData->challengeeId == PlayerManager::PlayerId();
    const uint32_t other = isChallenged ? challengeData->challengerId : challengeData->challengeeId;
    WaitingForPlayer_Label->SetText(
        TextWith("ui_versus_waiting_for_player", "{PLAYER_NAME}", PlayerManager::GetFriendName(other)));
}

VersusSide& PopupVersus::Side(bool ours) const {
    // Comparing the two flags swaps both sides at once. If we prefer the left, ours is left and
    // theirs right; if not, the comparison is false for us and true for them, which puts them on
    // the left.
    return ours == PlayerManager::PreferLeftSide() ? *LeftSide_VersusSide : *RightSide_VersusSide;
}

void PopupVersus::ShowOurSide() {
    const PlayerClientData& player = *PlayerManager::playerData;
    const int heroCard = PlayerManager::CurrentTeam()->ruvududoCardDefId;
    Side(true).SetSideData({player.name, player.facebookData->facebookId,
                            PlayerManager::GetEquippedSkinNameForHeroCardDefId(heroCard), player.trophies,
                            player.profileIconId, heroCard},
                           ourColors, false);
}

void PopupVersus::Init() {
    UIBase::Init();
    searching = leavingMatchMaking = false;
    canEscape = true;
    dotTimer = voiceClickTime = tipClickTime = 0;
    dotCount = 0;

    // Empties both halves, which may still show the previous match. This must come before
    // ShowOurSide, which could otherwise find the same player and leave the side as it is.
    for (const bool ours : {true, false}) Side(ours).Clear();
    ShowOurSide();
    StartRoutine(Side(true).SlideCR(false));
    KivAudio::PlaySound(eSoundFXType::VsScreenPlayer_1);

    for (const auto& half : {SearchingContainer_Transform, EmptyHalf_Transform})
        SetLocalX(half, Side(false).isLeft ? -HALF_MIDDLE : HALF_MIDDLE);
    Show(EmptyHalf_Transform);
    Hide(VersusContainer_Transform);
    ShowStatus("ui_connection_state_connecting");
    AverageMatchTime_Label->SetAlpha(0);
    spinner->SetActiveTo(true);
    SetActiveTo(AiButton_KivButton, DefManager::globalGameDefs->debugFlags.showMakeAiGoNow);
    SetLocalY(BottomContainer_Transform, -BOTTOM_HEIGHT);
    TipLabel_Label->SetAlpha(1);
    SetTipText();

    // Listening starts before the connection does, so that the first state change is not missed.
    // The challenge is handed over before ConnectToServer as well.
    ListenToConnection(true);
    Morvane::serverConnection->challengeData = challengeData;
    Morvane::instance->ConnectToServer();
}

Routine PopupVersus::TransInCR() {
    // Takes note of the overlay before it is cleared; TransOutCR restores it.
    overlayBefore.Take();
    GAME::ShowOverlayBits(OverlayElementType::None);
    co_yield FadeInCR(panel);
    // The room may be found while the panel fades in. OnServerStateChange has then sent the bar
    // away already, and it should not come back.
    if (!dynamic_cast<JoinMultiServerState*>(&Morvane::serverConnection->State())) SlideBottom(true);
    co_yield bottomSlide;
}

Routine PopupVersus::TransOutCR() {
    for (const bool ours : {true, false})
        if (Side(ours).IsShowing()) StartRoutine(Side(ours).SlideCR(true));
    Hide(VersusContainer_Transform);
    SlideBottom(false);
    overlayBefore.Restore();
    co_yield FadeOutCR(panel);
}

// Also when the battle takes its place, which knows no closing transition.
void PopupVersus::Cleanup() {
    spinner->SetActiveTo(false);
    ListenToConnection(false);
    Morvane::nextMatchDeckIndex = -1;
    Morvane::nextMatchIsPracticeMatch = false;
}

void PopupVersus::SlideBottom(bool in) {
    // A slide may be turned round halfway. Stopping it and starting from the present position
    // avoids a jump, and two routines pulling at the same bar.
    RoutineHost::StopCR(bottomSlide);
    const Ref<Transform>& bar = BottomContainer_Transform;
    bottomSlide =
        StartRoutine(KivCR::Move(bar, bar->LocalPosition(), {0, in ? 0 : -BOTTOM_HEIGHT, 0}, BOTTOM_SECONDS,
                                 in ? KivUI::curves().transIn : KivUI::curves().transOut));
}

void PopupVersus::ShowStatus(const char* token) { StatusLabel_Label->SetText(KivLoc::GetText(token)); }

void PopupVersus::Tick(float dt) {
    UIBase::Tick(dt);
    if (IsOpen() && hasFocus && IsBackPressed()) OnCancelClicked();
    // The battle, which would notice by itself, does not run yet.
    if (presentation && !Morvane::serverConnection->IsConnected()) {
        // ShowOpponentCR no longer listens to events, so a lost connection is noticed by this
        // poll. The routine is stopped first, or it would go on to LoadGame. That may happen
        // halfway into the white, hence the overlay is cleared too.
        RoutineHost::StopCR(presentation);
        ScreenOverlay::instance->FadeOverlaySprite(0);
        Morvane::instance->CleanupGame();
        Fail("ui_connection_failed_to_connect", "ui_connection_lost_title", "ui_connection_lost_message");
    }
    if (!searching || challengeData) return;
    voiceClickTime -= dt;
    tipClickTime -= dt;
    dotTimer += dt;
    if (dotTimer < DOT_INTERVAL) return;
    dotTimer = 0;
    // The text is set before the count moves on: 0 to 4 dots and back to 0, one step each half
    // second, so 2.5 seconds for a round.
    StatusLabel_Label->SetText(KivLoc::GetText("ui_connection_state_searching") +
                               std::string(size_t(dotCount), '.'));
    dotCount = (dotCount + 1) % (MAX_DOTS + 1);
}

void PopupVersus::ListenToConnection(bool listen) {
    Morvane& application = *Morvane::instance;
    // Removed in both cases, so that listening twice does not register the handlers twice.
    application.OnServerStateChange.Remove(this, &PopupVersus::OnServerStateChange);
    application.OnServerEvent.Remove(this, &PopupVersus::OnServerEvent);
    if (!listen) return;
    application.OnServerStateChange.Add(this, &PopupVersus::OnServerStateChange);
    application.OnServerEvent.Add(this, &PopupVersus::OnServerEvent);
}

void PopupVersus::OnServerStateChange(ConnectionState& state, ConnectionState&) {
    ShowOurSide();   // the server may have refused the deck meanwhile
    if (dynamic_cast<PingServersState*>(&state)) {
        ShowStatus("ui_connection_state_finding_servers");
    } else if (const auto search = dynamic_cast<ConnectToMatchServerState*>(&state)) {
        searching = true;
        ShowStatus("ui_connection_state_searching");
        // The state holds this callback, and the popup may be gone when it is called; hence the
        // test of self.
        search->OnNumSearchingUpdated = [self = Ref(this)](const auto& update) {
            if (self) self->OnNumSearchingUpdated(update);
        };
    } else if (const auto room = dynamic_cast<JoinMultiServerState*>(&state)) {
        searching = canEscape = false;   // the opponent is on the way there
        AverageMatchTime_Label->SetAlpha(0);
        SlideBottom(false);
        Hide(WaitingForPlayer_Label);
        Show(StatusLabel_Label);
        ShowStatus("ui_connection_state_joining_game");
        // The handle is kept in presentation, where Tick takes it as the sign that the battle is
        // on its way.
        room->OnJoinedRoom = [self = Ref(this)](const auto& answer) {
            if (self) self->presentation = self->StartRoutine(self->ShowOpponentCR(answer));
        };
    }
}

static void LogConnectionFailure() {
    const KVServerConnection& connection = *Morvane::serverConnection;
    PlayerDataMediator::LogFailedToConnect(connection.bestServerIndex, connection.pingServerResults,
                                           DebugLog::lines);
}

static void Speak(RuvududoVoiceType line) {
    if (const auto hero = PlayerManager::CurrentRuvududoDef()) hero->PlayVoice(line);
}

void PopupVersus::OnServerEvent(eServerConnectionEvent event, ConnectionState& state) {
    switch (event) {
    case eServerConnectionEvent::Connect:
        if (!dynamic_cast<JoinMultiServerState*>(&state)) return;
        ShowStatus("ui_connection_state_match_found");
        return Speak(RuvududoVoiceType::MatchFound);
    case eServerConnectionEvent::ConnectTimeout:
        LogConnectionFailure();
        return Fail("ui_connection_timed_out", "ui_connection_timed_out_title",
                    "ui_connection_timed_out_message");
    case eServerConnectionEvent::FailedToConnect:
        LogConnectionFailure();
        return Fail("ui_connection_failed_to_connect", "ui_connection_failed_to_connect_title",
                    "ui_connection_failed_to_connect_message");
    case eServerConnectionEvent::VersionMismatch:
        return Fail("ui_connection_failed_to_connect", "ui_connection_version_mismatch_title",
                    "ui_connection_version_mismatch_message");
    case eServerConnectionEvent::Disconnect:
        // A challenger who has gone is told as such and not logged as a failed connection.
        if (const auto* challenge = dynamic_cast<ChallengeServerState*>(&state);
            challenge && challenge->isChallengerGone)
            return Fail("ui_friend_challenge_not_online", "ui_common_error",
                        "ui_friend_challenge_not_online");
        LogConnectionFailure();
        return Fail("ui_connection_failed_to_connect", "ui_connection_lost_title",
                    "ui_connection_lost_message");
    // Only now does a cancelled search close, without a message.
    case eServerConnectionEvent::LeftMatchMaking: return BackOutOfVersus();
    }
}

void PopupVersus::Fail(const char* status, const char* title, const char* message) {
    // In a challenge the status label is inactive, so it has to take the place of the friend's
    // label to be read.
    Hide(WaitingForPlayer_Label);
    Show(StatusLabel_Label);
    ShowStatus(status);
    Morvane::QueuePopupDialogue(OkMessage(title, message));
    BackOutOfVersus();
}

void PopupVersus::BackOutOfVersus() {
    // Comes first, so that nothing the next calls set off at the connection comes back into this
    // popup.
    ListenToConnection(false);
    Morvane::serverConnection->EndChallenge();
    Morvane::instance->SuccessfullyLeftMatchMaking();
    ScreenMain::ShowMainHudElements();
    Close();
}

void PopupVersus::OnCancelClicked() {
    // Asks to leave just once, however often it is clicked. The popup stays open until the
    // LeftMatchMaking event arrives. While canEscape is false the flag is left untouched.
    if (canEscape && !std::exchange(leavingMatchMaking, true)) Morvane::instance->LeaveMatchMaking();
}

void PopupVersus::OnNumSearchingUpdated(const fb::NetMatchNumSearchingUpdate& update) {
    const auto average = TimeSpan::FromSeconds(
        update.AverageMatchTime() > 0 ? int64_t(update.AverageMatchTime()) : SHORTEST_AVERAGE);
    AverageMatchTime_Label->SetText(
        TextWith("ui_average_match_time", "{VALUE}", KivLoc::ToCondensedHMSLeftString(average)));
    // Only the first update fades the label in; later ones just change its text.
    if (AverageMatchTime_Label->Alpha() > 0 || !searching || challengeData) return;
    // searching is read again at each step, since the room may be joined during the fade, and the
    // label must then stay hidden.
    const auto fade = [this](float alpha) { AverageMatchTime_Label->SetAlpha(searching ? alpha : 0); };
    StartRoutine(KivCR::Fade(fade, 0, 1, windowTransSpeed()));
}

// Tips for everybody and for the player's arena, each once before the first one comes again.
void PopupVersus::SetTipText() {
    TipData& tips = Morvane::localSettings->tipData;
    const int tier = PlayerManager::ArenaTier();
    // A new list is made when the old one is used up or the player has changed arena, since the
    // arena tips depend on the tier.
    if (tips.currentTips.empty() || tips.currentPlayerTier != tier) {
        tips = {.currentPlayerTier = tier};
        KivLoc::GetTokensBeginningWith("ui_loading_tip_", tips.currentTips);
        KivLoc::GetTokensBeginningWith("arena_tip_" + std::to_string(tier) + "_", tips.currentTips);
        Shuffle(tips.currentTips);
        Morvane::SaveSettingsLocally();
    }
    if (tips.currentTips.empty()) return;
    TipLabel_Label->SetText(KivLoc::GetTextPT(tips.currentTips.back()));
    tips.currentTips.pop_back();
}

void PopupVersus::TryPlayingVoiceCallout() {
    using enum RuvududoVoiceType;
    // Voice and tip have pauses of their own: during a search, a tap one second after the last
    // changes the tip but stays silent.
    if (voiceClickTime <= 0) {
        voiceClickTime = VOICE_PAUSE;
        Speak(RandElement(std::array{Move, TapAttack, Attack, Equiped}));
    }
    if (tipClickTime > 0) return;
    // As long as the two fades of ChangeTipCR together, 0.25 + 0.25 seconds, so that one change
    // does not run into the next.
    tipClickTime = TIP_PAUSE;
    StartRoutine(ChangeTipCR());
}

Routine PopupVersus::ChangeTipCR() {
    co_yield KivCR::FadeCR(TipLabel_Label, 1, 0, TIP_PAUSE / 2);
    SetTipText();
    co_yield KivCR::FadeCR(TipLabel_Label, 0, 1, TIP_PAUSE / 2);
}

static VersusSide::Player Presented(const fb::PlayerData& player) {
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(player.HeroSkinDefId());
    // GetString turns a missing name into an empty string. A skin without a definition falls back
    // to the default one, and a player without a hero card gets -1 as its id.
    return {.name = flatbuffers::GetString(player.Name()),
            .facebookId = flatbuffers::GetString(player.FacebookId()),
            .skin = skin ? skin->SkelSkinName() : PlayerManager::DEFAULT_SKIN_NAME,
            .trophies = int64_t(player.Trophies()),
            .profileIconId = int(player.ProfileIconId()),
            .heroCardId = player.HeroCardInst() ? int(player.HeroCardInst()->CardDefId()) : -1};
}

// The answer comes as a Ptr taken by value, since the routine still reads it after its first
// pause.
Routine PopupVersus::ShowOpponentCR(Ptr<const fb::NetMultiJoinRoomResponse> answer) {
    ListenToConnection(false);
    spinner->SetActiveTo(false);
    Hide(AiButton_KivButton);
    Morvane::instance->OnJoinedRoom(*answer);
    co_yield Seconds{BEFORE_OPPONENT};

    Hide(SearchingContainer_Transform);
    for (const fb::PlayerData* player : *answer->GameData()->PlayerData()) {
        // The list may hold us as well. The first other player is the opponent, and the break
        // leaves any further ones aside.
        if (player->Id() == PlayerManager::PlayerId()) continue;
        KivAudio::PlaySound(eSoundFXType::VsScreenPlayer_2);
        Side(false).SetSideData(Presented(*player), theirColors, true);
        co_yield Side(false).SlideCR(false);
        // Hidden only after the slide, so the half is not bare before the opponent has arrived.
        Hide(EmptyHalf_Transform);
        break;
    }

    KivAudio::PlaySound(eSoundFXType::VsScreen);
    Show(VersusContainer_Transform);
    SkeletonAnimation& emblem = *VSAnimation_SkeletonAnimation;
    emblem.Initialize();
    emblem.State().AddEventHandler(&GAME::HandleAnimationEvent);
    emblem.State().Set(0, "VSIcon", false);
    emblem.Advance(0);
    co_yield Seconds{VERSUS_SECONDS};
    // The screen is fully white before the battle loads, so the change happens unseen.
    co_yield ScreenOverlay::instance->FadeOverlayCR(Color::WHITE, 0, 1, WHITE_SECONDS);
    Morvane::instance->LoadGame();
}
