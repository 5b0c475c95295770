/*
 * Plays the upgrade of a card: the camera moves to its figure, the card count drains, the figure
 * bursts into experience pips, and the improved stats slide in. Init prepares everything in its
 * old state, and OnCamFocused starts LevelUpCR, which runs these steps in order. Meanwhile Tick
 * moves the bar and the light towards targets that the steps set, and turns input into hurrying or
 * closing. The screen is reused, so Init must reset and Cleanup must release whatever belongs to
 * one showing.
 */
#include "screens/team/ScreenLevelUp.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "battle/CamBoundsFocus.hpp"
#include "battle/KSpawner.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "definitions/SpawnTypes.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/InputManager.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/team/CmpStatIncrease.hpp"
#include "screens/team/MenuEffects.hpp"
#include "screens/team/PopupLevelUp.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/OverlayElement.hpp"
#include "ui/UIContent.hpp"
#include "ui/WidgetExtensions.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/UILiveEffect.hpp"

KV_RECORD(LevelUpContent, void, currentLevel, finalLevel)
KV_RECORD(ScreenLevelUp, UIBase, focusSizePadding, focusOffset, lightSiloOffset, lightSiloScale,
          componentSlideInTime, numberCountingTime, cardCountDownTime, vignetteSmoothingTime,
          cardCountDownCurve, rareEffectTiming, epicEffectTiming, legendaryEffectTiming, LeftSide_Widget,
          SpellCardContainer_Widget, WildcardUsedContainer_Widget, level_Transform, nameBar_Transform,
          MaxLevel_Transform, increasedStatsGrid_Transform, CenterLight_Transform, DimLeft_Transform,
          DimRight_Transform, Title_Transform, levelValLabel_Label, cardVal_Label, nameLabel_Label,
          WildcardUsedLabel_Label, ContinueLabel_Label, levelBarFill_Sprite, WildcardUsedIcon_Sprite,
          SpellCard_CardPicture, ContinueLabel_UILiveEffect, OffscreenAutomatedTestButton_KivButton)

constexpr float HURRIED_SECONDS = 0.01f, HURRIED_PIP_SECONDS = 0.5f, FILL_SECONDS = 0.5f;
constexpr float ROW_PITCH = 112, ROW_OUTSIDE = 700, WILDCARD_RISE = 100, SELECTION_WIDTH_ONE = 200;   // units
constexpr size_t LARGE_ROWS = 4;   // more of them are smaller
constexpr float SMALL_ROW_SCALE = 0.9f;
constexpr int LARGE_PIP_XP = 500, MEDIUM_PIP_XP = 10;

// In the world.
constexpr Vec3 FIGURE_PLACE{0, -2.1f, 0};
constexpr Vec2 FIGURE_ROOM{4, 3.4f};   // with the shadow
constexpr float MOST_FIGURE_SCALE = 3.2f;

// Added to the sorting orders of effects, which then lie over the stage's veil and around the figure.
constexpr int SILO_ORDER = 31061, SPARKS_ORDER = 31003;

static eSpawnType LevelUpEffectOf(eRarityType rarity) {
    switch (rarity) {
    case eRarityType::Common: return eSpawnType::BattleRank_LevelUp;
    case eRarityType::Rare: return eSpawnType::BattleRank_LevelUpRare;
    case eRarityType::Epic: return eSpawnType::BattleRank_LevelUpEpic;
    default: return eSpawnType::BattleRank_LevelUpLegendary;
    }
}

// In these tutorials the back button may close the screen even while the overlay's click shield is
// up.
static bool InUpgradeTutorial() {
    return TutorialManager::InCardUpgrade() ||
           TutorialManager::ActiveTutorial() == TutorialManager::TutorialType::UpgradeCardOnLoss;
}

// Sends one pip from the figure to the overlay's star. When it lands, its own callback runs first,
// then the overlay's level bar is released to move and shows its effect.
void ScreenLevelUp::SpawnInXPPip(float scaleMult, std::function<void()> onDeath) {
    // The target is found by name, so the overlay must keep an object called XPIcon.
    const auto star = FindChildRecursive(ScreenOverlay::instance->transform, "XPIcon");
    const auto land = [onDeath = std::move(onDeath)] {
        SafeInvoke(onDeath);
        ScreenOverlay::instance->canUpdateLevelFill = true;
        ScreenOverlay::instance->GainXPEffect();
    };
    CmpChestPip::Spawn(
        GameDefinition().levelUpPipArgs,
        {.worldParent = instance->SpellCardContainer_Widget->transform,   // the figure's middle
         .end = Vec2(star->Position()),
         .gradient = GameDefinition().xpStarGradient,
         .icon = "Currency_XP_Particle",
         .onDeath = land,
         .pathTime = instance->clickedToSpeedupTransition ? HURRIED_PIP_SECONDS : -1,
         .scaleMult = scaleMult});
}

void ScreenLevelUp::OnCreated() {
    instance = this;
    // Remembered once, before anything moves it. ShowWildcardsUsed shifts the container upwards,
    // and later showings have to start from the original place.
    _wildcardUsedStartPos = WildcardUsedContainer_Widget->transform->LocalPosition();
    OffscreenAutomatedTestButton_KivButton->clickCallback = [this] { OffscreenTestButtonClicked(); };
}

void ScreenLevelUp::SetContent(const UIContent& given) {
    // Content of another type leaves the earlier content in place.
    if (const auto content = given.As<LevelUpContent>()) levelUpContent = content;
}

void ScreenLevelUp::Init() {
    UIBase::Init();
    card = levelUpContent->cardInst->Def();
    // Left over from the last showing, finishedTransition would let the first tap close the
    // screen, and clickedToSpeedupTransition would rush the whole sequence.
    finishedTransition = clickedToSpeedupTransition = canClickToSkip = useVignette = false;
    // The light starts as wide as the screen. On a width of 1920 the dims are placed at -960 and
    // 960, and they move inwards only for a vignette.
    _currentLightWidth = KivUI::cachedSize.x;
    _currentSelectionX = selectionXV = widthV = currentAlpha = alphaV = 0;
    // Puts the light in place before the first Tick. Its values already equal their targets, so
    // nothing glides.
    TickLight();
    GAME::ShowOverlayBits(OverlayElementType::playerProfileTab);
    SpawnRows();
    ResetLeftSide();
    SetActiveTo(ContinueLabel_Label, false);
    SetActiveTo(Title_Transform, false);
    SetActiveTo(SpellCardContainer_Widget, false);

    Bounds focus = ShowProp();
    ScreenMain::SetScenePropsStatus(false);
    // Without a camera move, TransInCR calls OnCamFocused itself.
    if (levelUpContent->autoShowDontFocus) return;
    // Bounds given by the content win over the figure's own. The padding is meant for the full
    // size and extents are half sizes, so it is halved: a padding of 2 adds 1 to the extent and 2
    // to the width.
    focus = levelUpContent->boundsToFocusOn.value_or(
        Bounds{focus.center + Vec3(focusOffset, 0), focus.extents + Vec3(focusSizePadding / 2.0f, 0)});
    // The camera may arrive after the screen has closed. The captured Ref and the check for
    // activity keep the sequence from starting then.
    ScreenMain::instance->FocusOn(Vec2(focus.center), Vec2(focus.Size()), [self = Ref(this)] {
        if (IsActive(self)) self->OnCamFocused();
    });
}

// They wait beyond the right edge.
void ScreenLevelUp::SpawnRows() {
    for (const StatIncreaseContent& stat : levelUpContent->statsIncreased) {
        // A stat that the upgrade leaves unchanged gets no row.
        if (stat.finalValue == stat.currentAmount) continue;
        increasedStatCmps.push_back(CmpStatIncrease::Spawn(increasedStatsGrid_Transform));
        increasedStatCmps.back()->SetContent(stat);
    }
    SetScale(increasedStatsGrid_Transform, increasedStatCmps.size() > LARGE_ROWS ? SMALL_ROW_SCALE : 1);
    // Centres the column around 0: three rows stand at 112, 0 and -112. The signed ssize matters,
    // as an unsigned size would wrap around at zero rows.
    float y = float(std::ssize(increasedStatCmps) - 1) / 2 * ROW_PITCH;
    for (const auto& row : increasedStatCmps) {
        SetLocalXY(row->transform, ROW_OUTSIDE, y);
        y -= ROW_PITCH;
    }
}

// The left side starts as it was before the upgrade: old level, old count and a full green bar,
// which levelUpBarDrainCR then empties.
void ScreenLevelUp::ResetLeftSide() {
    LeftSide_Widget->SetAlpha(0);
    nameLabel_Label->SetText(card->Name());
    levelValLabel_Label->SetNumber(levelUpContent->currentLevel);
    ShowCount(levelUpContent->currentCardCount, levelUpContent->maxCardCount);
    currentGoalFill = 1;
    currentFillV = 0;
    levelBarFill_Sprite->SetFillAmount(1);
    SetActiveTo(MaxLevel_Transform, false);
    SetActiveTo(WildcardUsedContainer_Widget, false);
    // Comes after MaxLevel_Transform is hidden, because SetBarColors turns the bar yellow while
    // that is active.
    SetBarColors(true);
}

Bounds ScreenLevelUp::ShowProp() {
    // The screen's own figure is spawned once and kept for later showings. It steps back when the
    // content brings a figure from the scene.
    if (!screenProp) screenProp = SceneProp::Spawn("display unit");
    currentProp = levelUpContent->propToFocusOn ? levelUpContent->propToFocusOn : screenProp;
    currentProp->levelingUp = true;
    // Hidden before currentProp is shown, since both may be the same object. In the other order it
    // would end up invisible.
    SetActiveTo(screenProp, false);
    SetActiveTo(currentProp, true);
    currentProp->SkelRenderer_SkeletonAnimation->hiddenSlots = {"Ring"};
    currentProp->SetContent(card, true);
    currentProp->SetRenderersAlpha(1);
    if (card->IsSpellCard()) SpellCard_CardPicture->Show(card);
    // Only the screen's own figure is moved and scaled; one from the scene stays where it is.
    if (currentProp == screenProp) FitOwnProp();

    const Vec3 feet = currentProp->transform->Position();
    stage = Assets::Load<Template>("Arenas/LevelUpStage")->Instantiate();
    stage->transform->SetPosition(feet);
    // The figure stands on its feet, so the centre lies half the room higher. With a room of 4 by
    // 3.4 that is 1.7 above the feet, with extents of 2 and 1.7.
    return {feet + Vec3(0, FIGURE_ROOM.y / 2, 0), Vec3(FIGURE_ROOM / 2.0f, 0)};
}

// Bee and mammoth fill the same room.
void ScreenLevelUp::FitOwnProp() {
    // The last card's scale has to go first, or it would distort the bounds measured below.
    Reset(screenProp->transform);
    screenProp->transform->SetPosition(FIGURE_PLACE);
    const auto& figure = screenProp->SkelRenderer_SkeletonAnimation;
    if (!figure->IsValid()) return;
    // Applies the pose without letting time pass, so that the bounds belong to the new figure.
    figure->Advance(0);
    // The tighter direction decides: a figure of 2 by 2 gives 2 and 1.7, and is scaled by 1.7. One
    // of 1 by 1 gives 4 and 3.4, and is held at 3.2.
    const Vec2 fit = FIGURE_ROOM / Vec2(figure->GetComponent<MeshRenderer>()->WorldBounds().Size());
    SetScale(screenProp->transform, std::min({fit.x, fit.y, MOST_FIGURE_SCALE}));
}

Routine ScreenLevelUp::TransInCR() {
    panel->SetAlpha(1);
    if (levelUpContent->autoShowDontFocus) OnCamFocused();
    co_yield NextFrame{};
}

void ScreenLevelUp::OnCamFocused() {
    // Taps before this moment are ignored. From now on, the first one speeds up the sequence.
    canClickToSkip = true;
    StartRoutine(LevelUpCR());
}

Routine ScreenLevelUp::LevelUpCR() {
    const bool isCommon = card->rarity == eRarityType::Common;
    useVignette = card->rarity == eRarityType::Legendary;
    if (useVignette) AddSelectionLight();
    if (card->IsSpellCard()) StartRoutine(ShowOrFadeCR(SpellCardContainer_Widget, true, 0.1f));
    KivAudio::PlaySound(eSoundFXType::UI_LevelupFanfare);
    StartRoutine(KivCR::FadeCR(LeftSide_Widget, 0, 1, 0.05f));
    KivCR::Pop(LeftSide_Widget->transform, 0.15f, 1);
    FlashAll(LeftSide_Widget->transform);

    // For rarer cards the effect runs while the bar drains, and PipWait adds a pause before the
    // burst. For a common card it starts after the drain, and the burst follows at once.
    if (!isCommon) SpawnLevelUpEffect(LevelUpEffectOf(card->rarity));
    co_yield levelUpBarDrainCR();
    if (isCommon) SpawnLevelUpEffect(LevelUpEffectOf(card->rarity));
    // The figure is captured by value, so the idle animation goes to the one that cheered,
    // whatever currentProp is by then.
    currentProp->PlayAnimSequence(levelUpContent->cheerAnimSequence, [prop = currentProp] {
        prop->PlayAnimation(eRiridArivationType::Idle, nullptr, nullptr, true);
    });
    if (!isCommon) co_yield Seconds{PipWait()};

    Burst();
    co_yield ShowRowsCR();
    SetActiveTo(Title_Transform, true);
    StartRoutine(GrowInCR(Title_Transform));
    SetActiveTo(ContinueLabel_Label, true);
    SetEnabledTo(ContinueLabel_UILiveEffect, false);
    co_yield FadeInCR(ContinueLabel_Label);
    SetEnabledTo(ContinueLabel_UILiveEffect, true);
    // Only from here on can a tap or the back button close the screen.
    finishedTransition = true;
}

Routine ScreenLevelUp::levelUpBarDrainCR() {
    const auto content = levelUpContent;
    // Only sets the target; Tick lets the bar sink towards it while the counter below runs.
    currentGoalFill = 0;
    // The duration is fixed when the counter starts. A tap during the count shortens the steps
    // after it, not this one.
    const Routine drain = KivCR::IntCounter(
        [this](int count) { ShowCount(count, levelUpContent->maxCardCount); }, content->currentCardCount,
        content->finalCardCount, Hurried(cardCountDownTime), cardCountDownCurve);
    co_yield drain;

    currentFillV = 0;
    levelValLabel_Label->SetNumber(content->finalLevel);
    if (content->maxed) {
        ShowLastLevel();
    } else {
        // The final count can be negative, which the counter above passes through but the label
        // for the next level must not show.
        const int left = std::max(content->finalCardCount, 0);
        ShowCount(left, content->nextCardCount);
        // With 5 cards left and 20 needed, the bar rises to a quarter.
        currentGoalFill = KivMath::Share(float(left), 0, float(content->nextCardCount));
    }
    KivCR::Pop(cardVal_Label->transform, 0.1f, 0.5f);
    KivCR::Pop(levelValLabel_Label->transform, 0.1f, 0.5f);
    KivCR::Pop(level_Transform, 0.4f, 0.5f);
    KivCR::Pop(nameBar_Transform, 0.4f, 0.5f);
    if (content->wildcardsUsed > 0) ShowWildcardsUsed();
    FlashAll(LeftSide_Widget->transform);
    // With 25 cards left and 20 needed the next upgrade is already affordable, so the bar is
    // green. At the last level the target is 1 as well, but SetBarColors picks yellow there.
    SetBarColors(currentGoalFill >= 1);
}

Routine ScreenLevelUp::ShowRowsCR() {
    // Each row waits until the one before has slid in, but not until its number has counted up, so
    // counting overlaps the next slide. Hurried is asked for every row, so a tap halfway speeds up
    // the rest.
    for (size_t i = 0; i < increasedStatCmps.size(); ++i) {
        const auto row = increasedStatCmps[i];
        KivAudio::PlaySound(eSoundFXType::StatContainerScrape);
        // Moves only sideways, from ROW_OUTSIDE to 0, and keeps the height that SpawnRows gave the
        // row.
        co_yield KivCR::MoveIt(row->transform, {0, row->transform->LocalPosition().y, 0},
                               Hurried(componentSlideInTime), eSpace::Self, KivUI::curves().transIn);
        row->Highlight(GameDefinition().buttonClickHighlight);
        row->CountUpFinalValue(Hurried(numberCountingTime));
    }
}

// Meant for cards above common. A common one would get the legendary wait, so LevelUpCR doesn't
// ask for it.
float ScreenLevelUp::PipWait() const {
    if (card->rarity == eRarityType::Rare) return rareEffectTiming.spawnXPPipsWait;
    return (card->rarity == eRarityType::Epic ? epicEffectTiming : legendaryEffectTiming).spawnXPPipsWait;
}

void ScreenLevelUp::SpawnLevelUpEffect(eSpawnType FXType) {
    GAME::LargeDisplayCamShake();
    if (const auto effect = KSpawner::Spawn(FXType, {}, {.atPos = currentProp->transform->Position()}))
        effect->refs->SetSortOrder(SPARKS_ORDER);
}

// The figure flashes, and the experience flies out of it in as few stars as there can be.
void ScreenLevelUp::Burst() {
    const GameDef& tuning = GameDefinition();
    KivAudio::PlaySound(eSoundFXType::LevelupBurst);
    if (card->IsSpellCard())
        FlashAll(SpellCardContainer_Widget->transform, tuning.fullFlashLongHighlight);
    else
        currentProp->Highlight(tuning.fullFlashLongHighlight);
    GAME::LargeDisplayCamShake();
    GAME::TextEffectScene(KivLoc::GetText("ui_level_up"), currentProp->transform->Position(),
                          tuning.rankUpEffect);
    // TickLight now widens the light back to the whole screen and fades it out.
    useVignette = false;

    // Pips are handed out from the largest value down. An amount of 1234 gives 2 of 500, 23 of 10
    // and 4 of 1, so 29 in all; an amount of 0 gives none.
    int left = levelUpContent->xpAmountToSpawn;
    for (; left >= LARGE_PIP_XP; left -= LARGE_PIP_XP)
        SpawnInXPPip(tuning.xpScale3, [] { KivAudio::PlaySound(eSoundFXType::StarCollect); });
    for (; left >= MEDIUM_PIP_XP; left -= MEDIUM_PIP_XP) SpawnInXPPip(tuning.xpScale2, nullptr);
    for (; left > 0; --left) SpawnInXPPip(tuning.xpScale1, nullptr);
}

void ScreenLevelUp::ShowCount(int count, int needed) {
    cardVal_Label->SetText(ToCommaString(count) + "/" + ToCommaString(needed));
}

void ScreenLevelUp::ShowLastLevel() {
    const Vec2 place(cardVal_Label->transform->Position());
    CmpParticleEffect::Spawn(GameDefinition().wildCardHitExplosion, place);
    // The glow has no end of its own. It is kept in maxLevelGlowCmp so that TransOutCR or Cleanup
    // can destroy it.
    maxLevelGlowCmp = CmpParticleEffect::Spawn(GameDefinition().starSparkles, place, {.infiniteLife = true});
    cardVal_Label->SetText(KivLoc::GetText("ui_maxed"));
    currentGoalFill = 1;
    // Set directly as well as through the target, so the bar is full at once and doesn't climb.
    levelBarFill_Sprite->SetFillAmount(1);
    // Must happen before levelUpBarDrainCR calls SetBarColors, which reads this to choose yellow.
    SetActiveTo(MaxLevel_Transform, true);
}

void ScreenLevelUp::ShowWildcardsUsed() {
    SetActiveTo(WildcardUsedContainer_Widget, true);
    WildcardUsedLabel_Label->SetText("-" + ToCommaString(levelUpContent->wildcardsUsed));
    WildcardUsedIcon_Sprite->SetSprite(GetWildcardIcon(card->rarity));
    // Rise and fade are started together and not awaited, so the sequence goes on. The fade's 0.8
    // and 0.2 add up to the one second of the rise.
    StartRoutine(KivCR::Move(WildcardUsedContainer_Widget->transform, _wildcardUsedStartPos,
                             _wildcardUsedStartPos + Vec3(0, WILDCARD_RISE, 0), 1));
    StartRoutine(KivCR::FadeCR(WildcardUsedContainer_Widget, 1, 0, 0.2f, {}, 0.8f));
}

void ScreenLevelUp::SetBarColors(bool canUpgrade) {
    levelBarFill_Sprite->SetSprite(IsActive(MaxLevel_Transform) ? "BarFill_Yellow"
                                   : canUpgrade                 ? "BarFill_Green"
                                                                : "BarFill_Violet");
}

// For this showing only: the end of a battle takes all effects away.
void ScreenLevelUp::AddSelectionLight() {
    lightSiloFX = KSpawner::Spawn(eSpawnType::GE_LightSilo, {},
                                  {.atPos = currentProp->transform->Position() + Vec3(lightSiloOffset, 0)});
    // The spawner may return nothing, and the vignette then goes without its beam.
    if (!lightSiloFX) return;
    lightSiloFX->refs->transform->SetLocalScale({lightSiloScale, 1});
    lightSiloFX->refs->SetSortOrder(SILO_ORDER);
    // Starts invisible; TickLight raises the alpha together with the vignette.
    KSpawner::SetAlphaEX(lightSiloFX, 0);
}

void ScreenLevelUp::Tick(float dt) {
    UIBase::Tick(dt);
    // The back button gets past the click shield only in the upgrade tutorials, while a tap does
    // so in any tutorial and also makes a sound.
    if (IsBackPressed()) HurryOrClose(InUpgradeTutorial(), false);
    TickLight();
    if (Morvane::input->SystemClicked()) HurryOrClose(TutorialManager::InAnyTutorial(), true);
    WidgetExtensions::SmoothFillTo(levelBarFill_Sprite, currentGoalFill, currentFillV, FILL_SECONDS);
}

void ScreenLevelUp::TickLight() {
    // Eases a value towards its target and keeps the speed between frames in the given velocity,
    // so each of the three values needs a velocity of its own.
    const auto follow = [this](float& value, float target, float& velocity) {
        value = WidgetExtensions::SmoothTo(value, target, velocity, vignetteSmoothingTime);
    };
    const float x =
        useVignette ? transform->ToLocal(KivUICoordinates::WorldToUI(currentProp->transform->Position())).x
                    : 0;
    follow(_currentSelectionX, x, selectionXV);
    // With the vignette the width shrinks to 200, which puts the dims at -100 and 100.
    follow(_currentLightWidth, useVignette ? SELECTION_WIDTH_ONE : KivUI::cachedSize.x, widthV);
    follow(currentAlpha, useVignette ? 1 : 0, alphaV);
    SetLocalX(CenterLight_Transform, _currentSelectionX);
    SetLocalX(DimLeft_Transform, -_currentLightWidth / 2);
    SetLocalX(DimRight_Transform, _currentLightWidth / 2);
    KSpawner::SetAlphaEX(lightSiloFX, currentAlpha);
}

void ScreenLevelUp::OffscreenTestButtonClicked() { HurryOrClose(InUpgradeTutorial(), true); }

void ScreenLevelUp::HurryOrClose(bool passesShield, bool withSound) {
    // While the sequence runs, input can only hurry it. The exchange uses up canClickToSkip, and
    // the |= keeps an earlier hurry when later taps find it false.
    if (!finishedTransition) {
        clickedToSpeedupTransition |= std::exchange(canClickToSkip, false);
        return;
    }
    // From here on the input means closing, which is refused while the screen isn't open, lacks
    // focus or lies under the level popup.
    if (!IsOpen() || !hasFocus || KivUI::IsShowingUI<PopupLevelUp>()) return;
    if (ScreenOverlay::instance->IsClickShieldUp() && !passesShield) return;
    // The popup of a new level comes first.
    if (ScreenOverlay::instance->ShownLevel() < PlayerManager::PlayerLevel()) return;
    if (withSound) KivAudio::PlaySound(eSoundFXType::UI_Click);
    Close();
}

// Read when a step begins, so a tap shortens the steps still to come and not the one already
// running.
float ScreenLevelUp::Hurried(float seconds) const {
    return clickedToSpeedupTransition ? HURRIED_SECONDS : seconds;
}

Routine ScreenLevelUp::TransOutCR() {
    SetEnabledTo(ContinueLabel_UILiveEffect, false);
    StartRoutine(FadeOutCR(ContinueLabel_Label));
    // Emptied as it is destroyed, so Cleanup doesn't destroy it a second time. The loop after it
    // waits until no pips are left in flight, since their landing releases the overlay's bar.
    if (maxLevelGlowCmp) std::exchange(maxLevelGlowCmp, {})->Destroy();
    while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
    ScreenMain::managementCamFocus->CenterOnBounds(ScreenMain::totalDisplayBounds);
    // The caller hears of the closing before the panel fades, not after it.
    SafeInvoke(levelUpContent->onClose);
    ScreenMain::SetScenePropsStatus(true);
    co_yield FadeOutCR(panel);
    // Without a callback nobody else decides what comes next, so the screen returns to the main
    // screen itself. Waiting a frame lets this routine end first.
    if (!levelUpContent->onClose)
        RoutineHost::RunNextFrame(
            [] { Morvane::instance->ShowMainScreen(ScreenMain::instance->selected, true); });
}

void ScreenLevelUp::Cleanup() {
    // Stopped first, so that no running step touches the rows and effects removed below.
    StopRoutines();
    KivCmp::CleanupKivCmpList(increasedStatCmps);
    if (maxLevelGlowCmp) std::exchange(maxLevelGlowCmp, {})->Destroy();
    // The pointer is cleared along with the effect, because Init calls TickLight at the next
    // showing and would otherwise hand over a despawned one.
    KSpawner::DespawnNow(std::exchange(lightSiloFX, nullptr));
    // The stage is made anew by each ShowProp, so it has to go with every showing.
    if (stage) stage->Destroy();
    if (currentProp) currentProp->levelingUp = false;
    if (screenProp) SetActiveTo(screenProp, false);
    // Releases the overlay's bar even when no pip has landed, for example after an upgrade without
    // experience or an early end.
    if (ScreenOverlay::instance) ScreenOverlay::instance->canUpdateLevelFill = true;
}
