#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"
#include "ui/KivCmp.hpp"

class Label;
class Widget;
struct SeasonChallengeInst;

#include <deque>

class CmpChallengeComplete : public KivCmp {
public:
    Ref<Widget> CmpChallengeComplete_Widget;
    Ref<Label> TitleLabel_Label;
};

// Part of the overlay: tells of challenges that have reached their goal, each pushing the last one out.
class ChallengeToasts : public Component {
public:
    ~ChallengeToasts() override;
    void OnCreated() override;
    void Update() override;

private:
    void QueueCompletedChallenge(const Ptr<SeasonChallengeInst>& challenge) { queued.push_back(challenge); }
    Routine ShowCompletedChallengesCR();

    std::deque<Ptr<SeasonChallengeInst>> queued;
    RoutineHandle showing;
};
