/*
 * Shows tips that pop in, stay by a place or a moving object, and shrink away again. Spawn fills a
 * tip and enters it in currentTips; from then on TickCurrent has to be called regularly, for it
 * moves the tips, counts down their time and destroys the dead ones. Hiding is gentle: a routine
 * shrinks the tip and then marks it dead for the next tick. Killing marks it dead and sweeps at
 * once.
 */
#include "battle/CmpTip.hpp"
#include "battle/Game.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/KivCR.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/InGameTipConfig.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpTip, KivCmp, IconContainer_Transform, BubbleContainer_Transform, MiniLabelContainer_Transform,
          IconDesc_Label, BubbleDesc_Label, MiniLabelDesc_Label, Icon_Sprite, MiniLabelBgShadow_Sprite,
          MiniLabelArrowShadow_Sprite)

constexpr Color YELLOW{1, 0.85f, 0.35f, 1};
// In units of the interface, like the kinds' offsets.
constexpr float SIDE_ROOM = 140;   // that a bubble needs beside its tail
constexpr float HEAD_ROOM = 350;   // from a hero's feet: for him, two labels and the bars of the players
constexpr float HERO_HEIGHT = 150;

Ref<CmpTip> CmpTip::Spawn(const Ref<Transform>& parent, const TipContent& kind, const Options& options) {
    const auto tip = ObjFromPrefab<CmpTip>(parent);
    if (!tip) return {};
    tip->c = &kind;
    tip->followT = options.follow;
    tip->rightFacing = options.rightFacing;
    tip->dead = tip->hiding = false;
    // If neither the options nor the kind give a time above 0, the tip has no lifetime and Tick
    // asks the battle instead.
    tip->currentDeathTime = options.deathTime > 0 ? options.deathTime : kind.deathTime;
    tip->useDeathTime = tip->currentDeathTime > 0;
    tip->SetDepthOffset(options.depth);
    // SetContent reads the kind, the followed object and the facing, so those must be set before
    // it.
    tip->SetContent(options);
    currentTips.push_back(tip);
    return tip;
}

void CmpTip::SetContent(const Options& options) {
    const std::tuple<TipType, Ref<Transform>, Ref<Label>> looks[] = {
        {TipType::Icon, IconContainer_Transform, IconDesc_Label},
        {TipType::Bubble, BubbleContainer_Transform, BubbleDesc_Label},
        {TipType::MiniLabel, MiniLabelContainer_Transform, MiniLabelDesc_Label}};
    const Vec3 mirror{rightFacing ? 1 : -1, 1, 1};
    for (const auto& [type, container, label] : looks) {
        // Just the container of the kind's own type stays active; the loop dresses that one and
        // leaves the others.
        SetActiveTo(container, type == c->type);
        if (type != c->type) continue;
        container->SetLocalScale(mirror);
        label->transform->SetLocalScale(mirror);   // twice mirrored, it can be read
        label->SetText(KivLoc::GetText(options.descToken.empty() ? c->descToken : options.descToken));
    }
    if (c->type == TipType::Icon) Icon_Sprite->SetSprite(c->iconName);
    MiniLabelDesc_Label->SetColor(options.labelColor.value_or(Color::BLACK));
    for (const auto& shadow : {MiniLabelBgShadow_Sprite, MiniLabelArrowShadow_Sprite})
        shadow->SetColor(options.bgColor.value_or(YELLOW));
    Place(followT ? KivUICoordinates::WorldToUI(followT->Position()) : options.place);
    currentCR = RoutineHost::StartCR(ShowEffectCR());
}

// A bubble follows no further than it can be read. At the back of the field a hero's label hangs under him.
void CmpTip::Place(Vec3 anchor) {
    Vec2 offset = c->positionOffset;
    if (followT) {
        const float room = KivUICoordinates::RootScaledX(SIDE_ROOM);
        // With edges at -500 and 500 and a room of 140, an anchor at 450 is held at 360. If the
        // screen is too narrow for both rooms, the left edge wins.
        anchor.x =
            std::max(std::min(anchor.x, KivUICoordinates::MaxX() - room), KivUICoordinates::MinX() + room);
        // The kind's offset is meant for a tip that faces right. It is mirrored only when
        // following; a fixed place takes it as it stands.
        if (!rightFacing) offset.x = -offset.x;
    }
    if (c->type == TipType::MiniLabel) {
        const bool hangs =
            followT && anchor.y > KivUICoordinates::MaxY() - KivUICoordinates::RootScaledY(HEAD_ROOM);
        // An offset of 200 upwards becomes 150 - 200 = -50, which puts the label below the feet.
        if (hangs) offset.y = HERO_HEIGHT - offset.y;
        // Container and label are flipped alike, so the two flips cancel out and the text stays
        // upright.
        for (const auto& part : {MiniLabelContainer_Transform, MiniLabelDesc_Label->transform})
            part->SetLocalScale({rightFacing ? 1 : -1, hangs ? -1 : 1, 1});
    }
    transform->SetPosition(anchor);
    // The anchor is in the interface's world but the offset in local units, so it can be added
    // only after the position is set.
    transform->SetLocalPosition(transform->LocalPosition() + Vec3(offset, 0));
}

Routine CmpTip::ShowEffectCR() {
    KivAudio::PlaySound(c->onShowSFX);
    co_yield KivCR::Scale(transform, Vec3(0), Vec3(1), c->showTime, KivUI::curves().hugeOverShoot);
}

void CmpTip::HideEffect() {
    // Only the first request counts; a repeated one would otherwise restart the shrinking.
    if (dead || std::exchange(hiding, true)) return;
    RoutineHost::StopCR(currentCR);
    currentCR = RoutineHost::StartCR(HideEffectCR());
}

Routine CmpTip::HideEffectCR() {
    KivAudio::PlaySound(c->onHideSFX);
    // Starts from the present scale, so a tip that is hidden while still popping in doesn't jump
    // to full size.
    co_yield KivCR::Scale(transform, transform->LocalScale(), Vec3(0), c->hideTime, KivUI::curves().transOut);
    dead = true;
}

void CmpTip::Tick(float dt) {
    if (dead) return;
    if (followT) Place(KivUICoordinates::WorldToUI(followT->Position()));
    // The lifetime doesn't run while the tip pops in or out, so the time for showing is not taken
    // from it.
    if (currentCR) return;
    currentDeathTime -= dt;
    const Game* battle = Game::Running();
    // A tip without a lifetime stays for as long as no battle is running, unless it is hidden or
    // killed from outside.
    if (useDeathTime ? currentDeathTime <= 0 : battle && battle->CanHideTip(*this)) HideEffect();
}

void CmpTip::TickCurrent(float dt) {
    // Some have gone with their scene.
    std::erase_if(currentTips, [](const auto& tip) { return !tip || !tip->sceneObject; });
    // Destroy erases the tip from this list; going backwards keeps the places of those still to be
    // visited.
    for (size_t i = currentTips.size(); i-- > 0;) {
        const auto tip = currentTips[i];
        tip->Tick(dt);
        if (tip->dead) tip->Destroy();
    }
}

bool CmpTip::Is(const TipContent& kind) const { return c && c->maskId == kind.maskId; }

bool CmpTip::ShowingTip(const TipContent& kind) {
    return std::ranges::any_of(currentTips, [&](const auto& tip) { return tip && tip->Is(kind); });
}

bool CmpTip::TipPassesTrophyCheck(const TipContent& kind, int64_t trophies) {
    // A cutoff of -1 means no limit. With 300, a player with 299 trophies still gets the tip and
    // one with 300 doesn't.
    return kind.trophyShowCutoff == -1 || trophies < kind.trophyShowCutoff;
}

void CmpTip::KillTip(const TipContent& kind) {
    for (const auto& tip : currentTips)
        if (tip && tip->Is(kind)) tip->dead = true;
    // Sweeps the marked tips right away; with a time of 0 the others do not age.
    TickCurrent(0);
}

void CmpTip::KillAll() {
    for (const auto& tip : currentTips)
        if (tip) tip->dead = true;
    TickCurrent(0);
}

void CmpTip::HideAll() {
    for (const auto& tip : currentTips)
        if (tip) tip->HideEffect();
}

void CmpTip::Destroy() {
    // The routine works on this tip's transform, so it has to end before the tip goes.
    RoutineHost::StopCR(currentCR);
    std::erase(currentTips, Ref(this));
    KivCmp::Destroy();
}
