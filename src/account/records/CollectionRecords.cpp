/*
 * Registers the records of what a player owns and computes values from them: level progress, deck
 * links, slot order and chest prices. The methods look up definitions by id and read PlayerManager
 * and DefManager, so their results depend on that shared state. A definition that is not found
 * counts as the highest level for a card and as no waiting time for a chest.
 */
#include "account/records/CollectionRecords.hpp"
#include "account/PlayerManager.hpp"
#include "app/DeepLink.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Record.hpp"
#include "hub/App.hpp"

KV_RECORD(CardInst, void, cardDefId, level, progress, timesUsed)
KV_RECORD(WildcardInst, void, rarity, amount)
KV_RECORD(TeamInst, void, teamIndex, ruvududoCardDefId, ruvududoCardInst, engineCardDefId,
          equippedCardsDefIds, equippedCardInsts)
KV_RECORD(CardSkinEquip, void, cardDefId, skinDefId)
KV_RECORD(SkinInst, void, defId)
KV_RECORD(EmoteInst, void, defId, slot)
KV_RECORD(SettingsInst, void, settingId, selectedIndex)
KV_RECORD(ChestInst, void, id, chestDefId, tier, progress, goal)
KV_RECORD(PlayerStat, void, stat, value, changed)
KV_ENUM(eSecretType, None, StarBurster, DummyBeater, ClickedAbout, YouOnTheNews, Famous, ChangeName,
        ShareDeck, AllSpells, DragonDrop, FreeGifts, ProfileIcon, MasterOfUnlocking, CrackEgg, FindSecrets,
        BeatFriend, Count)
KV_ENUM(eSecretState, NotSeen, SeenNotCollected, SeenAndCollected)
KV_RECORD(SecretInst, void, Type, State)

Ptr<CardDef> CardInst::Def() const { return KivDefinition::LookupDefinition<CardDef>(cardDefId); }

// Returns true when there is no further level. Otherwise cardsLeft is what remains after paying
// for the next one, wildcards included: 12 cards and 5 wildcards against a step of 20 give -3,
// three short; with 10 wildcards it is 2.
bool CardInst::MaxLevel(int& cardsLeft) const {
    cardsLeft = 0;
    const auto def = Def();
    const auto step = def ? PlayerManager::GetNextLevel(level, def->rarity) : nullptr;
    if (!step) return true;
    cardsLeft = progress + PlayerManager::GetWildcardCount(def->rarity) - step->amount;
    return false;
}

bool CardInst::NextLevelIsMax() const {
    const auto def = Def();
    // Asks for the step after the next one: a card at level 9 is looked up with 10.
    return !def || !PlayerManager::GetNextLevel(level + 1, def->rarity);
}

int CardInst::GetEquippedSkinId() const { return PlayerManager::GetEquippedSkinId(cardDefId); }

std::string TeamInst::DeckURI() const {
    auto slots = equippedCardsDefIds;
    // Pads with EMPTY_SLOT or cuts, so the link has DECK_SLOTS entries between the two single ids.
    // Cards 11 and 12 behind id 5 begin "5;11;12;", and the engine id ends the text without a
    // semicolon.
    slots.resize(PlayerManager::DECK_SLOTS, PlayerManager::EMPTY_SLOT);
    std::string deck = Formatted("{0};", ruvududoCardDefId);
    for (const int id : slots) deck += Formatted("{0};", id);
    deck += std::to_string(engineCardDefId);
    return App::GetDeepLinkUrl("copydeck.php", eDeepLinkType::Deck,
                               Formatted("deck={0}&name={1}", deck, PlayerManager::Name()),
                               "deck=" + Cipher::ToBase64(Bytes(deck.begin(), deck.end())));
}

// Moves shared cards to where the other team has them and keeps this team's cards. For example, 1,
// 2, 3 against 3, 1, 4 becomes 3, 2, 1 after the first swap and 3, 1, 2 after the second; 4 is not
// found.
std::vector<int> TeamInst::LinedUpWith(const TeamInst& other) const {
    std::vector<int> slots = equippedCardsDefIds;
    slots.resize(SLOTS, -1);
    for (size_t i = 0; i < std::min(SLOTS, other.equippedCardsDefIds.size()); ++i) {
        const auto same = std::ranges::find(slots, other.equippedCardsDefIds[i]);
        // Empty slots are -1. Without the second test, an empty slot of the other team would match
        // one here and pull a card out of place.
        if (same != slots.end() && *same != -1) std::swap(*same, slots[i]);
    }
    return slots;
}

bool TeamInst::HasTeamFighterSelected(int id) const { return Contains(equippedCardsDefIds, id); }

Ptr<EmoteDef> EmoteInst::Def() const { return KivDefinition::LookupDefinition<EmoteDef>(defId); }

Ptr<ChestDef> ChestInst::Def() const { return KivDefinition::LookupDefinition<ChestDef>(chestDefId); }

int ChestInst::CostToFill() const {
    // Rounds up: 7 missing crowns at 0.5 gems cost 4. A full chest never reads chestDataFile; for
    // one that is not full, the file must be loaded.
    return IsFull() ? 0 : int(std::ceil(float(goal - progress) * DefManager::chestDataFile->gemCostPerCrown));
}

int ChestInst::UnlockTimeSeconds() const {
    const auto def = Def();
    return def ? def->openTime : 0;
}

int ChestInst::OpenImmediatelyGemCost() const {
    if (!DefManager::chestDataFile) return 1;
    // Never below 1: 10 seconds at 0.25 give 2.5, hence 3, while a chest without a definition has
    // 0 seconds and still costs 1.
    return std::max(
        1, int(std::ceil(DefManager::chestDataFile->hardCurrencySpeedUpCost * float(UnlockTimeSeconds()))));
}
