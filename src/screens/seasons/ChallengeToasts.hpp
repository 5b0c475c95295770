#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"
#include "ui/KivCmp.hpp"

class Label;
class Widget;
struct SeasonChallengeInst;

#include <deque>

// The toast of one challenge.
class CmpChallengeComplete : public KivCmp {
public:
    Ref<Widget> CmpChallengeComplete_Widget;

    void SetContent(const SeasonChallengeInst& challengeInst);

private:
    Ref<Label> TitleLabel_Label;
};

// Part of the overlay: tells of challenges that have reached their goal, each pushing the last one out.
class ChallengeToasts : public Component {
public:
    ~ChallengeToasts() override;
    void OnCreated() override;
    void Update() override { CheckQueuedChallenges(); }

private:
    void QueueCompletedChallenge(const Ptr<SeasonChallengeInst>& challenge);
    void CheckQueuedChallenges();
    Routine ShowCompletedChallengesCR();

    std::deque<Ptr<SeasonChallengeInst>> queued;
    RoutineHandle showing;
};
