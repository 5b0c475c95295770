#pragma once
#include <string>
#include <vector>

// Ids travel through matches as one byte.
std::vector<std::string> CheckMatchId(int id, int lowest = 0, int highest = 255);
