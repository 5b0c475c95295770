#pragma once
#include "Problems.hpp"
#include <string>

// The text of a definition file with its templates put in; empty when it cannot be read.
// In a source, `"templates": {"Troop": {...}}` holds what records with `"from": "Troop"` have in common.
std::string ReadWithTemplates(const std::string& path, Problems& problems);
