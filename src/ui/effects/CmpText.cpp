/*
 * Shows a short text that rises, changes its scale, fades and then destroys itself. Spawn places
 * it, fills in the label and the optional icons, and starts ShowNumberEffectCR. That routine sets
 * scale and alpha each frame, while a separate one moves the text over the same lifetime.
 */
#include "ui/effects/CmpText.hpp"
#include "core/KivCR.hpp"
#include "core/KivRandom.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/EffectTuning.hpp"
#include "ui/GAME.hpp"

KV_RECORD(CmpText, KivCmp, CmpText_Widget, text_Label, LeftIcon1_Sprite, LeftIcon2_Sprite, RightIcon1_Sprite,
          RightIcon2_Sprite)

constexpr float ICON_GAP = 6;   // units between the text and its icons

Ref<CmpText> CmpText::Spawn(const Ref<Transform>& parent, Vec3 worldPos, const TextEffectConfig& config,
                            const std::string& text) {
    const auto made = ObjFromPrefab<CmpText>(parent);
    if (!made) return {};
    const Ref<Transform>& t = made->transform;
    t->SetPosition(worldPos);
    t->SetLocalPosition(t->LocalPosition() + Vec3(config.positionOffset, 0));
    // A randomZRotation of 5 tilts the text by anything from -5 to 5 degrees.
    t->SetLocalEuler({0, 0, KivRandom::RangeInclusive(-config.randomZRotation, config.randomZRotation)});
    t->SetLocalScale({config.minScale, config.minScale, 1});

    Label& label = *made->text_Label;
    label.SetEffectColor(config.outlineColor);
    label.SetColor(config.color);
    label.SetText(text);
    label.SetDepth(config.depth);
    // After SetText, since the icons are placed by the printed width.
    made->ShowSideIcons(config);
    if (config.onShowHighlight.time > 0) WidgetEffects::Highlight(made->text_Label, config.onShowHighlight);
    GAME::RunCR(made->ShowNumberEffectCR(config));
    return made;
}

void CmpText::ShowSideIcons(const TextEffectConfig& config) {
    const bool shown = !config.sideIcon.empty();
    SetActiveTo(LeftIcon1_Sprite, shown);
    SetActiveTo(RightIcon1_Sprite, shown);
    if (!shown) return;
    for (const auto& icon : {LeftIcon1_Sprite, RightIcon1_Sprite}) icon->SetColor(config.sideIconColor1);
    for (const auto& icon : {LeftIcon2_Sprite, RightIcon2_Sprite}) icon->SetColor(config.sideIconColor2);
    for (const auto& icon : {LeftIcon1_Sprite, LeftIcon2_Sprite, RightIcon1_Sprite, RightIcon2_Sprite}) {
        icon->SetSprite(config.sideIcon);
        icon->SetDepth(config.depth);
    }
    // Half of both widths plus the gap: a text 100 wide and an icon 30 wide give 71, which leaves
    // the icon's inner edge at 56, 6 beyond the text.
    const float side = (text_Label->PrintedSize().x + float(LeftIcon1_Sprite->Width())) / 2 + ICON_GAP;
    SetLocalX(LeftIcon1_Sprite->transform, -side);
    SetLocalX(RightIcon1_Sprite->transform, side);
}

// Takes the config by value, because the routine runs on long after the reference given to Spawn
// may have ended.
Routine CmpText::ShowNumberEffectCR(TextEffectConfig config) {
    const Ref<CmpText> self = this;
    const Vec3 start = transform->LocalPosition();
    // A tilted text rises slanted.
    const Vec3 rise = transform->LocalRotation() * Vec3(0, config.upAmount, 0);
    GAME::RunCR(KivCR::Move(transform, start, start + rise, config.lifeTime, config.moveCurve, false,
                            config.moveStartDelay));
    if (config.shakeStart.shakeAmount > 0) GAME::Shake(transform, config.shakeStart);

    for (float since = 0; since < config.lifeTime;) {
        since += RoutineHost::dt;
        // Unclamped, so a curve may overshoot: from 0.5 to 1, a curve value of 1.2 gives 1.1.
        // Below zero the text would be mirrored, hence the lower limit.
        const float scale = std::max(LerpUnclamped(config.minScale, config.maxScale,
                                                   config.scaleCurve.At(Clamp01(since / config.lifeTime))),
                                     0.0f);
        transform->SetLocalScale({scale, scale, 1});
        const float in = config.fadeInTime > 0 ? since / config.fadeInTime : 1;
        const float out = config.fadeOutTime > 0 ? (config.lifeTime - since) / config.fadeOutTime : 1;
        // The smaller of both fades counts, so they may overlap. With a lifetime of 2 and fades of
        // 0.5, alpha is 0.5 at 0.25 and again at 1.75.
        CmpText_Widget->SetAlpha(Clamp01(std::min(in, out)));
        co_yield NextFrame{};
        // The text can be destroyed during the wait, after which no member may be touched.
        if (!self) co_return;
    }
    Destroy();
}
