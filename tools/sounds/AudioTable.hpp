#pragma once
#include "Recipes.hpp"

// The table by which the game finds sounds and tunes: what their head lines say about playing them.
std::string WriteAudioTable(const std::vector<Recipe>& sounds);
