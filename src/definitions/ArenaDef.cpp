/*
 * Gives an arena its texts, puts its look into the scene and checks its data. The three names are
 * looked up on first use and kept in mutable members until OnLOCChanged empties them.
 * ApplyRenderSettings writes to scene settings that all lights share, so the arena applied last
 * decides them.
 */
#include "definitions/ArenaDef.hpp"
#include "content/KivLoc.hpp"
#include "core/Attributes.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/StoreOfferDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Light.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(PlayerSpawnInfo, void, teamId, ruvududoPosition, enginePosition, lowestTrooperStartPosition,
          highestTrooperStartPosition)
KV_RECORD(ArenaDef, TimedReleaseDef, tierNumber, trophyLowerLimit, trophyUpperLimit, goldWinMin, goldWinMax,
          offerId, ruvududoId, musicTrack, ambientColor, fogEnabled, fogMode, fogColor, fogStartDistance,
          fogEndDistance, fogDensity, lightPos, lightRot, lightRange, lightSpotAngle, lightColor,
          lightIntensity, prefabName, cameraBounds, dimensions, spawnInfo)
KV_MEMBERS(ArenaDef, Marked("prefabName", RESOURCE_PATH))

const std::string& ArenaDef::Name() const {
    // Empty means not looked up yet. The caller gets a reference to the kept text, which changes
    // with the language, so copy it to hold on to it.
    if (name.empty()) name = KivLoc::GetText(NameToken());
    return name;
}

const std::string& ArenaDef::LeagueName() const {
    if (leagueName.empty()) leagueName = KivLoc::GetText("league_" + std::to_string(tierNumber));
    return leagueName;
}

const std::string& ArenaDef::FullLeagueName() const {
    if (!fullLeagueName.empty()) return fullLeagueName;
    // Most languages do not just set the two words side by side.
    const std::string token = "league_full_" + std::to_string(tierNumber), whole = KivLoc::GetText(token);
    // GetText answers the token itself when there is no such text. Without a text for
    // league_full_3, tier 3 gets its league name, a space and the common word for league.
    return fullLeagueName = whole != token ? whole : LeagueName() + " " + KivLoc::GetText("ui_common_league");
}

void ArenaDef::OnLOCChanged() {
    name.clear();
    leagueName.clear();
    // This has to go along with leagueName, as it may have been built from it.
    fullLeagueName.clear();
}

void ArenaDef::ApplyRenderSettings(Light* light) const {
    Light::scene.ambient = ambientColor;
    // The mode alone switches fog off; its colour, distances and density are written either way.
    Light::scene.fogMode = fogEnabled ? fogMode : eFogMode::None;
    Light::scene.fogColor = fogColor;
    Light::scene.fogStart = fogStartDistance;
    Light::scene.fogEnd = fogEndDistance;
    Light::scene.fogDensity = fogDensity;
    // Ambient light and fog are set by now, so an arena without a light still gets them.
    if (!light) return;
    // Position and rotation are relative to the light's parent.
    light->transform->SetLocalPosition(lightPos);
    light->transform->SetLocalEuler(lightRot);
    light->spotAngle = lightSpotAngle;
    light->color = lightColor;
    light->intensity = lightIntensity;
}

std::string ArenaDef::ToString() const {
    return Formatted("Tier: {0}, Id: {1} ({2})", tierNumber, id, niceName.empty() ? "<unnamed>" : niceName);
}

std::vector<std::string> ArenaDef::ErrorCheck() const {
    DefinitionProblems problems;
    // The override replaces the check of the base class, so that one has to be called by name or
    // its findings are lost.
    problems.Add(TimedReleaseDef::ErrorCheck());
    // The training arena is excused from the check of its offer.
    if (id != TRAINING_ARENA_ID) problems.UnlessNoneOrEnabled<IAPOfferDef>(offerId, "offerId");
    // -1 stands for no hero and is not looked up.
    if (ruvududoId != -1) problems.UnlessCard(ruvududoId, "ruvududoId", {eCardType::Hero});
    // Only the number of entries is checked, not whether their teamId values differ.
    problems.Unless(spawnInfo.size() >= 2, "both sides need a place to start");
    return problems.found;
}
