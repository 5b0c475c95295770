/*
 * Turns reported input into a state that holds still for a whole frame. The reporting functions
 * only append to one queue; BeginFrame clears what lasted a single frame, then applies events in
 * order until one would blur what this frame already shows. That event and all behind it stay
 * queued, so the order of input is kept even if it spreads over several frames.
 */
#include "engine/device/Input.hpp"
#include <bitset>
#include <deque>

constexpr float SCROLL_PER_NOTCH = 0.1f;
constexpr int BUTTONS = 3;

enum class eEvent { Move, Button, Key, Repeat, Wheel, Text };

// The kind decides what counts: code is a button or a key, amount is a position for Move and
// notches in y for Wheel.
struct InputEvent {
    eEvent kind;
    int code = 0;
    bool down = false;
    Vec2 amount{0};
    std::string text;
};

template <size_t N> struct Switches {
    std::bitset<N> down, up, held;

    void Set(int i, bool on) {
        // Repeated reports of the same state leave no edge. A press and a release in one frame set
        // both down and up, with held false at the end.
        if (held[i] == on) return;
        held[i] = on;
        (on ? down : up)[i] = true;
    }
    void BeginFrame() {
        down.reset();
        up.reset();
    }
};

static std::deque<InputEvent> waiting;
static Switches<BUTTONS> buttons;
static Switches<size_t(eKey::Count)> keys;
static std::bitset<size_t(eKey::Count)> typed;
static Vec2 pointer{0};
static float wheel = 0;
static std::string text;

Vec2 Input::Pointer() { return pointer; }
bool Input::IsButtonDown(int button) { return buttons.down[button]; }
bool Input::IsButtonUp(int button) { return buttons.up[button]; }
bool Input::IsButtonHeld(int button) { return buttons.held[button]; }
bool Input::IsKeyDown(eKey key) { return keys.down[int(key)]; }
bool Input::IsKeyHeld(eKey key) { return keys.held[int(key)]; }
bool Input::IsKeyTyped(eKey key) { return typed[int(key)]; }
const std::string& Input::Text() { return text; }

float Input::Axis(std::string_view name) {
    if (name == "Scroll") return wheel * SCROLL_PER_NOTCH;
    if (name == "Horizontal") return float(IsKeyHeld(eKey::Right)) - float(IsKeyHeld(eKey::Left));
    if (name == "Vertical") return float(IsKeyHeld(eKey::Up)) - float(IsKeyHeld(eKey::Down));
    return 0;
}

void Input::MovePointer(Vec2 pixels) { waiting.push_back({eEvent::Move, 0, false, pixels, {}}); }
void Input::SetButton(int button, bool down) {
    if (button >= 0 && button < BUTTONS) waiting.push_back({eEvent::Button, button, down, {}, {}});
}
void Input::SetKey(eKey key, bool down) { waiting.push_back({eEvent::Key, int(key), down, {}, {}}); }
void Input::RepeatKey(eKey key) { waiting.push_back({eEvent::Repeat, int(key), true, {}, {}}); }
void Input::TurnWheel(float notches) { waiting.push_back({eEvent::Wheel, 0, false, {0, notches}, {}}); }
void Input::Type(std::string_view added) {
    waiting.push_back({eEvent::Text, 0, false, {}, std::string(added)});
}

void Input::ReleaseAll() {
    // Releases of what is not held change nothing and never wait. Queued behind earlier presses,
    // they also undo those. With Left and Up held, Left goes in one frame and Up in the next.
    for (int i = 0; i < BUTTONS; ++i) SetButton(i, false);
    for (int i = 0; i < int(eKey::Count); ++i) SetKey(eKey(i), false);
}

// Whether this frame would no longer tell what happened before the event.
static bool MustWait(const InputEvent& event) {
    switch (event.kind) {
    // A click is thus read at the place where it happened, not where the pointer went afterwards.
    case eEvent::Move: return event.amount != pointer && (buttons.down.any() || buttons.up.any());
    case eEvent::Button:
        // Only a new press waits: a quick click fits into one frame, a double click needs two.
        return event.down && !buttons.held[event.code] && (buttons.down.any() || buttons.up.any());
    case eEvent::Key:
        return keys.held[event.code] != event.down && (keys.down.any() || keys.up.any() || !text.empty());
    case eEvent::Repeat: return typed.any() || !text.empty();
    case eEvent::Text: return typed.any();
    case eEvent::Wheel: return false;
    }
    return false;
}

void Input::BeginFrame() {
    buttons.BeginFrame();
    keys.BeginFrame();
    typed.reset();
    wheel = 0;
    text.clear();
    // Right after the clearing above MustWait is false for every kind, so each frame takes at
    // least one queued event and the queue cannot get stuck.
    while (!waiting.empty() && !MustWait(waiting.front())) {
        const InputEvent event = std::move(waiting.front());
        waiting.pop_front();
        switch (event.kind) {
        case eEvent::Move: pointer = event.amount; break;
        case eEvent::Button: buttons.Set(event.code, event.down); break;
        case eEvent::Key:
            // Must come before Set, which changes held; otherwise no press would count as typed.
            if (event.down && !keys.held[event.code]) typed[event.code] = true;
            keys.Set(event.code, event.down);
            break;
        case eEvent::Repeat: typed[event.code] = true; break;
        case eEvent::Wheel: wheel += event.amount.y; break;
        case eEvent::Text: text += event.text; break;
        }
    }
}
