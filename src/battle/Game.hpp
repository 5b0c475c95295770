#pragma once
#include "engine/core/Ptr.hpp"
#include "net/match/KVServerConnection.hpp"
#include "net/match/MatchUpdate.hpp"
#include <map>

class Arena;
class Camera;
class UnitAvatar;
namespace KV::Morvane::fb {
struct NetMultiJoinRoomResponse;
enum class eGameInputType : int32_t;
}   // namespace KV::Morvane::fb

// A battle as its player sees it: shows what the game server tells and sends the player's orders. The own side stands on
// the left; when the server has it on the right, the field is seen mirrored.
class Game : public IMatchBattle {
public:
    static inline Ptr<Game> instance;   // the last battle; Morvane::InBattle tells whether one runs

    struct Side {
        uint32_t playerId = 0;
        int teamId = 0, level = 0, profileIconId = 0, heroCardId = 0;
        std::string name;
        MatchUpdate::PlayerInfo info;
        Ref<UnitAvatar> hero, engine;
    };
    Side own, other;
    eGameState state = eGameState::NotInitialized;
    float stateTime = 0;
    std::optional<MatchUpdate::MatchEndData> result;
    int pendingSpell = -1;   // card slot: the next touch of the field says where it goes

    explicit Game(const fb::NetMultiJoinRoomResponse& answer);
    ~Game() override;
    void Load();   // the field, and from here on the server's snapshots
    void Tick(float dt);

    void UseCard(int slot);
    void UseAbility(int slot);
    void TouchField();   // at the pointer: the hero's way, an opponent to fight, or a spell's place

    bool HasResults() const override { return bool(result); }
    void OnGamePlayLostConnection() override;

    static bool IsOwn(int teamId);
    static Vec3 ToView(Vec3 serverPlace);   // and back

private:
    void TakePacket(ByteView packet);
    void TakeUnits();
    void Send(fb::eGameInputType type, int card, int ability, Vec3 place, int unitId = 0);
    std::optional<Vec3> FieldPlace() const;

    MatchUpdate update;
    std::map<uint32_t, Ref<UnitAvatar>> units;
    Ref<Arena> arena;
    Ref<Camera> camera;
    int arenaId = 0;
    float sinceLoaded = 0;
    bool isReady = false;
};
