/*
 * Draws one item of the free row and animates the tag at its foot. SetContent resets the tile to
 * no tag, then ShowAsFirst or ShowAsNext picks one, and the tag field remembers it so that
 * repeated calls start nothing new. Routines for the tags are started here and kept in tagCRs,
 * which lets SetContent stop them. GetEffect and MoveToCR instead return theirs for the caller to
 * run.
 */
#include "screens/store/CmpFreeItem.hpp"
#include "account/records/StoreRecords.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/widgets/CountdownLabel.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(CmpFreeItem, StoreTile, NextContainer_Transform, TimeContainer_Transform, Rays_Transform,
          TimeLabel_CountdownLabel)

constexpr float TAG_SECONDS = 0.3f, NEXT_TAG_DELAY = 0.2f;

static Routine JumpInCR(Ref<Transform> part, float delay = 0) {
    return KivCR::Scale(part, Vec3(0), Vec3(1), TAG_SECONDS, KivUI::curves().hugeOverShoot, false, delay);
}

// Clicked calls onClick without testing it, so a real function has to be passed.
Ref<CmpFreeItem> CmpFreeItem::Spawn(const Ref<Transform>& parent, std::function<void(CmpFreeItem&)> onClick) {
    const auto tile = ObjFromPrefab<CmpFreeItem>(parent);
    tile->onClick = std::move(onClick);
    return tile;
}

void CmpFreeItem::SetContent(Ptr<RewardInst> shown, bool isLocked) {
    item = std::move(shown);
    locked = isLocked;
    tag = eTag::None;
    // Stopped before the containers are hidden, or a routine of the previous item would go on
    // scaling them.
    GAME::StopCR(tagCRs);
    tagCRs.clear();
    ShowReward(*item);
    for (const auto& part : {NextContainer_Transform, TimeContainer_Transform, Rays_Transform})
        SetActiveTo(part, false);
    if (locked) SetToLockedColor();
}

// Changes the look alone: the locked field stays as it is, and so do the rays.
void CmpFreeItem::SetToLockedColor() {
    ShowGround(GameDefinition().lockedColor);
    SetActiveTo(BGRadial_Transform, false);
}

void CmpFreeItem::SetToUnLockedColor() {
    ShowGround(GameDefinition().GetStoreCurrencyItemColors(eCurrencyType::SoftCurrency));
    SetActiveTo(BGRadial_Transform, true);
    SetActiveTo(Rays_Transform, true);
}

void CmpFreeItem::ShowInfo() {
    if (item) PopupRewardInfo::ShowInfo(*item);
}

Ref<Transform> CmpFreeItem::Icon() const { return Icon_Sprite->transform; }

void CmpFreeItem::ShowAsFirst(const FreeItemData& row) {
    const eTag wanted = row.CanGetFreeItem() ? eTag::Free : eTag::Time;
    // When a countdown ends, wanted turns from Time to Free and one call gets past this line. The
    // next finds them equal and returns.
    if (tag == wanted) return;
    // Going back from Free to Time needs the full reset, since SetToLockedColor would leave the
    // rays on. It also sets tag to None, so it must come before the new tag is stored.
    if (tag == eTag::Free) SetContent(item, locked);   // the server's clock was behind ours
    tag = wanted;
    if (tag == eTag::Time) {
        SetToLockedColor();
        TimeLabel_CountdownLabel->CountTo(row.nextDatetimeUNIX);
        return PopInTag(TimeContainer_Transform);
    }
    // Does nothing if the tile goes straight from no tag to Free, as the time tag is then not
    // active.
    ScaleOutTag(TimeContainer_Transform, KivUI::curves().hugeOverShoot);
    ShowAction("ui_common_free");
    SetToUnLockedColor();
    Flash();
    PopInTag(CostContainer_Transform);
}

void CmpFreeItem::ShowAsNext() {
    if (std::exchange(tag, eTag::Next) == eTag::Next) return;
    // The tag waits 0.2 s and grows for 0.3 s, so it is at full size after 0.5 s. The flash below
    // comes as it begins to grow.
    PopInTag(NextContainer_Transform, NEXT_TAG_DELAY);
    const auto flash = [part = NextContainer_Transform] {
        if (part) FlashAll(part, GameDefinition().fullFlashHighlight);
    };
    RoutineHost::DelayedFunction(flash, NEXT_TAG_DELAY);
}

void CmpFreeItem::ScaleOutTags() {
    SetActiveTo(BGGlow_Transform, false);
    for (const auto& container : {CostContainer_Transform, NextContainer_Transform})
        ScaleOutTag(container, KivUI::curves().transOut);
}

// The badge is switched on and flashed during the call itself. Its jump is left to the returned
// routine.
Routine CmpFreeItem::GetEffect() {
    Sparkles_RaritySparkles->Hide();
    SetActiveTo(PurchasedContainer_Transform, true);
    FlashAll(PurchasedContainer_Transform);
    return JumpInCR(PurchasedContainer_Transform);
}

Routine CmpFreeItem::MoveToCR(Vec2 pos, float time) {
    // The start is read at the call, not when the routine first runs, so call this once the tile
    // is where it should set out from. The move ends at z 0.
    return KivCR::Move(transform, transform->LocalPosition(), Vec3(pos, 0), time, KivUI::curves().transIn);
}

void CmpFreeItem::PopInTag(const Ref<Transform>& container, float delay) {
    SetActiveTo(container, true);
    tagCRs.push_back(GAME::RunCR(JumpInCR(container, delay)));
}

// The scaling starts from full size, so a container that isn't active is skipped and gets no
// routine.
void CmpFreeItem::ScaleOutTag(const Ref<Transform>& container, const Curve& curve) {
    if (IsActive(container))
        tagCRs.push_back(GAME::RunCR(KivCR::Scale(container, Vec3(1), Vec3(0), TAG_SECONDS, curve, true)));
}
