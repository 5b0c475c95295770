#include "screens/seasons/CmpChallengeSection.hpp"
#include "account/records/SeasonRecords.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/seasons/CmpChallengeEntry.hpp"
#include "ui/KivCmp.hpp"

KV_RECORD(CmpChallengeSection, KivCmp, Label_Label, LabelLeft_Label, LabelRight_Label, Backing_Sprite)

constexpr float HEADING_HEIGHT = 76, ROW_HEIGHT = 72;

// Those that wait to be collected come last.
static auto SortKey(const Ptr<SeasonChallengeInst>& challenge) {
    const Ptr<SeasonChallengeDef> def = challenge->Def();
    return std::tuple(challenge->IsReady(), -def->spReward, def->id, def->difficulty);
}

Ref<CmpChallengeSection> CmpChallengeSection::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpChallengeSection>(parent);
}

void CmpChallengeSection::SetContent(ChallengeSectionContent value) {
    content = std::move(value);
    CleanupKivCmpList(entries);
    Label_Label->SetText(content.title);
    LabelLeft_Label->SetText(content.completionGetter());
    SetTimeLeft();
    Backing_Sprite->SetSprite(content.state == eChallengeSectionState::Active ? "SeasonHeading_Pink"
                                                                              : "SeasonHeading_Grey");
    std::ranges::stable_sort(content.challengeInsts, {}, SortKey);
    for (const auto& challenge : content.challengeInsts) {
        const float y = -Height() - ROW_HEIGHT / 2;
        entries.push_back(CmpChallengeEntry::Spawn(transform, challenge));
        entries.back()->transform->SetLocalPosition({0, y, 0});
    }
}

void CmpChallengeSection::SetTimeLeft() {
    LabelRight_Label->SetText(content.timeLeftGetter ? content.timeLeftGetter() : "");
}

float CmpChallengeSection::Height() const { return HEADING_HEIGHT + ROW_HEIGHT * float(entries.size()); }

void CmpChallengeSection::Destroy() {
    CleanupKivCmpList(entries);
    content = {};
    KivCmp::Destroy();
}
