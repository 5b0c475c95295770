/*
 * Runs the season page: it switches between the running season and the countdown to the next,
 * fills in labels and buttons, and announces a season when it begins. Init decides which of the
 * two is up, and expiredSeason remembers it for the other methods. The progress shown comes from
 * cachedSeasonInst, a copy that may lag behind LiveSeason(), while the levels on offer, the pass
 * held and the bonus follow the live record. Tick keeps the page current, and at zero
 * TickComingSoon starts NewSeasonStartingCR, which keeps playingNewSeasonEffect set until the
 * popup has gone.
 */
#include "screens/seasons/InnerScreenEvents.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/SeasonRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonSaleDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/SecretDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ClickShield.hpp"
#include "hub/HubState.hpp"
#include "hub/MainSelection.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "hub/UIInnerScreen.hpp"
#include "platform/InputManager.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/rewards/Cinematic.hpp"
#include "screens/seasons/CmpChallengeSection.hpp"
#include "screens/seasons/CmpSeason.hpp"
#include "screens/seasons/PopupSeasonPassOffers.hpp"
#include "screens/seasons/PopupSeasonShop.hpp"
#include "screens/seasons/PopupSeasonStart.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "screens/team/KSecrets.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCenterOnChild.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/OverlayElement.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/widgets/CountdownLabel.hpp"

KV_RECORD(InnerScreenEvents, UIInnerScreen, ChallengeBackingBlack_Transform, RewardTitleBacking_Transform,
          SeasonPassButtonBar_Transform, SeasonPassButton_Transform, SeasonBoostButton_Transform,
          Main_Transform, ComingSoon_Transform, SeasonProgressIcon_Transform, SeasonSaleContainer_Transform,
          SeasonBoostSaleContainer_Transform, ChallengeList_Transform, Stars_Transform, Star1_Transform,
          Star3_Transform, Particle_Transform, Advert_Transform, PassHeading_Transform,
          TopPassOwned_Transform, arenaMaster_SkeletonAnimation, BG_Sprite, SeasonIcon_Sprite,
          SeasonProgressFill_Sprite, SeasonTitleLabel_Label, TotalSeasonPointsLabel_Label,
          SPBonusMultiplier_Label, SeasonProgressFillLabel_Label, SeasonProgressLevelLabel_Label,
          OverdriveLabel_Label, RewardPageNumbersLabel_Label, SeasonBoostButtonLabel_Label,
          SeasonBoostCostLabel_Label, SeasonPassButtonAmountLabel_Label, ComingSoonTitleLabel_Label,
          ComingSoonTimerLabel_Label, LastFewSeconds_Label, SeasonPassButtonTitleLabel_KivLabel,
          SeasonPassButtonDescriptionLabel_KivLabel, SeasonTimerLabel_CountdownLabel,
          SeasonProgressContainer_Widget, OverdriveProgressContainer_Widget, SeasonMaxedContainer_Transform,
          LeftArrowContainer_Widget, RightArrowContainer_Widget, LeftArrow_KivButton, RightArrow_KivButton,
          LeaderboardButton_KivButton, SeasonBoostButtonBacking_KivButton, SeasonMaxedButton_KivButton,
          SeasonPassButtonFill_KivButton, ChallengeScrollView_ScrollView, LevelRewardsContainer_ScrollView,
          Pages_KivCenterOnChild, normalTop, normalBot, overdriveTop, overdriveBot, weeklyColors,
          completedColors, onLowTimeShake, onLowTimeHighlight, levelUpTime, showLevelRewardTime,
          onClickTimeMult)

// Seconds until the server is asked again for a season that it has not begun.
constexpr float FETCH_PAUSE = 3;
constexpr float LONGEST_WHITE = 3;     // seconds, while the server is asked: then the player may leave
constexpr float ADVERT_GAP = 8;        // between the number and its text
constexpr float HEADING_BESIDE = 20;   // height of the pass's heading while the advert stands below it

bool InnerScreenEvents::IsSelected() { return ScreenMain::instance->selected == eMainSelectionType::Events; }

void InnerScreenEvents::OnAwake() {
    instance = this;
    LeftArrow_KivButton->clickCallback = [this] { ClickedLeft(); };
    RightArrow_KivButton->clickCallback = [this] { ClickedRight(); };
    Pages_KivCenterOnChild->onCenter = [this](const Ref<SceneObject>& page) { OnRewardCentered(page); };
    LeaderboardButton_KivButton->clickCallback = [] { ScreenOverlay::instance->ShowLeaderboard(); };
    SeasonBoostButtonBacking_KivButton->clickCallback = [this] { ClickedOnSeasonShop(); };
    SeasonMaxedButton_KivButton->clickCallback = MaxedClick;
    SeasonPassButtonFill_KivButton->clickCallback = [this] { ClickedSeasonPass(); };
    for (const Ref<Transform> star : Stars_Transform->Children())
        star->GetComponent<KivButton>()->clickCallback = [this, star] { ClickedStar(star); };
    // The sparkle's condition may be asked after the page has gone, so it tests its own handle
    // before it asks the page.
    for (const auto& star : {Star1_Transform, Star3_Transform})
        Morvane::AttachStarSparkle(transform, Vec2(star->Position()),
                                   [self = Ref(this)] { return self && self->CanShowStarParticleEffects(); });
}

// Back to before the steps whose rewards wait, so that those are played also after a new start of the game.
static void RewindToCollected(PlayerSeasonInst& copy) {
    // The total never falls below zero, even if the steps taken back add up to more than it holds.
    const auto takeBack = [&](int points) { copy.totalSp = std::max(copy.totalSp - points, 0); };
    // Worked out before anything is changed, since the loop at the end lowers the level and both
    // overdrive blocks need the answer from before.
    const bool losesLevels = copy.level > copy.collectedBasicRewardLevel;
    // Overdrive comes after the last level, so a copy that loses levels must lose its overdrive
    // points too, even with no overdrive step to take back.
    if (losesLevels || copy.overdriveBasicLevel > copy.collectedOverdriveBasicRewardLevel) {
        const int steps = copy.overdriveBasicLevel - copy.collectedOverdriveBasicRewardLevel;
        // With overdrive level 5, 3 collected, 40 points begun and 100 needed per step, this takes
        // 40 + 2 * 100 = 240 off the total.
        takeBack(std::exchange(copy.overdriveBasicSP, 0) + steps * copy.Def()->overdriveBasicSpRequired);
        copy.overdriveBasicLevel -= steps;
    }
    // The pass's overdrive track goes back without touching totalSp: the basic track has already
    // taken those points off, and they must not be taken twice.
    if (losesLevels || (copy.HasPass() && copy.overdrivePremLevel > copy.collectedOverdrivePremRewardLevel)) {
        copy.overdrivePremLevel = copy.collectedOverdrivePremRewardLevel;
        copy.overdrivePremSP = 0;
    }
    // From level 7 with 5 collected and 30 points begun, the first round takes 30 and the cost of
    // level 6, the second only that of level 5, as sp is zero by then. A collected level below
    // zero counts as zero, so the level can't become negative.
    while (copy.level > std::max(copy.collectedBasicRewardLevel, 0)) {
        --copy.level;
        const auto level = copy.LevelDef();
        takeBack(std::exchange(copy.sp, 0) + (level ? level->spRequired : 0));
    }
}

// Makes the first copy, and replaces that of another season: nothing is played across seasons.
void InnerScreenEvents::FollowLiveSeason() {
    // A copy of the same season is kept as it is, because it holds what the player has been shown
    // so far; a fresh one would skip the steps still to be played.
    if (cachedSeasonInst && cachedSeasonInst->seasonId == LiveSeason().seasonId) return;
    cachedSeasonInst = LiveSeason().Clone();
    // Rewinding reads the season's definition for the cost of each step, so a copy without one
    // stays as cloned.
    if (cachedSeasonInst->valid && cachedSeasonInst->Def()) RewindToCollected(*cachedSeasonInst);
}

// Called at the start and again whenever the page must be rebuilt. The first call stops before it
// reads any season data, and so does one made while seasons aren't available.
void InnerScreenEvents::Init(bool initialInit) {
    UIInnerScreen::Init(initialInit);
    initialized = true;
    if (initialInit || !PlayerManager::SeasonsAvailable()) return;
    FollowLiveSeason();
    const Ptr<SeasonDef> season = RunningSeason();
    expiredSeason = !season;
    // No countdown has this value, so the next TickComingSoon writes its labels even if the second
    // is the same as before.
    _previousSecsLeft = -1;
    SetActiveTo(Main_Transform, !expiredSeason);
    SetActiveTo(ComingSoon_Transform, expiredSeason);
    if (!TutorialManager::InAnyTutorial()) {
        ShowSeasonElementBits();
        if (IsSelected()) ScreenMain::ShowNavButtons(false);   // a season may begin when the player has left
    }
    // Without a season the overdrive look is taken off, as nothing else here would undo it, and
    // the countdown is drawn at once instead of at the next tick.
    if (expiredSeason) {
        ShowOverdriveLook(0);
        return TickComingSoon();
    }

    SetActiveTo(SeasonSaleContainer_Transform, false);   // no kind of sale is about a pass
    SeasonTitleLabel_Label->SetText(season->Name());
    SeasonIcon_Sprite->SetSprite(season->SmallIcon());
    SeasonTimerLabel_CountdownLabel->CountTo(season->endDateTime.UnixSeconds());
    RecreateChallenges();
    RefreshBoostButton();
    // Each rebuild starts the count of burst stars afresh and switches all the stars back on, so
    // the secret in ClickedStar can be found again.
    KSecrets::Reset(eSecretType::StarBurster);
    SetChildrenActive(Stars_Transform, true);
    PlayArenaMasterAnim("Idle");
    if (inTransition) PopulateRewards();   // a swipe tells of its goal before that is selected
}

// Brings rewards and challenges up to date as the page slides in, before OnCentered looks for
// pending rewards. It does nothing between seasons or before the first copy is made.
void InnerScreenEvents::CenteringTo() {
    UIInnerScreen::CenteringTo();
    if (!IsSelected() || expiredSeason || !cachedSeasonInst) return;
    PopulateRewards();
    RefreshChallenges();
    ChallengeScrollView_ScrollView->ResetPosition();
}

// While the page is in view: as the account stands now, which may be another season or none.
void InnerScreenEvents::ShowSeason() {
    Init(false);
    if (!expiredSeason) PopulateRewards();
}

// The tip tour is started once at most: a routine already in tipCR, a transition, a tutorial or
// the seen flag each prevents it.
void InnerScreenEvents::OnCentered() {
    UIInnerScreen::OnCentered();
    ShowSeasonElementBits();
    ScreenMain::ShowNavButtons(false);
    if (expiredSeason || !cachedSeasonInst) return;
    CheckPendingRewards();
    if (!tipCR && !inSomeSortOfTransition && !TutorialManager::InAnyTutorial() &&
        !SeenFlags::HasSeen(SeenFlag::FirstTimeSeeingSeasonsPage))
        tipCR = StartRoutine(WaitForOfferPopupThenShowTipCR());
}

void InnerScreenEvents::OnLeft() {
    if (IsSelected()) return;   // the hub itself goes
    ScreenMain::ShowNavButtons(true);
}

void InnerScreenEvents::Tick(float dt) {
    UIInnerScreen::Tick(dt);
    if (!cachedSeasonInst) return;
    // Between seasons only the countdown runs; the scrolling, fades and sections below need a
    // season.
    if (expiredSeason) return TickComingSoon();
    if (Morvane::input->SystemClicked()) timeMult = onClickTimeMult;
    TickScrollInput();
    TickFades();
    if (std::exchange(shownSecond, KivApiServer::CurrentUnixTime()) == shownSecond) return;
    for (const auto& section : challengeSections) section->Tick();
    // A replay changes the copy step by step, so the page isn't rebuilt under it.
    if (inSomeSortOfTransition) return;
    RefreshBoostButton();
    // Three things make the page stale: the season ended, the account moved on to another, or the
    // record gained or lost challenges since RecreateChallenges counted them.
    const bool isOutdated = !RunningSeason() || cachedSeasonInst->seasonId != LiveSeason().seasonId ||
                            shownChallenges != LiveSeason().challenges.size();
    // An open popup puts the rebuild off. Nothing needs to be remembered for that, as the test is
    // made anew on a later pass.
    if (isOutdated && !KivUI::IsShowingPopup()) ShowSeason();
}

// Draws the countdown whenever its second changes, and at zero starts the announcement.
void InnerScreenEvents::TickComingSoon() {
    const Ptr<SeasonDef> next = ComingSeason();
    const TimeSpan left = next ? next->startDateTime - KivApiServer::CurrentDateTime() : TimeSpan();
    // With no next season the count is the largest number, which is never near, so the plain title
    // stays up without a timer. A start that has already passed counts as zero and not as a
    // negative time.
    const int64_t seconds = next ? std::max<int64_t>(left.WholeSeconds(), 0) : INT64_MAX;
    // The flag is tested first and stays set through the whole announcement, also while the server
    // is late, so zero can't start a second NewSeasonStartingCR.
    if (playingNewSeasonEffect || std::exchange(_previousSecsLeft, seconds) == seconds) return;
    const bool isNear = seconds <= LAST_SECONDS;
    SetActiveTo(ComingSoonTitleLabel_Label, !isNear);
    SetActiveTo(ComingSoonTimerLabel_Label, next && !isNear);
    SetActiveTo(LastFewSeconds_Label, isNear);
    if (!isNear)
        return ComingSoonTimerLabel_Label->SetText(
            TextWith("next_season_in_time", "{TIME}", ToTimeLeftString(left)));

    LastFewSeconds_Label->SetNumber(int(seconds));
    GAME::FlashAndPop(LastFewSeconds_Label, 0.4f, 0.2f, &onLowTimeHighlight);
    GAME::Shake(LastFewSeconds_Label->transform, onLowTimeShake);
    KivAudio::PlaySound(eSoundFXType::UI_FinalCountDown);
    // Must be set before ShowSeasonElementBits, which reads it to decide whether the overlay is
    // hidden.
    playingNewSeasonEffect = seconds == 0;
    ShowSeasonElementBits();
    if (!playingNewSeasonEffect) return;
    CmpParticleEffect::Spawn(GameDefinition().seasonBoostLevelUpFX,
                             Vec2(LastFewSeconds_Label->transform->Position()));
    KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
    GAME::RunCR(NewSeasonStartingCR());
}

// Asks the server for the season and ends when the answer is in. The flag is cleared before the
// signal is raised, so whoever waits here finds the record already in that state.
static Routine FetchSeasonCR() {
    const Signal answered;
    PlayerDataMediator::GrabSeasonInst(
        [answered](const FetchSeasonInstResponse&) {
            LiveSeason().newSeason = false;   // this page announces it, not the hub
            answered();
        },
        true, answered);
    co_yield answered;
}

// The countdown shows its zero for the last second.
static bool IsBeforeComingSeason() {
    const auto coming = ComingSeason();
    // The start time is read only after NewSeasonIsNear has agreed, so the order of the two tests
    // matters.
    return NewSeasonIsNear() && KivApiServer::CurrentDateTime() < coming->startDateTime;
}

// Covers the screen in white, waits for the true start, fetches the season and swaps the page
// unseen. If the server hasn't begun it in time, the player gets the hub back and the white
// returns once the season is there. The shield is optional so that it can be lifted and put up
// again along the way.
Routine InnerScreenEvents::NewSeasonStartingCR() {
    std::optional<ClickShield> shield(std::in_place);
    co_yield WhitenMenusCR(0, 1);
    while (IsBeforeComingSeason()) co_yield NextFrame{};
    KivAudio::PlaySound(eSoundFXType::ArenaUnlockFanfare);
    const RoutineHandle fetch = GAME::RunCR(FetchSeasonCR());
    // Ends with the answer or after LONGEST_WHITE seconds, whichever is first; the fetch itself
    // goes on running.
    for (float waited = 0; fetch && waited < LONGEST_WHITE; waited += RoutineHost::dt) co_yield NextFrame{};
    if (!RunningSeason()) {
        co_yield WhitenMenusCR(1, 0);
        shield.reset();
        // Set before ShowSeasonElementBits, where it outweighs playingNewSeasonEffect and brings
        // the currencies and the way back into view.
        isSeasonLate = true;
        Morvane::instance->forcedToSeasonScreen = false;
        ShowSeasonElementBits();
        // The first request may still be open, so it is waited for before another is sent; after
        // that there are FETCH_PAUSE seconds between an answer and the next request.
        co_yield fetch;
        while (!RunningSeason()) {
            co_yield RealSeconds{FETCH_PAUSE};
            co_yield FetchSeasonCR();
        }
        // The player may have gone on to a match.
        co_yield UntilHubIsFree();
        isSeasonLate = false;
        shield.emplace();
        co_yield WhitenMenusCR(0, 1);
    }
    // Done while the screen is white, so the change from countdown to season isn't seen.
    ShowSeason();
    co_yield WhitenMenusCR(1, 0);
    shield.reset();
    InnerScreenHome::instance->seasonCmp->Initialize();
    const Signal gone =
        QueueMessage<PopupSeasonStart>(SeasonStartContent{PlayerManager::playerData->seasonInst});
    co_yield gone;
    // Cleared only after the popup has gone, and before the call below, which would otherwise hide
    // the overlay again.
    Morvane::instance->forcedToSeasonScreen = playingNewSeasonEffect = false;
    ShowSeasonElementBits();
}

void InnerScreenEvents::ShowSeasonElementBits() {
    if (!cachedSeasonInst || !IsSelected()) return;
    RefreshPassButton();
    // Just before and during an announcement there is no overlay and so no way back, unless the
    // season is late.
    if (!isSeasonLate && (playingNewSeasonEffect || NewSeasonIsNear()))
        return void(GAME::ShowOverlayBits(OverlayElementType::None));
    Morvane::instance->forcedToSeasonScreen = false;
    GAME::ShowOverlayBitsAndBack(OverlayElementType::currencies, [] {
        // Tested again at the tap, since a transition or a forced stay may have begun after the
        // button was shown.
        if (!ScreenMain::instance->NOT_IN_TRANSITION() || Morvane::instance->forcedToSeasonScreen) return;
        // Going back counts as having seen the challenges, so their marks for being new are
        // removed from the live record.
        for (const auto& challenge : LiveSeason().challenges) challenge->ClearNew();
        ScreenMain::instance->CenterTo(eMainSelectionType::Home);
    });
}

void InnerScreenEvents::SetPlayerProgress() {
    const PlayerSeasonInst& shown = *cachedSeasonInst;
    const auto next = shown.LevelDef();
    // Levels count from zero but are shown from one: level 4 reads 5. Past the last level the
    // number stays at the highest there is.
    SeasonProgressLevelLabel_Label->SetNumber(
        std::min(shown.level + 1, DefManager::seasonsDataFile->MaxLevel()));
    TotalSeasonPointsLabel_Label->SetText(ToCommaString(shown.totalSp));
    SPBonusMultiplier_Label->SetText(
        TextWith("ui_season_sp_bonus", "{PERCENT}", std::to_string(LiveSeason().BonusPercent())));
    // No next level means that the track is finished: the text says so and the bar is full, which
    // also avoids dividing by a missing cost.
    SeasonProgressFillLabel_Label->SetText(
        next ? ToCommaString(shown.sp) + "/" + ToCommaString(next->spRequired) : KivLoc::GetText("ui_maxed"));
    SeasonProgressFill_Sprite->SetFillAmount(
        next ? KivMath::Share(float(shown.sp), 0, float(next->spRequired)) : 1);
    OverdriveLabel_Label->SetText(
        TextWith("ui_overdrive_level", "{VALUE}", std::to_string(shown.overdriveBasicLevel + 1)));
}

// Needs a copy whose season has a definition. The levels on offer follow the live level, because a
// purchase applies to the account and not to what the page has shown so far.
void InnerScreenEvents::RefreshBoostButton() {
    const auto season = cachedSeasonInst->Def();
    const int levels = season->BoostLevels(LiveSeason().level);
    const int price =
        season->Price(eSeasonSaleType::TierUp, season->tierUpLevelCost, KivApiServer::CurrentDateTime());
    SeasonBoostButtonLabel_Label->SetText(
        TextWith(levels == 1 ? "ui_boost_level" : "ui_boost_levels", "{AMOUNT}", ToCommaString(levels)));
    // The price is for one level: 3 levels at 80 show 240. The sale mark appears whenever that
    // price differs from the usual one, and with no levels left the maxed button takes the place
    // of the boost.
    SeasonBoostCostLabel_Label->SetText(ToCommaString(levels * price));
    SetActiveTo(SeasonBoostSaleContainer_Transform, price != season->tierUpLevelCost);
    SetActiveTo(SeasonBoostButton_Transform, levels > 0);
    SetActiveTo(SeasonMaxedContainer_Transform, levels == 0);
}

void InnerScreenEvents::RefreshPassButton() {
    const auto passes = DefManager::seasonsDataFile->GetAvailableSeasonPasses(cachedSeasonInst->seasonId);
    const auto held = std::ranges::find(passes, LiveSeason().PassDef());
    // The last pass in the list counts as the top one. The list is read at its end only when a
    // held pass was found in it, so an empty list is no problem and shows neither the button nor
    // the mark of ownership.
    const bool holdsOne = held != passes.end(), holdsTop = holdsOne && *held == passes.back();
    SetActiveTo(SeasonPassButton_Transform, !passes.empty() && !holdsTop);
    SetActiveTo(TopPassOwned_Transform, holdsTop);
    SeasonPassButtonTitleLabel_KivLabel->SetToken(holdsOne ? "ui_common_upgrade" : "season_pass_unlock");

    SetActiveTo(Advert_Transform, !LiveSeason().HasPass());
    PassHeading_Transform->SetLocalPosition({0, LiveSeason().HasPass() ? 0 : HEADING_BESIDE, 0});
    // Counted from the copy, so the number fits the levels that the player sees as reached.
    const int missed = cachedSeasonInst->PotentialVIPRewardCount();
    const auto& amount = SeasonPassButtonAmountLabel_Label;
    SetActiveTo(amount, missed > 0);
    amount->SetNumber(missed);
    const auto& advert = SeasonPassButtonDescriptionLabel_KivLabel;
    advert->SetToken(missed > 1    ? "season_pass_tip_2_plural"
                     : missed == 1 ? "season_pass_tip_2"
                                   : "ui_season_pass_tip_3");
    // The width is read after the number was set, so the text stands clear of the new number: at a
    // width of 30 it begins at 38. Without a number it starts at 0.
    advert->transform->SetLocalPosition({missed > 0 ? float(amount->Width()) + ADVERT_GAP : 0, 0, 0});
}

void InnerScreenEvents::ClickedSeasonPass() {
    if (!HubTakesTaps() || inSomeSortOfTransition || expiredSeason) return;
    KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical);
    KivUI::Show<PopupSeasonPassOffers>(PopupSeasonPassOffersContent{LiveSeason().seasonId});
}

void InnerScreenEvents::ClickedOnSeasonShop() {
    if (!HubTakesTaps() || inSomeSortOfTransition) return;
    KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical);
    KivUI::Queue<PopupSeasonShop>(PopupSeasonShopContent{LiveSeason().Def()});
}

void InnerScreenEvents::MaxedClick() { KivAudio::PlaySound(eSoundFXType::UI_MenuNochest); }

void InnerScreenEvents::ClickedStar(const Ref<Transform>& star) {
    Morvane::ClickedStar(star, true, true);
    // KSecrets counts the taps since the last reset in Init, and the smile plays on the tap for
    // which it answers yes.
    if (KSecrets::Tick(eSecretType::StarBurster)) PlayArenaMasterAnim("IdleSmile");
}

// The stars sparkle only while the overdrive look has nearly faded in, and not under a popup or
// during a swipe.
bool InnerScreenEvents::CanShowStarParticleEffects() const {
    return cachedSeasonInst && IsSelected() && !expiredSeason &&
           OverdriveProgressContainer_Widget->Alpha() >= 0.8f && !KivUI::IsShowingPopup() &&
           !ScreenMain::instance->IN_TRANSITION();
}

void InnerScreenEvents::PlayArenaMasterAnim(const std::string& animName) {
    if (arenaMaster_SkeletonAnimation->IsValid())
        arenaMaster_SkeletonAnimation->State().Set(0, animName, true);
}

// Where flying points should land. Away from this page that is the bar on Home; here it is the
// overdrive label once the copy has finished its levels, as the label of the levels no longer
// counts then.
Ref<Transform> InnerScreenEvents::GetSpTransformToFlyTo() const {
    if (!IsSelected()) return InnerScreenHome::instance->seasonCmp->SpTarget();
    return (cachedSeasonInst && cachedSeasonInst->Maxed() ? OverdriveLabel_Label
                                                          : SeasonProgressFillLabel_Label)
        ->transform;
}

Routine InnerScreenEvents::WaitForOfferPopupThenShowTipCR() {
    // Home may be about to open the pass offers, and the tour must not start beneath them; after
    // that it also waits until the hub is free on this page.
    co_yield KeepWaiting{[] { return InnerScreenHome::instance->seasonCmp->willOpenSeasonPassOffers; }};
    co_yield UntilHubIsFree(eMainSelectionType::Events);
    TipTours::ShowOnce(SeenFlag::FirstTimeSeeingSeasonsPage,
                       {{"challenges", {ChallengeBackingBlack_Transform}},
                        {"track", {RewardTitleBacking_Transform}},
                        {"pass", {SeasonPassButtonBar_Transform}}});
}
