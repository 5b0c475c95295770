#pragma once
#include "engine/core/Ptr.hpp"
#include "net/match/MatchUpdate.hpp"

class AbilityDef;
class RuvududoDef;
struct CardInst;
namespace KV::Morvane::fb {
struct PlayerData;
}

// One of the places of a player's hand.
struct MorvaneCardButtonData {
    int slotIndex = 0;
    int cardDefId = 0;    // 255: empty
    float cooldown = 0;   // seconds
    bool canUse = false, canQueue = false;
    int useNumber = 0;   // changes with each card that comes into the place

    void Update(const MatchUpdate::PlayerInfo::CardSpawnData& record);
};

// One of the hero's abilities; the third is the ultimate.
struct RuvududoAbilityButtonData {
    int slotIndex = 0;
    int abilityDefId = 0;
    float cooldown = 0, nextCooldown = 0;   // seconds left at the last snapshot, and when the next one is due
    float elapsed = 0, lerpDelta = 0;       // seconds since the one, and between both
    bool canUse = false;
    bool lerping = false;

    void Update(const MatchUpdate::PlayerInfo::RuvududoAbilityData& record);
    void BeginNextLerp(float deltaTime);                  // from what Update has brought
    float LerpPercent(float dt, const AbilityDef& def);   // moves on; the share of the cooldown that is left
};

struct RuvududoRoomData {
    int arenaId = 0;
    eGameMode gameMode = eGameMode::Regular;
};

// A player of this battle. The join answer makes the places of cards and abilities, snapshots keep them up to date, and
// the buttons share them.
struct RuvududoPlayerData {
    uint32_t playerId = 0;
    int team = 0;
    std::string name, facebookId;
    int playerLevel = 0, profileIconId = 0;
    int64_t trophies = 0;
    Ptr<CardInst> heroCard, engineCard;   // the castle's is not taken from the answer
    std::vector<Ptr<CardInst>> equippedCards;
    std::vector<Ptr<MorvaneCardButtonData>> cardButtons;
    std::vector<Ptr<RuvududoAbilityButtonData>> abilityButtons;

    int nextCardDefId = -1;         // 255 from the server: none
    bool nextCardChanged = false;   // with the last snapshot
    int manaOfLastTroopCard = 0, lastCardUsedDefId = 0;
    float oldMana = 0, mana = 0, maxMana = 0;   // shown when the last snapshot came, and told by it
    int xp = 0, heroLives = 0;
    float elapsed = 0, lerpDelta = 0;   // seconds since that snapshot, and until the next one is due

    void Join(const KV::Morvane::fb::PlayerData& player);
    void Update(const MatchUpdate::PlayerInfo& record);   // all but the mana
    // Also plays the spells and voices of that snapshot.
    void BeginNextLerp(float deltaTime, const MatchUpdate::PlayerInfo& record);
    void Tick(float dt) { elapsed += dt; }

    float Mana() const;   // moves smoothly
    bool HasAbilityReadyToUse() const;
    bool HasUltimateReadyToUse() const;   // also while the hero is stunned or out of reach
    Ptr<RuvududoDef> HeroDef() const;

private:
    RuvududoAbilityButtonData* FindAbility(uint32_t defId) const;
};
