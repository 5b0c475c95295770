/*
 * Opens a list of chests one after another and plays the rewards of each as a chain of coroutines:
 * build-up, flight, reveal, dock, and a recap at the end. SetContent has to come before Init,
 * because it prepares the first chest and Init starts the chain once the camera calls back. A
 * chest's rewards are given to the player during its setup, before they are shown, so the show can
 * be hurried or cut short without loss. Tick turns taps into flags and moves the vignette and the
 * dim, which the coroutines read.
 */
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/KivRes.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "core/RendererExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "hub/UIInnerScreen.hpp"
#include "platform/InputManager.hpp"
#include "screens/rewards/ChestStage.hpp"
#include "screens/rewards/CmpUnlockedItem.hpp"
#include "screens/rewards/PopupCollectedRecap.hpp"
#include "screens/rewards/RevealSteps.hpp"
#include "screens/rewards/RewardOrder.hpp"
#include "screens/rewards/SceneProp.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetExtensions.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(ScreenChestUnlockContent, void, data)
KV_RECORD(ScreenChestUnlock, UIBase, chestPosition, chestFocusSize, chestFocusOffset, chestScale,
          numberCountingTime, showingHeroCardWait, SkipButton_KivButton,
          OffscreenAutomatedTestButton_KivButton, nameLabel_Label, amountLeftVal_Label,
          ChestamountLeftVal_Label, ChestUnlocked_Widget, Vignette_TextureWidget, EffectDim_Sprite,
          blackCardBar_Transform, ChestAmount_Transform, unlockedItems_Transform, unlockedItemsDock_Widget,
          itemPosition_Transform)

using enum eRarityType;

constexpr int ITEM_LOCATION_COUNT = 3;
constexpr float HURRIED_FLIGHT = 0.5f, HURRIED_MOVE = 0.1f;   // seconds
constexpr float SMOOTHING = 0.3f, NEARLY_FULL = 0.98f, DIM_ALPHA = 0.8f;
constexpr int ABOVE_DIM = 201;   // depth
constexpr Color PLAIN_LIGHT{1, 0.88f, 0.69f, 1};

// The order of the tests decides. An id is looked at before the rarities below it, so a chest with
// ID_MAGIC gets the magic sound even if its rarity is Legendary. What matches nothing gets
// ChestCollect.
static eSoundFXType OpeningSound(const ChestDef& chest) {
    if (chest.id == ChestDef::ID_GODDESS) return eSoundFXType::ChestGoddessOpen;
    if (chest.id == ChestDef::ID_HERO || chest.id == ChestDef::ID_POWER) return eSoundFXType::ChestHeroOpen;
    if (chest.id == ChestDef::ID_MAGIC || chest.rarity == Epic) return eSoundFXType::ChestMagicOpen;
    if (chest.rarity == Legendary) return eSoundFXType::ChestLegendaryOpen;
    return chest.rarity == Heroic ? eSoundFXType::ChestHeroOpen : eSoundFXType::ChestCollect;
}

static Color LightOf(eRarityType rarity) {
    return rarity > Common ? GameDefinition().GetRarityColor(rarity) : PLAIN_LIGHT;
}

static void SpawnIfAny(const ParticleEffectArgs* effect, Vec2 point) {
    if (effect) CmpParticleEffect::Spawn(*effect, point);
}

void ScreenChestUnlock::OnCreated() {
    instance = this;
    currentChestDisplayUnit = SceneProp::Spawn("display unit");
    currentChestDisplayUnit->transform->SetPosition({chestPosition, 0});
    SetScale(currentChestDisplayUnit->transform, chestScale);
    stage = KivRes::LoadRes<Template>("Arenas/ChestStage")->Instantiate()->GetComponent<ChestStage>();
    SkipButton_KivButton->Subscribe(
        [this] {
            // Nothing is stopped from here. The loops of the running coroutines test this flag and
            // end by themselves, and the rewards passed over were already given out in
            // SetupForOpenChestData.
            shouldSkipAll = true;
            SetSkipButton(false);
        },
        int(eSoundFXType::UI_Click_Positive));
    OffscreenAutomatedTestButton_KivButton->clickCallback = [this] { clickedOffscreenButton = true; };
}

// Resets chestsApplied before the early return, so that 0 means there is nothing to open: Init
// then stops halfway and Tick closes the screen. Otherwise the first chest is set up here, which
// is why OpenAllChestsCR does not ask for it again.
void ScreenChestUnlock::SetContent(const UIContent& c) {
    content = c.As<ScreenChestUnlockContent>();
    chestsApplied = 0;
    if (!content || content->data.empty()) return;
    KivAudio::PlaySound(eSoundFXType::ChestUnlockFanfare);
    // Both pauses have to begin before SetupForOpenChestData, which already changes what the
    // player owns. Cleanup ends them.
    toasts.emplace();
    balances.emplace();   // the top bar is still leaving, and would tell what is in the chest
    SetupForOpenChestData(*content->data.front());
    GAME::ShowOverlayBits(OverlayElementType::None);
    ScreenMain::SetScenePropsStatus(false);
}

void ScreenChestUnlock::Init() {
    UIBase::Init();
    finishedTransition = canClickToSkip = useDimEffect = false;
    currentItemRarity = Null;
    dimEffectAmount = vignetteAmount = 0;
    SetActiveTo(ChestAmount_Transform, false);
    if (chestsApplied == 0) return;
    currentChestDisplayUnit->Show(true, 0);
    stage->Enter({chestPosition, 0}, LightOf(chestDef ? chestDef->rarity : Common));
    ScreenOverlay::instance->FadeOverlay(PLAIN_LIGHT, 0.8f, 0, 0.3f);   // the hub is gone at once
    // The screen can be gone or inactive by the time the camera calls back, so both are checked
    // before the flow starts.
    ScreenMain::instance->FocusOn(chestPosition + chestFocusOffset, chestFocusSize, [self = Ref(this)] {
        if (self && IsActive(self)) self->StartRoutine(self->OpenAllChestsCR());
    });
}

// Prepares one chest and gives out its rewards in the same step, so it may run only once per
// chest. New cards and item contents are taken from the player's state first, then the reward is
// processed. chestsApplied moves on right after that, so that Cleanup does not give the same chest
// again.
void ScreenChestUnlock::SetupForOpenChestData(const OpenChestData& data) {
    RewardData& reward = *data.rewardData;
    newCards.clear();
    for (const auto& card : reward.updatedCards)
        if (!PlayerManager::IsCardOwned(card->cardDefId)) newCards.push_back(card->cardDefId);
    KivCmp::CleanupKivCmpList(newRewards);
    currentOnScreenCmps.clear();
    std::ranges::stable_sort(reward.rewards, [](auto& a, auto& b) { return IsRevealedBefore(*a, *b); });
    currentRewardInsts = reward.rewards;
    for (const auto& inst : currentRewardInsts) {
        const auto item = CmpUnlockedItem::Spawn(unlockedItems_Transform);
        item->SetContent(inst);
        item->Hide();
        // The first three items aim for slots 0, 1 and 2, and later ones for 2 as well, because
        // DockCR moves the others on to free it. Five rewards get 0, 1, 2, 2, 2.
        item->destinationIndex = std::min(int(newRewards.size()), ITEM_LOCATION_COUNT - 1);
        newRewards.push_back(item);
    }
    // Only now: the items show what the player had before.
    PlayerManager::ProcessRewardData(reward);
    ++chestsApplied;

    chestDef = KivDefinition::LookupDefinition<ChestDef>(data.chestDefId);
    nameLabel_Label->SetText(chestDef ? chestDef->GetLocalizedName() : KivLoc::GetText("ui_chest_title"));
    currentChestDisplayUnit->SetChest(chestDef);
    ChestUnlocked_Widget->SetAlpha(0);
    unlockedItemsDock_Widget->SetAlpha(0);
    ShowItemsLeft(0);
    // A skip counts for one chest only: the next one starts at full pace, and its first tap can
    // bring the button back.
    shouldSkipAll = false;
    clickedSkipCount = 0;
    SetActiveTo(SkipButton_KivButton, false);
}

Routine ScreenChestUnlock::OpenAllChestsCR() {
    const auto chests = content->data;
    for (size_t i = 0; i < chests.size(); ++i) {
        chestsLeft = int(chests.size() - i - 1);
        ChestamountLeftVal_Label->SetText("x" + std::to_string(chestsLeft));
        SetActiveTo(ChestAmount_Transform, chestsLeft > 0);
        co_yield OpenChestCR(chests[i], i > 0);
    }
    finishedTransition = true;
    Close();
}

// setData is false for the first chest, which SetContent has set up already; a second setup would
// give out its rewards twice. Later chests are set up here.
Routine ScreenChestUnlock::OpenChestCR(Ptr<OpenChestData> data, bool setData) {
    const GameDef& look = GameDefinition();
    clickedToSpeedupTransition = canClickToSkip = useDimEffect = false;
    legendaryGlowAmount = 0;
    currentSoundIndex = 0;
    if (setData) {
        CmpParticleEffect::Spawn(look.epicChestExplosion, ChestMouth());
        SetupForOpenChestData(*data);
        stage->SetLight(LightOf(chestDef ? chestDef->rarity : Common));
    }
    GAME::DisplayCamShake(look.chestOpenShake);
    if (chestDef) KivAudio::PlaySound(OpeningSound(*chestDef));
    currentChestDisplayUnit->OpenDisplayChest();
    StartRoutine(KivCR::FadeCR(ChestUnlocked_Widget, 0, 1, 0.05f));
    StartRoutine(KivCR::FadeCR(unlockedItemsDock_Widget, 0, 1, 0.3f));
    KivCR::Pop(ChestUnlocked_Widget->transform, 0.15f, 1);
    co_yield Seconds{0.15f};
    // Must be set before the sound starts, because the loop's condition reads it. RecapCR and
    // Cleanup end the loop by clearing it.
    playsLoop = true;
    KivAudio::PlaySound(eSoundFXType::ChestOpenLoop,
                        {.loopCondition = [self = Ref(this)](float) { return self && self->playsLoop; }});
    CmpParticleEffect::Spawn(look.chestOpenBurst, ChestMouth());
    FlashAll(ChestUnlocked_Widget->transform, look.buttonClickHighlight);
    co_yield Seconds{0.5f};
    ShowItemsLeft(int(newRewards.size()));
    canClickToSkip = true;

    // A skip is looked at between rewards. The beat in progress still runs to its end, with some
    // of its waits cut short, and the recap lists the whole reward either way.
    for (size_t i = 0; i < newRewards.size() && !shouldSkipAll; ++i) {
        const Ref<CmpUnlockedItem> item = newRewards[i];
        currentItemRarity = item->rarity;
        const ChestPipArgs* args = item->rarity == Heroic      ? &look.chestPipHeroArgs
                                   : item->rarity == Legendary ? &look.chestPipLegArgs
                                                               : &look.chestPipArgs;
        co_yield BuildUpCR();
        ShowItemsLeft(int(newRewards.size() - i - 1));
        co_yield FlyOutCR(args);
        if (item->rarity >= Legendary) co_yield ChargeUpCR();
        co_yield ShowItemCR(item, args);
        co_yield DockCR(item, args);
    }
    co_yield RecapCR();
}

// The chest tells by its light what comes.
Routine ScreenChestUnlock::BuildUpCR() {
    const GameDef& look = GameDefinition();
    const Ref<SceneProp> chest = currentChestDisplayUnit;
    stage->SetLight(LightOf(currentItemRarity));
    if (currentItemRarity != Legendary) {
        EndGlow();
        chest->SetChestFXTint(Color::WHITE);
    }
    if (currentItemRarity == Heroic) {
        chest->PlayDisplayChestHeroShow();
        GAME::DisplayCamShake(look.heroCardOpenShake);
        KivAudio::PlaySound(eSoundFXType::CardRarityHeroicBurst);
        co_yield Seconds{showingHeroCardWait};
    } else {
        chest->PlayDisplayChestIdle(currentItemRarity);
    }
    if (currentItemRarity != Legendary) {
        GAME::MedCamShake();
        co_return;
    }
    // The loop below only watches: Tick raises vignetteAmount, because OpenChestCR has already set
    // currentItemRarity. A skip ends this wait and the later one for the tint, so neither holds up
    // the recap.
    KivAudio::PlaySound(eSoundFXType::CardRarityLegendaryBurst);
    while (vignetteAmount < NEARLY_FULL && !shouldSkipAll) co_yield NextFrame{};
    if (!glow) glow = CmpParticleEffect::Spawn(look.legChestBurn, ChestMouth(), {.infiniteLife = true});
    for (float velocity = 0; legendaryGlowAmount < NEARLY_FULL && !shouldSkipAll;) {
        legendaryGlowAmount = WidgetExtensions::SmoothTo(legendaryGlowAmount, 1, velocity, SMOOTHING);
        chest->SetChestFXTint(Lerp(Color::WHITE, look.Legendary, legendaryGlowAmount));
        co_yield NextFrame{};
    }
}

Routine ScreenChestUnlock::FlyOutCR(const ChestPipArgs* args) {
    const GameDef& look = GameDefinition();
    const eRarityType rarity = currentItemRarity;
    SpawnIfAny(rarity == Common ? &look.chestSparkles : look.GetRarityChestPoof(rarity), ChestMouth());
    // The time is settled when the flight starts. A tap on the way therefore does not shorten the
    // flight, but the flag stays set and ShowItemCR makes the slam that follows quick.
    const Routine flight =
        FlyRewardPipCR(args, rarity, currentChestDisplayUnit->transform, false, itemPosition_Transform,
                       clickedToSpeedupTransition ? HURRIED_FLIGHT : -1);
    co_yield flight;
    EndGlow();
    if (rarity != Heroic) SpawnIfAny(look.GetRarityCardHit(rarity), Vec2(itemPosition_Transform->Position()));
}

// Keeps the dim on while the card charges. Clearing useDimEffect only turns Tick's target back to
// 0, so the dim can still be fading when ShowItemCR begins.
Routine ScreenChestUnlock::ChargeUpCR() {
    const GameDef& look = GameDefinition();
    GAME::DisplayCamShake(look.heroCardRevealShake);
    useDimEffect = true;
    co_yield ChargeCardCR(currentItemRarity, Vec2(itemPosition_Transform->Position()));
    useDimEffect = false;
    GAME::DisplayCamShake(currentItemRarity == Heroic ? look.heroCardEndShake : look.legendaryCardEndShake);
}

Routine ScreenChestUnlock::ShowItemCR(Ref<CmpUnlockedItem> item, const ChestPipArgs* args) {
    item->SetDepthOffset(ABOVE_DIM);   // which may still be fading
    item->Reveal(*args, Vec2(itemPosition_Transform->Position()), numberCountingTime,
                 item->IsCard() && Contains(newCards, item->rewardInst->defId));
    item->AddGlow([this] { return !KivUI::IsShowingPopup() && dimEffectAmount < 0.2f; });
    co_yield item->SlamDownCR(*args, clickedToSpeedupTransition ? HURRIED_MOVE : args->slamDownStartTime);
    // The tap that hurried the slam is used up here and a fresh one is allowed. Without this reset
    // it would also cut the wait below. A tap during that wait ends it and makes DockCR hurry too.
    clickedToSpeedupTransition = false;
    canClickToSkip = true;
    for (float waited = 0; waited < args->itemWaitTime && !clickedToSpeedupTransition && !shouldSkipAll;
         waited += Clock::dt)
        co_yield NextFrame{};
}

// The dock holds three: for a fourth the oldest leaves at the top, and the others move on.
Routine ScreenChestUnlock::DockCR(Ref<CmpUnlockedItem> item, const ChestPipArgs* args) {
    const float seconds = clickedToSpeedupTransition ? HURRIED_MOVE : args->itemPathTime;
    const auto toItsPlace = [&](const Ref<CmpUnlockedItem>& moved) {
        const auto place = [slot = unlockedItemsDock_Widget->transform->Child(moved->destinationIndex)] {
            return std::optional(slot->Position());
        };
        return StartRoutine(KivCR::MoveItWorld(moved->transform, place, seconds, 0, args->itemPathCurve));
    };
    item->SetDepthOffset(0);
    item->Dock(*args, seconds);
    // With A, B and C in slots 0, 1 and 2 when D comes, A flies off above the screen, B goes from
    // 1 to 0, C from 2 to 1, and D takes 2. Only D's move is waited for, but they are all given
    // the same time.
    if (currentOnScreenCmps.size() == ITEM_LOCATION_COUNT) {
        // The index counts only rewards that push another out, so the fourth plays CardTick_1. The
        // minimum holds the sound at CardTick_8 however many follow.
        KivAudio::PlaySound(
            std::min(int(eSoundFXType::CardTick_8), int(eSoundFXType::CardTick_1) + currentSoundIndex++));
        const Ref<CmpUnlockedItem> oldest = Dequeue(currentOnScreenCmps);
        const Vec3 above{oldest->transform->Position().x, KivUICoordinates::MaxY() + 0.5f, 0};
        StartRoutine(KivCR::MoveIt(oldest->transform, above, seconds, eSpace::World, args->itemPathCurve,
                                   [oldest] { oldest->Hide(); }));
        for (const auto& docked : currentOnScreenCmps) {
            --docked->destinationIndex;
            toItsPlace(docked);
        }
    }
    currentOnScreenCmps.push_back(item);
    co_yield toItsPlace(item);
    item->Settle(*args);
    if (item->rarity == Legendary) KivAudio::TransitionToMain();
    // Ends the beat. A tap that came during the move is dropped, so the next reward starts
    // unhurried.
    canClickToSkip = true;
    clickedToSpeedupTransition = false;
}

// Ends each chest, also after a skip. It stops the sound loop and the taking of taps, then waits
// until the recap is closed, which keeps the next chest from starting behind it.
Routine ScreenChestUnlock::RecapCR() {
    playsLoop = canClickToSkip = false;
    SetSkipButton(false);
    co_yield Seconds{0.2f};
    currentItemRarity = Null;
    stage->SetLight(PLAIN_LIGHT);
    currentChestDisplayUnit->TurnOffChestIdleGlow();
    KivUI::Show<PopupCollectedRecap>(
        CollectedRecapContent{KivLoc::GetText("ui_chest_recap"), currentRewardInsts});
    while (KivUI::IsShowingUI<PopupCollectedRecap>()) co_yield NextFrame{};
}

void ScreenChestUnlock::ShowItemsLeft(int count) {
    SetActiveTo(blackCardBar_Transform, count > 0);
    amountLeftVal_Label->SetText("x" + std::to_string(count));
    KivCR::Pop(amountLeftVal_Label->transform, 0.1f, 0.1f);
}

void ScreenChestUnlock::Tick(float dt) {
    UIBase::Tick(dt);
    const bool tapped = Morvane::input->SystemClicked() || std::exchange(clickedOffscreenButton, false);
    if (IsOpen() && chestsApplied == 0) return Close();   // it was given nothing to open
    if (canClickToSkip && (tapped || (hasFocus && IsBackPressed()))) OnClickedToSkip();
    vignetteAmount = WidgetExtensions::SmoothTo(vignetteAmount, currentItemRarity >= Legendary ? 1 : 0,
                                                vignetteV, SMOOTHING);
    dimEffectAmount =
        WidgetExtensions::SmoothTo(dimEffectAmount, useDimEffect ? DIM_ALPHA : 0, dimEffectV, SMOOTHING);
    Vignette_TextureWidget->SetAlpha(vignetteAmount);
    EffectDim_Sprite->SetAlpha(dimEffectAmount);
}

// One tap hurries the current beat and blocks further ones until ShowItemCR or DockCR allows them
// again. The first tap in a chest also offers the skip button, except in a tutorial.
void ScreenChestUnlock::OnClickedToSkip() {
    clickedToSpeedupTransition = true;
    canClickToSkip = false;
    if (++clickedSkipCount == 1) SetSkipButton(!TutorialManager::InAnyTutorial());
}

// Showing activates the button before the check below, so it can grow from 0 to 1. Hiding one that
// is not active only disables it, with no animation.
void ScreenChestUnlock::SetSkipButton(bool on) {
    SkipButton_KivButton->EnableButton(on);
    if (on) SetActiveTo(SkipButton_KivButton, true);
    const Ref<Transform>& button = SkipButton_KivButton->transform;
    if (IsActive(button))
        StartRoutine(KivCR::Scale(button, Vec3(on ? 0 : 1), Vec3(on ? 1 : 0), 0.2f,
                                  on ? KivUI::curves().hugeOverShoot : KivUI::curves().transOut, !on));
}

// Empties glow as it ends the effect, so a repeated call does nothing and BuildUpCR can light a
// new one.
void ScreenChestUnlock::EndGlow() {
    if (const auto burning = std::exchange(glow, {})) burning->TurnOffLooping();
}

Vec2 ScreenChestUnlock::ChestMouth() const {
    return Vec2(KivUICoordinates::WorldToUI({chestPosition + GameDefinition().chestPipArgs.spawnOffset, 0}));
}

// Whoever holds the shield up gets it back afterwards: the taps here are the player's.
Routine ScreenChestUnlock::TransInCR() {
    shieldState = true;
    ScreenOverlay::instance->SuspendClickShield(true);
    co_yield NextFrame{};
}

Routine ScreenChestUnlock::TransOutCR() {
    // A pointer of its own, since Cleanup drops content while the deferred call still needs the
    // tabs and the callback. With no content, the defaults lead to the Home tab and no callback.
    const auto done = content ? content : Ptr<ScreenChestUnlockContent>::Make();
    // The hub clears the stack, and this flow would end with the screen.
    RoutineHost::RunNextFrame([done] {
        Morvane::instance->ShowMainScreen(done->mainScreenTab,
                                          done->mainScreenTab == eMainSelectionType::Home);
        if (const auto page = ScreenMain::instance->selectedInnerScreen)
            page->OnBackFromChests(done->storeTab);
        SafeInvoke(done->completeCallback);
    });
    co_yield Seconds{1};
}

// Gives out the chests from chestsApplied on. If there are three and the screen closes during the
// first, the count is 1 and the loop hands over the second and third.
void ScreenChestUnlock::Cleanup() {
    // Also when something else has taken the screen: no chest is lost.
    for (; content && chestsApplied < content->data.size(); ++chestsApplied)
        PlayerManager::ProcessRewardData(*content->data[chestsApplied]->rewardData);
    content = nullptr;
    playsLoop = false;
    finishedTransition = true;
    chestsLeft = 0;
    EndGlow();
    KivAudio::TransitionToMain();
    KivCmp::CleanupKivCmpList(newRewards);
    currentChestDisplayUnit->Show(false, 0.3f);
    stage->Leave();
    // Taken back once, and only if TransInCR got as far as suspending it.
    if (std::exchange(shieldState, false)) ScreenOverlay::instance->SuspendClickShield(false);
    toasts.reset();
    balances.reset();
}
