/*
 * Lists the values of the shared enums for KV_ENUM in the order in which the header declares them,
 * so a value added there needs adding here too.
 */
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eRarityType, Null, Common, Rare, Epic, Legendary, Heroic, COUNT)
KV_ENUM(eCurrencyType, None, SoftCurrency, HardCurrency, RealCurrency)
KV_ENUM(eRewardType, None, HardCurrency, SoftCurrency, Crown, SP, Skin, Chest, Card, Emote,
        RandomCardOfRarity, UNUSED_3, ProfileIcon, WildCardOfRarity, SeasonSPBoost)
KV_ENUM(ePlayerStatType, None, Arena2PlusWins, Arena3PlusWins, Crowns, Wins, CardUpgrades, Trophies, Xp,
        Arena1PlusWins, Arena4PlusWins, Arena5PlusWins, COUNT)
