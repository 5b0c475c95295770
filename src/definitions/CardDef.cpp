/*
 * Gives cards their texts, pictures, costs and order, and checks their definitions. Names and
 * descriptions are looked up when first asked for and kept in the card until the language changes.
 * InitCache sorts all cards into one static list per type, which GetCardsOfType then returns by
 * reference. What a card plays is found by cardType and typeDefId together. The free functions at
 * the end build text tokens and sprite names from enum values.
 */
#include "definitions/CardDef.hpp"
#include "content/KivLoc.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/MatchIds.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Atlas.hpp"
#include "tuning/GameDef.hpp"

KV_ENUM(eCardType, None, Hero, Troop, Engine, Spell, COUNT)
KV_ENUM(eFactionName, None, Knights, Nobles, Outsiders, Outlaws, Mek, Trooper, Windy, Hollow, Hunters, COUNT)
KV_ENUM(eCardArchetype, None, Attack, Tank, Ranged, Spell, Support, VsEngine, VsHero, COUNT)
KV_RECORD(CardDef, TimedReleaseDef, cardName, cardType, typeDefId, rarity, arenaUnlockId, manaCost, castTime,
          faction, archetype, inRandomChests, appearsInDailySection, tipCount)

static std::array<std::vector<Ptr<CardDef>>, size_t(eCardType::COUNT)> cardsByType;

const std::string& CardDef::Name() const {
    // An empty string means not looked up yet. The returned reference is to the card's own field,
    // so OnLOCChanged empties what a caller still holds.
    if (name.empty()) name = KivLoc::GetText(GetNameToken());
    return name;
}

const std::string& CardDef::Desc() const {
    if (desc.empty()) desc = KivLoc::GetText(GetDescToken());
    return desc;
}

void CardDef::OnLOCChanged() {
    name.clear();
    desc.clear();
}

Ptr<Atlas> CardDef::Atlas() const {
    // Relies on the order of eCardType, where Hero, Troop, Engine and Spell stand side by side.
    // None and COUNT fall to the UI atlas.
    const bool hasPicture = cardType >= eCardType::Hero && cardType <= eCardType::Spell;
    return hasPicture ? GameDefinition().troopAtlas : GameDefinition().uiAtlas;
}

Ptr<ArenaDef> CardDef::GetArenaUnlockDef() const { return LookupDefinition<ArenaDef>(arenaUnlockId); }

std::string CardDef::GetFoundInString() const {
    const auto arena = GetArenaUnlockDef();
    if (!arena) return "";
    // The tier is a text of its own, built first and then put into the sentence about the arena.
    // An unknown arena gives an empty string.
    const std::string tier = TextWith("tier_number", "{NUMBER}", std::to_string(arena->tierNumber));
    return Replaced(TextWith("ui_found_in", "{ARENANAME}", arena->Name()), "{TIER}", tier);
}

int CardDef::GetFullManaCost(int manaOfLastTroopCard) const {
    const auto spell = IsSpellCard() ? LookupDefinition<SpellDef>(typeDefId) : nullptr;
    // Such a spell with a manaCost of 1 after a troop of 4 costs 5. Other cards ignore
    // manaOfLastTroopCard.
    return spell && spell->availabilityBasedOnPrevCard ? manaCost + manaOfLastTroopCard : manaCost;
}

const std::vector<Ptr<CardDef>>& CardDef::GetCardsOfType(eCardType type) {
    // Empty until InitCache has run. A type outside the enum's range makes at() throw
    // std::out_of_range.
    return cardsByType.at(size_t(type));
}

void CardDef::InitCache() {
    // The lists are static and outlive a load, so without this they would keep cards of the
    // previous definitions.
    for (auto& cards : cardsByType) cards.clear();
    for (const auto& card : GetDefs<CardDef>()) {
        // The cast makes a negative type a huge number, so one comparison keeps out both ends.
        if (size_t(card->cardType) < cardsByType.size()) cardsByType[size_t(card->cardType)].push_back(card);
    }
}

int CardDefRarityComparer::Compare(const CardDef& x, const CardDef& y) {
    // Rarity decides first, and mana only between equals: costs of 3 and 5 give -2, so the cheaper
    // card comes first. Cards equal in both give 0.
    return x.rarity == y.rarity ? x.manaCost - y.manaCost : int(x.rarity) - int(y.rarity);
}

std::vector<std::string> CardDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Add(TimedReleaseDef::ErrorCheck());
    if (IsTroopCard() || IsSpellCard()) problems.Add(CheckMatchId(id, 1, 254));   // 0: none was played yet
    // Null and COUNT are both refused, so only values strictly between them pass.
    problems.Unless(rarity > eRarityType::Null && rarity < eRarityType::COUNT, "it has no rarity");
    problems.UnlessThere<ArenaDef>(arenaUnlockId, "arenaUnlockId");
    problems.Unless(manaCost >= 0 && manaCost <= 15, "it costs {0} mana, not 0 to 15", manaCost);
    problems.Unless(cardType != eCardType::Engine || !inRandomChests,
                    "chests hold it, but no page shows castles");
    // The same typeDefId can occur in several kinds of definition, so the type chooses which one
    // has to hold it.
    switch (cardType) {
    case eCardType::Hero: problems.UnlessEnabled<RuvududoDef>(typeDefId, "typeDefId"); break;
    case eCardType::Troop: problems.UnlessEnabled<TeamFighterDef>(typeDefId, "typeDefId"); break;
    case eCardType::Engine: problems.UnlessEnabled<EngineDef>(typeDefId, "typeDefId"); break;
    case eCardType::Spell: problems.UnlessEnabled<SpellDef>(typeDefId, "typeDefId"); break;
    default: problems.Unless(false, "it has no type");
    }
    return problems.found;
}

std::string GetNameToken(eCardArchetype archetype) {
    // Tokens carry the number of the enumerator: Attack gives ui_card_archetype_1. Inserting a
    // value before others shifts their numbers, and with them the texts they find.
    return "ui_card_archetype_" + std::to_string(int(archetype));
}
std::string GetDescToken(eCardArchetype archetype) {
    return "ui_card_archetype_desc_" + std::to_string(int(archetype));
}
std::string GetIcon(eCardArchetype archetype) { return Formatted("Icon_Archetype_{0}", archetype); }
std::string GetSmallIcon(eCardArchetype archetype) { return Formatted("Icon_Archetype_Sm_{0}", archetype); }
std::string GetWildcardIcon(eRarityType rarity) {
    return "Icon_Reward_WildCard_" + std::to_string(int(rarity));
}
std::string LocalizedName(eCardArchetype archetype) { return KivLoc::GetText(GetNameToken(archetype)); }
std::string LocalizedName(eRarityType rarity) {
    return KivLoc::GetText("ui_rarity_" + std::to_string(int(rarity)));
}
std::string LocalizedName(eCardType type) {
    // Numbered in the same way, so Hero reads card_type_1.
    return KivLoc::GetText("card_type_" + std::to_string(int(type)));
}
std::string LocalizedName(eFactionName faction) {
    return KivLoc::GetText("faction_name_" + std::to_string(int(faction)));
}
