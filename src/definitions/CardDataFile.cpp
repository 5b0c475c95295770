/*
 * Finds a card by its type and typeDefId through a map that OnEnabled fills, and reports cards
 * that share such a pair.
 */
#include "definitions/CardDataFile.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(CardDataFile, void, cardDefs)

void CardDataFile::OnEnabled() {
    RebuildDefs();
    for (const auto& card : cardDefs) {
        // try_emplace keeps the first card of a pair, so ErrorCheck meets a different card when it
        // looks up a later one.
        byTypeDefId.try_emplace({card->cardType, card->typeDefId}, card);
        card->SetReleaseTimes();
    }
}

Ptr<CardDef> CardDataFile::GetCardDefOfTypeAndTypeDefId(eCardType type, int typeDefId) const {
    return ValueOrDefault(byTypeDefId, {type, typeDefId});
}

std::vector<std::string> CardDataFile::ErrorCheck() const {
    DefinitionProblems problems;
    for (const auto& card : cardDefs) {
        const auto first = GetCardDefOfTypeAndTypeDefId(card->cardType, card->typeDefId);
        problems.Unless(first == card, "cards {0} and {1} play the same {2}", first->id, card->id,
                        card->cardType);
    }
    return problems.found;
}
