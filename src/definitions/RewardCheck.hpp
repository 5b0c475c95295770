#pragma once
#include <string>
#include <vector>

struct RewardInst;

// What is wrong with a reward that definitions promise.
std::vector<std::string> RewardCheck(const RewardInst& reward);
