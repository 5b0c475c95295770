#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"
#include "engine/core/Routine.hpp"
class Transform;

struct ChestPipArgs;
enum class eRarityType;

// What the chest screen and the reveal of a single reward both do before its card is seen.

// A spark in the colour of the rarity flies there. A time of -1 is that of the tuning.
Routine FlyRewardPipCR(const ChestPipArgs* args, eRarityType rarity, Ref<Transform> from, bool fromInterface,
                       Ref<Transform> to, float pathTime = -1);
// Light gathers and bursts; nothing happens for the lower rarities.
Routine ChargeCardCR(eRarityType rarity, Vec2 point);
