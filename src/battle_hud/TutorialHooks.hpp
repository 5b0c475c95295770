#pragma once
#include <functional>
#include <optional>
#include <string>

// What the HUD has to know of the tutorial, which fills it in while it runs.
struct TutorialHooks {
    static inline std::optional<float> scriptedMana;   // set during the scripted battle, which has no server
    static inline bool inNewFTUE = false;              // the first battles against the server
    static inline std::function<void(const std::string& step)> logFtueBattleAction;

    static bool InScriptedBattle() { return scriptedMana.has_value(); }
};
