/*
 * Keeps the battle state of a player and smooths it between server snapshots. Join fills it anew
 * and creates the card and ability slots; BeginNextLerp then takes each snapshot, first fixing the
 * mana shown so far, then calling Update for the rest, and then starting the cooldowns. Tick moves
 * the mana on, whereas a cooldown moves with each LerpPercent call. Slots are changed in place, so
 * whoever shares their pointers sees the new values.
 */
#include "battle/RuvududoPlayerData.hpp"
#include "account/records/CollectionRecords.hpp"
#include "battle/Game.hpp"
#include "battle/KSpawner.hpp"
#include "content/audio/KivAudio.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "net/match/Messages.hpp"

constexpr size_t ULTIMATE_SLOT = 2;

// A way of no length is behind us at once.
static float Progress(float elapsed, float length) { return length > 0 ? Clamp01(elapsed / length) : 1; }

void MorvaneCardButtonData::Update(const MatchUpdate::PlayerInfo::CardSpawnData& record) {
    *this = {int(record.slotIndex), record.defId,    record.cooldown,
             record.canUse,         record.canQueue, record.useNumber};
}

void RuvududoAbilityButtonData::Update(const MatchUpdate::PlayerInfo::RuvududoAbilityData& record) {
    *this = {.slotIndex = int(record.slotIndex),
             .abilityDefId = int(record.defId),
             .cooldown = record.cooldown,
             .nextCooldown = record.cooldown,
             .canUse = record.canUse};
}

void RuvududoAbilityButtonData::BeginNextLerp(float deltaTime) {
    // A cooldown of 5 and a step of 0.2 head for 4.8, never below 0. Elapsed is not reset here but
    // in Update.
    nextCooldown = std::max(cooldown - deltaTime, 0.0f);
    lerpDelta = deltaTime;
    lerping = true;
}

// Call it once per frame, as it moves the clock. Halfway from 5 to 4.8 with a full cooldown of 10
// it gives 0.49; an ability without a cooldown gives 0.
float RuvududoAbilityButtonData::LerpPercent(float dt, const AbilityDef& def) {
    elapsed += dt;
    return def.coolDown > 0 ? Lerp(cooldown, nextCooldown, Progress(elapsed, lerpDelta)) / def.coolDown : 0;
}

static Ptr<CardInst> CardOf(const fb::CardInst& sent) {
    const auto card = Ptr<CardInst>::Make(sent.CardDefId());
    card->level = sent.Level();
    return card;
}

// Starts from an empty state, so joining again does not add slots to the old ones. Lives are the
// number from the definitions until the first snapshot tells them.
void RuvududoPlayerData::Join(const fb::PlayerData& player) {
    *this = {};
    playerId = player.Id();
    team = player.Team();
    name = flatbuffers::GetString(player.Name());
    facebookId = flatbuffers::GetString(player.FacebookId());
    trophies = int64_t(player.Trophies());
    playerLevel = int(player.PlayerLevel());
    profileIconId = player.ProfileIconId();
    maxMana = DefManager::battleDefsFile->maxMana;
    heroLives = DefManager::battleDefsFile->heroLives;
    if (player.HeroCardInst()) heroCard = CardOf(*player.HeroCardInst());
    if (player.EquippedCards())
        for (const fb::CardInst* card : *player.EquippedCards()) equippedCards.push_back(CardOf(*card));
    if (player.CardButtons())
        for (const fb::CardButtonData* slot : *player.CardButtons())
            cardButtons.push_back(Ptr<MorvaneCardButtonData>::Make(
                MorvaneCardButtonData{slot->SlotIndex(), slot->CardDefId(), slot->Cooldown()}));
    if (player.AbilityButtons())
        for (const fb::AbilityButtonData* slot : *player.AbilityButtons())
            abilityButtons.push_back(Ptr<RuvududoAbilityButtonData>::Make(
                RuvududoAbilityButtonData{.slotIndex = slot->SlotIndex(),
                                          .abilityDefId = slot->AbilityDefId(),
                                          .cooldown = slot->Cooldown(),
                                          .nextCooldown = slot->Cooldown(),
                                          .canUse = slot->CanUse()}));
}

RuvududoAbilityButtonData* RuvududoPlayerData::FindAbility(uint32_t defId) const {
    // The check for a negative id matters: 4294967295 turns into -1 as an int and would match a
    // slot of -1.
    for (const auto& slot : abilityButtons)
        if (slot->abilityDefId >= 0 && slot->abilityDefId == int(defId)) return slot.get();
    return nullptr;
}

void RuvududoPlayerData::Update(const MatchUpdate::PlayerInfo& record) {
    xp = record.xp;
    heroLives = record.heroLivesLeft;
    manaOfLastTroopCard = int(record.manaOfLastTroop);
    lastCardUsedDefId = int(record.lastCardUsedDefId);
    // After Join the old id is -1, so a first snapshot with 7 counts as a change; 7 after 7 does
    // not.
    nextCardChanged = std::exchange(nextCardDefId, record.nextCardDefId) != record.nextCardDefId;
    for (const auto& ability : record.abilityData)
        if (const auto slot = FindAbility(ability.defId)) slot->Update(ability);
    for (const auto& card : record.tfSpawnData) {
        const auto slot =
            std::ranges::find(cardButtons, int(card.slotIndex), &MorvaneCardButtonData::slotIndex);
        if (slot != cardButtons.end()) (*slot)->Update(card);
    }
}

void RuvududoPlayerData::BeginNextLerp(float deltaTime, const MatchUpdate::PlayerInfo& record) {
    // Read before mana and the clock change, so the value goes on from where it stands: halfway
    // from 4 to 6 it is 5, and a snapshot of 7 then leads from 5 to 7.
    oldMana = Mana();
    mana = record.mana;
    elapsed = 0;
    lerpDelta = deltaTime;
    Update(record);
    for (const auto& ability : abilityButtons) ability->BeginNextLerp(deltaTime);

    for (const auto& cast : record.castSpells) {
        const auto spell = KivDefinition::LookupDefinition<SpellDef>(cast.spellDefId);
        if (!spell) continue;
        KivAudio::PlaySound(spell->castSFX);
        KSpawner::Spawn(spell->spawnPrefabEffect, {},
                        {.useBlue = Game::IsOurTeam(team), .atPos = cast.position});
    }
    if (!record.attackFrame && !record.moveFrame) return;
    // An attack wins over a move in the same snapshot.
    if (const auto hero = HeroDef())
        hero->PlayVoice(record.attackFrame ? RuvududoVoiceType::TapAttack : RuvududoVoiceType::Move);
}

float RuvududoPlayerData::Mana() const { return Lerp(oldMana, mana, Progress(elapsed, lerpDelta)); }

bool RuvududoPlayerData::HasAbilityReadyToUse() const {
    return std::ranges::any_of(abilityButtons, &RuvududoAbilityButtonData::canUse);
}

bool RuvududoPlayerData::HasUltimateReadyToUse() const {
    // Needs exactly three slots, which also keeps the index in range, and goes by the cooldown of
    // the last snapshot, not the smoothed one.
    return abilityButtons.size() == ULTIMATE_SLOT + 1 && abilityButtons[ULTIMATE_SLOT]->cooldown <= 0;
}

Ptr<RuvududoDef> RuvududoPlayerData::HeroDef() const {
    const auto card = heroCard ? heroCard->Def() : nullptr;
    return card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
}
