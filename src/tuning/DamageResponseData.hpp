#pragma once
#include "engine/core/Assets.hpp"

// Names the script with which a unit answers a blow, and its rank among such answers. No content has one so far.
class DamageResponseData : public Asset {
public:
    int priority = 0;
    std::string scriptPath;
};
