#pragma once
#include "../common/RecipeLine.hpp"
#include "Sound.hpp"
#include <cstdint>

// Exclamations of heroes, "hey@0>5:0.2 ya@7>2:0.3": the README of assets/sounds tells what the words mean. `speaker`
// is the head line of the voice; `tune` moves it by half tones.
Sound Speak(const RecipeLine& speaker, const RecipeLine& words, float tune, uint32_t seed);
