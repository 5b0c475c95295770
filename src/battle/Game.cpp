/*
 * Sets up a battle, steps it frame by frame and takes it down again. Create replaces the last
 * battle and registers the new one with its connection; Load then builds camera and field and
 * hooks up the listeners, and SendClientLoaded starts the watch for silence. From there Tick goes
 * by `gameState`, which decides whether the match is stepped, its aftermath, or neither. Cleanup
 * undoes what was put into shared places, such as the listeners, the time scale and
 * `BattleStage::current`, and stops the routines that were started through Run.
 */
#include "battle/Game.hpp"
#include "account/ChestRules.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle/Arena.hpp"
#include "battle/BattleHud.hpp"
#include "battle/CmpTip.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/ProjectileAvatar.hpp"
#include "battle/PropAvatar.hpp"
#include "battle_hud/CmpDamage.hpp"
#include "battle_hud/CmpEmote.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/MatchEvaluator.hpp"
#include "core/ListPool.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Assets.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Light.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/draw/WorldPicture.hpp"
#include "engine/scene/Template.hpp"
#include "hub/MainSelection.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/MessageBuilder.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

// At 20 snapshots a second this is one second.
constexpr uint64_t FORGOTTEN_AFTER = 20;   // snapshots that say nothing of a unit
// Seconds, besides those in which the server waits for the other player.
constexpr float LONGEST_SILENCE = 15;

Ptr<Game> Game::Create(KVServerConnection* connection, const fb::NetMultiJoinRoomResponse& answer) {
    // Has to come before the new battle is registered: Cleanup resets `battle` of the old
    // connection, which may be the same one, and would wipe out the new entry. If the last battle
    // is already cleaned up, this does nothing.
    if (instance) instance->Cleanup();
    instance = Ptr<Game>::Make(connection, answer);
    if (connection) connection->battle = instance;
    return instance;
}

Game* Game::Running() { return instance && instance->isRunning ? instance.get() : nullptr; }

Game::Game(KVServerConnection* connection, const fb::NetMultiJoinRoomResponse& answer)
    : preferLeftSide(PlayerManager::PreferLeftSide()), connection(connection),
      playerTrophyCount(PlayerManager::Trophies()) {
    const fb::GameData& data = *answer.GameData();
    roomData = {data.RoomData()->ArenaId(), eGameMode(data.RoomData()->GameMode())};
    // At least 1, even if the server names a tick rate of 0, so that it can be divided by.
    packetSendFrequency = std::max(int(answer.TickRate()), 1);
    bool isFirst = true;
    for (const fb::PlayerData* player : *data.PlayerData()) {
        // With a connection the id decides; without one `exchange` gives true for the first record
        // and false from then on.
        const bool isOurs =
            connection ? player->Id() == PlayerManager::PlayerId() : std::exchange(isFirst, false);
        (isOurs ? myPlayerData : theirPlayerData).Join(*player);
    }
    GameDefinition().inGameTips.ResetTimers();
    MatchEvaluator::Init();
}

void Game::SetVisuallyFlipped(int teamId) {
    // Team 0 is seen from behind if its player prefers the left side, team 1 if he does not.
    visuallyFlip = teamId == 0 ? preferLeftSide : teamId == 1 && !preferLeftSide;
    KivCamSettings& view = Morvane::mainCamSettings;
    // The absolute value lets this be called repeatedly: a z of -8 becomes 8 when flipped and -8
    // when not, whatever an earlier call left there.
    view.position.z = std::abs(view.position.z) * (visuallyFlip ? 1.0f : -1.0f);
    view.rotation.y = visuallyFlip ? 180 : 0;
    initialCameraOffset = view.position;
}

void Game::Load() {
    isRunning = WorldPicture::isBusy = true;
    // Precedes the stage and the camera below, since the stage copies `visuallyFlip` and the
    // camera settings are turned in here.
    SetVisuallyFlipped(OurTeamId());
    BattleStage::current = {.isRunning = true,
                            .visuallyFlip = visuallyFlip,
                            .preferLeftSide = preferLeftSide,
                            .myTeamId = OurTeamId()};
    Morvane::MakeBattleCameraMainCamera();

    const bool isPractice = roomData.gameMode == eGameMode::TestDeck;
    auto def = isPractice ? nullptr : KivDefinition::LookupDefinition<ArenaDef>(roomData.arenaId);
    // Reached by practice and by an arena id that has no definition.
    if (!def) def = KivDefinition::LookupDefinition<ArenaDef>(ArenaDef::TRAINING_ARENA_ID);
    arena = Assets::Load<Template>("Arenas/Arena")->Instantiate()->GetComponent<Arena>();
    arena->SetContent(def);
    def->ApplyRenderSettings(arena->light.Get());
    arena->SetFlip(visuallyFlip);

    // Comes after the arena is built, so that the first snapshot already finds it.
    HookupConnectionListeners();
    if (connection && Morvane::instance) Morvane::instance->OnServerEvent.Add(this, &Game::OnServerEvent);
}

void Game::SendClientLoaded() {
    if (!connection) return;
    MessageBuilder message;
    connection->Send(message.Finish(fb::CreateClientReadyRequest(message)));
    // Starts below zero to leave the other player time to load: with a wait of 30 seconds the
    // count runs from -30 to 15, so without any snapshot the battle is given up after 45 seconds.
    sinceSnapshot = -DefManager::battleDefsFile->waitForReadyMessagesTime;
}

void Game::Tick(float dt) {
    if (!isRunning) return;
    WatchSilence(dt);
    for (const auto& emote : emotes)
        if (emote) emote->Tick(dt);
    // In a state that is neither match nor aftermath, such as NotInitialized after a lost
    // connection, just the silence watch and the emotes go on.
    if (!IsGameOver()) return TickMatch(dt);
    if (gameState == eGameState::PostMatch || gameState == eGameState::Ended)
        for (const auto& unit : currentUnits) unit->TickAfterMatch(dt);
}

// A server can stay connected and still have forgotten the match.
void Game::WatchSilence(float dt) {
    if (!sinceSnapshot || results) return;
    *sinceSnapshot += dt;
    if (*sinceSnapshot < LONGEST_SILENCE) return;
    // Emptied before the disconnect, so that the first line of this method stops a second round of
    // giving up.
    sinceSnapshot.reset();
    connection->ForceDisconnect();
    OnGamePlayLostConnection();
}

void Game::TickMatch(float dt) {
    ClickCheck();
    localMatchTimer += dt;
    const auto& rounds = DefManager::battleDefsFile->roundData;
    // From the start of the last round this is called again in each frame. The check for an empty
    // list protects `back()`.
    if (!rounds.empty() && localMatchTimer > rounds.back().roundTime) BattleHud::OnLastRound();
    UpdateCamera(dt);

    // Goes by index because the list shrinks on the way: after DestroyUnit the same index holds
    // the next unit, so DestroyUnit must take the unit out of `currentUnits` or the loop would not
    // end. The copied Ref keeps hold of the unit meanwhile.
    for (size_t i = 0; i < currentUnits.size();) {
        const auto unit = currentUnits[i];
        unit->Tick(dt);
        // A unit last mentioned in snapshot 100 stays up to snapshot 120 and goes at 121. Dead
        // ones are exempt, as silence about them is no sign of a lost message.
        if (unit->dead || lastPacketId <= unit->lastUpdatedPacketId + FORGOTTEN_AFTER) {
            ++i;
            continue;
        }
        if (unit->IsHero()) UnitAvatar::SetCurrentKOS();   // it fell while the connection was away
        DestroyUnit(unit);
    }
    // The condition also moves each projectile, once per frame. Its Tick must not erase from this
    // map, which is being walked.
    std::erase_if(projectiles, [dt](const auto& entry) {
        entry.second->Tick(dt);
        return entry.second->SPN_IsDisposed();   // the server has been silent about it
    });
    SortHealthBars();
    myPlayerData.Tick(dt);
    theirPlayerData.Tick(dt);
    TryShowingInGameTips(dt);
}

void Game::UpdateCamera(float dt) {
    if (!KivUI::cameraWorld) return;
    // The middle of the field, which stays the goal while the own hero is dead or the opponent's
    // has not come yet.
    Vec3 target(0);
    if (currentRuvududoAvatar && !currentRuvududoAvatar->dead && opponentRuvududoAvatar) {
        target = currentRuvududoAvatar->Position();
        // One who hides is not given away by the view.
        if (!opponentRuvududoAvatar->dead && !opponentRuvududoAvatar->SPN_IsHidden())
            target = (target + opponentRuvududoAvatar->Position()) / 2.0f;
    }
    // Bounds of 6 let the view go from -3 to 3 on that axis.
    const Vec3 most = arena->arenaDef->cameraBounds / 2.0f;
    target = glm::clamp(target, -most, most);
    // Covers a share of the remaining way: with a speed of 2 and a frame of 0.05 seconds that is a
    // tenth, so the view slows down as it arrives.
    cameraPosition += (target - cameraPosition) * GameDefinition().battleCameraSpeed * dt;
    KivUI::cameraWorld->transform->SetPosition(cameraPosition + initialCameraOffset);
}

// Bars lie as their units do: troops under heroes, and what is nearer to the viewer above the rest.
void Game::SortHealthBars() {
    auto bars = ListPool::Get<UnitAvatar*>(int(currentUnits.size()));
    for (const auto& unit : currentUnits)
        if (unit->hpBar) bars.push_back(unit.Get());
    // False sorts before true, which puts the troops first. The id settles equal sort orders, so
    // that two bars do not swap places from frame to frame.
    std::ranges::sort(bars, {}, [](const UnitAvatar* unit) {
        return std::tuple(unit->IsHero(), unit->SPN_SortOrder(), unit->unitId);
    });
    int depth = 0;
    for (UnitAvatar* unit : bars) unit->hpBar->SetHpBarDepth(depth);
}

void Game::Cleanup() {
    // Clears the flag first, so that Running() gives none to whatever is called below, and a
    // second Cleanup returns here.
    if (!std::exchange(isRunning, false)) return;
    WorldPicture::isBusy = false;
    CancelTargettedSpell();
    RoutineHost::StopCRs(routines);
    RemoveConnectionListeners();
    if (connection) connection->battle.reset();
    if (Morvane::instance) Morvane::instance->OnServerEvent.Remove(this, &Game::OnServerEvent);
    // The battle may be left in the middle of the slow motion of its last blow.
    Clock::timeScale = 1;
    GAME::StopCamShake();
    if (KivUI::cameraWorld) KivUI::cameraWorld->transform->SetPosition(initialCameraOffset);

    for (Ref<UnitAvatar>* field : {&currentRuvududoAvatar, &opponentRuvududoAvatar})
        DestroyUnit(std::exchange(*field, {}));
    // Walks over a list that was moved out, because DestroyUnit changes `currentUnits`.
    for (const auto& unit : std::exchange(currentUnits, {})) DestroyUnit(unit);
    CleanupAllProjectiles();
    for (const auto& [id, prop] : std::exchange(props, {}))
        if (prop) prop->Cleanup();
    for (auto& emote : emotes)
        if (emote) std::exchange(emote, {})->Destroy();
    CmpDamage::CleanupAllCurrent();
    CmpTip::KillAll();
    KSpawner::DespawnAllNow();
    if (arena) std::exchange(arena, {})->Cleanup();
    BattleStage::current = {};
    // The quests belong to the player and outlive the battle, so their count must not run on into
    // the next one.
    for (const auto& quest : PlayerManager::quests.GetList()) quest->koNumber = 0;
}

// None without a connection, and also when the connection is in a state other than the room of a
// match.
static JoinMultiServerState* RoomOf(KVServerConnection* connection) {
    return connection ? dynamic_cast<JoinMultiServerState*>(&connection->State()) : nullptr;
}

void Game::HookupConnectionListeners() {
    JoinMultiServerState* room = RoomOf(connection);
    if (!room) return;
    // Looks up the running battle for each packet instead of capturing this one, so a packet after
    // Cleanup is dropped.
    room->OnReceiveNetPacket = [](ByteView packet) {
        if (Game* battle = Running()) battle->OnNetPacket(packet);
    };
    room->OnSummonTeamFighter = &BattleHud::OnSummonAnswer;
}

void Game::RemoveConnectionListeners() {
    JoinMultiServerState* room = RoomOf(connection);
    if (!room) return;
    room->OnReceiveNetPacket = nullptr;
    room->OnSummonTeamFighter = nullptr;
}

void Game::SetConnection(KVServerConnection* newConnection) {
    // Has to happen while `connection` still points to the old one, or its room would keep the
    // callbacks.
    RemoveConnectionListeners();
    connection = newConnection;
    if (!connection) sinceSnapshot.reset();
    HookupConnectionListeners();
}

void Game::OnServerEvent(eServerConnectionEvent event, ConnectionState&) {
    if (event == eServerConnectionEvent::Connect) triesToRejoin = false;
    // The order matters: `exchange` is reached just for a disconnect during an undecided match. It
    // allows one attempt to rejoin, and the next one after a Connect has cleared the flag.
    if (event != eServerConnectionEvent::Disconnect || results || std::exchange(triesToRejoin, true)) return;
    Morvane::instance->ReconnectToMultiServer();
}

void Game::OnGamePlayLostConnection() {
    if (!isRunning || !Morvane::instance) return;
    // Makes IsGameOver() true at once, so Tick steps the match no further until the next frame
    // takes the battle down.
    gameState = eGameState::NotInitialized;
    // Not from within the connection's own step, which still uses this battle. The message comes after the hub, which
    // takes down whatever was shown or waited.
    RoutineHost::RunNextFrame([] {
        if (!Running() || !Morvane::instance) return;
        BattleHud::CleanupButtons();
        Morvane::instance->CleanupGame();
        Morvane::instance->ShowMainScreen(eMainSelectionType::Home, true);
        Morvane::QueuePopupDialogue(OkMessage("ui_connection_lost_title", "ui_connection_lost_message"));
    });
}

const TeamColorDef& Game::GetTeamColor(int team) {
    const GameDef& tuning = GameDefinition();
    return IsOurTeam(team) ? tuning.ourColors : tuning.theirColors;
}

Ref<UnitAvatar> Game::GetUnit(uint32_t id) const {
    for (const auto& unit : currentUnits)
        if (unit->unitId == id) return unit;
    return {};
}

Ref<EngineAvatar> Game::GetEngine(int team) const {
    return team == OurTeamId() ? currentEngineAvatar : team == TheirTeamId() ? opponentEngineAvatar : nullptr;
}

// The definition holds flat coordinates, whose y is the z of the field. A team without an entry
// gets the middle.
Vec3 Game::RuvududoSpawnPos(int team) const {
    for (const PlayerSpawnInfo& info : arena->arenaDef->spawnInfo)
        if (info.teamId == team) return {info.ruvududoPosition.x, 0, info.ruvududoPosition.y};
    return Vec3(0);
}

// While the player has one to give and a chest that still needs it.
bool Game::CanSpawnCrownPip() const {
    return roomData.gameMode == eGameMode::Regular && PlayerManager::CrownEnergy() >= 1 &&
           earnedCrowns < MostCrownsOfMatch(*PlayerManager::playerData);
}

// Does not check whether there is a crown to give, so ask CanSpawnCrownPip first. Without a
// portrait the crown still counts, but nothing flies and `onArrival` is not called.
void Game::EarnCrown(const Ref<Transform>& from, std::function<void()> onArrival) {
    --PlayerManager::playerData->crownEnergy;
    ++earnedCrowns;
    if (const auto portrait = BattleHud::Portrait(preferLeftSide))
        Morvane::SpawnVisualCrowns(from, 1, std::move(onArrival), portrait);
}

void Game::Run(Routine routine) {
    // Drops the handles of finished routines, which keeps the list short over a long battle.
    std::erase_if(routines, [](const RoutineHandle& running) { return !running; });
    const RoutineHandle started = RoutineHost::StartCR(std::move(routine));   // its first step may run others
    routines.push_back(started);
}

void Game::After(float seconds, std::function<void()> action) {
    // Without a delay the action runs inside this call, before the caller goes on.
    if (seconds <= 0) return action();
    Run(RoutineHost::DelayedFunctionCR(std::move(action), seconds));
}

void Game::SetRendererTintColor(Renderer& renderer, Color color) {
    static const int TINT = PropertyId("_TintColor");
    renderer.OwnMaterial().properties.Set(TINT, color);
}
