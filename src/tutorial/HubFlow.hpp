#pragma once
#include "content/audio/SoundTypes.hpp"
#include "engine/core/Object.hpp"
#include "hub/MainSelection.hpp"
#include "tutorial/TutorialManager.hpp"
#include <optional>

class KivButton;

// A flow that leads through the pages of the hub. It waits while something else is open above it: an offer that was due as
// well, a chest, a link. Once a control was missing its remaining moves do nothing, so it ends and lowers its shield.
class HubFlow : public TutorialManager {
protected:
    Routine LeadCR(TutorialType type, Routine steps);
    Routine TellCR(const char* token, eSoundFXType voice = {}, bool forceShow = false);
    Routine TapCR(const char* what, std::function<Ref<KivButton>()> find, bool press = true);
    Routine TapTabCR(eMainSelectionType page);
    // For some seconds, then it gives up.
    Routine WaitForCR(const char* what, std::function<bool()> isThere);

    bool isStranded = false;

private:
    void TickFlow(float dt) override;
    bool IsInterrupted() const override;
    bool MustWait() const;
    void GiveUp(const char* what);
    Routine ReachCR(const char* what);

    std::function<Ref<KivButton>()> findNext;   // what the player is to tap, until the flow has pressed it
    std::optional<Ref<KivButton>> pointedAt;
};
