#pragma once
#include "definitions/CardDef.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"
#include <map>

class CardDataFile : public KivJSONDefinitionFile<CardDataFile> {
public:
    std::vector<Ptr<CardDef>> cardDefs;

    void OnEnabled() override;
    // The card that plays that hero, troop, engine or spell.
    Ptr<CardDef> GetCardDefOfTypeAndTypeDefId(eCardType type, int typeDefId) const;
    std::vector<std::string> ErrorCheck() const override;

private:
    std::map<std::pair<eCardType, int>, Ptr<CardDef>> byTypeDefId;
};
