#include "app/PopupChain.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "hub/ClickShield.hpp"
#include "hub/ScreenMain.hpp"
#include "tutorial/Lessons.hpp"
#include "tutorial/Pointing.hpp"
#include "tutorial/TutorialManager.hpp"

// Unlocks the Events tab and, when the definitions want it, walks the player there.
class SeasonsFlow : public TutorialManager {
public:
    Routine SeasonsFlowsCR();

    static inline std::weak_ptr<SeasonsFlow> last;
    bool runs = true;
};

static RoutineHandle Unlock() {
    return ScreenMain::instance->GetNavButton(eMainSelectionType::Events)->ShakeLockAway();
}

// The hub asks again for as long as it finds the lock.
void TutorialManager::StartSeasonsFlow() {
    if (const auto last = SeasonsFlow::last.lock(); last && last->runs) return;
    const auto flow = std::make_shared<SeasonsFlow>();
    SeasonsFlow::last = flow;
    Start(flow, flow->SeasonsFlowsCR());
}

Routine SeasonsFlow::SeasonsFlowsCR() {
    // The row of tabs is only there on Home.
    if (lessonsAreOffered && DefManager::globalGameDefs->tutorialFlags.forceSeasonsClick &&
        ScreenMain::instance->selected == eMainSelectionType::Home) {
        _activeTutorial = TutorialType::SeasonsFlow;
        const ClickShield shield;
        co_yield UntilCalm();
        co_yield Unlock();
        co_yield SayCR("season_tutorial_dialog_1", eSoundFXType::ArenaMaster_SeasonDialog_1);
        co_yield PointAndPressCR(ScreenMain::instance->eventsButton_KivButton);
        co_yield UntilCalm();
        co_yield SayCR("season_tutorial_dialog_2", eSoundFXType::ArenaMaster_SeasonDialog_2);
        _activeTutorial = TutorialType::None;
        ScreenMain::ShowMainHudElements();
    } else {
        co_yield Unlock();
    }
    runs = false;
}
