/*
 * Shows an arena's name and icon with an animated entrance and exit. SetContent holds the
 * animation still, PlayIntro lets it run, and PlayOutro switches to the closing clip.
 */
#include "battle_hud/CmpArenaTitle.hpp"
#include "definitions/ArenaDef.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(CmpArenaTitle, KivCmp, CmpArenaTitle_Animator, ArenaLabel_Label, PrepareLabel_Label,
          LeagueIcon_Sprite)

void CmpArenaTitle::SetContent(int arenaId) {
    const auto arena = KivDefinition::LookupDefinition<ArenaDef>(arenaId);
    ArenaLabel_Label->SetText(arena ? arena->Name() : "");
    LeagueIcon_Sprite->SetSprite(arena ? arena->LeagueIconName() : "");
    // Playing at speed zero holds the pose until PlayIntro sets the speed to 1. PlayOutro doesn't
    // set it, so it relies on PlayIntro having run.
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
