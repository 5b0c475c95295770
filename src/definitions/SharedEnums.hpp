#pragma once

// Numbers that definitions, the player's records and screens share. They travel and are saved: add at the end.

enum class eRarityType { Null = -1, Common, Rare, Epic, Legendary, Heroic, COUNT };

enum class eCurrencyType { None = -1, SoftCurrency, HardCurrency, RealCurrency };

// With RandomCardOfRarity and WildCardOfRarity the rarity takes the place of the definition's id.
enum class eRewardType {
    None,
    HardCurrency,
    SoftCurrency,
    Crown,
    SP,
    Skin,
    Chest,
    Card,
    Emote,
    RandomCardOfRarity,
    UNUSED_3,
    ProfileIcon,
    WildCardOfRarity,
    SeasonSPBoost
};

enum class ePlayerStatType {
    None,
    Arena2PlusWins,
    Arena3PlusWins,
    Crowns,
    Wins,
    CardUpgrades,
    Trophies,
    Xp,
    Arena1PlusWins,
    Arena4PlusWins,
    Arena5PlusWins,
    COUNT
};
