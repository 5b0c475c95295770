/*
 * Turns an object's z on the field into a sorting order, anew in each LateUpdate. The order that
 * the renderer came with is remembered in OnCreated as the base; the z part is added to it, and
 * Show hands the sum to the renderer and the group.
 */
#include "battle/AutoDepth.hpp"
#include "battle/BattleStage.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(SpriteRendererAutoDepth, Component)
KV_RECORD(ParticleSystemAutoDepth, SpriteRendererAutoDepth)
KV_RECORD(SkeletonAutoDepth, SpriteRendererAutoDepth, setDepth, parentTransform)

int AutoDepth::Calculate(int baseDepth, float z) {
    const BattleStage& stage = BattleStage::current;
    const float towardsViewer = stage.isRunning && !stage.visuallyFlip ? -z : z;
    // Seen from the usual side, z 1.5 gives -48 steps, so a base of 5 becomes -4795.
    const float steps = std::floor(towardsViewer * STEPS_PER_UNIT);
    // The clamp takes hold some 10.2 units from z 0; beyond that, objects share one order.
    return int(std::clamp(float(baseDepth) + steps * ORDERS_PER_STEP, -32768.0f, 32767.0f));
}

void SpriteRendererAutoDepth::OnCreated() {
    renderer = GetComponent<Renderer>();
    group = GetComponent<SortingGroup>();
    if (renderer) baseDepth = renderer->SortingOrder();
}

void SpriteRendererAutoDepth::Show(int order) {
    if (renderer && renderer->SortingOrder() != order) renderer->SetSortingOrder(order);
    if (group) group->sortingOrder = order;
}

void SpriteRendererAutoDepth::LateUpdate() { Show(AutoDepth::Calculate(baseDepth, transform->Position().z)); }

void SkeletonAutoDepth::LateUpdate() {
    const int depth = setDepth + baseDepth;
    Show(parentTransform ? AutoDepth::Calculate(depth, parentTransform->Position().z) + 1
                         : AutoDepth::Calculate(depth, transform->Position().z));
}
