/*
 * Shows lives as a row of hearts, white while they are held and grey once lost. SpawnRow builds
 * the row, and SetActive changes a single heart, either at once or at the end of a shake, when it
 * bursts. Both ways end in ShowColor, which reads the state from active.
 */
#include "battle_hud/CmpLifeContainer.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/UILiveEffect.hpp"

KV_RECORD(CmpLifeContainer, KivCmp, CmpLifeContainerInner_Sprite, CmpLifeContainerInner_UILiveEffect)

constexpr Color LOST{0.1792453f, 0.1792453f, 0.1792453f, 1};
constexpr Color OWN_SPLINTERS{0.18f, 0.55f, 1, 1}, ENEMY_SPLINTERS{1, 0.2f, 0.3f, 1};

Ref<CmpLifeContainer> CmpLifeContainer::Spawn(const Ref<Transform>& parent, bool isEnemy) {
    const auto heart = ObjFromPrefab<CmpLifeContainer>(parent);
    if (!heart) return {};
    Reset(heart->transform);
    heart->isEnemy = isEnemy;
    heart->active = true;
    heart->SetPulsing(false);
    heart->CmpLifeContainerInner_Sprite->SetSprite(isEnemy ? "Icon_EnemyHeart" : "Icon_PlayerHeart");
    heart->ShowColor();
    return heart;
}

void CmpLifeContainer::SpawnRow(std::vector<Ref<CmpLifeContainer>>& hearts, Grid& grid, bool isEnemy) {
    // The old row goes first, so this can be called again for the same list.
    CleanupKivCmpList(hearts);
    for (int i = 0; i < DefManager::battleDefsFile->heroLives; ++i) {
        hearts.push_back(Spawn(grid.transform, isEnemy));
        hearts.back()->transform->SetSiblingIndex(i);
    }
    grid.Reposition();
}

void CmpLifeContainer::SetActive(bool value, bool playActiveEffect) {
    // The state changes at once, though the colour may wait for the shake. Setting the same value
    // again does nothing, so one loss does not burst twice.
    if (std::exchange(active, value) == value) return;
    if (!playActiveEffect) return ShowColor();
    const auto shatter = [self = Ref(this)] {
        // The shake takes time, and the heart may be gone when it ends.
        if (!self) return;
        // A copy, so that the colour of one side does not get into the tuning.
        ParticleEffectArgs splinters = GameDefinition().heartShatter;
        splinters.useOverrideColor = true;
        splinters.overrideColor = self->isEnemy ? ENEMY_SPLINTERS : OWN_SPLINTERS;
        CmpParticleEffect::Spawn(splinters, Vec2(self->transform->Position()));
        self->ShowColor();
        KivAudio::PlaySound(eSoundFXType::HeartExplode);
        WidgetEffects::HighlightClick(self->CmpLifeContainerInner_Sprite);
        KivCR::Pop(self->transform, 0.2f, 0.2f);
    };
    shake =
        GAME::ShakeAndDo(transform, {.args = &GameDefinition().onHeartShatterShake, .onFinished = shatter});
}

void CmpLifeContainer::ShowColor() { CmpLifeContainerInner_Sprite->SetColor(active ? Color::WHITE : LOST); }

// active is read only in this call, so after SetActive it has to be called again for the pulse to
// follow.
void CmpLifeContainer::SetPulsing(bool on) { SetEnabledTo(CmpLifeContainerInner_UILiveEffect, on && active); }

void CmpLifeContainer::Destroy() {
    RoutineHost::StopCR(shake);
    KivCmp::Destroy();
}
