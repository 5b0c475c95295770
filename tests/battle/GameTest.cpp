/*
 * Feeds hand-made server snapshots to a Game and checks what the player would see of them. Most
 * cases edit battle.update, hand it over with Send or Deliver, and then look at the game's units,
 * at their animations or at the number of shown objects. Others create units without a snapshot,
 * or follow a simulated Match. The clock, the input, the settings and the quests are shared by the
 * whole program, so some cases have to put them back at the end.
 */
#include "battle/Game.hpp"
#include "account/PlayerManager.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/ProjectileAvatar.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ProcessedRiridArivationDataFile.hpp"
#include "definitions/SettingType.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/query/Collider.hpp"
#include "platform/InputManager.hpp"
#include "tests/battle/Battle.hpp"
#include "tuning/GameDef.hpp"
#include <doctest/doctest.h>

constexpr int TIGER = 21;
using enum eRiridArivationType;

// A unit in full health that stands idle, at x 3 for team 0 and at -3 for any other. With a
// maximum of 100, curHealth reads as a percentage.
static MatchUpdate::Unit Record(uint32_t id, UnitType type, int team, int defId = 0) {
    return {.unitId = id,
            .serializedState = {true, true, true, false, true, true},
            .unitDefID = defId,
            .level = 1,
            .unitType = type,
            .teamId = team,
            .visible = true,
            .position = {team == 0 ? 3 : -3, 0, 0},
            .animationId = Idle,
            .animationSpeed = 1,
            .curHealth = 100,
            .maxHealth = 100};
}

TEST_CASE("a battle shows only the units that make sense, and each of them once") {
    Battle battle;
    Game& game = *battle.game;
    auto& units = battle.update.units;
    // The first four records each hold a value that the game must refuse: team 200, definition
    // 250, id 0 and unit type 9. The good one comes last, so a refused record must not end the
    // reading of the list.
    units = {Record(1, UnitType::TeamFighter, 200, TIGER), Record(2, UnitType::TeamFighter, 1, 250),
             Record(0, UnitType::TeamFighter, 1, TIGER), Record(3, UnitType(9), 1),
             Record(4, UnitType::TeamFighter, 1, TIGER)};
    battle.Send();
    // The same content once more must not add unit 4 a second time.
    battle.Deliver(battle.update);
    REQUIRE(game.currentUnits.size() == 1);
    const auto first = game.GetUnit(4);

    // doctest runs the test case from its start for each SUBCASE, so each begins with unit 4 alone
    // on the field.
    SUBCASE("its health is that of the latest snapshot") {
        units.back().curHealth = 40;
        battle.Send();
        // Despite its name this is a share from 0 to 1: 40 of 100 gives 0.4.
        CHECK(first->healthPercent == doctest::Approx(0.4));
    }
    SUBCASE("an id comes back only well after its death") {
        units.back().isDead = true;
        battle.Send();
        units.back().isDead = false;
        // Twenty snapshots in which the unit lives again do not bring it back; the next one does.
        battle.Send(20);
        CHECK(game.GetUnit(4)->dead);
        battle.Send();
        CHECK(!game.GetUnit(4)->dead);
        battle.Send(80);   // what was left of the dying does not take the new one along
        CHECK(game.currentOpponentTeamfighters == std::vector{game.GetUnit(4)});
    }
    SUBCASE("an overtaken snapshot changes no phase, but brings its new units") {
        // Copied before the next Send, so it is the older of the two although it arrives last.
        MatchUpdate late = battle.update;
        late.gameState = eGameState::ReadyFight;
        late.units = {Record(5, UnitType::TeamFighter, 0, TIGER)};
        battle.Send();
        battle.Deliver(late);
        CHECK(game.gameState == eGameState::Match);
        // This snapshot does not list unit 5, so the check also shows that a single silent one
        // does not remove a unit.
        battle.Send();
        CHECK(game.GetUnit(5));
    }
    SUBCASE("what the server is silent about goes") {
        battle.update.projectiles = {{.id = 1, .createFrame = true}};
        battle.Send();
        CHECK(Battle::Shown<ProjectileAvatar>() == 1);
        units.clear();
        battle.update.projectiles.clear();
        // The limit for silence is the same as for a return: after twenty snapshots the very same
        // object is still there, and the next one removes it.
        battle.Send(20);
        CHECK(game.GetUnit(4) == first);
        battle.Send();
        CHECK(game.currentUnits.empty());
        CHECK(Battle::Shown<ProjectileAvatar>() == 0);
    }
}

TEST_CASE("the ending moves the units, whatever the server goes on to say") {
    struct Case {
        std::string_view what;
        int winningTeam;
        bool finalKO;
        eRiridArivationType ours, theirs;   // None: fallen
        bool castleFalls = false;           // theirs
    };
    // A draw has -1 as its winner and both heroes play Defeat. A knock-out leaves the loser lying,
    // but when the castle falls its hero still stands and plays Defeat.
    const Case cases[] = {{"a draw", -1, true, Defeat, Defeat},
                          {"won on time", 0, false, Victory, Defeat},
                          {"lost on time", 1, false, Defeat, Victory},
                          {"won by a knock-out", 0, true, Victory, None},
                          {"lost by a knock-out", 1, true, None, Victory},
                          {"won by the castle", 0, true, Victory, Defeat, true}};
    Battle battle;
    for (const Case& c : cases) {
        INFO(c.what);
        battle.Begin();
        battle.update.units = {Record(1, UnitType::Ruvududo, 0), Record(2, UnitType::Ruvududo, 1)};
        // Both heroes have lives left, so only the end of the match can keep a fallen one from
        // being revived.
        battle.update.playerInfos = {{.playerId = 1, .teamId = 0, .heroLivesLeft = 3},
                                     {.playerId = 2, .teamId = 1, .heroLivesLeft = 3}};
        if (c.castleFalls) battle.update.units.push_back(Record(3, UnitType::Engine, 1));
        battle.Send();
        // The castle was sent alive first, so the game sees it fall instead of meeting it already
        // dead.
        if (c.castleFalls) battle.update.units.back().isDead = true;
        battle.Send();
        battle.update.gameState = eGameState::PostMatch;
        battle.update.matchEndData = {.winningTeam = c.winningTeam, .finalKO = c.finalKO};
        // The server keeps asking for Attack, which the poses of the ending must override.
        for (auto& unit : battle.update.units) unit.animationId = Attack;
        bool revives = false;
        for (int i = 0; i < 180; ++i) {
            battle.update.stateTime += 1;
            battle.Send();
            // Gathered over all the steps, since an effect that came and went would be missed by
            // one look at the end.
            revives |= bool(KSpawner::GetItem(eSpawnType::ReviveFX, 0));
        }
        const auto pose = [](const Ref<UnitAvatar>& hero) {
            // A fallen hero still has some current animation, which would hide that he is dead.
            return hero->dead ? None : hero->CurrentAnimation();
        };
        CHECK(pose(battle.game->currentRuvududoAvatar) == c.ours);
        CHECK(pose(battle.game->opponentRuvududoAvatar) == c.theirs);
        CHECK(!revives);
        // The clock outlives the battle, so a slow motion that did not end would reach the next
        // case.
        CHECK(Clock::timeScale == 1);
    }
}

TEST_CASE("a pad's stick leads the hero, whichever side he is seen from") {
    InputManager pad;
    // The game reads the pad through this global pointer. It must be put back before the local pad
    // goes out of scope.
    const auto before = std::exchange(Morvane::input, &pad);
    Battle battle;
    for (const int team : {0, 1}) {
        CAPTURE(team);
        battle.Begin(team);
        battle.update.units = {Record(1, UnitType::Ruvududo, team)};
        battle.update.units[0].canMove = true;
        battle.Send();
        // Measured on the screen and not in the world: the stick to the right has to lead to the
        // player's right for both teams.
        const auto x = [&] {
            return KivUI::cameraWorld->WorldToScreen(battle.game->currentRuvududoAvatar->Position()).x;
        };
        const float start = x();
        battle.Play(5);
        // Without the stick he must stay where he is, or the move below would prove nothing.
        CHECK(x() == doctest::Approx(start));
        pad.player.playerMove = {1, 0};
        battle.Play(5);
        CHECK(x() > start + 1);
        // Otherwise the stick would still be held when the next team's hero is expected to stand
        // still.
        pad.player.Clear();
    }
    Morvane::input = before;
}

TEST_CASE("a hero's second fall is not his last, and he stays dead in his place until he returns") {
    Battle battle;
    battle.update.playerInfos = {{.playerId = 1, .teamId = 0, .heroLivesLeft = 3}};
    // The number of the life is also the unit id, so the hero returns as a new unit. His lives go
    // from 3 to 2 to 1, which leaves him one after the second fall.
    for (const uint32_t life : {1u, 2u}) {
        battle.update.units = {Record(life, UnitType::Ruvududo, 0)};
        battle.Send();
        CHECK(!battle.game->currentRuvududoAvatar->dead);
        battle.update.units[0].isDead = true;
        --battle.update.playerInfos[0].heroLivesLeft;
        battle.Send();
        // From here on the server no longer lists him, yet currentRuvududoAvatar must go on
        // holding the dead hero.
        battle.update.units.clear();
        // The effect begins before the return by its own length. Twenty snapshots make a second,
        // so with a respawn of 10 s and an effect of 1 s this would send 9 * 20 + 2 = 182 of them,
        // just past its start.
        const float away = DefManager::battleDefsFile->ruvududoRespawn - GameDefinition().respawnEffectTime;
        battle.Send(int(away * 20) + 2);
        CHECK(KSpawner::GetItem(eSpawnType::ReviveFX, 0));
        CHECK(battle.game->currentRuvududoAvatar->dead);
        battle.Send(60);
    }
}

TEST_CASE("a hero in smoke leaves nothing to be seen") {
    Battle battle;
    battle.update.units = {Record(1, UnitType::Ruvududo, 1)};
    // Time for everything that belongs to the hero to appear, so that the count is a steady one to
    // compare with.
    battle.Send(60);
    const size_t seen = Battle::Shown<KSpawnRefs>();
    CHECK(seen > 0);
    battle.update.units[0].visible = false;
    battle.Send();
    CHECK(Battle::Shown<KSpawnRefs>() + Battle::Shown<UnitAvatar>() == 0);
    battle.update.units[0].visible = true;
    battle.Send();
    // The same number as before: nothing is lost while he is hidden, and nothing is spawned twice.
    CHECK(Battle::Shown<KSpawnRefs>() == seen);

    // Hidden again, and the match ends with his team as the winner. The ending shows him although
    // the server still calls him invisible.
    battle.update.units[0].visible = false;
    battle.Send();
    battle.update.gameState = eGameState::PostMatch;
    battle.update.matchEndData = {.winningTeam = 1};
    battle.Send();
    CHECK(Battle::Shown<UnitAvatar>() == 1);   // to cheer
}

TEST_CASE("the area in which a tap picks a troop is as large as the player has set it") {
    Battle battle;
    // The setting has to be in place before the unit is created, as the collider is measured right
    // after that. The step is also the unit id, which keeps the two troops apart.
    const auto widthAtStep = [&](int step) {
        PlayerManager::settings.AddInst(
            Ptr<SettingsInst>::Make(int(eSettingType::UnitPickRadiusModifier), step), true);
        const auto troop =
            battle.game->CreateUnit(Record(uint32_t(step), UnitType::TeamFighter, 1, TIGER), 0);
        return troop->object->GetComponentInChildren<BoxCollider>(true)->size.x;
    };
    const float largest = widthAtStep(4), usual = widthAtStep(2);
    CHECK(largest == doctest::Approx(1.4f * usual));
}

TEST_CASE("a tip without a lifetime stays until its reason is gone") {
    Battle battle;
    const TipContent& fullMana = GameDefinition().inGameTips.fullMana;
    battle.update.units = {Record(1, UnitType::Engine, 0)};
    // Mana at its maximum is the reason for the tip. It holds for 40 snapshots, and with 4 the
    // reason is gone.
    battle.update.playerInfos = {{.playerId = 1, .teamId = 0, .mana = battle.game->myPlayerData.maxMana}};
    battle.Send();
    CmpTip::Spawn(SceneObject::Make("Tips")->transform, fullMana, {});
    battle.Send(40);
    CHECK(CmpTip::ShowingTip(fullMana));
    battle.update.playerInfos[0].mana = 4;
    battle.Send(10);
    CHECK(!CmpTip::ShowingTip(fullMana));
}

TEST_CASE("a lesson moves the units of a battle by hand") {
    Battle battle;
    Game& game = *battle.game;
    // Set before the units are created, so that they wait for their intro: the hero is fully
    // transparent until his own has been played.
    game.gameState = eGameState::IntroAnimation;
    // Id 0 is fine here, while a snapshot with it is refused: CreateUnit is called directly.
    game.CreateUnit(Record(0, UnitType::Engine, 0), 0);
    game.CreateUnit(Record(1, UnitType::Engine, 1), 0);
    const auto hero = game.CreateUnit(Record(2, UnitType::Ruvududo, 0), 0);
    REQUIRE(game.engines.size() == 2);
    const auto castle = game.currentEngineAvatar;
    for (const auto& each : game.engines)
        battle.Until(RoutineHost::StartCR(each->PlayEngineIntroSequenceCR()));
    CHECK(hero->Visual_SkeletonAnimation->GetSkeleton().color.a == 0);
    battle.Until(RoutineHost::StartCR(hero->PlayRuvududoIntroSequenceCR()));
    CHECK((castle->finishedIntroAnimation && hero->doneRuvududoIntro));

    // With 5 seconds to go the gate is closed, with 0.1 it opens, and a far-off troop closes it
    // again.
    const std::pair<float, eEngineVisualState> gate[] = {{5, eEngineVisualState::Closed},
                                                         {0.1f, eEngineVisualState::Open},
                                                         {9999, eEngineVisualState::Closed}};
    for (const auto& [untilTroop, state] : gate) {
        castle->TutorialSetTimeUntilNextSpawn(untilTroop);
        // A tick of no time leaves the value just set as it is; the frames that follow let the
        // gate move.
        castle->TutorialTick(0);
        battle.Play(90);
        CHECK(castle->VisualState() == state);
    }

    struct Blows {
        int count = 0;
        void Hear(const ProcessedSkelEventData& event) {
            count += event.eventType == eRiridArivationEventType::Attack;
        }
    } blows;
    hero->AddAnimationEventHandler(&blows, &Blows::Hear);
    // One tick over the whole length must report the blow inside it once. The second round sets
    // the animation that is already playing, which has to start over to report it again.
    for (int attack = 0; attack < 2; ++attack) {
        hero->SetAnimation(Attack, 0, 1, eUnitFacingDirection::Left, true);
        hero->TickAnimation(hero->GetAnimationLength(Attack));
    }
    CHECK(blows.count == 2);

    // This slows the clock, and the zoom has to bring it back to 1 by its end.
    game.HideUIAndSetTimeScale();
    CHECK(Clock::timeScale < 1);
    battle.Until(RoutineHost::StartCR(game.PlayLastKOZoomInEffect(Vec3(0), 1)));
    CHECK(Clock::timeScale == 1);
    // What is left of the battle needs a little time to go, so it is counted only after two more
    // seconds.
    game.Cleanup();
    battle.Run(2);
    CHECK(Battle::Shown<Renderer>() == 0);
    CHECK(!Game::Running());
}

TEST_CASE("riders, other forms and tracers of a real match are shown, from both sides") {
    constexpr int BIG_WOOL = 17, AUNTIE = 23, NURSE = 14, GHOST = 18;
    Battle battle;
    for (const int team : {0, 1}) {
        battle.Begin(team);
        // GHOST is not among these four, yet it is expected on the field in both of its forms.
        Match match(MatchOf({BIG_WOOL, AUNTIE, NURSE, 26}));
        std::set<std::string> ghosts;
        int ridden = 0, traced = 0;
        for (int step = 0; step < 1000 && !match.result; ++step) {
            battle.Follow(match);
            // A tracer effect is found by its colour and the owner id of the attacker, so it also
            // has to belong to the right unit.
            for (const auto& trace : battle.update.traces)
                traced += bool(KSpawner::GetItem(eSpawnType::TracerFX_Blue,
                                                 battle.game->GetUnit(trace.attackerId)->SPN_OwnerId()));
            for (const auto& record : battle.update.units) {
                const auto unit = battle.game->GetUnit(record.unitId);
                // The server may list a unit that the game does not show yet or shows as dead.
                if (!unit || unit->dead) continue;
                if (unit->unitDef->id == GHOST) ghosts.insert(unit->Visual_SkeletonAnimation->data->name);
                if (!record.isAttached) continue;
                const auto mount = battle.game->GetUnit(record.parentId);
                const Vec3 seat = unit->Position() - mount->Position();
                ridden += 1;
                // The rider sits behind the middle of the mount: if it faces towards positive x,
                // his x is the smaller one, and the product is negative either way.
                REQUIRE(seat.x * GetSignEX(mount->FacingDirection()) < 0);
                REQUIRE((seat.y > 0.3f && glm::length(seat) < 1.5f));
            }
        }
        CHECK(ghosts == std::set<std::string>{"Ghost", "Bat"});
        // Without these counts the case would also pass if nobody ever rode or fired, as the
        // checks above would not be reached.
        CHECK(ridden > 0);
        CHECK(traced > 0);
    }
}

TEST_CASE("battles in a row use the same objects again") {
    Battle battle;
    std::vector<int> objects;
    for (int i = 0; i < 10; ++i) {
        // The same seed for each round, so that a growing count comes from objects left behind and
        // not from another course of the battle.
        Random::shared.Seed(1);
        battle.Begin();
        Match match(MatchOf({5, 26, 7, 41}));
        for (int step = 0; step < 500; ++step) battle.Follow(match);
        battle.game->Cleanup();
        // Objects of the finished battle get time to go before the living ones are counted.
        battle.Run(2);
        objects.push_back(Object::LivingCount());
    }
    CHECK(objects.back() <= objects[4]);   // in the first ones an effect more may be seen at once
}

TEST_CASE("knock-outs of a quest that began after the login count anew in every battle") {
    Battle battle;
    // Made after the Battle, so the game could not know of the quest when it started. Cleanup has
    // to reset the count nevertheless.
    const auto quest = Ptr<PlayerQuestInst>::Make();
    quest->koNumber = 3;
    PlayerManager::quests.AddInst(quest, false);
    battle.game->Cleanup();
    CHECK(quest->koNumber == 0);
    PlayerManager::quests = {};
}

// The sanitizers judge this one; tests/fuzz/BattleFuzz.cpp searches further.
TEST_CASE("a battle survives snapshots with random bytes in them") {
    Battle battle;
    Match match(MatchOf({17, 23, 5, 41}, 1));
    // A fixed seed, so a failure comes back in the next run.
    Random random(7);
    for (int step = 0; step < 1200; ++step) {
        // 1200 steps make 30 battles of 40 steps each, with the player's team changing between 0
        // and 1. The match itself goes on through all of them.
        if (step % 40 == 0) battle.Begin(step / 40 % 2);
        match.Step();
        Describe(match, 0, true, battle.update);
        // Each snapshot needs a higher number than the last, or it would count as overtaken.
        ++battle.update.packetId;
        battle.update.Write(battle.packet);
        // Up to three bytes change, as one place may be hit twice. Places start at 3, so the first
        // three bytes stay as written.
        for (int i = 0; i < 3; ++i)
            battle.packet[size_t(random.Range(3, int(battle.packet.size())))] = uint8_t(random.Next());
        battle.game->OnNetPacket(battle.packet);
        battle.Play(1);
        // Whatever was read, the list of units and the lookup by id must agree, which also rules
        // out two units with one id.
        for (const auto& unit : battle.game->currentUnits)
            REQUIRE(battle.game->GetUnit(unit->unitId) == unit);
    }
}
