#pragma once
#include "core/RoutineHost.hpp"
#include "core/ShakeParams.hpp"
#include "engine/core/Curve.hpp"
#include "ui/OverlayElement.hpp"

class KivButton;
class Label;
class PopupConfirmChoice;
class Sprite;
class TrackEntry;
class Widget;
struct AnimationEvent;
struct ParticleEffectArgs;
struct TextEffectConfig;
struct UIHighlightArgs;
enum class eCurrencyType;
enum class eRewardType;
enum class eScreenShake;
enum class eSoundFXType;

// Visual operations that every screen uses.
struct GAME {
    static RoutineHandle RunCR(Routine routine) { return RoutineHost::StartCR(std::move(routine)); }
    static void StopCR(RoutineHandle& handle) { RoutineHost::StopCR(handle); }
    static void StopCR(std::vector<RoutineHandle>& handles);   // the list keeps its length

    static OverlayElementType OverlayBits();   // what it shows, or is on its way to
    static RoutineHandle ShowOverlayBits(OverlayElementType mask);
    static RoutineHandle ShowOverlayBitsAndBack(OverlayElementType mask, std::function<void()> onBackClick);

    // One shake per object: a new one stops the last and runs its clean-up first.
    static RoutineHandle Shake(const Ref<Transform>& transform, const ShakeParams& args,
                               float shakeModifier = 1, bool useWorldRot = false,
                               std::function<void()> onDispose = nullptr,
                               std::function<void()> onFinished = nullptr);

    // Of the camera that sees the world.
    static RoutineHandle DisplayCamShake(const ShakeParams& args);
    static void StopCamShake();   // the camera looks where it did before
    static RoutineHandle SmallCamShake();
    static RoutineHandle MedCamShake();
    static RoutineHandle LargeCamShake();
    static RoutineHandle ExtraLargeCamShake();
    static RoutineHandle KOShake();
    // The same, for one camera sees hub and battle.
    static RoutineHandle SmallDisplayCamShake() { return SmallCamShake(); }
    static RoutineHandle MedDisplayCamShake() { return MedCamShake(); }
    static RoutineHandle LargeDisplayCamShake() { return LargeCamShake(); }
    // Runs the shake that it names.
    static void HandleAnimationEvent(TrackEntry& entry, const AnimationEvent& event);
    static void ScreenShake(eScreenShake shake);
    static void PlaySoundForRewardType(eRewardType reward);

    // A shake, and at its end a sound, particles, and with ShakeAndDisable the object's own end.
    struct ShakeOptions {
        const ShakeParams* args = nullptr;   // none: as something is unlocked
        // Both belong to the tuning, which stays.
        const ParticleEffectArgs* onFinishedParticleEffect = nullptr;
        eSoundFXType onFinishSound{};
        std::function<void()> onFinished;
    };
    static RoutineHandle ShakeAndDo(const Ref<Transform>& transform, ShakeOptions options);
    static RoutineHandle ShakeAndDisable(const Ref<Transform>& transform, ShakeOptions options);

    // Counts a label up or down; nothing starts when both amounts are equal. Sound -1 is none.
    struct CountUpOptions {
        float countTime = 2;
        Curve countCurve;
        bool usePlusMinus = false;
        int finalCountSound = -1, tickSound = -1;
        bool popNumber = true;
        std::function<void()> onFinished;
    };
    static RoutineHandle CountUp(const Ref<Label>& label, int64_t startAmount, int64_t finalAmount,
                                 CountUpOptions options);

    // A bar with a label "current/maximum".
    struct FillOptions {
        Ref<Transform> finalPopT;
        float fillTime = 2;
        int onFullSound = -1;
        std::function<void()> onFinished, onLabelChange;
        bool playTickUpSound = true;
    };
    static RoutineHandle FillEffect(float current, float final, float max, const Ref<Label>& label,
                                    const Ref<Sprite>& fill, FillOptions options);

    static RoutineHandle FlashAndPop(const Ref<Widget>& widget, float popAmount = 0.2f, float popTime = 0.2f,
                                     const UIHighlightArgs* highlightArgs = nullptr);

    // Numbers that rise from a unit, or from a point of the interface. Variation 1 is for what the own side suffers.
    static void DamageNumber(const Ref<Transform>& follow, float amount, Color outline, int variation);
    static void DamageNumberUI(Vec3 atPoint, float amount, Color outline, int variation);
    static void HealNumber(const Ref<Transform>& follow, float amount, Color outline, int variation);
    // Rounded up to halves.
    static void ManaNumber(const Ref<Transform>& follow, float amount, Color outline, int variation);

    // Floating texts, at a point of the world or of the interface.
    static void TextEffectScene(const std::string& text, Vec3 worldPos, const TextEffectConfig& config);
    static void TextEffectUI(const std::string& text, Vec3 worldPos, const TextEffectConfig& config);

    static void UseCloseSound(const Ref<KivButton>& button);   // unless it has one
    static void SetItemBGColors(const Ref<Sprite>& background, bool isUnlocked);

    // In the hub they ask whether to visit the store. Missing coins can be paid with gems when there are enough:
    // doExchange then runs once the coins are there.
    static void ShowNotEnoughHardCurrency(bool removeBackButton = true, bool removeProfileMask = true);
    static void ShowNotEnoughSoftCurrency(int softCurrencyCost, std::function<void()> doExchange,
                                          bool removeBackButton = true);
    // Goes on at once when the player can pay, or else after such an exchange.
    static void SpendCurrency(eCurrencyType currency, int cost, std::function<void()> goOn,
                              bool removeBackButton = true);
    static void ShowExchangeHardForSoftCurrency(int gems, std::function<void()> doExchange);
    static void ShowBuySoftCurrencyPrompt(bool removeBackButton = true);

    static Ref<PopupConfirmChoice> ShowYesNo(std::function<void()> yes, std::function<void()> no = nullptr,
                                             std::string title = {}, std::string yesText = {},
                                             std::string noText = {}, std::string message = {},
                                             std::function<void()> onClosing = nullptr);
};
