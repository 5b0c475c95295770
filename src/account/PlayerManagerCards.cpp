/*
 * Answers questions about cards, decks, skins, settings and progress by joining the player's
 * records with the game's definitions. A card id leads to a CardInst, which holds the player's
 * level and progress, and to a CardDef, whose typeDefId leads to the hero or troop with the
 * attributes. Deck questions start from CurrentTeam, and most of them need a deck to be there.
 * Where a record or definition is missing, the answers are mostly zero, null or a default. Nearly
 * everything here only reads; GetQuestInst and SetNotifCategoryDisabled also change state.
 */
#include "account/CrownEnergy.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/KivLocalNotifDef.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/QuestDataFile.hpp"
#include "definitions/QuestDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/SettingType.hpp"
#include "definitions/SettingsDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "tutorial/TutorialManager.hpp"

constexpr const char* ICON_OF_UNKNOWN_PICTURES = "Icon_21";

static Ptr<CardDef> CardOf(int id) { return KivDefinition::LookupDefinition<CardDef>(id); }

// The arena of a definition file; what it opens stays closed without the file.
template <class File> static int TierOf(const Ptr<File>& file, int File::*tier) {
    // With the largest int as tier, a test such as HighestArenaTier() >= SeasonsTier() fails for
    // every real arena.
    return file ? (*file).*tier : std::numeric_limits<int>::max();
}
int PlayerManager::SeasonsTier() {
    return TierOf(DefManager::seasonsDataFile, &SeasonsDataFile::unlockedAtArenaTier);
}
int PlayerManager::SocialTier() {
    return TierOf(DefManager::globalGameDefs, &GlobalGameDefs::friendUnlocksAtTier);
}
int PlayerManager::QuestsTier() {
    return TierOf(DefManager::questDataFile, &QuestDataFile::questUnlockArenaTier);
}

// False without the stat, even if no wins were required, and false without the global definitions.
bool PlayerManager::CanShowBountys() {
    const auto wins = GetPlayerStat(ePlayerStatType::Arena1PlusWins);
    const auto& rules = DefManager::globalGameDefs;
    return wins && rules && wins->value >= rules->dailyCrownsDef.requiredArea1Wins;
}

// Before login both numbers are 0, and IsMaxed is then true because 0 >= 0.
CrownProgress PlayerManager::GetCrownProgress() {
    return {CrownEnergy(), playerData ? MostCrowns(*playerData) : 0};
}

int PlayerManager::GetCardLevel(int cardId) {
    const auto card = cards.GetInst(cardId);
    return card ? card->level : 0;
}

// The wrapper finds cards by cardDefId only, so this goes through the whole list. The type has to
// match too, because typeDefId is looked up among different definitions for heroes and troops.
Ptr<CardInst> PlayerManager::GetCardInstOfType(eCardType type, int typeDefId) {
    for (const auto& card : cards.GetList()) {
        const auto def = card->Def();
        if (def && def->cardType == type && def->typeDefId == typeDefId) return card;
    }
    return nullptr;
}

// The hero has a field of its own in the team; other cards are searched among the slots.
bool PlayerManager::IsCardEquipped(const CardDef& card) {
    const auto team = CurrentTeam();
    if (!team) return false;
    return card.IsHeroCard() ? team->ruvududoCardDefId == card.id : team->HasTeamFighterSelected(card.id);
}

Ptr<UnitLevelRarityProgression> PlayerManager::GetNextLevel(int level, eRarityType rarity) {
    const auto& levels = DefManager::unitProgressionFile;
    return levels ? levels->GetProgressionForLevelAndRarity(level, rarity) : nullptr;
}

// With progress 7, 5 wildcards and a next level that needs 10, checkWildcards gives 12 of 10 and
// canUpgrade; without it the result is 7 of 10 and no upgrade. For a card the player doesn't own,
// only isEquipped is filled in.
CardInfo_t PlayerManager::GetCardInfo(const CardDef& card, bool checkWildcards) {
    CardInfo_t info{.isEquipped = IsCardEquipped(card)};
    const auto held = cards.GetInst(card.id);
    if (!held) return info;
    info.isOwned = true;
    info.isNew = persistentDeviceData->IsCardNew(card.id);
    info.level = held->level;
    info.curLvProgress = held->progress + (checkWildcards ? GetWildcardCount(card.rarity) : 0);
    const auto next = GetNextLevel(held->level, card.rarity);
    // No next level means the card is maxed. nextLvProgress then stays 0, so don't divide by it.
    info.isMaxed = !next;
    if (!next) return info;
    info.nextLvProgress = next->amount;
    info.canUpgrade = info.curLvProgress >= next->amount;
    return info;
}

Ptr<CardInst> PlayerManager::GetUpgradableCardForCurrentTeam(bool checkWildcards) {
    const auto team = CurrentTeam();
    // A copy, because the hero is added to it; with a reference the hero would end up in a slot of
    // the deck. Being last, the hero is offered only when no other card qualifies.
    auto candidates = team->equippedCardsDefIds;
    candidates.push_back(team->ruvududoCardDefId);
    for (const int id : candidates) {
        const auto card = cards.GetInst(id);
        const auto def = CardOf(id);
        if (!card || !def || !GetCardInfo(*def, checkWildcards).canUpgrade) continue;
        // GetNextLevel can't be null here: canUpgrade is only set when there is a next level.
        if (CanAffordSoftCurrencyCost(GetNextLevel(card->level, def->rarity)->cost)) return card;
    }
    return nullptr;
}

int PlayerManager::GetWildcardCount(eRarityType rarity) {
    const auto held = wildcards.GetInst(rarity);
    return held ? held->amount : 0;
}

// Null when no team has the chosen index. IsCardEquipped checks for that, while the hero and deck
// questions below use the result directly.
Ptr<TeamInst> PlayerManager::CurrentTeam() { return teams.GetInst(playerData->teamId); }

Ptr<CardInst> PlayerManager::CurrentRuvududoCardInst() {
    return cards.GetInst(CurrentTeam()->ruvududoCardDefId);
}

Ptr<CardDef> PlayerManager::CurrentRuvududoCardDef() { return CardOf(CurrentTeam()->ruvududoCardDefId); }

Ptr<RuvududoDef> PlayerManager::CurrentRuvududoDef() {
    const auto card = CurrentRuvududoCardDef();
    return card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
}

// Needs both the held card, for its level, and its definition, for the unit's id. A hero the
// player doesn't own gives 0.
float PlayerManager::GetCurrentRuvududoAttribVal(Attrib attribute) {
    const auto held = CurrentRuvududoCardInst();
    const auto card = CurrentRuvududoCardDef();
    return held && card ? GetRuvududoAttribVal(attribute, card->typeDefId, held->level) : 0;
}

// The level plays no part in a maximum, but the card must still be held, so that value and maximum
// are 0 in the same case.
float PlayerManager::GetCurrentRuvududoMaxAttribVal(Attrib attribute) {
    const auto card = CurrentRuvududoCardDef();
    return card && CurrentRuvududoCardInst() ? GetRuvududoMaxAttribVal(attribute, card->typeDefId) : 0;
}

float PlayerManager::GetRuvududoAttribVal(Attrib attribute, int defId, int level) {
    return GetAttribVal<RuvududoDef>(attribute, defId, level);
}

float PlayerManager::GetRuvududoMaxAttribVal(Attrib attribute, int defId) {
    return GetMaxAttribVal<RuvududoDef>(attribute, defId);
}

// The same typeDefId could exist among troops and heroes alike, so the card's own type decides
// which unit counts. A card the player doesn't own is calculated at level 0, and one that is
// neither hero nor troop gives zeros.
CardStats PlayerManager::GetCardStats(const CardDef& card) {
    const int level = GetCardLevel(card.id);
    const auto troop = KivDefinition::LookupDefinition<TeamFighterDef>(card.typeDefId);
    if (card.IsTroopCard() && troop) return {troop->CardDPS(level), troop->CardHealth(level)};
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(card.typeDefId);
    if (card.IsHeroCard() && hero)
        return {hero->GetFinalDPS(level), hero->GetAttribVal(Attrib::Health, level)};
    return {};
}

// Each slot is read as it would be after the swap; the deck itself is not changed. The average
// divides by all slots, so an empty one counts as cost 0: 3, 5, 4 and one empty slot give 12 / 4 =
// 3.
TeamStats PlayerManager::GetTeamStats(int cardInId, int cardOutId) {
    TeamStats stats;
    const auto& slots = CurrentTeam()->equippedCardsDefIds;
    for (const int id : slots) {
        // Empty slots are sorted out before the swap. Since cardOutId is EMPTY_SLOT by default, a
        // call with only cardInId would otherwise put that card into every empty slot.
        const auto card = id == EMPTY_SLOT ? nullptr : CardOf(id == cardOutId ? cardInId : id);
        if (!card) continue;
        stats.avgManaCost += float(card->manaCost) / float(slots.size());
        // Other cards count towards the mana cost but not towards damage and health.
        if (!card->IsTroopCard()) continue;
        const CardStats troop = GetCardStats(*card);
        stats.totalDPS += troop.dps;
        stats.totalHP += troop.hp;
    }
    return stats;
}

int PlayerManager::GetEquippedSkinId(int heroCardId) {
    const auto equipped = skinsEquipped.GetInst(heroCardId);
    return equipped ? equipped->skinDefId : DEFAULT_SKIN_ID;
}

// Falls back to DEFAULT_SKIN_NAME when the equipped id has no SkinDef.
std::string PlayerManager::GetEquippedSkinNameForHeroCardDefId(int heroCardId) {
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(GetEquippedSkinId(heroCardId));
    return skin ? skin->SkelSkinName() : DEFAULT_SKIN_NAME;
}

// Without an emote in slot 2 the answer is id 2, whether or not the player owns that emote.
int PlayerManager::EmoteDefIdAtSlotIndex(int slot) {
    for (const auto& emote : playerData->emotes)
        if (emote->slot == slot) return emote->defId;
    return slot;   // the first emotes fill a new wheel in their order
}

bool PlayerManager::HasProfileIcon(int iconId) { return Contains(playerData->ownedProfileIconIds, iconId); }

Ptr<PlayerProfileIconDef> PlayerManager::PlayerProfileDef() {
    return KivDefinition::LookupDefinition<PlayerProfileIconDef>(playerData->profileIconId);
}

std::string PlayerManager::PlayerProfileIcon() {
    const auto icon = PlayerProfileDef();
    return icon ? icon->SpriteName() : ICON_OF_UNKNOWN_PICTURES;
}

Ptr<SettingsInst> PlayerManager::GetSetting(int id) {
    const auto held = settings.GetInst(id);
    return held ? held : Ptr<SettingsInst>::Make(id, 0);
}

// The player's choice comes first, then the definition's default, then 0.
int PlayerManager::GetSettingIndexOrDefault(int id) {
    if (const auto held = settings.GetInst(id)) return held->selectedIndex;
    const auto def = KivDefinition::LookupDefinition<SettingsDef>(id);
    return def ? def->defaultIndex : 0;
}

float PlayerManager::GetSettingRealValue(int id) {
    const auto def = KivDefinition::LookupDefinition<SettingsDef>(id);
    return def ? def->VisibleValueToReal(GetSettingIndexOrDefault(id)) : 0;
}

// Scripted battles use the left side whatever the player chose; elsewhere index 1 means left.
bool PlayerManager::PreferLeftSide() {
    return TutorialManager::InScriptedBattle() || GetSettingIndexOrDefault(int(eSettingType::SpawnLeft)) == 1;
}
float PlayerManager::ButtonScale() { return GetSettingRealValue(int(eSettingType::ButtonSize)); }
float PlayerManager::HoldToForceMoveTime() { return GetSettingRealValue(int(eSettingType::MoveHoldTime)); }

bool PlayerManager::IsNotifEnabled(int notificationId) {
    const auto def = KivDefinition::LookupDefinition<KivLocalNotifDef>(notificationId);
    // A notification without a definition has no category to be switched off by, so it counts as
    // enabled.
    return !def || IsNotifCategoryEnabled(def->category);
}

bool PlayerManager::IsNotifCategoryEnabled(eKivLocalNotifCategoryType category) {
    return persistentDeviceData->IsNotifGroupEnabled(category);
}

void PlayerManager::SetNotifCategoryDisabled(bool disabled, eKivLocalNotifCategoryType category) {
    persistentDeviceData->SetNotifGroupDisabled(disabled, category);
}

// Draws count as matches: 6 wins, 2 losses and 2 draws give 0.6. Without any match the division is
// skipped.
float PlayerManager::WinRatio() {
    const int matches = playerData->wins + playerData->losses + playerData->draws;
    return matches == 0 ? 0 : float(playerData->wins) / float(matches);
}

std::string PlayerManager::WinRatioString() { return Replaced(Formatted("{0:P1}", WinRatio()), ".0", ""); }

Ptr<PlayerProfileData> PlayerManager::GetMyProfileData() {
    auto profile = ProfileOf(*playerData, UtcNow());
    profile->isOurProfile = true;
    return profile;
}

// A new quest is put into the wrapper, so the next call finds the same record instead of starting
// another. Its tier is the arena at this moment, and this method doesn't adjust it when the player
// moves on.
Ptr<PlayerQuestInst> PlayerManager::GetQuestInst(const QuestScheduleDef& schedule) {
    if (const auto held = quests.GetInst(schedule.id)) return held;
    auto quest = Ptr<PlayerQuestInst>::Make();
    quest->questScheduleId = schedule.id;
    quest->tier = ArenaTier();
    quests.AddInst(quest, false);
    return quest;
}
