/*
 * Declares the static calls and the little shared state through which pages reach settings, popups
 * and links. Content types are only declared in advance, so a page that includes this doesn't pull
 * in every popup; a caller that passes one by value needs its full definition. The state belongs
 * to the whole process, not to an object.
 */
#pragma once
#include "engine/core/Object.hpp"
#include "engine/core/Ptr.hpp"
#include <functional>
#include <string>

class CardDef;
class InputManager;
class KivButton;
class UIBase;
class Widget;
enum class eDeepLinkType;
struct FriendChallengeData;
struct IAPPurchaseConfirmContent;
struct LimitedShopInst;
struct MorvanePlayerSettings;
struct PopupDialogueContent;
struct PurchaseConfirmContent;
struct YesNoContent;

// What all pages ask of the application, without knowing the rest of it: Morvane is one.
class App {
public:
    static inline InputManager* input = nullptr;   // the platform's

    // Null until LoadLocalSettings has run, which has to happen before either save call.
    static inline Ptr<MorvanePlayerSettings> localSettings;
    static void LoadLocalSettings();
    static void SaveSettingsLocally();
    static void SaveSettingsToServer();

    static inline bool nextMatchIsPracticeMatch = false;
    // Starts at -1, which is no valid index, so test it before looking up a deck with it.
    static inline int nextMatchDeckIndex = -1;

    static void QueuePopupDialogue(PopupDialogueContent content);
    // Of what the player has asked for there, or on a page, and the server has not done.
    static void TellThatItFailed(const Ref<UIBase>& popup = {});
    static void QueuePopupConfirm(YesNoContent content);
    static void QueuePopupConfirmPurchase(PurchaseConfirmContent content);
    static void ShowPopupConfirmPurchase(PurchaseConfirmContent content);
    static void QueuePopupConfirmIAPPurchase(IAPPurchaseConfirmContent content);
    static void ShowPopupConfirmIAPPurchase(IAPPurchaseConfirmContent content);
    static void HandleLimitedShopListing(const Ptr<LimitedShopInst>& shop);   // shows it
    static void ShowSearchingPopup(const Ptr<FriendChallengeData>& challengeData = nullptr);
    static void ShowProfilePopup(uint32_t playerId);

    // Calls back when the player can afford the cost; it doesn't take the payment.
    static void HardCurrencySpendInterrupt(int64_t cost, const std::function<void()>& ifAffordable);
    static void SaveCurrentTeam();
    static std::string GetLevelText(int level);   // "Level 7"
    static void SetCardTooltip(const Ptr<CardDef>& card, const Ref<KivButton>& button,
                               const Ref<Widget>& icon, bool clickForMore, bool showArrow);
    // queryString is encrypted with the type, and additionalWebsiteParams is appended in the
    // clear.
    static std::string GetDeepLinkUrl(const std::string& page, eDeepLinkType type,
                                      const std::string& queryString,
                                      const std::string& additionalWebsiteParams);
};
