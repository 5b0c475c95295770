/*
 * Registers ScreenTutorial as a UIBase, with no fields of its own.
 */
#include "tutorial/ScreenTutorial.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(ScreenTutorial, UIBase)
