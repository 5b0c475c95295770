#pragma once
#include "engine/core/Ptr.hpp"

class SkeletonData;

constexpr int SKELETONS = 60;   // of a large battle

// Every bone turns and moves and shows a picture: more than any hero does.
Ptr<SkeletonData> BusySkeleton();
