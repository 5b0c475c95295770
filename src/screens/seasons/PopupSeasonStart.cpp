/*
 * Introduces a season with its subtitle, description and hero, and reveals the popup's four parts
 * one after another. SetContent makes the parts transparent and TransInCR shows them again, so the
 * content has to be set before the entrance runs.
 */
#include "screens/seasons/PopupSeasonStart.hpp"
#include "account/records/SeasonRecords.hpp"
#include "definitions/SeasonDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "screens/cards/HeroFigure.hpp"
#include "ui/GAME.hpp"

KV_RECORD(SeasonStartContent, void, seasonInst)
KV_RECORD(PopupSeasonStart, PopupWindow, titleLabel_Label, subtitleLabel_Label, descriptionLabel_Label,
          continueContainer_Widget, HeroAnimation_HeroFigure)

constexpr float POP_DELAY = 0.15f;   // seconds

std::array<Ref<Widget>, 4> PopupSeasonStart::Parts() const {
    return {titleLabel_Label, subtitleLabel_Label, descriptionLabel_Label, continueContainer_Widget};
}

void PopupSeasonStart::SetContent(const UIContent& content) {
    // Comes before the test for a season, so the parts start hidden even when there is none.
    for (const auto& part : Parts()) part->SetAlpha(0);
    const auto given = content.As<SeasonStartContent>();
    const Ptr<SeasonDef> season = given ? given->seasonInst->Def() : nullptr;
    if (!season) return;
    subtitleLabel_Label->SetText(season->Subtitle());
    descriptionLabel_Label->SetText(season->Desc());
    HeroAnimation_HeroFigure->ShowOff(season->heroId, season->skinId);
}

Routine PopupSeasonStart::TransInCR() {
    co_yield PopupWindow::TransInCR();
    for (const auto& part : Parts()) {
        // The first part waits too, so the last one appears 4 * 0.15 = 0.6 seconds after the
        // popup's own entrance.
        co_yield Seconds{POP_DELAY};
        part->SetAlpha(1);
        GAME::FlashAndPop(part);
    }
}
