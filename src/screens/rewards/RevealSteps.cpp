/*
 * Holds two waiting steps of a reveal, which the caller yields to one after the other.
 * FlyRewardPipCR ends when the pip has landed, and ChargeCardCR ends after the charge has burst.
 * Effects and colours come from the tuning by rarity.
 */
#include "screens/rewards/RevealSteps.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Event.hpp"
#include "core/ListExtensions.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

using enum eRarityType;

Routine FlyRewardPipCR(const ChestPipArgs* args, eRarityType rarity, Ref<Transform> from, bool fromInterface,
                       Ref<Transform> to, float pathTime) {
    if (rarity == Common) KivAudio::PlaySound(eSoundFXType::ChestCardBurst);
    if (rarity == Rare || rarity == Epic) KivAudio::PlaySound(eSoundFXType::CardRarityEpicBurst);
    if (rarity == Legendary) KivAudio::PlaySound(eSoundFXType::CardRarityLegendaryBurst);
    // Landing sets this signal. The loop below also watches the list of current pips, so a pip
    // that is removed before it lands can't keep the reveal waiting for ever.
    const Signal landed;
    const auto pip = CmpChestPip::Spawn(*args, {.worldParent = from,
                                                .useUIWorldPos = fromInterface,
                                                .end = Vec2(to->Position()),
                                                .gradient = GameDefinition().GetRarityColorGrad(rarity),
                                                .onDeath = landed,
                                                .pathTime = pathTime,
                                                .tailEffectRarity = rarity == Common ? Null : rarity,
                                                .ignoreFollowParent = fromInterface,
                                                .ignoreSpawnOffset = fromInterface});
    while (!landed && Contains(CmpChestPip::currentChestPips, pip)) co_yield NextFrame{};
    if (rarity == Legendary) GAME::LargeCamShake();
}

// The charge effect raises `charged` when it dies, and only then does the burst appear at the same
// point. Without a charge in the tuning the routine ends before the sound.
Routine ChargeCardCR(eRarityType rarity, Vec2 point) {
    const ParticleEffectArgs* charge = GameDefinition().GetCardCharge(rarity);
    if (!charge) co_return;
    KivAudio::PlaySound(eSoundFXType::CardHeroReveal);
    const Signal charged;
    CmpParticleEffect::Spawn(*charge, point, {.onDeath = charged});
    co_yield charged;
    CmpParticleEffect::Spawn(*GameDefinition().GetRarityCardHit(rarity), point);
}
