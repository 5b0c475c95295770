#pragma once
#include "engine/core/Ptr.hpp"
#include <string>
#include <vector>

struct RewardData;

// What value bundles and the packages of heroes share.

std::string SavingText(int percent);

bool BringsChests(const std::vector<Ptr<RewardData>>& bought);
