#include "battle_hud/CmpArenaTitle.hpp"
#include "account/PlayerManager.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/DefManager.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(CmpArenaTitle, KivCmp, CmpArenaTitle_Animator, ArenaLabel_Label, PrepareLabel_Label,
          LeagueIcon_Sprite)

void CmpArenaTitle::SetContent() {
    const int tier = PlayerManager::ArenaTier();
    const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(tier);
    ArenaLabel_Label->SetText(arena ? arena->Name() : "");
    LeagueIcon_Sprite->SetSprite("league_" + std::to_string(tier));
    CmpArenaTitle_Animator->speed = 0;
    CmpArenaTitle_Animator->Play();
}

void CmpArenaTitle::SetPrepareText(const std::string& text) { PrepareLabel_Label->SetText(text); }

void CmpArenaTitle::PlayIntro() {
    Show();
    CmpArenaTitle_Animator->speed = 1;
    CmpArenaTitle_Animator->Play();
}

void CmpArenaTitle::PlayOutro() { CmpArenaTitle_Animator->Play("CmpArenaTitleOutroAnim"); }
