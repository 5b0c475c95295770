/*
 * Builds small scenes of cameras, sprites, meshes, lights, particles and trails and checks the
 * pixels that DrawScene returns. MakeCamera shows 10 units, so a unit is 10 pixels in a picture of
 * 100 and 2 in one of 20. Advance moves particles and trails on in fixed steps without running the
 * game's frames. Clock, screen size and scene light are shared state, which the tests set before
 * they rely on it.
 */
#include "engine/scene/Scene.hpp"
#include "Picture.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Bloom.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Light.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/draw/TrailRenderer.hpp"
#include "tests/NewCalls.hpp"
#include <doctest/doctest.h>

// 10 x 10 world units at 10 pixels each, the middle at the origin.
static Ref<Camera> MakeCamera() {
    auto camera = SceneObject::Make("Camera")->AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->transform->SetPosition({0, 0, -10});
    return camera;
}

static Ref<SpriteRenderer> MakeSquare(float units, Color color, int order = 0) {
    auto square = SceneObject::Make("Square")->AddComponent<SpriteRenderer>();
    // White pixels leave the renderer's colour as it is, and their number makes the square the
    // given units wide.
    square->SetTexture(Ptr<Texture>::Make([&] {
        Image image(int(units * SCREEN_UNITS_PER_WORLD_UNIT), int(units * SCREEN_UNITS_PER_WORLD_UNIT));
        std::ranges::fill(image.pixels, uint8_t(255));
        return image;
    }()));
    square->color = color;
    square->SetSortingOrder(order);
    return square;
}

constexpr Color RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1};

TEST_CASE("world and screen points lead to each other") {
    auto camera = MakeCamera();
    struct Case {
        std::string_view what;
        bool isOrthographic;
        Rect viewport;
    };
    const Case cases[] = {{"flat", true, {0, 0, 1, 1}},
                          {"deep", false, {0, 0, 1, 1}},
                          {"half of the screen", false, {0.5f, 0, 0.5f, 1}}};
    DrawScene(200, 100);
    camera->transform->SetLocalEuler({20, 30, 0});
    for (const Case& c : cases) {
        INFO(c.what);
        camera->isOrthographic = c.isOrthographic;
        camera->viewport = c.viewport;
        const Vec3 place{1, 2, 3}, onScreen = camera->WorldToScreen(place);
        CHECK(glm::distance(camera->ScreenToWorld(onScreen), place) < 1e-3f);
        const Ray ray = camera->ScreenRay(onScreen);
        // With a direction of length 1, the length of the cross product is the distance from place
        // to the ray.
        CHECK(glm::length(glm::cross(place - ray.origin, ray.direction)) < 1e-3f);
    }
    camera->viewport = {0, 0, 1, 1};
    // Straight ahead is the middle of the screen, 200 / 2; under the half viewport of the last
    // case it would be 150.
    CHECK(camera->WorldToScreen(camera->transform->Position() + camera->Forward()).x == doctest::Approx(100));
}

TEST_CASE("sprites, groups and solid meshes share one picture") {
    auto camera = MakeCamera();
    camera->background = {0.2f, 0.2f, 0.2f, 1};
    const auto red = MakeSquare(4, RED, 5), green = MakeSquare(2, GREEN, 1), blue = MakeSquare(1, BLUE, 9);
    CHECK(IsNear(DrawScene(100, 100).At(50, 50), 0, 0, 255));

    // The group stands below red, whatever the order of its parts.
    const auto group = SceneObject::Make("Group");
    // At 4 the group is below red's 5, although blue keeps its own 9 within it.
    group->AddComponent<SortingGroup>()->sortingOrder = 4;
    blue->transform->SetParent(group->transform);
    Image picture = DrawScene(100, 100);
    CHECK(IsNear(picture.At(50, 50), 255, 0, 0));
    // 2.5 units from the middle is beyond red's half width of 2, so the background shows: 0.2 x
    // 255 = 51.
    CHECK(IsNear(picture.At(75, 50), 51, 51, 51));

    // Nearer meshes hide sprites only by order, and each other by depth.
    red->SetEnabled(false);
    for (const float z : {-1.0f, 3.0f}) {
        auto box = SceneObject::Make("Box");
        box->AddComponent<MeshFilter>()->mesh = eMesh::Box;
        const auto renderer = box->AddComponent<MeshRenderer>();
        // The camera looks along z from -10, so the box at -1 is nearer. The farther box has the
        // higher order and still loses by depth.
        renderer->SetSortingOrder(z < 0 ? 10 : 11);
        renderer->overrides.Set(PropertyId("_Color"), z < 0 ? RED : GREEN);
        box->transform->SetPosition({0, 0, z});
    }
    picture = DrawScene(100, 100);
    CHECK(IsNear(picture.At(50, 50), 255, 0, 0));
    CHECK(green->IsVisible());

    green->transform->SetPosition({50, 0, 0});
    camera->cullingMask = 1 << int(eLayer::UI);
    CHECK(IsNear(DrawScene(100, 100).At(50, 50), 51, 51, 51));
    // Visibility goes by the frame in which green was last drawn, so the count has to move past
    // it.
    Clock::frame += 2;
    CHECK_FALSE(green->IsVisible());
}

TEST_CASE("a renderer writes into its own copy of a shared material") {
    const auto shared = Ptr<Material>::Make();
    const auto one = MakeSquare(1, RED), other = MakeSquare(1, RED);
    one->materials = other->materials = {shared};
    one->OwnMaterial().SetKeyword("_COLOR_ADJUST", true);
    CHECK_FALSE(shared->HasKeyword("_COLOR_ADJUST"));
    // The second call must return the copy already made, not another one.
    CHECK(&one->OwnMaterial() == one->materials[0].get());
    CHECK(other->materials[0] == shared);
}

TEST_CASE("light falls only on what is marked lit") {
    MakeCamera();
    const auto lit = MakeSquare(10, Color::WHITE);
    lit->OwnMaterial().SetKeyword("_LIT", true);
    Light::scene.ambient = {0.5f, 0.25f, 0, 1};
    CHECK(IsNear(DrawScene(20, 20).At(10, 10), 128, 64, 0));
    const auto lamp = SceneObject::Make("Lamp")->AddComponent<Light>();
    lamp->transform->SetPosition({3, 0, -1});
    lamp->range = 4;
    const Image picture = DrawScene(20, 20);
    // The ambient light has no blue, so the blue at column 16, near x = 3, comes from the lamp.
    // Column 2 is nearly 7 units from the lamp, beyond its range of 4, and keeps the ambient
    // colours.
    CHECK(picture.At(16, 10)[2] > 100);
    CHECK(IsNear(picture.At(2, 10), 128, 64, 0));
    lit->OwnMaterial().SetKeyword("_LIT", false);
    CHECK(IsNear(DrawScene(20, 20).At(2, 10), 255, 255, 255));
    // The scene light is shared, so later tests get its defaults back.
    Light::scene = {};
}

static void Advance(int frames) {
    for (int i = 0; i < frames; ++i) {
        Clock::dt = Clock::STEP;
        Clock::time += Clock::STEP;
        ParticleSystem::UpdateAll();
        TrailRenderer::UpdateAll();
    }
}

TEST_CASE("a particle system that no longer loops ends, and takes its object along") {
    const auto object = SceneObject::Make("Sparks");
    const auto system = object->AddComponent<ParticleSystem>();
    system->duration = 1;
    system->ratePerSecond = 10;
    system->startLife = Vec2(0.5f);
    system->bursts = {{0, 7}};
    system->stopAction = eStopAction::DestroyObject;
    Advance(1);
    // The burst alone: at 10 a second the first steady particle is not yet due after one step.
    CHECK(system->LiveCount() == 7);
    // While no time passes, the burst must not repeat and no particle may age.
    Clock::dt = 0;   // paused
    ParticleSystem::UpdateAll();
    CHECK(system->LiveCount() == 7);
    // At sixty steps a second, 90 steps are 1.5 s, halfway through the second round. With looping
    // off that round ends at 2 s; 122 steps are just past it, and particles of the last half
    // second still live. By 153 steps, 2.55 s, they are gone and the stop action applies.
    Advance(89);
    CHECK(system->IsEmitting());
    system->looping = false;
    Advance(32);
    CHECK_FALSE(system->IsEmitting());
    CHECK(system->LiveCount() > 0);
    Advance(31);
    // Destroying is put off until this call, so the reference turns false only after it.
    SceneObject::DestroyPending();
    CHECK_FALSE(object);
}

TEST_CASE("a jump leaves a line that fades away") {
    MakeCamera();
    const auto trail = SceneObject::Make("Tracer")->AddComponent<TrailRenderer>();
    trail->startWidth = trail->endWidth = 1;
    trail->lifeTime = 0.5f;
    trail->transform->SetPosition({-4, 0, 0});
    // Forgets earlier points, so that the line starts at -4 and not where the object was made.
    trail->Clear();
    Advance(1);
    trail->transform->SetPosition({4, 0, 0});
    Advance(1);
    const Image line = DrawScene(100, 100);
    KeepPicture(line, "trail");
    CHECK(IsNear(line.At(50, 50), 255, 255, 255));
    // A width of 1 is 10 pixels, about rows 45 to 55, so row 58 must stay black.
    CHECK(IsNear(line.At(50, 58), 0, 0, 0));
    Advance(60);
    CHECK(IsNear(DrawScene(100, 100).At(50, 50), 0, 0, 0));
}

struct Whitening : CameraFilter {
    float amount = 0;
    // At 0 the filter is not needed, and the picture must stay as it was.
    bool IsNeeded() const override { return amount > 0; }
    void Filter(const Texture& picture, RenderTarget& target) override {
        Material material("Unlit/CinematicPostProcess");
        material.properties.Set(PropertyId("_bwBlend"), amount);
        DrawFilter(target, picture, &material);
    }
};
KV_RECORD(Whitening, CameraFilter)

TEST_CASE("a camera's filters change all that was drawn so far") {
    MakeCamera();
    const auto above = MakeCamera();
    above->depth = 1;
    // This camera draws after the other, keeps its colours by clearing depth alone and adds no
    // objects itself, so the filter works on the other's picture.
    above->clear = eClear::Depth;
    above->cullingMask = 0;
    MakeSquare(4, RED);
    const auto filter = above->AddComponent<Whitening>();
    struct Case {
        float amount;
        int red, green;
    };
    // Up to 0.5 the colour moves to grey, and from there to white. Red's grey is 76, so 0.25 is
    // halfway to it: (255 + 76) / 2 = 166 and 76 / 2 = 38.
    for (const Case& c : {Case{0, 255, 0}, {0.25f, 166, 38}, {0.5f, 76, 76}, {1, 255, 255}}) {
        CAPTURE(c.amount);
        filter->amount = c.amount;
        CHECK(IsNear(DrawScene(100, 100).At(50, 50), c.red, c.green, c.green));
    }
    filter->SetEnabled(false);
    above->AddComponent<Bloom>();
    const Image glowing = DrawScene(100, 100);
    CHECK(glowing.At(50, 74)[0] > 10);   // beyond the square's edge
    CHECK(IsNear(glowing.At(2, 2), 0, 0, 0));
}

TEST_CASE("a warm scene is drawn without allocating, in as few calls as it has pictures") {
    MakeCamera();
    DrawScene(100, 100);
    const auto picture = Ptr<Texture>::Make(8, 8);
    for (int i = 0; i < 200; ++i) {
        const auto sprite = SceneObject::Make("Sprite")->AddComponent<SpriteRenderer>();
        sprite->SetTexture(picture);
        sprite->transform->SetPosition({float(i % 10) - 5, float(i / 20) - 5, 0});
    }
    const auto sparks = SceneObject::Make("Sparks")->AddComponent<ParticleSystem>();
    sparks->ratePerSecond = 200;
    sparks->AddComponent<ParticleRenderer>()->SetSortingOrder(1);
    const auto trail = SceneObject::Make("Trail")->AddComponent<TrailRenderer>();
    trail->SetSortingOrder(2);
    size_t allocated = 0;
    int calls = 0;
    for (int frame = 0; frame < 200; ++frame) {
        trail->transform->SetPosition({std::sin(float(frame) / 10) * 4, 0, 0});
        Advance(1);
        const size_t before = NewCalls();
        const int callsBefore = DrawList::drawCalls;
        // Called directly, since DrawScene would also capture a new Image, whose memory would
        // count.
        Camera::RenderAll();
        // The first 150 frames let buffers grow to their size; after that a frame may allocate
        // nothing.
        if (frame >= 150) allocated += NewCalls() - before;
        calls = DrawList::drawCalls - callsBefore;
    }
    CHECK(allocated == 0);
    CHECK(calls == 2);   // the sprites; particles and trail, which show no picture
}
