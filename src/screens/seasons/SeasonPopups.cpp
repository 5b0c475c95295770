/*
 * Fills and runs four season popups: a challenge's details, the day's new challenges, a season's
 * announcement, and the rewards left over from a season that ended. Each takes its data in
 * SetContent, and the animated ones wait for the base popup's own entrance or exit inside their
 * routines. The daily popup asks the server, writes the answer into the live records and leaves
 * the flying rewards to its exit. The collect-all popup asks no server: it plays the rewards on a
 * click and hands the chests to the overlay once it has closed.
 */
#include "screens/seasons/SeasonPopups.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/OverwriteInst.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Formatted.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ClickShield.hpp"
#include "hub/MainSelection.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/RewardOrder.hpp"
#include "screens/seasons/CmpSeason.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonHero.hpp"
#include "screens/seasons/SeasonSteps.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCenterOnChild.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/KivUITools.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/popups/PopupWindow.hpp"

KV_RECORD(SeasonChallengeContent, void, challengeInst)
KV_RECORD(PopupSeasonChallengeInfo, PopupWindow, TitleLabel_Label, DescriptionLabel_Label, FillLabel_Label,
          RewardLabel_Label, Fill_Sprite)
KV_RECORD(SeasonDailyContent, void, challenges, newChallengeSpBonus, newChallengeCoinBonus)
KV_RECORD(PopupSeasonDaily, PopupWindow, RewardLabelChallengeCount_Label, RewardLabelChallenge_Label,
          RewardLabelGold_Label, RewardLabelSP_Label, RewardIconSP_Transform, RewardIconGold_Transform,
          RewardIconChallenge_Transform, CollectButton_KivButton)
KV_RECORD(SeasonStartContent, void, seasonInst)
KV_RECORD(PopupSeasonStart, PopupWindow, titleLabel_Label, subtitleLabel_Label, descriptionLabel_Label,
          continueButton_Sprite, HeroAnimation_SeasonHero)
KV_RECORD(SeasonCollectAllContent, void, data)
KV_RECORD(PopupSeasonCollectAll, PopupWindow, RewardContainer_ScrollView, Rewards_KivCenterOnChild,
          CollectButton_KivButton, CollectLabel_KivLabel)

constexpr float POP_DELAY = 0.15f, WAIT_BETWEEN_COLLECT = 0.3f;   // seconds
constexpr float ICON_DISTANCE = 140;
// Also the longest row that is centred; a longer one starts at its beginning and scrolls while it
// is collected.
constexpr size_t POPPED_ICONS = 7;   // the others are simply there

void PopupSeasonChallengeInfo::SetContent(const UIContent& content) {
    PopupWindow::SetContent(content);
    const auto given = content.As<SeasonChallengeContent>();
    const auto def = given ? given->challengeInst->Def() : nullptr;
    // Without fitting content or a definition, the labels keep what they showed before.
    if (!def) return;
    const SeasonChallengeInst& inst = *given->challengeInst;
    TitleLabel_Label->SetText(def->Name());
    DescriptionLabel_Label->SetText(def->Desc());
    // A progress of 3 towards a goal of 4 fills 0.75 of the bar.
    Fill_Sprite->SetFillAmount(KivMath::Share(float(inst.progress), 0, float(inst.goal)));
    FillLabel_Label->SetText(Formatted("{0}/{1}", inst.progress, inst.goal));
    RewardLabel_Label->SetText(Formatted("+{0}", def->spReward));
}

void PopupSeasonDaily::SetContent(const UIContent& content) {
    PopupWindow::SetContent(content);
    if (const auto given = content.As<SeasonDailyContent>()) currentContent = *given;
    // Both are left over from an earlier showing. A set inServerRequest would make TryCollect
    // return at once, and a set isCollected would fly the rewards even if this popup were closed
    // without collecting.
    isCollected = inServerRequest = false;
    // Three challenges read "x3" with the plural text, while a single one has no count at all.
    const bool areSeveral = currentContent.challenges > 1;
    RewardLabelChallengeCount_Label->SetText(areSeveral ? "x" + ToCommaString(currentContent.challenges)
                                                        : "");
    RewardLabelChallenge_Label->SetText(
        KivLoc::GetText(areSeveral ? "ui_common_new_challenges" : "ui_common_new_challenge"));
    RewardLabelGold_Label->SetText("+" + ToCommaString(currentContent.newChallengeCoinBonus));
    RewardLabelSP_Label->SetText("+" + ToCommaString(currentContent.newChallengeSpBonus));
    CollectButton_KivButton->clickCallback = [this] { TryCollect(); };
}

void PopupSeasonDaily::TryCollect() {
    // Reads and sets the flag in one step, so a second tap does nothing. A failure clears it for
    // another try, but a success leaves it set until the next SetContent.
    if (std::exchange(inServerRequest, true)) return;
    KivAudio::PlaySound(eSoundFXType::ChestCollect);
    // Both callbacks hold a Ref and test it, since the popup may be destroyed before the answer
    // comes.
    PlayerDataMediator::StartSeasonDailyChallenge(
        [self = Ref(this)](const StartDailyChallengeResponse& answer) {
            if (!self) return;
            // Set before the balance changes, or the shown amount would jump ahead of the flying
            // coins.
            ScreenOverlay::instance->pauseCurrencyUpdates = true;   // until the coins land
            PlayerManager::SetSoftCurrencyFromServer(answer.newSoftCurrencyBalance);
            // The live record has to be overwritten first, as the home card and the season's page
            // rebuild their challenges right after.
            OverwriteInst(LiveSeason(), *answer.seasonInst);
            InnerScreenHome::instance->seasonCmp->RecreateChallenges();
            InnerScreenEvents::instance->RecreateChallenges();
            // Must precede Close, because TransOutCR reads it to decide whether rewards fly.
            self->isCollected = true;
            self->Close();
            CmpParticleEffect::Spawn(GameDefinition().legChestExplosion,
                                     Vec2(self->CollectButton_KivButton->transform->Position()));
        },
        [self = Ref(this)] {
            if (self) self->inServerRequest = false;
        });
}

Routine PopupSeasonDaily::TransOutCR() {
    if (isCollected) {
        // Done ahead of the flying rewards and not left to the base's exit, which keepsOverlay
        // below tells to leave the overlay alone.
        RestoreOverlay();
        // The points are copied into the callback because it runs when they land, and the popup
        // may be gone by then.
        const auto arrived = [points = currentContent.newChallengeSpBonus] {
            ScreenMain::instance->RefreshNotifFlags();
            // On another screen the points are not added, and the home card is not synced.
            if (ScreenMain::instance->selected != eMainSelectionType::Home) return;
            Morvane::spEarned += points;
            SyncCmpSeason();
        };
        Morvane::SpawnVisualSP(RewardIconSP_Transform, currentContent.newChallengeSpBonus, arrived,
                               InnerScreenEvents::instance->GetSpTransformToFlyTo(), true);
        Morvane::SpawnVisualRewards(
            RewardInst{eRewardType::SoftCurrency, -1, currentContent.newChallengeCoinBonus},
            RewardIconGold_Transform);
        Morvane::SpawnVisualNewChallenge(RewardIconChallenge_Transform, 1, nullptr, {}, true);
        // The rewards set out from icons on this popup, so it stays for half a second before it
        // leaves.
        co_yield Seconds{0.5f};
    }
    keepsOverlay = isCollected;   // it has it back already
    co_yield PopupWindow::TransOutCR();
    // Reset so that a later showing, closed without collecting, gives the overlay back in the
    // usual way.
    keepsOverlay = false;
}

// The order here is the order in which the parts appear.
std::array<Ref<Widget>, 4> PopupSeasonStart::Parts() const {
    return {titleLabel_Label, subtitleLabel_Label, descriptionLabel_Label, continueButton_Sprite};
}

void PopupSeasonStart::SetContent(const UIContent& content) {
    PopupWindow::SetContent(content);
    // Hidden before the entrance, whether or not there is a season; TransInCR reveals them one by
    // one.
    for (const auto& part : Parts()) part->SetAlpha(0);
    const auto given = content.As<SeasonStartContent>();
    const Ptr<SeasonDef> season = given ? given->seasonInst->Def() : nullptr;
    if (!season) return;
    subtitleLabel_Label->SetText(season->Subtitle());
    descriptionLabel_Label->SetText(season->Desc());
    HeroAnimation_SeasonHero->Show(season->heroId, season->skinId);
}

Routine PopupSeasonStart::TransInCR() {
    co_yield PopupWindow::TransInCR();
    for (const auto& part : Parts()) {
        co_yield Seconds{POP_DELAY};
        part->SetAlpha(1);
        GAME::FlashAndPop(part);
    }
}

void PopupSeasonCollectAll::SetContent(const UIContent& content) {
    PopupWindow::SetContent(content);
    const auto given = content.As<SeasonCollectAllContent>();
    // Missing content gives a default record and not a null pointer, since the code below and
    // OnClosed use data without a check.
    data = given ? given->data : Ptr<EndOfSeasonRewardData>::Make();
    isCollected = false;
    CollectLabel_KivLabel->SetToken("ui_common_collect");
    // The button does the same as a click beside the popup: collect first, close later.
    CollectButton_KivButton->clickCallback = [this] { OnDimClicked(); };
    // Shrunk to nothing until the icons have popped, when TransInCR lets it grow.
    CollectButton_KivButton->transform->SetLocalScale(Vec3(0));

    // A copy, so that the erasing and sorting below leave the record's own list as it is.
    auto items = data->rewardData->rewards;
    // Chests are listed from chestRewards instead, one icon for each, so an entry kept here would
    // show up in addition to those.
    std::erase_if(items, [](auto& item) { return item->rewardType == eRewardType::Chest; });
    for (const auto& chest : data->rewardData->chestRewards)
        items.push_back(Ptr<RewardInst>::Make(RewardInst{eRewardType::Chest, chest->defId, 1}));
    std::ranges::stable_sort(items, [](auto& a, auto& b) { return IsListedBefore(*a, *b); });
    for (const auto& item : items) {
        const auto icon = CmpRewardIcon::Spawn(Rewards_KivCenterOnChild->transform, 10);
        icon->SetContent(item, {.useLabel = true, .infoPopupOnClick = true});
        // The size is read before the icon is added, so it is the icon's index: 0, 140, 280 and so
        // on. This relies on cmps being empty when the loop starts.
        icon->transform->SetLocalPosition({ICON_DISTANCE * float(cmps.size()), 0, 0});
        cmps.push_back(icon);
    }
}

static Routine GrowCR(Ref<Transform> button) {
    return KivCR::Scale(button, Vec3(0), Vec3(1), 0.3f, KivUI::CurrentSettings()->curves.hugeOverShoot);
}

Routine PopupSeasonCollectAll::TransInCR() {
    // Up to seven icons sit in the middle, and from eight on the row starts at its left end. The
    // pivot has to be set before the bounds and position are worked out from it.
    RewardContainer_ScrollView->contentPivot.x = cmps.size() > POPPED_ICONS ? 0 : 0.5f;
    RewardContainer_ScrollView->UpdateBounds();
    RewardContainer_ScrollView->ResetPosition();
    co_yield PopupWindow::TransInCR();
    // Seven icons take 7 * 0.05 = 0.35 seconds, and only then does the button grow.
    for (size_t i = 0; i < std::min(cmps.size(), POPPED_ICONS); ++i) {
        KivUITools::FlashAndPop(cmps[i]->transform, 0.2f, 0.3f);
        co_yield Seconds{0.05f};
    }
    co_yield GrowCR(CollectButton_KivButton->transform);
}

void PopupSeasonCollectAll::OnDimClicked() {
    // Clicks are ignored while the routine runs. The test relies on the handle reading as false
    // once CollectCR has ended, or the line below could never close the popup.
    if (collecting) return;
    if (isCollected) return Close();
    collecting = StartRoutine(CollectCR());
}

Routine PopupSeasonCollectAll::CollectCR() {
    // Lives in the coroutine's frame, so it lasts until the routine ends, through the waits and
    // the button's growth.
    const ClickShield shield;
    // Vanishes for the time of collecting, and grows back with a new label that offers to
    // continue.
    CollectButton_KivButton->transform->SetLocalScale(Vec3(0));
    for (const auto& icon : cmps) {
        if (cmps.size() > POPPED_ICONS) Rewards_KivCenterOnChild->CenterOn(icon->transform);
        KivUITools::FlashAndPop(icon->transform, 0.2f, 0.2f);
        icon->Collect(true);
        // A reward of cards passes a count of 1, however many cards it holds.
        Morvane::SpawnVisualRewards(*icon->inst, icon->transform,
                                    {.countOverride = icon->inst->rewardType == eRewardType::Card ? 1 : -1});
        co_yield Seconds{WAIT_BETWEEN_COLLECT};
    }
    // Added to the wait after the last icon. Five icons thus take 6 * 0.3 = 1.8 seconds before the
    // button returns.
    co_yield Seconds{WAIT_BETWEEN_COLLECT};
    // From here on a click means close, but it counts only once the button has grown and the
    // routine is over.
    isCollected = true;
    CollectLabel_KivLabel->SetToken("ui_common_continue");
    co_yield GrowCR(CollectButton_KivButton->transform);
}

void PopupSeasonCollectAll::Cleanup() {
    // The icons were spawned by SetContent, which only ever appends to the list, so they are
    // cleared here before the base cleans up.
    KivCmp::CleanupKivCmpList(cmps);
    PopupWindow::Cleanup();
}

void PopupSeasonCollectAll::OnClosed() {
    std::vector<Ptr<OpenChestData>> chests;
    for (const auto& chest : data->rewardData->chestRewards)
        chests.push_back(Ptr<OpenChestData>::Make(chest->rewardData, chest->defId));
    // Sorted by rarity in the enum's order, then by id, which puts chests of one kind side by
    // side. A chest without a definition counts as Common.
    std::ranges::stable_sort(chests, {}, [](const Ptr<OpenChestData>& chest) {
        const auto def = KivDefinition::LookupDefinition<ChestDef>(chest->chestDefId);
        return std::pair(def ? def->rarity : eRarityType::Common, chest->chestDefId);
    });
    if (!chests.empty())
        ScreenOverlay::instance->ShowRewards(chests, eMainSelectionType::Home, nullptr, eStoreTabType::Daily);
}
