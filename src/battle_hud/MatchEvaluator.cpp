/*
 * Keeps a tally of the player's deeds in one match and turns the first check that fails into a
 * tip. Reports change nothing until Init has set up a tally, and each call of Init starts from an
 * empty one. FirstFailed tries the checks in enum order, and GetFinalTip appends the number of the
 * failed one to a text token.
 */
#include "battle_hud/MatchEvaluator.hpp"
#include "content/KivLoc.hpp"

constexpr float SOUND_HEALTH = 400, SOUND_DPS = 40;   // of the average troop

bool MatchTally::Failed(MatchEvaluationType check) const {
    using enum MatchEvaluationType;
    switch (check) {
    case FailedToMoveOrMakeTarget: return MovedCount == 0 && MadeTargetCount == 0;
    case FailedToSummon: return SummonCount == 0;
    case FailedToUseSkill: return UsedSkillCount == 0;
    // Both counts must be below 2 to fail, so two moves without a single target pass.
    case FailedToMoveOrTargetMoreThenTwice: return MovedCount < 2 && MadeTargetCount < 2;
    case FailedToSummonMoreThenTwice: return SummonCount < 2;
    case FailedToUseSkillMoreThenTwice: return UsedSkillCount < 2;
    case AverageHPOfSummonedTroopsWasLessThen400: return AverageTroopHp < SOUND_HEALTH;
    case AverageDPSOfSummonedTroopsWasLessThen40: return AverageTroopDps < SOUND_DPS;
    default: return false;
    }
}

void MatchEvaluator::Report(MatchEvaluationAction action, int amount) {
    if (!matchTally) return;
    if (action == MatchEvaluationAction::Moved) matchTally->MovedCount += amount;
    if (action == MatchEvaluationAction::MadeTarget) matchTally->MadeTargetCount += amount;
    if (action == MatchEvaluationAction::UsedSkill) matchTally->UsedSkillCount += amount;
}

void MatchEvaluator::ReportSummon(float troopHp, float troopDps) {
    if (!matchTally) return;
    MatchTally& tally = *matchTally;
    const float count = float(++tally.SummonCount);
    // Running mean without a stored sum: troops of 300 and 500 health give 300, then 300 + 200 / 2
    // = 400, which passes the check for 400.
    tally.AverageTroopHp += (troopHp - tally.AverageTroopHp) / count;
    tally.AverageTroopDps += (troopDps - tally.AverageTroopDps) / count;
}

std::optional<MatchEvaluationType> MatchEvaluator::FirstFailed() {
    for (int check = 0; matchTally && check < int(MatchEvaluationType::COUNT); ++check)
        if (matchTally->Failed(MatchEvaluationType(check))) return MatchEvaluationType(check);
    return {};
}

std::string MatchEvaluator::GetFinalTip() {
    const auto failed = FirstFailed();
    if (!failed) return {};
    return KivLoc::GetText("post_match_tip") + " " +
           KivLoc::GetText("post_match_tip_" + std::to_string(int(*failed)));
}
