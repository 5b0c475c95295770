#pragma once
#include "engine/core/Object.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "hub/MainSelection.hpp"
#include "hub/RewardFlight.hpp"

class Transform;
struct ChestRewardData;
struct OpenChestData;
struct RewardData;
struct RewardInst;

struct HandOverOptions {
    Ref<Transform> from;   // where it was won; none: the middle of the screen
    std::function<Ref<Transform>(const RewardInst&)> fromEach;   // in its place, asked when each has its turn
    bool reveal = true;            // false: cards fly and the others rise as bubbles
    bool showCardReveal = false;   // epic cards gather light, too
    RewardFlight flight;
    float flightSeconds = 0;                       // until the next has its turn
    std::function<RoutineHandle()> beforeChests;   // when all else was shown, also when there are none
    eMainSelectionType returnTab = eMainSelectionType::Home;   // after chests
    eStoreTabType storeTab = eStoreTabType::Chests;
    std::function<void()> onFinished;   // once, after the last reveal and the last chest; pips may still fly
};

// Gives the player what an answer of the server has granted, and shows it: one after the other is revealed or flies, and
// last come the chests, on their screen, which closes every popup. The account has all but their contents at once, and
// the top bar counts up when the first pip lands. It runs on the routine host.
RoutineHandle HandOverRewards(const Ptr<RewardData>& reward, HandOverOptions options = {});

// As their screen takes them: in the order of the answer, or with the rarest last.
std::vector<Ptr<OpenChestData>> ChestsToOpen(const std::vector<Ptr<ChestRewardData>>& won);
std::vector<Ptr<OpenChestData>> SortChestRewards(const std::vector<Ptr<ChestRewardData>>& won);
