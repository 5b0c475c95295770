/*
 * Lists the fields of the records about computer opponents and checks the ids that tie them
 * together. Each ErrorCheck gathers its findings in a DefinitionProblems and returns the whole
 * list, so one run can report several. The checks of the two files cover what a single entry
 * cannot see, such as a repeated streak or a deck missing from the list beside it. Cards, emotes
 * and heroes come from definitions outside these files.
 */
#include "definitions/AIDataFile.hpp"
#include "core/SequenceExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eAIPlayStyleType, None, Offensive, Defensive, COUNT)
KV_ENUM(EmoteEventType, Damaged, MatchStart, Died, OpponentDied, UsedAbility, SpawnedCard, SpawnedSpell)
KV_RECORD(AIDef, KivDefinition, name, trainingMatchNumber, collectionLevel, aiDeckId, deckLevel, playStyle,
          styleFactor)
KV_RECORD(AIDeckSkinDef, void, id)
KV_RECORD(AIDeckDef, KivDefinition, canBeRandomlySelected, profileIcon, trophiesRequired, heroCardId,
          engineCardId, card1Id, card2Id, card3Id, card4Id, card5Id, card6Id, skinChance, skinsChoices)
KV_RECORD(AIOverrideValues, void, streakNumber, intelligenceOffset, playStyle, styleFactorOffset,
          heroLevelOffset, cardLevelOffset)
KV_RECORD(AILevelValues, void, levelMin, levelMax, collectionLevelMin, collectionLevelMax, variance)
KV_RECORD(AIDataFile, void, aiDefs, aiDecks, overrideMatchValues, cardValues, playerLevel, trophies,
          intelligence, minCollectionLevel, maxCollectionLevel)
KV_RECORD(CommonAIData, KivDefinition, actions)
KV_RECORD(EmoteAIData, KivDefinition, eventType, emotes)
KV_RECORD(AIActionDataFile, void, commonActions, emoteData)

std::vector<std::string> AIDataFile::ErrorCheck() const {
    DefinitionProblems problems;
    // The loop only meets streaks that occur more than once, so being in its body is already the
    // problem and the condition is a plain false.
    for (const auto& [values, places] :
         GetDuplicates(overrideMatchValues, std::mem_fn(&AIOverrideValues::streakNumber)))
        problems.Unless(false, "overrideMatchValues has the streak {0} more than once", values.streakNumber);
    // A disabled opponent may name a missing deck. For the others it is enough that the deck is in
    // this file; whether the deck is enabled is not asked.
    for (const auto& opponent : aiDefs)
        problems.Unless(!opponent->enabled || std::ranges::count(aiDecks, opponent->aiDeckId, &AIDeckDef::id),
                        "{0} plays the deck {1}, which there is not", opponent->name, opponent->aiDeckId);
    return problems.found;
}

std::vector<std::string> AIDeckDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessCard(heroCardId, "heroCardId", {eCardType::Hero});
    problems.UnlessCard(engineCardId, "engineCardId", {eCardType::Engine});
    // Troops and spells may fill the six places in any mix. The six are not compared with one
    // another, so a repeated card is not reported.
    for (const int cardId : {card1Id, card2Id, card3Id, card4Id, card5Id, card6Id})
        problems.UnlessCard(cardId, "a card", {eCardType::Troop, eCardType::Spell});
    return problems.found;
}

std::vector<std::string> EmoteAIData::ErrorCheck() const {
    DefinitionProblems problems;
    // An empty list passes.
    for (const int emote : emotes) problems.UnlessThere<EmoteDef>(emote, "emotes");
    return problems.found;
}

std::vector<std::string> AIActionDataFile::ErrorCheck() const {
    DefinitionProblems problems;
    // This goes from the heroes to the actions, so a missing id is reported once for each mention
    // by a hero, and an action that no hero includes goes unreported. The text names the hero
    // because the wrong id may stand in the hero's definition.
    for (const auto& hero : KivDefinition::GetDefs<RuvududoDef>())
        for (const int action : hero->commonActions)
            problems.Unless(std::ranges::count(commonActions, action, &CommonAIData::id) > 0,
                            "hero {0} includes the decisions {1}, which there are not", hero->id, action);
    return problems.found;
}
