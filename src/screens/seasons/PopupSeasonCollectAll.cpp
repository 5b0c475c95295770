/*
 * Shows uncollected end-of-season rewards as a strip of icons and plays their collection.
 * SetContent builds the icons transparent and the button at zero size; TransInCR then reveals the
 * icons and last the button. A click on the button or the dimmed background runs CollectCR, which
 * goes through the icons in order and brings the button back as Continue. Closing leads on to the
 * chests, if there are some.
 */
#include "screens/seasons/PopupSeasonCollectAll.hpp"
#include "account/records/RewardRecords.hpp"
#include "core/KivCR.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ClickShield.hpp"
#include "hub/MainSelection.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/RewardOrder.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCenterOnChild.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/KivUITools.hpp"

KV_RECORD(SeasonCollectAllContent, void, data)
KV_RECORD(PopupSeasonCollectAll, PopupWindow, RewardContainer_ScrollView, Rewards_KivCenterOnChild,
          CollectButtonContainer_Transform, CollectButton_KivButton, CollectLabel_KivLabel,
          waitBetweenCollect, centerOnCollectMult)

constexpr float ICON_DISTANCE = 140;
constexpr size_t FITTING_ICONS = 7;   // more of them scroll
constexpr size_t POPPED_ICONS = 8;    // the others appear together

void PopupSeasonCollectAll::SetContent(const UIContent& content) {
    const auto given = content.As<SeasonCollectAllContent>();
    data = given ? given->data : Ptr<EndOfSeasonRewardData>::Make();
    inCollectSequence = isCollected = false;
    CollectLabel_KivLabel->SetToken("ui_common_collect");
    CollectButton_KivButton->clickCallback = [this] { isCollected ? Close() : Collect(); };
    CollectButtonContainer_Transform->SetLocalScale(Vec3(0));

    // Works on a copy of the list. Chest entries are dropped and built anew from chestRewards, one
    // icon for each chest, so none appears twice.
    auto items = data->rewardData->rewards;
    std::erase_if(items, [](auto& item) { return item->rewardType == eRewardType::Chest; });
    for (const auto& chest : data->rewardData->chestRewards)
        items.push_back(Ptr<RewardInst>::Make(RewardInst{eRewardType::Chest, chest->defId, 1}));
    std::ranges::stable_sort(items, [](auto& a, auto& b) { return IsListedBefore(*a, *b); });
    for (const auto& item : items) {
        const auto icon = CmpRewardIcon::Spawn(Rewards_KivCenterOnChild->transform, 10);
        icon->SetContent(item, {.useLabel = true, .infoPopupOnClick = true});
        // cmps.size() is the index of the icon being added: the first sits at 0, the third at 280.
        icon->transform->SetLocalPosition({ICON_DISTANCE * float(cmps.size()), 0, 0});
        icon->transform->GetComponent<Widget>()->SetAlpha(0);
        cmps.push_back(icon);
    }
}

static Routine GrowCR(Ref<Transform> button) {
    return KivCR::Scale(button, Vec3(0), Vec3(1), 0.3f, KivUI::CurrentSettings()->curves.hugeOverShoot);
}

Routine PopupSeasonCollectAll::TransInCR() {
    co_yield PopupWindow::TransInCR();
    co_yield ShowCR();
    co_yield GrowCR(CollectButtonContainer_Transform);
}

Routine PopupSeasonCollectAll::ShowCR() {
    // Seven icons or fewer use pivot 0.5, eight or more use 0. It is set before the bounds and the
    // position are worked out anew.
    RewardContainer_ScrollView->contentPivot.x = cmps.size() > FITTING_ICONS ? 0 : 0.5f;
    RewardContainer_ScrollView->UpdateBounds();
    RewardContainer_ScrollView->ResetPosition();
    for (size_t i = 0; i < cmps.size(); ++i) {
        cmps[i]->transform->GetComponent<Widget>()->SetAlpha(1);
        // Past the eighth there is no wait: ten icons take eight pauses, 0.4 seconds, and the last
        // two show in the same frame.
        if (i >= POPPED_ICONS) continue;
        KivUITools::FlashAndPop(cmps[i]->transform, 0.2f, 0.3f);
        co_yield Seconds{0.05f};
    }
}

// The dimmed background calls this too, so a second click during the sequence or after it must not
// start another.
void PopupSeasonCollectAll::Collect() {
    if (!inCollectSequence && !isCollected) StartRoutine(CollectCR());
}

Routine PopupSeasonCollectAll::CenterOnCR(Ref<Transform> icon) {
    KivCenterOnChild& strip = *Rewards_KivCenterOnChild;
    const Signal arrived;
    strip.onFinished = arrived;
    // The stiffer spring applies just while CenterOn is called, then the usual value is back.
    // onFinished is set before that call, so an arrival cannot be missed.
    const float usual = std::exchange(strip.springStrength, strip.springStrength * centerOnCollectMult);
    strip.CenterOn(icon);
    strip.springStrength = usual;
    co_yield arrived;
}

Routine PopupSeasonCollectAll::CollectCR() {
    const ClickShield shield;
    inCollectSequence = true;
    CollectButtonContainer_Transform->SetLocalScale(Vec3(0));
    for (const auto& icon : cmps) {
        if (cmps.size() > FITTING_ICONS) co_yield CenterOnCR(icon->transform);
        FlashAll(icon->transform, GameDefinition().fullFlashLongHighlight);
        KivCR::Pop(icon->transform, 0.2f, 0.2f);
        icon->Collect(true);
        Rewards::SpawnVisualRewards(*icon->inst, icon->transform,
                                    {.countOverride = icon->inst->rewardType == eRewardType::Card ? 1 : -1});
        co_yield Seconds{waitBetweenCollect};
    }
    co_yield Seconds{waitBetweenCollect};
    CollectLabel_KivLabel->SetToken("ui_common_continue");
    co_yield GrowCR(CollectButtonContainer_Transform);
    // Set after the button has grown; a click before that reaches Collect, which ignores it.
    isCollected = true;
    inCollectSequence = false;
}

void PopupSeasonCollectAll::Cleanup() { KivCmp::CleanupKivCmpList(cmps); }

// isCollected is not looked at: a popup closed before collecting leads to the chests as well.
void PopupSeasonCollectAll::OnClosed() {
    const auto chests = SortChestRewards(data->rewardData->chestRewards);
    if (!chests.empty())
        ScreenOverlay::instance->ShowRewards(chests, eMainSelectionType::Home, nullptr, eStoreTabType::Daily);
}
