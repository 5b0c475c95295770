/*
 * Presents the end of a battle step by step: outcome, names, lost hearts, crown, trophies, then
 * the spoils that the server reports, and at last the OK button. SetContent clears what an earlier
 * showing left, Init works out which side won, and TransInCR runs the sequence. The question to
 * the server runs beside the animations and is joined before the spoils. A tap sets
 * clickedToSpeedUp, which later steps read for their durations. Closing cleans up and leads
 * through black to the hub.
 */
#include "battle_hud/PopupMatchResults.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/CmpLifeContainer.hpp"
#include "battle_hud/MatchEvaluator.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/InputManager.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/team/KSecrets.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(PopupMatchResultContent, void)
KV_RECORD(MatchResultSide, Component, StatsTrophiesValue_Label, Trophies_Widget, StatsName_Label, Icon_Sprite,
          Crown_Sprite, IconTexture_TextureWidget, LifeContainer_Grid)
KV_RECORD(PopupMatchResults, PopupWindow, winDimTint, loseDimTint, drawDimTint, Our_MatchResultSide,
          Their_MatchResultSide, ResultLabel_KivLabel, chestLabel_KivLabel, RewardLabel_Label,
          LoseNoRewardLabel_Label, LoseKilledBy_Label, chestRarityLabel_Label, coinAmountLabel_Label,
          crownAmountLabel_Label, crownLabel_Label, chestIcon_Sprite, coinIcon_Sprite, crownIcon_Sprite,
          VictoryDetails_Transform, LoseDetails_Transform, DrawDetails_Transform, ChestContainer_Transform,
          CoinContainer_Transform, CoinMaxReachedContainer_Transform, CoinAmountContainer_Transform,
          CrownContainer_Transform, SpinnerContainer_Transform, OkContainer_Widget, Spoils_Grid,
          OkButton_KivButton)

constexpr int MOST_ATTEMPTS = 3;         // to hear what the match has brought
constexpr float BEFORE_ATTEMPT = 0.5f;   // real seconds
constexpr float LONGEST_WAIT = 5.5f;     // for all of them; what comes later still reaches the account
constexpr float COUNT_SECONDS = 0.5f, HEART_SECONDS = 0.3f, POP_SECONDS = 0.2f, POP_GROWTH = 0.2f;
constexpr float CLICKED_MULT = 0.1f;
constexpr float FADE_SECONDS = 0.5f;   // from the battle to the hub

// Undoes the zero alpha that SetUp and SetContent left, then pops the widget. The returned handle
// lets a caller wait for the pop; some callers start several and wait for one.
static RoutineHandle Appear(const Ref<Widget>& widget, float popTime) {
    widget->SetAlpha(1);
    return GAME::FlashAndPop(widget, POP_GROWTH, popTime);
}

// Fills the panel and makes it ready for the reveal. Whether the crown and the trophies belong
// there at all is kept in their active state, while the alpha of 0 only hides them until their
// turn comes. So RevealCrown can run on both sides without asking who won.
void MatchResultSide::SetUp(const RuvududoPlayerData& player, bool isEnemy, bool showsTrophies, bool hasWon) {
    StatsName_Label->SetText(player.name);
    ProfilePicture::Show(player.profileIconId, Icon_Sprite, IconTexture_TextureWidget, player.facebookId);
    CmpLifeContainer::SpawnRow(hearts, *LifeContainer_Grid, isEnemy);
    SetActiveTo(Crown_Sprite, showsTrophies && hasWon);
    SetActiveTo(Trophies_Widget, showsTrophies);
    for (const Ref<Widget>& later : std::initializer_list<Ref<Widget>>{
             StatsName_Label, Icon_Sprite, IconTexture_TextureWidget, Crown_Sprite, Trophies_Widget})
        later->SetAlpha(0);
}

// The three pops start together and last equally long, so the handle of the name stands for all of
// them.
RoutineHandle MatchResultSide::RevealName(float popTime) {
    Appear(Icon_Sprite, popTime);
    Appear(IconTexture_TextureWidget, popTime);
    return Appear(StatsName_Label, popTime);
}

RoutineHandle MatchResultSide::RevealCrown(float popTime) { return Appear(Crown_Sprite, popTime); }

// Counts from the end of the row: of three hearts, fromLast 0 takes index 2 and fromLast 2 takes
// index 0. fromLast must be below HeartCount(), since the unsigned subtraction would wrap around
// otherwise.
void MatchResultSide::LoseHeart(size_t fromLast) {
    hearts[hearts.size() - 1 - fromLast]->SetActive(false, true);
}

void PopupMatchResults::OnCreated() {
    spinner = CmpSpinner::Spawn(SpinnerContainer_Transform);
    OkButton_KivButton->clickCallback = [this] { Close(); };
}

void PopupMatchResults::SetContent(const UIContent& given) {
    content = given.As<PopupMatchResultContent>();
    rewards = {};
    clickedToSpeedUp = false;
    for (const auto& block : {ChestContainer_Transform, CoinContainer_Transform, CrownContainer_Transform})
        Hide(block);
    for (const auto& later : {RewardLabel_Label, LoseNoRewardLabel_Label, LoseKilledBy_Label})
        later->SetAlpha(0);
    // Shown again at the end of TransInCR, so the popup cannot be closed by its button halfway
    // through.
    Hide(OkContainer_Widget);
}

void PopupMatchResults::Init() {
    PopupWindow::Init();
    const MatchUpdate::MatchEndData& end = content->results;
    const bool isFirst = end.Team0Data.PlayerType == ePlayerType::Player &&
                         end.Team0Data.PlayerId == PlayerManager::PlayerId();
    myTeamData = isFirst ? end.Team0Data : end.Team1Data;
    theirTeamData = isFirst ? end.Team1Data : end.Team0Data;
    // A negative winningTeam stands for a draw.
    draw = end.winningTeam < 0;
    victory = end.winningTeam == myTeamData.Team;
    // Modes other than the regular one skip SeeOutcome and leave a blank record; RewardsOf gives
    // nothing for a playerId of 0.
    known =
        end.gameMode == eGameMode::Regular ? PlayerDataMediator::SeeOutcome(victory, draw) : KnownMatches{};
    if (victory && theirTeamData.PlayerType == ePlayerType::Player &&
        PlayerManager::IsFriend(theirTeamData.PlayerId))
        KSecrets::Tick(eSecretType::BeatFriend);

    const bool showsTrophies = !PlayerManager::InTrainingArena();
    Our_MatchResultSide->SetUp(Game::instance->myPlayerData, false, showsTrophies, victory);
    // The extra test for a draw keeps the crown from both sides: that we did not win does not yet
    // mean that the opponent did.
    Their_MatchResultSide->SetUp(Game::instance->theirPlayerData, true, showsTrophies, !victory && !draw);
    ShowOutcome();
}

void PopupMatchResults::ShowOutcome() {
    const bool lose = !victory && !draw;
    ResultLabel_KivLabel->SetToken(draw      ? "ui_popup_match_results_draw"
                                   : victory ? "ui_popup_match_results_victory"
                                             : "ui_popup_match_results_defeat");
    ResultLabel_KivLabel->SetColorAndStroke(victory ? eLabelColorType::RoyalYellow : eLabelColorType::White,
                                            lose ? eLabelStrokeType::Red : eLabelStrokeType::Purple);
    Dim_Sprite->SetColor(draw ? drawDimTint : victory ? winDimTint : loseDimTint);
    SetActiveTo(VictoryDetails_Transform, victory);
    SetActiveTo(LoseDetails_Transform, lose);
    SetActiveTo(DrawDetails_Transform, draw);
    LoseKilledBy_Label->SetText(LastLine());
}

template <class T> static std::string KilledByName(int defId) {
    const auto def = KivDefinition::LookupDefinition<T>(defId);
    return def && !def->killedByToken.empty() ? KivLoc::GetText(def->killedByToken) : "";
}

// A fallen castle decides, however many hearts are left. Then the coach's tip, or else who struck the last blow.
std::string PopupMatchResults::LastLine() const {
    const Game& game = *Game::instance;
    const auto castle = draw ? nullptr : game.GetEngine(victory ? game.TheirTeamId() : game.OurTeamId());
    const std::string line = TipOrLastBlow();
    if (!castle || !castle->dead) return line;
    const std::string fell = KivLoc::GetText(victory ? "ui_their_castle_fell" : "ui_our_castle_fell");
    return line.empty() ? fell : fell + '\n' + line;
}

std::string PopupMatchResults::TipOrLastBlow() const {
    // After a defeat the tip goes first, and the blow fills in when there is none. After a victory
    // no tip is asked for. A draw returns here even with an empty tip, so it never names a blow.
    if (std::string tip = victory ? "" : MatchEvaluator::GetFinalTip(); !tip.empty() || draw) return tip;
    const DamageData& blow = content->results.killedByDamageData;
    std::string who;
    switch (blow.sourceType) {
    case eDamageSourceType::Ruvududo: who = KilledByName<RuvududoDef>(blow.sourceTypeDefId); break;
    case eDamageSourceType::TeamFighter: who = KilledByName<TeamFighterDef>(blow.sourceTypeDefId); break;
    case eDamageSourceType::Engine: who = KilledByName<EngineDef>(blow.sourceTypeDefId); break;
    case eDamageSourceType::Spell: who = KilledByName<SpellDef>(blow.sourceTypeDefId); break;
    default: break;
    }
    return who.empty() ? "" : TextWith(victory ? "ui_victory_with" : "ui_defeated_by", "{NAME}", who);
}

void PopupMatchResults::Tick(float dt) {
    PopupWindow::Tick(dt);
    if (Morvane::input && Morvane::input->SystemClicked()) clickedToSpeedUp = true;
}

// Reads the flag at the moment of the call, so a tap shortens the steps that start after it and
// not the one that is running. A heart's 0.3 seconds become 0.03.
float PopupMatchResults::Hurried(float seconds) const {
    return clickedToSpeedUp ? seconds * CLICKED_MULT : seconds;
}
// After a tap this is no wait at all, where Hurried would still leave a tenth.
Seconds PopupMatchResults::Pause() const { return {clickedToSpeedUp ? 0 : COUNT_SECONDS}; }

RoutineHandle PopupMatchResults::Reveal(const Ref<Widget>& widget) const {
    return Appear(widget, Hurried(POP_SECONDS));
}

Routine PopupMatchResults::TransInCR() {
    KivAudio::PlaySound(eSoundFXType::StatContainerScrape);
    co_yield PopupWindow::TransInCR();
    // Taps during the opening transition do not count as a wish to hurry the results.
    clickedToSpeedUp = false;
    co_yield Reveal(ResultLabel_KivLabel->GetComponent<Label>());
    co_yield ShowChestResultsCR();
    Show(OkContainer_Widget);
    StartRoutine(FadeInCR(OkContainer_Widget));
}

// Turns an answer into what the spoils show. The order of the tests matters: a match that does not
// count has no rewards, and one that the server has not counted is told as such before the rewards
// in the answer are read.
PopupMatchResults::Rewards PopupMatchResults::RewardsOf(const MatchResultsResponse& answer,
                                                        const KnownMatches& known) {
    if (known.playerId == 0) return {};
    // known already holds this match. After a twelfth win known.wins is 12, and an answer with 11
    // shows that the server left it out.
    if (answer.newWins < known.wins || answer.newLosses < known.losses || answer.newDraws < known.draws)
        return {.isUncounted = true};
    // The answer carries the id of the chest in the account and not that of its kind, so it takes
    // two lookups. If either finds nothing, no chest is shown.
    const auto chest = answer.newChestId > 0 ? PlayerManager::GetChest(answer.newChestId) : nullptr;
    return {.chest = chest ? KivDefinition::LookupDefinition<ChestDef>(chest->chestDefId) : nullptr,
            .coins = int(answer.softCurrency),
            .crowns = answer.crownsToSpawn,
            .showDailyMaxGold = answer.maxGoldReached,
            .showMaxChests = answer.newChestId <= 0 && PlayerManager::AreChestSlotsFull() &&
                             !PlayerManager::InTrainingArena()};
}

// The server reckons the match at its own pace, and may never answer. Any of the answers may be the one that tells.
Routine PopupMatchResults::AskForRewardsCR() {
    // Shared with the callbacks, because an answer may arrive when this routine has ended. An
    // empty optional means that no successful answer has come yet, which differs from an answer
    // without rewards.
    const auto told = std::make_shared<std::optional<Rewards>>();
    const double deadline = Clock::realtime + LONGEST_WAIT;
    spinner->SetActiveTo(true);
    for (int count = 0; count < MOST_ATTEMPTS && !*told && Clock::realtime < deadline; ++count) {
        // The pause goes before the question, and near the deadline it shrinks: with 0.2 seconds
        // left, 0.2 are waited instead of 0.5.
        co_yield RealSeconds{std::min(BEFORE_ATTEMPT, float(deadline - Clock::realtime))};
        const Signal ended;
        PlayerDataMediator::CheckMatchResults(
            [told, ended, known = known](const MatchResultsResponse& answer) {
                // known is captured by value and RewardsOf is static, so nothing here touches the
                // popup. The first successful answer wins, even if it belongs to an earlier
                // attempt; later ones leave it as it is.
                ended();
                if (answer.success && !*told) *told = RewardsOf(answer, known);
            },
            ended);
        while (!ended && !*told && Clock::realtime < deadline) co_yield NextFrame{};
    }
    // Without an answer in time these are empty rewards, and the results go on as if the match had
    // brought nothing.
    rewards = told->value_or(Rewards{});
    spinner->SetActiveTo(false);
}

Routine PopupMatchResults::ShowChestResultsCR() {
    // Starts to ask while the animations play, so that they use up part or all of the waiting
    // time.
    const RoutineHandle asks = StartRoutine(AskForRewardsCR());
    MatchResultSide &ours = *Our_MatchResultSide, &theirs = *Their_MatchResultSide;
    theirs.RevealName(Hurried(POP_SECONDS));
    co_yield ours.RevealName(Hurried(POP_SECONDS));
    // Each knocked-out hero costs the other side a heart, from the end of the row. With 3 hearts,
    // 2 KOs for us and 1 for them, the first round takes one heart from each side and the second
    // one only from theirs.
    for (size_t lost = 0; lost < ours.HeartCount(); ++lost) {
        if (lost < myTeamData.HeroKOs) {
            co_yield Seconds{Hurried(HEART_SECONDS)};
            theirs.LoseHeart(lost);
        }
        if (lost < theirTeamData.HeroKOs) ours.LoseHeart(lost);
    }
    if (!clickedToSpeedUp) co_yield Seconds{HEART_SECONDS};
    ours.RevealCrown(Hurried(POP_SECONDS));
    co_yield theirs.RevealCrown(Hurried(POP_SECONDS));
    // The last training battle has led out of the training by now.
    if (IsActive(ours.Trophies_Widget)) co_yield ShowTrophiesCR();

    // The spoils need rewards, which AskForRewardsCR writes as it ends, at the latest about
    // LONGEST_WAIT after its start.
    co_yield asks;
    co_yield ShowSpoilsCR();
    Appear(LoseKilledBy_Label, POP_SECONDS);
}

Routine PopupMatchResults::ShowTrophiesCR() {
    const Ref<Label> ours = Our_MatchResultSide->StatsTrophiesValue_Label,
                     theirs = Their_MatchResultSide->StatsTrophiesValue_Label;
    for (const auto& side : {Our_MatchResultSide, Their_MatchResultSide}) side->Trophies_Widget->SetAlpha(1);
    GAME::CountUpOptions count{.countTime = Hurried(COUNT_SECONDS),
                               .countCurve = KivUI::curves().reallyFastToSlow,
                               .usePlusMinus = true};
    // Started before the ticking sound is put into the options, so only our own count ticks.
    GAME::CountUp(theirs, 0, theirTeamData.TrophyDelta, count);
    count.tickSound = int(eSoundFXType::StatIncreaseTicker);
    if (!clickedToSpeedUp) {
        KivAudio::PlaySound(eSoundFXType::StatIncreaseTicker);
        const auto sound =
            myTeamData.TrophyDelta < 1 ? eSoundFXType::NegativeTrophies : eSoundFXType::StatFinalTicker;
        count.onFinished = [sound] { KivAudio::PlaySound(sound); };
    }
    GAME::CountUp(ours, 0, myTeamData.TrophyDelta, count);
    // Without a tap the pause equals the counting time of 0.5 seconds, so the numbers pop when
    // they have reached their end.
    co_yield Pause();
    Reveal(ours);
    co_yield Reveal(theirs);
}

Routine PopupMatchResults::ShowSpoilsCR() {
    struct Block {
        Ref<Transform> container;
        bool isShown;
        void (PopupMatchResults::*show)();
    };
    // The limit notices count as spoils too: reached daily gold shows the coin block even with 0
    // coins, while the missing room for a chest is told only after a victory.
    const std::array<Block, 3> blocks{
        {{ChestContainer_Transform, rewards.chest || (victory && rewards.showMaxChests),
          &PopupMatchResults::ShowChest},
         {CoinContainer_Transform, rewards.coins > 0 || rewards.showDailyMaxGold,
          &PopupMatchResults::ShowCoins},
         {CrownContainer_Transform, rewards.crowns > 0, &PopupMatchResults::ShowCrowns}}};
    // All take their places first, so that the later ones do not push the earlier ones aside.
    for (const Block& block : blocks) SetActiveTo(block.container, block.isShown);
    // Places are given out while the shown blocks are active. Hiding them afterwards is not
    // followed by another Reposition.
    Spoils_Grid->Reposition();
    for (const Block& block : blocks) Hide(block.container);

    const char* none = KivApiServer::IsSilent() ? "ui_server_silent" : "ui_popup_match_results_no_reward";
    // An uncounted match takes precedence over a silent server. The text is set even if there are
    // spoils, but fades in only when no block is shown.
    LoseNoRewardLabel_Label->GetComponent<KivLabel>()->SetToken(rewards.isUncounted ? "ui_match_not_saved"
                                                                                    : none);
    co_yield Reveal(RewardLabel_Label);
    if (std::ranges::none_of(blocks, &Block::isShown)) StartRoutine(FadeInCR(LoseNoRewardLabel_Label));
    for (const Block& block : blocks) {
        if (!block.isShown) continue;
        Show(block.container);
        (this->*block.show)();
        co_yield Pause();
    }
}

// Without a chest it tells that there was no room for one.
void PopupMatchResults::ShowChest() {
    const GameDef& tuning = GameDefinition();
    const Ptr<ChestDef>& chest = rewards.chest;
    const eRarityType rarity = chest ? chest->rarity : eRarityType::Common;
    chestIcon_Sprite->SetSprite(chest ? chest->icon : "StoreUI_Tab_ChestIcon");
    WidgetEffects::UseGreyScale(chestIcon_Sprite, !chest);
    chestLabel_KivLabel->SetToken(chest ? "ui_chest_title" : "ui_too_many_chests_title");
    chestLabel_KivLabel->SetColor(chest ? eLabelColorType::White : eLabelColorType::DisabledTextGrey);
    chestRarityLabel_Label->SetText(chest ? ItemRarityText(rarity) : KivLoc::GetText("ui_chest_title"));
    chestRarityLabel_Label->SetColor(tuning.GetRarityColor(rarity));
    if (const bool isLegendary = rarity == eRarityType::Legendary;
        isLegendary || rarity == eRarityType::Epic) {
        const Vec2 place = chestIcon_Sprite->transform->Position();
        CmpParticleEffect::Spawn(isLegendary ? tuning.legChestExplosion : tuning.epicChestExplosion, place);
        // Runs without end, so it is kept for Cleanup to destroy.
        chestGlowEffect = CmpParticleEffect::Spawn(
            isLegendary ? tuning.legChestSparkles : tuning.epicChestSparkles, place, {.infiniteLife = true});
    }
    Reveal(chestIcon_Sprite);
    Reveal(chestRarityLabel_Label);
    if (!clickedToSpeedUp)
        KivAudio::PlaySound(chest ? eSoundFXType::RewardChest : eSoundFXType::UI_ButtonNegative);
}

void PopupMatchResults::ShowCoins() {
    const bool isAtMost = rewards.showDailyMaxGold;
    SetActiveTo(CoinMaxReachedContainer_Transform, isAtMost);
    SetActiveTo(CoinAmountContainer_Transform, !isAtMost);
    WidgetEffects::UseGreyScale(coinIcon_Sprite, isAtMost);
    KivAudio::PlaySound(isAtMost ? eSoundFXType::UI_ButtonNegative : eSoundFXType::UI_ButtonCoins);
    if (isAtMost) return;
    Reveal(coinIcon_Sprite);
    Count(coinAmountLabel_Label, rewards.coins);
}

void PopupMatchResults::ShowCrowns() {
    Reveal(crownIcon_Sprite);
    Reveal(crownAmountLabel_Label);
    crownLabel_Label->GetComponent<KivLabel>()->SetToken(
        rewards.crowns == 1 ? "ui_popup_match_results_crown" : "ui_popup_match_results_crowns");
    Reveal(crownLabel_Label);
    KivAudio::PlaySound(eSoundFXType::MatchCrown);
    Count(crownAmountLabel_Label, rewards.crowns);
}

void PopupMatchResults::Count(const Ref<Label>& label, int amount) const {
    GAME::CountUp(label, 0, amount,
                  {.countTime = Hurried(COUNT_SECONDS), .countCurve = KivUI::curves().reallyFastToSlow});
}

void PopupMatchResults::Cleanup() {
    // The reference is emptied as the effect is destroyed, so a second Cleanup finds nothing left
    // to do; TransOutCR calls this method directly.
    if (chestGlowEffect) std::exchange(chestGlowEffect, {})->Destroy();
    spinner->SetActiveTo(false);
}

Routine PopupMatchResults::TransOutCR() {
    Cleanup();
    overlayBefore = {};   // the battle's widgets don't come back
    co_yield PopupWindow::TransOutCR();
    co_yield GoToMainMenu(content->returnToMainTab);
}

// The hub clears the stack, and with it ends the routine of whoever waits for this.
Routine PopupMatchResults::GoToMainMenu(eMainSelectionType tab) {
    const Ref<ScreenOverlay> overlay = ScreenOverlay::instance;
    // Waits until the screen is fully black; the battle is torn down behind it.
    co_yield overlay->FadeOverlayCR(Color::BLACK, 0, 1, FADE_SECONDS);
    // Only started and not awaited: it has to go on while the hub is being set up below.
    overlay->FadeOverlay(Color::BLACK, 1, 0, FADE_SECONDS);
    if (ScreenGame::instance) ScreenGame::instance->CleanupButtons();
    Morvane::instance->CleanupGame();
    Morvane::instance->ShowMainScreen(tab, true);
}
