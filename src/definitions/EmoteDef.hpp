/*
 * Declares the emotes and the file that lists them with the settings they share. An emote is known
 * by its id, from which its icon and texts are derived.
 */
#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/SharedEnums.hpp"

enum class eEmoteType { None, ThumbsUp, Laugh, Angry, Cry };

class EmoteDef : public KivDefinition {
public:
    eRarityType rarity = eRarityType::Common;
    int tier = 0;
    int cost = 0;
    eCurrencyType currency = eCurrencyType::SoftCurrency;
    eEmoteType emoteType = eEmoteType::None;

    // Emote 3 has "Icon_3", so changing an id changes the picture, too.
    std::string IconName() const { return "Icon_" + std::to_string(id); }
    static std::string Type();
    std::string Name() const;
    std::string Desc() const;

    std::vector<std::string> ErrorCheck() const override;
};

class EmoteDataFile : public KivJSONDefinitionFile<EmoteDataFile> {
public:
    std::vector<Ptr<EmoteDef>> emotes;
    float emoteDisplayLength = 0;   // seconds of a bubble, and until the same player may send the next
    int emoteSlots = 4;
};
