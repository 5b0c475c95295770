#include "ui/widgets/RaritySparkles.hpp"
#include "engine/core/Record.hpp"
#include "tuning/GameDef.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(RaritySparkles, Component)

void RaritySparkles::Show(eRarityType rarity, std::function<bool()> newIsVisible, float newScale) {
    scale = newScale;
    End();
    shownRarity = rarity;
    isVisible = std::move(newIsVisible);
    if (IsActiveAndEnabled()) Begin();
}

void RaritySparkles::Hide() {
    shownRarity.reset();
    isVisible = nullptr;
    End();
}

void RaritySparkles::Begin() {
    if (!shownRarity) return;
    auto sparkles = GameDefinition().GetRarityChestSparkles(*shownRarity);
    if (!sparkles) return;
    sparkles->scale *= scale;
    // It is pooled: once it has ended it belongs to somebody else.
    effect = CmpParticleEffect::Spawn(
        *sparkles, Vec2(transform->Position()),
        {.infiniteLife = true, .isVisible = isVisible, .onDeath = [self = Ref(this)] {
             if (self) self->effect = {};
         }});
    if (!effect) return;
    effect->transform->SetParent(transform);   // and moves with this object
    if (effect->transform->LocalScale().x <= 1) return;
    // In a window that is about to grow they are as small as it is.
    effect->transform->SetLocalScale(Vec3(1));
    effect->transform->SetLocalPosition(Vec3(sparkles->spawnOffset, 0));
}

void RaritySparkles::End() {
    if (const auto ended = std::exchange(effect, {})) ended->Destroy();
}
