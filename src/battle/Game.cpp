#include "battle/Game.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "battle/Arena.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/ProjectileAvatar.hpp"
#include "battle/PropAvatar.hpp"
#include "battle_hud/CmpDamage.hpp"
#include "battle_hud/CmpEmote.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/ListPool.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Assets.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Light.hpp"
#include "engine/scene/Template.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/MessageBuilder.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

constexpr uint64_t FORGOTTEN_AFTER = 20;   // snapshots that say nothing of a unit

Game::Game(const fb::NetMultiJoinRoomResponse& answer) {
    const fb::GameData& data = *answer.GameData();
    gameMode = eGameMode(data.RoomData()->GameMode());
    arenaId = gameMode == eGameMode::TestDeck ? ArenaDef::TRAINING_ARENA_ID : data.RoomData()->ArenaId();
    packetSendFrequency = std::max(int(answer.TickRate()), 1);
    for (const fb::PlayerData* player : *data.PlayerData())
        (player->Id() == KivApiServer::PlayerId() ? myPlayerData : theirPlayerData).Join(*player);
}

Game::~Game() {
    RoutineHost::StopCR(gameFinishedCR);
    for (const auto& [id, unit] : units)
        if (unit) unit->Cleanup();
    CleanupAllProjectiles();
    for (const auto& [id, prop] : props)
        if (prop) prop->Cleanup();
    for (const auto& emote : emotes)
        if (emote) emote->Destroy();
    CmpDamage::CleanupAllCurrent();
    KSpawner::DespawnAllNow();
    if (arena) arena->Cleanup();
    if (camera) camera->object->Destroy();
    Clock::timeScale = 1;
    BattleStage::current = {};
    if (Morvane::instance) {
        KivUI::cameraWorld = Morvane::instance->mainCamera;
        Morvane::instance->mainCamera->object->SetActive(true);
    }
}

void Game::Load() {
    const bool leftSide = PlayerManager::PreferLeftSide();
    const bool flip = (myPlayerData.team == 0) == leftSide;
    BattleStage::current = {
        .isRunning = true, .visuallyFlip = flip, .preferLeftSide = leftSide, .myTeamId = myPlayerData.team};

    Morvane::instance->mainCamera->object->SetActive(false);
    camera = Assets::Load<Template>("Arenas/Camera")->Instantiate()->GetComponent<Camera>();
    camera->cullingMask = ~KivUI::mask;
    KivUI::cameraWorld = camera;
    const Ref<Transform>& place = camera->transform;
    initialCameraOffset = place->Position();
    if (flip) {
        initialCameraOffset.z = -initialCameraOffset.z;
        place->SetLocalEuler({place->LocalEuler().x, 180, 0});
        place->SetPosition(initialCameraOffset);
    }

    arena = Assets::Load<Template>("Arenas/Arena")->Instantiate()->GetComponent<Arena>();
    if (const auto def = KivDefinition::LookupDefinition<ArenaDef>(arenaId)) {
        arena->SetContent(def);
        def->ApplyRenderSettings(arena->light.Get());
    }
    arena->SetFlip(flip);
    HookupConnectionListeners();
}

void Game::HookupConnectionListeners() {
    const auto room = dynamic_cast<JoinMultiServerState*>(&Morvane::serverConnection->State());
    if (!room) return;
    room->OnReceiveNetPacket = [](ByteView packet) {
        if (instance) instance->OnNetPacket(packet);
    };
    room->OnSummonTeamFighter = [](const fb::SummonTeamFighterResponse& answer) {
        if (instance && ScreenGame::instance) ScreenGame::instance->HandleSummonTeamFighterResponse(answer);
    };
}

void Game::PanCamera() {
    const GameDef& tuning = GameDefinition();
    RoutineHost::StartCR(KivCR::Move(camera->transform, initialCameraOffset + tuning.initialCameraOffset,
                                     initialCameraOffset, tuning.initialCameraMoveTime,
                                     tuning.initialCameraMoveCurve));
}

void Game::SendClientLoaded() {
    MessageBuilder message;
    Morvane::serverConnection->Send(message.Finish(fb::CreateClientReadyRequest(message)));
}

Ref<UnitAvatar> Game::GetUnit(uint32_t id) const {
    const auto found = units.find(id);
    return found == units.end() ? Ref<UnitAvatar>() : found->second;
}

const TeamColorDef& Game::GetTeamColor(int team) {
    const GameDef& tuning = GameDefinition();
    return IsOurTeam(team) ? tuning.ourColors : tuning.theirColors;
}

Vec3 Game::RuvududoSpawnPos(int team) const {
    for (const PlayerSpawnInfo& info : arena->arenaDef->spawnInfo)
        if (info.teamId == team) return {info.ruvududoPosition.x, 0, info.ruvududoPosition.y};
    return Vec3(0);
}

void Game::CreateUnitDeathParticles(Vec3 place, int team) {
    KSpawner::SetColorEX(KSpawner::Spawn(eSpawnType::PS_DeathParticles, {}, {.atPos = place}),
                         GetTeamColor(team).unitDeathSparklesColor);
}

void Game::DestroyUnit(UnitAvatar& unit) {
    for (Ref<UnitAvatar>* hero : {&currentRuvududoAvatar, &opponentRuvududoAvatar})
        if (hero->Get() == &unit) *hero = {};
    units.erase(unit.unitId);
    unit.Cleanup();
}

void Game::Tick(float dt) {
    for (const auto& emote : emotes)
        if (emote) emote->Tick(dt);
    if (gameState == eGameState::PostMatch || gameState == eGameState::Ended) {
        for (const auto& [id, unit] : units) unit->TickAfterMatch(dt);
        return;
    }
    if (IsGameOver()) return;

    ClickCheck(dt);
    localMatchTimer += dt;
    const auto& rounds = DefManager::battleDefsFile->roundData;
    if (gameState == eGameState::Match && round + 1 < rounds.size() &&
        localMatchTimer > rounds[round + 1].roundTime && ++round + 1 == rounds.size())
        KivAudio::PlaySound(eSoundFXType::ExtraManaBell);
    UpdateCamera(dt);

    auto ticked = ListPool::Get<Ref<UnitAvatar>>(int(units.size()));   // some leave on the way
    for (const auto& [id, unit] : units) ticked.push_back(unit);
    for (const auto& unit : ticked) {
        unit->Tick(dt);
        if (!unit->dead && lastPacketId > unit->lastUpdatedPacketId + FORGOTTEN_AFTER) DestroyUnit(*unit);
    }
    for (const auto& [id, projectile] : projectiles) projectile->Tick(dt);
    SortHealthBars();
    myPlayerData.Tick(dt);
    theirPlayerData.Tick(dt);
}

void Game::UpdateCamera(float dt) {
    Vec3 target(0);
    if (currentRuvududoAvatar && !currentRuvududoAvatar->dead) {
        target = currentRuvududoAvatar->SPN_Position();
        if (opponentRuvududoAvatar && !opponentRuvududoAvatar->dead)
            target = (target + opponentRuvududoAvatar->SPN_Position()) / 2.0f;
    }
    const Vec3 most = arena->arenaDef->cameraBounds / 2.0f;
    target = glm::clamp(target, -most, most);
    cameraPosition += (target - cameraPosition) * GameDefinition().battleCameraSpeed * dt;
    camera->transform->SetPosition(cameraPosition + initialCameraOffset);
}

// Bars lie as their units do: troops under heroes, and what is nearer to the viewer above the rest.
void Game::SortHealthBars() {
    auto bars = ListPool::Get<UnitAvatar*>(int(units.size()));
    for (const auto& [id, unit] : units)
        if (unit->hpBar) bars.push_back(unit.Get());
    std::ranges::sort(bars, {}, [](const UnitAvatar* unit) {
        return std::tuple(unit->IsHero(), unit->SPN_SortOrder(), unit->unitId);
    });
    int depth = 0;
    for (UnitAvatar* unit : bars) unit->hpBar->SetHpBarDepth(depth);
}

void Game::OnGamePlayLostConnection() {
    // Not from within the connection's own step, which still uses this battle. The message comes after the hub, which
    // takes down whatever was shown or waited.
    RoutineHost::RunNextFrame([] {
        if (!Morvane::instance || !Morvane::instance->InBattle()) return;
        Morvane::instance->LeaveGame();
        Morvane::QueuePopupDialogue({.title = KivLoc::GetText("ui_connection_lost_title"),
                                     .message = KivLoc::GetText("ui_connection_lost_message"),
                                     .buttonText = KivLoc::GetText("ui_common_ok")});
    });
}
