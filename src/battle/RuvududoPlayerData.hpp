#pragma once
#include "engine/core/Ptr.hpp"
#include "net/match/MatchUpdate.hpp"

class RuvududoDef;
namespace KV::Morvane::fb {
struct PlayerData;
}

// A player of this battle: who it is, and what the latest snapshot said.
struct RuvududoPlayerData {
    uint32_t playerId = 0;
    int team = 0;
    std::string name;
    int playerLevel = 0, profileIconId = 0, heroCardDefId = 0;
    MatchUpdate::PlayerInfo info;

    void Join(const KV::Morvane::fb::PlayerData& player);
    // The next snapshot is expected in that many seconds; until then the mana moves on smoothly.
    void Take(const MatchUpdate::PlayerInfo& newInfo, float seconds);
    void Tick(float dt) { sinceSnapshot += dt; }

    float Mana() const;
    bool HasUltimateReadyToUse() const { return info.abilityData.back().canUse; }
    Ptr<RuvududoDef> HeroDef() const;

private:
    float oldMana = 0, sinceSnapshot = 0, untilNext = 0;
};
