/*
 * Offers shared shortcuts for effects and prompts: shakes, counting labels, filling bars, floating
 * numbers and currency popups. Shakes, counts and bars are KivCR routines started through RunCR,
 * and the caller gets the handle to stop them, or an empty one if nothing was started. Shakes also
 * share a map with one entry per transform, so that a new shake can first bring the object back to
 * rest. Camera and overlay calls do nothing while their target does not exist. A purchase goes
 * from SpendCurrency straight to its action, or by way of a shortage prompt and an exchange.
 */
#include "ui/GAME.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/CmpDamage.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/Animation.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/store/StoreRequest.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/CmpText.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"
#include "ui/popups/PopupPurchaseConfirm.hpp"

// Must equal the -1 defaults in CountUpOptions and FillOptions, or a sound left unset would be
// handed to KivAudio.
constexpr int NO_SOUND = -1;
constexpr int CARD_TICKS = 8;   // sounds that rise with the bar

// What is needed to undo the latest shake of one transform. The next shake of that transform
// overwrites its entry; finished ones are not erased.
struct RunningShake {
    RoutineHandle handle;
    std::function<void()> onDispose;
    Vec3 position{0};   // at rest
    Quat rotation{1, 0, 0, 0};
    bool moves = false;   // otherwise something else may move it meanwhile
};
static std::unordered_map<int, RunningShake> shakes;   // by the transform's id

void GAME::StopCR(std::vector<RoutineHandle>& handles) {
    for (auto& handle : handles) RoutineHost::StopCR(handle);
}

OverlayElementType GAME::OverlayBits() {
    return ScreenOverlay::instance ? ScreenOverlay::instance->currentMask : OverlayElementType::None;
}

RoutineHandle GAME::ShowOverlayBits(OverlayElementType mask) {
    return ScreenOverlay::instance ? ScreenOverlay::instance->ShowElementBits(mask) : RoutineHandle();
}

RoutineHandle GAME::ShowOverlayBitsAndBack(OverlayElementType mask, std::function<void()> onBackClick) {
    return ScreenOverlay::instance
               ? ScreenOverlay::instance->ShowElementBitsAndBack(mask, std::move(onBackClick))
               : RoutineHandle();
}

// Puts the object back as it was.
static void StopShake(const Ref<Transform>& transform) {
    const auto found = shakes.find(transform->instanceId);
    // Without a handle the pose is left alone, since the stored one may be long out of date.
    if (found == shakes.end() || !found->second.handle) return;
    RunningShake& shake = found->second;
    RoutineHost::StopCR(shake.handle);
    transform->SetLocalRotation(shake.rotation);
    if (shake.moves) transform->SetLocalPosition(shake.position);
}

// When shakeAmount is zero or less, neither callback is kept or called. ShakeAndDo then plays no
// sound, and ShakeAndDisable leaves the object active.
RoutineHandle GAME::Shake(const Ref<Transform>& transform, const ShakeParams& args, float shakeModifier,
                          bool useWorldRot, std::function<void()> onDispose,
                          std::function<void()> onFinished) {
    if (args.shakeAmount <= 0) return {};   // one that runs goes on
    // Has to come before the pose is read below. A pose taken in the middle of a shake would
    // become the new rest, and the object would drift a little with each interruption.
    StopShake(transform);
    RunningShake& shake = shakes[transform->instanceId];
    // Runs the clean-up of the previous shake, whether that was still going or had ended. A fresh
    // entry holds an empty callback. The reference outlives insertions that the callback may
    // cause, as an unordered_map does not move its elements.
    SafeInvoke(shake.onDispose);
    shake = {{},
             std::move(onDispose),
             transform->LocalPosition(),
             transform->LocalRotation(),
             args.posShakeAmount > 0};
    // Started only after the rest pose is stored, so that no movement of the routine can get into
    // it.
    return shake.handle =
               RunCR(KivCR::Shake(transform, args, shakeModifier, useWorldRot, std::move(onFinished)));
}

RoutineHandle GAME::DisplayCamShake(const ShakeParams& args) {
    return KivUI::cameraWorld ? Shake(KivUI::cameraWorld->transform, args) : RoutineHandle();
}

void GAME::StopCamShake() {
    if (KivUI::cameraWorld) StopShake(KivUI::cameraWorld->transform);
}

RoutineHandle GAME::SmallCamShake() { return DisplayCamShake(GameDefinition().smallCamShake); }
RoutineHandle GAME::MedCamShake() { return DisplayCamShake(GameDefinition().mediumCamShake); }
RoutineHandle GAME::LargeCamShake() { return DisplayCamShake(GameDefinition().largeCamShake); }
RoutineHandle GAME::ExtraLargeCamShake() { return DisplayCamShake(GameDefinition().extraLargeCamShake); }
RoutineHandle GAME::KOShake() { return DisplayCamShake(GameDefinition().ruvududoKOShake); }

// Names are compared exactly, case included, and an unknown one runs nothing. A new shake event
// needs an entry in this table and a function without parameters.
void GAME::HandleAnimationEvent(TrackEntry&, const AnimationEvent& event) {
    constexpr std::pair<std::string_view, RoutineHandle (*)()> SHAKES[] = {
        {"SmallCamShake", &SmallCamShake}, {"SmallDisplayCamShake", &SmallDisplayCamShake},
        {"MedCamShake", &MedCamShake},     {"MedDisplayCamShake", &MedDisplayCamShake},
        {"LargeCamShake", &LargeCamShake}, {"LargeDisplayCamShake", &LargeDisplayCamShake}};
    for (const auto& [name, shake] : SHAKES)
        if (event.name == name) shake();
}

void GAME::ScreenShake(eScreenShake shake) {
    switch (shake) {
    case eScreenShake::Small: SmallCamShake(); break;
    case eScreenShake::Medium:
    case eScreenShake::Chest: MedCamShake(); break;
    case eScreenShake::Large: LargeCamShake(); break;
    case eScreenShake::ExtraLarge: ExtraLargeCamShake(); break;
    default: break;
    }
}

// A random card sounds like a known one, but a wild card like a skin or emote. CardTick_1 is also
// the lowest of the rising sounds in FillEffect. Types without a case give None.
static eSoundFXType SoundOf(eRewardType reward) {
    switch (reward) {
    case eRewardType::HardCurrency: return eSoundFXType::UI_ButtonSpendShards;
    case eRewardType::SoftCurrency: return eSoundFXType::UI_ButtonSpendGold;
    case eRewardType::Crown: return eSoundFXType::MatchCrown;
    case eRewardType::SP: return eSoundFXType::SPCollect;
    case eRewardType::Chest: return eSoundFXType::RewardChest;
    case eRewardType::Card:
    case eRewardType::RandomCardOfRarity: return eSoundFXType::CardTick_1;
    case eRewardType::Skin:
    case eRewardType::Emote:
    case eRewardType::ProfileIcon:
    case eRewardType::WildCardOfRarity: return eSoundFXType::EmoteBubble;
    default: return eSoundFXType::None;
    }
}
void GAME::PlaySoundForRewardType(eRewardType reward) { KivAudio::PlaySound(SoundOf(reward)); }

RoutineHandle GAME::ShakeAndDo(const Ref<Transform>& transform, ShakeOptions options) {
    // Chosen before the options are moved into the lambda below. The reference is to what the
    // pointer leads to, not to the options themselves, so the move leaves it valid.
    const ShakeParams& args = options.args ? *options.args : GameDefinition().onUnlockShake;
    return Shake(transform, args, 1, false, nullptr, [transform, options = std::move(options)] {
        if (options.onFinishSound != eSoundFXType::None) KivAudio::PlaySound(options.onFinishSound);
        if (options.onFinishedParticleEffect)
            CmpParticleEffect::Spawn(*options.onFinishedParticleEffect, Vec2(transform->Position()));
        SafeInvoke(options.onFinished);
    });
}

// Hiding is put in front of the caller's callback, which therefore finds the object inactive
// already. The sound and particles of ShakeAndDo still come earlier, while the object is active.
RoutineHandle GAME::ShakeAndDisable(const Ref<Transform>& transform, ShakeOptions options) {
    // The old callback moves into the lambda before the lambda takes its place, so it does not end
    // up calling itself.
    options.onFinished = [transform, onFinished = std::move(options.onFinished)] {
        SetActiveTo(transform, false);
        SafeInvoke(onFinished);
    };
    return ShakeAndDo(transform, std::move(options));
}

// Shows nothing while the battle overlay has no parent for numbers. The config goes on by address,
// so pass one that lasts, as the callers do with those of GameDefinition().
static void ShowNumber(const DamageNumberConfig& config, float amount, const CmpDamage::Options& options) {
    if (const auto parent = BattleOverlay::Numbers()) CmpDamage::Spawn(parent, &config, amount, options);
}
void GAME::DamageNumber(const Ref<Transform>& follow, float amount, Color outline, int variation) {
    ShowNumber(GameDefinition().defaultDamageNumbers, amount, {"-", outline, variation, follow});
}
void GAME::DamageNumberUI(Vec3 atPoint, float amount, Color outline, int variation) {
    ShowNumber(GameDefinition().UIDamageNumbers, amount, {"-", outline, variation, {}, atPoint, true});
}
void GAME::HealNumber(const Ref<Transform>& follow, float amount, Color outline, int variation) {
    ShowNumber(GameDefinition().healNumbers, amount, {"+", outline, variation, follow});
}
void GAME::ManaNumber(const Ref<Transform>& follow, float amount, Color outline, int variation) {
    // An amount of 2.1 becomes ceil(4.2) / 2 = 2.5, while 2.5 stays 2.5.
    ShowNumber(GameDefinition().manaNumbers, std::ceil(2 * amount) / 2, {"+", outline, variation, follow});
}

void GAME::TextEffectScene(const std::string& text, Vec3 worldPos, const TextEffectConfig& config) {
    // The point is converted once, at the start, so camera movement after that is not taken into
    // account here.
    TextEffectUI(text, KivUICoordinates::WorldToUI(worldPos), config);
}
void GAME::TextEffectUI(const std::string& text, Vec3 worldPos, const TextEffectConfig& config) {
    if (KivUI::uiOverlay) CmpText::Spawn(KivUI::uiOverlay->transform, worldPos, config, text);
}

// Call it after KivButton::Subscribe, which overwrites clickSoundId. An id of 0, the default
// there, counts as no choice.
void GAME::UseCloseSound(const Ref<KivButton>& button) {
    if (button->clickSoundId == 0) button->clickSoundId = int(GameDefinition().closeWindowSoundEffect);
}

void GAME::SetItemBGColors(const Ref<Sprite>& background, bool isUnlocked) {
    const GameDef& gameDef = GameDefinition();
    const StoreItemColorLookupEntry& colors = isUnlocked ? gameDef.unlockedColor : gameDef.lockedColor;
    background->SetColor(colors.innerColor);
    background->SetGradient(colors.gradientTop, colors.gradientBottom);
}

// Returns without a popup unless ScreenMain is showing, and the caller is not told. The callback
// holds the currency by value because it runs long after this function has returned.
static void OfferStore(eCurrencyType currency, const char* messageToken, bool removeBackButton,
                       bool removeProfileMask) {
    if (!KivUI::IsShowingUI<ScreenMain>()) return;
    YesNoContent content;
    content.title = KivLoc::GetText("ui_not_enough_title");
    content.message = KivLoc::GetText(messageToken);
    content.yesCallback = [currency] { ScreenOverlay::instance->ShowStoreCurrencySection(currency); };
    content.removeBackButtonMask = removeBackButton;
    content.removeProfileMask = removeProfileMask;
    KivUI::Show<PopupConfirmChoice>(std::move(content));
}

void GAME::ShowNotEnoughHardCurrency(bool removeBackButton, bool removeProfileMask) {
    // Played ahead of the ScreenMain check in OfferStore, so it is heard even where no popup
    // opens.
    KivAudio::PlaySound(eSoundFXType::UI_MenuNochest);
    OfferStore(eCurrencyType::HardCurrency, "ui_not_enough_hard_currency", removeBackButton,
               removeProfileMask);
}

void GAME::ShowNotEnoughSoftCurrency(int softCurrencyCost, std::function<void()> doExchange,
                                     bool removeBackButton) {
    const PlayerClientData& player = *PlayerManager::playerData;
    const int64_t missing = softCurrencyCost - player.softCurrency;
    // Rounded up so that the gems cover the whole gap: 250 coins missing at a ratio of 100 give
    // ceil(2.5) = 3 gems. The cast keeps the fraction that a whole-number division would drop
    // before the rounding.
    const int gems = int(std::ceil(float(missing) / DefManager::globalGameDefs->hardToSoftCurrencyRatio));
    // The exchange is offered only to a player who owns all the gems it takes. On the other path
    // doExchange is dropped, and the player has to start the purchase again after visiting the
    // store.
    if (gems >= 1 && player.hardCurrency >= gems)
        ShowExchangeHardForSoftCurrency(gems, std::move(doExchange));
    else
        ShowBuySoftCurrencyPrompt(removeBackButton);
}

// Only checks the balance and takes nothing, so goOn has to do the spending itself. Currencies
// other than these two go straight through. With too little hard currency goOn is dropped; after
// an exchange it runs without a second check of the balance.
void GAME::SpendCurrency(eCurrencyType currency, int cost, std::function<void()> goOn,
                         bool removeBackButton) {
    if (currency == eCurrencyType::HardCurrency && !PlayerManager::CanAffordHardCurrencyCost(cost))
        ShowNotEnoughHardCurrency(removeBackButton);
    else if (currency == eCurrencyType::SoftCurrency && !PlayerManager::CanAffordSoftCurrencyCost(cost))
        ShowNotEnoughSoftCurrency(cost, std::move(goOn), removeBackButton);
    else
        SafeInvoke(goOn);
}

void GAME::ShowExchangeHardForSoftCurrency(int gems, std::function<void()> doExchange) {
    if (!KivUI::IsShowingUI<ScreenMain>()) return;
    PurchaseConfirmContent content;
    content.titleText = KivLoc::GetText("ui_not_enough_title");
    content.questionText = KivLoc::GetText("ui_use_hard_for_soft_currency");
    content.buttonText = KivLoc::GetText("ui_common_exchange");
    content.currencyType = eCurrencyType::HardCurrency;
    content.cost = gems;
    content.onConfirm = [gems, doExchange = std::move(doExchange)] {
        // bind_front fixes the gems as the first argument and leaves the others to AskStore. The
        // callback is copied, not moved, into the inner lambda, because the captures of the outer
        // one are const.
        AskStore(std::bind_front(PlayerDataMediator::ExchangeHardForSoft, gems),
                 [doExchange] { SafeInvoke(doExchange); });
    };
    App::ShowPopupConfirmPurchase(std::move(content));
}

void GAME::ShowBuySoftCurrencyPrompt(bool removeBackButton) {
    OfferStore(eCurrencyType::SoftCurrency, "ui_not_enough_soft_currency", removeBackButton, true);
}

// Counts a share from 0 to 1 rather than the amount, because a float holds consecutive whole
// numbers only up to 16,777,216 and larger balances would skip.
RoutineHandle GAME::CountUp(const Ref<Label>& label, int64_t startAmount, int64_t finalAmount,
                            CountUpOptions options) {
    const auto format = [signs = options.usePlusMinus](int64_t value) {
        return signs ? PlusMinusString(value) : ToCommaString(value);
    };
    // Even without a count the text is set and onFinished runs, before this returns. The final
    // sound, flash and pop are left out.
    if (startAmount == finalAmount) {
        label->SetText(format(startAmount));
        SafeInvoke(options.onFinished);
        return {};
    }
    const auto show = [=, tick = options.tickSound](float share) {
        // From 100 to 250 at share 0.25 this is 100 + llround(37.5) = 138. Counting down from 250
        // to 100 it is 250 - 38 = 212, as halves round away from zero.
        const int64_t value = startAmount + std::llround(double(finalAmount - startAmount) * double(share));
        const std::string text = format(value);
        // Several steps may round to the same text; skipping those keeps the tick from sounding
        // when nothing changes. The label is tested first since it may be gone before the count
        // ends.
        if (!label || text == label->GetText()) return;
        // The last value makes no tick and leaves that moment to finalCountSound.
        if (tick != NO_SOUND && value != finalAmount) KivAudio::PlaySound(tick);
        label->SetText(text);
    };
    const auto finish = [label, sound = options.finalCountSound, pop = options.popNumber,
                         onFinished = options.onFinished] {
        if (sound != NO_SOUND) KivAudio::PlaySound(sound);
        if (label) {
            WidgetEffects::HighlightClick(label);
            if (pop) KivCR::Pop(label->transform, 0.1f, 0.5f);
        }
        // Outside the label check, so that whatever the caller has chained to the count goes on
        // even if the label is gone.
        SafeInvoke(onFinished);
    };
    return RunCR(KivCR::FloatCounter(show, 0, 1, options.countTime, options.countCurve, 0, finish));
}

RoutineHandle GAME::FillEffect(float current, float final, float max, const Ref<Label>& label,
                               const Ref<Sprite>& fill, FillOptions options) {
    const auto text = [max](int value) { return ToCommaString(value) + "/" + ToCommaString(int(max)); };
    // A maximum of zero or less counts as full, which avoids the division. Anything above the
    // maximum is cut: 120 of 100 fills the bar exactly, while the label still reads 120/100.
    const auto share = [max](float value) { return max > 0 ? Clamp01(value / max) : 1; };
    label->SetText(text(RoundToInt(current)));
    const auto show = [=, onLabelChange = options.onLabelChange,
                       ticks = options.playTickUpSound](float value) {
        if (!label || !fill) return;
        // The bar moves with each step, but the label, its callback and the tick wait for the
        // rounded number to change. Going from 3.2 to 3.4 moves only the bar.
        fill->SetFillAmount(share(value));
        const std::string now = text(RoundToInt(value));
        if (now == label->GetText()) return;
        label->SetText(now);
        SafeInvoke(onLabelChange);
        // A share of 0 gives CardTick_1, a half gives int(7 * 0.5) = 3 places above it, and only a
        // full bar reaches the eighth sound. The eight values in eSoundFXType must therefore
        // follow one another.
        if (ticks)
            KivAudio::PlaySound(int(eSoundFXType::CardTick_1) + int(float(CARD_TICKS - 1) * share(value)));
    };
    const auto finish = [=, o = options] {
        if (label) label->SetText(text(int(final)));
        if (fill) fill->SetFillAmount(share(final));
        if (o.finalPopT) KivCR::Pop(o.finalPopT, 0.2f, 0.2f);
        if (o.onFullSound != NO_SOUND && current >= max) KivAudio::PlaySound(o.onFullSound);
        SafeInvoke(o.onFinished);
    };
    return RunCR(
        KivCR::FloatCounter(show, current, final, options.fillTime, KivUI::curves().slowToFast, 0, finish));
}

RoutineHandle GAME::FlashAndPop(const Ref<Widget>& widget, float popAmount, float popTime,
                                const UIHighlightArgs* args) {
    WidgetEffects::Highlight(widget, args ? *args : WidgetEffects::ClickHighlightArgs);
    // Pop takes the time before the amount, the reverse of this function. Both are floats, so a
    // swap would compile unnoticed. The handle returned is that of the pop, not of the flash.
    return KivCR::Pop(widget->transform, popTime, popAmount);
}

// Unlike OfferStore it does not depend on ScreenMain. The four texts share one type, so mind their
// order: title, yes, no, message.
Ref<PopupConfirmChoice> GAME::ShowYesNo(std::function<void()> yes, std::function<void()> no,
                                        std::string title, std::string yesText, std::string noText,
                                        std::string message, std::function<void()> onClosing) {
    const auto content = Ptr<YesNoContent>::Make();
    content->yesCallback = std::move(yes);
    content->noCallback = std::move(no);
    content->title = std::move(title);
    content->yes = std::move(yesText);
    content->no = std::move(noText);
    content->message = std::move(message);
    content->onClosing = std::move(onClosing);
    return KivUI::Show<PopupConfirmChoice>(content);
}
