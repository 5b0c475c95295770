#include "battle/Arena.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle/ProjectileAvatar.hpp"
#include "battle/PropAvatar.hpp"
#include "battle_hud/CmpEmote.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/GameRes.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivLogger.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/ProjectileDef.hpp"
#include "definitions/PropDef.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/scene/Template.hpp"
#include "tuning/GameDef.hpp"

void Game::OnNetPacket(ByteView packet) {
    if (!MatchUpdate::IsMatchUpdate(packet) || !update.Read(packet)) return;
    if (update.matchEndData && !results) results = update.matchEndData;
    if (update.gameState != gameState) ChangeGameState(update.gameState);
    const bool isLate = lastPacketId != 0 && MatchUpdate::GetTimeDifference(update.packetId, lastPacketId,
                                                                            packetSendFrequency) < 0;
    if (isLate || gameState == eGameState::Ended) return;
    localMatchTimer = IsGameOver() ? 0 : update.stateTime;
    TakePlayers();
    TakeUnits();
    if (gameState != eGameState::PostMatch) {
        TakeProjectiles();
        TakeProps();
    }
    TakeTracers();
    for (const auto& emote : update.emotes) CreateEmote(int(emote.teamId), int(emote.emoteDefId));
    lastPacketId = update.packetId;
}

void Game::ChangeGameState(eGameState next) {
    gameState = next;
    ScreenGame& screen = *ScreenGame::instance;
    switch (next) {
    case eGameState::IntroAnimation:
        KivAudio::StopMusic();
        KivAudio::PlayMusic(eMusicType::battle_start);
        screen.StartIntro();
        break;
    case eGameState::TutorialTips: SendClosedTutorialTips(); break;
    case eGameState::ReadyFight: screen.ShowReadyFight(); break;
    case eGameState::Match:
        KivAudio::PlayMusic(arena->arenaDef->musicTrack);
        for (const auto& [id, unit] : units) unit->CreateHpBar();
        break;
    case eGameState::Overtime:
        KivAudio::PlayMusic(eMusicType::MusicOvertime, {.crossFade = true, .crossFadeTime = 0.5f});
        screen.ShowOvertime();
        break;
    case eGameState::PostMatch:
        for (const auto& [id, unit] : units) unit->OnPostMatch();
        CleanupAllProjectiles();
        gameFinishedCR = RoutineHost::StartCR(GameFinishedCR());
        break;
    default: break;
    }
}

void Game::TakePlayers() {
    const float seconds = lastPacketId == 0 ? 0
                                            : MatchUpdate::GetTimeDifference(update.packetId, lastPacketId,
                                                                             packetSendFrequency);
    for (const auto& player : update.playerInfos)
        (player.playerId == myPlayerData.playerId ? myPlayerData : theirPlayerData).Take(player, seconds);
}

void Game::TakeUnits() {
    for (const auto& unit : update.units) {
        auto avatar = GetUnit(unit.unitId);
        if (unit.serializedState.createFrame && !unit.isDead && (!avatar || avatar->dead))
            avatar = CreateUnit(unit);
        if (!avatar) continue;
        avatar->MoveToNewUpdate(unit, update.packetId);
        if (IsGameOver() || avatar->dead || !unit.serializedState.positionChanged) continue;
        avatar->place.velocity = unit.velocity;
        avatar->place.destination = unit.moveDestination;
        avatar->place.Correct(unit.position);
    }
}

Ref<UnitAvatar> Game::CreateUnit(const MatchUpdate::Unit& unit) {
    if (const auto fallen = GetUnit(unit.unitId)) DestroyUnit(*fallen);   // its number is used again
    const auto& prefab = GameDefinition().GetUnitPrefab(unit.unitType);
    const auto object = KivObjectPooling::Spawn(prefab, prefab->Root().name, unit.position, Quat(1, 0, 0, 0));
    const auto avatar = object->GetComponent<UnitAvatar>();
    const bool ours = IsOurTeam(unit.teamId);
    if (unit.unitType == UnitType::Engine) {
        (ours ? currentEngineAvatar : opponentEngineAvatar) = object->GetComponent<EngineAvatar>();
        BattleStage::current.engines[size_t(unit.teamId)] = avatar;
    } else if (unit.unitType == UnitType::Ruvududo) {
        (ours ? currentRuvududoAvatar : opponentRuvududoAvatar) = avatar;
    }
    units[unit.unitId] = avatar;
    avatar->SetContent(unit, update.packetId);
    return avatar;
}

template <class T> static Ref<T> SpawnView(const char* name, Vec3 place) {
    const auto prefab = Assets::Load<Template>(std::string("Units/") + name);
    return KivObjectPooling::Spawn(prefab, name, place, Quat(1, 0, 0, 0))->template GetComponent<T>();
}

void Game::TakeProjectiles() {
    for (const auto& projectile : update.projectiles) {
        const auto found = projectiles.find(projectile.id);
        if (found != projectiles.end()) {
            found->second->MoveToNewUpdate(projectile);
        } else if (projectile.createFrame && KSpawner::CanSpawn() &&
                   KivDefinition::LookupDefinition<ProjectileDef>(projectile.defId)) {
            const auto view = SpawnView<ProjectileAvatar>("Projectile", projectile.position);
            projectiles[projectile.id] = view;
            view->SetContent(projectile);
        }
    }
    for (const auto& death : update.projectileDeathPositions) {
        const auto found = projectiles.find(death.projectileId);
        if (found == projectiles.end()) continue;
        found->second->OnDeath(death.position);
        projectiles.erase(found);
    }
}

// Every snapshot names all that are there.
void Game::TakeProps() {
    for (const auto& prop : update.props) {
        if (!prop.createFrame || props.contains(prop.id) ||
            !KivDefinition::LookupDefinition<PropDef>(prop.defId))
            continue;
        const auto view = SpawnView<PropAvatar>("Prop", prop.position);
        props[prop.id] = view;
        view->SetContent(prop);
    }
    std::erase_if(props, [this](const auto& entry) {
        const bool stays = std::ranges::any_of(
            update.props, [&](const auto& prop) { return prop.id == entry.first && !prop.disposed; });
        if (!stays) entry.second->Cleanup();
        return !stays;
    });
}

void Game::CleanupAllProjectiles() {
    for (const auto& [id, projectile] : projectiles)
        if (projectile) projectile->Cleanup();
    projectiles.clear();
}

static Vec3 BoneOf(const UnitAvatar& unit, eSkelBoneType type) {
    const int bone = type == eSkelBoneType::None ? -1 : unit.SPN_Skeleton()->FindBone(NameOf(type));
    return bone < 0 ? unit.SPN_Position() : unit.SPN_Skeleton()->BonePosition(bone);
}

void Game::TakeTracers() {
    for (const auto& trace : update.traces) {
        const auto attacker = GetUnit(trace.attackerId), defender = GetUnit(trace.defenderId);
        if (!attacker) continue;
        const UnitDef& def = *attacker->unitDef;
        const float side = attacker->SPN_IsFlipped() ? -1.0f : 1.0f;
        const Vec3 start = BoneOf(*attacker, def.tracerBone) + def.tracerOffset * Vec3(side, 1, 1);
        if (const auto line = KSpawner::Spawn(eSpawnType::TracerFX_Blue, attacker, {.atPos = start}))
            line->tracerEnd =
                defender ? BoneOf(*defender, eSkelBoneType::DefenseCenter) + trace.offset : start;
        KSpawner::Spawn(def.tracerSpawnFX, {}, {.useBlue = attacker->ourUnit, .atPos = start});
    }
}

void Game::CreateEmote(int team, int emoteId) {
    if (!emotesEnabled && !IsOurTeam(team)) return;
    auto& bubble = emotes[size_t(team) % emotes.size()];
    if (!bubble) bubble = CmpEmote::Spawn(ScreenGame::instance->HealthBars());
    bubble->SetContent(emoteId, IsOurTeam(team) ? currentRuvududoAvatar : opponentRuvududoAvatar);
}
