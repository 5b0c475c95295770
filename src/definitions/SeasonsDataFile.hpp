#pragma once
#include "core/IntMap.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"
#include "engine/core/DateTime.hpp"

class SeasonChallengeDef;
class SeasonDef;
class SeasonPassDef;
class SeasonRewardDef;
class SeasonSaleDef;
struct SeasonChallengeSchemaDef;
struct SeasonRewardSchemaDef;
enum class eSeasonSaleType;

struct SeasonLevelDef {
    int level = 0;        // from 1 on
    int spRequired = 0;   // season points from the level below to this one
};

// Every season, and what they share.
class SeasonsDataFile : public KivJSONDefinitionFile<SeasonsDataFile> {
public:
    static constexpr size_t PASSES_OF_A_SEASON = 3;

    int unlockedAtArenaTier = 2;
    std::string seasonTime = "15:00:00";   // UTC, at which seasons begin and end
    std::vector<Ptr<SeasonDef>> seasonDefs;
    std::vector<Ptr<SeasonLevelDef>> levelDefs;
    std::vector<Ptr<SeasonRewardDef>> rewardDefs;
    std::vector<Ptr<SeasonRewardSchemaDef>> rewardSchemaDefs;
    std::vector<Ptr<SeasonChallengeDef>> challengeDefs;
    std::vector<Ptr<SeasonChallengeSchemaDef>> challengeSchemaDefs;
    std::vector<Ptr<SeasonPassDef>> seasonPassDefs;
    std::vector<Ptr<SeasonSaleDef>> seasonSaleDefs;

    void OnEnabled() override;

    int MaxLevel() const { return int(levelDefs.size()); }
    Ptr<SeasonLevelDef> GetLevelDef(int level) const;
    const std::vector<Ptr<SeasonRewardSchemaDef>>& GetRewardListForSeason(int seasonId) const;   // by level
    const std::vector<Ptr<SeasonChallengeSchemaDef>>& GetChallengesForSeason(int seasonId) const;
    std::vector<Ptr<SeasonPassDef>> GetAvailableSeasonPasses(int seasonId) const;   // the lowest first
    Ptr<SeasonSaleDef> GetSaleForType(int seasonId, eSeasonSaleType type, DateTime now) const;
    bool HasASale(int seasonId, eSeasonSaleType type, DateTime now) const {
        return bool(GetSaleForType(seasonId, type, now));
    }

    Ptr<SeasonDef> CurrentSeason(DateTime now) const;   // none between seasons and after the last
    Ptr<SeasonDef> NextSeason(DateTime now) const;
    // That season or, when the calendar has left it behind, a later one with its theme and its rewards.
    Ptr<SeasonDef> SeasonLike(int seasonId) const;

    std::vector<std::string> ErrorCheck() const override;

private:
    void ReadSeasonTimes();
    void SortSales();

    IntMap<Ptr<SeasonLevelDef>> levels;
    IntMap<std::vector<Ptr<SeasonRewardSchemaDef>>> rewardsBySeason;
    IntMap<std::vector<Ptr<SeasonChallengeSchemaDef>>> challengesBySeason;
    IntMap<std::vector<Ptr<SeasonSaleDef>>> salesBySeason;
    std::vector<Ptr<SeasonDef>> seasonsByStart;
};
