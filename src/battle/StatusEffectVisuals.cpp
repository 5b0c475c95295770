/*
 * Turns a unit's list of status effects into particles and a colour. Show compares the list with
 * what is shown, spawning what is new and despawning what has ended; Tick then works out the
 * frame's colour from the effects in colors. An ended effect stays in colors until the pulse comes
 * round, so its colour fades instead of breaking off.
 */
#include "battle/StatusEffectVisuals.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "engine/core/Clock.hpp"
#include "tuning/GameDef.hpp"

bool StatusEffectVisuals::Has(int defId) const {
    return std::ranges::any_of(shown, [&](const auto& def) { return def->id == defId; });
}

void StatusEffectVisuals::Show(const Ref<ISpawnOwner>& unit,
                               const std::vector<MatchUpdate::StatusEffectInst>& effects) {
    // Stays 0 unless an effect in this list sets it; with several, the last one counts.
    timeLeft = 0;
    for (const auto& effect : effects) {
        const auto def = KivDefinition::LookupDefinition<StatusEffectDef>(effect.defId);
        if (!def) continue;
        if (def->showTimeLeftInUI) timeLeft = effect.lifeTimeRatio;
        if (Has(def->id)) continue;
        shown.push_back(def);
        if (def->effectColor != eColorName::Default && !Contains(colors, def)) {
            if (colors.empty()) pulse = PI / 2;   // half of it is there at once
            colors.push_back(def);
        }
        KSpawner::Spawn(def->spawnFX, unit);
        const KSpawnParams atBone{.posType = eSpawnPosType::AtBonePos,
                                  .flags = eSpawnFlags::IsAttached,
                                  .attachmentBone = std::string(NameOf(def->particleSystemBone))};
        KSpawner::SetColorEX(KSpawner::Spawn(def->particleSystem, unit, {.params = atBone}),
                             GameDefinition().GetNamedColor(def->particleSystemColor));
    }
    std::erase_if(shown, [&](const auto& def) {
        const bool lasts =
            std::ranges::any_of(effects, [&](auto& effect) { return effect.defId == def->id; });
        if (!lasts) Remove(unit, *def);
        return !lasts;
    });
}

void StatusEffectVisuals::Remove(const Ref<ISpawnOwner>& unit, const StatusEffectDef& def) const {
    for (const eSpawnType type : {def.spawnFX, def.particleSystem})
        if (type != eSpawnType::None) KSpawner::DespawnAll(type, unit->SPN_OwnerId());
}

void StatusEffectVisuals::Clear(const Ref<ISpawnOwner>& unit) {
    for (const auto& def : shown) Remove(unit, *def);
    shown.clear();
    colors.clear();
    timeLeft = 0;
}

Color StatusEffectVisuals::Tick(float dt, Color usual) {
    const GameDef& tuning = GameDefinition();
    pulse += tuning.statusEffectFlashRate * dt;
    // A whole turn ends where the share of colour is near 0, so going on to the next one and
    // dropping the ended ones cannot be seen.
    if (pulse > 2 * PI && !colors.empty()) {
        pulse -= 2 * PI;
        std::ranges::rotate(colors, colors.begin() + 1);
        std::erase_if(colors, [this](const auto& def) { return !Has(def->id); });
    }
    Color color = usual;
    // The share is 0, 0.5 and 1 at a pulse of 0, PI / 2 and PI.
    if (!colors.empty())
        color = Lerp(usual, tuning.GetNamedColor(colors.front()->effectColor), (1 - std::cos(pulse)) / 2);
    // Alpha swings between nothing and full, once in invulnerableFlashRate seconds: a quarter of
    // the way through, the sine is 1 and alpha whole; at three quarters it is 0.
    if (Has(StatusEffectDef::INVULNERABLE_ID))
        color.a *=
            (std::sin(float(std::fmod(Clock::realtime / double(tuning.invulnerableFlashRate), 1)) * 2 * PI) +
             1) /
            2;
    return color;
}
