#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenMain.hpp"
#include "tutorial/HubFlow.hpp"
#include "tutorial/Lessons.hpp"

// Unlocks the Events tab and, when the definitions want it, walks the player there.
class SeasonsFlow : public HubFlow {
public:
    Routine SeasonsFlowsCR();

    static inline std::weak_ptr<SeasonsFlow> last;
    bool runs = true;

private:
    Routine LessonCR();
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
        ScreenMain::instance->selected == eMainSelectionType::Home)
        co_yield LeadCR(TutorialType::SeasonsFlow, LessonCR());
    else
        co_yield Unlock();
    runs = false;
}

Routine SeasonsFlow::LessonCR() {
    co_yield UntilCalm();
    co_yield Unlock();
    co_yield TellCR("season_tutorial_dialog_1", eSoundFXType::ArenaMaster_SeasonDialog_1);
    co_yield TapTabCR(eMainSelectionType::Events);
    co_yield TellCR("season_tutorial_dialog_2", eSoundFXType::ArenaMaster_SeasonDialog_2);
}
