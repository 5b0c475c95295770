#include "tutorial/ScreenTutorial.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(ScreenTutorial, UIBase)

Routine ScreenTutorial::TransInCR() { co_yield NextFrame{}; }
Routine ScreenTutorial::TransOutCR() { co_yield NextFrame{}; }
