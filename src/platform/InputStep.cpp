/*
 * Runs the input part of a frame: it polls the devices, moves the virtual cursor by pointer or
 * stick, shows or hides it, and sends emotes. The order matters, since the later steps read the
 * actions and the pointer position that the earlier ones stored.
 */
#include "platform/InputStep.hpp"
#include "account/PlayerManager.hpp"
#include "battle/Game.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Transform.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/KivUI.hpp"

constexpr int EMOTE_ACTIONS = 4;

// In a battle a pad steers the hero, so there is nothing to point at until it is over.
static void ShowCursorIfNeeded(InputManager& input, bool inBattle) {
    // False only for a pad in a battle that is not over, which includes a battle whose Game
    // doesn't exist yet.
    const bool needed =
        !inBattle || (Game::instance && Game::instance->IsGameOver()) || !input.IsCurrentDeviceGamepad();
    if (needed == input.IsCursorVisible()) return;
    needed ? input.ShowVirtualCursor() : input.HideVirtualCursor();
}

void InputStep::TickInput(InputManager& input, bool inBattle, float unscaledDt) {
    input.Tick(unscaledDt);
    input.PollInput(input.player);
    const Vec2 pointer = input.GetMousePosition();
    // The new position is stored while the old one is compared, so MoveCursor already finds the
    // current pointer in previousMousePosition.
    const bool pointerMoved = std::exchange(previousMousePosition, pointer) != pointer;
    if (pointerMoved) {
        input.player.joystickInput = false;
        lastInputWasMouse = true;
    }
    if (pointerMoved || input.player.systemMove != Vec2(0) || input.player.downActions != 0)
        MoveCursor(input, pointerMoved, unscaledDt);
    if (KivPlatform::Instance().SupportsGamepads()) ShowCursorIfNeeded(input, inBattle);

    // The emotes occupy neighbouring bits: slot 2 gives 256 << 2 = 1024, which is Emote3. A fifth
    // slot would give 4096, the bit of GameClick.
    if (inBattle && Game::instance)
        for (int slot = 0; slot < EMOTE_ACTIONS; ++slot)
            if (input.HasDownAction(ActionOfSlot(eInputAction::Emote1, slot)))
                Game::instance->SendEmoteData(PlayerManager::EmoteDefIdAtSlotIndex(slot));
    if (InputVirtualCursor* cursor = input.GetVirtualCursor(); cursor && input.IsCursorVisible())
        cursor->SetFrame(input.HasHeldAction(eInputAction::SystemClick) ? 1 : 0);
}

void InputStep::MoveCursor(InputManager& input, bool pointerMoved, float dt) {
    const InputVirtualCursor* cursor = input.GetVirtualCursor();
    if (!cursor || !cursor->T) return;
    const Camera& camera = *KivUI::camera;
    if (pointerMoved) return cursor->T->SetPosition(camera.ScreenToWorld({previousMousePosition, 0}));
    if (lastInputWasMouse) cursorPosition = camera.WorldToViewport(cursor->T->Position());
    // From 0.9, a move of 2 screens per second over 0.1 seconds gives 1.1, which the clamp turns
    // into 1 to keep the cursor on the screen.
    cursorPosition = glm::clamp(cursorPosition + input.player.systemMove * dt, Vec2(0), Vec2(1));
    cursor->T->SetPosition(camera.ViewportToWorld({cursorPosition, 0}));
}
