#pragma once
#include "engine/core/Routine.hpp"

inline bool lessonsAreOffered = true;   // scripts that are about something else switch them off

// Starts the first guided flow that is due, if any, and ends with it.
Routine CheckForTutorialsCR();
