/*
 * Builds the strip of reward pages and keeps its surroundings in step with the page in the middle.
 * PopulateRewards lays out the level pages with the overdrive page behind them, while
 * RefreshRewards fills the existing entries again. CenterOn asks for a page, and OnRewardCentered
 * takes note of which one has reached the middle. From that index TickFades derives the arrows and
 * the change between the season look and the overdrive look.
 */
#include "account/SeenFlags.hpp"
#include "account/records/SeasonRecords.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/device/Input.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/App.hpp"
#include "hub/ScreenMain.hpp"
#include "platform/InputManager.hpp"
#include "screens/seasons/CmpLevelRewardEntry.hpp"
#include "screens/seasons/CmpOverdrivePage.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivCenterOnChild.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/WidgetExtensions.hpp"

constexpr int PER_PAGE = CmpLevelRewardPage::MAX_CMPS_PER_PAGE;
constexpr int FIRST_LEVEL = 2;   // the one before lies on no page
constexpr float PAGE_WIDTH = 880;
constexpr float ARROW_FADE = 0.3f, OVERDRIVE_FADE = 0.15f;   // seconds

// Were there 5 to a page, levels 2 to 6 would give page 0 and level 7 page 1. Level 1 would come
// out negative and is held at 0.
int InnerScreenEvents::PageOf(int level) { return std::max(level - FIRST_LEVEL, 0) / PER_PAGE; }

void InnerScreenEvents::PopulateRewards() {
    // The old pages go first, along with the list of their scene objects, since the new positions
    // are counted from the length of that list.
    KivCmp::CleanupKivCmpList(levelRewardPages);
    if (overdrivePage) overdrivePage->Destroy();
    rewardsPages.clear();
    // The length of the list before adding gives the position: 0 for the first page, 880 for the
    // second, 1760 for the third.
    const auto add = [&](const KivCmp& page) {
        page.transform->SetLocalPosition({PAGE_WIDTH * float(rewardsPages.size()), 0, 0});
        rewardsPages.push_back(page.sceneObject);
    };
    const Ref<Transform> strip = Pages_KivCenterOnChild->transform;
    const std::span rows = DefManager::seasonsDataFile->GetRewardListForSeason(cachedSeasonInst->seasonId);
    // Row 0 is left out, as its level lies on no page. With 5 to a page, 31 rows make 6 pages from
    // rows 1 to 30. With 30 rows there are still 6, but the last begins at row 26 and gets just 4,
    // which is why its length is limited.
    for (size_t page = 0; page < rows.size() / PER_PAGE; ++page) {
        const auto rest = rows.subspan(1 + page * PER_PAGE);
        levelRewardPages.push_back(KivCmp::ObjFromPrefab<CmpLevelRewardPage>(strip));
        const auto ofPage = rest.first(std::min<size_t>(rest.size(), PER_PAGE));
        levelRewardPages.back()->SetContent({{ofPage.begin(), ofPage.end()}});
        add(*levelRewardPages.back());
    }
    // Must be added last: its index then equals the number of level pages, and the code for
    // centring and fading relies on that.
    overdrivePage = KivCmp::ObjFromPrefab<CmpOverdrivePage>(strip);
    add(*overdrivePage);
    overdrivePage->SetContent(*cachedSeasonInst);
    SetPlayerProgress();
    RefreshPassButton();
    // Starts out in the season look. If the overdrive page is the one to be centred, TickFades
    // fades it in from here.
    OverdriveProgressContainer_Widget->SetAlpha(0);
    ShowOverdriveLook(0);
    LevelRewardsContainer_ScrollView->UpdateBounds();
    LevelRewardsContainer_ScrollView->ResetPosition();
    CenterOnCurrentPage();
}

// The entries stay the same ones, so that what is flying from them goes on.
void InnerScreenEvents::RefreshRewards() {
    for (const auto& page : levelRewardPages)
        for (const auto& entry : page->cmps) entry->SetContent({entry->schema});
    // Before PopulateRewards has run there are no level pages and no overdrive page, and this
    // method passes over both.
    if (overdrivePage) overdrivePage->SetContent(*cachedSeasonInst);
    SetPlayerProgress();
    RefreshPassButton();
    RefreshBoostButton();
}

// Searches by the level in the schema, not by position. The answer is empty for a level without an
// entry, such as the first, so callers have to test it.
Ref<CmpLevelRewardEntry> InnerScreenEvents::EntryOf(int level) const {
    for (const auto& page : levelRewardPages)
        for (const Ref<CmpLevelRewardEntry>& entry : page->cmps)
            if (entry->schema->level == level) return entry;
    return {};
}

void InnerScreenEvents::CenterOnCurrentPage() {
    // At the highest level there is no next reward, so the overdrive page is chosen. Otherwise it
    // is the page of the next level: with 5 to a page, level 6 already leads to page 1, where
    // level 7 lies.
    CenterOn(cachedSeasonInst->Maxed() ? int(levelRewardPages.size()) : PageOf(cachedSeasonInst->level + 1));
}

void InnerScreenEvents::CenterOn(int index) {
    if (!rewardsPages.empty())
        Pages_KivCenterOnChild->CenterOn(ClampedElement(rewardsPages, index)->transform);
}

// Far pages lose their children, and so stay candidates for the middle.
void InnerScreenEvents::OnRewardCentered(const Ref<SceneObject>& centeredPage) {
    const auto found = std::ranges::find(rewardsPages, centeredPage);
    // A page that is not in the present list, such as one from before the strip was rebuilt,
    // changes nothing.
    if (found == rewardsPages.end()) return;
    centeredIndex = int(found - rewardsPages.begin());
    // The reverse of PageOf: with 5 to a page, index 1 begins at level 7 and the label reads "7 -
    // 11". The overdrive page has no levels and gets an empty label.
    const int first = centeredIndex * PER_PAGE + FIRST_LEVEL;
    RewardPageNumbersLabel_Label->SetText(centeredIndex < int(levelRewardPages.size())
                                              ? Formatted("{0} - {1}", first, first + PER_PAGE - 1)
                                              : "");
    for (int i = 0; i < int(rewardsPages.size()); ++i)
        for (const Ref<Transform> child : rewardsPages[size_t(i)]->transform->Children())
            SetActiveTo(child, std::abs(i - centeredIndex) < 2);
}

// Looks at the position of the reward alone, so one whose edge is cut off can already count as
// visible. UnlockPassCR waits for this before it shows a reward.
bool InnerScreenEvents::IsRewardVisible(const Ref<Transform>& reward) const {
    return KivUICoordinates::IsPointInside(LevelRewardsContainer_ScrollView->OwnPanel(),
                                           Vec2(reward->Position()));
}

void InnerScreenEvents::TickScrollInput() {
    const float onward = App::input->player.systemScroll - Input::Axis("Scroll");   // of a pad or a mouse
    if (onward != 0 && ScreenMain::instance->NOT_IN_TRANSITION() &&
        KivUICoordinates::IsPointInside(LevelRewardsContainer_ScrollView->OwnPanel(),
                                        Vec2(App::input->GetVirtualCursorPosition())))
        onward > 0 ? ClickedRight() : ClickedLeft();
}

// Answers the new alpha. What has faded out takes no taps.
static float Fade(const Ref<Widget>& widget, bool shown, float& velocity, float seconds) {
    const float target = shown,
                alpha = WidgetExtensions::SmoothTo(widget->Alpha(), target, velocity, seconds);
    // Snaps to the target once close to it. Smoothing alone may hover just above 0, and the widget
    // would then stay active.
    widget->SetAlpha(std::abs(alpha - target) < 0.004f ? target : alpha);
    // A widget that is to be shown is active from the first frame on, while its alpha is still 0.
    SetActiveTo(widget, widget->Alpha() > 0 || shown);
    return widget->Alpha();
}

void InnerScreenEvents::TickFades() {
    const bool isLast = centeredIndex >= int(rewardsPages.size()) - 1;
    Fade(LeftArrowContainer_Widget, centeredIndex > 0, leftArrowV, ARROW_FADE);
    Fade(RightArrowContainer_Widget, !isLast, rightArrowV, ARROW_FADE);
    const float overdrive =
        Fade(OverdriveProgressContainer_Widget, isLast, showingOverdriveV, OVERDRIVE_FADE);
    // Compares with the look set last, so the gradient and the skeleton are touched just while the
    // fade is moving.
    if (SeasonProgressContainer_Widget->Alpha() != 1 - overdrive) ShowOverdriveLook(overdrive);

    const bool isFull = isLast && overdrive > 0.98f && !inSomeSortOfTransition && !KivUI::IsShowingPopup();
    // The exchange lets the tip through at the moment the page becomes fully shown, not in each
    // frame after it. During a tutorial that moment passes without a tip, and the next one comes
    // after the page has been left or covered.
    if (std::exchange(fullyShowingOverdrive, isFull) != isFull && isFull && !TutorialManager::InAnyTutorial())
        TipTours::ShowOnce(SeenFlag::FirstTimeSeeingOverdrivePage, {});
}

// Blends from the season look at 0 to the overdrive look at 1. At 0.25 the season bar has an alpha
// of 0.75, the gradient is a quarter of the way, the skeleton is drawn at 0.25, and the particles,
// which start above 0.1, are on.
void InnerScreenEvents::ShowOverdriveLook(float share) {
    SeasonProgressContainer_Widget->SetAlpha(1 - share);
    SetActiveTo(SeasonProgressContainer_Widget, share < 1);
    BG_Sprite->SetGradient(Lerp(normalTop, overdriveTop, share), Lerp(normalBot, overdriveBot, share));
    SetActiveTo(Particle_Transform, share > 0.1f);
    SetActiveTo(arenaMaster_SkeletonAnimation, share > 0);
    if (arenaMaster_SkeletonAnimation->IsValid())
        arenaMaster_SkeletonAnimation->GetSkeleton().color.a = share;
}
