/*
 * Sells levels of the live season and the season's chest for the player's currency. SetContent
 * stores the season and Refresh fills both offers; Tick then works out the prices again and
 * redraws when they differ from those last shown. A boost is bought with one tap, and its points
 * are kept in boughtPoints until OnClosed lets them fly to the page. The chest takes a longer way,
 * through its details, a check of the balance and a confirmation, before the server is asked.
 */
#include "screens/seasons/PopupSeasonShop.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonSaleDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/MainSelection.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupPurchaseConfirm.hpp"

KV_RECORD(PopupSeasonShopContent, void, seasonDef)
KV_RECORD(PopupSeasonShop, PopupWindow, BoostButton_KivButton, BoostIcon_KivButton, ChestButton_KivButton,
          ChestIcon_KivButton, BoostSubTitle_Label, BoostGemCostLabel_Label, BoostGemSaleCostLabel_Label,
          ChestSubTitle_Label, ChestGemCostLabel_Label, ChestGemSaleCostLabel_Label,
          BoostSaleContainer_Transform, ChestSaleContainer_Transform, BoostCanPurchaseContainer_Transform,
          BoostMaxLevelContainer_Transform, ChestOffer_Transform, ChestIcon_Sprite, ChestGemIcon_Sprite,
          ChestGemSaleIcon_Sprite)

constexpr int CHEST_SIZE = 170;

static std::string StruckOut(int price) { return "[S]" + ToCommaString(price) + "[/S]"; }

void PopupSeasonShop::OnCreated() {
    BoostButton_KivButton->clickCallback =
        BoostIcon_KivButton->clickCallback = [this] { PurchaseTierBoost(); };
    ChestButton_KivButton->clickCallback =
        ChestIcon_KivButton->clickCallback = [this] { ShowChestDetails(); };
}

// The cost of all the levels in one boost, at the price that holds right now. Five levels at a
// usual 100 each come to 500, and to 400 while a sale asks 80. With no level left to buy it is 0.
int PopupSeasonShop::BoostPrice() const {
    return season->BoostLevels(LiveSeason().level) *
           season->Price(eSeasonSaleType::TierUp, season->tierUpLevelCost, KivApiServer::CurrentDateTime());
}

// RefreshChest is what fills in the chest, so this is 0 before the first refresh and for a season
// without one.
int PopupSeasonShop::ChestPrice() const {
    return chest ? season->Price(eSeasonSaleType::Chest, chest->cost, KivApiServer::CurrentDateTime()) : 0;
}

void PopupSeasonShop::SetContent(const UIContent& content) {
    // Points of an earlier purchase have to go, or OnClosed would fly them again. Content of
    // another type leaves the season as it was, and the shop is then refreshed for that one.
    boughtPoints.reset();
    if (const auto given = content.As<PopupSeasonShopContent>()) season = given->seasonDef;
    if (season) Refresh();
}

// A sale may begin or end while the shop is open, and the season end.
void PopupSeasonShop::Tick(float dt) {
    PopupWindow::Tick(dt);
    if (!season) return;
    // Without focus the shop stays open past the season's end, and the price check below goes on.
    if (hasFocus && !IsRunning(season->id)) return TryClose();
    // The boost's price depends on the player's level as well, so a gained level can also cause a
    // redraw.
    if (shownPrices != std::pair(BoostPrice(), ChestPrice())) Refresh();
}

void PopupSeasonShop::Refresh() {
    RefreshBoost();
    RefreshChest();
    // Comes last because ChestPrice reads the chest that RefreshChest has just looked up. Recorded
    // earlier, the pair could hold a price of 0 for the chest, and the next Tick would refresh
    // once more.
    shownPrices = {BoostPrice(), ChestPrice()};
}

void PopupSeasonShop::RefreshBoost() {
    const int levels = season->BoostLevels(LiveSeason().level), usualPrice = levels * season->tierUpLevelCost;
    BoostSubTitle_Label->SetText(
        TextWith(levels == 1 ? "ui_boost_level" : "ui_season_shop_tier_boost_tier_amount", "{AMOUNT}",
                 ToCommaString(levels)));
    BoostGemCostLabel_Label->SetText(ToCommaString(BoostPrice()));
    BoostGemSaleCostLabel_Label->SetText(StruckOut(usualPrice));
    // A sale is recognised by the two prices differing. At the highest level both are 0, so no
    // sale is shown there.
    SetActiveTo(BoostSaleContainer_Transform, BoostPrice() != usualPrice);
    SetActiveTo(BoostCanPurchaseContainer_Transform, levels > 0);
    // The icon shares its callback with the button. Without its collider it takes no clicks, so it
    // can't start the purchase of zero levels.
    BoostIcon_KivButton->GetComponent<BoxCollider2D>()->SetEnabled(levels > 0);
    SetActiveTo(BoostMaxLevelContainer_Transform, levels == 0);
}

void PopupSeasonShop::RefreshChest() {
    // Null when the season names no known chest. The offer is then hidden, and the labels below
    // are left alone.
    chest = KivDefinition::LookupDefinition<ChestDef>(season->seasonChestDefId);
    SetActiveTo(ChestOffer_Transform, bool(chest));
    if (!chest) return;
    ShowFitted(ChestIcon_Sprite, GameDefinition().chestAtlas, chest->icon, CHEST_SIZE);
    ChestSubTitle_Label->SetText(chest->GetLocalizedName());
    // The chest names its own currency, so both icons follow that and not the gems in their names.
    ChestGemIcon_Sprite->SetSprite(IconName(chest->currencyType));
    ChestGemSaleIcon_Sprite->SetSprite(IconName(chest->currencyType));
    ChestGemCostLabel_Label->SetText(ToCommaString(ChestPrice()));
    ChestGemSaleCostLabel_Label->SetText(StruckOut(chest->cost));
    SetActiveTo(ChestSaleContainer_Transform, ChestPrice() != chest->cost);
}

// The shield goes up and down with the wait, but the sound plays only when a wait begins.
void PopupSeasonShop::SetWaiting(bool waits) {
    PopupWindow::SetWaiting(waits);
    ScreenOverlay::instance->ShowPurchasingClickShield(waits);
    if (waits) KivAudio::PlaySound(eSoundFXType::UI_ButtonSpendShards);
}

void PopupSeasonShop::PurchaseTierBoost() {
    // The balance is checked here, before the server is asked. The request itself binds only the
    // season's id and no price.
    if (PlayerManager::HardCurrency() < BoostPrice()) return GAME::ShowNotEnoughHardCurrency();
    AskOnce(std::bind_front(PlayerDataMediator::PurchaseSeasonTierUp, season->id),
            [this](const PurchaseSeasonTierBoostResponse& answer) {
                KivAudio::PlaySound(eSoundFXType::SPCollect);
                // Must be set before the popup closes, since OnClosed reads it to tell a purchase
                // from a plain close.
                boughtPoints = answer.spAmount;
                Close();
                InnerScreenEvents::instance->PlayBoostFX();
                InnerScreenEvents::instance->lastSyncEvent = eSeasonEvent::BuyBoost;
                InnerScreenEvents::instance->CheckPendingRewards();
            });
}

// The page has begun to play the new levels by now, unless it got no answer about their rewards.
void PopupSeasonShop::OnClosed() {
    if (!boughtPoints) return;
    const auto page = InnerScreenEvents::instance;
    page->RefreshBoostButton();
    // A purchase that brought no points still refreshes the button above, but nothing flies.
    if (*boughtPoints < 1) return;
    // Runs when the points land, which may be after the player has left the page or the page has
    // been destroyed. It therefore holds the page and tests it, and does not touch the popup.
    const auto arrived = [page] {
        if (!page || !page->IsActiveAndEnabled()) return;
        page->CenterOnCurrentPage();
        page->CheckPendingRewards();
    };
    Rewards::SpawnVisualSP(page->SeasonBoostButton_Transform, *boughtPoints, arrived,
                           page->GetSpTransformToFlyTo(), true);
}

void PopupSeasonShop::ShowChestDetails() {
    // The details show the price of the moment they open. PurchaseSeasonChest works it out anew,
    // so a sale that ends in between does not carry its price over.
    KivUI::Show<PopupChestInfo>(ChestInfoContent{.def = chest,
                                                 .onPurchaseClick = [this] { PurchaseSeasonChest(); },
                                                 .overrideCost = ChestPrice(),
                                                 .seasonId = season->id});
}

void PopupSeasonShop::PurchaseSeasonChest() {
    if (inServerRequest) return;
    // The continuation need not run at once, so it first asks whether the shop has closed, and
    // then takes the price again for the question.
    GAME::SpendCurrency(chest->currencyType, ChestPrice(), [this] {
        if (IsClosed()) return;
        const int price = ChestPrice();
        App::ShowPopupConfirmPurchase(
            {.currencyType = chest->currencyType,
             .cost = price,
             .titleText = KivLoc::GetText("ui_season_shop_confirm_chest_purchase_title"),
             .questionText = KivLoc::GetText("ui_season_shop_confirm_chest_purchase_desc"),
             .buttonText = KivLoc::GetText("ui_common_purchase"),
             .onConfirm = [this, price] {
                 // The player has agreed to one price, and it must still hold. If a sale ended
                 // while the question stood open and 80 became 100, the purchase starts over and
                 // asks about 100.
                 price == ChestPrice() ? ConfirmedChestPurchase() : PurchaseSeasonChest();
             }});
    });
}

void PopupSeasonShop::ConfirmedChestPurchase() {
    // The confirmation may have stood open for a while, so the season is checked once more just
    // before the request.
    if (!CanStillBuy(season->id)) return;
    AskOnce(
        std::bind_front(PlayerDataMediator::PurchaseSeasonChest, season->id),
        [this](const PurchaseSeasonChestResponse& answer) {
            ScreenOverlay::instance->ShowRewards({Ptr<OpenChestData>::Make(answer.rewardData, chest->id)},
                                                 eMainSelectionType::Events, nullptr, eStoreTabType::Daily);
        },
        [] { App::TellThatItFailed(KivUI::GetTopElement()); });   // the chest's details
}
