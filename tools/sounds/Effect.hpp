#pragma once
#include "Tune.hpp"

// Plays an effect from its lines: layers of its own, and notes of instruments.
Sound PlayEffect(const RecipeLine& head, const std::vector<RecipeLine>& lines, const Instruments& instruments,
                 int variant);
