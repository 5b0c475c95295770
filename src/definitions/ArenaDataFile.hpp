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
    Ptr<ArenaDef> GetArenaForTierNumber(int tierNumber) const;   // none when there is no such tier
    // Fills in {TIER} and {ARENANAME}: the number alone says little, for an arena is known by its name.
    std::string TextWithArena(const char* token, int tierNumber) const;
    bool IsMaxArena(int tierNumber, DateTime now) const;         // players cannot get further yet

private:
    IntMap<Ptr<ArenaDef>> byTierNumber;
};
