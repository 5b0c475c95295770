#include "battle/RuvududoPlayerData.hpp"
#include "battle/KSpawner.hpp"
#include "content/audio/KivAudio.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "net/match/Messages.hpp"

void RuvududoPlayerData::Join(const KV::Morvane::fb::PlayerData& player) {
    playerId = player.Id();
    team = player.Team();
    name = player.Name() ? player.Name()->str() : "";
    playerLevel = int(player.PlayerLevel());
    profileIconId = player.ProfileIconId();
    heroCardDefId = player.HeroCardInst() ? player.HeroCardInst()->CardDefId() : 0;
}

Ptr<RuvududoDef> RuvududoPlayerData::HeroDef() const {
    const auto card = KivDefinition::LookupDefinition<CardDef>(heroCardDefId);
    return card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
}

float RuvududoPlayerData::Mana() const {
    return untilNext > 0 ? Lerp(oldMana, info.mana, sinceSnapshot / untilNext) : info.mana;
}

void RuvududoPlayerData::Take(const MatchUpdate::PlayerInfo& newInfo, float seconds) {
    oldMana = Mana();
    sinceSnapshot = 0;
    untilNext = seconds;
    info = newInfo;

    for (const auto& cast : info.castSpells) {
        const auto spell = KivDefinition::LookupDefinition<SpellDef>(cast.spellDefId);
        if (!spell) continue;
        KivAudio::PlaySound(spell->castSFX);
        KSpawner::Spawn(spell->spawnPrefabEffect, {}, {.atPos = cast.position});
    }
    if (!info.attackFrame && !info.moveFrame) return;
    if (const auto hero = HeroDef())
        KivAudio::PlayVoice(
            hero->GetVoice(info.attackFrame ? RuvududoVoiceType::TapAttack : RuvududoVoiceType::Move));
}
