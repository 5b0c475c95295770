#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"

enum class eSoundFXType;
enum class eSpawnType;

// What abilities and spells leave in the arena.
class PropDef : public KivDefinition {
public:
    bool dieOnCollide = false;
    float lifetime = -1;       // seconds; -1: until the server removes it
    float tickInterval = -1;   // seconds; nothing ticks
    std::string luaScript;     // nobody runs it: props only show what an ability does
    eSoundFXType onSpawnSFX{};
    eSoundFXType onDeathSFX{};
    eSoundFXType loopSFX{};
    eSpawnType prefabEffect{};

    std::vector<std::string> ErrorCheck() const override;
};

class PropDataFile : public KivJSONDefinitionFile<PropDataFile> {
public:
    std::vector<Ptr<PropDef>> props;
};
