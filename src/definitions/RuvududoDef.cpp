/*
 * Gives heroes their voice sounds, the abilities that get buttons, and their intro. Init numbers
 * the voices from the hero's id, and GetVoice then picks one by its line. The data file runs Init
 * on its heroes before it rebuilds the definitions.
 */
#include "definitions/RuvududoDef.hpp"
#include "content/KivRes.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/Attributes.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"

// Sounds of voices: 10000 + 100 for each line + the hero's id.
constexpr int FIRST_VOICE = 10000;
// Ids from 100 on would reach into the numbers of the next line.
constexpr int VOICES_OF_A_LINE = 100;
// Counts up to MatchFound, so a line added after it gets no sound until this names the new last
// one.
constexpr int VOICE_LINES = int(RuvududoVoiceType::MatchFound) + 1;

KV_ENUM(RuvududoVoiceType, KO, FinalKO, Spawn, Move, Ability_1, Ability_2, Ability_3, Attack, TapAttack,
        TakeDamage, Victory, Equiped, MatchFound)
KV_RECORD(RuvududoDef, UnitDef, voiceIds, sortOrder, actions, commonActions, introCinematicPath)
KV_MEMBERS(RuvududoDef, Marked("introCinematicPath", RESOURCE_PATH))
KV_RECORD(RuvududoDataFile, void, sizeDef, heroes)

void RuvududoDef::Init() {
    UnitDef::Init();
    voiceIds.clear();
    for (int line = 0; line < VOICE_LINES; ++line)
        voiceIds.push_back(FIRST_VOICE + VOICES_OF_A_LINE * line + id);
}

std::vector<Ptr<AbilityDef>> RuvududoDef::AbilitiesWithButtons() const {
    std::vector<Ptr<AbilityDef>> abilities;
    for (const int abilityId : abilityDefIds)
        if (const auto ability = LookupDefinition<AbilityDef>(abilityId); ability && ability->activatedFromUi)
            abilities.push_back(ability);
    // Stable, so abilities with equal uiSortOrder stay in the order of abilityDefIds.
    std::ranges::stable_sort(abilities, {}, [](const auto& ability) { return ability->uiSortOrder; });
    return abilities;
}

Ptr<Template> RuvududoDef::IntroCinematic() const {
    return introCinematicPath.empty() ? nullptr : KivRes::LoadRes<Template>(introCinematicPath);
}

int RuvududoDef::GetVoice(RuvududoVoiceType type) const { return GetValueClampedAt(voiceIds, int(type)); }

void RuvududoDef::PlayVoice(RuvududoVoiceType type) const { KivAudio::PlayVoice(GetVoice(type)); }

void RuvududoDataFile::OnEnabled() {
    for (const auto& hero : heroes) hero->Init();
    RebuildDefs();
}
