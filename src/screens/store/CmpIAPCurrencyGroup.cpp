/*
 * Builds a row of gem packs followed by coin packs, with one tile class for both. Whichever of the
 * two definition pointers is set decides the colours and what a tap buys. Gems go through the
 * platform's purchase; coins go through SpendCurrency, a question to the player and a request to
 * the store. Both end with icons flying from the tile.
 */
#include "screens/store/CmpIAPCurrencyGroup.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/PopupIAPPurchaseConfirm.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/store/StoreTile.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivLabel.hpp"

// A pack of gems or of coins.
class CmpIAPCurrencyTall : public StoreTile {
public:
    void SetContentForStarShardDef(const Ptr<IAPStarShardItemDef>& def);
    void SetContentForGoldItemDef(const Ptr<IAPGoldItemDef>& def);

private:
    void ShowPack(const std::string& name, const std::string& icon, int amount);
    void SetBannerContent(const Ptr<IAPBannerData>& bannerData);
    void Clicked() override { _starShardDef ? StarShardItemClick() : GoldItemClicked(); }
    void StarShardItemClick();
    void GoldItemClicked();

    Ref<Label> Title_Label, BonusLabel_Label;
    Ref<KivLabel> BannerLabel_KivLabel;
    Ref<Sprite> BannerBGColor_Sprite;
    Ref<Transform> BannerContainer_Transform, NoProductInfoOverlay_Transform;
    // A filled tile has just one of these two. Each setter clears the other, because a leftover
    // gem pack would win in Clicked and a tap on coins would start a purchase for money.
    Ptr<IAPStarShardItemDef> _starShardDef;
    Ptr<IAPGoldItemDef> _goldItemDef;
};
KV_RECORD(CmpIAPCurrencyTall, StoreTile, Title_Label, BonusLabel_Label, BannerLabel_KivLabel,
          BannerBGColor_Sprite, BannerContainer_Transform, NoProductInfoOverlay_Transform)
KV_RECORD(CmpIAPCurrencyGroup, StoreSection)

static int GemIcons(int gems) {
    // The number of icons that fly, in steps whose upper bounds are included: 500 gems give 5
    // icons, 501 give 10, and 100001 give 50.
    return gems <= 500      ? 5
           : gems <= 1000   ? 10
           : gems <= 3000   ? 20
           : gems <= 8000   ? 30
           : gems <= 100000 ? 40
                            : 50;
}
// 1000 coins fly as 10 icons, 1001 as 20 and 100001 as 50.
static int CoinIcons(int coins) { return coins <= 1000 ? 10 : coins <= 100000 ? 20 : 50; }

static void Fly(eRewardType type, int amount, int icons, const Ref<Transform>& from) {
    // The -1 stands where a chest would have its definition id. The icon count is given apart from
    // the amount, so 1000 coins don't need 1000 icons.
    Rewards::SpawnVisualRewards(RewardInst{type, -1, amount}, from,
                                {.countOverride = icons, .waitUntilNoPopups = true});
}

// Reads _starShardDef to tell gems from coins, so the setters assign both pointers before they
// call it.
void CmpIAPCurrencyTall::ShowPack(const std::string& name, const std::string& icon, int amount) {
    Clear();
    ShowGround(GameDefinition().GetStoreCurrencyItemColors(_starShardDef ? eCurrencyType::HardCurrency
                                                                         : eCurrencyType::SoftCurrency));
    SetActiveTo(BGRadial_Transform, true);
    ShowFitted(Icon_Sprite, GameDefinition().storeAtlas, icon, iconSide);
    Title_Label->SetText(name);
    QuantityLabel_Label->SetText(ToCommaString(amount));
    // Emptied for both kinds; SetContentForStarShardDef may write a bonus after this call, so the
    // order of the two matters.
    BonusLabel_Label->SetText("");
    // Gem packs are covered until the platform's store is ready. Coin packs are paid in gems and
    // don't wait for it.
    SetActiveTo(NoProductInfoOverlay_Transform, _starShardDef && !KivIAPPlatform::IsInitialized());
}

void CmpIAPCurrencyTall::SetBannerContent(const Ptr<IAPBannerData>& bannerData) {
    // Missing banner data counts as a disabled banner, and the return below keeps it from being
    // read.
    const bool isShown = bannerData && bannerData->enabled;
    SetActiveTo(BannerContainer_Transform, isShown);
    if (!isShown) return;
    BannerBGColor_Sprite->SetColor(bannerData->bgColor);
    BannerLabel_KivLabel->SetColorId(bannerData->fontColor);
    BannerLabel_KivLabel->SetStrokeId(bannerData->strokeColor);
    BannerLabel_KivLabel->SetText(KivLoc::GetText(bannerData->token));
}

void CmpIAPCurrencyTall::SetContentForStarShardDef(const Ptr<IAPStarShardItemDef>& def) {
    _starShardDef = def;
    _goldItemDef = nullptr;
    ShowPack(KivLoc::GetText(def->NameToken()), def->iconName, def->amount);
    SetBannerContent(def->bannerData);
    ShowRealPrice(def->identifier);
    // The bonus is announced as long as the player has no purchase on record for this product, so
    // it goes after the first one.
    if (def->bonusAmount > 0 && !PlayerManager::GetPurchaseDataForIdentifier(def->identifier))
        BonusLabel_Label->SetText(
            TextWith("ui_shop_shard_bonus", "{AMOUNT}", ToCommaString(def->bonusAmount)));
}

void CmpIAPCurrencyTall::SetContentForGoldItemDef(const Ptr<IAPGoldItemDef>& def) {
    _starShardDef = nullptr;
    _goldItemDef = def;
    ShowPack(def->Name(), def->iconName, def->amount);
    SetBannerContent(def->bannerData);
    ShowPrice(eCurrencyType::HardCurrency, def->starShardCost);
}

void CmpIAPCurrencyTall::StarShardItemClick() {
    Pop();
    // self is tested later because the tile may be gone when the platform answers. held isn't
    // read: it is captured for its lifetime, which is tied to that of the callback.
    const auto bought = [self = Ref(this), def = _starShardDef,
                         held = BalancePause()](const std::vector<Ptr<RewardData>>& rewards) {
        // Without the tile there is no place to fly from, and without rewards there is nothing to
        // fly.
        if (!self || rewards.empty()) return;
        const auto gems = rewards.front()->GetRewardOfType(eRewardType::HardCurrency);   // with the bonus
        // The amount is what was granted, but the icons follow the pack's plain size: 500 gems
        // with a bonus of 200 still fly as 5 icons, not 10.
        if (gems) Fly(eRewardType::HardCurrency, gems->amount, GemIcons(def->amount), self->transform);
        InnerScreenStore::instance->ShowAnew();   // the first time brings more, and an offer may have begun
    };
    KivIAPPlatform::PurchaseProduct(_starShardDef->identifier, {.queuePopup = true, .onSuccess = bought});
}

static void MakeGoldPurchase(const Ptr<IAPGoldItemDef>& def, const Ref<Transform>& from) {
    // The coins fly from the handler of the answer, so a refused request shows none. Their amount
    // comes from the definition, as the answer isn't read.
    AskStore(
        Asking<PurchaseGoldItemResponse>("store/purchaseGoldItem", With<PurchaseGoldItemRequest>(def->id)),
        [def, from](auto&) { Fly(eRewardType::SoftCurrency, def->amount, CoinIcons(def->amount), from); });
}

void CmpIAPCurrencyTall::GoldItemClicked() {
    // The question opens from SpendCurrency's callback, and the request goes out when the player
    // confirms. The pack and the starting place are copied at the tap, since the tile can be given
    // other content meanwhile.
    GAME::SpendCurrency(
        eCurrencyType::HardCurrency, _goldItemDef->starShardCost,
        [def = _goldItemDef, from = transform] {
            App::ShowPopupConfirmIAPPurchase({.spriteName = def->iconName,
                                              .atlas = GameDefinition().storeAtlas,
                                              .currencyType = eCurrencyType::HardCurrency,
                                              .cost = def->starShardCost,
                                              .subTitle = def->Name(),
                                              .onConfirm = [def, from] { MakeGoldPurchase(def, from); }});
        },
        false);
}

void CmpIAPCurrencyGroup::Init() {
    // Gems have to come first: ScrollToCurrency finds the coins by going to the end of the row.
    // Gem packs keep the order of the definitions.
    for (const auto& pack : DefManager::shopDefsFile->starShardItems)
        if (pack->enabled) NextTile<CmpIAPCurrencyTall>().SetContentForStarShardDef(pack);
    // Copied so that the sort doesn't reorder the shared definitions.
    auto coins = DefManager::shopDefsFile->goldItems;
    std::ranges::stable_sort(coins, {}, [](const auto& pack) { return pack->sortOrder; });
    for (const auto& pack : coins)
        if (pack->enabled) NextTile<CmpIAPCurrencyTall>().SetContentForGoldItemDef(pack);
    LayOut();
}

void CmpIAPCurrencyGroup::ScrollToCurrency(eCurrencyType currencyType) {
    // Gems stand at the start, so the view is just adjusted for them. Coins need a scroll, which
    // is left out when the view is disabled; other currencies change nothing.
    if (currencyType == eCurrencyType::HardCurrency) AdjustScrollViewSize();
    if (currencyType == eCurrencyType::SoftCurrency && ContentScroll_ScrollView->IsEnabled())
        ContentScroll_ScrollView->ScrollToEnd();
}
