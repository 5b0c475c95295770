#pragma once
#include "account/SeenFlags.hpp"
#include "engine/core/Asset.hpp"
#include "tutorial/PopupTipContent.hpp"
class Transform;

// The parts of the Team page that its tours point at.
struct TeamTipTargets {
    Ref<Transform> heroWildcards;   // of the overlay
    Ref<Transform> collection, heroButton, deckPages, practiceButton;
    std::vector<Ref<Transform>> slotIcons, slotNumbers;
};

// The asset "Data/SeenFlags": a tour for each tip that is shown once in an account's life.
class TipTours : public Asset {
public:
    PopupTipContent firstNonTrainingChest, firstWildcardFound, firstTimeEnteringDeckEdit,
        firstTimeSeeingSeasonsPage, firstTimeSeeingOverdrivePage, firstTimeSeeingVIPScreen,
        firstTimeClickingTeamSlot, almostAtNextArena, firstTimeEnteringHeroScreen, justUnlockedQuests,
        cardOrderMatters, firstTimeSeeingFriends;
    std::vector<PopupTipContent> ruvududoIntroContent;   // of the eight heroes, in the order of their flags

    static PopupTipContent TourOf(SeenFlag flag);   // a copy, whose stages want their targets

    // Unless it was seen or another one is shown: marks it as seen and shows it, each stage pointing at the widgets of
    // one target; none leaves a stage out. Answers whether it does.
    static bool ShowOnce(SeenFlag flag, const std::vector<Ref<Transform>>& targets,
                         std::function<void()> onFinished = nullptr);
    static bool ShowOnce(SeenFlag flag, PopupTipContent tour);
    static void
    ShowTeamTips(const TeamTipTargets& targets);   // the first that is due, when that page has arrived
};
