/*
 * Ties five buttons to sample popups, so that the generic ones can be opened without the
 * situations that call for them. The click handlers build a content object with localized texts
 * and hand it to KivUI, or go through GAME for the question. The buttons are fields of the record
 * and have to be set before OnStarted, which uses them directly.
 */
#include "devtools/PopupGallery.hpp"
#include "content/KivLoc.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include "ui/popups/PopupPurchaseConfirm.hpp"
#include "ui/popups/PopupSmallInfo.hpp"

KV_RECORD(PopupGallery, Component, twoInARow, locked, question, card, purchase)

static Ptr<PopupDialogueContent> Message(const char* title, const char* message) {
    const auto content = Ptr<PopupDialogueContent>::Make();
    // The arguments are localization tokens rather than finished texts, so callers pass them on
    // untranslated.
    content->title = KivLoc::GetText(title);
    content->message = KivLoc::GetText(message);
    content->buttonText = KivLoc::GetText("ui_common_continue");
    return content;
}

// Queue instead of Show, as two popups are asked for within the same click.
static void ShowTwo() {
    KivUI::Queue<PopupDialogue>(Message("ui_privacy_title", "ui_privacy_body"));
    KivUI::Queue<PopupDialogue>(Message("ui_chests_full_title", "ui_chests_full_desc"));
}

static void ShowLocked() {
    const auto content = Message("ui_not_enough_title", "ui_not_enough_hard_currency");
    // Turns off the button, the close button and escape together, so none of these three closes
    // the popup.
    content->showButton = content->showCloseButton = content->canCloseWithEscape = false;
    KivUI::Show<PopupDialogue>(content);
}

static void ShowCard() {
    const auto content = Ptr<SmallInfoContent>::Make();
    content->title = KivLoc::GetText("ui_terms_of_service");
    content->body = KivLoc::GetText("ui_privacy_body");
    content->iconName = "Ability_111";
    // Twelve seconds, turned into the short form in which the game writes remaining time.
    content->rechargeLabel = KivLoc::ToCondensedHMSLeftString(TimeSpan::FromSeconds(12));
    content->isUltimate = true;
    KivUI::Show<PopupSmallInfo>(content);
}

static void ShowPurchase() {
    const auto content = Ptr<PurchaseConfirmContent>::Make();
    content->titleText = KivLoc::GetText("ui_not_enough_title");
    content->questionText = KivLoc::GetText("ui_use_hard_for_soft_currency");
    content->buttonText = KivLoc::GetText("ui_common_exchange");
    content->currencyType = eCurrencyType::HardCurrency;
    // Currency and cost are there for display: no action for a purchase is set on this content.
    content->cost = 12;
    KivUI::Show<PopupPurchaseConfirm>(content);
}

void PopupGallery::OnStarted() {
    twoInARow->clickCallback = ShowTwo;
    locked->clickCallback = ShowLocked;
    question->clickCallback = [] {
        // The title comes third and the question last, unlike in Message, where they stand side by
        // side.
        GAME::ShowYesNo(nullptr, nullptr, KivLoc::GetText("ui_not_enough_title"), "", "",
                        KivLoc::GetText("ui_not_enough_soft_currency"));
    };
    card->clickCallback = ShowCard;
    purchase->clickCallback = ShowPurchase;
}
