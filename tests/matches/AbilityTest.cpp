/*
 * Plays abilities, spells and troops on a small Battlefield and checks what a player would see of
 * them: health, place, statuses and the number of units. Stage builds the usual scene and notes
 * each unit's health, Run advances it, and Gained, IsHurt and Has compare the outcome with the
 * start. The larger tests are tables whose rows carry a running time and a check, with a new Stage
 * for each row. PackedDefinitions has to be created before any Stage or Battlefield, since these
 * look up definitions while they are built.
 */
#include "definitions/AbilityDef.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "server/matches/Battlefield.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include <doctest/doctest.h>

constexpr int TIGER = 21, BEE = 2, OWL = 9, TURTLE = 1, SNOWMAN = 10;
constexpr float STURDY = 540;   // health with which an enemy outlives every ability

// A hero among enemies who stand still, with a wounded friend at his side.
struct Stage {
    // The scene lies along the x axis: hero at 0, near at 1.4, next at 2.6 and far at 5 on one
    // side, behind at -1.4 on the other. Many checks rest on these distances, so moving a unit
    // changes what they prove.
    explicit Stage(int heroId = 0) {
        hero = field.Summon(KivDefinition::LookupDefinition<RuvududoDef>(heroId), 1, 0, {0, 0});
        hero->abilities.clear();   // no attacks between
        hero->retaliates = false;
        // Leaves room for healing; a unit at full health could not show any.
        hero->health -= 500;
        friendly = Add(TIGER, 0, {-0.5f, 1.7f});
        friendly->health -= 300;
        near = Add(TIGER, 1, {1.4f, 0});
        next = Add(TIGER, 1, {2.6f, 0});
        behind = Add(TIGER, 1, {-1.4f, -0.4f});
        far = Add(TIGER, 1, {5, 0});
        // Full health is lowered or raised along with health, so the enemies count as unhurt. The
        // 100 taken from next below leave it with 440 against 540, which makes it the weakest
        // enemy.
        for (MatchUnit* enemy : {near, next, behind, far}) enemy->health = enemy->maxHealth = STURDY;
        next->health -= 100;
        // Noted last, so that the wounds given above do not count as hurt. Unit ids serve as
        // indexes and have to stay below 256.
        for (const auto& unit : field.Units()) before[size_t(unit->id)] = unit->health;
    }

    MatchUnit* Add(int troop, int team, Vec2 place) {
        MatchUnit* unit =
            field.Summon(KivDefinition::LookupDefinition<TeamFighterDef>(troop), 1, team, place);
        // A status that holds the unit in place; its 100 seconds far outlast the longest Run,
        // which takes 12.
        field.Give(*unit, {.seconds = 100, .status = 5});
        return unit;
    }
    void Run(float seconds) {
        // Takes whole steps until the time is reached. With 0 seconds it takes none, which some
        // rows use to look at the scene just as it was set up.
        for (float time = 0; time < seconds; time += Battlefield::STEP) field.Step();
    }
    // Negative after damage, positive after healing. For a unit summoned after the constructor the
    // noted health is 0, so the result would be its whole health.
    float Gained(const MatchUnit* unit) const { return unit->health - before[size_t(unit->id)]; }
    bool IsHurt(const MatchUnit* unit) const { return Gained(unit) < 0; }
    bool Has(const MatchUnit* unit, int status) const {
        return std::any_of(unit->statuses.begin(), unit->statuses.end(),
                           [&](const UnitStatus& had) { return had.def->id == status; });
    }

    Battlefield field{*DefManager::battleDefsFile, {13, 6.4f}, 1};
    // Battlefield owns its units and takes the dead ones off the field, so these pointers serve
    // only as long as their units live.
    MatchUnit *hero, *friendly, *near, *next, *behind, *far;
    std::array<float, 256> before{};
};

TEST_CASE("abilities do what their descriptions tell the player") {
    struct Case {
        int ability;
        std::string_view says;
        float seconds;   // until it shows
        // A plain function pointer, so the checks below can capture nothing and take all they need
        // from the Stage.
        bool (*holds)(Stage& s);
    };
    // Thresholds and counts follow from the scene. The last row, for example, expects 8 units:
    // hero, friend and four enemies make 6, and two tigers are added.
    const Case cases[] = {
        {60, "a stab through everybody in a line", 1,
         [](Stage& s) {
             return s.IsHurt(s.near) && s.IsHurt(s.next) && !s.IsHurt(s.behind) && !s.IsHurt(s.far);
         }},
        {61, "a spin that hits everybody around her", 1,
         [](Stage& s) { return s.IsHurt(s.near) && s.IsHurt(s.behind) && !s.IsHurt(s.far); }},
        {7, "charges across the arena and takes everybody along", 2,
         [](Stage& s) { return s.near->position.x > 3 && s.next->position.x > 3 && s.IsHurt(s.next); }},
        {111, "appears beside the weakest enemy, on the side of his castle", 1,
         [](Stage& s) {
             // The enemy's side is where x grows, so beside next, towards his castle, means a
             // larger x than that of next.
             return s.hero->position.x > s.next->position.x && s.IsHurt(s.next) && !s.IsHurt(s.near);
         }},
        {112, "vanishes, and nothing can hurt him", 1,
         [](Stage& s) {
             // The hero is 1.4 away from near and friendly about 2.55, so Nearest would have to
             // return the hero if he could be seen. Hurt returns the damage done, which must be 0.
             return s.field.Nearest(*s.near, 3) == s.friendly && s.field.Hurt(*s.hero, {.damage = 99}) == 0;
         }},
        {113, "visits every enemy nearby, twice", 2,
         [](Stage& s) {
             // Both enemies began with the same health, so an equal loss means that they were hit
             // equally often and hard. The last condition has the hero back about where he
             // started.
             return s.Gained(s.near) < -200 && s.Gained(s.near) == s.Gained(s.behind) &&
                    s.hero->position.x < 0.1f;
         }},
        {121, "an arrow that flies through everybody", 1,
         [](Stage& s) { return s.IsHurt(s.near) && s.IsHurt(s.far) && !s.IsHurt(s.behind); }},
        {122, "friends nearby hit faster", 1, [](Stage& s) { return s.friendly->Changes().rate > 1; }},
        {123, "it rains", 4, [](Stage& s) { return s.Gained(s.near) < -100 && s.IsHurt(s.next); }},
        {131, "hurts one enemy and heals her", 1,
         [](Stage& s) { return s.Gained(s.hero) > 50 && s.IsHurt(s.near) && !s.IsHurt(s.next); }},
        {132, "enemies nearby nod off", 1,
         [](Stage& s) {
             // Kept before the blow below, because that blow is meant to end the sleep of next.
             const bool sleep = s.Has(s.next, 11) && s.Has(s.behind, 11) && !s.Has(s.friendly, 11);
             s.field.Hurt(*s.next, {.damage = 1});
             return sleep && !s.Has(s.next, 11);   // until somebody hurts them
         }},
        {133, "steals life from everybody around her", 1,
         [](Stage& s) { return s.Gained(s.hero) > 150 && s.IsHurt(s.next) && s.IsHurt(s.behind); }},
        {141, "pushes everybody back", 1,
         [](Stage& s) { return s.near->position.x > 2 && s.behind->position.x < -2; }},
        {142, "friends nearby hardly feel a thing", 1,
         [](Stage& s) { return s.friendly->Changes().taken < 1 && s.near->Changes().taken == 1; }},
        {143, "everybody out", 1,
         [](Stage& s) { return s.IsHurt(s.behind) && s.Has(s.behind, 2) && s.behind->position.x < -2; }},
        {151, "a fireball", 1, [](Stage& s) { return s.IsHurt(s.near) && !s.IsHurt(s.behind); }},
        {152, "heals friends nearby", 1, [](Stage& s) { return s.Gained(s.friendly) > 50; }},
        {153, "everything at once", 3, [](Stage& s) { return s.Gained(s.near) < -300 && s.Has(s.near, 4); }},
        {161, "leaves one enemy seeing stars", 1,
         [](Stage& s) { return s.Has(s.near, 2) && !s.Has(s.next, 2); }},
        {162, "eats something and feels better", 1,
         [](Stage& s) { return s.Gained(s.hero) > 250 && s.Gained(s.friendly) == 0; }},
        {163, "jumps, and the arena jumps, too", 1,
         [](Stage& s) { return s.hero->position.x > 0.3f && s.IsHurt(s.near) && s.IsHurt(s.next); }},
        {171, "throws the hammer, and it comes back", 3, [](Stage& s) { return s.Gained(s.near) < -100; }},
        {172, "friends nearby hit harder", 1, [](Stage& s) { return s.friendly->Changes().power > 1; }},
        {173, "two tigers arrive", 1, [](Stage& s) { return s.field.Units().size() == 8; }},
    };
    const PackedDefinitions definitions;
    for (const Case& c : cases) {
        INFO(c.ability);
        INFO(c.says);
        int heroId = 0;
        // Finds the hero who has the ability by counting up from 0. Each ability in the table must
        // therefore belong to a hero, and the ids before his must all exist.
        while (!std::ranges::count(KivDefinition::LookupDefinition<RuvududoDef>(heroId)->abilityDefIds,
                                   c.ability))
            ++heroId;
        Stage stage(heroId);
        const auto def = KivDefinition::LookupDefinition<AbilityDef>(c.ability);
        // If the ability cannot be used at all, the row ends here instead of failing later with a
        // misleading check.
        REQUIRE(stage.field.Use(*stage.hero, {def, MatchEffect::Of(*def, 1)}));
        stage.Run(c.seconds);
        CHECK(c.holds(stage));
    }
}

// HitsOf foretells whom an ability would hit, and this holds the forecast against what Use then
// really does.
TEST_CASE("abilities hit those whom they would hit") {
    const PackedDefinitions definitions;
    constexpr std::pair<int, int> CASES[] = {{7, 0},   {60, 0},  {61, 0},  {113, 1}, {121, 2},
                                             {123, 2}, {131, 3}, {132, 3}, {133, 3}, {143, 4},
                                             {151, 5}, {153, 5}, {161, 6}, {171, 7}};   // with their heroes
    for (const auto& [id, heroId] : CASES) {
        INFO(id);
        // Each ability is played twice in a fresh scene, the second time with next invulnerable,
        // so the forecast has to leave out those whom nothing can harm.
        for (const bool isNextUnhurt : {false, true}) {
            Stage stage(heroId);
            const Vec2 place = stage.next->position;
            if (isNextUnhurt)
                stage.field.Give(*stage.next, {.seconds = 100, .status = StatusEffectDef::INVULNERABLE_ID});
            const auto def = KivDefinition::LookupDefinition<AbilityDef>(id);
            const UnitAbility ability{def, MatchEffect::Of(*def, 1)};
            // Asked before Use, while everybody still stands where the ability will find them.
            const auto expected = stage.field.HitsOf(*stage.hero, ability, nullptr);
            REQUIRE(stage.field.Use(*stage.hero, ability));
            stage.Run(2);
            for (const MatchUnit* enemy : {stage.near, stage.next, stage.behind, stage.far}) {
                // Lost health alone would not do: an ability may only leave a status, like the one
                // that makes enemies nod off.
                const bool isHit = stage.IsHurt(enemy) || stage.Has(enemy, int(ability.effect.status));
                // Compares both ways, so an enemy hit without being foretold fails as well as one
                // foretold but not hit.
                CHECK(isHit == (std::ranges::count(expected, enemy, &Battlefield::Hit::unit) > 0));
            }
            if (!isNextUnhurt) continue;
            CHECK_FALSE(stage.Has(stage.next, int(ability.effect.status)));
            // An invulnerable enemy must not be carried off either; less than 1 is allowed for
            // being jostled.
            CHECK(glm::distance(stage.next->position, place) < 1);
        }
    }
    Stage stage(1);   // who appears beside the weakest
    const auto def = KivDefinition::LookupDefinition<AbilityDef>(111);
    // With the weakest enemy invulnerable, the ability has to pass it over. The other three are
    // level at 540, and near is the one that has to be struck.
    stage.field.Give(*stage.next, {.seconds = 100, .status = StatusEffectDef::INVULNERABLE_ID});
    REQUIRE(stage.field.Use(*stage.hero, {def, MatchEffect::Of(*def, 1)}));
    stage.Run(1);
    CHECK(stage.IsHurt(stage.near));
}

TEST_CASE("a hero does not walk away from where his ability has taken him") {
    const PackedDefinitions definitions;
    struct Case {
        int ability, hero;
        bool goesOn;
    };
    for (const Case& c : {Case{111, 1, false}, {163, 6, false}, {7, 0, true}, {60, 0, true}}) {
        INFO(c.ability);
        Stage stage(c.hero);
        // The order to walk is given before the ability is used. An ability that goes on leaves it
        // standing, and the hero passes -2 within the 4 seconds; one that does not must have ended
        // it.
        stage.hero->walkTo = Vec2(-4, 0);
        const auto def = KivDefinition::LookupDefinition<AbilityDef>(c.ability);
        REQUIRE(stage.field.Use(*stage.hero, {def, MatchEffect::Of(*def, 1)}));
        stage.Run(4);
        CHECK((stage.hero->position.x < -2) == c.goesOn);
    }
}

TEST_CASE("a charge goes up to the castle and back") {
    const PackedDefinitions definitions;
    constexpr int FULL_TILT = 7;
    const auto def = KivDefinition::LookupDefinition<AbilityDef>(FULL_TILT);
    Stage stage;
    const MatchUnit* castle =
        stage.field.Summon(KivDefinition::LookupDefinition<EngineDef>(0), 1, 1, {5.7f, 0});
    // Moved a little to either side of the hero's line, so that both are swept up at once without
    // standing one behind the other.
    stage.near->position.y = 0.3f;
    stage.next->position.y = -0.3f;
    stage.far->position = {0, 2.5f};   // out of their way
    REQUIRE(stage.field.Use(*stage.hero, {def, MatchEffect::Of(*def, 1)}, stage.near));
    // A push against the direction of the charge, given while it is under way.
    stage.field.Shove(*stage.hero, {-0.5f, 0}, 0.6f);   // does not stop her
    // The hero returns in the end, so the last position would not tell how far she went; the peak
    // has to be kept step by step.
    float farthest = 0;
    for (int i = 0; i < 40; ++i) {
        stage.field.Step();
        farthest = std::max(farthest, stage.hero->position.x);
    }
    CHECK(farthest > 3);
    CHECK(std::fabs(stage.hero->position.x) < 0.5f);
    for (const MatchUnit* enemy : {stage.near, stage.next}) {
        CHECK(enemy->position.x > 3);
        // The enemies are pushed up to the castle but not into it; bodies may overlap by less than
        // 0.1.
        CHECK(Gap(*enemy, *castle) > -0.1f);
    }
}

TEST_CASE("spells do what their descriptions tell the player") {
    struct Case {
        int spell;
        std::string_view says;
        float seconds;
        bool (*holds)(Stage& s);
    };
    // The first row rests on the healths of the scene: near, behind and far have 540 and next has
    // 440, so next is the one left out. In the fourth, near and behind start about 2.8 apart.
    const Case cases[] = {
        {1, "strikes the three strongest enemies", 1,
         [](Stage& s) { return s.IsHurt(s.near) && s.IsHurt(s.far) && !s.IsHurt(s.next); }},
        {2, "no moving", 1, [](Stage& s) { return s.Has(s.near, 5) && !s.IsHurt(s.near); }},
        {3, "falls after a while", 1.5f, [](Stage& s) { return s.IsHurt(s.near) && !s.IsHurt(s.friendly); }},
        {4, "sweeps everybody into one pile", 2,
         [](Stage& s) { return glm::distance(s.near->position, s.behind->position) < 1.7f; }},
        {5, "a parcel that goes off", 2.5f, [](Stage& s) { return s.IsHurt(s.near) && !s.IsHurt(s.far); }},
        {11, "burns everything in the circle", 4.5f, [](Stage& s) { return s.Gained(s.near) < -150; }},
        {12, "heals everybody in it", 1,
         [](Stage& s) {
             // The friend stands about 1.9 from the place of the spell and the hero 2.2, while
             // near is closer than both at 1.1. So it is the side, not the distance, that keeps
             // near from being healed.
             return s.Gained(s.friendly) > 150 && s.Gained(s.hero) > 150 && s.Gained(s.near) == 0;
         }},
    };
    const PackedDefinitions definitions;
    for (const Case& c : cases) {
        INFO(c.spell);
        INFO(c.says);
        Stage stage;
        MatchEffect effect = MatchEffect::Of(*KivDefinition::LookupDefinition<SpellDef>(c.spell), 1);
        // Between near and behind, so that a spell on this place can reach both.
        effect.place = {0.3f, 0};
        stage.hero->position = {0.3f, -2.2f};   // out of the way of those who are swept together
        // A spell has no caster on the field, so its effect is run directly instead of through
        // Use.
        effect.Run(stage.field);
        stage.Run(c.seconds);
        CHECK(c.holds(stage));
    }
}

TEST_CASE("troops do what their cards tell the player") {
    // A troop on its way to the enemy's castle, with a tiger before it and the enemy's hero beside.
    struct Way {
        // Turns the usual scene round: the hero changes to the enemy's team and stands off to the
        // side, a castle is added at the far end, and the troop under test starts near the hero's
        // old place. The healths noted by Stage remain valid.
        explicit Way(int troop) {
            const auto castle = KivDefinition::LookupDefinition<EngineDef>(0);
            stage.field.Summon(castle, 1, 1, {6, 0});
            stage.hero->team = 1;
            stage.hero->position = {3, 2};
            const auto def = KivDefinition::LookupDefinition<TeamFighterDef>(troop);
            stage.field.SummonTroops(def, 1, 0, {0.1f, 0.2f});
            // The unit summoned last. For a troop with a mount this is the rider, whose mountId
            // leads to the mount.
            first = stage.field.Units().back().get();
        }
        Stage stage;
        const MatchUnit* first;
    };
    struct Case {
        int troop;
        std::string_view says;
        float seconds;
        bool (*holds)(Way& way);
    };
    // Near stands closer to the troop than the hero does, so a troop that simply fought whoever
    // came first would hurt near.
    constexpr auto MEETS_HERO = [](Way& way) {
        return way.stage.IsHurt(way.stage.hero) && !way.stage.IsHurt(way.stage.near);
    };
    constexpr auto MEETS_CASTLE = [](Way& way) {
        // The castle was summoned after Stage had noted the healths, so it is measured against its
        // full health and not with Gained.
        const MatchUnit* castle = way.stage.field.FindOf(1, UnitType::Engine);
        return castle->health < castle->maxHealth && !way.stage.IsHurt(way.stage.next);
    };
    // Stage and castle make 7 units before the troop arrives. So 10 means a group of three, and 7
    // afterwards means that the troop has gone. The factor 1.5 for running up lies between one
    // ordinary hit and a doubled one.
    const Case cases[] = {
        {2, "comes as a group", 0, [](Way& way) { return way.stage.field.Units().size() == 10; }},
        {6, "slows whoever it hits", 4, [](Way& way) { return way.stage.Has(way.stage.near, 0); }},
        {8, "keeps hurting after the hit", 3, [](Way& way) { return way.stage.Has(way.stage.near, 3); }},
        {10, "hugs so that nobody can move", 4, [](Way& way) { return way.stage.Has(way.stage.near, 5); }},
        {11, "runs up and hits twice as hard", 1,
         [](Way& way) { return way.stage.Gained(way.stage.near) < -1.5f * way.first->Get(Attrib::Power); }},
        {17, "bursts and is gone", 3,
         [](Way& way) { return way.stage.IsHurt(way.stage.behind) && way.stage.field.Units().size() == 7; }},
        {12, "carries a rider who shoots, and falls with him", 2,
         [](Way& way) {
             Battlefield& field = way.stage.field;
             const MatchUnit& rider = *way.first;
             MatchUnit* mount = field.Find(rider.mountId);
             // Has to be worked out before the mount is killed, since the rider goes with it and
             // may not be looked at afterwards. A cooldown above 0 shows that he has shot.
             const bool rode = rider.position == mount->position && rider.abilities[0].coolDown > 0;
             field.Kill(*mount);
             way.stage.Run(0.2f);
             return rode && field.Units().size() == 7;
         }},
        {13, "drums on his chest first", 0.8f,
         [](Way& way) {
             return way.first->animation == eRiridArivationType::Ability1_Idle && way.stage.Has(way.first, 6);
         }},
        {15, "likes castle walls", 12, MEETS_CASTLE},
        {16, "only sneezes at castles", 8, MEETS_CASTLE},
        {18, "glides past the soldiers to the hero", 5, MEETS_HERO},
        {19, "two bats for one hero", 5, MEETS_HERO},
        {20, "interested in heroes' ankles", 3, MEETS_HERO},
        {41, "runs up to the gate and hits twice as hard", 0,
         [](Way& way) {
             const MatchUnit* castle = way.stage.field.FindOf(1, UnitType::Engine);
             // The ratio of siege damage to a castle turns the troop's Power into the loss that
             // one ordinary hit should cause.
             const float onWalls =
                 DefManager::battleDefsFile->DamageRatio(eDamageTypes::Siege, eArmorTypes::Engine);
             const float blow = onWalls * way.first->Get(Attrib::Power);
             float hardest = 0;
             // Steps the field itself, since the row's 0 seconds leave the troop at its start.
             // Taking the loss of each step apart keeps several ordinary hits from adding up to a
             // hard one.
             for (int i = 0; i < 200; ++i) {
                 const float before = castle->health;
                 way.stage.field.Step();
                 hardest = std::max(hardest, before - castle->health);
             }
             // Slightly less than twice, to allow for rounding. If blow came to 100, say, one step
             // would have to cost the castle more than 190.
             return hardest > 1.9f * blow;
         }},
    };
    const PackedDefinitions definitions;
    for (const Case& c : cases) {
        INFO(c.troop);
        INFO(c.says);
        Way way(c.troop);
        way.stage.Run(c.seconds);
        CHECK(c.holds(way));
    }
}

TEST_CASE("a troop comes close enough for its trick to reach who stands still") {
    const PackedDefinitions definitions;
    Battlefield field{*DefManager::battleDefsFile, {13, 6.4f}, 1};
    field.Summon(KivDefinition::LookupDefinition<EngineDef>(0), 1, 1, {6, 0});   // where it is going
    const auto summon = [&](int troop, int team, Vec2 place) {
        return field.Summon(KivDefinition::LookupDefinition<TeamFighterDef>(troop), 1, team, place);
    };
    const MatchUnit* snowman = summon(SNOWMAN, 0, {-3, 1});
    MatchUnit* enemy = summon(TIGER, 1, {3, 0});
    // Keeps the enemy where it is, so the snowman has to cover the distance alone. The check at
    // the end looks for the status of the hug, which has to be a different one to prove anything.
    field.Give(*enemy, {.seconds = 100, .status = 2});
    const UnitAbility& hug = snowman->abilities[1];
    // The cooldown rises above 0 once the hug has been used. After 15 seconds the loop gives up,
    // and the check below then fails.
    for (float time = 0; time < 15 && hug.coolDown <= 0; time += Battlefield::STEP) field.Step();
    // Half a second more for the hug to take effect after it has begun.
    for (float time = 0; time < 0.5f; time += Battlefield::STEP) field.Step();
    CHECK(std::ranges::any_of(enemy->statuses,
                              [&](auto& had) { return had.def->id == int(hug.effect.status); }));
}

TEST_CASE("battles know all that abilities and spells ask for") {
    const PackedDefinitions definitions;
    // Abilities and spells keep the names of their values in different members, so the caller
    // passes a pointer to the right one.
    const auto check = [](const KivDefinition& def, const std::string& script, const auto& values,
                          auto name) {
        INFO(def.ToString());
        CHECK(MatchEffect::KnowsScript(script));
        for (const auto& value : values) {
            INFO(value.*name);
            CHECK(MatchEffect::KnowsNumber(value.*name));
        }
    };
    // Goes through all definitions instead of a chosen list, so a new one with a script or number
    // that battles do not know is found here.
    for (const auto& def : KivDefinition::GetDefs<AbilityDef>())
        check(*def, def->luaScript, def->growthValues, &GrowthValueDef::niceName);
    for (const auto& def : KivDefinition::GetDefs<SpellDef>())
        check(*def, def->script, def->values, &SpellValueDef::desc);
}

TEST_CASE("troops have the traits that their cards show") {
    const PackedDefinitions definitions;
    Stage stage;
    const MatchUnit* bee = stage.Add(BEE, 0, {1.1f, 0.5f});
    // The bee is about 0.6 away, well within the distance asked for, and still must not be found.
    CHECK(stage.field.Nearest(*stage.near, 1) != bee);   // flies above those who fight close up
    // One bee does find another, so flying hides it from those on the ground and not from its own
    // kind.
    CHECK(stage.field.Nearest(*stage.Add(BEE, 1, {1.2f, 0.8f}), 1) == bee);

    MatchUnit *turtle = stage.Add(TURTLE, 1, {3, 2}), *tiger = stage.Add(TIGER, 1, {3, -2});
    // Dividing by what the same blow does to a tiger leaves just what the turtle's skin makes of
    // it. Each call really hurts both of them.
    const auto share = [&](float damage) {
        return stage.field.Hurt(*turtle, {.damage = damage}) / stage.field.Hurt(*tiger, {.damage = damage});
    };
    CHECK(share(10) < share(200) / 2);   // small hits hardly count on its skin
    // Filled up again after the blows of 10 and 200, so that the two that follow find it with
    // enough health.
    turtle->health = STURDY;
    const float blow = stage.field.Hurt(*turtle, {.damage = 100});
    // The same 100 as magic must do more than twice the harm of the default kind of damage.
    CHECK(stage.field.Hurt(*turtle, {.damageType = eDamageTypes::Magic, .damage = 100}) > 2 * blow);

    // Heals her friends, never herself.
    MatchUnit* owl = stage.field.Summon(KivDefinition::LookupDefinition<TeamFighterDef>(OWL), 1, 0,
                                        stage.friendly->position);
    // Wounded as well, so there would be something to heal if she could choose herself.
    owl->health -= 100;
    const float weak = owl->health;
    stage.Run(2);
    CHECK(stage.Gained(stage.friendly) > 30);
    CHECK(owl->health <= weak);
    // Far more than is missing, to show that healing stops at full health.
    stage.field.Heal(*owl, 9999);
    CHECK(owl->health == owl->maxHealth);
}

TEST_CASE("a hero recovers once he is left alone") {
    const PackedDefinitions definitions;
    Stage stage;
    stage.Run(3);
    // Still exactly nothing after 3 seconds; within the next 3 the recovery must have begun.
    CHECK(stage.Gained(stage.hero) == 0);
    stage.Run(3);
    CHECK(stage.Gained(stage.hero) > 0);
}

TEST_CASE("poison that is renewed hurts no less") {
    const PackedDefinitions definitions;
    Stage stage;
    for (int i = 0; i < 10; ++i) {
        // Renewed each 0.4 seconds, long before its 5 seconds are over. If renewing started the
        // wait for the next harm anew, poison with a longer interval than that would never do any.
        stage.field.Give(*stage.near, {.seconds = 5, .status = 3});
        stage.Run(0.4f);
    }
    CHECK(stage.Gained(stage.near) < -60);
}

TEST_CASE("a hero who stands still is not pushed along by his own troops") {
    const PackedDefinitions definitions;
    constexpr int MAMMOTH = 12;
    Battlefield field{*DefManager::battleDefsFile, {13, 6.4f}, 1};
    field.Summon(KivDefinition::LookupDefinition<EngineDef>(0), 1, 1, {6, 0});   // where they go
    const MatchUnit* hero = field.Summon(KivDefinition::LookupDefinition<RuvududoDef>(0), 1, 0, {0, 0});
    // Starts straight behind the hero on the line to the castle, so it has to get past him.
    const MatchUnit* mammoth =
        field.Summon(KivDefinition::LookupDefinition<TeamFighterDef>(MAMMOTH), 1, 0, {-2, 0});
    for (float time = 0; time < 9; time += Battlefield::STEP) field.Step();
    // Shows that the mammoth did pass the hero's place; without this, a hero who had not moved
    // would prove nothing.
    CHECK(mammoth->position.x > 1.5f);
    CHECK(std::fabs(hero->position.x) < 0.1f);
}

TEST_CASE("a hero hits back by himself, near or far, unless the player has switched that off") {
    const PackedDefinitions definitions;
    // Heroes and troops are numbered apart, so 0 is Isaura in one list and the hedgehog in the
    // other.
    constexpr int ISAURA = 0, LINNEA = 2, HEDGEHOG = 0;
    struct Case {
        const char* what;
        int hero, enemy;
        float distance;
        bool retaliates;
    };
    const Case cases[] = {{"near", ISAURA, TIGER, 1.4f, true},
                          {"from afar", LINNEA, TIGER, 1.4f, true},
                          {"who shoots from as far as he can", ISAURA, HEDGEHOG, 4.1f, true},
                          {"switched off", ISAURA, TIGER, 1.4f, false},
                          {"from afar, switched off", LINNEA, TIGER, 1.4f, false}};
    for (const Case& c : cases) {
        INFO(c.what);
        Battlefield field{*DefManager::battleDefsFile, {13, 6.4f}, 1};
        const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(c.hero);
        // No Stage here, since that takes away the hero's abilities, and hitting back needs them.
        field.Summon(hero, 1, 0, {0, 0})->retaliates = c.retaliates;
        MatchUnit* enemy =
            field.Summon(KivDefinition::LookupDefinition<TeamFighterDef>(c.enemy), 1, 1, {c.distance, 0});
        // Nine times the usual health, 4860, so that the enemy outlives the 3 seconds and can
        // still be looked at.
        enemy->health = enemy->maxHealth = STURDY * 9;
        for (float time = 0; time < 3; time += Battlefield::STEP) field.Step();
        // Works both ways: with retaliation the enemy must have lost health, without it not a
        // single point.
        CHECK((enemy->health < enemy->maxHealth) == c.retaliates);
    }
}
