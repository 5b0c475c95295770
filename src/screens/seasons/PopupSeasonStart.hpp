/*
 * Declares a popup that announces a season, taking the player's season record as its content.
 */
#pragma once
#include "ui/popups/PopupWindow.hpp"

class Label;
class HeroFigure;
class Widget;
struct PlayerSeasonInst;

struct SeasonStartContent {
    Ptr<PlayerSeasonInst> seasonInst;
};

// Announces a season with its hero.
class PopupSeasonStart : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    Routine TransInCR() override;

private:
    // Labels and container as plain widgets, so that one loop can hide or reveal them.
    std::array<Ref<Widget>, 4> Parts() const;

    Ref<Label> titleLabel_Label, subtitleLabel_Label, descriptionLabel_Label;
    Ref<Widget> continueContainer_Widget;
    Ref<HeroFigure> HeroAnimation_HeroFigure;
};
