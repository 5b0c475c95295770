#pragma once
#include "definitions/UnitEnums.hpp"
#include "engine/core/Curve.hpp"
#include "engine/core/Ptr.hpp"

class Template;

// Colours of one side's effects.
struct TeamColorDef {
    Color engineParticleColor = Color::CLEAR;   // embers and flames of its castle
    Color ruvududoSpotlightColor = Color::CLEAR, ruvududoSpotlightColorFront = Color::CLEAR;
    // While the ultimate is ready.
    Color ruvududoUltSpotlightColorFront = Color::CLEAR, ruvududoUltSpotlightColorBack = Color::CLEAR;
    Color unitDeathSparklesColor = Color::CLEAR;
    Color ruvududoSpawnColor = Color::CLEAR;
};

// Colours of a health or mana bar and of the particles that ride on it.
struct BarColors {
    Color bg;
    Color behindFill{1, 0, 0, 0.5f};   // the paler copy that follows later
    Color fill{1, 0, 0, 1};
    Color disabledColor{0.509434f, 0, 0, 1};
    Color fontStrokeColor = Color::CLEAR;
    Color shieldColor{1, 0.88f, 0, 1};
    ColorRange wiggleStartColor, wiggleColorOverLife;
    int wiggleMaxEmission = 0;
    ColorRange glowingStartColor, glowingColorOverLife;
    int glowingMaxEmission = 0;
};

// The last blow of a match, in slow motion and from near.
struct LastKOData {
    float slowMoTimeScale = 0.25f;
    float zoomInFactor = 0.75f;     // of the camera's first distance
    float zoomInTime = 0.2f;        // scaled seconds
    float zoomInPauseTime = 1.5f;   // real seconds
    float zoomOutTime = 0.2f;
    float losingTeamDeathDelay = 0.05f;   // between one troop and the next
};

// The end of a castle.
struct EngineDeathData {
    Vec3 explosionCenterOffset{0, 1, 0};
    Color colorOffsetStart{1, 0, 0, 0}, colorOffsetEnd{1, 0, 0, 0.5f};
    float explosionTime = 0.2f;         // seconds from one explosion to the next
    float explosionRandomness = 0.5f;   // to either side, in world units
};

// The flight of a star from a unit to its place in the HUD.
struct KOStarArgs {
    Vec2 spawnOffset{0};
    Gradient gradient;
    float offsetMin = 1, offsetMax = 1;         // how far the way bends
    float rotationMin = 90, rotationMax = 90;   // and where to, degrees
    Curve pathCurve;
    float pathTime = 1;
    float startDelay = 0;
    float popAmount = 0.4f, popTime = 0.3f;
};

// The score that the overlay shows after a knock-out. Times in seconds.
struct InGameScoreRecapSettings {
    float showTime = 1, hideTime = 0.7f;
    float waitBetweenShowing = 0.3f, waitBetweenHiding = 0.3f;
    float showingWaitTime = 2.3f;
    Color ourColor, ourOutlineColor = Color::BLACK;
    Color theirColor, theirOutlineColor = Color::BLACK;
    Color dashColor, dashOutlineColor = Color::BLACK;
};

struct UnitPrefab {
    UnitType unitType = UnitType::NotDefined;
    Ptr<Template> unitPrefab;
};

// How an attribute is shown.
struct GlobalAttributeProperties {
    Attrib attribute = Attrib::Health;
    std::string iconName;
    std::string nameLocToken;
};
