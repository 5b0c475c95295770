/*
 * Sorts card definitions in one of several orders and lays them out as rows of headers and cards.
 * SortUnitCards compares by the numbers from SortKey, then by the folded name, then by id, and
 * walks the sorted list once. Owned cards go straight into the rows, with a header from HeaderOf
 * wherever the group changes, while the others wait in a second list that is added at the end.
 */
#include "screens/team/CardSorting.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "engine/core/Utf8.hpp"

std::u32string AlphabeticalKey(std::string_view name) {
    constexpr std::u32string_view ACCENTED = U"àáâãäåæçèéêëìíîïñòóôõöøœßùúûüýÿё";
    constexpr std::u32string_view PLAIN = U"aaaaaaaceeeeiiiinooooooosuuuuyyе";
    static_assert(ACCENTED.size() == PLAIN.size());
    const std::string lower = LowerCase(name);
    std::u32string key;
    for (size_t at = 0; at < lower.size();) {
        const char32_t letter = Utf8::Next(lower, at);
        // Letters are swapped one for one by their index in the two tables, so Straße becomes
        // strase. The tables must stay equally long and in step.
        if (const size_t accent = ACCENTED.find(letter); accent != ACCENTED.npos)
            key += PLAIN[accent];
        else
            key += letter >= U'ァ' && letter <= U'ヶ' ? char32_t(letter - U'ァ' + U'ぁ') : letter;
    }
    return key;
}

static std::array<int, 5> SortKey(const CardDef& card, eCardSorting sorting) {
    const bool isOwned = PlayerManager::IsCardOwned(card.id);
    const int owned = isOwned ? -1 : int(card.CurrentReleaseState(UtcNow())), rarity = int(card.rarity);
    const auto arena = card.GetArenaUnlockDef();
    switch (sorting) {
    case eCardSorting::Mana: return {owned, card.manaCost, rarity};
    case eCardSorting::Rarity: return {rarity, owned, card.manaCost};
    // The level is negated so that the highest comes first: level 9 gives -9 and stands before
    // level 3 with -3.
    case eCardSorting::Level: return {owned, -PlayerManager::GetCardLevel(card.id), rarity, card.manaCost};
    case eCardSorting::Arena:
        return {arena ? arena->tierNumber : card.arenaUnlockId, owned, rarity, card.manaCost};
    case eCardSorting::Archetype: return {int(card.archetype), owned, rarity, card.manaCost};
    // In the order by name, mystery cards that are not owned get 1 and sink below the rest, which
    // share 0 and leave the decision to the name.
    default: return {!isOwned && card.IsMystery(UtcNow())};
    }
}

// Without a name in an order that has no groups.
static GridItem_t HeaderOf(const CardDef& card, eCardSorting sorting) {
    if (sorting == eCardSorting::Rarity) return {.SplitName = LocalizedName(card.rarity)};
    if (sorting == eCardSorting::Archetype)
        return {.SplitName = LocalizedName(card.archetype), .SplitIcon = GetIcon(card.archetype)};
    if (sorting != eCardSorting::Arena) return {};
    const auto arena = card.GetArenaUnlockDef();
    // Falls back on the same id as SortKey does, so cards without an arena definition still stand
    // together under one header.
    return {.SplitName = arena ? arena->Name() : "Arena_" + std::to_string(card.arenaUnlockId)};
}

std::vector<GridItem_t> SortUnitCards(std::vector<Ptr<CardDef>> cards, eCardSorting sorting,
                                      bool withEquipped) {
    // The id settles what is still a tie, so cards with equal keys keep the same places from one
    // call to the next.
    std::ranges::sort(cards, {}, [&](const Ptr<CardDef>& card) {
        return std::tuple(SortKey(*card, sorting),
                          AlphabeticalKey(sorting == eCardSorting::Name ? card->Name() : ""), card->id);
    });
    std::vector<GridItem_t> rows, notOwned;
    std::string group;
    for (const auto& card : cards) {
        if (!PlayerManager::IsCardOwned(card->id)) {
            notOwned.push_back({card});
        } else if (withEquipped || !PlayerManager::IsCardEquipped(*card)) {
            const GridItem_t header = HeaderOf(*card, sorting);
            // An order without groups gives an empty name, which equals the initial group, so no
            // header appears. Cards left out never reach this point, so no header stands over an
            // empty group.
            if (std::exchange(group, header.SplitName) != header.SplitName) rows.push_back(header);
            rows.push_back({card});
        }
    }
    if (!notOwned.empty()) rows.push_back({.SplitName = KivLoc::GetText("ui_team_not_owned")});
    rows.insert(rows.end(), notOwned.begin(), notOwned.end());
    return rows;
}
