/*
 * Draws small interfaces into images and checks single pixels, or counts how much work a drawing
 * took. Each test builds a PixelInterface, adds widgets below its panel, changes them and calls
 * DrawInterface, which draws the panels directly without running a frame. A change therefore has
 * to show in the very next drawing. The work is read from static counters that run on from test to
 * test, so only differences between two readings mean anything.
 */
#include "tests/draw/Picture.hpp"
#include "Interface.hpp"
#include "engine/Run.hpp"
#include "engine/core/Assets.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Mesh.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/text/Font.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "engine/ui/UIRoot.hpp"
#include <doctest/doctest.h>

// One unit is one pixel, and the origin the lower left corner.
static Image DrawInterface(int width, int height) {
    return DrawPicture(width, height, [](DrawList& list) { Panel::DrawAll(list, 1u << int(eLayer::UI)); });
}

static Ref<Sprite> AddSprite(const Ref<SceneObject>& parent, Rect box, Color color) {
    const auto object = SceneObject::Make("sprite", parent->transform);
    object->layer = int(eLayer::UI);
    object->transform->SetLocalPosition({box.Center(), 0});
    const auto sprite = object->AddComponent<Sprite>();
    sprite->SetSprite("White");
    sprite->SetColor(color);
    sprite->SetSize(int(box.width), int(box.height));
    return sprite;
}

struct PixelInterface : Interface {
    // The base constructor has already made the root, so UIRoot::current is set here. Scale 1
    // replaces the root's own, which makes a unit a pixel.
    PixelInterface() { UIRoot::current->object->transform->SetLocalScale(Vec3(1)); }
};

TEST_CASE("sprites fill by share, and panels cut, hide and stack their widgets") {
    PixelInterface ui;
    const auto red = AddSprite(ui.panel, {0, 0, 100, 100}, {1, 0, 0, 1});
    const auto isRed = [](const Image& image, int x, int y) {
        // Image rows run from the top while the tests count y from below: y 0 is row 99. This
        // holds only for images 100 high.
        return IsNear(image.At(x, 99 - y), 255, 0, 0);
    };

    SUBCASE("filled") {
        struct Case {
            std::string_view what;
            eFillDirection direction;
            Vec2 filled, empty;
        };
        // A quarter is filled. Along a side that is 25 of 100 pixels, so 20 is red and 35 is not.
        // Clockwise from the top it is the upper right quarter. Around the corner it is 22.5 of 90
        // degrees, beginning at the left edge: {10, 90} lies about 6 degrees from that edge, {90,
        // 10} about 84.
        const Case cases[] = {{"from the left", eFillDirection::Horizontal, {20, 80}, {35, 80}},
                              {"from below", eFillDirection::Vertical, {80, 20}, {80, 35}},
                              {"clockwise from the top", eFillDirection::Radial360, {60, 90}, {40, 90}},
                              {"over the lower left corner", eFillDirection::Radial90, {10, 90}, {90, 10}}};
        red->SetType(eSpriteType::Filled);
        red->SetFillAmount(0.25f);
        for (const Case& c : cases) {
            INFO(c.what);
            red->SetFillDirection(c.direction);
            const Image image = DrawInterface(100, 100);
            CHECK(isRed(image, int(c.filled.x), int(c.filled.y)));
            CHECK_FALSE(isRed(image, int(c.empty.x), int(c.empty.y)));
        }
    }
    SUBCASE("cut by the window, and around it") {
        const auto panel = ui.panel->GetComponent<Panel>();
        // The range is a centre and a size, so the window reaches from 0 to 50 both ways: {25, 25}
        // is its middle and {75, 25} lies outside. Outside then swaps the two answers.
        panel->SetClipRange({25, 25, 50, 50});
        panel->clipping = eClipping::Soft;
        Image image = DrawInterface(100, 100);
        CHECK(isRed(image, 25, 25));
        CHECK_FALSE(isRed(image, 75, 25));
        panel->clipping = eClipping::Outside;
        image = DrawInterface(100, 100);
        CHECK_FALSE(isRed(image, 25, 25));
        CHECK(isRed(image, 75, 25));
    }
    SUBCASE("gone while transparent, and back at once") {
        // The last step goes from 0 back to 1 with no frame between, so a widget that was left out
        // must return in that same drawing.
        for (const float alpha : {1.0f, 0.0f, 1.0f}) {
            red->SetAlpha(alpha);
            CHECK(isRed(DrawInterface(100, 100), 50, 50) == (alpha > 0));
        }
    }
    SUBCASE("covered by depth, then by the place in the hierarchy") {
        // At equal depth the later sibling lies on top, here green. Depth 1 lifts red over it;
        // back at a tie, moving green to the first place leaves red as the later one.
        const auto green = AddSprite(ui.panel, {0, 0, 100, 100}, {0, 1, 0, 1});
        CHECK_FALSE(isRed(DrawInterface(100, 100), 50, 50));
        red->SetDepth(1);
        CHECK(isRed(DrawInterface(100, 100), 50, 50));
        red->SetDepth(0);
        green->transform->SetSiblingIndex(0);
        CHECK(isRed(DrawInterface(100, 100), 50, 50));
    }
}

TEST_CASE("an idle interface writes nothing, and a changed number only itself") {
    PixelInterface ui;
    std::vector<Ref<Label>> labels;
    for (int i = 0; i < 50; ++i) {
        AddSprite(ui.panel, {float(i), 0, 10, 10}, {1, 1, 1, 1});
        const auto label = SceneObject::Make("label", ui.panel->transform)->AddComponent<Label>();
        label->SetFont(Assets::Load<Font>("Fonts/Bitmap"));
        label->SetText("100");
        // Puts the labels together above the sprites. At one depth the two kinds would alternate
        // in the hierarchy and could not share the two draw calls expected below.
        label->SetDepth(1);
        labels.push_back(label);
    }
    // Draws twice before counting, so that the first filling and whatever settles after it stay
    // out of the numbers.
    DrawInterface(100, 100);
    DrawInterface(100, 100);
    const int filled = Panel::refilledWidgets, writes = Mesh::writes, calls = DrawList::drawCalls;
    DrawInterface(100, 100);
    CHECK(Panel::refilledWidgets == filled);
    CHECK(Mesh::writes == writes);
    CHECK(DrawList::drawCalls - calls == 2);

    ui.panel->transform->SetLocalPosition({5, 5, 0});   // the whole panel moves: its meshes stay
    DrawInterface(100, 100);
    CHECK(Mesh::writes == writes);
    // One label of fifty changes, so one widget is refilled and one mesh written; the other 99
    // widgets keep their vertices.
    labels[7]->SetNumber(101);
    DrawInterface(100, 100);
    CHECK(Panel::refilledWidgets == filled + 1);
    CHECK(Mesh::writes == writes + 1);
}

TEST_CASE("a label is written anew for another height of the screen, and only then") {
    PixelInterface ui;
    const auto label = SceneObject::Make("label", ui.panel->transform)->AddComponent<Label>();
    label->SetFont(Assets::Load<Font>("Fonts/Bitmap"));
    label->SetText("100");
    DrawInterface(100, 100);
    const int filled = Panel::refilledWidgets;
    DrawInterface(100, 100);
    CHECK(Panel::refilledWidgets == filled);
    // Only the height differs from the drawing before, and the unchanged size above has just shown
    // that drawing alone refills nothing.
    DrawInterface(100, 200);
    CHECK(Panel::refilledWidgets > filled);
}

TEST_CASE("an error in one widget leaves the others, and a panel that was off shows them again") {
    PixelInterface ui;
    const auto broken = AddSprite(ui.panel, {0, 0, 50, 100}, {1, 0, 0, 1});
    // Throws while the widget is being filled. The error must be caught inside the drawing, or it
    // would end the test before the green half is looked at.
    broken->onFilled = [](Widget&, std::span<Vertex>) { throw std::runtime_error("no colour left"); };
    AddSprite(ui.panel, {50, 0, 50, 100}, {0, 1, 0, 1});
    for (const bool on : {true, false, true}) {
        ui.panel->GetComponent<Panel>()->SetEnabled(on);
        CHECK(IsNear(DrawInterface(100, 100).At(75, 50), 0, on ? 255 : 0, 0));
    }
}

// The sanitizers judge this one.
TEST_CASE("a panel does not draw with a texture that is gone") {
    PixelInterface ui;
    AddSprite(ui.panel, {0, 0, 100, 100}, {1, 0, 0, 1});
    const auto picture = SceneObject::Make("picture", ui.panel->transform)->AddComponent<TextureWidget>();
    picture->object->layer = int(eLayer::UI);
    // The test keeps no handle of its own, so SetTexture(nullptr) gives up the widget's hold on
    // the texture while the panel has already drawn with it.
    picture->SetTexture(Ptr<Texture>::Make(Image(2, 2)));
    DrawInterface(100, 100);
    picture->SetTexture(nullptr);
    SUBCASE("its widget is switched off") { picture->object->SetActive(false); }
    SUBCASE("its widget has faded") { picture->SetAlpha(0); }
    // Row 95 counts from the top, so this is the lower left corner, where the picture's origin
    // lies.
    CHECK(IsNear(DrawInterface(100, 100).At(5, 95), 255, 0, 0));
}

TEST_CASE("a picture that arrives late is drawn") {
    PixelInterface ui;
    const auto picture = SceneObject::Make("picture", ui.panel->transform)->AddComponent<TextureWidget>();
    picture->object->layer = int(eLayer::UI);
    // Centred on the origin it reaches from -1000 to 1000 and covers the whole image, so the pixel
    // at {50, 50} belongs to it.
    picture->SetSize(2000, 2000);
    DrawInterface(100, 100);
    Image white(2, 2);
    std::ranges::fill(white.pixels, 255);
    picture->SetTexture(Ptr<Texture>::Make(white));
    CHECK(IsNear(DrawInterface(100, 100).At(50, 50), 255, 255, 255));
}
