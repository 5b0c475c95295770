#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "tutorial/DialogData.hpp"

struct CardInst;

// Runs the guided flows, one at a time, and tells the rest of the game which one that is. Each flow is a routine on the
// routine host that owns a manager for as long as it runs.
class TutorialManager {
public:
    enum class TutorialType {
        None,
        ScriptedBattle,
        CardUpgrade,
        SeasonsFlow,
        NewFTUE,   // a new player's three battles and chests
        FirstNewCard,
        UpgradeCardOnLoss,
        SwitchCardReminderOnLoss,
        UpgradeHero,
        SpellInfo
    };
    static constexpr int64_t FAKE_CHEST_ID = -1;

    static inline int ftueBattleNumber = 0;       // from 0; -1 between two of them
    static inline bool skippedTutorial = false;   // the player chose to go without the scripted battle
    float currentMana = 0;                        // of the scripted battle, which has no server to tell it

    virtual ~TutorialManager() = default;

    static TutorialManager* Instance() { return _instance.get(); }   // of the flow that was started last
    static TutorialType ActiveTutorial() { return _activeTutorial; }
    static bool InAnyTutorial() { return _activeTutorial != TutorialType::None; }
    static bool InScriptedBattle() { return _activeTutorial == TutorialType::ScriptedBattle; }
    static bool InNewFTUE() { return _activeTutorial == TutorialType::NewFTUE; }
    static bool InCardUpgrade() { return _activeTutorial == TutorialType::CardUpgrade; }
    static bool InNewFirstCardTutorial() { return _activeTutorial == TutorialType::FirstNewCard; }

    static void Tick(float dt);
    static void EndOfTutorial();
    static void StaticCleanup();   // the game loads itself again: the flow loses what it points at

    // These start whatever else runs,
    static void StartScriptedBattle(bool fromHelpMenu);
    static void StartCardUpgrade(const Ptr<CardInst>& cardToUpgrade);
    static void StartNewCardTutorial(int newCardDefId);
    static void StartUpgradeHeroTutorial(int heroCardDefId);
    static void StartSeasonsFlow();
    // and these only when nothing does.
    static void StartNewFTUE();
    static void StartSpellInfoTutorial(int spellCardDefId);
    static void StartUpgradeCardOnLoss(const Ptr<CardInst>& cardToUpgrade);
    static void StartSwitchCardReminderOnLoss();

    // Reports are sent and forgotten: one that gets lost keeps its number.
    static void SetTutorialTrackingId(int64_t id) { _tutorialTrackingId = id; }   // -1: no steps are reported
    static void UpdateScriptedBattleStep(const std::string& text);
    static void LogFinishedScriptedTutorial();
    static void LogFtueStep(const std::string& desc);   // these two: only during the first-time flow
    static void LogFtueBattleAction(const std::string& desc);

    // The arena master says his lines, at once or when it is his turn. It ends when he has left.
    static Routine WaitForDialogCR(std::vector<DialogData> dialog, bool showPreviousOverlayElements = true,
                                   bool forceShow = false);
    static Routine SayCR(const char* token, eSoundFXType voice = {},
                         bool showPreviousOverlayElements = true) {
        return WaitForDialogCR({{token, voice, {}}}, showPreviousOverlayElements);
    }
    static Routine PressPlayCR(bool doIt);   // after the player has tapped it

protected:
    static void Start(std::shared_ptr<TutorialManager> manager, Routine flow);
    virtual void TickFlow(float /*dt*/) {}
    virtual bool IsInterrupted() const;   // the player sees first to what is open above the flow

    static inline std::shared_ptr<TutorialManager> _instance;
    static inline TutorialType _activeTutorial = TutorialType::None;
    static inline int _logFtueStep = 0;   // number of the last report

private:
    static inline int64_t _tutorialTrackingId = -1;
    static inline int _currentStep = 0;
};
