/*
 * Holds the records for computer opponents: who they are, the decks they play, the values that
 * vary by streak or level, and their decisions and emotes. Records refer to each other by integer
 * id and not by pointer, from opponent to deck and from deck to cards. A wrong id therefore still
 * compiles, and it is left to the ErrorCheck methods to find it.
 */
#pragma once
#include "definitions/ComputerOpponentRecords.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"

// The two files about computer opponents. The build checks and packs them with the others; the game loads neither.

enum class eAIPlayStyleType { None, Offensive, Defensive, COUNT };
enum class EmoteEventType { Damaged, MatchStart, Died, OpponentDied, UsedAbility, SpawnedCard, SpawnedSpell };

class AIDef : public KivDefinition {
public:
    std::string name;
    int trainingMatchNumber = 0;
    int collectionLevel = 0;
    // Id of an entry in AIDataFile::aiDecks; an enabled opponent needs one that is there.
    int aiDeckId = 0;
    int deckLevel = 0;
    eAIPlayStyleType playStyle = eAIPlayStyleType::None;
    int styleFactor = 0;
};

struct AIDeckSkinDef {
    int id = 0;
};

class AIDeckDef : public KivDefinition {
public:
    bool canBeRandomlySelected = false;
    int profileIcon = 0;
    int trophiesRequired = 0;
    // The first has to be a card of type Hero, the second one of type Engine.
    int heroCardId = 0, engineCardId = 0;
    // Each has to be a troop or a spell. The default of 0 is checked like any other id, so no
    // place counts as optional.
    int card1Id = 0, card2Id = 0, card3Id = 0, card4Id = 0, card5Id = 0, card6Id = 0;
    int skinChance = 0;   // that one of the choices is worn
    // A new deck starts with three entries of id 0, not with an empty list.
    std::vector<AIDeckSkinDef> skinsChoices = std::vector<AIDeckSkinDef>(3);

    std::vector<std::string> ErrorCheck() const override;
};

// What changes with the player's streak.
struct AIOverrideValues {
    // Key of the record: no two entries of overrideMatchValues may share it.
    int streakNumber = 0;
    int intelligenceOffset = 0;
    eAIPlayStyleType playStyle = eAIPlayStyleType::None;
    float styleFactorOffset = 0;
    int heroLevelOffset = 0, cardLevelOffset = 0;
};

struct AILevelValues {
    int levelMin = 0, levelMax = 0;
    int collectionLevelMin = 0, collectionLevelMax = 0;
    float variance = 0;
};

class AIDataFile : public KivJSONDefinitionFile<AIDataFile> {
public:
    std::vector<Ptr<AIDef>> aiDefs;
    std::vector<Ptr<AIDeckDef>> aiDecks;
    std::vector<AIOverrideValues> overrideMatchValues;
    // Five entries exist from the start, whereas the pointers below begin empty and must be tested
    // or filled before use.
    std::vector<AILevelValues> cardValues = std::vector<AILevelValues>(5);
    Ptr<AILevelValues> playerLevel, trophies, intelligence;
    int minCollectionLevel = 0, maxCollectionLevel = 0;

    std::vector<std::string> ErrorCheck() const override;
};

// Decisions that heroes include by its id.
class CommonAIData : public KivDefinition {
public:
    std::vector<DecisionAction> actions;
};

class EmoteAIData : public KivDefinition {
public:
    // Damaged is the first enumerator as well as the default, so a record left unfilled looks like
    // one for that event.
    EmoteEventType eventType = EmoteEventType::Damaged;
    // Ids of EmoteDef entries, which ErrorCheck looks up one by one.
    std::vector<int> emotes;   // one of them may be sent then

    std::vector<std::string> ErrorCheck() const override;
};

class AIActionDataFile : public KivJSONDefinitionFile<AIActionDataFile> {
public:
    std::vector<Ptr<CommonAIData>> commonActions;
    std::vector<Ptr<EmoteAIData>> emoteData;

    std::vector<std::string> ErrorCheck() const override;
};
