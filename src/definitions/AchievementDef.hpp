/*
 * Describes an achievement by a player statistic, the amount to reach and its id on each platform.
 */
#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/SharedEnums.hpp"

// An achievement in the games service of the player's system.
class AchievementDef : public KivDefinition {
public:
    ePlayerStatType goalType = ePlayerStatType::None;
    // Has to be set, since ErrorCheck refuses anything below 1.
    int goalAmount = 0;
    std::string androidId;
    std::string iosId;
    std::string steamId;

    std::vector<std::string> ErrorCheck() const override;
};

class AchievementDataFile : public KivJSONDefinitionFile<AchievementDataFile> {
public:
    std::vector<Ptr<AchievementDef>> achievements;
};
