/*
 * Decides by the server's clock which season is in force and which comes next. NewSeasonIsNear
 * builds on ComingSeason, RunningSeason on NewSeasonIsNear, and IsRunning and CanStillBuy on
 * RunningSeason, so a change to ComingSeason also reaches what can be bought. Nothing is cached
 * here: the record and the clock are read again at every call.
 */
#include "screens/seasons/SeasonTools.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/SeasonRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "tuning/EffectTuning.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivUI.hpp"
#include "ui/UIBase.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/CmpText.hpp"
#include "ui/popups/PopupDialogue.hpp"

PlayerSeasonInst& LiveSeason() { return *PlayerManager::playerData->seasonInst; }

Ptr<SeasonDef> RunningSeason() {
    const auto season = LiveSeason().valid ? LiveSeason().Def() : nullptr;
    // With 11 seconds to the next start the record's season still runs; with 10 the answer is
    // null, even if its own end lies later. A next season that has already begun gives a negative
    // difference and so ends it too.
    return season && KivApiServer::CurrentDateTime() < season->endDateTime && !NewSeasonIsNear() ? season
                                                                                                 : nullptr;
}

Ptr<SeasonDef> ComingSeason() {
    const auto& file = DefManager::seasonsDataFile;
    if (!file) return nullptr;
    const DateTime now = KivApiServer::CurrentDateTime();
    const auto current = file->CurrentSeason(now);
    if (!current) return file->NextSeason(now);
    // While the file is in season 5, a record of season 5 gives the one after it; a record of
    // season 4 gives 5, which has already begun.
    return LiveSeason().valid && current->id <= LiveSeason().seasonId ? current->nextSeasonDef : current;
}

bool IsRunning(int seasonId) {
    const auto running = RunningSeason();
    return running && running->id == seasonId;
}

bool CanStillBuy(int seasonId) {
    if (IsRunning(seasonId)) return true;
    KivUI::Show<PopupDialogue>(
        OkMessage("ui_bundle_popup_expired", "ui_collect_challenge_season_over_title"));
    return false;
}

bool NewSeasonIsNear() {
    const auto coming = ComingSeason();
    return coming && (coming->startDateTime - KivApiServer::CurrentDateTime()).WholeSeconds() <= LAST_SECONDS;
}

void ShowLevelUp(Vec3 position, const ParticleEffectArgs& effect) {
    KivAudio::PlaySound(eSoundFXType::PlayerLevelTick);
    KivAudio::PlaySound(eSoundFXType::LevelupBurst);
    CmpText::Spawn(KivUI::uiOverlay->transform, position, GameDefinition().seasonLevelUpEffect,
                   KivLoc::GetText("ui_level_up"));
    CmpParticleEffect::Spawn(effect, Vec2(position));
}
