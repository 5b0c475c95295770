#pragma once
#include "engine/core/Ptr.hpp"
#include <functional>
#include <string>
#include <vector>

struct RewardData;

// What value bundles and the packages of heroes share once they are paid.

std::string SavingText(int percent);

bool BringsChests(const std::vector<Ptr<RewardData>>& bought);
// On their screen, which closes every popup and afterwards returns to the same page of the hub.
void OpenBoughtChests(const RewardData& bought, std::function<void()> onOpened);
