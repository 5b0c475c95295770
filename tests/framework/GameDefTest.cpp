/*
 * Checks the tuning data and what is worked out from it: first that the file fits GameDef and its
 * lookups find something, then the shakes, looks, pip counts, bursts and hints it controls. Tests
 * of the data use the loaded definition, while tests of rules fill small objects by hand, so
 * tuning cannot upset them. What moves over time runs as a routine, which needs a Framework or
 * GameFrames alive and frames run in between.
 */
#include "tuning/GameDef.hpp"
#include "core/KivCR.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "tests/framework/Framework.hpp"
#include "tests/library/GameFrames.hpp"
#include "ui/GAME.hpp"
#include <doctest/doctest.h>

TEST_CASE("the tuning file says nothing that the game would pass over") {
    const auto faults =
        Json::Check(Files::ReadText(Files::FindResource("Data/GameDef", {".json"})), TypeOf<GameDef>());
    // Each fault is reported by itself and the test goes on, so one run shows them all.
    for (const std::string& fault : faults) FAIL_CHECK(fault);
    const GameDef& gameDef = GameDefinition();
    // Walks the numbers below COUNT, so an attribute added to the enum without properties in the
    // file is noticed here.
    for (int i = 0; i < int(Attrib::COUNT); ++i) CHECK_NOTHROW(gameDef.GetAttributeProperties(Attrib(i)));
    CHECK_NOTHROW(gameDef.GetNamedCurve(eCurveName::Linear));
    for (const UnitType unit : {UnitType::Ruvududo, UnitType::Engine, UnitType::TeamFighter})
        CHECK(gameDef.GetUnitPrefab(unit));
    for (const auto* effect :
         {&gameDef.legChestBurn, &gameDef.heartShatter, &gameDef.rarityTrail, &gameDef.heroCardCharge})
        CHECK(effect->prefab);
}

TEST_CASE("the camera still looks at the field while it shakes") {
    Framework game;
    const GameDef& gameDef = GameDefinition();
    const auto camera = Assets::Load<Template>("Arenas/Camera")->Instantiate()->transform;
    // Taken once, before the first shake: if one shake left the camera askew, the later ones would
    // be measured against the true place and not the shifted one.
    const Vec3 place = camera->Position(), look = camera->Rotation() * Vec3(0, 0, 1);
    for (const auto* shake : {&gameDef.smallCamShake, &gameDef.mediumCamShake, &gameDef.largeCamShake,
                              &gameDef.extraLargeCamShake, &gameDef.ruvududoKOShake}) {
        RoutineHost::StartCR(KivCR::Shake(camera, *shake));
        float farthest = 0;
        for (int i = 0; i < 10; ++i) {
            // Run cuts seconds * 60 down to a whole number, and 0.017 * 60 = 1.02 gives one frame.
            // The camera is looked at after each of ten frames, since a single one might fall
            // where the shake passes through its rest.
            game.Run(0.017f);
            farthest = std::max(farthest, glm::distance(camera->Rotation() * Vec3(0, 0, 1), look));
            CHECK(glm::distance(camera->Position(), place) < 1);
        }
        CHECK(farthest > 0.0001f);   // how far is left to chance
        // Both looks are vectors of length one, so 0.05 is an angle of about 3 degrees.
        CHECK(farthest < 0.05f);
        // Gives this shake time to die away before the next one takes the same camera.
        game.Run(1);
    }
}

TEST_CASE("a shake that is interrupted leaves nothing askew") {
    Framework game;
    const auto lock = SceneObject::Make("lock")->transform;
    const Vec3 place{3, 4, 0};
    lock->SetLocalPosition(place);
    // Each round starts a shake while the one before is still moving the lock. If a shake took the
    // displaced position for its rest, the error would grow with each round and the exact
    // comparison at the end would fail.
    for (int i = 0; i < 3; ++i) {
        GAME::Shake(lock, GameDefinition().onUnlockShake);
        game.Run(0.1f);
        CHECK(lock->LocalPosition() != place);
    }
    game.Run(1);
    CHECK(lock->LocalPosition() == place);
    CHECK(lock->LocalRotation() == Quat(1, 0, 0, 0));
}

TEST_CASE("looks by rarity") {
    GameDef gameDef;
    // A single colour without green, so that the blend towards white can be read from the green
    // channel below.
    gameDef.LegendaryGrad.colors = {{0, {1, 0, 1, 1}}};
    CHECK(gameDef.GetRarityColor(eRarityType::Null) == Color::CLEAR);
    CHECK(gameDef.GetRarityColor(eRarityType::Heroic) == Color::WHITE);
    // Addresses are compared, as the lookup must hand out the member itself. A rarity of Null is
    // clear as a colour but falls back to the common gradient.
    CHECK(&gameDef.GetRarityColorGrad(eRarityType::Null) == &gameDef.CommonGrad);
    CHECK(gameDef.GetCardCharge(eRarityType::Rare) == nullptr);
    CHECK(gameDef.GetCardBacking(eRarityType::Common) == &gameDef.commonCardBacking);
    CHECK(gameDef.GetRarityChestPoof(eRarityType::Null) == nullptr);
    CHECK_FALSE(gameDef.GetRarityChestSparkles(eRarityType::Common));
    const auto sparkles = gameDef.GetRarityChestSparkles(eRarityType::Legendary);
    REQUIRE(sparkles);
    CHECK(sparkles->useOverrideRateOverTime);
    CHECK(sparkles->overrideColor.r == 1);
    CHECK(sparkles->overrideColor.g > 0.8f);   // nearly white
    CHECK_FALSE(gameDef.GetRarityChestSparkles(eRarityType(7))->useOverrideColor);
    // The first of two entries for one type wins, and a type without an entry keeps its size with
    // a factor of 1.
    gameDef.rewardIconSizings = {{eRewardType::Chest, 2}, {eRewardType::Chest, 3}};
    CHECK(gameDef.GetRewardIconScaling(eRewardType::Chest) == 2);
    CHECK(gameDef.GetRewardIconScaling(eRewardType::Card) == 1);
    gameDef.leaderBoardColors.resize(3);
    // Ranks outside the list are held at its ends: -3 gives the first of three colours and 99 the
    // last.
    CHECK(gameDef.GetLBColors(-3) == &gameDef.leaderBoardColors[0]);
    CHECK(gameDef.GetLBColors(99) == &gameDef.leaderBoardColors[2]);
}

TEST_CASE("how many pips fly for an amount") {
    struct Case {
        std::string_view what;
        std::vector<SpawnCountRatio> ratios;
        int amount, pips;
    };
    // A step holds pips, the amount they stand for, and the highest amount it covers. One step is
    // chosen for the whole amount, and the steps are not added up: 60 lies in the second and gives
    // 60 / 2 = 30. An amount beyond the last step is cut to its end, 100 / 2 = 50. The result is
    // at least 1, and 2.5 is rounded to 2.
    const std::vector<SpawnCountRatio> steps = {{1, 1, 10}, {1, 2, 100}};
    const Case cases[] = {
        {"within the first step", steps, 5, 5},      {"within the second", steps, 60, 30},
        {"beyond the last", steps, 500, 50},         {"nothing still shows", steps, 0, 1},
        {"a half goes to even", {{1, 2, 10}}, 5, 2}, {"no steps at all", {}, 700, 1},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        SpawnCountRatios ratios;
        ratios.ratios = c.ratios;
        CHECK(ratios.GetFinalAmount(c.amount) == c.pips);
    }
}

TEST_CASE("a pip bursts out of its place, above the way, and ends where it flies on from") {
    GameFrames game;
    VisualExplodeArgs burst;
    // Equal least and greatest values take chance out of the burst, so its way can be checked
    // exactly.
    burst.lifeTimeMin = burst.lifeTimeMax = 0.5f;
    burst.dirMin = burst.dirMax = {1, 0};
    burst.distanceMin = burst.distanceMax = 2;
    const auto pip = SceneObject::Make("pip")->transform;
    const auto flight = RoutineHost::StartCR(burst.ProcessCR(pip, Vec2(0), 0, {}, 0.5f, 2));
    game.Run(29);   // the start was the first step
    // Halfway along the distance of 2, and lifted by 1 above the straight line. The lift is gone
    // again at the end, so the flight that follows can start from the line.
    CHECK(glm::distance(pip->Position(), Vec3(1, 1, 0)) < 0.01f);
    CHECK(pip->LocalScale().x == 0.5f);
    CHECK(game.Until(flight) <= 31);
    CHECK(pip->Position() == Vec3(2, 0, 0));
}

TEST_CASE("a hint in battle waits for its time and its condition") {
    TipContent tip;
    tip.startDelay = 2;
    tip.conditionalShowTime = 1;
    tip.nextShowTime = 3;
    tip.ResetTimers();
    // Counts ticks of half a second up to the one that shows the hint, or gives 0 if 99 ticks show
    // nothing. The tip keeps its timers between calls, so the order of the checks below matters.
    const auto ticksUntilShown = [&](bool conditionHolds) {
        for (int i = 1; i < 100; ++i)
            if (tip.TickShow(0.5f, conditionHolds)) return i;
        return 0;
    };
    CHECK(ticksUntilShown(false) == 0);
    // The start delay ran out during the 99 ticks before, even though the condition failed. What
    // remains is the second for which the condition must hold, which is two ticks.
    CHECK(ticksUntilShown(true) == 2);       // its delay is over already
    // The pause of 3 seconds takes six ticks, and only then does the condition's second begin to
    // count.
    CHECK(ticksUntilShown(true) == 6 + 2);   // again after the pause, and as long as the first time
}
