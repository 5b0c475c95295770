/*
 * Finds the tour that belongs to a flag, points its stages at the widgets of the current screen
 * and shows it in a tip popup. The position of the flag's bit selects the tour: low bits index
 * TOURS, and those from 32 on the heroes' introductions. ShowOnce and IntroduceHeroes both end in
 * ShowTour, which marks the flag and opens the popup together. ShowTeamTips chooses what is due on
 * the Team page and shows at most one tour per call.
 */
#include "tutorial/TipTours.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "core/KivLogger.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "tutorial/PopupTip.hpp"
#include "ui/KivUI.hpp"
#include <bit>

KV_RECORD(TipTours, Asset, firstNonTrainingChest, firstWildcardFound, firstTimeEnteringDeckEdit,
          firstTimeSeeingSeasonsPage, firstTimeSeeingOverdrivePage, firstTimeSeeingVIPScreen,
          firstTimeClickingTeamSlot, almostAtNextArena, firstTimeEnteringHeroScreen, justUnlockedQuests,
          cardOrderMatters, firstTimeSeeingFriends, ruvududoIntroContent)

constexpr int FIRST_HERO_BIT = 32, HEROES = 8;
// One loss is needed as well, see ShowTeamTips.
constexpr int WINS_BEFORE_CARD_ORDER = 10;

// By the bit of their flag.
constexpr std::array TOURS{&TipTours::firstNonTrainingChest,
                           &TipTours::firstWildcardFound,
                           &TipTours::firstTimeEnteringDeckEdit,
                           &TipTours::firstTimeSeeingSeasonsPage,
                           &TipTours::firstTimeSeeingOverdrivePage,
                           &TipTours::firstTimeSeeingVIPScreen,
                           &TipTours::firstTimeClickingTeamSlot,
                           &TipTours::almostAtNextArena,
                           &TipTours::firstTimeEnteringHeroScreen,
                           &TipTours::justUnlockedQuests,
                           &TipTours::cardOrderMatters,
                           &TipTours::firstTimeSeeingFriends};

PopupTipContent TipTours::TourOf(SeenFlag flag) {
    const auto tours = Assets::Load<TipTours>("Data/SeenFlags");
    // Meant for a single flag, as only the lowest bit set counts. Bit 2 gives
    // firstTimeEnteringDeckEdit; bit 35 is outside TOURS and gives hero 35 - 32 = 3, counted from
    // 0.
    const int bit = std::countr_zero(uint64_t(flag));
    if (InBounds(TOURS, bit)) return (*tours).*TOURS[size_t(bit)];
    return GetValueOrDefaultAt(tours->ruvududoIntroContent, bit - FIRST_HERO_BIT);
}

static bool ShowTour(SeenFlag flag, PopupTipContent tour) {
    // A refusal leaves the flag unset, so a tour that was empty or found the popup busy can still
    // come later.
    if (SeenFlags::HasSeen(flag) || tour.stages.empty() || KivUI::IsShowingUI<PopupTip>()) return false;
    SeenFlags::SetSeenFlag(flag, true, true);
    KivUI::Show<PopupTip>(std::move(tour));
    return true;
}

bool TipTours::ShowOnce(SeenFlag flag, const std::vector<TipTarget>& targets) {
    if (SeenFlags::HasSeen(flag)) return false;
    // The targets are written into this copy, so the loaded asset keeps no widgets of a screen.
    PopupTipContent tour = TourOf(flag);
    for (PopupTipStage& stage : tour.stages) {
        const auto target = std::ranges::find(targets, stage.target, &TipTarget::name);
        if (target == targets.end()) {
            if (!stage.target.empty())
                KivLogger::LogError("This screen has no part {0}: the tip points at nothing", stage.target);
            // The stage stays in the tour without targets.
            continue;
        }
        stage.targets = target->widgets;
        // Needs the widgets assigned just before.
        stage.MeasureTargets();
    }
    return ShowTour(flag, std::move(tour));
}

// All the heroes that the player has won since, in one tour.
static void IntroduceHeroes() {
    PopupTipContent tour;
    SeenFlag introduced = SeenFlag::None;
    for (int i = 0; i < HEROES; ++i) {
        // The cast must come before the shift, since bits 32 to 39 do not fit a 32-bit int. For i
        // = 2 the flag is bit 34 and the card looked up is number 3.
        const auto flag = SeenFlag(uint64_t(1) << (FIRST_HERO_BIT + i));
        if (SeenFlags::HasSeen(flag) || !PlayerManager::GetCardInstOfType(eCardType::Hero, i + 1)) continue;
        introduced = introduced | flag;
        std::ranges::copy(TipTours::TourOf(flag).stages, std::back_inserter(tour.stages));
    }
    // The collected flags are marked together. With no new hero the tour is empty and ShowTour
    // does nothing.
    ShowTour(introduced, std::move(tour));
}

void TipTours::ShowTeamTips(const std::vector<TipTarget>& targets) {
    using enum SeenFlag;
    if (!PlayerManager::IsFinishedFTUE()) return;
    if (PlayerManager::GetWildcardCount(eRarityType::Heroic) > 0 && ShowOnce(FirstWildcardFound, targets))
        return;
    const PlayerClientData& player = *PlayerManager::playerData;
    // The introductions of heroes wait while the tour on card order is due: with 10 wins and 1
    // loss that one comes first, with 12 wins and no loss the heroes do.
    if (!SeenFlags::HasSeen(FirstTimeEnteringDeckEdit))
        ShowOnce(FirstTimeEnteringDeckEdit, targets);
    else if (SeenFlags::HasSeen(CardOrderMatters) || player.wins < WINS_BEFORE_CARD_ORDER ||
             player.losses < 1)
        IntroduceHeroes();
    else
        ShowOnce(CardOrderMatters, targets);
}
