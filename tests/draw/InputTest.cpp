/*
 * Feeds in a burst of input with no frame between and checks that BeginFrame deals it out over
 * several frames.
 */
#include "engine/device/Input.hpp"
#include <doctest/doctest.h>

TEST_CASE("nothing that happens within one poll is lost") {
    Input::MovePointer({10, 20});
    Input::SetButton(0, true);
    Input::MovePointer({300, 20});
    Input::SetButton(0, false);
    Input::Type("ab");
    Input::SetKey(eKey::Backspace, true);
    Input::SetKey(eKey::Backspace, false);
    struct Frame {
        bool down, up, held;
        float x;
        const char* text;
        bool backspace;
    };
    // The press keeps its place at 10 because the later move waits a frame, together with the
    // release. Backspace comes a frame after "ab", which keeps typing and deleting in order.
    const Frame frames[] = {
        {true, false, true, 10, "", false},
        {false, true, false, 300, "ab", false},
        {false, false, false, 300, "", true},
        {false, false, false, 300, "", false},
    };
    for (const Frame& f : frames) {
        Input::BeginFrame();
        CAPTURE(f.x);
        CHECK(Input::IsButtonDown(0) == f.down);
        CHECK(Input::IsButtonUp(0) == f.up);
        CHECK(Input::IsButtonHeld(0) == f.held);
        CHECK(Input::Pointer().x == f.x);
        CHECK(Input::Text() == f.text);
        CHECK(Input::IsKeyTyped(eKey::Backspace) == f.backspace);
    }
}
