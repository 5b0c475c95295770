#pragma once
#include "core/IntMap.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"

class ArenaDataFile : public KivJSONDefinitionFile<ArenaDataFile> {
public:
    static constexpr int TUTORIAL_ARENA_TIER_NUMBER = 0;

    int winLimitRefreshHours = 0;
    int winLimit = 0;
    std::vector<Ptr<ArenaDef>> arenas;

    void OnEnabled() override;
    Ptr<ArenaDef> GetArenaForTierNumber(int tierNumber) const;            // none when there is no such tier
    bool IsMaxArena(int tierNumber, DateTime now) const;                  // players cannot get further yet
    std::string TextWithArena(const char* token, int tierNumber) const;   // fills in {TIER} and {ARENANAME}

private:
    IntMap<Ptr<ArenaDef>> byTierNumber;
};
