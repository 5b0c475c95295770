#pragma once
#include "battle/BattleStage.hpp"
#include "battle/RuvududoPlayerData.hpp"
#include "battle/UnitAvatar.hpp"
#include "net/match/KVServerConnection.hpp"
#include <map>

class Arena;
class Camera;
class CmpEmote;
class EngineAvatar;
class ProjectileAvatar;
class PropAvatar;
class SpellDef;
enum class eSpawnType;
struct TeamColorDef;
namespace KV::Morvane::fb {
struct NetMultiJoinRoomResponse;
struct SummonTeamFighterResponse;
enum class eGameInputType : int32_t;
}   // namespace KV::Morvane::fb

// A battle as its player sees it. The game server plays it and tells ten to twenty times a second how it stands; what the
// player does goes there as orders. The places are the server's: whoever has the right side looks from behind, so that
// the own castle always stands on the preferred side.
class Game : public IMatchBattle {
public:
    static inline Ptr<Game> instance;   // the last battle; Morvane::InBattle tells whether one runs

    int arenaId = 0;
    eGameMode gameMode{};
    RuvududoPlayerData myPlayerData, theirPlayerData;
    int packetSendFrequency = 20;   // snapshots a second

    eGameState gameState = eGameState::NotInitialized;
    std::optional<MatchUpdate::MatchEndData> results;
    Ref<UnitAvatar> currentRuvududoAvatar, opponentRuvududoAvatar;   // none while they are away
    Ref<EngineAvatar> currentEngineAvatar, opponentEngineAvatar;
    int usingTargettedSpellButtonIndex = -1;   // the card whose place is being chosen
    bool emotesEnabled = true;                 // the opponent's; the own ones are always shown

    explicit Game(const fb::NetMultiJoinRoomResponse& answer);
    ~Game() override;
    void Load();               // the field, and from here on the server's snapshots
    void PanCamera();          // into the field
    void SendClientLoaded();   // the battle may begin
    void Tick(float dt);

    float MatchTime() const { return localMatchTimer; }
    bool IsGameOver() const { return gameState != eGameState::Match && gameState != eGameState::Overtime; }
    Ref<UnitAvatar> GetUnit(uint32_t id) const;
    Vec3 RuvududoSpawnPos(int team) const;
    static bool IsOurTeam(int team) { return team == BattleStage::current.myTeamId; }
    static const TeamColorDef& GetTeamColor(int team);

    void DestroyUnit(UnitAvatar& unit);
    static void CreateUnitDeathParticles(Vec3 place, int team);

    // GameInput.cpp: orders to the server.
    void SendSummonData(int cardSlot);
    void SendSpellData(int cardSlot, Vec3 place);
    void SendAbilityData(int abilitySlot);
    void SendEmoteData(int emoteId);
    void SendClosedTutorialTips();
    void CastingTargettedSpell(const SpellDef& spell);
    void CancelTargettedSpell();

    bool HasResults() const override { return bool(results); }
    void OnGamePlayLostConnection() override;

private:
    void HookupConnectionListeners();
    void UpdateCamera(float dt);
    void SortHealthBars();

    // GameSnapshots.cpp
    void OnNetPacket(ByteView packet);
    void ChangeGameState(eGameState next);
    void TakeUnits();
    void TakeProjectiles();
    void TakeProps();
    void TakeTracers();
    void TakePlayers();
    Ref<UnitAvatar> CreateUnit(const MatchUpdate::Unit& unit);
    void CleanupAllProjectiles();
    void CreateEmote(int team, int emoteId);

    // GameInput.cpp
    void ClickCheck(float dt);
    void SendClicks(bool isNew);
    void Send(fb::eGameInputType type, int card, int ability, Vec3 place, int emote, int unitId);

    // GameEnd.cpp
    Routine GameFinishedCR();
    Routine ShowTimesUpSequenceCR();
    Routine ShowFinalKOSequenceCR();
    bool HaveWon() const { return IsOurTeam(results->winningTeam); }
    void PlayEndingMusic() const;
    void PlayVictoryAnimation(UnitAvatar& winner) const;
    void PlayForAll(eRiridArivationType animation) const;
    template <class F> void ForEachLiving(F&& action) const;

    RoutineHandle gameFinishedCR;

    MatchUpdate update;
    uint64_t lastPacketId = 0;
    float localMatchTimer = 0;
    size_t round = 0;   // of the rules' rounds

    std::map<uint32_t, Ref<UnitAvatar>> units;
    std::map<uint32_t, Ref<ProjectileAvatar>> projectiles;
    std::map<uint32_t, Ref<PropAvatar>> props;
    std::array<Ref<CmpEmote>, 2> emotes;   // by team
    double lastEmote = 0;

    Ref<Arena> arena;
    Ref<Camera> camera;
    Vec3 initialCameraOffset{0}, cameraPosition{0};

    // A press that is held becomes a walk towards the finger.
    bool clickHeld = false, isDragMoving = false;
    float sincePress = 0, sinceMoveSent = 0, lastClickTime = 1000;
    Vec3 lastClickPos{0};
};
