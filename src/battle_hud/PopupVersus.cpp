#include "battle_hud/PopupVersus.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "battle/Game.hpp"
#include "content/KivLoc.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Label.hpp"
#include "hub/ScreenOverlay.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/PopupDialogue.hpp"

KV_RECORD(PopupVersus, UIBase, CancelButton_KivButton, StatusLabel_Label, OwnName_Label, OtherName_Label,
          SpinnerContainer_Transform, Found_Transform, OwnHero_SkeletonAnimation, OtherHero_SkeletonAnimation)

constexpr float SHOW_SECONDS = 2.5f;   // of the two opponents

static void ShowHero(SkeletonAnimation& picture, int heroCardId) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(heroCardId);
    const auto hero = card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
    picture.data = hero ? Assets::Load<SkeletonData>(hero->animationDef->skeletonDataPath) : nullptr;
    picture.Initialize();
}

void PopupVersus::OnCreated() {
    BindChildren(*object, *this);
    spinner = CmpSpinner::Spawn(SpinnerContainer_Transform);
    CancelButton_KivButton->clickCallback = [this] {
        cancelled = true;
        Morvane::instance->LeaveMatchMaking();
        Close();
    };
}

void PopupVersus::Init() {
    UIBase::Init();
    found = cancelled = false;
    spinner->SetActiveTo(true);
    SetActiveTo(Found_Transform, false);
    SetActiveTo(CancelButton_KivButton, true);
    StatusLabel_Label->SetText(KivLoc::GetText("ui_connection_state_searching"));
    OwnName_Label->SetText(PlayerManager::playerData->name);
    ShowHero(*OwnHero_SkeletonAnimation, PlayerManager::CurrentTeam()->ruvududoCardDefId);
    GAME::ShowOverlayBits(OverlayElementType::None);
    Morvane& application = *Morvane::instance;
    if (!application.OnServerStateChange.HasHandler(this, &PopupVersus::OnStateChange)) {
        application.OnServerStateChange.Add(this, &PopupVersus::OnStateChange);
        application.OnServerEvent.Add(this, &PopupVersus::OnServerEvent);
    }
    application.ConnectToServer();
}

void PopupVersus::Tick(float dt) {
    UIBase::Tick(dt);
    spinner->Tick(dt);
}

void PopupVersus::OnStateChange(ConnectionState& state, ConnectionState&) {
    if (const auto room = dynamic_cast<JoinMultiServerState*>(&state))
        room->OnJoinedRoom = [self = Ref(this)](const auto& answer) {
            if (self) self->Joined(*answer);
        };
}

void PopupVersus::Joined(const fb::NetMultiJoinRoomResponse& answer) {
    found = true;
    Game::instance = Ptr<Game>::Make(answer);
    Morvane::serverConnection->battle = Game::instance;
    spinner->SetActiveTo(false);
    SetActiveTo(CancelButton_KivButton, false);
    SetActiveTo(Found_Transform, true);
    StatusLabel_Label->SetText("");
    OtherName_Label->SetText(Game::instance->theirPlayerData.name);
    ShowHero(*OtherHero_SkeletonAnimation, Game::instance->theirPlayerData.heroCardDefId);
    StartRoutine(BeginCR());
}

Routine PopupVersus::BeginCR() {
    co_yield Seconds{SHOW_SECONDS};
    if (Morvane::serverConnection->IsConnected())
        Morvane::instance->LoadGame();
    else
        Close();
}

void PopupVersus::OnServerEvent(eServerConnectionEvent event, ConnectionState&) {
    if (event == eServerConnectionEvent::Connect || found || cancelled) return;
    Close();
    Morvane::QueuePopupDialogue({.title = KivLoc::GetText("ui_initial_connection_error_title"),
                                 .message = KivLoc::GetText("ui_initial_connection_error_message"),
                                 .buttonText = KivLoc::GetText("ui_common_ok")});
}

void PopupVersus::Cleanup() {
    spinner->SetActiveTo(false);
    Morvane::instance->OnServerStateChange.Remove(this, &PopupVersus::OnStateChange);
    Morvane::instance->OnServerEvent.Remove(this, &PopupVersus::OnServerEvent);
    UIBase::Cleanup();
}
