/*
 * Declares a challenge section and the content that describes it. A caller fills a
 * ChallengeSectionContent, passes it to SetContent and then calls Tick to renew the texts that
 * change with time.
 */
#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpChallengeEntry;
class Grid;
class Label;
class Sprite;
struct SeasonChallengeInst;

#include <functional>

// NotSet leaves the heading's colors untouched.
enum class eChallengeSectionState { NotSet, Active, Inactive, Complete };

// Of a heading in each state: its gradient, and the small texts on it.
struct ChallengeColorSection {
    // All three states start from the same gradient and white text, so they look alike until the
    // caller sets other colors.
    static constexpr Color TOP{0.1444948f, 0.1312745f, 0.4716981f, 1},
        BOTTOM{0.2290405f, 0.1967782f, 0.6226415f, 1};

    Color unactiveTop = TOP, unactiveBot = BOTTOM, unactiveFontColor = Color::WHITE;
    Color activeTop = TOP, activeBot = BOTTOM, activeFontColor = Color::WHITE;
    Color completedTop = TOP, completedBot = BOTTOM, completedFontColor = Color::WHITE;
};

struct ChallengeSectionContent {
    std::string title;
    // Called again on every Tick, so they should return the text of the moment, and what they
    // capture must live as long as the content. Either may be empty.
    std::function<std::string()> completionGetter, timeLeftGetter;
    eChallengeSectionState state = eChallengeSectionState::Inactive;
    // May come in any order; SetContent sorts the section's own list.
    std::vector<Ptr<SeasonChallengeInst>> challengeInsts;
    ChallengeColorSection colors;
};

// A heading and the challenges below it. It hangs from its own place.
class CmpChallengeSection : public KivCmp {
public:
    ChallengeSectionContent content;
    std::vector<Ref<CmpChallengeEntry>> entries;

    static Ref<CmpChallengeSection> Spawn(const Ref<Transform>& parent);
    void SetContent(ChallengeSectionContent value);
    void Tick();
    // Follows the number of rows, so it is meaningful after SetContent.
    float Height() const;
    void Destroy() override;

private:
    void SetCompletion();
    void SetTimeLeft();
    void SetState();

    Ref<Grid> ChallengesContainer_Grid;
    Ref<Label> Label_Label, LabelLeft_Label, LabelRight_Label;
    Ref<Sprite> Backing_Sprite;
};
