/*
 * Drives one input step with a made-up pad and mouse and reads back where the virtual cursor went
 * and whether it shows. One object plays both the platform and the input manager: the tests set
 * its stick and pointer, and the step polls them and moves the cursor. Places are compared as
 * shares of the viewport.
 */
#include "platform/InputManager.hpp"
#include "platform/InputStep.hpp"
#include "platform/KivPlatform.hpp"
#include "tests/framework/Framework.hpp"
#include <doctest/doctest.h>

namespace {

struct PadWithCursor : KivPlatform, InputManager {
    InputVirtualCursor cursor{SceneObject::Make("Cursor")->transform, {}, {}};
    Vec2 stick{0}, pointer{0};

    PadWithCursor() { standIn = this; }
    ~PadWithCursor() override { standIn = nullptr; }
    bool SupportsGamepads() const override { return true; }
    void PollInput(PlayerInput& input) override { input = {.systemMove = stick}; }
    Vec2 GetMousePosition() const override { return pointer; }
    void ShowVirtualCursor() override { cursor.Show(); }
    void HideVirtualCursor() override { cursor.Hide(); }
    bool IsCursorVisible() const override { return cursor.IsVisible(); }
    InputVirtualCursor* GetVirtualCursor() override { return &cursor; }
};

}   // namespace

TEST_CASE("a pad's cursor follows the stick and the mouse, and hides while the pad steers the hero") {
    Framework game;
    PadWithCursor pad;
    InputStep step;
    const auto isAt = [&](Vec2 share) {
        return glm::distance(Vec2(KivUI::camera->WorldToViewport(pad.GetVirtualCursorPosition())), share) <
               0.001f;
    };
    // The stick moves the cursor by one viewport per second at full tilt: 0.5 for half a second
    // gives 0.25, and 4 would give 2 but ends at 1.
    pad.stick = {0.5f, 4};
    step.TickInput(pad, false, 0.5f);
    CHECK(isAt({0.25f, 1}));   // no further than the edge

    pad.pointer = {100, 50};
    const Vec2 pointed = KivUI::camera->WorldToViewport(KivUI::camera->ScreenToWorld({pad.pointer, 0}));
    // The stick is still tilted here, so a mouse that has moved wins over it. In the next step the
    // mouse rests, and the stick carries on from the pointed place by 0.2 * 0.5 = 0.1.
    step.TickInput(pad, false, 0.5f);
    CHECK(isAt(pointed));
    pad.stick = {0.2f, 0};
    step.TickInput(pad, false, 0.5f);
    CHECK(isAt(pointed + Vec2(0.1f, 0)));

    // Steering the hero does not hide the cursor by itself; the current device must be a pad too.
    // No time passes, so only visibility can change.
    step.TickInput(pad, true, 0);
    CHECK(pad.IsCursorVisible());
    pad.CurrentDevice = eInputDevice::XBoxPad;
    step.TickInput(pad, true, 0);
    CHECK_FALSE(pad.IsCursorVisible());
    step.TickInput(pad, false, 0);
    CHECK(pad.IsCursorVisible());
}
