#pragma once
#include "battle/BattleStage.hpp"
#include "battle/FieldTouch.hpp"
#include "battle/RuvududoPlayerData.hpp"
#include "battle/UnitAvatar.hpp"
#include "net/match/KVServerConnection.hpp"
#include <map>

class Arena;
class CmpEmote;
class CmpTip;
class EngineAvatar;
class ProjectileAvatar;
class PropAvatar;
class Renderer;
class SpellDef;
class Widget;
struct RayHit;
struct TeamColorDef;
namespace KV::Morvane::fb {
struct NetMultiJoinRoomResponse;
}

// A battle as its player sees it. The game server plays it and tells 20 times a second how it stands; what the player does
// goes there as orders. The places are the server's: some look from behind, so that the own castle always stands on the
// preferred side.
//
// Without a connection nothing is sent, the first player is the own one, and whoever made the battle moves its units.
class Game : public IMatchBattle {
public:
    static inline Ptr<Game> instance;   // the last battle, also after its end

    static Ptr<Game> Create(KVServerConnection* connection, const fb::NetMultiJoinRoomResponse& answer);
    static Game* Running();   // from Load to Cleanup, else none
    static bool IsBeingFought() { return Running() && !instance->IsGameOver(); }

    RuvududoRoomData roomData;
    RuvududoPlayerData myPlayerData, theirPlayerData;
    int packetSendFrequency = 20;   // snapshots a second
    bool preferLeftSide = true;
    bool visuallyFlip = false;   // seen from behind

    eGameState gameState = eGameState::NotInitialized;
    std::optional<MatchUpdate::MatchEndData> results;

    // A fallen hero stays here, dead, until the next one of that side comes.
    Ref<UnitAvatar> currentRuvududoAvatar, opponentRuvududoAvatar;
    Ref<EngineAvatar> currentEngineAvatar, opponentEngineAvatar;
    std::vector<Ref<UnitAvatar>> currentUnits, currentOpponentTeamfighters;   // in the order of their coming
    std::vector<Ref<EngineAvatar>> engines;

    int usingTargettedSpellButtonIndex = -1;   // the card that is being aimed
    bool emotesEnabled = true;                 // the opponent's; the own ones are always shown
    bool hasUltimateReady = false;
    bool usedAbility = false;   // in this frame
    int earnedCrowns = 0;
    int ftueKillNumber = 0;   // knock-outs of a new player

    Game(KVServerConnection* connection, const fb::NetMultiJoinRoomResponse& answer);   // see Create
    void SetVisuallyFlipped(int teamId);   // for a player of that team; turns the battle's camera settings
    void Load();                           // camera and field, and from here on the server's snapshots
    void SendClientLoaded();               // the battle may begin
    void Tick(float dt);
    void Cleanup();   // takes everything off the field; the records stay

    // A player whose connection is lost for some seconds is back on the hub: only a script's `dropped` joins again.
    void SetConnection(KVServerConnection* newConnection);
    void OnServerEvent(eServerConnectionEvent event, ConnectionState& from);
    bool HasResults() const override { return bool(results); }
    void OnGamePlayLostConnection() override;

    float MatchTime() const { return localMatchTimer; }   // stands still when the match is over
    bool IsGameOver() const { return gameState != eGameState::Match && gameState != eGameState::Overtime; }
    int OurTeamId() const { return myPlayerData.team; }
    int TheirTeamId() const { return OurTeamId() == 0 ? 1 : 0; }
    static bool IsOurTeam(int team) { return instance && team == instance->OurTeamId(); }
    static bool IsVisuallyFlipped() { return instance && instance->visuallyFlip; }
    static const TeamColorDef& GetTeamColor(int team);
    const TeamColorDef& OurTeamColor() const { return GetTeamColor(OurTeamId()); }
    const TeamColorDef& TheirTeamColor() const { return GetTeamColor(TheirTeamId()); }
    Ref<UnitAvatar> GetUnit(uint32_t id) const;
    Ref<EngineAvatar> GetEngine(int team) const;
    Ref<EngineAvatar> GetOurEngine() const { return currentEngineAvatar; }
    Vec3 RuvududoSpawnPos(int team) const;

    bool CanSpawnCrownPip() const;
    // Takes a crown from the player's store and lets it fly from there to the own portrait.
    void EarnCrown(const Ref<Transform>& from, std::function<void()> onArrival);
    void After(float seconds, std::function<void()> action);   // not when the battle was cleaned up by then
    static void SetRendererTintColor(Renderer& renderer, Color color);

    // GameSnapshots.cpp
    void OnNetPacket(ByteView packet);
    Ref<UnitAvatar> CreateUnit(const MatchUpdate::Unit& unit, uint64_t packetId);   // none when it is refused
    void DestroyUnit(Ref<UnitAvatar> unit);
    void CreateEmote(int team, int emoteId);
    static void CreateUnitDeathParticles(Vec3 place, const TeamColorDef& colors);

    // GameInput.cpp: orders to the server.
    void SendSummonData(int cardSlot);
    void SendSpellData(int cardSlot, Vec3 place);
    void SendAbilityData(int abilitySlot);
    void SendEmoteData(int emoteId);
    void SendLeaveTestDeck();
    void SendClosedTutorialTips();
    // From here to CancelTargettedSpell a press on the field says where the spell of that card goes.
    void CastingTargettedSpell(int cardSlot, const SpellDef& spell);
    void CancelTargettedSpell();

    // GameTips.cpp
    bool CanHideTip(const CmpTip& tip) const;
    void ToggleEmoteMute();
    // Once a frame. True while the picture is frozen behind the warning.
    static bool TryShowConnectionWarning(const Ref<Widget>& warning, float& alphaVelocity,
                                         bool canShow = true);
    static void ClearFreezeTexture();

    // GameEnd.cpp
    void HideUIAndSetTimeScale();   // the zoom brings the time back
    Routine PlayLastKOZoomInEffect(Vec3 target, int dyingTeamId);
    void PlayVictoryAnimation(UnitAvatar& winner);

private:
    void HookupConnectionListeners();
    void RemoveConnectionListeners();
    void WatchSilence(float dt);
    void TickMatch(float dt);
    void UpdateCamera(float dt);
    void SortHealthBars();
    void Run(Routine routine);   // until Cleanup at the latest

    // GameSnapshots.cpp
    void ChangeGameState();
    void OnMatchUpdateReceived(float seconds);
    void KeepLateCreations();
    void DoCreateUnits();
    void UpdatePlayerData();
    RuvududoPlayerData* FindPlayer(const MatchUpdate::PlayerInfo& record);
    void TakeUnits();
    bool MayCreate(const MatchUpdate::Unit& unit, uint64_t packetId);
    void TakeProjectiles();
    void CreateProjectile(const MatchUpdate::Projectile& projectile);
    void CleanupAllProjectiles();
    void TakeProps();
    void CreateTracer(const MatchUpdate::TracerInfo& trace);

    // GameInput.cpp
    struct Order;
    enum class ePress { None, Hero, Spell };   // whose the press on the field is, if there is one
    void ClickCheck();
    void LeadHero(const std::vector<RayHit>& hits, std::optional<Vec3> ground, bool isNew);
    void SendHero(Vec3 place);
    void SendGameInput(const Order& order);

    // GameTips.cpp
    void TryShowingInGameTips(float dt);
    void CheckFtueTips(float dt);

    // GameEnd.cpp
    Routine GameFinishedCR();
    Routine GameDrawSequenceCR();
    Routine ShowTimesUpSequenceCR();
    Routine ShowFinalKOSequenceCR();
    void ShowLastBlow(UnitAvatar& hero) const;
    bool HaveWon() const { return !results || results->winningTeam == OurTeamId(); }   // lessons are won
    void PlayEndingMusic() const;
    void PlayForAll(eRiridArivationType animation) const;

    KVServerConnection* connection = nullptr;   // the application's, which outlives every battle
    bool isRunning = false, triesToRejoin = false, sentLeaveTestDeck = false, toldOfBadUnit = false;
    std::optional<float> sinceSnapshot;   // seconds; counts once the server knows that we are ready
    int64_t playerTrophyCount = 0;
    std::vector<RoutineHandle> routines;

    MatchUpdate update;          // the latest to arrive
    uint64_t lastPacketId = 0;   // of the newest; counts on where the 16 bits of the wire begin anew
    float localMatchTimer = 0;
    std::vector<MatchUpdate::Unit> creationUnits;   // of snapshots that came too late
    std::vector<MatchUpdate::Projectile> creationProjectiles;

    std::map<uint32_t, uint64_t> deadUnits;   // by id: the snapshot of their death
    std::map<uint32_t, Ref<ProjectileAvatar>> projectiles;
    std::map<uint32_t, Ref<PropAvatar>> props;
    std::array<Ref<CmpEmote>, 2> emotes;   // by team
    int previousFtueKillNumber = 0;
    float ftueStoodFor = 0;   // seconds that the hero has stood since he was last sent somewhere
    bool ftueShownMoveTip = false;
    std::optional<double> lastEmote;   // real seconds

    Ref<Arena> arena;
    Vec3 initialCameraOffset{0}, cameraPosition{0};

    FieldTouch touch;
    ePress press = ePress::None;
    double pressedAt = 0;   // real seconds
};
