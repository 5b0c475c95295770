/*
 * Fills a popup about one season challenge when its content arrives: name, description, a progress
 * bar with a count such as 3/10, and the season point reward. Nothing is fetched or changed here.
 */
#include "screens/seasons/PopupSeasonChallengeInfo.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(SeasonChallengeContent, void, challengeInst, canCloseWithEscape)
KV_RECORD(PopupSeasonChallengeInfo, PopupWindow, TitleLabel_Label, DescriptionLabel_Label, FillLabel_Label,
          RewardLabel_Label, Fill_Sprite)

void PopupSeasonChallengeInfo::SetContent(const UIContent& content) {
    const auto given = content.As<SeasonChallengeContent>();
    closeWithEscape = !given || given->canCloseWithEscape;
    const auto def = given && given->challengeInst ? given->challengeInst->Def() : nullptr;
    // No challenge, or one without a definition, ends it here: the labels keep their earlier text,
    // but closeWithEscape is set already.
    if (!def) return;
    const SeasonChallengeInst& inst = *given->challengeInst;
    TitleLabel_Label->SetText(inst.Name());
    DescriptionLabel_Label->SetText(inst.Desc());
    Fill_Sprite->SetFillAmount(KivMath::Share(float(inst.progress), 0, float(inst.goal)));
    FillLabel_Label->SetText(ToCommaString(inst.progress) + "/" + ToCommaString(inst.goal));
    RewardLabel_Label->SetText(PlusMinusString(def->spReward));
}
