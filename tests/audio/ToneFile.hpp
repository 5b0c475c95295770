#pragma once
#include "engine/core/Bytes.hpp"

// A WAV file with tones of equal loudness.
Bytes ToneFile(float seconds, const std::vector<float>& frequencies = {500}, float level = 0.4f);
