#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitDef.hpp"

// The castle of a side.
class EngineDef : public UnitDef {
public:
    static constexpr int DEFAULT_ENGINE_CARD_ID = 43;   // in decks that bring none

    std::string iconName;

    UnitType GetUnitType() const override { return UnitType::Engine; }
    std::string Name() const;
};

// How a castle looks from some health downwards.
struct EngineDamageStates {
    float healthPercent = 0;
    std::string skinName;
    eScreenShake onEnterScreenShake = eScreenShake::None;
};

class EngineDataFile : public KivJSONDefinitionFile<EngineDataFile> {
public:
    UnitSizeDef sizeDef{1, 0.5f, {1, 1, 1}};
    std::vector<EngineDamageStates> damageStates;   // the healthiest first
    std::vector<Ptr<EngineDef>> engines;

    void OnEnabled() override;
};
