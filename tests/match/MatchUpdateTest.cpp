/*
 * Checks that MatchUpdate turns snapshots into fields and back without loss. Known supplies one
 * complete snapshot for most of the tests: it is read field by field, written again, cut short,
 * altered and read repeatedly. The test of a match's end goes the other way and starts from
 * fields, writes them and reads the packet into a second, fresh MatchUpdate. Read reports a
 * refusal by returning false.
 */
#include "net/match/MatchUpdate.hpp"
#include "tests/NewCalls.hpp"
#include "tests/match/Hex.hpp"
#include <doctest/doctest.h>

// The bound is absolute, on the length of the difference, so a vector with zero components is held
// to the same thousandth as a large one. The tolerance of doctest::Approx grows with the values
// instead.
static bool Near(Vec3 a, Vec3 b) { return glm::length(a - b) < 0.001f; }

// Written by hand from the format.
static Bytes Known() {
    return FromHex("002c01050000484101070115030401ff065f10693f3140f9409b3f02c7400341db40280001030200000000db4"
                   "57c400110db457c"
                   "40f341823fff3f9b3f01ff3f05030063401a0200ff3f06000101ff3f01028f410003e74300e9030000ff3f1f4"
                   "305172104000dc7"
                   "40ff3fcd3f0900010463403140ff3f010b0131403140110c0700010102");
}

TEST_CASE("a snapshot is read as it was meant, and written as it was read") {
    MatchUpdate update;
    REQUIRE(update.Read(Known()));
    CHECK(update.packetId == 300);
    CHECK(update.gameState == eGameState::Match);
    CHECK(update.stateTime == 12.5f);

    // REQUIRE ends the test here if the count is wrong, since units[0] below would otherwise reach
    // past the end. The other lists are guarded in the same way.
    REQUIRE(update.units.size() == 1);
    const auto& unit = update.units[0];
    CHECK(unit.unitId == 7);
    CHECK(unit.serializedState.createFrame);
    CHECK(unit.unitType == UnitType::TeamFighter);
    CHECK(unit.unitDefID == 21);
    CHECK(unit.level == 3);
    CHECK(unit.teamId == 1);
    CHECK(unit.skinDefId == -1);
    CHECK(unit.facing == eUnitFacingDirection::Left);
    CHECK(Near(unit.velocity, {-1.2f, 0, 0.4f}));
    CHECK(Near(unit.position, {2, 0, -0.8f}));
    CHECK(unit.animationId == eRiridArivationType::Move);
    CHECK(unit.curHealth == doctest::Approx(400));
    CHECK(unit.maxHealth == doctest::Approx(520));
    CHECK(unit.previousHealth == doctest::Approx(440));
    CHECK(unit.damageTaken == 40);
    CHECK(unit.lastDamageData == DamageData{eDamageSourceType::Ruvududo, 3, 2});
    CHECK(unit.animationTimestamp == doctest::Approx(12));
    CHECK(unit.animationSpeed == doctest::Approx(1));
    REQUIRE(unit.statusEffects.size() == 1);
    CHECK(unit.statusEffects[0].defId == 16);
    CHECK(unit.statusEffects[0].lifeTimeRatio == doctest::Approx(0.75f));
    CHECK(Near(unit.moveDestination, {-1, 0, -0.8f}));

    REQUIRE(update.playerInfos.size() == 1);
    const auto& player = update.playerInfos[0];
    CHECK(player.playerId == 1001);
    CHECK(player.teamId == 1);
    CHECK(player.tfSpawnData[1].defId == 26);
    CHECK(player.tfSpawnData[1].cooldown == doctest::Approx(0.8f));
    CHECK(player.tfSpawnData[1].canQueue);
    CHECK_FALSE(player.tfSpawnData[1].canUse);
    CHECK(player.tfSpawnData[2].useNumber == 1);
    CHECK(player.abilityData[2].slotIndex == 2);
    CHECK(player.abilityData[2].cooldown == doctest::Approx(8));
    CHECK(player.mana == doctest::Approx(6.4f));
    CHECK(player.lastCardUsedDefId == 5);
    CHECK(player.nextCardDefId == 23);
    CHECK(player.deaths == 1);
    CHECK(player.heroLivesLeft == 2);
    CHECK(player.manaOfLastTroop == 4);
    CHECK(player.moveFrame);
    REQUIRE(player.castSpells.size() == 1);
    CHECK(player.castSpells[0].spellDefId == 9);
    CHECK(Near(player.castSpells[0].position, {1.6f, 0, -0.4f}));

    REQUIRE(update.projectileDeathPositions.size() == 1);
    CHECK(update.projectileDeathPositions[0].projectileId == 4);
    REQUIRE(update.props.size() == 1);
    CHECK(update.props[0].defId == 12);
    CHECK(update.props[0].ownerId == 7);
    CHECK(update.props[0].ownerFacingDirection == eUnitFacingDirection::Left);
    REQUIRE(update.emotes.size() == 1);
    CHECK(update.emotes[0].emoteDefId == 2);

    Bytes written;
    update.Write(written);
    // Compared as hex so that a failure shows both snapshots as text. Going over the whole output
    // can also catch a field that none of the checks above names.
    CHECK(ToHex(written) == ToHex(Known()));
}

TEST_CASE("the end of a match travels with everything that was there before") {
    MatchUpdate update, back;
    update.gameState = eGameState::PostMatch;
    update.matchEndData = {
        .winningTeam = 1, .timeLimitReached = true, .Team1Data = {1, 1001, 3, -7, ePlayerType::AI}};
    MatchUpdate::Unit engine{.unitId = 1, .isAttached = true, .attachOffset = {500, -500, 1}, .parentId = 9};
    // The flags are set by hand beside the values they go with: hasSpawnTime with
    // timeUntilNextSpawn, hasRuvududoDestination with ruvududoDestination.
    engine.serializedState = {.positionChanged = true, .hasSpawnTime = true, .hasRuvududoDestination = true};
    engine.timeUntilNextSpawn = -1;
    engine.ruvududoDestination = {1, 2, 3};
    update.units.push_back(engine);
    update.projectiles.push_back(
        {.id = 3, .createFrame = true, .ownerId = 1, .spawnBone = eSkelBoneType::HeadFX});
    Bytes packet;
    update.Write(packet);
    REQUIRE(back.Read(packet));
    // The end data is optional in a snapshot, so its presence must be certain before it is
    // dereferenced.
    REQUIRE(back.matchEndData);
    CHECK(back.matchEndData->winningTeam == 1);
    CHECK(back.matchEndData->timeLimitReached);
    CHECK(back.matchEndData->Team1Data.TrophyDelta == -7);
    CHECK(back.matchEndData->Team1Data.PlayerType == ePlayerType::AI);
    // An offset out of range is held at the nearer end instead of wrapping round, and the ends are
    // not symmetric: 500 comes back as 131.072, -500 as -393.208, while 1 returns unchanged.
    CHECK(Near(back.units[0].attachOffset, {131.072f, -393.208f, 1}));   // the farthest that travels
    CHECK(back.units[0].parentId == 9);
    CHECK(back.units[0].timeUntilNextSpawn == doctest::Approx(-1));
    CHECK(Near(back.units[0].ruvududoDestination, {1, 2, 3}));
    CHECK(back.projectiles[0].spawnBone == eSkelBoneType::HeadFX);
}

TEST_CASE("a snapshot that is cut short or contradicts itself is not read") {
    MatchUpdate update;
    const Bytes known = Known();
    // Tries each shorter length, from the empty snapshot to one that lacks just its last byte. The
    // full length is left out because it does read.
    for (size_t size = 0; size < known.size(); ++size) CHECK_FALSE(update.Read(ByteView(known).first(size)));
    Bytes other = known;
    other[0] = 1;
    CHECK_FALSE(update.Read(other));

    MatchUpdate twice;
    // Two entries share the projectile id 4. Write puts them out as they are, so the refusal has
    // to come from Read.
    twice.projectileDeathPositions = {{4, {}}, {4, {}}};
    Bytes packet;
    twice.Write(packet);
    CHECK_FALSE(update.Read(packet));
}

TEST_CASE("snapshots are read without taking memory") {
    MatchUpdate update;
    const Bytes known = Known();
    // The first read lets the lists grow to their size and is not counted. The ten that follow
    // must manage with the memory already there, so the count is taken in between.
    update.Read(known);
    const size_t before = NewCalls();
    for (int i = 0; i < 10; ++i) update.Read(known);
    CHECK(NewCalls() == before);
}
