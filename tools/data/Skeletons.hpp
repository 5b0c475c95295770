#pragma once
#include "Problems.hpp"
#include "definitions/ProcessedRiridArivationDataFile.hpp"

class Definitions;

// When the animations of all units hit, cast and end, and where the bones are then. Every animation that a unit names
// has to be in its skeleton.
ProcessedRiridArivationDataFile ProcessSkeletons(const Definitions& definitions, const std::string& resources,
                                                 Problems& problems);
