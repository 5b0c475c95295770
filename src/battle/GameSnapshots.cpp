/*
 * Reads server snapshots and makes the units, projectiles, props, emotes and player data on screen
 * follow them. OnNetPacket orders snapshots by packet id: an overtaken one only yields creations
 * and deaths, put aside by KeepLateCreations, while a current one normally goes through
 * DoCreateUnits and the Take methods. These share the one update object, so they must run before
 * the next packet is read. CreateUnit and DestroyUnit keep currentUnits, the engine and hero
 * fields and deadUnits in step, and deadUnits keeps an id that has died from being shown again too
 * soon. Once results have come, snapshots no longer move units.
 */
#include "battle/Arena.hpp"
#include "battle/BattleHud.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle/ProjectileAvatar.hpp"
#include "battle/PropAvatar.hpp"
#include "battle_hud/CmpEmote.hpp"
#include "content/GameRes.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivLogger.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/ProjectileDef.hpp"
#include "definitions/PropDef.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/core/Assets.hpp"
#include "engine/scene/Template.hpp"
#include "tuning/GameDef.hpp"

// Snapshots after a death in which the server cannot mean a new unit by that id.
constexpr uint64_t STAYS_DEAD = 20;
// Tested before a snapshot is added, so the two lists together may pass this by what one snapshot
// brings.
constexpr size_t MOST_LATE_CREATIONS = 255;

// The root's name is the pool's key, and the object takes it as its own name on each spawn. The
// prefab has to carry a T.
template <class T> static Ref<T> SpawnView(const Ptr<Template>& prefab, Vec3 place) {
    const std::string& pool = prefab->Root().name;
    const auto object = KivObjectPooling::Spawn(prefab, pool, place, Quat(1, 0, 0, 0));
    object->name = pool;   // by which it finds its way back
    return object->template GetComponent<T>();
}

void Game::OnNetPacket(ByteView packet) {
    if (!isRunning || !update.Read(packet)) return;
    if (sinceSnapshot) sinceSnapshot = 0;
    const bool isFirst = gameState == eGameState::NotInitialized;
    // Cut to 16 bits, so the difference survives a wrap of the id: 3 after 65534 gives 5, and
    // lastPacketId goes on to 65539. A negative result means that a newer snapshot was here first.
    const int newer = isFirst ? 0 : int16_t(update.packetId - lastPacketId);
    if (newer < 0) return KeepLateCreations();
    lastPacketId = isFirst ? update.packetId : lastPacketId + uint64_t(newer);

    if (results) {   // from here on the ending moves the units
        if (update.gameState == eGameState::Ended) gameState = eGameState::Ended;
        return UpdatePlayerData();
    }
    // The snapshot that brings the results still changes the state, but its units are left alone.
    results = update.matchEndData;
    if (update.gameState != gameState) ChangeGameState();
    if (results) return;
    // Two snapshots on, at 10 a second, make 0.2 seconds for the players' next lerp.
    if (!IsGameOver()) return OnMatchUpdateReceived(float(newer) / float(packetSendFrequency));

    UpdatePlayerData();
    DoCreateUnits();
    TakeUnits();
    TakeProjectiles();
    TakeProps();
}

void Game::ChangeGameState() {
    // Asked before gameState changes, since OnMatchStart below is due only when IsGameOver turns
    // from true to false.
    const bool wasFought = !IsGameOver();
    gameState = update.gameState;
    switch (gameState) {
    case eGameState::IntroAnimation:
        KivAudio::StopMusic();
        KivAudio::PlayMusic(eMusicType::battle_start);
        break;
    case eGameState::Match: KivAudio::PlayMusic(arena->arenaDef->musicTrack); break;
    case eGameState::Overtime:
        KivAudio::PlayMusic(eMusicType::MusicOvertime, {.crossFade = true, .crossFadeTime = 0.5f});
        break;
    case eGameState::PostMatch:
        UpdatePlayerData();
        for (const auto& unit : currentUnits) unit->OnPostMatch();
        CleanupAllProjectiles();
        break;
    default: break;
    }
    if (!IsGameOver() && !wasFought)
        for (const auto& unit : currentUnits) unit->OnMatchStart();
    BattleHud::OnPhase(gameState, roomData.gameMode);
    if (gameState == eGameState::PostMatch) Run(GameFinishedCR());
}

// The players come last: a hero who falls now still counts that life.
void Game::OnMatchUpdateReceived(float seconds) {
    localMatchTimer = update.stateTime;
    // Late creations come first, so that TakeUnits finds them and gives them this newer state.
    // Tracers come after the units, since they look up both ends by id.
    DoCreateUnits();
    TakeUnits();
    TakeProjectiles();
    TakeProps();
    for (const auto& trace : update.traces) CreateTracer(trace);
    for (const auto& emote : update.emotes) CreateEmote(int(emote.teamId), int(emote.emoteDefId));
    for (const auto& record : update.playerInfos)
        if (RuvududoPlayerData* player = FindPlayer(record)) player->BeginNextLerp(seconds, record);
}

// A snapshot that was overtaken may be the only one that tells what a unit is, or that it has died.
void Game::KeepLateCreations() {
    if (results || creationUnits.size() + creationProjectiles.size() > MOST_LATE_CREATIONS) return;
    const size_t before = creationUnits.size() + creationProjectiles.size();
    for (const auto& unit : update.units) {
        if (GetUnit(unit.unitId)) continue;
        // Stamped with the newest id, not the overtaken one, so the wait in MayCreate runs from
        // now.
        if (unit.isDead) deadUnits[unit.unitId] = lastPacketId;
        if (unit.serializedState.createFrame) creationUnits.push_back(unit);
    }
    for (const auto& projectile : update.projectiles)
        if (projectile.createFrame && !projectiles.contains(projectile.id))
            creationProjectiles.push_back(projectile);
    if (creationUnits.size() + creationProjectiles.size() > before)
        KivLogger::Attention("OUT OF ORDER CREATE FRAME!!");
}

void Game::DoCreateUnits() {
    for (const auto& unit : creationUnits) {
        // Two overtaken snapshots may both hold the same creation; the second finds the unit there
        // and is passed over.
        if (unit.isDead || GetUnit(unit.unitId)) continue;
        if (const auto avatar = CreateUnit(unit, lastPacketId)) avatar->MoveToNewUpdate(unit, lastPacketId);
    }
    creationUnits.clear();
    for (const auto& projectile : creationProjectiles) {
        // Projectiles have no list of the dead as units do, so a late one is made only if the
        // current snapshot still names it.
        const bool stillFlies =
            std::ranges::count(update.projectiles, projectile.id, &MatchUpdate::Projectile::id) > 0;
        if (stillFlies && !projectiles.contains(projectile.id)) CreateProjectile(projectile);
    }
    creationProjectiles.clear();
}

RuvududoPlayerData* Game::FindPlayer(const MatchUpdate::PlayerInfo& record) {
    for (RuvududoPlayerData* player : {&myPlayerData, &theirPlayerData})
        if (player->team == record.teamId && player->playerId == record.playerId) return player;
    return nullptr;
}

void Game::UpdatePlayerData() {
    for (const auto& record : update.playerInfos) {
        RuvududoPlayerData* player = FindPlayer(record);
        if (!player) continue;
        player->mana = player->oldMana = record.mana;
        player->Update(record);
    }
}

void Game::TakeUnits() {
    for (const auto& unit : update.units) {
        auto avatar = GetUnit(unit.unitId);
        const bool isThere = avatar && !avatar->dead;
        // Noted before CreateUnit, which then refuses a unit that is created and dead in the same
        // snapshot. Each snapshot that calls the unit dead renews the wait.
        if (unit.isDead) deadUnits[unit.unitId] = lastPacketId;
        // A dead avatar counts as gone: without a creation frame, what the snapshot says of it is
        // ignored.
        if (!isThere) avatar = unit.serializedState.createFrame ? CreateUnit(unit, lastPacketId) : nullptr;
        if (!avatar) continue;
        avatar->MoveToNewUpdate(unit, lastPacketId);
        if (IsGameOver() || avatar->dead || unit.isAttached) continue;
        avatar->place.velocity = unit.velocity;
        if (unit.serializedState.positionChanged) avatar->place.Correct(unit.position);
    }
}

bool Game::MayCreate(const MatchUpdate::Unit& unit, uint64_t packetId) {
    const auto died = deadUnits.find(unit.unitId);
    // Dead at snapshot 100, an id is refused up to 120 and may come again from 121.
    if (died != deadUnits.end() && packetId <= died->second + STAYS_DEAD) return false;
    const bool isFromServer = lastPacketId != 0 || connection;   // only a lesson has a unit 0
    const bool hasTeam = unit.teamId == 0 || unit.teamId == 1;
    if (hasTeam && UnitAvatar::DefinitionOf(unit) && (unit.unitId != 0 || !isFromServer)) return true;
    if (!std::exchange(toldOfBadUnit, true))
        KivLogger::LogError("Unit {0} of team {1} with type {2} and definition {3} makes no sense: not shown",
                            unit.unitId, unit.teamId, int(unit.unitType), unit.unitDefID);
    return false;
}

Ref<UnitAvatar> Game::CreateUnit(const MatchUpdate::Unit& unit, uint64_t packetId) {
    if (!MayCreate(unit, packetId)) return {};
    DestroyUnit(GetUnit(unit.unitId));   // a body whose number is used again
    // DestroyUnit may just have put the id among the dead, so this has to follow it.
    deadUnits.erase(unit.unitId);

    const auto avatar = SpawnView<UnitAvatar>(GameDefinition().GetUnitPrefab(unit.unitType), unit.position);
    const bool ours = unit.teamId == OurTeamId();
    currentUnits.push_back(avatar);
    if (unit.unitType == UnitType::Engine) {
        engines.push_back(avatar->GetComponent<EngineAvatar>());
        (ours ? currentEngineAvatar : opponentEngineAvatar) = engines.back();
    } else if (unit.unitType == UnitType::Ruvududo) {
        // A fallen hero's body stays out of the pool while the field holds it, so it is returned
        // here when the next hero takes the field. If the last one is still in currentUnits,
        // DestroyUnit returns it later.
        const auto last = std::exchange(ours ? currentRuvududoAvatar : opponentRuvududoAvatar, avatar);
        if (last && std::ranges::count(currentUnits, last) == 0) KivObjectPooling::Despawn(last->object);
    } else if (!ours) {
        currentOpponentTeamfighters.push_back(avatar);
    }
    avatar->SetContent(unit, packetId);
    return avatar;
}

// Takes its own Ref, because erasing from currentUnits would shift the elements under a reference
// into that list.
void Game::DestroyUnit(Ref<UnitAvatar> unit) {
    if (!unit) return;
    // An earlier time of death is kept, as try_emplace does not overwrite.
    if (std::erase(currentUnits, unit)) deadUnits.try_emplace(unit->unitId, lastPacketId);
    std::erase(currentOpponentTeamfighters, unit);
    touch.Forget(unit->unitId);
    if (const auto castle = unit->GetComponent<EngineAvatar>()) {
        std::erase(engines, castle);
        for (Ref<EngineAvatar>* field : {&currentEngineAvatar, &opponentEngineAvatar})
            if (*field == castle) *field = {};
    }
    unit->Cleanup();
    // The hero fields still point at these bodies, so they are left for CreateUnit to return.
    if (unit != currentRuvududoAvatar && unit != opponentRuvududoAvatar)
        KivObjectPooling::Despawn(unit->object);
}

void Game::CreateUnitDeathParticles(Vec3 place, const TeamColorDef& colors) {
    KSpawner::Spawn(eSpawnType::PS_DeathParticles, {},
                    {.atPos = place, .color = colors.unitDeathSparklesColor});
}

void Game::TakeProjectiles() {
    for (const auto& projectile : update.projectiles) {
        if (projectile.disposed) continue;
        const auto found = projectiles.find(projectile.id);
        if (found == projectiles.end()) {
            if (projectile.createFrame) CreateProjectile(projectile);
        } else if (IsGameOver()) {
            found->second->DirectUpdate(projectile);
        } else {
            found->second->MoveToNewUpdate(projectile);
        }
    }
    // Ends come after the loop above, so a projectile first seen in this snapshot can also end in
    // it.
    for (const auto& death : update.projectileDeathPositions) {
        const auto found = projectiles.find(death.projectileId);
        if (found == projectiles.end()) continue;
        found->second->OnDeath(death.position);
        projectiles.erase(found);
    }
}

void Game::CreateProjectile(const MatchUpdate::Projectile& projectile) {
    // An unknown definition leaves no entry in the map, and a later death for that id is passed
    // over in TakeProjectiles.
    if (!GameRes::CanSpawnProjectiles() || !KivDefinition::LookupDefinition<ProjectileDef>(projectile.defId))
        return;
    const auto view =
        SpawnView<ProjectileAvatar>(Assets::Load<Template>("Units/Projectile"), projectile.position);
    projectiles[projectile.id] = view;
    view->SetContent(projectile);
}

void Game::CleanupAllProjectiles() {
    for (const auto& [id, projectile] : projectiles)
        if (projectile) projectile->Cleanup();
    projectiles.clear();
}

// Every snapshot names all that are there.
void Game::TakeProps() {
    for (const auto& prop : update.props) {
        if (const auto found = props.find(prop.id); found != props.end()) {
            // In a running match a known prop takes nothing from the snapshot but its removal.
            if (IsGameOver()) found->second->DirectUpdate(prop);
        } else if (prop.createFrame && KivDefinition::LookupDefinition<PropDef>(prop.defId)) {
            const auto view = SpawnView<PropAvatar>(Assets::Load<Template>("Units/Prop"), prop.position);
            props[prop.id] = view;
            view->SetContent(prop);
        }
    }
    // A prop missing from the list goes just like a disposed one, so an empty list clears them
    // all.
    std::erase_if(props, [this](const auto& entry) {
        const bool stays = std::ranges::any_of(
            update.props, [&](const auto& prop) { return prop.id == entry.first && !prop.disposed; });
        if (!stays) entry.second->Cleanup();
        return !stays;
    });
}

void Game::CreateTracer(const MatchUpdate::TracerInfo& trace) {
    const auto attacker = GetUnit(trace.attackerId), defender = GetUnit(trace.defenderId);
    if (!attacker) return;
    const UnitDef& def = *attacker->unitDef;
    // The offset is mirrored with the facing: (0.5, 1, 0) becomes (-0.5, 1, 0) when the sign is
    // -1. Without a defender the line ends where it starts.
    const Vec3 start = attacker->GetBonePosition(def.tracerBone) +
                       def.tracerOffset * Vec3(GetSignEX(attacker->FacingDirection()), 1, 1);
    if (const auto line = KSpawner::Spawn(eSpawnType::TracerFX_Blue, attacker, {.atPos = start}))
        line->tracerEnd =
            defender ? defender->GetBonePosition(eSkelBoneType::DefenseCenter) + trace.offset : start;
    KSpawner::Spawn(def.tracerSpawnFX, {}, {.useBlue = attacker->ourUnit, .atPos = start});
}

void Game::CreateEmote(int team, int emoteId) {
    const bool ours = team == OurTeamId();
    const auto def = KivDefinition::LookupDefinition<EmoteDef>(emoteId);
    // Muting hides the opponent's emotes alone; the player's own still show.
    if (!def || (!emotesEnabled && !ours)) return;
    // One bubble a team, filled anew for each emote; any team but 0 uses the second.
    auto& bubble = emotes[team == 0 ? 0 : 1];
    if (!bubble) bubble = BattleHud::SpawnEmote();
    if (bubble) bubble->SetContent(*def, ours ? currentRuvududoAvatar : opponentRuvududoAvatar);
}
