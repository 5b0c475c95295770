/*
 * Colours a chevron by its place in the row, or grey while it is inactive, with an optional flash.
 */
#include "battle_hud/CmpRankChevron.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"

KV_RECORD(CmpRankChevron, KivCmp, CmpRankChevron_Sprite)

void CmpRankChevron::SetActive(bool active, float colorT, bool playActiveEffect) {
    const GameDef& tuning = GameDefinition();
    const Color color = active ? Lerp(tuning.rankBarMin, tuning.rankBarMax, colorT) : Colors::notActiveGray;
    // The sprite's colour serves as the remembered state, so a repeated call does not replay the
    // effect.
    if (CmpRankChevron_Sprite->GetColor() == color) return;
    CmpRankChevron_Sprite->SetColor(color);
    if (playActiveEffect) GAME::FlashAndPop(CmpRankChevron_Sprite, 0.4f, 0.2f, &tuning.rankUpHighlight);
}
