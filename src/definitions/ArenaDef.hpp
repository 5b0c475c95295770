#pragma once
#include "definitions/TimedReleaseDef.hpp"
#include "engine/core/Math.hpp"

class Light;
enum class eFogMode;
enum class eMusicType;

// Where one side starts. Places are on the ground plane.
struct PlayerSpawnInfo {
    int teamId = 0;
    Vec2 ruvududoPosition{0};   // hero
    Vec2 enginePosition{0};
    Vec2 lowestTrooperStartPosition{0};
    Vec2 highestTrooperStartPosition{0};
};

// One step of the trophy road, with the look of its battles.
class ArenaDef : public TimedReleaseDef {
public:
    static constexpr const char* MYSTERY_ARENA_SPRITE_NAME = "Arena_ComingSoon";
    static constexpr int TRAINING_ARENA_ID = 0;

    int tierNumber = 0;
    int trophyLowerLimit = 0;   // those who fall below it fall out of the tier
    int trophyUpperLimit = 0;   // those who reach it from below come into the tier
    int goldWinMin = 0;
    int goldWinMax = 0;
    int offerId = -1;
    int ruvududoId = -1;   // card of the hero who is met here first
    eMusicType musicTrack{};

    Color ambientColor = Color::CLEAR;
    bool fogEnabled = false;
    eFogMode fogMode{};
    Color fogColor = Color::CLEAR;
    float fogStartDistance = 0;
    float fogEndDistance = 0;
    float fogDensity = 0;
    Vec3 lightPos{0};
    Vec3 lightRot{0};   // degrees
    float lightRange = 0;
    float lightSpotAngle = 0;
    Color lightColor = Color::CLEAR;
    float lightIntensity = 0;

    std::string prefabName;             // packaged template of the place
    Vec3 cameraBounds{3.5f, 0, 2.5f};   // size of the box around the origin in which the camera stays
    Vec2 dimensions{0};                 // of the field
    std::vector<PlayerSpawnInfo> spawnInfo;

    std::string LargeImage() const { return "Arena_" + std::to_string(id); }
    std::string SmallImage() const { return "Arena_SM_" + std::to_string(id); }
    std::string SmallIconName() const { return SmallImage(); }
    std::string NameToken() const { return "arena_name_" + std::to_string(id); }
    std::string LeagueIconName() const { return "league_" + std::to_string(tierNumber); }
    const std::string& Name() const;   // of the current language
    const std::string& LeagueName() const;
    const std::string& FullLeagueName() const;

    bool IsTutorialArena() const { return tierNumber == 0; }
    void ApplyRenderSettings(Light* light) const;   // some arenas have no light

    std::string ToString() const override;   // Tier: 2, Id: 5 (Old Mill)
    bool NotifyLOC() const override { return true; }
    void OnLOCChanged() override;
    std::vector<std::string> ErrorCheck() const override;

private:
    mutable std::string name, leagueName, fullLeagueName;   // looked up once per language
};
