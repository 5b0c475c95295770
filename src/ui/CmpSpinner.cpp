/*
 * Spawns a waiting indicator from its prefab, hidden until SetActiveTo(true) is called, and passes
 * a drawing depth on to its sprite.
 */
#include "ui/CmpSpinner.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(CmpSpinner, KivCmp, CmpSpinner_Sprite)

Ref<CmpSpinner> CmpSpinner::Spawn(const Ref<Transform>& parent) {
    const auto spinner = ObjFromPrefab<CmpSpinner>(parent);
    if (spinner) spinner->SetActiveTo(false);
    return spinner;
}

void CmpSpinner::SetDepth(int depth) { CmpSpinner_Sprite->SetDepth(depth); }
