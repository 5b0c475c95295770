#pragma once
#include "account/SeenFlags.hpp"
#include "engine/core/Asset.hpp"
#include "tutorial/PopupTipContent.hpp"
class Transform;

// A part of a screen, by the name that the stages of its tours give it.
struct TipTarget {
    std::string_view name;
    std::vector<Ref<Transform>> widgets;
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

    // Unless it was seen or another one is shown: marks it as seen and shows it. Answers whether it does.
    static bool ShowOnce(SeenFlag flag, const std::vector<TipTarget>& targets);
    // The first that is due, when that page has arrived.
    static void ShowTeamTips(const std::vector<TipTarget>& targets);
};
