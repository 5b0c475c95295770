/*
 * Turns a snapshot into bytes and back with one set of functions. Each takes a stream and a
 * record: a SnapshotStream<true> fills the record from the front of a view, a
 * SnapshotStream<false> appends the record to a buffer. Read and Write put one zero byte first,
 * run Snapshot over the lists, and add EndOfMatch in PostMatch. No value is labelled in the bytes,
 * so the order and width of the calls are the format itself, and a flag has to pass before the
 * values that depend on it.
 */
#include "net/match/MatchUpdate.hpp"
#include <algorithm>
#include <bitset>
#include <cstring>

constexpr float SMALL = 8, HEALTH = 2000;   // ranges of numbers that travel in 16 bits

// Reads records from a snapshot or writes them to one: the format below stands once for both. Bytes that are missing
// read as zeros and leave `broken` set.
template <bool READS> class SnapshotStream {
public:
    // Reading shortens its own view from the front; writing lengthens the caller's buffer.
    std::conditional_t<READS, ByteView, Bytes&> bytes;
    bool broken = false;

    void U8(auto& value) { As<uint8_t>(value); }
    void I8(auto& value) { As<int8_t>(value); }
    void U16(auto& value) { As<uint16_t>(value); }
    void U32(auto& value) { As<uint32_t>(value); }
    void I32(auto& value) { As<int32_t>(value); }
    void F32(auto& value) { As<float>(value); }
    void IsOne(auto& flag) {   // a byte; any other value says no
        if constexpr (READS)
            flag = Take<uint8_t>() == 1;
        else
            Put(uint8_t(flag));
    }

    void Small(auto& value, float range = SMALL) {
        // With range 8, 1.0 travels as 1 * 1000 / 8 + 16383 = 16508 and reads as 125 * 0.008 =
        // 1.0. Zero travels as 16383, so the number 0 stands for -131.064. Values beyond the ends
        // are held there before the cast, which could not represent them; NaN comes out of fmin as
        // the upper end, 131.072.
        if constexpr (READS)
            value = 1000 * range * (float(Take<int16_t>() - 16383) / 1000) / 1000;
        else
            Put(int16_t(
                std::fmax(std::fmin(std::nearbyint(value * 1000 / range) + 16383, 32767.0f), -32768.0f)));
    }
    void Position(auto& value) {
        Small(value.x);
        Small(value.y);
        Small(value.z);
    }
    // The height is not sent: when reading, y keeps the first value that Renew gave it.
    void OnGround(auto& value) {
        Small(value.x);
        Small(value.z);
    }

    // Several values in one number, from its lowest bit up.
    template <class Number> void Bits(std::initializer_list<int> widths, auto&... values) {
        // With widths 4 and 1, the values 1 and 1 become 1 | 1 << 4 = 17. A value too big for its
        // width travels as the most that fits: 20 in four bits becomes 15, not the 4 that cutting
        // off bits would leave. There must be a width for each value, and together they must fit
        // into Number.
        Number all = 0;
        if constexpr (READS) all = Take<Number>();
        auto width = widths.begin();
        int shift = 0;
        const auto one = [&](auto& value) {
            const Number mask = Number((1u << *width) - 1);
            if constexpr (READS)
                value = std::remove_reference_t<decltype(value)>(Number(all >> shift) & mask);
            else
                all = Number(all | (std::min(Number(value), mask) << shift));
            shift += *width++;
        };
        (one(values), ...);
        if constexpr (!READS) Put(all);
    }
    // One bit for each value, at most eight: the pack expands to a width of 1 apiece. The first
    // value gets the lowest bit, so a second flag set alone makes 2.
    void Flags(auto&... values) { Bits<uint8_t>({(static_cast<void>(values), 1)...}, values...); }

    template <class List> void Count(List& list, size_t most = 255) {
        // When reading, this first number is overwritten by U8, and the list is then sized to
        // match. When writing, 300 records are counted as 255, and Each stops at the same limit.
        uint8_t count = uint8_t(std::min(list.size(), most));
        U8(count);
        if constexpr (READS) Renew(list, count);
    }
    void Each(auto& list, size_t most, auto record) {
        const size_t count = std::min(list.size(), most);
        // Stopping at `broken` spares a packet that is cut short up to 255 rounds of reading
        // nothing.
        for (size_t i = 0; i < count && !broken; ++i) record(*this, list[i]);
    }
    void List(auto& list, auto record) {
        Count(list);
        Each(list, 255, record);
    }

    // The records begin with their first values. Lists within them keep their memory.
    template <class Record> static void Renew(std::vector<Record>& list, size_t count) {
        // Every record is cleared, also those kept from an earlier packet: values that this
        // snapshot leaves out would otherwise show what was read last time.
        list.resize(count);
        for (Record& record : list) Clear(record);
    }

private:
    template <class Number> void As(auto& value) {
        if constexpr (READS)
            value = std::remove_reference_t<decltype(value)>(Take<Number>());
        else
            Put(Number(value));
    }

    template <class Number> Number Take() {
        Number number{};
        // The rest is dropped too, so that all later reads fail as well. With two bytes left, a
        // failed U32 could otherwise be followed by a U8 that takes one of them for its own.
        if (bytes.size() < sizeof number) {
            broken = true;
            bytes = {};
            return number;
        }
        // Little-endian, like the machines that we build for.
        std::memcpy(&number, bytes.data(), sizeof number);
        bytes = bytes.subspan(sizeof number);
        return number;
    }

    template <class Number> void Put(Number number) {
        const auto* first = reinterpret_cast<const uint8_t*>(&number);
        bytes.insert(bytes.end(), first, first + sizeof number);
    }

    template <class Record> static void Clear(Record& record) { record = {}; }
    static void Clear(MatchUpdate::Unit& unit) {
        // Assigning a fresh unit would give up the list's memory, so the list is set aside,
        // emptied and put back.
        auto effects = std::move(unit.statusEffects);
        effects.clear();
        unit = {};
        unit.statusEffects = std::move(effects);
    }
    static void Clear(MatchUpdate::PlayerInfo& player) {
        auto spells = std::move(player.castSpells);
        spells.clear();
        player = {};
        player.castSpells = std::move(spells);
    }
};

static void DamageSource(auto& stream, auto& source) {
    stream.U8(source.sourceType);
    stream.U8(source.sourceTypeDefId);
    stream.I32(source.sourceId);
}

static void StatusEffect(auto& stream, auto& effect) {
    stream.U8(effect.defId);
    stream.Small(effect.spawnTime);
    stream.Small(effect.lifeTime);
    stream.Small(effect.totalLifeTime);
    // True only for a record that can be changed, that is, when reading. With 2 of 8 seconds left
    // the ratio is 1 - 2 / 8 = 0.75; a total of 0 gives 0 instead of a division by zero.
    if constexpr (requires { effect.lifeTimeRatio = 0; })
        effect.lifeTimeRatio =
            effect.totalLifeTime == 0 ? 0 : Clamp01(1 - effect.lifeTime / effect.totalLifeTime);
}

static void Unit(auto& stream, auto& unit) {
    // When writing, the caller has set these flags; when reading, they are filled in below, each
    // before the first value that it guards.
    auto& sent = unit.serializedState;
    stream.U8(unit.unitId);
    stream.IsOne(sent.createFrame);
    if (sent.createFrame) {
        stream.U8(unit.unitDefID);
        stream.U8(unit.level);
        stream.U8(unit.unitType);
        stream.U8(unit.teamId);
        stream.I8(unit.skinDefId);
    }
    stream.Flags(unit.transmutated, unit.facing, unit.hitFrame, unit.teamOneRuvududoTarget,
                 unit.teamTwoRuvududoTarget, sent.hasRuvududoDestination, sent.hasSpawnTime, unit.isDead);
    stream.Flags(sent.positionChanged, sent.animChanged, sent.curHealthChanged, sent.maxHealthChanged,
                 unit.visible, unit.healFrame, unit.canMove, sent.additiveAnimationChanged);
    // isAttached must pass here, before the position: it decides between an offset of three
    // numbers and a place on the ground of two.
    stream.Flags(unit.isAutoHealing, unit.intangible, unit.isClone, unit.isAttached, unit.targettable);
    stream.OnGround(unit.velocity);
    if (sent.positionChanged) {
        if (unit.isAttached)
            stream.Position(unit.attachOffset);
        else
            stream.OnGround(unit.position);
    }
    if (sent.animChanged) stream.U8(unit.animationId);
    if (sent.additiveAnimationChanged) stream.U8(unit.additiveAnimationId);
    // In steps of 2: 1500 travels as 750 + 16383 = 17133 and reads as 1500 again, while 101 is
    // rounded to 100.
    if (sent.curHealthChanged) stream.Small(unit.curHealth, HEALTH);
    if (sent.maxHealthChanged) stream.Small(unit.maxHealth, HEALTH);
    stream.Small(unit.previousHealth, HEALTH);
    if (unit.isAttached) stream.U8(unit.parentId);
    if (unit.hitFrame) {
        stream.U16(unit.damageTaken);
        DamageSource(stream, unit.lastDamageData);
    }
    if (unit.healFrame) stream.U16(unit.damageHealed);
    // A whole byte, unlike the other frame flags; anything but 0 reads as true.
    stream.U8(unit.manaFrame);
    if (unit.manaFrame) stream.U8(unit.manaGiven);
    stream.Small(unit.animationTimestamp);
    stream.Small(unit.animationSpeed);
    if (sent.hasSpawnTime) stream.Small(unit.timeUntilNextSpawn);
    stream.List(unit.statusEffects, [](auto& s, auto& effect) { StatusEffect(s, effect); });
    stream.Position(unit.moveDestination);
    if (sent.hasRuvududoDestination) {
        stream.IsOne(unit.ruvududoMovingTowardsDestination);
        stream.Position(unit.ruvududoDestination);
    }
}

static void Player(auto& stream, auto& player) {
    // Both arrays have a fixed length, so no count is sent, and the place in the bytes tells the
    // slot. The slot index is set only when the record can be changed.
    for (size_t slot = 0; slot < player.tfSpawnData.size(); ++slot) {
        auto& card = player.tfSpawnData[slot];
        if constexpr (requires { card.slotIndex = slot; }) card.slotIndex = slot;
        stream.Small(card.cooldown);
        stream.U8(card.defId);
        stream.Flags(card.canUse, card.canQueue);
        stream.U8(card.useNumber);
    }
    for (size_t slot = 0; slot < player.abilityData.size(); ++slot) {
        auto& ability = player.abilityData[slot];
        if constexpr (requires { ability.slotIndex = slot; }) ability.slotIndex = slot;
        stream.U8(ability.defId);
        stream.Small(ability.cooldown);
        stream.U8(ability.canUse);
    }
    stream.U32(player.playerId);
    stream.Small(player.respawnCountdown);
    stream.Small(player.mana);
    stream.U8(player.lastCardUsedDefId);
    // 20 of the 32 bits are used: the card in the lowest eight, then three numbers of four bits
    // each.
    stream.template Bits<uint32_t>({8, 4, 4, 4}, player.nextCardDefId, player.deaths, player.heroLivesLeft,
                                   player.manaOfLastTroop);
    // The most that the four bits of the count below can hold.
    constexpr size_t MOST_SPELLS = 15;
    size_t spells = std::min(player.castSpells.size(), MOST_SPELLS);
    // A player of team 1 who moves, does not attack and casts 3 spells gives 1 + 0 + 4 + (3 << 3)
    // = 29. When reading, this sets `spells` to the sender's count.
    stream.template Bits<uint8_t>({1, 1, 1, 4}, player.moveFrame, player.attackFrame, player.teamId, spells);
    // Each goes by the size of the list, so when reading the list must get its size first.
    if constexpr (requires { player.castSpells.clear(); }) stream.Renew(player.castSpells, spells);
    stream.Each(player.castSpells, MOST_SPELLS, [](auto& s, auto& spell) {
        s.Position(spell.position);
        s.U8(spell.spellDefId);
    });
}

static void Projectile(auto& stream, auto& projectile) {
    stream.U8(projectile.id);
    stream.Flags(projectile.createFrame, projectile.disposed);
    // The values in here pass once, with the create frame; flight time, places and velocity pass
    // each time.
    if (projectile.createFrame) {
        stream.U8(projectile.defId);
        stream.template Bits<uint8_t>({4, 1}, projectile.teamId, projectile.facingDirection);
        stream.U8(projectile.ownerId);
        stream.U8(projectile.spawnBone);
    }
    stream.Small(projectile.flightTime);
    stream.Position(projectile.position);
    stream.Position(projectile.destination);
    stream.Position(projectile.velocity);
}

static void Prop(auto& stream, auto& prop) {
    stream.U8(prop.id);
    stream.Flags(prop.createFrame, prop.disposed);
    // Without a create frame a prop takes two bytes, its number and its flags.
    if (!prop.createFrame) return;
    stream.OnGround(prop.position);
    stream.template Bits<uint8_t>({4, 1}, prop.teamId, prop.ownerFacingDirection);
    stream.U8(prop.defId);
    stream.U8(prop.ownerId);
}

static void EndOfTeam(auto& stream, auto& team) {
    stream.U8(team.Team);
    stream.U32(team.PlayerId);
    stream.U32(team.HeroKOs);
    stream.I32(team.TrophyDelta);
    stream.U8(team.PlayerType);
}

// Has no lists or conditions, so it takes 41 bytes each time: 13 for the match and 14 for each
// team.
static void EndOfMatch(auto& stream, auto& end) {
    stream.U8(end.gameMode);
    DamageSource(stream, end.killedByDamageData);
    stream.I32(end.winningTeam);
    stream.U8(end.finalKO);
    stream.U8(end.timeLimitReached);
    EndOfTeam(stream, end.Team0Data);
    EndOfTeam(stream, end.Team1Data);
}

static void Snapshot(auto& stream, auto& update) {
    stream.U16(update.packetId);
    stream.U8(update.gameState);
    // A full float, since Small would hold the time at about 131 seconds.
    stream.F32(update.stateTime);
    stream.List(update.units, [](auto& s, auto& unit) { Unit(s, unit); });
    stream.List(update.playerInfos, [](auto& s, auto& player) { Player(s, player); });
    stream.List(update.projectiles, [](auto& s, auto& projectile) { Projectile(s, projectile); });
    stream.List(update.projectileDeathPositions, [](auto& s, auto& death) {
        s.U8(death.projectileId);
        s.Position(death.position);
    });
    stream.List(update.props, [](auto& s, auto& prop) { Prop(s, prop); });
    stream.List(update.traces, [](auto& s, auto& trace) {
        s.Position(trace.offset);
        s.U32(trace.attackerId);
        s.U32(trace.defenderId);
    });
    stream.List(update.emotes, [](auto& s, auto& emote) {
        s.U8(emote.teamId);
        s.U8(emote.emoteDefId);
    });
}

// Numbers must be below 256, as the bitset does not check its index. Those from Read are, because
// they travel in one byte.
static bool HasTwice(const std::vector<MatchUpdate::ProjectileDeath>& deaths) {
    std::bitset<256> seen;
    for (const auto& death : deaths) {
        if (seen[death.projectileId]) return true;
        seen[death.projectileId] = true;
    }
    return false;
}

// Overwrites this object even when it then returns false. Bytes left over after the last value do
// not make it fail.
bool MatchUpdate::Read(ByteView packet) {
    if (!IsMatchUpdate(packet)) return false;
    SnapshotStream<true> stream{packet.subspan(1)};
    Snapshot(stream, *this);
    matchEndData.reset();
    // The state has just been read by Snapshot, and it alone tells whether the end of the match
    // follows.
    if (gameState == eGameState::PostMatch) {
        matchEndData = MatchEndData();
        EndOfMatch(stream, *matchEndData);
    }
    // stateTime comes as raw float bits and so could be NaN or infinite; values read through Small
    // cannot.
    return !stream.broken && std::isfinite(stateTime) && !HasTwice(projectileDeathPositions);
}

void MatchUpdate::Write(Bytes& packet) const {
    // Replaces what the buffer held. The zero is the byte that IsMatchUpdate looks for.
    packet.assign(1, 0);
    SnapshotStream<false> stream{packet};
    Snapshot(stream, *this);
    // Read expects these bytes in each PostMatch snapshot and would find it cut short without
    // them, so first values go out when there is no data.
    if (gameState == eGameState::PostMatch) EndOfMatch(stream, matchEndData ? *matchEndData : MatchEndData());
}

float MatchUpdate::GetTimeDifference(uint64_t newPacketId, uint64_t oldPacketId, int packetsPerSecond) {
    // Their numbers begin anew after 65,535.
    return packetsPerSecond <= 0 ? 0 : float(int16_t(newPacketId - oldPacketId)) / float(packetsPerSecond);
}
