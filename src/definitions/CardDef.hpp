#pragma once
#include "definitions/SharedEnums.hpp"
#include "definitions/TimedReleaseDef.hpp"

class ArenaDef;
class Atlas;
class CardDef;

enum class eCardType { None, Hero, Troop, Engine, Spell, COUNT };
enum class eFactionName {
    None,
    Knights,
    Nobles,
    Outsiders,
    Outlaws,
    Mek,
    Trooper,
    Windy,
    Hollow,
    Hunters,
    COUNT
};
enum class eCardArchetype { None, Attack, Tank, Ranged, Spell, Support, VsEngine, VsHero, COUNT };

// From common to heroic, and the cheaper before the dearer.
struct CardDefRarityComparer {
    static int Compare(const CardDef& x, const CardDef& y);   // negative when x comes first
    bool operator()(const Ptr<CardDef>& x, const Ptr<CardDef>& y) const { return Compare(*x, *y) < 0; }
};

// What players collect, improve and put into decks. It plays a hero, a castle, a troop or a spell.
class CardDef : public TimedReleaseDef {
public:
    static constexpr const char* MYSTERY_SPRITE_NAME = "Icon_ComingSoon";   // in place of a mystery's icon
    static constexpr CardDefRarityComparer RarityComparer{};

    std::string cardName;   // of its object in scenes that show the card
    eCardType cardType = eCardType::None;
    int typeDefId = 0;   // what it plays: the id of a hero, troop, engine or spell
    eRarityType rarity = eRarityType::Common;
    int arenaUnlockId = 0;   // id of the arena where it is found
    int manaCost = 0;
    float castTime = 0;   // seconds between the tap and the summoning
    eFactionName faction = eFactionName::None;
    eCardArchetype archetype = eCardArchetype::None;
    bool inRandomChests = false;
    bool appearsInDailySection = false;
    int tipCount = 0;

    bool IsHeroCard() const { return cardType == eCardType::Hero; }
    bool IsTroopCard() const { return cardType == eCardType::Troop; }
    bool IsSpellCard() const { return cardType == eCardType::Spell; }

    std::string GetNameToken() const { return "card_name_" + std::to_string(id); }
    std::string GetDescToken() const { return "card_desc_" + std::to_string(id); }
    std::string IconName() const { return "Icon_" + std::to_string(id); }
    Ptr<::Atlas> Atlas() const;        // of that icon: emotes have the same names
    const std::string& Name() const;   // of the current language
    const std::string& Desc() const;

    Ptr<ArenaDef> GetArenaUnlockDef() const;
    std::string GetFoundInString() const;   // the arena and its tier
    // What it costs now: a spell that repeats the card before pays for that troop as well.
    int GetFullManaCost(int manaOfLastTroopCard) const;

    // Every card of that type, enabled or not. The list is made anew whenever definitions were loaded.
    static const std::vector<Ptr<CardDef>>& GetCardsOfType(eCardType type);
    static void InitCache();

    bool NotifyLOC() const override { return true; }
    void OnLOCChanged() override;
    std::vector<std::string> ErrorCheck() const override;

private:
    mutable std::string name, desc;   // looked up once per language
};

// Tokens and sprites of the values that card screens show.
std::string GetNameToken(eCardArchetype archetype);
std::string GetDescToken(eCardArchetype archetype);
std::string GetIcon(eCardArchetype archetype);
std::string GetSmallIcon(eCardArchetype archetype);
std::string GetWildcardIcon(eRarityType rarity);
std::string LocalizedName(eCardArchetype archetype);
std::string LocalizedName(eRarityType rarity);
std::string LocalizedName(eCardType type);
std::string LocalizedName(eFactionName faction);
