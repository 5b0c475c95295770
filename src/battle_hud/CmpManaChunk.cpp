/*
 * Draws one point of the mana bar as a glow over its division and a divider line at the left edge.
 * Spawning hides the glow at alpha 0, and each flash returns it there.
 */
#include "battle_hud/CmpManaChunk.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpManaChunk, KivCmp, BG_Sprite, Glow_Sprite)

constexpr float FLASH_SECONDS = 0.5f;

Ref<CmpManaChunk> CmpManaChunk::Spawn(const Ref<Transform>& parent) {
    const auto chunk = ObjFromPrefab<CmpManaChunk>(parent);
    if (chunk) chunk->SetGlow(Color::WHITE, 0);
    return chunk;
}

void CmpManaChunk::Place(const Bounds& division, bool isFirst) {
    const Vec3 size = division.Size();
    transform->SetLocalPosition(division.center);
    Glow_Sprite->SetSize(RoundToInt(size.x), RoundToInt(size.y));
    // The chunk sits at the division's centre, so the left edge is half a width back: a width of
    // 40 gives x = -20.
    BG_Sprite->transform->SetLocalPosition({-size.x / 2, 0, 0});
    SetActiveTo(BG_Sprite, !isFirst);
}

void CmpManaChunk::Flash() {
    // Two fades at once would fight over the same alpha.
    RoutineHost::StopCR(flashCr);
    const auto glow = Glow_Sprite;
    flashCr =
        RoutineHost::StartCR(KivCR::FadeCR(glow, 0, 1, FLASH_SECONDS, KivUI::curves().flashCurve, 0, [glow] {
            if (glow) glow->SetAlpha(0);
        }));
}

void CmpManaChunk::SetGlow(Color color, float alpha) {
    Glow_Sprite->SetColor({color.r, color.g, color.b, alpha});
}

void CmpManaChunk::Destroy() {
    RoutineHost::StopCR(flashCr);
    KivCmp::Destroy();
}
