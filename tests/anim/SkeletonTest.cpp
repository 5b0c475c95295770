/*
 * Checks skeletons, their animation state and their mesh on a toy of three bones whose positions
 * can be worked out by hand. Toy builds the data in code, and Player joins it with a skeleton and
 * a state and logs each event and end as text. An update moves time, poses the skeleton, places
 * the bones and only then calls the handlers, an order which several cases rely on.
 */
#include "engine/anim/Skeleton.hpp"
#include "engine/anim/AnimationState.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/core/Json.hpp"
#include <doctest/doctest.h>

namespace {
// A channel's target is the bone's index times the values per bone, plus the value's place: the
// body is bone 1 and the hand bone 2.
constexpr uint32_t BODY_Y = Skeleton::PER_BONE + Skeleton::Y, HAND_X = 2 * Skeleton::PER_BONE + Skeleton::X,
                   HAND_TURN = 2 * Skeleton::PER_BONE + Skeleton::ROTATION;

// Straight lines between (time, value) pairs.
void AddChannel(Animation& a, uint32_t target, std::vector<std::pair<float, float>> keys) {
    // Pushed before the keys, because the current number of times is where this channel's keys
    // begin.
    a.channels.push_back({target, uint32_t(a.times.size()), uint32_t(keys.size())});
    for (size_t i = 0; i < keys.size(); ++i) {
        a.times.push_back(keys[i].first);
        // Each key holds its value and the way to the next, and the last one 0. The heights 10,
        // 14, 10 become (10, 4), (14, -4), (10, 0).
        a.curves.push_back({keys[i].second, i + 1 < keys.size() ? keys[i + 1].second - keys[i].second : 0});
    }
}

// A body 10 above the ground with a hand 5 beside it.
SkeletonData Toy() {
    SkeletonData toy;
    toy.name = "Toy";
    toy.pages = {"Toy"};
    // Name, parent and offset from the parent: the hand stands at (0 + 5, 10 + 0) = (5, 10).
    toy.bones = {{"root"}, {"body", 0, 0, 10}, {"hand", 1, 5, 0}};
    toy.slots = {{"shield", 2, 1}, {"hand", 2, 0}};
    toy.pictures = {{"hand", 1}, {"shield", 0}};
    toy.regions = {{{-1, -1}, {2, 0}, {0, 2}, {0, 0}, {0.5f, 0.5f}, 0},
                   {{0, 0}, {4, 0}, {0, 4}, {0.5f, 0}, {1, 1}, 0}};
    // One region for each picture; with -1 the shield has none in "Bare" and is not drawn.
    toy.skins = {{"Standard", {0, 1}}, {"Bare", {0, -1}}};
    toy.order = {0, 1};

    Animation hop{.name = "Hop", .duration = 1};
    AddChannel(hop, BODY_Y, {{0, 10}, {0.5f, 14}, {1, 10}});
    AddChannel(hop, HAND_TURN, {{0, 0}, {1, 90}});
    hop.events = {{"Start"}, {"Land", "soft", 7, 0.5f, 0.75f}};
    Animation wave{.name = "Wave", .duration = 0.4f};
    AddChannel(wave, HAND_X, {{0, 5}, {0.4f, 9}});
    toy.animations = {hop, wave, {.name = "Still"}};
    return toy;
}

struct Player {
    // Declared first, since the skeleton and the state below are made from it and members are
    // built in this order.
    Ptr<SkeletonData> data = Ptr<SkeletonData>::Make(Toy());
    Skeleton skeleton{data};
    AnimationState state{data};
    std::string log;

    Player() {
        state.AddEventHandler([this](TrackEntry&, const AnimationEvent& e) { log += e.name + " "; });
    }
    void Play(const char* name, bool loop) {
        state.Set(0, name, loop)->onComplete = [this](TrackEntry& e) { log += e.GetAnimation().name + "! "; };
    }
    void Update(float dt) {
        state.Advance(dt);
        state.Apply(skeleton);
        skeleton.UpdateWorld();
        // Last, so that a handler finds the pose of this update and may play something else or
        // update again.
        state.TellWhatHappened();
    }
    std::string Heard(float dt) {
        log.clear();
        Update(dt);
        return log;
    }
    Vec2 Hand() const { return skeleton.BonePosition(2); }
};
}   // namespace

TEST_CASE("a skeleton is read back from its file, and a damaged one is refused") {
    const std::string text = Json::Write(Toy());
    // Compares the texts, so a field lost in reading shows up when it is written again.
    CHECK(Json::Write(*SkeletonData::Read(text)) == text);

    SkeletonData damaged = Toy();
    // More keys than the animation has; reading must refuse this, and not later read past the end.
    damaged.animations[0].channels[0].count = 99;
    CHECK_THROWS_WITH(SkeletonData::Read(Json::Write(damaged)), "damaged skeleton: animation Hop");
}

TEST_CASE("bones follow their parents, the animation and the flip") {
    Player p;
    p.Play("Hop", true);
    p.Update(0);
    CHECK(p.Hand() == Vec2(5, 10));
    // A quarter of the way, the body is halfway from 10 to 14 and the hand has turned by 90 / 4 =
    // 22.5 degrees.
    p.Update(0.25f);
    CHECK(p.Hand() == Vec2(5, 12));
    CHECK(p.skeleton.BoneRotation(2) == doctest::Approx(22.5));
    p.skeleton.flipX = true;
    p.Update(0);
    CHECK(p.Hand() == Vec2(-5, 12));
    CHECK(p.skeleton.BoneRotation(2) == doctest::Approx(180 - 22.5));
}

TEST_CASE("track 1 replaces what it keys, and its end brings track 0 back") {
    Player p;
    p.Play("Hop", true);
    p.state.Set(1, "Wave", true);
    p.Update(0.25f);
    // "Wave" moves only the hand's x: 5 + 4 * 0.25 / 0.4 = 7.5. The height still comes from "Hop".
    CHECK(p.Hand() == Vec2(7.5f, 12));
    p.state.SetEmpty(1);
    p.Update(0);
    CHECK(p.Hand() == Vec2(5, 12));
    p.state.ClearAll();
    p.Update(0.25f);
    CHECK(p.Hand() == Vec2(5, 12));   // nothing plays: the pose stays
}

TEST_CASE("events and ends are told once, in order, with all speeds multiplied") {
    Player p;
    p.Play("Hop", true);
    // An event at time 0 is told by the first update even if no time passes, and not again by the
    // next.
    CHECK(p.Heard(0) == "Start ");
    CHECK(p.Heard(0) == "");
    CHECK(p.Heard(0.75f) == "Land ");
    CHECK(p.Heard(0.25f) == "Hop! Start ");
    p.state.timeScale = 2;
    p.state.Current(0)->timeScale = 2;
    // 0.5 * 2 * 2 = 2 seconds, so two whole loops are told in one update.
    CHECK(p.Heard(0.5f) == "Land Hop! Start Land Hop! Start ");

    // A jump tells nothing of what it skips. The entry still runs at double speed, so the next 0.1
    // reaches 6, the end of the loop.
    p.state.Current(0)->SetTime(5.8f);   // past "Land" of the sixth loop
    p.state.timeScale = 1;
    CHECK(p.Heard(0.1f) == "Hop! Start ");

    p.Play("Hop", false);
    p.state.Current(0)->SetTime(9);   // joined late: over, but its end is still told
    CHECK(p.Heard(0.1f) == "Hop! ");
    CHECK(p.Heard(5) == "");
    CHECK(p.skeleton.BoneRotation(2) == doctest::Approx(90));
}

TEST_CASE("what a handler changes takes effect at once") {
    Player p;
    SUBCASE("a replaced entry never ends") {
        p.Play("Hop", false);
        p.state.AddEventHandler([&p](TrackEntry&, const AnimationEvent& e) {
            if (e.name == "Land") p.Play("Still", false);
        });
        // Two seconds would also pass the end of "Hop", but its entry is replaced at "Land", so
        // that end is not told.
        CHECK(p.Heard(2) == "Start Land ");
        CHECK(p.Heard(0) == "Still! ");
    }
    SUBCASE("an end starts the next animation and shows it") {
        p.Play("Wave", false);
        // Takes the place of the handler set by Play, which is why no "Wave! " appears in the log.
        p.state.Current(0)->onComplete = [&p](TrackEntry&) {
            p.Play("Hop", true);
            p.Update(0);
            CHECK(p.Hand() == Vec2(5, 10));
        };
        CHECK(p.Heard(0.4f) == "Start ");
    }
    SUBCASE("a reset drops all subscriptions, also those still to be called") {
        p.Play("Hop", true);
        const int id =
            p.state.AddEventHandler([&p](TrackEntry&, const AnimationEvent&) { p.state.Reset(p.data); });
        p.state.AddEventHandler([&p](TrackEntry&, const AnimationEvent&) { p.log += "too late"; });
        CHECK(p.Heard(1) == "Start ");
        // The reset has dropped this handler already; removing it once more must do no harm.
        p.state.RemoveEventHandler(id);
        CHECK(p.Heard(1) == "");
    }
}

TEST_CASE("a new animation takes over gradually only when asked to") {
    Player p;
    p.Play("Hop", false);
    p.Update(0.5f);
    p.Play("Still", true);
    p.Update(0);
    // "Still" moves nothing and there is no mixing yet, so the body drops from 14 to its own 10 at
    // once.
    CHECK(p.Hand().y == 10);

    p.state.mixTime = 0.1f;
    p.Play("Hop", false);
    p.state.Current(0)->SetTime(0.5f);
    p.Update(0);
    CHECK(p.Hand().y == 10);
    // Stops "Hop" at its height of 14 while the mixing goes on in real time: after 0.05 of 0.1
    // seconds the body is halfway between 10 and 14.
    p.state.timeScale = 0;
    p.Update(0.05f);
    CHECK(p.Hand().y == doctest::Approx(12));
    p.Update(0.05f);
    CHECK(p.Hand().y == 14);
}

TEST_CASE("the mesh shows the skin's pictures in the skeleton's colour") {
    Player p;
    std::vector<Vertex> vertices;
    std::vector<SkeletonBatch> batches;
    p.skeleton.color = {1, 0, 0, 0.5f};
    p.skeleton.BuildMesh(vertices, batches);
    REQUIRE(vertices.size() == 8);
    // Both pictures lie on the same page, so they can be drawn together.
    CHECK(batches.size() == 1);
    CHECK(vertices[4].position == Vec3(4, 9, 0));   // the hand's lower left, over the shield
    CHECK(vertices[4].uv == Vec2(0, 0.5f));
    // Red is the lowest byte and alpha the highest: 0.5 becomes 0x80, and the red is not darkened
    // by it.
    CHECK(vertices[4].color == 0x800000ff);

    CHECK(!p.skeleton.SetSkin("Gold"));
    CHECK(p.skeleton.SetSkin("Bare"));
    p.skeleton.BuildMesh(vertices, batches);
    // One picture of four corners: the mesh replaces the old contents of the vectors and does not
    // add to them.
    CHECK(vertices.size() == 4);
}
