/*
 * Draws a line renderer and immediate shapes through a scene camera and checks pixels worked out
 * from their world positions. The immediate shapes belong to the next drawing alone, while the
 * line stays in the scene. Colours are also taken through a texture and back.
 */
#include "Picture.hpp"
#include "core/CameraExtensions.hpp"
#include "core/KivBezier2.hpp"
#include "core/KivUtils.hpp"
#include "core/RendererExtensions.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/LineRenderer.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/Scene.hpp"
#include <doctest/doctest.h>

TEST_CASE("a line renderer stays, and immediate shapes are drawn once") {
    const auto camera = KivUtils::NewGO<Camera>("Camera");   // 20 pixels a unit
    camera->isOrthographic = true;
    camera->transform->SetPosition({0, 0, -10});
    const auto line = KivUtils::NewGO<LineRenderer>("Line");
    line->width = 0.4f;
    line->color = {1, 0, 0, 1};
    KivBezier2({-4, 1, 0}, {4, 1, 0}, 0, 6).DrawUsingLineRenderer(line, 21);

    const auto green = Ptr<Material>::Make();
    green->texture = KivUtils::GetTexture(0, 255, 0, 255);
    KivUtils::GLQuadFilled({-2, -2, 0}, 2, green);
    KivUtils::GLLine({4, 0, 0}, {-4, 0, 0}, 0.3f, green);
    KivUtils::GLQuadEmpty({1, -1.025f, 0}, {1, -3, 0}, {4, -3, 0}, {4, -1.025f, 0}, nullptr);
    const Image picture = DrawScene(200, 200);
    KeepPicture(picture, "lines");
    // Row 20 is (100 - 20) / 20 = 4 units up, the top of the curve: 3 above its ends, half of the
    // 6 given.
    CHECK(IsNear(picture.At(100, 20), 255, 0, 0));
    CHECK(IsNear(picture.At(60, 140), 0, 255, 0));
    CHECK(IsNear(picture.At(100, 101), 0, 255, 0));
    // The centre of row 120 is (100 - 120.5) / 20 = -1.025, just where the quad's upper line was
    // placed.
    CHECK(IsNear(picture.At(150, 120), 255, 255, 255));
    CHECK(IsNear(picture.At(150, 140), 0, 0, 0));

    const Image next = DrawScene(200, 150);
    CHECK(IsNear(next.At(100, 15), 255, 0, 0));
    CHECK(IsNear(next.At(70, 105), 0, 0, 0));
    SetAspect(camera);
    CHECK(camera->viewport.y == doctest::Approx(0.125));
}

TEST_CASE("a texture is read back as it was given") {
    // Opens the window first, so that a graphics context is there for the texture.
    DrawScene(10, 10);
    Image given(2, 2);
    // The third colour has no pixel in a row of two and is dropped.
    SetRowColors(given, 0, std::array{Color{1, 0, 0, 0.2f}, Color::WHITE, Color::WHITE});
    SetRowColors(given, 1, std::array{Color::BLACK, Color::BLACK});
    CHECK(GetRowColors(Texture(given).Read(), 0) == std::vector{Color{1, 0, 0, 0.2f}, Color::WHITE});
    CHECK_THROWS_AS(GetRowColors(given, 2), std::out_of_range);
}
