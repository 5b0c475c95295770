/*
 * Shows a hero wearing a skin and lets the player buy the skin from the daily store or put it on.
 * SetContent stores what to show, Init looks up the skin and its hero's card and fills the window,
 * and ShowButtons decides from the store slot and from ownership which buttons appear. A purchase
 * books its reward first, then refreshes the buttons and celebrates. Tick keeps the remaining
 * store time up to date.
 */
#include "screens/team/PopupSkinInfo.hpp"
#include "account/Ask.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "hub/App.hpp"
#include "hub/Rewards.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/cards/HeroFigure.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/team/MenuEffects.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/UIContent.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"
#include "ui/popups/PopupWindow.hpp"
#include "ui/widgets/PriceButton.hpp"

KV_RECORD(PopupSkinInfoContent, void, skinDefId, slotIndex, hideTime)
KV_RECORD(PopupSkinInfo, PopupWindow, TitleLabel_Label, SkinLabel_Label, DescriptionLabel_Label,
          CardDescriptionLabel_Label, TimeLabel_Label, BuyButton_PriceButton, BuyWithCardButton_PriceButton,
          EquipButton_KivButton, HeroFrame_KivButton, HeroFrame_CardPicture, ButtonGrid_Grid,
          HeroAnimation_HeroFigure)

constexpr float MIDDLE = 206, BESIDE_TIME = 40;   // where the hero's card stands in the window

// Opens the popup for viewing only: slotIndex keeps its default of -1, so ShowButtons offers
// neither buying nor equipping.
void ShowSkinInfo(int skinDefId) {
    KivUI::Show<PopupSkinInfo>(PopupSkinInfoContent{.skinDefId = skinDefId, .hideTime = true});
}

void PopupSkinInfo::OnCreated() {
    EquipButton_KivButton->clickCallback = [this] { Equip(); };
    HeroFrame_KivButton->clickCallback = [this] { ClickedOnCard(); };
}

// Init reads _content without a check, so content of this type must have been set before it.
void PopupSkinInfo::SetContent(const UIContent& content) { _content = content.As<PopupSkinInfoContent>(); }

void PopupSkinInfo::Init() {
    PopupWindow::Init();
    _skinDef = KivDefinition::LookupDefinition<SkinDef>(_content->skinDefId);
    def = KivDefinition::LookupDefinition<CardDef>(_skinDef->heroCardId);
    TitleLabel_Label->SetText(_skinDef->Name());
    TitleLabel_Label->SetColor(GameDefinition().GetRarityColor(_skinDef->rarity));
    DescriptionLabel_Label->SetText(_skinDef->Desc());
    SkinLabel_Label->SetText(TextWith("ui_skin_popup_skin_name", "{HERONAME}", def->Name()));
    CardDescriptionLabel_Label->SetText(
        Replaced(TextWith("ui_skin_plus_bonus_card", "{SKIN}", _skinDef->Name()), "{CARDNAME}", def->Name()));
    HeroFrame_CardPicture->Show(def);
    SetActiveTo(TimeLabel_Label, !_content->hideTime);
    SetLocalX(HeroFrame_CardPicture->transform, _content->hideTime ? MIDDLE : BESIDE_TIME);
    // The remaining time is clamped to 0 or more, so -1 matches no real value and the first Tick
    // is sure to write the label.
    secondsShown = -1;
    HeroAnimation_HeroFigure->Show(def->id, _skinDef->SkelSkinName(), eRiridArivationType::ScreenBundle);
    ShowButtons();
}

void PopupSkinInfo::Tick(float dt) {
    PopupWindow::Tick(dt);
    // Clamped so that the count stays at 0 once the store has expired. The label then changes to
    // the login text once and is left alone.
    const int left =
        std::max(KivApiServer::GetSecondsUntil(PlayerManager::DailyStore().expiresAtUnixTimestamp), 0);
    // Most frames fall within the same second and end here, without building the text again.
    if (std::exchange(secondsShown, left) == left) return;
    TimeLabel_Label->SetText(left > 0 ? Label::ToHMSTimeLeftStringFn(left)
                                      : KivLoc::GetText("ui_daily_items_next_login"));
}

// In a store slot, a skin not yet owned can be bought, and one bought with hard currency also
// comes in an offer with the hero's card. An owned skin can be equipped if the hero's card is
// owned too. With slotIndex -1 all three buttons are hidden.
void PopupSkinInfo::ShowButtons() {
    const bool inStore = _content->slotIndex >= 0, isOwned = PlayerManager::HasSkin(_skinDef->id);
    const bool sells = inStore && !isOwned,
               sellsCard = sells && _skinDef->costType == eCurrencyType::HardCurrency;
    SetActiveTo(BuyButton_PriceButton, sells);
    SetActiveTo(BuyWithCardButton_PriceButton, sellsCard);
    SetActiveTo(CardDescriptionLabel_Label, sellsCard);
    SetActiveTo(EquipButton_KivButton, inStore && isOwned && PlayerManager::IsCardOwned(def->id));
    if (sells)
        BuyButton_PriceButton->SetPrice(_skinDef->costType, _skinDef->cost,
                                        [this] { PurchasePostCurrencyCheck(); });
    // The surcharge for the card is simply added to the skin's cost: 100 and 50 would show 150.
    // That works because this offer exists only for hard currency.
    if (sellsCard)
        BuyWithCardButton_PriceButton->SetPrice(
            _skinDef->costType, _skinDef->cost + DefManager::shopDefsFile->cardShardCostWithSkin,
            [this] { PurchaseDailySkin(true); });
    // Needed after the visibility changes, so that the remaining buttons are laid out anew.
    ButtonGrid_Grid->Reposition();
}

void PopupSkinInfo::ClickedOnCard() {
    // No details open over the popup while a purchase or an equip request is under way.
    if (!inServerRequest) ShowCardDetails(def);
}

void PopupSkinInfo::PurchasePostCurrencyCheck() {
    // Someone who owns the hero buys at once. Without the hero the skin can't be equipped yet, so
    // the player has to confirm first.
    if (PlayerManager::IsCardOwned(def->id)) return PurchaseDailySkin(false);
    KivUI::Show<PopupConfirmChoice>(
        YesNoContent{.title = KivLoc::GetText("ui_skin_popup_dont_own_hero_title"),
                     .message = TextWith("ui_skin_popup_dont_own_hero_desc", "{HERONAME}", def->Name()),
                     .yesCallback = [this] { PurchaseDailySkin(false); }});
}

void PopupSkinInfo::PurchaseDailySkin(bool purchaseCard) {
    // The request names the store slot and not the skin, so slotIndex must be a real slot;
    // ShowButtons shows the price buttons only then.
    AskOnce(Asking<PurchaseDailySkinResponse>(
                "store/purchaseDailySkin", With<PurchaseDailySkinRequest>(_content->slotIndex, purchaseCard)),
            [this](PurchaseDailySkinResponse& answer) {
                // Booked before OnPurchased, because ShowButtons asks PlayerManager whether the
                // skin is owned.
                PlayerManager::ProcessRewardData(*answer.rewardData);
                OnPurchased();
            });
}

void PopupSkinInfo::OnPurchased() {
    ShowButtons();
    HeroAnimation_HeroFigure->PlayOnce(eRiridArivationType::Victory);
    SafeInvoke(_content->onPurchase);
    // Not every hero has a film. GAME runs it instead of the popup, so the routine isn't one of
    // the popup's own.
    if (const auto film = KivDefinition::LookupDefinition<RuvududoDef>(def->typeDefId)->IntroCinematic())
        GAME::RunCR(Rewards::PlayCinCR(film, _skinDef->Name(), _skinDef->SkelSkinName(),
                                       GameDefinition().GetRarityColor(_skinDef->rarity)));
}

void PopupSkinInfo::Equip() {
    AskOnce(std::bind_front(PlayerDataMediator::EquipSkin, def->id, _skinDef->id),
            [this] { StartRoutine(FlashAndCloseCR()); });
}

Routine PopupSkinInfo::FlashAndCloseCR() {
    // Hides the buttons first, so nothing more can be bought or equipped during the flash before
    // Close.
    SetActiveTo(ButtonGrid_Grid, false);
    co_yield FadeHighlightCR(HeroAnimation_HeroFigure->GetComponent<SkeletonAnimation>(), 1, 0, 0.2f);
    Close();
}
