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
    // None when there is no such tier. maxArena: players cannot get further now.
    Ptr<ArenaDef> GetArenaForTierNumber(int tierNumber, bool* maxArena = nullptr) const;

private:
    IntMap<Ptr<ArenaDef>> byTierNumber;
};
