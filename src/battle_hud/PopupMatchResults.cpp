#include "battle_hud/PopupMatchResults.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "app/Morvane.hpp"
#include "battle/Game.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/InputManager.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(PopupMatchResults, PopupWindow, ResultLabel_Label, OurStatsName_Label, TheirStatsName_Label,
          OurStatsTrophiesValue_Label, TheirStatsTrophiesValue_Label, RewardLabel_Label,
          LoseNoRewardLabel_Label, LoseKilledBy_Label, chestRarityLabel_Label, coinAmountLabel_Label,
          crownAmountLabel_Label, PlayerIcon_Sprite, OpponentIcon_Sprite, chestIcon_Sprite, OurHeart1_Sprite,
          OurHeart2_Sprite, OurHeart3_Sprite, TheirHeart1_Sprite, TheirHeart2_Sprite, TheirHeart3_Sprite,
          VictoryDetails_Transform, OurTrophies_Transform, TheirTrophies_Transform, ChestContainer_Transform,
          CoinContainer_Transform, CrownContainer_Transform, OkContainer_Transform,
          SpinnerContainer_Transform, Spoils_Grid, OkButton_KivButton)

constexpr int MOST_ATTEMPTS = 3;         // to hear what the match has brought
constexpr float BEFORE_ATTEMPT = 0.5f;   // real seconds
constexpr float COUNT_SECONDS = 0.5f, HEART_SECONDS = 0.3f;
constexpr float CLICKED_MULT = 0.1f;
constexpr float FADE_SECONDS = 0.5f;   // from the battle to the hub

void PopupMatchResults::OnCreated() {
    spinner = CmpSpinner::Spawn(SpinnerContainer_Transform);
    OkButton_KivButton->clickCallback = [this] {
        SetEnabledTo(OkButton_KivButton, false);
        ScreenOverlay::instance->FadeOverlay(Color::BLACK, 0, 1, FADE_SECONDS, [] {
            Morvane::instance->LeaveGame();
            ScreenOverlay::instance->FadeOverlay(Color::BLACK, 1, 0, FADE_SECONDS);
        });
    };
}

void PopupMatchResults::Init() {
    PopupWindow::Init();
    const MatchUpdate::MatchEndData& end = *Game::instance->results;
    const bool isFirst = end.Team0Data.PlayerId == PlayerManager::PlayerId();
    own = isFirst ? end.Team0Data : end.Team1Data;
    other = isFirst ? end.Team1Data : end.Team0Data;
    draw = end.winningTeam < 0;
    victory = end.winningTeam == own.Team;
    rewards = {};
    currentClickMult = 1;
    SetEnabledTo(OkButton_KivButton, true);
    for (const auto& later :
         {ChestContainer_Transform, CoinContainer_Transform, CrownContainer_Transform, OkContainer_Transform,
          RewardLabel_Label->transform, LoseNoRewardLabel_Label->transform, LoseKilledBy_Label->transform})
        SetActiveTo(later, false);
    ShowOutcome();
}

void PopupMatchResults::ShowOutcome() {
    ResultLabel_Label->SetText(KivLoc::GetText(draw      ? "ui_popup_match_results_draw"
                                               : victory ? "ui_popup_match_results_victory"
                                                         : "ui_popup_match_results_defeat"));
    ResultLabel_Label->SetColor(victory ? Color{1, 0.85f, 0.35f, 1} : Color::WHITE);
    SetActiveTo(VictoryDetails_Transform, victory);
    const Game& game = *Game::instance;
    const auto show = [](const RuvududoPlayerData& player, Label& name, Sprite& icon) {
        name.SetText(player.name);
        const auto def = KivDefinition::LookupDefinition<PlayerProfileIconDef>(player.profileIconId);
        icon.SetSprite(def ? def->SpriteName() : "");
    };
    show(game.myPlayerData, *OurStatsName_Label, *PlayerIcon_Sprite);
    show(game.theirPlayerData, *TheirStatsName_Label, *OpponentIcon_Sprite);
    for (const auto& heart : {OurHeart1_Sprite, OurHeart2_Sprite, OurHeart3_Sprite})
        heart->SetSprite("Icon_PlayerHeart");
    for (const auto& heart : {TheirHeart1_Sprite, TheirHeart2_Sprite, TheirHeart3_Sprite})
        heart->SetSprite("Icon_EnemyHeart");
    for (const auto& trophies : {OurTrophies_Transform, TheirTrophies_Transform})
        SetActiveTo(trophies, !PlayerManager::InTrainingArena());
    OurStatsTrophiesValue_Label->SetText("");
    TheirStatsTrophiesValue_Label->SetText("");
    LoseKilledBy_Label->SetText(KilledBy());
}

// Who struck the last blow.
std::string PopupMatchResults::KilledBy() const {
    const DamageData& blow = Game::instance->results->killedByDamageData;
    const auto name = [id = blow.sourceTypeDefId]<class T>(const T*) {
        const auto def = KivDefinition::LookupDefinition<T>(id);
        return def ? KivLoc::GetText(def->killedByToken) : "";
    };
    std::string who;
    if (blow.sourceType == eDamageSourceType::Ruvududo) who = name((RuvududoDef*)nullptr);
    if (blow.sourceType == eDamageSourceType::TeamFighter) who = name((TeamFighterDef*)nullptr);
    if (blow.sourceType == eDamageSourceType::Engine) who = name((EngineDef*)nullptr);
    if (blow.sourceType == eDamageSourceType::Spell) who = name((SpellDef*)nullptr);
    if (who.empty() || draw) return "";
    return Replaced(KivLoc::GetText(victory ? "ui_victory_with" : "ui_defeated_by"), "{NAME}", who);
}

void PopupMatchResults::Tick(float dt) {
    PopupWindow::Tick(dt);
    spinner->Tick(dt);
    if (Morvane::input->SystemClicked()) currentClickMult = CLICKED_MULT;
}

Seconds PopupMatchResults::Pause() const { return {COUNT_SECONDS * currentClickMult}; }

Routine PopupMatchResults::TransInCR() {
    KivAudio::PlaySound(eSoundFXType::StatContainerScrape);
    co_yield PopupWindow::TransInCR();
    currentClickMult = 1;
    GAME::FlashAndPop(ResultLabel_Label);
    StartRoutine(ShowChestResultsCR());
}

// The server reckons the match at its own pace.
Routine PopupMatchResults::AskForRewardsCR() {
    spinner->SetActiveTo(true);
    for (int attempt = 0; attempt < MOST_ATTEMPTS && !rewards.received; ++attempt) {
        co_yield RealSeconds{BEFORE_ATTEMPT};
        bool waits = true;
        const auto answered = std::make_shared<std::optional<Rewards>>();
        PlayerDataMediator::CheckMatchResults(
            [answered](const MatchResultsResponse& answer) {
                *answered = Rewards{answer.success, answer.newChestId, int(answer.softCurrency),
                                    answer.crownsToSpawn};
            },
            [answered] { *answered = Rewards{}; });
        while (waits) {
            co_yield NextFrame{};
            waits = !answered->has_value();
        }
        rewards = **answered;
    }
    spinner->SetActiveTo(false);
}

Routine PopupMatchResults::ShowChestResultsCR() {
    const std::array ourHearts = {OurHeart1_Sprite, OurHeart2_Sprite, OurHeart3_Sprite},
                     theirHearts = {TheirHeart1_Sprite, TheirHeart2_Sprite, TheirHeart3_Sprite};
    const auto asks = StartRoutine(AskForRewardsCR());
    const auto lose = [](const Ref<Sprite>& heart) {
        heart->SetSprite("Icon_LostHeart");
        KivCR::Pop(heart->transform, 0.2f, 0.2f);
    };
    for (size_t lost = 0; lost < ourHearts.size(); ++lost) {
        const size_t last = ourHearts.size() - 1 - lost;
        if (lost >= own.HeroKOs && lost >= other.HeroKOs) break;
        co_yield Seconds{HEART_SECONDS * currentClickMult};
        if (lost < other.HeroKOs) lose(ourHearts[last]);
        if (lost < own.HeroKOs) lose(theirHearts[last]);
        KivAudio::PlaySound(eSoundFXType::HeartExplode);
    }
    if (!PlayerManager::InTrainingArena()) {
        OurStatsTrophiesValue_Label->SetText(PlusMinusString(own.TrophyDelta));
        TheirStatsTrophiesValue_Label->SetText(PlusMinusString(other.TrophyDelta));
        GAME::FlashAndPop(OurStatsTrophiesValue_Label);
        GAME::FlashAndPop(TheirStatsTrophiesValue_Label);
        KivAudio::PlaySound(eSoundFXType::StatFinalTicker);
        co_yield Pause();
    }
    co_yield asks;

    const auto chest = rewards.newChestId > 0 ? PlayerManager::GetChest(rewards.newChestId) : nullptr;
    const auto chestDef = chest ? KivDefinition::LookupDefinition<ChestDef>(chest->chestDefId) : nullptr;
    const bool hasAny = chestDef || rewards.coins > 0 || rewards.crowns > 0;
    const auto& heading = hasAny ? RewardLabel_Label : LoseNoRewardLabel_Label;
    SetActiveTo(heading, true);
    GAME::FlashAndPop(heading);
    // All take their places first, so that the later ones do not push the earlier ones aside.
    SetActiveTo(ChestContainer_Transform, bool(chestDef));
    SetActiveTo(CoinContainer_Transform, rewards.coins > 0);
    SetActiveTo(CrownContainer_Transform, rewards.crowns > 0);
    Spoils_Grid->Reposition();
    for (const auto& block : {ChestContainer_Transform, CoinContainer_Transform, CrownContainer_Transform})
        SetActiveTo(block, false);
    if (chestDef) {
        chestIcon_Sprite->SetSprite(chestDef->icon);
        chestRarityLabel_Label->SetText(LocalizedName(chestDef->rarity));
        chestRarityLabel_Label->SetColor(GameDefinition().GetRarityColor(chestDef->rarity));
        co_yield RevealCR(ChestContainer_Transform, {}, 0, int(eSoundFXType::RewardChest));
    }
    if (rewards.coins > 0)
        co_yield RevealCR(CoinContainer_Transform, coinAmountLabel_Label, rewards.coins,
                          int(eSoundFXType::UI_ButtonCoins));
    if (rewards.crowns > 0)
        co_yield RevealCR(CrownContainer_Transform, crownAmountLabel_Label, rewards.crowns,
                          int(eSoundFXType::MatchCrown));
    if (!LoseKilledBy_Label->GetText().empty()) {
        SetActiveTo(LoseKilledBy_Label, true);
        GAME::FlashAndPop(LoseKilledBy_Label);
    }
    SetActiveTo(OkContainer_Transform, true);
    KivCR::Pop(OkContainer_Transform, 0.2f, 0.2f);
}

Routine PopupMatchResults::RevealCR(Ref<Transform> block, Ref<Label> amountLabel, int amount, int sound) {
    SetActiveTo(block, true);
    KivAudio::PlaySound(sound);
    KivCR::Pop(block, 0.2f * currentClickMult, 0.2f);
    if (amountLabel) {
        amountLabel->SetText("+0");
        GAME::CountUp(amountLabel, 0, amount,
                      {.countTime = COUNT_SECONDS * currentClickMult,
                       .countCurve = KivUI::curves().reallyFastToSlow,
                       .usePlusMinus = true});
    }
    co_yield Pause();
}
