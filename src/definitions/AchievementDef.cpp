/*
 * Lists the fields of an achievement and reports the first problem found.
 */
#include "definitions/AchievementDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(AchievementDef, KivDefinition, goalType, goalAmount, androidId, iosId, steamId)
KV_RECORD(AchievementDataFile, void, achievements)

std::vector<std::string> AchievementDef::ErrorCheck() const {
    if (goalAmount < 1) return {"goalAmount is below 1"};
    // An empty steamId is accepted; the other two ids are required.
    if (androidId.empty() || iosId.empty()) return {"it lacks the id of a games service"};
    return {};
}
