#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"

class SeasonDef;
struct ParticleEffectArgs;
struct PlayerSeasonInst;

constexpr int LAST_SECONDS = 10;   // before a season, which are counted down on the season's page

PlayerSeasonInst& LiveSeason();   // the account's record, which answers of the server change

// These three go by the server's clock, so that a device whose own is wrong sees what the server will say.
Ptr<SeasonDef> RunningSeason();   // that of the record, until it ends or the next one is counted down to
Ptr<SeasonDef> ComingSeason();    // after that of the record; it may have begun
bool NewSeasonIsNear();

bool IsRunning(int seasonId);     // what is sold for a season goes with it
bool CanStillBuy(int seasonId);   // once that is confirmed: the player reads that it is too late

void ShowLevelUp(Vec3 position, const ParticleEffectArgs& effect);
