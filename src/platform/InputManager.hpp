#pragma once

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

// One frame of input: sets of eInputAction.
struct PlayerInput {
    int downActions = 0, upActions = 0, heldActions = 0;
};

// Read once a frame, before anything else. A reader can consume an action, so that later ones, the interface among
// them, don't see it. This one knows mouse, touch and the back key; a platform with other devices derives from it.
class InputManager {
public:
    virtual ~InputManager() = default;

    PlayerInput player;
    virtual void PollInput();

    bool HasDownAction(eInputAction action) const { return Has(player.downActions, action); }
    bool HasUpAction(eInputAction action) const { return Has(player.upActions, action); }
    bool HasHeldAction(eInputAction action) const { return Has(player.heldActions, action); }
    bool SystemClicked() const { return HasDownAction(eInputAction::SystemClick); }
    bool SystemUp() const { return HasUpAction(eInputAction::SystemClick); }
    bool SystemBack() const { return HasDownAction(eInputAction::SystemBack); }
    bool GameClicked() const { return HasDownAction(eInputAction::GameClick); }

    // To the interface every click is one of button 0.
    bool IsMouseButtonDown(int button) const { return button == 0 && SystemClicked(); }
    bool IsMouseButtonUp(int button) const { return button == 0 && SystemUp(); }
    bool IsMouseButtonHeld(int button) const {
        return button == 0 && HasHeldAction(eInputAction::SystemClick);
    }

    void ConsumeAction(eInputAction action);
    void ConsumeSystemClick() { ConsumeAction(eInputAction::SystemClick); }

private:
    static bool Has(int actions, eInputAction action) { return (actions & int(action)) == int(action); }
};
