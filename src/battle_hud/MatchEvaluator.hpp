#pragma once
#include <optional>
#include <string>

enum class MatchEvaluationAction { Moved, MadeTarget, UsedSkill, Summoned };

// In the order in which the coach looks at them; the number is that of the tip.
enum class MatchEvaluationType {
    FailedToMoveOrMakeTarget,
    FailedToSummon,
    FailedToUseSkill,
    FailedToMoveOrTargetMoreThenTwice,
    FailedToSummonMoreThenTwice,
    FailedToUseSkillMoreThenTwice,
    AverageHPOfSummonedTroopsWasLessThen400,
    AverageDPSOfSummonedTroopsWasLessThen40,
    COUNT
};

// What the player has done in one match.
struct MatchTally {
    int MovedCount = 0, MadeTargetCount = 0, UsedSkillCount = 0, SummonCount = 0;
    float AverageTroopHp = 0, AverageTroopDps = 0;

    bool Failed(MatchEvaluationType check) const;
};

// The coach: watches a match, and after one that was not won names the first thing that the player left out.
class MatchEvaluator {
public:
    static void Init() { matchTally.emplace(); }
    static void Report(MatchEvaluationAction action, int amount);   // summons come through ReportSummon
    static void ReportSummon(float troopHp, float troopDps);

    static std::optional<MatchEvaluationType> FirstFailed();
    static std::string GetFinalTip();   // empty when there is nothing to say

private:
    static inline std::optional<MatchTally> matchTally;   // none before the first match
};
