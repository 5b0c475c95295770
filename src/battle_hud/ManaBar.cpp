/*
 * Shows mana as a smooth fill, a whole number and a row of chunks that flash. Show compares each
 * frame's whole points with lastMana to spot a gain, then picks the label's style and, while the
 * bar is full, advances the walking light. SetUp has to come first, since it builds the chunks and
 * puts back the icon and background that ShowBroken replaces.
 */
#include "battle_hud/ManaBar.hpp"
#include "battle_hud/CmpManaChunk.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivCmpGrid.hpp"
#include "ui/KivLabel.hpp"
#include "ui/WidgetExtensions.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(ManaBar, Component, ManaBarBg_Sprite, ManaBarBehindFill_Sprite, ManaBarFill_Sprite, ManaIcon_Sprite,
          ManaLabel_KivLabel, ManaBarDivider_KivCmpDivider)

constexpr float MAX_MANA_FLASH_SECONDS = 0.5f;   // from one chunk to the next

void ManaBar::SetUp(int maxMana) {
    const BarColors& colors = GameDefinition().manaBarColors;
    InitManaContainers(maxMana);
    WidgetEffects::ClearHighlight(ManaBarFill_Sprite);
    ManaBarBg_Sprite->SetColor(colors.bg);
    ManaBarFill_Sprite->SetColor(colors.fill);
    ManaBarBehindFill_Sprite->SetColor(colors.behindFill);
    ManaIcon_Sprite->SetSprite("Icon_Mana");
    ManaLabel_KivLabel->NeverUseDynamicFont();
    ManaLabel_KivLabel->SetColorAndStroke(eLabelColorType::White, eLabelStrokeType::None);
    Empty();
}

void ManaBar::InitManaContainers(int count) {
    // The old index could lie beyond the end of a shorter new row.
    curManaFlashIndex = 0;
    KivCmp::CleanupKivCmpList(manaChunks);
    KivCmpDivider& divider = *ManaBarDivider_KivCmpDivider;
    divider.Init(count);
    for (const Bounds& division : divider.boundsDivisions) {
        manaChunks.push_back(CmpManaChunk::Spawn(divider.transform));
        // The chunk is already in the list, so a size of 1 marks the first, which gets no divider
        // line.
        manaChunks.back()->Place(division, manaChunks.size() == 1);
    }
}

void ManaBar::Empty() {
    // With lastMana at 0, the first whole point of the new battle counts as a gain.
    lastMana = manaDepleteV = 0;
    ManaBarFill_Sprite->SetFillAmount(0);
    ManaBarBehindFill_Sprite->SetFillAmount(0);
    ManaLabel_KivLabel->label().SetNumber(0);
}

void ManaBar::Show(float dt, float currentMana, float maxMana, bool engineDied, bool broken) {
    const GameDef& tuning = GameDefinition();
    KivLabel& label = *ManaLabel_KivLabel;
    // A maximum of 0 shows an empty bar instead of dividing by zero.
    ManaBarFill_Sprite->SetFillAmount(maxMana > 0 ? currentMana / maxMana : 0);
    WidgetExtensions::SmoothFillMatch(ManaBarFill_Sprite, ManaBarBehindFill_Sprite, manaDepleteV,
                                      tuning.hpBarDepleteSmoothing);
    // Capped at the maximum, so mana beyond it does not count as another gain.
    const float whole = std::floor(std::min(currentMana, maxMana));
    label.label().SetNumber(int(currentMana));
    // The exchange stands first so that lastMana is updated even after the castle has died. Going
    // from 3.9 to 4.1 compares 3 with 4 and pops; spending down to 1 only lowers lastMana, so the
    // next point pops again.
    if (std::exchange(lastMana, whole) < whole && !engineDied) {
        KivCR::Pop(label.transform, 0.1f, 0.1f);
        WidgetEffects::Highlight(ManaBarFill_Sprite, tuning.manaGainHighlight);
        // Picks the chunk just filled: 4.1 of 10 fills 0.41 of the bar, and 9 * 0.41 = 3.69 gives
        // index 3, the fourth chunk.
        if (!manaChunks.empty())
            GetValueClampedAt(manaChunks, int((maxMana - 1) * ManaBarFill_Sprite->FillAmount()))->Flash();
    }

    const bool isFull = maxMana > 0 && currentMana >= maxMana;
    // Broken wins over full, so a full bar turns red too once the castle's fall is shown.
    const auto [color, stroke] = broken   ? std::pair(eLabelColorType::Red, eLabelStrokeType::Black)
                                 : isFull ? std::pair(eLabelColorType::MaxManaColor, eLabelStrokeType::White)
                                          : std::pair(eLabelColorType::White, eLabelStrokeType::None);
    // Restyling only on a change keeps the tint from ShowBroken from being overwritten each frame.
    if (label.style.colorId != int(color)) label.SetColorAndStroke(color, stroke);
    if (isFull && !engineDied) UpdateMaxMana(dt);
}

// A light walks along the full bar.
void ManaBar::UpdateMaxMana(float dt) {
    curManaFlash += dt;
    if (curManaFlash < MAX_MANA_FLASH_SECONDS || manaChunks.empty()) return;
    // Set to 0 instead of keeping the remainder, so a long frame brings one flash and not a burst.
    curManaFlash = 0;
    // With ten chunks, index 9 wraps to 0. The check for an empty list above also protects this
    // modulo from a zero divisor.
    curManaFlashIndex = (curManaFlashIndex + 1) % manaChunks.size();
    manaChunks[curManaFlashIndex]->Flash();
}

void ManaBar::ShowBroken(Color tint) {
    ManaLabel_KivLabel->label().SetColor(tint);
    ManaIcon_Sprite->SetSprite("Icon_Mana_Broken");
    ManaBarBg_Sprite->SetColor(GameDefinition().manaBarColors.disabledColor);
}

void ManaBar::GlowChunks(Color color, float alpha) {
    for (const auto& chunk : manaChunks) chunk->SetGlow(color, alpha);
}

// Places the effect at a random point around the widget's centre, scaled by its extents, so
// repeated sparks do not all rise from one spot.
static void SpawnWithin(const Widget& widget, const ParticleEffectArgs& effect) {
    const Bounds box = widget.WorldBounds();
    CmpParticleEffect::Spawn(effect, Vec2(RandomXYOffset(box.center, Vec2(box.extents))));
}

void ManaBar::Explode() const { SpawnWithin(*ManaIcon_Sprite, GameDefinition().manaJarExplosion); }
void ManaBar::Spark() const { SpawnWithin(*ManaBarBg_Sprite, GameDefinition().uiSparks); }

Vec3 ManaBar::LabelPosition() const { return ManaLabel_KivLabel->transform->Position(); }
