#pragma once
#include "ui/popups/PopupWindow.hpp"

class Label;
class Sprite;
struct SeasonChallengeInst;

struct SeasonChallengeContent {
    Ptr<SeasonChallengeInst> challengeInst;
    bool canCloseWithEscape = true;
};

// What a challenge asks for, and how far the player has come.
class PopupSeasonChallengeInfo : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;

private:
    Ref<Label> TitleLabel_Label, DescriptionLabel_Label, FillLabel_Label, RewardLabel_Label;
    Ref<Sprite> Fill_Sprite;
};
