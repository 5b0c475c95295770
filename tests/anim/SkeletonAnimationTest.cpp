/*
 * Checks the game's characters and effects as they are loaded from the assets: that they have the
 * names asked for, and how they look, move and mirror in a scene. Place puts one character into
 * the scene and starts it; Stage supplies a fixed camera, so that drawn pictures can be tested at
 * known pixels, and clears the scene after each case. Other cases cover a fresh start through
 * Initialize, the timeline that drives animations and objects, and the cost of many characters in
 * memory and draw calls.
 */
#include "engine/anim/SkeletonAnimation.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/anim/Timeline.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Material.hpp"
#include "engine/scene/Scene.hpp"
#include "tests/NewCalls.hpp"
#include "tests/draw/Picture.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include <doctest/doctest.h>

static Ref<SkeletonAnimation> Place(const char* character, Vec3 position, float scale = 1) {
    auto animation = SceneObject::Make(character)->AddComponent<SkeletonAnimation>();
    animation->transform->SetPosition(position);
    animation->transform->SetLocalScale(Vec3(scale));
    animation->data = Assets::Load<SkeletonData>(std::string("Characters/") + character);
    // Ends the case here if the character is not found, since the cases use its skeleton right
    // away.
    REQUIRE(animation->data);
    // Comes after the data is set, because the skeleton and its state are made from it.
    animation->Initialize();
    return animation;
}

struct Stage {
    Ref<Camera> camera = SceneObject::Make("Camera")->AddComponent<Camera>();
    Stage() {
        camera->isOrthographic = true;
        // Half the height in units: 30 units on 300 pixels make 10 pixels a unit. With the camera
        // at y = 10 the picture spans y from -5 to 25.
        camera->orthographicSize = 15;
        // As bytes this is 140, 199, 107, the colour that the cases below take for empty ground.
        camera->background = {0.55f, 0.78f, 0.42f, 1};
        camera->transform->SetPosition({0, 10, -10});
    }
    ~Stage() {
        Scene::UnloadAll();
        Object::FreeKilled();
    }
};

TEST_CASE("every hero and troop can do what units are asked for") {
    const char* const names[] = {"Idle",           "Walk",         "Attack",          "Hit",
                                 "Stun",           "Death",        "Victory",         "Defeat",
                                 "Spawn",          "ChargeUp",     "Flying",          "Ability1_Start",
                                 "Ability1_Idle",  "Ability1_End", "Transmute_Begin", "Transmute_End",
                                 "ScreenTeamEdit", "BundleIdle"};
    const char* const heroNames[] = {"Ability2_Start", "Ability2_Idle", "Ability2_End",
                                     "Ability3_Start", "Ability3_Idle", "Ability3_End",
                                     "ScreenVersus",   "ScreenBundle",  "MaskIdle"};
    const char* const bones[] = {"Melee_Point_0", "Ranged_Point_0", "AttackBuff",
                                 "SpeedBuff",     "HeadFX",         "DefenseCenter"};
    // Checks one unit's skeleton against the lists above. The names of missing bones and
    // animations appear in the messages, so one run shows all that a unit lacks.
    const auto check = [&](const UnitDef& unit, const std::string& skeleton, bool isHero) {
        INFO(unit.ToString());
        const auto data = Assets::Load<SkeletonData>(skeleton);
        REQUIRE(data);
        CHECK(data->FindSkin("Standard"));
        for (const char* bone : bones) CHECK_MESSAGE(data->FindBone(bone) >= 0, bone);
        for (const char* name : names) CHECK_MESSAGE(data->FindAnimation(name), name);
        // Troops pass here without a search, as only heroes need these animations.
        for (const char* name : heroNames) CHECK_MESSAGE((!isHero || data->FindAnimation(name)), name);
        const Animation* attack = data->FindAnimation("Attack");
        REQUIRE(attack);
        // Exactly one: an attack with no such event or with two of them fails.
        CHECK(std::ranges::count(attack->events, std::string("Attack"), &AnimationEvent::name) == 1);
    };
    // Has to live through both loops, which go through the definitions that it loads.
    const PackedDefinitions definitions;
    for (const auto& hero : KivDefinition::GetDefs<RuvududoDef>())
        check(*hero, hero->animationDef->skeletonDataPath, true);
    for (const auto& troop : KivDefinition::GetDefs<TeamFighterDef>())
        check(*troop, troop->animationDef->skeletonDataPath, false);
}

TEST_CASE("screens find the animations that they ask for") {
    struct Case {
        std::string skeleton;
        std::vector<const char*> animations;
    };
    const Case cases[] = {
        {"HpBar", {"Above", "Below"}},
        {"Dummy", {"Idle_noWep", "Hurt_noWep", "Idle", "Hurt", "Walk", "Attack", "Stun", "Death"}},
        {"Pointer", {"Tap", "Tap_Up", "Idle_Up"}},
        {"CardLight", {"ReadyTeamFighter", "TapTeamFighter"}},
        {"AbilityLight", {"Ready", "UltimateReady_Alt", "Tap"}},
        {"TapLight", {"Generic_Tap"}},
    };
    for (const Case& c : cases) {
        INFO(c.skeleton);
        const auto data = Assets::Load<SkeletonData>("Characters/" + c.skeleton);
        REQUIRE(data);
        for (const char* name : c.animations) CHECK_MESSAGE(data->FindAnimation(name), name);
    }
}

TEST_CASE_FIXTURE(Stage, "a castle's bar shows the share of health that is lost, in the side's colour") {
    const auto bar = Place("HpBar", {0, 0, 0});
    const Animation* above = bar->data->FindAnimation("Above");
    // The animation serves as a scale and not as a movement: its time is the share of health lost,
    // from 0 to 1.
    const auto width = [&](float lost) {
        above->Apply(bar->GetSkeleton(), lost);
        bar->GetSkeleton().UpdateWorld();
        return bar->LocalBounds().Size().x;
    };
    // Just before the end the bar still has some width, so the half is compared with the middle
    // between full and this rest, and not with half of full. At 1 nothing is left.
    const float full = width(0), ends = width(0.99f);
    CHECK(width(0.5f) == doctest::Approx((full + ends) / 2).epsilon(0.02));
    CHECK(width(1) == 0);
    // The bar is empty after the last check and has to be full again to be seen in the picture.
    width(0);
    for (const char* skin : {"Standard", "Alt"}) {
        CHECK(bar->GetSkeleton().SetSkin(skin));
        const Image picture = DrawScene(300, 300);
        // This pixel shows the origin, where the bar stands. Blue exceeds red for "Standard" and
        // must not for "Alt".
        const uint8_t* pixel = picture.At(150, 250);
        CHECK((pixel[2] > pixel[0]) == (std::string(skin) == "Standard"));
    }
}

TEST_CASE_FIXTURE(Stage, "bones and bounds follow the object and the flip") {
    const auto hero = Place("Isaura", {3, 0, 0}, 0.5f);
    const int weapon = hero->FindBone("Melee_Point_0");
    // Measured from the object's own x of 3, so it can be mirrored around that below.
    const float reach = hero->BonePosition(weapon).x - 3;
    CHECK(reach > 4);
    CHECK(hero->BonePosition(hero->FindBone("root")) == Vec3(3, 0, 0));

    const auto renderer = hero->GetComponent<MeshRenderer>();
    // Takes the ring out of the bounds, so that they are those of the character alone.
    hero->GetSkeleton().SizeSlot("Ring", Vec2(0));
    // No time passes, but the mesh and its bounds are made anew from the changed skeleton.
    hero->Advance(0);
    const Bounds right = renderer->WorldBounds();
    hero->GetSkeleton().flipX = true;
    hero->Advance(0);
    CHECK(hero->BonePosition(weapon).x == doctest::Approx(3 - reach));
    const Bounds left = renderer->WorldBounds();
    // Mirrored at x = 3, the farthest right is now as far away as the farthest left was. The
    // height must not change.
    CHECK(left.Max().x - 3 == doctest::Approx(3 - right.Min().x));
    CHECK(left.Max().y == doctest::Approx(right.Max().y));

    hero->shadowSize = Vec2(9, 1);
    // The new shadow size is taken up by this fresh start, and the bounds grow to more than twice
    // the width.
    hero->Initialize();
    CHECK(renderer->WorldBounds().extents.x > 2 * right.extents.x);
}

TEST_CASE_FIXTURE(Stage, "the opponent's characters stand in red, and a faded one is not seen") {
    const auto ram = Place("Ram", {0, 0, 0});
    const auto ringIsBlue = [] {
        const Image picture = DrawScene(300, 300);   // 10 pixels a unit, the ground at row 250
        int x = 0;
        while (x < 140 && IsNear(picture.At(x, 250), 140, 199, 107, 60)) ++x;   // to the ring's edge
        // Two pixels further in, past the blended edge, where the ring has its full colour. The
        // limit of 140 ends the walk even if no ring is found.
        const uint8_t* pixel = picture.At(x + 2, 250);
        return pixel[2] > pixel[0];
    };
    CHECK(ringIsBlue());
    const auto own = Assets::Load<Material>("Characters/Common"),
               opponent = Assets::Load<Material>("Characters/CommonOpponent");
    ram->Replace(own, opponent);
    CHECK_FALSE(ringIsBlue());
    // A fresh start must keep the replacement, or a character would change sides when it is
    // started again.
    ram->Initialize();
    CHECK(ram->IsReplaced(own));
    CHECK_FALSE(ringIsBlue());
    // A null material takes the replacement back.
    ram->Replace(own, nullptr);
    CHECK(ringIsBlue());

    ram->GetSkeleton().color.a = 0;
    // 50 pixels above the ground, 5 units up, where the ram would be: only the background shows.
    CHECK(IsNear(DrawScene(300, 300).At(150, 200), 140, 199, 107));
}

TEST_CASE_FIXTURE(Stage, "a new start drops subscriptions and keeps what the place asks for") {
    const auto hero = Place("Kite", {0, 0, 0});
    int heard = 0;
    hero->initialFlipX = true;
    hero->State().AddEventHandler([&](TrackEntry&, const AnimationEvent&) { ++heard; });
    hero->State().Set(0, "Attack", false);
    hero->Advance(0.2f);
    // Proves that the handler works and that the attack has an event early on; otherwise the
    // silence after the restart would mean nothing.
    CHECK(heard > 0);
    hero->Initialize();
    CHECK(hero->GetSkeleton().flipX);
    heard = 0;
    hero->State().Set(0, "Attack", false);
    hero->Advance(1);
    CHECK(heard == 0);

    // Without data there is no skeleton to hand out: asking for it throws, and the old mesh must
    // not leave its bounds behind.
    hero->data = nullptr;
    hero->Initialize();
    CHECK_FALSE(hero->IsValid());
    CHECK_THROWS_AS(hero->GetSkeleton(), NoneError);
    CHECK(hero->GetComponent<MeshRenderer>()->WorldBounds().extents == Vec3(0));
}

TEST_CASE_FIXTURE(Stage, "a timeline starts and ends its items on time, muted tracks apart") {
    const auto hero = Place("Aldo", {0, 0, 0});
    const auto light = SceneObject::Make("Light"), smoke = SceneObject::Make("Smoke");
    const auto timeline = SceneObject::Make("Scene")->AddComponent<Timeline>();
    // A track has a name, a mute flag, its object and its items, each with a start and a length.
    // The last item ends at 1 + 1 = 2, which is the duration.
    timeline->tracks = {{"Hero", false, hero->object, {{0, 1, "Idle", true}, {1, 1, "Victory", true}}},
                        {"Light", false, light, {{0.5f, 0.5f}}},
                        {"Smoke Audio", true, smoke, {{0, 0.1f}}}};
    CHECK(timeline->Duration() == 2);
    timeline->Play();
    const auto run = [&](float seconds) {
        Clock::dt = seconds;
        Timeline::UpdateAll();
        return hero->State().Current(0)->GetAnimation().name + (light->IsActive() ? " lit" : "");
    };
    // The clock stands at 0.4, 0.6 and 1.1 in turn: the light is on from 0.5 to 1, and the hero
    // changes animation at 1.
    CHECK(run(0.4f) == "Idle");
    CHECK(run(0.2f) == "Idle lit");
    CHECK(run(0.5f) == "Victory");
    // Its item ended at 0.1, so a track that is not muted would have switched the smoke off by
    // now.
    CHECK(smoke->IsActive());
    run(1);
    CHECK_FALSE(timeline->IsPlaying());
}

TEST_CASE_FIXTURE(Stage, "sixty characters move without new memory, in under 150 draw calls") {
    const char* const crowd[] = {"Isaura", "Tiger",  "Kite",  "Ram", "Holt",
                                 "Owl",    "Turtle", "Grumm", "Bat", "Crab"};
    camera->orthographicSize = 60;
    for (int i = 0; i < 60; ++i) {
        // Ten columns 12 units apart and six rows 16 apart, all within the wider view set above,
        // so none is left out of the draw calls.
        const auto one = Place(crowd[i % 10], {i % 10 * 12 - 60, i / 10 * 16 - 40, 0});
        one->State().Set(0, i % 3 ? "Walk" : "Stun", true);
    }
    const auto frame = [] {
        Clock::dt = Clock::STEP;
        SkeletonAnimation::UpdateAll();
    };
    // A second and a half of warming up lets buffers grow to the size they need before anything is
    // counted.
    for (int i = 0; i < 90; ++i) frame();
    DrawScene(640, 360);
    // The counter runs on from picture to picture, so only the difference belongs to one.
    const int callsBefore = DrawList::drawCalls;
    DrawScene(640, 360);
    CHECK(DrawList::drawCalls - callsBefore < 150);

    // From here on even a single allocation in 120 updates fails the case. Drawing is not part of
    // this measure.
    const size_t newBefore = NewCalls();
    for (int i = 0; i < 120; ++i) frame();
    CHECK(NewCalls() == newBefore);
}
