#include "battle/Game.hpp"
#include "app/Morvane.hpp"
#include "battle/Arena.hpp"
#include "battle/BattleStage.hpp"
#include "battle/KSpawner.hpp"
#include "battle/UnitAvatar.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/core/Assets.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Light.hpp"
#include "engine/scene/Template.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/MessageBuilder.hpp"
#include "ui/KivUI.hpp"

constexpr float READY_SECONDS = 0.5f;   // until the field has been seen

bool Game::IsOwn(int teamId) { return teamId == BattleStage::current.myTeamId; }
Vec3 Game::ToView(Vec3 place) {
    return {BattleStage::current.visuallyFlip ? -place.x : place.x, place.y, place.z};
}

Game::Game(const fb::NetMultiJoinRoomResponse& answer) {
    const fb::GameData& data = *answer.GameData();
    arenaId = data.RoomData()->ArenaId();
    for (const fb::PlayerData* player : *data.PlayerData()) {
        Side& side = player->Id() == KivApiServer::PlayerId() ? own : other;
        side.playerId = player->Id();
        side.teamId = player->Team();
        side.level = int(player->PlayerLevel());
        side.profileIconId = player->ProfileIconId();
        side.heroCardId = player->HeroCardInst() ? player->HeroCardInst()->CardDefId() : 0;
        side.name = player->Name() ? player->Name()->str() : "";
    }
}

Game::~Game() {
    for (const auto& [id, unit] : units)
        if (unit) unit->Remove();
    KSpawner::DespawnAllNow();
    if (arena) arena->Cleanup();
    if (camera) camera->object->Destroy();
    BattleStage::current = {};
    if (Morvane::instance) {
        KivUI::cameraWorld = Morvane::instance->mainCamera;
        Morvane::instance->mainCamera->object->SetActive(true);
    }
}

void Game::Load() {
    BattleStage::current = {
        .isRunning = true, .visuallyFlip = own.teamId == 0, .preferLeftSide = true, .myTeamId = own.teamId};
    Morvane::instance->mainCamera->object->SetActive(false);
    camera = Assets::Load<Template>("Arenas/Camera")->Instantiate()->GetComponent<Camera>();
    KivUI::cameraWorld = camera;
    camera->cullingMask = ~KivUI::mask;
    arena = Assets::Load<Template>("Arenas/Arena")->Instantiate()->GetComponent<Arena>();
    if (const auto def = KivDefinition::LookupDefinition<ArenaDef>(arenaId)) {
        arena->SetContent(def);
        def->ApplyRenderSettings(arena->light.Get());
    }
    if (const auto room = dynamic_cast<JoinMultiServerState*>(&Morvane::serverConnection->State()))
        room->OnReceiveNetPacket = [](ByteView packet) {
            if (instance) instance->TakePacket(packet);
        };
}

void Game::Tick(float dt) {
    sinceLoaded += dt;
    if (!isReady && sinceLoaded > READY_SECONDS) {
        isReady = true;
        MessageBuilder message;
        Morvane::serverConnection->Send(message.Finish(fb::CreateClientReadyRequest(message)));
    }
    stateTime += dt;
    for (auto next = units.begin(); next != units.end();) {
        const auto unit = next->second;
        if (unit) unit->Tick(dt);
        if (unit && !unit->IsGone()) {
            ++next;
            continue;
        }
        if (unit) unit->Remove();
        next = units.erase(next);
    }
}

void Game::TakePacket(ByteView packet) {
    if (!MatchUpdate::IsMatchUpdate(packet) || !update.Read(packet)) return;
    state = update.gameState;
    stateTime = update.stateTime;
    TakeUnits();
    for (const auto& player : update.playerInfos)
        (player.playerId == own.playerId ? own : other).info = player;
    if (update.matchEndData && !result) {
        result = update.matchEndData;
        ScreenGame::instance->ShowEnd();
    }
}

void Game::TakeUnits() {
    for (const auto& unit : update.units) {
        Ref<UnitAvatar>& avatar = units[unit.unitId];
        if (unit.serializedState.createFrame && (!avatar || avatar->isDead)) {
            if (avatar) avatar->Remove();
            avatar = UnitAvatar::Spawn(unit);
            if (!avatar) continue;
            Side& side = IsOwn(unit.teamId) ? own : other;
            if (unit.unitType == UnitType::Ruvududo) side.hero = avatar;
            if (unit.unitType == UnitType::Engine) side.engine = avatar;
            avatar->hpBar = CmpHpBar::Spawn(ScreenGame::instance->HealthBars(), *avatar, unit.level);
        }
        if (avatar) avatar->Take(unit);
    }
}

void Game::Send(fb::eGameInputType type, int card, int ability, Vec3 place, int unitId) {
    const Vec3 there = ToView(place);
    const fb::vec2 click(there.x, there.z);
    MessageBuilder message;
    Morvane::serverConnection->Send(
        message.Finish(fb::CreateGameInput(message, type, card, ability, &click, false, 0, unitId)));
}

void Game::UseCard(int slot) {
    const auto& card = own.info.tfSpawnData[size_t(slot)];
    const auto def = KivDefinition::LookupDefinition<CardDef>(card.defId);
    if (!def || !card.canUse) return;
    if (def->cardType == eCardType::Spell)
        pendingSpell = pendingSpell == slot ? -1 : slot;
    else
        Send(fb::eGameInputType::UseCard, slot, 0, Vec3(0));
}

void Game::UseAbility(int slot) {
    if (own.info.abilityData[size_t(slot)].canUse) Send(fb::eGameInputType::UseAbility, 0, slot, Vec3(0));
}

std::optional<Vec3> Game::FieldPlace() const {
    const Ray ray = camera->ScreenRay(Input::Pointer());
    const auto [hit, distance] = Plane{}.Hit(ray);
    if (!hit) return {};
    return arena->KeepRadiallyBound(ray.At(distance), 0);
}

void Game::TouchField() {
    const auto place = FieldPlace();
    if (!place) return;
    if (pendingSpell >= 0)
        return Send(fb::eGameInputType::UseCard, std::exchange(pendingSpell, -1), 0, *place);
    for (const auto& [id, unit] : units)
        if (unit && !unit->isDead && !IsOwn(unit->teamId) &&
            glm::distance(unit->transform->Position(), *place) < unit->def->pickSize)
            return Send(fb::eGameInputType::ClickedUnit, 0, 0, *place, int(id));
    Send(fb::eGameInputType::Click, 0, 0, *place);
    KSpawner::Spawn(eSpawnType::GE_DestinationMarker, {}, {.useBlue = true, .atPos = *place});
}

void Game::OnGamePlayLostConnection() {
    if (ScreenGame::instance) ScreenGame::instance->ShowLost();
}
