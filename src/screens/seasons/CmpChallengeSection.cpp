/*
 * Builds a titled block of challenge rows from a ChallengeSectionContent. SetContent replaces the
 * old rows, paints the heading by state, sorts the challenges and spawns a row for each. Tick then
 * keeps the heading's two small texts current without touching the rows.
 */
#include "screens/seasons/CmpChallengeSection.hpp"
#include "account/records/SeasonRecords.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/seasons/CmpChallengeEntry.hpp"
#include "ui/KivCmp.hpp"

KV_RECORD(ChallengeColorSection, void, unactiveTop, unactiveBot, unactiveFontColor, activeTop, activeBot,
          activeFontColor, completedTop, completedBot, completedFontColor)
KV_RECORD(CmpChallengeSection, KivCmp, ChallengesContainer_Grid, Label_Label, LabelLeft_Label,
          LabelRight_Label, Backing_Sprite)

constexpr float HEADING_HEIGHT = 76;

// Those that wait to be collected come last.
static auto SortKey(const Ptr<SeasonChallengeInst>& challenge) {
    const Ptr<SeasonChallengeDef> def = challenge->Def();
    // Tuples compare from left to right, and false sorts before true. The minus puts larger
    // rewards first: rewards of 100, 300 and a ready 500 come out as 300, 100, 500. Equal rewards
    // fall back to id, then difficulty.
    return std::tuple(challenge->IsReady(), -def->spReward, def->id, def->difficulty);
}

Ref<CmpChallengeSection> CmpChallengeSection::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpChallengeSection>(parent);
}

void CmpChallengeSection::SetContent(ChallengeSectionContent value) {
    content = std::move(value);
    // The old rows go first, or the new ones would be added behind them.
    CleanupKivCmpList(entries);
    Label_Label->SetText(content.title);
    Tick();
    SetState();
    std::ranges::stable_sort(content.challengeInsts, {}, SortKey);
    for (const auto& challenge : content.challengeInsts)
        entries.push_back(CmpChallengeEntry::Spawn(ChallengesContainer_Grid->transform, challenge));
    // Laid out once, after the last row is in.
    ChallengesContainer_Grid->Reposition();
}

void CmpChallengeSection::Tick() {
    SetCompletion();
    SetTimeLeft();
}

void CmpChallengeSection::SetCompletion() {
    if (content.completionGetter) LabelLeft_Label->SetText(content.completionGetter());
}

void CmpChallengeSection::SetTimeLeft() {
    // Without a getter the text is blanked, so a reused section shows no earlier time.
    LabelRight_Label->SetText(content.timeLeftGetter ? content.timeLeftGetter() : "");
}

void CmpChallengeSection::SetState() {
    const auto paint = [this](Color top, Color bottom, Color font) {
        Backing_Sprite->SetGradient(top, bottom);
        LabelLeft_Label->SetColor(font);
        LabelRight_Label->SetColor(font);
    };
    const ChallengeColorSection& c = content.colors;
    switch (content.state) {
    case eChallengeSectionState::Active: return paint(c.activeTop, c.activeBot, c.activeFontColor);
    case eChallengeSectionState::Inactive: return paint(c.unactiveTop, c.unactiveBot, c.unactiveFontColor);
    case eChallengeSectionState::Complete: return paint(c.completedTop, c.completedBot, c.completedFontColor);
    // Keeps whatever colors the heading already has.
    case eChallengeSectionState::NotSet: return;
    }
}

float CmpChallengeSection::Height() const {
    // Counts one cell height per challenge, as for a single column: three rows with cells of 100
    // give 76 + 300 = 376.
    return HEADING_HEIGHT + ChallengesContainer_Grid->cellHeight * float(entries.size());
}

void CmpChallengeSection::Destroy() {
    CleanupKivCmpList(entries);
    // Lets go of the challenges and of whatever the getters have captured.
    content = {};
    KivCmp::Destroy();
}
