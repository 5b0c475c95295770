/*
 * Ends the loading scenery: the animator is told that loading is complete, then the renderers fade
 * out after a delay and the object is destroyed.
 */
#include "app/DioramaRefs.hpp"
#include "battle/Renderers.hpp"
#include "core/KivCR.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(DioramaRefs, Component, animator, renderers)

constexpr float DIORAMA_FADE_TIME = 0.4f, FADE_DELAY = 4;   // seconds

void DioramaRefs::Leave() {
    if (animator) animator->Set("LoadingComplete", 1, eAnimatorParameter::Bool);
    if (!renderers) return;
    // This and the next function run after Leave has returned, so they hold references of their
    // own and check them again at each call.
    const auto show = [group = renderers](float alpha) {
        if (group) group->SetAlpha(alpha);
    };
    const auto destroy = [scenery = object] {
        if (scenery) scenery->Destroy();
    };
    GAME::RunCR(KivCR::Fade(show, renderers->currentAlpha, 0, DIORAMA_FADE_TIME, KivUI::curves().fastToSlow,
                            FADE_DELAY, destroy));
}
