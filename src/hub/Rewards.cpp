/*
 * Makes rewards fly as pips from where they were won to a counter, a tab or a bar. Each kind picks
 * its looks, its target and what happens on landing, and then hands over to SendPips, which spaces
 * the pips and counts arrivals. Most effects hang on the first landing, not on the amount carried
 * by each pip, so the number of pips is free to differ from the amount. The flights change no
 * account; only OnRewardReceived passes on opened chests, to the overlay or straight to
 * PlayerManager.
 */
#include "hub/Rewards.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/RewardFlight.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/CmpRewarded.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

// Seconds between two pips, and seconds that one is on its way.
constexpr float PIP_DELAY = 0.05f, PIP_SECONDS = 0.5f;

// Sends pips off one after the other. `onArrival` hears how many have landed, this one included.
static void SendPips(const ChestPipArgs& args, CmpChestPip::Flight flight, int count,
                     std::function<void(int landed)> onArrival, std::function<void()> onSpawn = nullptr) {
    flight.pathTime = PIP_SECONDS;
    // The counter is shared because every pip gets its own copy of this callback. A plain int
    // would be copied too, and each pip would report 1.
    flight.onDeath = [landed = std::make_shared<int>(0), onArrival] { onArrival(++*landed); };
    for (flight.index = 0; flight.index < count; ++flight.index) {
        // Copies the flight, so each pip keeps the index it had in this round of the loop.
        const auto spawn = [&args, flight, onSpawn] {
            SafeInvoke(onSpawn);
            CmpChestPip::Spawn(args, flight);
        };
        RoutineHost::DelayedFunction(spawn, float(flight.index) * PIP_DELAY * flight.timeMult);
    }
}

// Accepts an empty target, as SpawnVisualSP and others pass their start on unchecked.
static void PopAndFlash(const Ref<Transform>& target) {
    if (!target) return;
    KivCR::Pop(target, 0.1f, 0.3f);
    FlashAll(target, GameDefinition().fullFlashHighlight);
}

// Ends as soon as the pips are scheduled, not when they land; whoever needs the landing has to use
// onFirstDeath.
static Routine FlyCurrencyCR(RewardInst reward, Ref<Transform> start, RewardFlight how) {
    const GameDef& look = GameDefinition();
    const Ref<ScreenOverlay> overlay = ScreenOverlay::instance;
    const bool isHard = reward.rewardType == eRewardType::HardCurrency;
    const auto currency = isHard ? eCurrencyType::HardCurrency : eCurrencyType::SoftCurrency;
    KivAudio::PlaySound(isHard ? eSoundFXType::UI_ButtonSpendShards : eSoundFXType::UI_ButtonSpendGold);
    KivAudio::PlaySound(eSoundFXType::GoldShardCollectShimmer);
    while (overlay->inScreenTransition) co_yield NextFrame{};

    // Looked up only after the transition, and its position is read at the same moment.
    const Ref<Transform> counter = overlay->CurrencyIcon(currency);
    // A countOverride of -1 lets the tuning turn the amount into a number of pips; any other value
    // is taken as it is.
    const int count = how.countOverride != -1
                          ? how.countOverride
                          : (isHard ? look.hardCurrencySpawnAmount : look.softCurrencySpawnAmount)
                                .GetFinalAmount(reward.amount);
    SendPips(look.currencyPipArgs,
             {.worldParent = start,
              .end = Vec2(counter->Position()),
              .endTransform = counter,
              .gradient = isHard ? look.hardCurrencyGradient : look.softCurrencyGradient,
              .icon = IconName(currency),
              .timeMult = how.timeMult},
             count,
             [=, held = BalancePause(), amount = reward.amount, onFirstDeath = how.onFirstDeath](int landed) {
                 PopAndFlash(counter);
                 // The first pip starts the count for the whole amount, and the others only flash.
                 // With 5 pips for 100 coins, the first adds 100 and the next four add nothing.
                 if (landed > 1) return;
                 SafeInvoke(onFirstDeath);
                 KivAudio::PlaySound(eSoundFXType::LevelupBurst);
                 overlay->CountUpCurrentCurrency(currency, amount);
             });
}

// The cards go to the Team tab while the row of tabs is shown, and otherwise to the back button.
// Without a definition for the card nothing flies and onFirstDeath is not called.
static void FlyCards(const RewardInst& reward, const Ref<Transform>& start, const RewardFlight& how) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(reward.defId);
    if (!card) return;
    const GameDef& look = GameDefinition();
    KivAudio::PlaySound(eSoundFXType::UI_ButtonSpendGold);
    KivAudio::PlaySound(eSoundFXType::GoldShardCollectShimmer);
    if (card->rarity == eRarityType::Legendary)
        CmpParticleEffect::Spawn(look.legChestExplosion, Vec2(start->Position()));
    if (card->rarity == eRarityType::Epic)
        CmpParticleEffect::Spawn(look.epicChestExplosion, Vec2(start->Position()));

    const auto& hub = ScreenMain::instance;
    const Ref<Transform> target = hub && hub->IsRowShown() ? hub->teamButton_KivButton->transform
                                                           : ScreenOverlay::instance->BackButton();
    const int count = how.countOverride != -1 ? how.countOverride : reward.amount;
    // Kept by value for the text at the end, which appears here even if the target has moved
    // meanwhile.
    const Vec3 end = target->Position();
    // True while cards are still to land. Once this function returns, only the callbacks of the
    // pips own it.
    const auto arriving = std::make_shared<bool>(true);
    SendPips(look.cardPipArgs,
             {.worldParent = start,
              .end = Vec2(end),
              .gradient = look.GetRarityColorGrad(card->rarity),
              .icon = card->IconName(),
              .atlas = card->Atlas(),
              .timeMult = how.timeMult},
             count, [=, onFirstDeath = how.onFirstDeath](int landed) {
                 PopAndFlash(target);
                 // With three cards the sound loops from the first landing to the third. With a
                 // single one both ends fall into the same call, and the loop stops at its first
                 // test.
                 if (landed == 1) {
                     SafeInvoke(onFirstDeath);
                     // Held weakly: it also ends when the pips are destroyed on their way.
                     KivAudio::PlaySound(eSoundFXType::CardCollectLoop,
                                         {.loopCondition = [held = std::weak_ptr(arriving)](float) {
                                             const auto still = held.lock();
                                             return still && *still;
                                         }});
                 }
                 // Only the last card gets past this, to end the loop and show the total once.
                 if (landed < count) return;
                 *arriving = false;
                 KivAudio::PlaySound(eSoundFXType::StatFinalTicker);
                 ScreenOverlay::instance->ShowScrollingText(
                     Formatted("+{0} {1}", reward.amount, card->Name()), end, {.ignoreTransitions = true});
             });
}

// The reward, start and options are copies, since the coroutine may wait long after its caller has
// returned. Currency flies to its counter, cards to a tab or the back button, and of the rest only
// chests and what can be revealed rise as a bubble. Other types show nothing.
static Routine SpawnVisualRewardsCR(RewardInst reward, Ref<Transform> start, RewardFlight how) {
    // Taken before the wait for popups, so it covers that time as well.
    const BalancePause held;
    while (how.waitUntilNoPopups && KivUI::IsShowingPopup()) co_yield NextFrame{};
    const eRewardType type = reward.rewardType;
    // Tested after the wait, for the place where the reward was won may be gone by then.
    if (!start) co_return;
    if (type == eRewardType::HardCurrency || type == eRewardType::SoftCurrency) {
        const Routine flight = FlyCurrencyCR(reward, start, how);
        co_yield flight;
    } else if (type == eRewardType::Card) {
        // spawnBubble is not asked for currency or cards; it only governs the branch below.
        FlyCards(reward, start, how);
    } else if (how.spawnBubble && (reward.CanShowReveal() || type == eRewardType::Chest)) {
        KivAudio::PlaySound(eSoundFXType::EmoteBubble);
        CmpRewarded::Spawn(start)->SetContent(Ptr<RewardInst>::Make(reward), how.timeMult, false);
    }
}

RoutineHandle Rewards::SpawnVisualRewards(const RewardInst& reward, const Ref<Transform>& start,
                                          RewardFlight how) {
    return GAME::RunCR(SpawnVisualRewardsCR(reward, start, std::move(how)));
}

void Rewards::SpawnVisualRewards(const SeasonRewardDef& reward, const Ref<Transform>& start,
                                 RewardFlight how) {
    SpawnVisualRewards(*reward.ToRewardInst(), start, std::move(how));
}

// Points and crowns, which fly to a bar, or to the Events tab.
static void SendTokens(const ChestPipArgs& args, CmpChestPip::Flight flight, int count,
                       std::function<void()> onFirstDeath, Ref<Transform> target, bool flashEachTime) {
    if (!target) target = ScreenMain::instance->eventsButton_KivButton->transform;
    flight.end = Vec2(target->Position());
    const auto arrive = [target, onFirstDeath](int landed) {
        PopAndFlash(target);
        KivAudio::PlaySound(eSoundFXType::MatchCrown);
        if (landed == 1) SafeInvoke(onFirstDeath);
    };
    // Copies the start out of the flight before the flight is moved away below.
    const auto leave = [start = flight.worldParent, flashEachTime] {
        KivAudio::PlaySound(eSoundFXType::GoldShardCollectShimmer);
        if (flashEachTime) PopAndFlash(start);
    };
    SendPips(args, std::move(flight), count, arrive, leave);
}

void Rewards::SpawnVisualSP(const Ref<Transform>& start, int count, std::function<void()> onFirstDeath,
                            const Ref<Transform>& overrideFinalT, bool doSpawnEffect) {
    const GameDef& look = GameDefinition();
    KivAudio::PlaySound(eSoundFXType::SPCollect);
    if (doSpawnEffect) PopAndFlash(start);
    // `count` is the number of points; the tuning turns it into the number of pips.
    SendTokens(look.spPipArgs,
               {.worldParent = start, .gradient = look.spGradient, .icon = "Currency_SP_Icon"},
               look.spSpawnAmount.GetFinalAmount(count), std::move(onFirstDeath), overrideFinalT, false);
}

void Rewards::SpawnVisualCrowns(const Ref<Transform>& start, int count, std::function<void()> onFirstDeath,
                                const Ref<Transform>& overrideFinalT, bool doSpawnEffect) {
    const GameDef& look = GameDefinition();
    KivAudio::PlaySound(eSoundFXType::MatchCrown);
    if (doSpawnEffect) PopAndFlash(start);
    // The number of pips and the gradient are those of the points, so tuning spSpawnAmount or
    // spGradient changes crowns as well.
    SendTokens(
        look.crownPipArgs,
        {.worldParent = start, .useUIWorldPos = false, .gradient = look.spGradient, .icon = "CrownIconSmall"},
        look.spSpawnAmount.GetFinalAmount(count), std::move(onFirstDeath), overrideFinalT, false);
}

// Here doSpawnEffect flashes the start with each pip, where points and crowns flash it once. No
// sound is played before the first pip leaves.
void Rewards::SpawnVisualNewChallenge(const Ref<Transform>& start, int count,
                                      std::function<void()> onFirstDeath,
                                      const Ref<Transform>& overrideFinalT, bool doSpawnEffect) {
    const GameDef& look = GameDefinition();
    SendTokens(look.spPipArgs, {.worldParent = start, .gradient = look.spGradient, .icon = "Challenge_Icon"},
               look.spSpawnAmount.GetFinalAmount(count), std::move(onFirstDeath), overrideFinalT,
               doSpawnEffect);
}

// `count` is the number of pips itself, with no tuning in between: 5 sends five. Types without a
// case send nothing, and onFirstDeath is then not called.
void Rewards::SpawnProgressiveQuestRewards(eRewardType type, const Ref<Transform>& start, int count,
                                           std::function<void()> onFirstDeath,
                                           const Ref<Transform>& overrideFinalT, bool doSpawnEffect) {
    const GameDef& look = GameDefinition();
    const auto send = [&](const ChestPipArgs& args, const Gradient& gradient, const char* icon) {
        SendTokens(args, {.worldParent = start, .useUIWorldPos = false, .gradient = gradient, .icon = icon},
                   count, onFirstDeath, overrideFinalT, doSpawnEffect);
    };
    switch (type) {
    case eRewardType::HardCurrency:
        return send(look.currencyPipArgs, look.hardCurrencyGradient, "Currency_Star_Icon");
    case eRewardType::SoftCurrency:
        return send(look.currencyPipArgs, look.softCurrencyGradient, "Currency_Coin_Icon");
    case eRewardType::Crown: return send(look.crownPipArgs, look.crownGradient, "CrownIconSmall");
    case eRewardType::SP: return send(look.spPipArgs, look.spGradient, "Currency_SP_Icon");
    default: break;
    }
}

// Without an overlay there is no screen to hand the rewards over, so they go into the account at
// once, unseen.
void Rewards::OnRewardReceived(const std::vector<Ptr<OpenChestData>>& data, eMainSelectionType tab) {
    if (ScreenOverlay::instance)
        return ScreenOverlay::instance->ShowRewards(data, tab, nullptr, eStoreTabType::Daily);
    for (const auto& chest : data) PlayerManager::ProcessRewardData(*chest->rewardData);
}
