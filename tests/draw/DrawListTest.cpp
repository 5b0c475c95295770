/*
 * Draws small pictures through DrawList and checks their pixels, the draw calls and what textures
 * and meshes cost. A test adds quads, sprites or meshes with an order and a style inside
 * DrawPicture's callback; the order decides what covers what. The counters are running totals
 * shared by the tests, so they are compared before and after. Positions count y from the bottom,
 * while Image::At counts rows from the top.
 */
#include "engine/draw/DrawList.hpp"
#include "Picture.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/Coverage.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Mesh.hpp"
#include "engine/draw/Texture.hpp"
#include <doctest/doctest.h>

constexpr Color RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1};

// Goes round the rectangle from the lower left corner. The texture's v is 1 at the bottom and 0 at
// the top, so row 0 of an image ends up at the upper edge.
static void Fill(std::span<Vertex> corners, Rect r, Color color, Vec2 effect = {0, 0}) {
    const uint32_t packed = PackColor(color);
    corners[0] = {{r.x, r.y, 0}, {0, 1}, packed, effect};
    corners[1] = {{r.x, r.Top(), 0}, {0, 0}, packed, effect};
    corners[2] = {{r.Right(), r.Top(), 0}, {1, 0}, packed, effect};
    corners[3] = {{r.Right(), r.y, 0}, {1, 1}, packed, effect};
}

TEST_CASE("what lies above covers what lies below, in whatever order it was added") {
    struct Case {
        std::string what;
        DrawOrder below, above;
    };
    // In the first pair the lower layer loses in spite of its higher order. Depth runs both ways:
    // among renderers 20 is farther and lies below -3, among panels 4 lies above -1.
    const Case cases[] = {
        {"sorting layer", {.layer = eSortingLayer::MidBG, .order = 50}, {.order = -50}},
        {"order, also beyond 16 bits", {.order = 40000}, {.order = 2000000000}},
        {"panel before renderer", {.isPanel = true, .depth = 900}, {}},
        {"far before near", {.depth = 20}, {.depth = -3}},
        {"panel depth", {.isPanel = true, .depth = -1}, {.isPanel = true, .depth = 4}},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        const Image picture = DrawPicture(32, 32, [&](DrawList& list) {
            // Above is added first, so drawing in the sequence of adding would leave red on top.
            Fill(list.AddQuads(c.above, {}, 1), {0, 0, 32, 32}, GREEN);
            Fill(list.AddQuads(c.below, {}, 1), {0, 0, 32, 32}, RED);
        });
        CHECK(IsNear(picture.At(16, 16), 0, 255, 0));
    }
}

TEST_CASE("a group takes one place, however its parts are ordered") {
    const Image picture = DrawPicture(60, 20, [](DrawList& list) {
        list.BeginGroup();
        Fill(list.AddQuads({.order = 100}, {}, 1), {0, 0, 40, 20}, RED);
        Fill(list.AddQuads({.order = -100}, {}, 1), {0, 0, 60, 20}, GREEN);
        // Red's 100 counts within the group; seen from outside, the whole group is at 5, below
        // blue's 6. Were the parts sorted singly, red would cover blue at x = 10.
        list.EndGroup({.order = 5});
        Fill(list.AddQuads({.order = 6}, {}, 1), {0, 0, 20, 20}, BLUE);
    });
    CHECK(IsNear(picture.At(10, 10), 0, 0, 255));
    CHECK(IsNear(picture.At(30, 10), 255, 0, 0));
    CHECK(IsNear(picture.At(50, 10), 0, 255, 0));
}

TEST_CASE("a picture that is drawn small shows the mean of its pixels, and nothing of unseen ones") {
    for (const int side : {64, 32, 67}) {
        INFO(side);
        Image dots(side, side);   // one in four is orange, the others are green but unseen
        for (int i = 0; i < side * side; ++i) {
            const bool isDot = i % side % 2 == 0 && i / side % 2 == 0;
            std::ranges::copy(isDot ? std::array{255, 128, 0, 255} : std::array{0, 255, 0, 0},
                              dots.At(i % side, i / side));
        }
        const Texture texture(std::move(dots));
        const Image picture = DrawPicture(16, 16, [&](DrawList& list) {
            Fill(list.AddQuads({}, {}, 1), {0, 0, 16, 16}, BLUE);
            Fill(list.AddQuads({.order = 1}, {.texture = &texture}, 1), {0, 0, 16, 16}, Color::WHITE);
        });
        // A quarter of the pixels is orange, so 255 / 4 = 64 and 128 / 4 = 32, and three quarters
        // of the blue below shine through: 191. Averaging colour apart from alpha would let the
        // unseen green in and give 223 / 4 = 56 in place of 32.
        CHECK(IsNear(picture.At(5, 9), 64, 32, 191));
    }
}

TEST_CASE("a ring looks the same when its empty middle and corners are left out") {
    constexpr int SIDE = 200;
    Image ring(SIDE, SIDE);
    for (int i = 0; i < SIDE * SIDE; ++i) {
        const float far = glm::length(Vec2(i % SIDE, i / SIDE) - Vec2(104, 95));
        // Green grows with x, so a piece with shifted texture coordinates shows. The half alpha
        // betrays pieces that overlap: a pixel drawn twice has a red of about 191 in place of 128.
        std::ranges::copy(std::array{255, i % SIDE, 0, far > 82 && far < 92 ? 128 : 0},
                          ring.At(i % SIDE, i / SIDE));
    }
    // Has to be built before the image is moved into the texture.
    Coverage coverage(ring);
    float drawn = 0;
    for (const Rect& piece : coverage.Pieces({0, 1}, {1, 0})) drawn += piece.width * piece.height;
    // The sum is a share of the whole picture. The ring itself covers about 0.14 of it; the rest
    // up to 0.45 is room for pieces that are rectangles.
    CHECK(drawn < 0.45f);

    const Texture texture(std::move(ring));
    const auto draw = [&](auto add) {
        return DrawPicture(300, 300, [&](DrawList& list) {
            Fill((list.*add)({}, {.texture = &texture}, 1), {3, 2, 291, 295}, Color::WHITE);
        });
    };
    CHECK(std::ranges::equal(draw(&DrawList::AddSprites).pixels, draw(&DrawList::AddQuads).pixels,
                             [](int cut, int whole) { return std::abs(cut - whole) <= 4; }));
}

TEST_CASE("a picture looks the same when its smaller copies lie beside it") {
    constexpr int SIDE = 64;
    Image colors(SIDE, SIDE);
    for (int i = 0; i < SIDE * SIDE; ++i)
        std::ranges::copy(std::array{i % SIDE * 4, i / SIDE * 4, 200, 255}, colors.At(i % SIDE, i / SIDE));
    const Texture apart{Image(colors)}, together{Image(colors)};
    together.KeepSizesTogether();

    // From full size to below a quarter of 64, so that the smaller copies come into use as well.
    for (const float size : {64, 50, 30, 14}) {
        for (const Color tint : {Color::WHITE, Color{1, 0.5f, 0, 0.5f}}) {
            for (const bool isMesh : {false, true}) {
                INFO(size, " pixels, ", isMesh ? "mesh, green " : "sprite, green ", tint.g);
                Mesh mesh;
                Fill(mesh.Resize(4), {0, 0, size, size}, tint);
                const auto draw = [&](const Texture& texture) {
                    return DrawPicture(SIDE, SIDE, [&](DrawList& list) {
                        const DrawStyle style{.texture = &texture};
                        if (isMesh)
                            list.AddMesh({}, style, mesh, Mat4(1));
                        else
                            Fill(list.AddSprites({}, style, 1), {0, 0, size, size}, tint);
                    });
                };
                CHECK(std::ranges::equal(draw(together).pixels, draw(apart).pixels,
                                         [](int a, int b) { return std::abs(a - b) <= 4; }));
            }
        }
    }
}

TEST_CASE("the picture that was drawn longest ago makes room, and comes back when it is needed") {
    const auto red = [] {
        Texture::Sizes sizes{Image(64, 64)};
        for (int i = 0; i < 64 * 64; ++i)
            std::ranges::copy(std::array{255, 0, 0, 255}, sizes[0].At(i % 64, i / 64));
        return sizes;
    };
    const auto isRed = [](const Texture& texture) {
        const Image picture = DrawPicture(8, 8, [&](DrawList& list) {
            Fill(list.AddQuads({}, {.texture = &texture}, 1), {0, 0, 8, 8}, Color::WHITE);
        });
        return IsNear(picture.At(4, 4), 255, 0, 0);
    };
    std::string read;
    // The comma operator notes the name first and then returns the pixels, so read lists the
    // reloads in order.
    const Texture shown(64, 64, Prepared(red()), [&] { return read += "shown ", red(); });
    const Texture forgotten(64, 64, Prepared(red()), [&] { return read += "forgotten ", red(); });
    CHECK(isRed(forgotten));
    // Parts the two drawings in time, which makes forgotten the one drawn longest ago.
    Clock::realtime += 2;
    CHECK(isRed(shown));

    // A budget of 0 bytes presses for room while another is made. It is put back at once, as it is
    // shared with later textures.
    const size_t before = Texture::aliveBytes, wanted = std::exchange(Texture::wantedBytes, 0);
    const Texture another(64, 64);
    Texture::wantedBytes = wanted;
    CHECK(Texture::aliveBytes <= before);
    CHECK(isRed(shown));
    CHECK(isRed(forgotten));
    // Forgotten was read again once, when it was next drawn; shown kept its pixels in spite of the
    // budget.
    CHECK(read == "forgotten ");
}

TEST_CASE("neighbours of one style share a draw call, and an unchanged mesh is not written again") {
    const Texture other(4, 4);
    Material tinted;
    Mesh panel;
    Fill(panel.Resize(4), {0, 0, 8, 8}, BLUE);
    const auto fill = [&](DrawList& list) {
        for (int i = 0; i < 500; ++i) {
            const bool differs = i >= 400;   // the last hundred lie above and use another texture
            Fill(list.AddQuads({.order = i}, {.texture = differs ? &other : nullptr}, 1), {float(i), 0, 4, 4},
                 RED);
        }
        list.AddMesh({.order = 1000}, {.material = &tinted}, panel, Mat4(1));
    };
    DrawPicture(64, 64, fill);
    // Read after a first drawing, which has written the mesh, so the second shows what a repeat
    // costs.
    const int calls = DrawList::drawCalls, writes = Mesh::writes;
    DrawPicture(64, 64, fill);
    // One call for the 400 quads without a texture, one for the hundred with it, one for the mesh.
    // The hundred count although they start at x = 400, outside the 64 pixel picture.
    CHECK(DrawList::drawCalls - calls == 3);
    CHECK(Mesh::writes == writes);
}

TEST_CASE("styles that take turns share their calls, except where one covers the other") {
    Material other;
    // The quads are 8 wide. At a step of 10 they lie apart, so red and green can be gathered into
    // a call each; at 4 neighbours overlap by half, and the six must be drawn in turn.
    for (const auto& [step, expectedCalls] : {std::pair(10.0f, 2), std::pair(4.0f, 6)}) {
        const int calls = DrawList::drawCalls;
        const Image picture = DrawPicture(64, 8, [&, step = step](DrawList& list) {
            for (int i = 0; i < 6; ++i)
                Fill(list.AddQuads({.order = i}, {.material = i % 2 ? &other : nullptr}, 1),
                     {float(i) * step, 0, 8, 8}, i % 2 ? GREEN : RED);
        });
        CHECK(DrawList::drawCalls - calls == expectedCalls);
        // At a step of 4 this is x = 10, shared by green from 4 to 12 and red from 8 to 16; red
        // shows there only if the order was kept.
        CHECK(IsNear(picture.At(int(2 * step) + 2, 4), 255, 0, 0));
    }
}

TEST_CASE("colours, effects and clips come out as the interface needs them") {
    Material adjusted;
    adjusted.SetKeyword("_COLOR_ADJUST", true);
    Properties overlay, tint;
    overlay.Set(PropertyId("_OverlayColor"), Color{1, 1, 1, 0.5f});
    tint.Set(PropertyId("_TintColor"), Color{0.5f, 1, 1, 1});
    const Clip inside{.rect = {4, 4, 8, 8}}, around{.rect = {4, 4, 8, 8}, .outside = true};
    // Soft fades in over 16 pixels from its left edge, so the centre of column 8 gets 8.5 / 16 x
    // 255 = 135; its other edges are outside the picture. Both chains two clips and leaves what
    // passes the two: x from 4 to 12, y from 4 to 8.
    const Clip soft{.rect = {0, -100, 1000, 1000}, .softness = {16, 0}},
        both{.rect = {0, 0, 16, 8}, .next = &inside};
    struct Case {
        std::string what;
        DrawStyle style;
        Color color;
        Vec2 effect;
        int x, y, red, green, blue;
    };
    // Full green turns to a grey of 150, so the channels are weighed; a plain average would give
    // 85. For the two clips, row 10 from the top is y = 5.5 and inside, row 6 is y = 9.5 and above
    // the first clip.
    const Case cases[] = {
        {"half clear over black", {}, {1, 0.5f, 0, 0.5f}, {}, 8, 8, 128, 64, 0},
        {"grey", {}, GREEN, {1, 0}, 8, 8, 150, 150, 150},
        {"highlight mixes towards white", {}, RED, {0, 0.5f}, 8, 8, 255, 128, 128},
        {"a highlight of a half clear thing stays half clear",
         {},
         {0, 0, 0, 0.5f},
         {0, 1},
         8,
         8,
         128,
         128,
         128},
        {"overlay", {.material = &adjusted, .overrides = &overlay}, RED, {}, 8, 8, 255, 128, 128},
        {"tint multiplies", {.overrides = &tint}, Color::WHITE, {}, 8, 8, 128, 255, 255},
        {"within a clip", {.clip = &inside}, RED, {}, 5, 5, 255, 0, 0},
        {"beyond a clip", {.clip = &inside}, RED, {}, 2, 8, 0, 0, 0},
        {"around a clip: middle", {.clip = &around}, RED, {}, 8, 8, 0, 0, 0},
        {"around a clip: edge", {.clip = &around}, RED, {}, 2, 8, 255, 0, 0},
        {"soft edge", {.clip = &soft}, RED, {}, 8, 8, 135, 0, 0},
        {"two clips, lower half (rows count from the top)", {.clip = &both}, RED, {}, 8, 10, 255, 0, 0},
        {"two clips, upper half", {.clip = &both}, RED, {}, 8, 6, 0, 0, 0},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        const Image picture = DrawPicture(16, 16, [&](DrawList& list) {
            Fill(list.AddQuads({}, c.style, 1), {0, 0, 16, 16}, c.color, c.effect);
        });
        const uint8_t* pixel = picture.At(c.x, c.y);
        INFO(int(pixel[0]), " ", int(pixel[1]), " ", int(pixel[2]));
        CHECK(IsNear(pixel, c.red, c.green, c.blue));
    }
}

TEST_CASE("a backdrop blurs what lies below it and nothing else") {
    Material blur("Backdrop");
    const auto draw = [&](float strength) {
        blur.properties.Set(PropertyId("_BlurAmount"), strength);
        return DrawPicture(200, 100, [&](DrawList& list) {
            Fill(list.AddQuads({.order = 0}, {}, 1), {0, 0, 100, 100}, Color::WHITE);
            Fill(list.AddQuads({.order = 1}, {.material = &blur}, 1), {0, 0, 200, 100}, Color::WHITE);
            Fill(list.AddQuads({.order = 2}, {}, 1), {98, 0, 4, 10}, RED);
        });
    };
    const Image sharp = draw(0), blurred = draw(4);
    KeepPicture(blurred, "backdrop");
    CHECK(IsNear(sharp.At(98, 50), 255, 255, 255));
    CHECK(IsNear(sharp.At(102, 50), 0, 0, 0));
    // White meets black at x = 100, and four pixels to either side the blur has mixed them. Column
    // 5 stays white, so nothing dark comes in from beyond the picture's border.
    CHECK(blurred.At(96, 50)[0] < 200);
    CHECK(blurred.At(104, 50)[0] > 50);
    CHECK(IsNear(blurred.At(5, 50), 255, 255, 255));
    // Row 95 is y = 4.5, within the red quad, whose order is above the backdrop's, so it stays
    // unblurred.
    CHECK(IsNear(blurred.At(100, 95), 255, 0, 0));
}
