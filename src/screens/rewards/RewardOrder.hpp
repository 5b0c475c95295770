#pragma once

struct RewardInst;

// Both for std::stable_sort: whether `a` comes before `b`.

bool IsRevealedBefore(const RewardInst& a, const RewardInst& b);   // out of a chest: the best comes last
bool IsListedBefore(const RewardInst& a, const RewardInst& b);     // in a list of everything that was won
