#pragma once
#include "engine/core/Ptr.hpp"
#include <string>
#include <vector>

class CardDef;

enum class eCardSorting { Mana, Rarity, Level, Arena, Archetype, Name, Count };   // in the tokens as a number

struct GridItem_t {
    Ptr<CardDef> Card;   // none: a header
    std::string SplitName, SplitIcon;
};

// Compares as dictionaries do: capitals, accents and the kind of kana make no difference.
std::u32string AlphabeticalKey(std::string_view name);

// The rows of the collection: the player's cards under the headers of that order, then those that are still to be found.
std::vector<GridItem_t> SortUnitCards(std::vector<Ptr<CardDef>> cards, eCardSorting sorting,
                                      bool withEquipped);
