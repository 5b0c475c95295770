#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpChallengeEntry;
class Label;
class Sprite;
struct SeasonChallengeInst;

#include <functional>

enum class eChallengeSectionState { NotSet, Active, Inactive, Complete };

struct ChallengeSectionContent {
    std::string title;
    std::function<std::string()> completionGetter, timeLeftGetter;
    eChallengeSectionState state = eChallengeSectionState::Inactive;
    std::vector<Ptr<SeasonChallengeInst>> challengeInsts;
};

// A heading and the challenges below it. It hangs from its own place.
class CmpChallengeSection : public KivCmp {
public:
    ChallengeSectionContent content;
    std::vector<Ref<CmpChallengeEntry>> entries;

    static Ref<CmpChallengeSection> Spawn(const Ref<Transform>& parent);
    void SetContent(ChallengeSectionContent value);
    void SetTimeLeft();
    float Height() const;
    void Destroy() override;

private:
    Ref<Label> Label_Label, LabelLeft_Label, LabelRight_Label;
    Ref<Sprite> Backing_Sprite;
};
