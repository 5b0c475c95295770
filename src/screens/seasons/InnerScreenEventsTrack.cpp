#include "account/SeenFlags.hpp"
#include "account/records/SeasonRecords.hpp"
#include "app/Morvane.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ScreenMain.hpp"
#include "platform/InputManager.hpp"
#include "screens/seasons/CmpLevelRewardEntry.hpp"
#include "screens/seasons/CmpOverdrivePage.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivCenterOnChild.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/WidgetExtensions.hpp"

constexpr int PER_PAGE = CmpLevelRewardPage::MAX_CMPS_PER_PAGE;
constexpr float PAGE_WIDTH = 880;
constexpr float ON_CLICK_TIME_MULT = 0.1f;   // a tap hurries what is being played

// The first level lies on no page.
void InnerScreenEvents::PopulateRewards() {
    KivCmp::CleanupKivCmpList(levelRewardPages);
    if (overdrivePage) overdrivePage->Destroy();
    rewardsPages.clear();
    const auto add = [&](const KivCmp& page) {
        page.transform->SetLocalPosition({PAGE_WIDTH * float(rewardsPages.size()), 0, 0});
        rewardsPages.push_back(page.sceneObject);
    };
    const Ref<Transform> strip = Pages_KivCenterOnChild->transform;
    const std::span rows = DefManager::seasonsDataFile->GetRewardListForSeason(cachedSeasonInst->seasonId);
    for (size_t page = 0; page < rows.size() / PER_PAGE; ++page) {
        const auto rest = rows.subspan(1 + page * PER_PAGE);
        levelRewardPages.push_back(KivCmp::ObjFromPrefab<CmpLevelRewardPage>(strip));
        levelRewardPages.back()->SetContent(rest.first(std::min<size_t>(rest.size(), PER_PAGE)));
        add(*levelRewardPages.back());
    }
    overdrivePage = KivCmp::ObjFromPrefab<CmpOverdrivePage>(strip);
    add(*overdrivePage);
    RefreshRewards();
    LevelRewardsContainer_ScrollView->UpdateBounds();
    LevelRewardsContainer_ScrollView->ResetPosition();
    CenterOnCurrentPage();
}

void InnerScreenEvents::RefreshRewards() {
    for (const auto& page : levelRewardPages)
        for (const auto& entry : page->cmps)
            entry->ShowFor(cachedSeasonInst->level, cachedSeasonInst->HasPass());
    if (overdrivePage) overdrivePage->SetContent(*cachedSeasonInst);
    SetPlayerProgress();
}

Ref<CmpLevelRewardEntry> InnerScreenEvents::EntryOfLevel(int level) const {
    for (const auto& page : levelRewardPages)
        for (const Ref<CmpLevelRewardEntry>& entry : page->cmps)
            if (entry->schema->level == level) return entry;
    return {};
}

void InnerScreenEvents::CenterOnCurrentPage() {
    CenterOn(cachedSeasonInst->Maxed() ? int(levelRewardPages.size())
                                       : (cachedSeasonInst->level - 1) / PER_PAGE);
}

void InnerScreenEvents::CenterOn(int index) {
    if (!rewardsPages.empty())
        Pages_KivCenterOnChild->CenterOn(ClampedElement(rewardsPages, index)->transform);
}

// Far pages lose their children, and so stay candidates for the middle.
void InnerScreenEvents::OnRewardCentered(const Ref<SceneObject>& centeredPage) {
    const auto found = std::ranges::find(rewardsPages, centeredPage);
    if (found == rewardsPages.end()) return;
    centeredIndex = int(found - rewardsPages.begin());
    const int first = centeredIndex * PER_PAGE + 2;
    RewardPageNumbersLabel_Label->SetText(centeredIndex < int(levelRewardPages.size())
                                              ? Formatted("{0} - {1}", first, first + PER_PAGE - 1)
                                              : "");
    for (int i = 0; i < int(rewardsPages.size()); ++i)
        for (const Ref<Transform> child : rewardsPages[size_t(i)]->transform->Children())
            SetActiveTo(child, std::abs(i - centeredIndex) < 2);
}

bool InnerScreenEvents::IsRewardVisible(const Ref<Transform>& reward) const {
    return KivUICoordinates::IsPointInside(LevelRewardsContainer_ScrollView->OwnPanel(),
                                           Vec2(reward->Position()));
}

void InnerScreenEvents::TickTrack() {
    if (Morvane::input->SystemClicked()) timeMult = ON_CLICK_TIME_MULT;
    const float wheel = Morvane::input->player.systemScroll;
    if (wheel != 0 && ScreenMain::instance->NOT_IN_TRANSITION() &&
        KivUICoordinates::IsPointInside(LevelRewardsContainer_ScrollView->OwnPanel(),
                                        Vec2(Morvane::input->GetVirtualCursorPosition())))
        CenterOn(centeredIndex + (wheel > 0 ? 1 : -1));

    const auto fade = [](const Ref<Widget>& widget, bool shown, float& velocity, float seconds) {
        const float target = shown,
                    alpha = WidgetExtensions::SmoothTo(widget->Alpha(), target, velocity, seconds);
        widget->SetAlpha(std::abs(alpha - target) < 0.004f ? target : alpha);
        SetActiveTo(widget, widget->Alpha() > 0 || shown);
        return widget->Alpha();
    };
    const bool isLast = centeredIndex >= int(rewardsPages.size()) - 1;
    fade(LeftArrowContainer_Widget, centeredIndex > 0, leftArrowV, 0.3f);
    fade(RightArrowContainer_Widget, !isLast, rightArrowV, 0.3f);
    const float overdrive = fade(OverdriveProgressContainer_Widget, isLast, showingOverdriveV, 0.15f);
    if (SeasonProgressContainer_Widget->Alpha() != 1 - overdrive) {
        SeasonProgressContainer_Widget->SetAlpha(1 - overdrive);
        SetActiveTo(SeasonProgressContainer_Widget, overdrive < 1);
        BG_Sprite->SetGradient(Lerp(normalTop, overdriveTop, overdrive),
                               Lerp(normalBot, overdriveBot, overdrive));
    }
    const bool isFull = isLast && overdrive > 0.98f && !inSomeSortOfTransition;
    if (std::exchange(fullyShowingOverdrive, isFull) != isFull && isFull && !TutorialManager::InAnyTutorial())
        TipTours::ShowOnce(eSeenFlag::FirstTimeSeeingOverdrivePage, std::vector<Ref<Transform>>());
}
