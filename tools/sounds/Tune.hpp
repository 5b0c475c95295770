#pragma once
#include "Instrument.hpp"
#include <map>

using Instruments = std::map<std::string, Instrument, std::less<>>;

// Plays a tune from its lines: parts, sections with their chords, and what each part plays there.
// A report prints how loud each part is.
Sound PlayTune(const RecipeLine& head, const std::vector<RecipeLine>& lines, const Instruments& instruments,
               bool report);
