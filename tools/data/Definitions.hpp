#pragma once
#include "Problems.hpp"
#include <map>

// The files of assets/definitions, by the name of their class, checked and as compact as the game reads them.
std::map<std::string, std::string> ReadDefinitions(const std::string& folder, Problems& problems);
