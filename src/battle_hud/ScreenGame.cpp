#include "battle_hud/ScreenGame.hpp"
#include "app/Morvane.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/CmpDamage.hpp"
#include "battle_hud/PopupMatchResults.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/PopupDialogue.hpp"

KV_RECORD(ScreenGame, UIBase, Numbers_Transform, Card1_Transform, Card2_Transform, Card3_Transform,
          Ability1_Transform, Ability2_Transform, Ability3_Transform, Field_KivButton, OwnName_Label,
          OtherName_Label, OwnLevel_Label, OtherLevel_Label, TimerLabel_Label, ManaLabel_Label,
          Announcement_Label, OwnHealth_Sprite, OtherHealth_Sprite, OwnIcon_Sprite, OtherIcon_Sprite,
          ManaFill_Sprite, NextCard_Sprite, OwnHeart1_Sprite, OwnHeart2_Sprite, OwnHeart3_Sprite,
          OtherHeart1_Sprite, OtherHeart2_Sprite, OtherHeart3_Sprite)

constexpr float END_SECONDS = 3;   // from the last blow to the results

void ScreenGame::OnCreated() {
    instance = this;
    BindChildren(*object, *this);
    const Ref<Transform> cardPlaces[] = {Card1_Transform, Card2_Transform, Card3_Transform};
    const Ref<Transform> abilityPlaces[] = {Ability1_Transform, Ability2_Transform, Ability3_Transform};
    for (int i = 0; i < 3; ++i) {
        cards.push_back(CmpCardButton::Spawn(cardPlaces[i], [i] { Game::instance->UseCard(i); }));
        abilities.push_back(
            CmpAbilityButton::Spawn(abilityPlaces[i], [i] { Game::instance->UseAbility(i); }));
    }
    Field_KivButton->pressCallback = [] { Game::instance->TouchField(); };
}

void ScreenGame::SetContent(const UIContent& content) {
    UIBase::SetContent(content);
    const Game& game = *Game::instance;
    const auto show = [](const Game::Side& side, Label& name, Label& level, Sprite& icon) {
        name.SetText(side.name);
        level.SetNumber(side.level);
        if (const auto def = KivDefinition::LookupDefinition<PlayerProfileIconDef>(side.profileIconId))
            icon.SetSprite(def->SpriteName());
    };
    show(game.own, *OwnName_Label, *OwnLevel_Label, *OwnIcon_Sprite);
    show(game.other, *OtherName_Label, *OtherLevel_Label, *OtherIcon_Sprite);
    announced.clear();
    SetActiveTo(Announcement_Label, false);
}

static void ShowSide(const Game::Side& side, Sprite& health, const std::array<Ref<Sprite>, 3>& hearts,
                     const char* heart) {
    const auto& hero = side.hero;
    health.SetFillAmount(hero && !hero->isDead && hero->maxHealth > 0 ? hero->health / hero->maxHealth : 0);
    for (int i = 0; i < 3; ++i)
        hearts[size_t(i)]->SetSprite(i < side.info.heroLivesLeft ? heart : "Icon_LostHeart");
}

void ScreenGame::Tick(float dt) {
    UIBase::Tick(dt);
    if (!Game::instance) return;
    const Game& game = *Game::instance;
    ShowSide(game.own, *OwnHealth_Sprite, {OwnHeart1_Sprite, OwnHeart2_Sprite, OwnHeart3_Sprite},
             "Icon_PlayerHeart");
    ShowSide(game.other, *OtherHealth_Sprite, {OtherHeart1_Sprite, OtherHeart2_Sprite, OtherHeart3_Sprite},
             "Icon_EnemyHeart");

    const BattleDefsFile& rules = *DefManager::battleDefsFile;
    const auto& info = game.own.info;
    ManaLabel_Label->SetNumber(int(info.mana));
    ManaFill_Sprite->SetFillAmount(info.mana / rules.maxMana);
    for (size_t i = 0; i < cards.size(); ++i) {
        cards[i]->Refresh(info.tfSpawnData[i], info.mana, game.pendingSpell == int(i));
        abilities[i]->Refresh(info.abilityData[i]);
    }
    const auto next = KivDefinition::LookupDefinition<CardDef>(info.nextCardDefId);
    NextCard_Sprite->SetSprite(next ? next->IconName() : "");

    const bool overtime = game.state == eGameState::Overtime;
    const float length = overtime ? rules.overtimeLength : rules.matchLength;
    const bool runs = overtime || game.state == eGameState::Match;
    TimerLabel_Label->SetNumber(int(std::ceil(std::max(runs ? length - game.stateTime : length, 0.0f))));
    if (game.state == eGameState::ReadyFight)
        Announce(KivLoc::GetText("ui_battle_ready"));
    else if (game.state == eGameState::Match && game.stateTime < 1)
        Announce(KivLoc::GetText("ui_battle_fight"));
    else if (overtime && game.stateTime < 1)
        Announce(KivLoc::GetText("ui_battle_overtime"));
}

void ScreenGame::Announce(const std::string& text) {
    if (std::exchange(announced, text) == text) return;
    Announcement_Label->SetText(text);
    SetActiveTo(Announcement_Label, true);
    Announcement_Label->SetAlpha(1);
    KivCR::Pop(Announcement_Label->transform, 0.25f, 0.5f);
    GAME::RunCR(KivCR::FadeCR(Announcement_Label, 1, 0, 0.4f, {}, 1.2f));
}

void ScreenGame::ShowDamage(Vec3 fieldPlace, int damage) {
    CmpDamage::Show(Numbers_Transform, KivUICoordinates::WorldToUI(fieldPlace), damage);
}

void ScreenGame::ShowEnd() { StartRoutine(EndCR()); }

Routine ScreenGame::EndCR() {
    const int winner = Game::instance->result->winningTeam;
    const bool won = winner == Game::instance->own.teamId;
    Announce(KivLoc::GetText(winner < 0 ? "ui_popup_match_results_draw"
                             : won      ? "ui_popup_match_results_victory"
                                        : "ui_popup_match_results_defeat"));
    co_yield Seconds{END_SECONDS};
    KivUI::Show<PopupMatchResults>();
}

void ScreenGame::ShowLost() {
    Morvane::QueuePopupDialogue({.title = KivLoc::GetText("ui_initial_connection_error_title"),
                                 .message = KivLoc::GetText("ui_initial_connection_error_message"),
                                 .showCloseButton = false,
                                 .canCloseWithEscape = false,
                                 .buttonText = KivLoc::GetText("ui_common_ok"),
                                 .buttonCallback = [] { Morvane::instance->LeaveGame(); }});
}

void ScreenGame::Cleanup() { UIBase::Cleanup(); }
