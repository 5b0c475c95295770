/*
 * Fills one tile of a hero offer from its package definition and carries a purchase from the tap
 * to the handing over of rewards. SetContent stores the definitions and draws; Refresh can then
 * redraw from the same data. A tap on the purchase button copies what the later steps need into a
 * PackagePurchase, so the platform's answer is dealt with by free functions that don't touch the
 * tile object. Without chests the popup simply stays; with chests it is shown again once the
 * rewards are done.
 */
#include "screens/store/CmpHeroPackage.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/StoreOfferDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ClickShield.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/OfferPurchase.hpp"
#include "screens/store/OfferRules.hpp"
#include "screens/store/PopupNewTierBundle.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(CmpHeroPackage, KivCmp, PurchaseButton_KivButton, HeroFrame_KivButton, ChestIcon_KivButton,
          HeroFrame_CardPicture, ChestIcon_Sprite, ShardIcon_Sprite, CoinIcon_Sprite, TitleLabel_Label,
          ValueLabel_Label, CostLabel_Label, HeroAmountLabel_Label, ShardLabel_Label, CoinLabel_Label,
          LeftLabel_Label, Level1Backing_Transform, Level2Backing_Transform, Level3Backing_Transform,
          SoldOutBacking_Transform, SoldOutCheckMark_Transform, ValueContainer_Transform,
          ChestBackingSprite_Transform, StarIcon_Transform, ShardContainer_Transform, GoldContainer_Transform,
          CurrencyGrid_Grid, Sparkles_RaritySparkles)

constexpr int CHEST_SIDE = 108;
constexpr float FLIGHT_SECONDS = 2;   // for each reward that flies

// What outlives the tile, which the screen of chests sends back to the pool.
struct PackagePurchase {
    Ptr<IAPOfferDef> offerDef;
    Ptr<PlayerScheduledOfferData> offer;
    Ref<Transform> tile, portrait, coins;   // where rewards come from
};

// The last of that kind counts.
static Ptr<RewardInst> RewardOf(const IAPHeroPackageDef& package, eRewardType type) {
    // With cards of 10, gems and then cards of 20, asking for Card gives the reward of 20. A type
    // that the package lacks gives null, and the callers then hide that part of the tile.
    Ptr<RewardInst> last;
    for (const auto& reward : package.rewards)
        if (reward->rewardType == type) last = reward;
    return last;
}

// A null reward switches the row off and leaves the label's text as it was.
static void ShowAmount(const Ptr<RewardInst>& reward, const Ref<Transform>& row, Label& label) {
    SetActiveTo(row, bool(reward));
    if (reward) label.SetText("+" + ToCommaString(reward->amount));
}

// While money changes hands the back action rests.
static void SetPurchasing(bool purchasing) {
    // The store can answer after the popup has closed, so the instance is tested at each call.
    if (PopupNewTierBundle::instance) PopupNewTierBundle::instance->closeWithEscape = !purchasing;
}

static void RefreshPopup() {
    if (PopupNewTierBundle::instance) PopupNewTierBundle::instance->Refresh();
}

// The purchase is taken by value because the coroutine goes on after the callback that started it
// has returned; a reference could dangle.
static Routine ReshowOfferPopupCR(PackagePurchase purchase) {
    {
        // The block bounds the shield's life: it stands while the transition runs, checked once a
        // frame, and is gone before the popup opens.
        const ClickShield shield;
        while (ScreenOverlay::instance->inScreenTransition) co_yield NextFrame{};
    }
    PopupNewTierBundle::ShowPurchasingPopup(purchase.offerDef, purchase.offer);
}

static void Present(const PackagePurchase& purchase, const std::vector<Ptr<RewardData>>& bought) {
    RefreshPopup();
    if (BringsChests(bought)) {
        // A card starts from the portrait, another reward with a reveal from the whole tile, and
        // the rest, gems included, from the coin label. The lambda keeps its own copy of the
        // purchase, so it can still be asked after Present has returned.
        const auto source = [purchase](const RewardInst& reward) {
            return reward.rewardType == eRewardType::Card ? purchase.portrait
                   : reward.CanShowReveal()               ? purchase.tile
                                                          : purchase.coins;
        };
        // Sorts in place, by descending value of the enum, so the order of eRewardType decides
        // what comes first; rewards of one type keep their order. It has to happen before the same
        // object is handed over below.
        std::ranges::stable_sort(bought.front()->rewards, std::greater(),
                                 [](auto& reward) { return reward->rewardType; });
        HandOverRewards(bought.front(),
                        {.fromEach = source,
                         .flightSeconds = FLIGHT_SECONDS,
                         .returnTab = ScreenMain::instance->selected,
                         .storeTab = eStoreTabType::Featured,
                         .onFinished = [purchase] { GAME::RunCR(ReshowOfferPopupCR(purchase)); }});
    } else {
        // No chests came, so the popup gets its back action again at once.
        SetPurchasing(false);
    }
    InnerScreenStore::instance->ShowAnew();
}

Ref<CmpHeroPackage> CmpHeroPackage::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpHeroPackage>(parent);
}

// Has to come before a refresh or a purchase, since those use the schedule data and the package
// without a null test. The index counts from 0 and picks both the title text and the backing.
void CmpHeroPackage::SetContent(const Ptr<PlayerScheduledOfferData>& playerScheduledOfferData,
                                const Ptr<IAPOfferDef>& offerDef, const Ptr<IAPHeroPackageDef>& packageDef,
                                int index) {
    _playerScheduledOfferData = playerScheduledOfferData;
    _offerDef = offerDef;
    _packageDef = packageDef;
    _index = index;
    Refresh();
}

void CmpHeroPackage::Refresh() {
    TitleLabel_Label->SetText(KivLoc::GetText("ui_bundle_component_title_" + std::to_string(_index)));
    // Goes before ShowChest and the grey scale, which read the soldOut that it sets; later, they
    // would show the stock of the refresh before.
    ShowStock();
    ShowHeroCards();
    ShowCurrencies();
    ShowChest();
    KivIAPPlatform::ShowPrice(CostLabel_Label, _packageDef->identifier);
    // The call is made with false as well, so a tile that is filled anew with stock left loses the
    // grey of its former content.
    WidgetEffects::UseGreyScale({HeroFrame_CardPicture->frame, HeroFrame_CardPicture->picture,
                                 ShardIcon_Sprite, CoinIcon_Sprite, ChestIcon_Sprite},
                                soldOut);
}

// soldOut stays as it is, so a later Refresh with stock left brings the button back.
void CmpHeroPackage::EndSale() { SetActiveTo(PurchaseButton_KivButton, false); }

void CmpHeroPackage::Destroy() {
    Sparkles_RaritySparkles->Hide();
    KivCmp::Destroy();
}

void CmpHeroPackage::OnFirstSpawn() {
    // The callbacks hold just this and read the fields at the tap, so new content needs no new
    // wiring.
    PurchaseButton_KivButton->clickCallback = [this] { PurchaseButtonClicked(); };
    ChestIcon_KivButton->clickCallback = [this] { OpenChestDetails(); };
    HeroFrame_KivButton->clickCallback = [this] { OpenHeroDetails(); };
}

void CmpHeroPackage::ShowStock() {
    // An empty optional equals no number and is less than each of them, so both left == 0 and left
    // > 0 are false for it: the tile is on sale and shows no count. With 3 left the label ends in
    // 3; with 0 the tile is sold out and the label is empty.
    const std::optional<int> left = PurchasesLeft(*_playerScheduledOfferData, *_packageDef);
    soldOut = left == 0;
    // At most one backing is on. Index 1 with stock left lights Level2 alone, and an index above 2
    // lights no level.
    SetActiveTo(Level1Backing_Transform, !soldOut && _index == 0);
    SetActiveTo(Level2Backing_Transform, !soldOut && _index == 1);
    SetActiveTo(Level3Backing_Transform, !soldOut && _index == 2);
    SetActiveTo(SoldOutBacking_Transform, soldOut);
    SetActiveTo(SoldOutCheckMark_Transform, soldOut);
    SetActiveTo(PurchaseButton_KivButton, !soldOut);
    SetActiveTo(ValueContainer_Transform, !soldOut && _packageDef->savingPercent > 0);
    ValueLabel_Label->SetText(SavingText(_packageDef->savingPercent));
    LeftLabel_Label->SetText(left > 0 ? KivLoc::GetText("ui_limited_remaining") + " " + std::to_string(*left)
                                      : "");
}

void CmpHeroPackage::ShowHeroCards() {
    const auto cards = RewardOf(*_packageDef, eRewardType::Card);
    // Set anew at each refresh, so a package without cards doesn't keep the hero shown before;
    // null also makes OpenHeroDetails ignore taps.
    heroCard = cards ? KivDefinition::LookupDefinition<CardDef>(cards->defId) : nullptr;
    SetActiveTo(HeroFrame_CardPicture, bool(heroCard));
    if (!heroCard) return;
    HeroFrame_CardPicture->Show(heroCard);
    HeroAmountLabel_Label->SetText("x" + std::to_string(cards->amount));
}

void CmpHeroPackage::ShowCurrencies() {
    ShowAmount(RewardOf(*_packageDef, eRewardType::HardCurrency), ShardContainer_Transform,
               *ShardLabel_Label);
    ShowAmount(RewardOf(*_packageDef, eRewardType::SoftCurrency), GoldContainer_Transform, *CoinLabel_Label);
    // Laid out last, when both rows have been switched on or off.
    CurrencyGrid_Grid->Reposition();
}

void CmpHeroPackage::ShowChest() {
    const auto chest = RewardOf(*_packageDef, eRewardType::Chest);
    _chestDef = chest ? KivDefinition::LookupDefinition<ChestDef>(chest->defId) : nullptr;
    SetActiveTo(ChestIcon_Sprite, bool(_chestDef));
    SetActiveTo(ChestBackingSprite_Transform, bool(_chestDef));
    SetActiveTo(StarIcon_Transform, !_chestDef);
    // Hidden before the early returns, so sparkles of an earlier chest, or from before the last
    // piece was sold, don't stay.
    Sparkles_RaritySparkles->Hide();
    if (!_chestDef) return;
    // chest can't be null here, because _chestDef is looked up only when there is one.
    RewardLook::Of(*chest).ShowOn(ChestIcon_Sprite, CHEST_SIDE);
    if (soldOut) return;
    Sparkles_RaritySparkles->Show(
        _chestDef->rarity, [] { return !KivUI::IsShowingOtherPopupBesidesThis<PopupNewTierBundle>(); });
}

void CmpHeroPackage::OpenChestDetails() {
    if (!_chestDef) return;
    // Looks the popup up at each call, as it may have closed while the chest's details were open.
    // The closing callback copies this lambda and not the tile.
    const auto showInfoPanel = [](bool show) {
        if (PopupNewTierBundle::instance) PopupNewTierBundle::instance->ShowInfoPanel(show);
    };
    showInfoPanel(false);
    KivUI::Show<PopupChestInfo>(ChestInfoContent{
        .def = _chestDef, .showPurchaseButton = false, .closeCallback = [=] { showInfoPanel(true); }});
}

void CmpHeroPackage::OpenHeroDetails() {
    if (heroCard && !soldOut) ShowCardDetails(heroCard);
}

void CmpHeroPackage::PurchaseButtonClicked() {
    const PackagePurchase purchase{.offerDef = _offerDef,
                                   .offer = _playerScheduledOfferData,
                                   .tile = transform,
                                   .portrait = HeroFrame_CardPicture->transform,
                                   .coins = CoinLabel_Label->transform};
    // Set before the request: should the failure callback run within the call, its false must come
    // last, or the back action would stay off.
    SetPurchasing(true);
    KivIAPPlatform::PurchaseProduct(
        _packageDef->identifier, {.scheduleType = int(purchase.offer->scheduleType),
                                  .scheduleId = purchase.offer->scheduleId,
                                  .onSuccess = [purchase](const auto& bought) { Present(purchase, bought); },
                                  .onFailed = [] { SetPurchasing(false); }});
}
