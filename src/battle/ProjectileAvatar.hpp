#pragma once
#include "battle/KSpawner.hpp"
#include "battle/ServerPlace.hpp"
#include "net/match/MatchUpdate.hpp"

class ProjectileDef;

// An arrow, ball or missile on its way. When the server is silent about it for too long it goes without an impact.
class ProjectileAvatar : public ISpawnOwner {
public:
    static constexpr float FALL_BACK_DESTROY_TIME = 1;

    void SetContent(const MatchUpdate::Projectile& created);
    void MoveToNewUpdate(const MatchUpdate::Projectile& projectile);
    void DirectUpdate(const MatchUpdate::Projectile& projectile);   // while nothing moves
    void Tick(float dt);
    void OnDeath(Vec3 there);   // with its impact
    void Cleanup();

    bool SPN_IsDisposed() const override { return disposed; }
    int SPN_TeamId() const override { return teamId; }
    int SPN_SortOrder() const override;
    bool SPN_IsFlipped() const override { return flipped; }

private:
    void TurnAlongWay();

    Ptr<ProjectileDef> def;
    ServerPlace place;
    Vec3 visualOffset{0};   // from the server's place to the hand that shot it
    KSpawner::Item flying, onFloor;
    float timeSinceServerUpdate = 0, currentFlightTime = 0, totalFlightTime = 0;
    std::optional<float> firstAngle;   // degrees
    int teamId = 0;
    bool disposed = true, flipped = false, ours = false;
};
