#pragma once
#include "engine/core/Object.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "hub/MainSelection.hpp"
#include "screens/rewards/RewardFlight.hpp"

class Transform;
struct ChestRewardData;
struct OpenChestData;
struct RewardData;

// Whether the account has a reward while the player watches it arrive. Bars and counters come out right both ways.
enum class eHandOverOrder { ApplyThenShow, ShowThenApply };

struct HandOverOptions {
    Ref<Transform> from;   // where it was won; none: the middle of the screen
    eHandOverOrder order = eHandOverOrder::ApplyThenShow;
    bool reveal = true;            // false: cards fly and the others rise as bubbles
    bool showCardReveal = false;   // epic cards gather light, too
    RewardFlight flight;
    eMainSelectionType returnTab = eMainSelectionType::Home;   // after chests
    eStoreTabType storeTab = eStoreTabType::Chests;
    std::function<void()> onFinished;   // once, after the last reveal and the last chest; pips may still fly
};

// Gives the player what an answer of the server has granted, and shows it: reveals one after the other, then flights,
// then chests on their screen, which closes every popup. It runs on the routine host; do not apply the reward again.
RoutineHandle HandOverRewards(const Ptr<RewardData>& reward, HandOverOptions options = {});

// As their screen takes them: in the order of the answer, or with the rarest last.
std::vector<Ptr<OpenChestData>> ChestsToOpen(const std::vector<Ptr<ChestRewardData>>& won);
std::vector<Ptr<OpenChestData>> SortChestRewards(const std::vector<Ptr<ChestRewardData>>& won);
