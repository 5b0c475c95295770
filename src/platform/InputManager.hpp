#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"
#include <map>
#include <string>

class Sprite;
class SpriteAnimation;
class Transform;
struct SavedInputData;

// What the player wants, whatever device says so.
enum class eInputAction : int {
    None = 0,
    SystemClick = 1,
    Card1 = 2,
    Card2 = 4,
    Card3 = 8,
    Ability1 = 16,
    Ability2 = 32,
    Ability3 = 64,
    SystemBack = 128,
    Emote1 = 256,
    Emote2 = 512,
    Emote3 = 1024,
    Emote4 = 2048,
    GameClick = 4096
};
constexpr eInputAction operator|(eInputAction a, eInputAction b) { return eInputAction(int(a) | int(b)); }

// Of a row of actions that begins with `first`.
constexpr eInputAction ActionOfSlot(eInputAction first, int slot) { return eInputAction(int(first) << slot); }

enum class eInputDevice { Keyboard, Mouse, XBoxPad, DualShockPad, SteamPad, Unknown };

// One frame of input.
struct PlayerInput {
    Vec2 playerMove{0};   // a pad's stick for the hero
    Vec2 systemMove{0};   // of the virtual cursor, in screens per second
    float systemScroll = 0;
    int downActions = 0, upActions = 0, heldActions = 0;   // sets of eInputAction
    bool joystickInput = false;

    void Clear() { *this = {}; }
};

// Stands in for the pointer while the player holds a pad.
struct InputVirtualCursor {
    Ref<Transform> T;
    Ref<Sprite> Icon;
    Ref<SpriteAnimation> Anim;

    void Show();
    void Hide();
    bool IsVisible() const;
    void SetFrame(int frame);
};

// Read once a frame, before anything else. A reader can consume an action, so that later ones, the interface among
// them, don't see it. This one knows mouse, touch and the back key; a platform with other devices derives from it.
class InputManager {
public:
    virtual ~InputManager() = default;

    eInputDevice CurrentDevice = eInputDevice::Keyboard;
    PlayerInput player;
    std::map<int, std::string> XBoxIcons, DualShockIcons, SteamIcons;   // sprites, by the element of a pad

    virtual void Initialize();
    virtual void Tick(float /*dt*/) {}
    virtual void PollInput(PlayerInput& input);
    virtual float GetAxis(std::string_view name) const;
    virtual Vec2 GetMousePosition() const;   // pixels from the bottom left
    virtual void OnGainFocus() {}
    virtual void OnLoseFocus() {}

    // For platforms with pads, or with keys that the player can choose.
    virtual bool IsDeviceController() const { return false; }
    virtual void VibrateController(float /*intensity*/, float /*seconds*/) {}
    virtual void StopControllerVibration() {}
    virtual void ShowVirtualCursor() {}
    virtual void HideVirtualCursor() {}
    virtual bool IsCursorVisible() const { return false; }
    virtual InputVirtualCursor* GetVirtualCursor() { return nullptr; }
    virtual void Load() {}
    virtual void Save() {}
    virtual void ResetToDefaults() {}
    virtual int GetActionId(std::string_view /*actionName*/) const { return 0; }
    virtual int GetActionId(eInputAction) const { return 0; }
    virtual int GetElementId(int /*actionId*/) const { return -1; }
    virtual std::string GetActionElementName(int /*controlTypeId*/, eInputAction) const { return {}; }
    virtual std::string GetActionKeyboardName(int /*actionId*/) const { return {}; }
    virtual std::string GetActionGamepadIcon(int /*actionId*/) const { return {}; }

    bool HasDownAction(eInputAction action) const { return Has(player.downActions, action); }
    bool HasUpAction(eInputAction action) const { return Has(player.upActions, action); }
    bool HasHeldAction(eInputAction action) const { return Has(player.heldActions, action); }
    bool SystemClicked() const { return HasDownAction(eInputAction::SystemClick); }
    bool SystemUp() const { return HasUpAction(eInputAction::SystemClick); }
    bool SystemBack() const { return HasDownAction(eInputAction::SystemBack); }
    bool GameClicked() const { return HasDownAction(eInputAction::GameClick); }
    bool IsCurrentDeviceGamepad() const { return CurrentDevice > eInputDevice::Mouse; }

    // To the interface every click is one of button 0.
    bool IsMouseButtonDown(int button) const { return button == 0 && SystemClicked(); }
    bool IsMouseButtonUp(int button) const { return button == 0 && SystemUp(); }
    bool IsMouseButtonHeld(int button) const {
        return button == 0 && HasHeldAction(eInputAction::SystemClick);
    }

    void ConsumeAction(eInputAction action);
    void ConsumeSystemClick() { ConsumeAction(eInputAction::SystemClick); }
    void ConsumeSystemBack() { ConsumeAction(eInputAction::SystemBack); }

    Vec3 GetVirtualCursorPosition();   // in the interface's world; the pointer's while no cursor shows

    // Kept with the account's data on this device: before login there are the defaults, and nothing is stored.
    static SavedInputData GetSaveData();
    static void SetSaveData(const SavedInputData& value);

private:
    static bool Has(int actions, eInputAction action) { return (actions & int(action)) == int(action); }
};

class NullInputManager : public InputManager {
public:
    static NullInputManager& Instance();
};

class PCInputManager : public InputManager {
public:
    static PCInputManager& Instance();
};
