#pragma once
#include "definitions/UnitEnums.hpp"
#include "engine/core/Bytes.hpp"
#include "engine/core/Math.hpp"
#include "net/match/MatchEnums.hpp"
#include <array>
#include <optional>

// One snapshot of a match, as its server sends it 20 times a second. What a snapshot does not carry has its
// first value here: carrying state over from earlier ones is the battle's work. Positions and times lie within
// -393.2 to 131 and travel in steps of 0.008, health in steps of 2.
class MatchUpdate {
public:
    struct StatusEffectInst {
        int defId = 0;
        float spawnTime = 0, lifeTime = 0, totalLifeTime = 0;   // seconds
        float lifeTimeRatio = 0;                                // 1 - lifeTime / totalLifeTime; not sent
    };

    // Which of the unit's values are in this snapshot.
    struct SerializedState {
        bool createFrame = false;
        bool positionChanged = false;   // position, or attachOffset of an attached unit
        bool animChanged = false;
        bool additiveAnimationChanged = false;
        bool curHealthChanged = false;
        bool maxHealthChanged = false;
        bool hasSpawnTime = false;
        bool hasRuvududoDestination = false;
    };

    struct Unit {
        uint32_t unitId = 0;
        SerializedState serializedState;

        // Only of a create frame.
        int unitDefID = 0;
        int level = 0;
        UnitType unitType = UnitType::NotDefined;
        int teamId = 0;
        int skinDefId = -1;

        bool isDead = false, visible = false, canMove = false, targettable = false;
        bool transmutated = false, isAttached = false, isClone = false, intangible = false,
             isAutoHealing = false;
        bool teamOneRuvududoTarget = false, teamTwoRuvududoTarget = false;
        bool hitFrame = false, healFrame = false, manaFrame = false;
        eUnitFacingDirection facing = eUnitFacingDirection::Right;
        Vec3 velocity{0};   // on the ground, units a second
        Vec3 position{0};   // on the ground
        Vec3 attachOffset{0};
        uint32_t parentId = 0;   // of an attached unit
        Vec3 moveDestination{0};
        bool ruvududoMovingTowardsDestination = false;
        Vec3 ruvududoDestination{0};
        eRiridArivationType animationId = eRiridArivationType::None;
        eRiridArivationType additiveAnimationId = eRiridArivationType::None;
        float animationTimestamp = 0, animationSpeed = 0;
        float curHealth = 0, maxHealth = 0, previousHealth = 0;
        uint16_t damageTaken = 0;    // in a hitFrame
        DamageData lastDamageData;   // in a hitFrame
        uint16_t damageHealed = 0;   // in a healFrame
        uint16_t manaGiven = 0;      // in a manaFrame
        float timeUntilNextSpawn = 0;
        std::vector<StatusEffectInst> statusEffects;
    };

    struct PlayerInfo {
        struct CardSpawnData {
            uint64_t slotIndex = 0;   // its place; not sent
            float cooldown = 0;
            int defId = 0;
            bool canUse = false, canQueue = false;
            int useNumber = 0;
        };
        struct RuvududoAbilityData {
            uint64_t slotIndex = 0;   // its place; not sent
            uint32_t defId = 0;
            float cooldown = 0;
            bool canUse = false;
        };
        struct CastSpellInfo {
            Vec3 position{0};
            uint8_t spellDefId = 0;
        };

        std::array<CardSpawnData, 3> tfSpawnData;
        std::array<RuvududoAbilityData, 3> abilityData;
        uint32_t playerId = 0;
        int teamId = 0;
        float respawnCountdown = 0;
        float mana = 0;
        int xp = 0;   // not sent
        uint32_t lastCardUsedDefId = 0;
        int nextCardDefId = 0;
        int deaths = 0;   // up to 15, like the next two
        int heroLivesLeft = 0;
        uint32_t manaOfLastTroop = 0;
        bool moveFrame = false, attackFrame = false;
        std::vector<CastSpellInfo> castSpells;   // up to 15
    };

    struct Projectile {
        uint32_t id = 0;
        bool createFrame = false, disposed = false;

        // Only of a create frame.
        int defId = 0;
        int teamId = 0;
        eUnitFacingDirection facingDirection = eUnitFacingDirection::Right;
        uint32_t ownerId = 0;
        eSkelBoneType spawnBone = eSkelBoneType::None;

        float flightTime = 0;
        Vec3 position{0}, destination{0}, velocity{0};
    };

    struct ProjectileDeath {
        uint32_t projectileId = 0;
        Vec3 position{0};
    };

    struct Prop {
        uint32_t id = 0;
        bool createFrame = false, disposed = false;

        // Only of a create frame.
        Vec3 position{0};
        int teamId = 0;
        eUnitFacingDirection ownerFacingDirection = eUnitFacingDirection::Right;
        int defId = 0;
        uint32_t ownerId = 0;
    };

    struct TracerInfo {
        Vec3 offset{0};
        uint32_t attackerId = 0, defenderId = 0;
    };

    struct Emote {
        uint32_t teamId = 0, emoteDefId = 0;
    };

    struct MatchEndTeamData {
        int Team = 0;
        uint32_t PlayerId = 0;
        uint32_t HeroKOs = 0;   // scored
        int TrophyDelta = 0;
        ePlayerType PlayerType = ePlayerType::Unknown;
    };

    struct MatchEndData {
        eGameMode gameMode = eGameMode::Regular;
        DamageData killedByDamageData;
        int winningTeam = -1;   // a draw
        bool finalKO = false, timeLimitReached = false;
        MatchEndTeamData Team0Data, Team1Data;
    };

    uint64_t packetId = 0;   // 16 bits travel
    eGameState gameState = eGameState::NotInitialized;
    float stateTime = 0;   // seconds in that phase
    std::vector<Unit> units;
    std::vector<PlayerInfo> playerInfos;
    std::vector<Projectile> projectiles;
    std::vector<ProjectileDeath> projectileDeathPositions;
    std::vector<Prop> props;
    std::vector<TracerInfo> traces;
    std::vector<Emote> emotes;
    std::optional<MatchEndData> matchEndData;   // in PostMatch only, and then always

    // Other packets of the same kind are none of the battle's business.
    static bool IsMatchUpdate(ByteView packet) { return !packet.empty() && packet[0] == 0; }
    // False when it is cut short or contradicts itself: then nothing here is of use.
    bool Read(ByteView packet);
    void Write(Bytes& packet) const;   // at most 255 of each kind; the rest stays behind

    // Seconds from one snapshot to a later one; negative the other way round.
    static float GetTimeDifference(uint64_t newPacketId, uint64_t oldPacketId, int packetsPerSecond);
};
