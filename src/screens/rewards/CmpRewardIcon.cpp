/*
 * Shows one reward as an icon whose parts are switched on by the caller's options. Each new
 * content passes through Clear, which stops running effects and hides the children, so that the
 * code after it only turns on what it needs. The overload for a definition builds on the one for a
 * reward, and finalIcon marks whether a picture is shown. Ticking off and the card animation work
 * on what was filled in last, and the handles of both are kept so that Clear can stop them.
 */
#include "screens/rewards/CmpRewardIcon.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/AnimatorExtensions.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/RendererExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/Rewards.hpp"
#include "screens/cards/CmpUnitProgressBar.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpRewardIcon, KivCmp, CmpRewardIcon_KivButton, CmpRewardIcon_Widget, CmpRewardIcon_Animator,
          Icon_Sprite, ValueLabel_Label, FancyTypeLabel_Label, FancyNameLabel_Label, CardAmountLabel_Label,
          FancyContainer_Transform, NewContainer_Transform, Collected_Transform, TopTriangle_Transform,
          CardEffects_Transform, CardProgressContainer_Transform)

constexpr int ICON_SIZE = 96, BAR_DEPTH = 6;
constexpr float COLLECT_SECONDS = 0.3f;
// The bar and the number take the same second to count, and the result then stands for another
// before the end animation.
constexpr float COUNT_SECONDS = 1, LOOK_SECONDS = 1;
constexpr Color COLLECTED_TEXT{0.78f, 0.76f, 0.86f, 1};

// The new icon is cleared, so nothing shows until SetContent or SetIcon is called.
Ref<CmpRewardIcon> CmpRewardIcon::Spawn(const Ref<Transform>& parent, int depth) {
    const auto icon = ObjFromPrefab<CmpRewardIcon>(parent);
    Reset(icon->transform);
    icon->SetDepthOffset(depth);
    icon->Clear();
    return icon;
}

// The offset is kept because the progress bar may be made later; ShowCardProgress then applies it
// again. An icon at 100 has its bar at 106.
void CmpRewardIcon::SetDepthOffset(int offset) {
    KivCmp::SetDepthOffset(depthOffset = offset);
    if (progressBar) progressBar->SetDepthOffset(offset + BAR_DEPTH);
}

// Also run by Destroy. A card animation stopped here does not reach its onFinished. The tint and
// alpha are put back because the icon may have been greyed by SetFinalIconDisabled.
void CmpRewardIcon::Clear() {
    GAME::StopCR(animationCR);
    GAME::StopCR(collectCR);
    SetEnabledTo(CmpRewardIcon_Animator, false);
    SetChildrenActive(transform, false);
    ResetScale(Icon_Sprite->transform);
    Icon_Sprite->SetColor(Color::WHITE);
    CmpRewardIcon_Widget->SetAlpha(1);
    CmpRewardIcon_KivButton->EnableButton(false);
    CmpRewardIcon_KivButton->clickCallback = nullptr;
    finalIcon = {};
}

void CmpRewardIcon::SetContent(const Ptr<SeasonRewardDef>& def, Options options) {
    // Worked out first, because options is moved into the other overload on the next line.
    const bool isNew = def && options.showNewFlag && Rewards::ShowNewOnReward(*def);
    SetContent(def ? def->ToRewardInst() : Ptr<RewardInst>(), std::move(options));
    // The other overload has set the flag by the reward and emptied currentDef, so both are
    // written after it. Without a definition the icon stays empty and the flag off.
    SetActiveTo(NewContainer_Transform, isNew);
    currentDef = def;
}

// With no reward the icon is left cleared, and inst is none, so ShowInfoPopup returns false.
void CmpRewardIcon::SetContent(const Ptr<RewardInst>& reward, Options options) {
    Clear();
    currentDef = nullptr;
    inst = reward;
    if (!reward) return;
    // The button reacts only if a tap has something to do.
    CmpRewardIcon_KivButton->EnableButton(options.onClick || options.infoPopupOnClick);
    CmpRewardIcon_KivButton->clickCallback = [this, onClick = options.onClick,
                                              explains = options.infoPopupOnClick] {
        SafeInvoke(onClick);
        if (explains) ShowInfoPopup();
    };
    SetActiveTo(TopTriangle_Transform, options.useTriangleTop);
    SetActiveTo(NewContainer_Transform, options.showNewFlag && Rewards::ShowNewOnReward(*reward));
    SetActiveTo(FancyContainer_Transform, options.useFancyLabel);
    // The fancy label wins if both labels are asked for.
    SetActiveTo(ValueLabel_Label, options.useLabel && !options.useFancyLabel);
    if (options.useFancyLabel)
        SetValueLabel(FancyTypeLabel_Label, *reward, false, FancyNameLabel_Label);
    else if (options.useLabel)
        SetValueLabel(ValueLabel_Label, *reward, false);

    const RewardLook look = RewardLook::Of(*reward);
    // Leaves finalIcon none, as Clear set it. SetFinalIconDisabled then does nothing, and no card
    // progress is shown.
    if (look.sprite.empty()) return;
    finalIcon = Icon_Sprite;
    SetActiveTo(finalIcon, true);
    // The size is 96 times the scaling of the reward type, rounded: a scaling of 1.25 would give
    // 120.
    look.ShowOn(finalIcon, RoundToInt(ICON_SIZE * GameDefinition().GetRewardIconScaling(reward->rewardType)));
    if (options.useCardProgressBar && reward->rewardType == eRewardType::Card)
        ShowCardProgress(*KivDefinition::LookupDefinition<CardDef>(reward->defId));
}

// The bar is made once and then kept, since Clear only hides it. The card's own amount label
// replaces the plain one, whatever the label options say.
void CmpRewardIcon::ShowCardProgress(const CardDef& card) {
    SetActiveTo(CardProgressContainer_Transform, true);
    if (!progressBar) progressBar = CmpUnitProgressBar::Spawn(CardProgressContainer_Transform);
    // A bar made just now has missed the earlier SetDepthOffset, which passes over a missing bar.
    SetDepthOffset(depthOffset);
    auto count = CmpUnitProgressBar::ContentFor(card, inst->amount);
    count.level = 0;
    progressBar->SetContent(count);
    SetActiveTo(ValueLabel_Label, false);
    SetActiveTo(CardAmountLabel_Label, true);
    CardAmountLabel_Label->SetColor(Color::WHITE);
    CardAmountLabel_Label->SetText("x" + std::to_string(inst->amount));
}

void CmpRewardIcon::SetIcon(const Ptr<Atlas>& atlas, const std::string& sprite) {
    Clear();
    finalIcon = Icon_Sprite;
    SetActiveTo(finalIcon, true);
    ShowFitted(finalIcon, atlas, sprite, ICON_SIZE);
}

// Static, so that it can fill labels outside an icon, too. A wildcard with a name label has its
// amount moved into the name: amount "x5" and name "Rare" give an empty value and "x5 Rare".
// Without a name label the amount stays in the value.
void CmpRewardIcon::SetValueLabel(const Ref<Label>& label, const RewardInst& reward, bool collected,
                                  const Ref<Label>& nameLabel) {
    const RewardLook look = RewardLook::Of(reward);
    std::string value = look.amountText, name;
    if (reward.rewardType == eRewardType::WildCardOfRarity) {
        if (nameLabel) name = std::exchange(value, "") + " " + look.name;
    } else if (reward.CanShowReveal() && reward.rewardType != eRewardType::RandomCardOfRarity) {
        // Random cards are left out here, so their name label is emptied like that of a reward
        // that can't be revealed.
        name = look.name;
    }
    label->SetText(value);
    label->SetColor(collected ? COLLECTED_TEXT : look.amountColor);
    // Written even when the name is empty, or a reused label would keep the name of the reward
    // before.
    if (nameLabel) nameLabel->SetText(name);
}

// The tick appears even on an icon without a picture. Without the effect the returned handle is
// empty and there is nothing to wait for.
RoutineHandle CmpRewardIcon::Collect(bool playEffect) {
    SetActiveTo(Collected_Transform, true);
    // An effect that Clear stopped midway would otherwise leave the tick small.
    ResetScale(Collected_Transform);
    SetFinalIconDisabled();
    if (!playEffect) return {};
    return collectCR = GAME::RunCR(KivCR::Scale(Collected_Transform, Vec3(0), Vec3(1), COLLECT_SECONDS,
                                                KivUI::curves().hugeOverShoot));
}

// The grey lasts until the icon is filled again: Clear turns the picture white, and the labels get
// their colours with their texts.
void CmpRewardIcon::SetFinalIconDisabled() {
    if (!finalIcon) return;
    finalIcon->SetColor(Colors::DISABLED_COLOR);
    ValueLabel_Label->SetColor(COLLECTED_TEXT);
    CardAmountLabel_Label->SetColor(COLLECTED_TEXT);
    SetActiveTo(CardProgressContainer_Transform, false);
}

bool CmpRewardIcon::ShowInfoPopup() { return inst && PopupRewardInfo::ShowInfo(*inst); }

RoutineHandle CmpRewardIcon::DoCardAnimation(std::function<void()> onFinished) {
    return animationCR = GAME::RunCR(CardAnimationCR(std::move(onFinished)));
}

// Plays start, idle and end in turn, and counts the copies during idle. Stopping it early skips
// onFinished.
Routine CmpRewardIcon::CardAnimationCR(std::function<void()> onFinished) {
    const Ref<Animator> animator = CmpRewardIcon_Animator;
    // Decided once for the whole run. It is false when no bar is shown, for instance after
    // SetFinalIconDisabled; the animation then plays without counting.
    const bool counts = IsActive(CardProgressContainer_Transform) && inst->amount >= 1;
    SetActiveTo(CardEffects_Transform, true);
    if (counts) progressBar->SetToCurrent();
    animator->SetEnabled(true);
    animator->Play("Start");
    co_yield Seconds{GetAnimationTime(animator, "CmpRewardIconStartAnim")};
    // The icon can be destroyed during a wait. The local reference is tested after each one,
    // before any member is used again.
    if (!animator) co_return;
    animator->Play("Idle");
    if (counts) {
        progressBar->FillEffect(COUNT_SECONDS);
        GAME::CountUp(CardAmountLabel_Label, 1, inst->amount,
                      {.countTime = COUNT_SECONDS,
                       .usePlusMinus = true,
                       .finalCountSound = int(eSoundFXType::StatFinalTicker),
                       .tickSound = int(eSoundFXType::BubbleLevelTick)});
    }
    // Two seconds in all, also when nothing is counted.
    co_yield Seconds{COUNT_SECONDS + LOOK_SECONDS};
    if (!animator) co_return;
    animator->Play("End");
    co_yield Seconds{GetAnimationTime(animator, "CmpRewardIconEndAnim")};
    if (!animator) co_return;
    animator->SetEnabled(false);
    SetActiveTo(CardEffects_Transform, false);
    // Must stay last: the callback may destroy this icon, as that of CmpRewarded does.
    SafeInvoke(onFinished);
}

bool CmpRewardIcon::ColliderEnabled() const { return CmpRewardIcon_KivButton->isEnabled; }

// Clear comes first, so that neither coroutine goes on with a destroyed icon and the click
// callback lets go of what it captured.
void CmpRewardIcon::Destroy() {
    Clear();
    KivCmp::Destroy();
}
