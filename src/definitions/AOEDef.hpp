#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"

// The area that an ability hits.
class AOEDef : public KivDefinition {
public:
    float pureRadius = 0;       // of full effect
    float fallOffRadius = 0;    // wider by this, the effect grows weaker
    float fallOffPercent = 0;   // what is left of it at the outer edge; 1 is all
    bool binary = false;        // targets are in or out

    std::vector<std::string> ErrorCheck() const override;
};

class AOEDataFile : public KivJSONDefinitionFile<AOEDataFile> {
public:
    std::vector<Ptr<AOEDef>> aoes;
};
