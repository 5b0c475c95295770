/*
 * Offers up to three season passes and sells them for real money or gems. SetContent stores the
 * season and calls Refresh, which compares the season's passes with the one held and gives the
 * entries their state and buy callback. Those callbacks branch by kind of price, and both ways of
 * paying end in ShowGoods. It blocks further sales and starts DelayedClose, which hands over what
 * came with the pass. madePurchase then tells OnClosed whether the events page should look for
 * pending rewards.
 */
#include "screens/seasons/PopupSeasonPassOffers.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonPassDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/SharedEnums.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/cards/HeroFigure.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "screens/store/PopupIAPPurchaseConfirm.hpp"
#include "screens/store/StoreRequest.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include "ui/widgets/PriceButton.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(PopupSeasonPassOffersContent, void, seasonId)
KV_RECORD(SeasonPassEntry, Component, buyButton, purchased, backingPurchased, noProductInfo)
KV_RECORD(PopupSeasonPassOffers, PopupWindow, Rookie_SeasonPassEntry, Pro_SeasonPassEntry,
          Vet_SeasonPassEntry, RookieSeasonPassIcon_KivButton, ProSeasonPassIcon_KivButton,
          VetSeasonPassIcon_KivButton, ProSeasonBoostIcon_KivButton, VetSeasonBoostIcon_KivButton,
          VetHeroFrame_KivButton, VetChest_KivButton, VipInfo_Transform, NoVipInfo_Transform,
          VetHeroSkin_Transform, VetHeroName_Transform, VetPreviousBoost_Transform, VetSavings_Transform,
          VipAmountLabel_Label, VipLabel_Label, ProSeasonBoostAmountLabel_Label, ProGoodsLabel_Label,
          VetGoodsLabel_Label, VetSeasonBoostAmountLabel_Label, VetPreviousBoostAmountLabel_Label,
          VetBuyButtonValueLabel_Label, VetHeroAmountLabel_Label, VetHeroHeroName_Label,
          VetHeroSkinHeroName_Label, VetHeroSkinName_Label, VetHeroSkinDescriptionLabel_Label,
          VetChestNameLabel_Label, VetChestDescriptionLabel_Label, VetHeroPortrait_Sprite,
          VetChestIcon_Sprite, HeroAnimation_HeroFigure)

constexpr int GOODS_SIZE = 76;

// The way to buy sees to a player who has too few gems.
void SeasonPassEntry::Show(const SeasonPassDef& pass, bool canBuy, std::function<void()> onBuy) {
    // Passes with a store identifier cost real money, the rest gems; lacksStore concerns the first
    // kind alone. One of three things then shows: the purchased mark when canBuy is false, the buy
    // button, or noProductInfo while the store is not initialized.
    const bool costsMoney = !pass.identifier.empty(),
               lacksStore = costsMoney && !KivIAPPlatform::IsInitialized();
    SetActiveTo(purchased, !canBuy);
    if (backingPurchased) SetActiveTo(backingPurchased, !canBuy);
    SetActiveTo(buyButton, canBuy && !lacksStore);
    SetActiveTo(noProductInfo, canBuy && lacksStore);
    noProductInfo->SetText(KivPlatform::Instance().GetNoProductInfoText());
    if (costsMoney)
        return buyButton->SetRealPrice(
            lacksStore ? "" : KivIAPPlatform::GetProductPriceString(pass.identifier), std::move(onBuy));
    buyButton->SetPrice(eCurrencyType::HardCurrency, pass.gemCost, onBuy);
    // The same callback serves both cases: SetPrice gets a copy and the move comes last, since a
    // moved-from function may be empty.
    buyButton->onTooExpensive = std::move(onBuy);
}

static void ShowInfo(const char* icon, const char* titleToken, std::string text) {
    KivUI::Show<PopupRewardInfo>(RewardInfoContent{.atlas = GameDefinition().uiAtlas,
                                                   .iconName = icon,
                                                   .title = KivLoc::GetText(titleToken),
                                                   .desc = std::move(text)});
}

void PopupSeasonPassOffers::ShowSeasonPassInfoPopup() {
    ShowInfo("Icon_SeasonPass", "ui_season_pass", KivLoc::GetText("ui_seasonpass_desc"));
}

void PopupSeasonPassOffers::ShowSPBonusInfoPopup(float spMultiplier) {
    // The multiplier is a fraction: 0.25 becomes 25. Rounding keeps a float that lies just under a
    // whole percent from losing a point.
    ShowInfo("Icon_SP_Boost", "ui_sp_boost_name",
             TextWith("ui_sp_boost_desc", "{AMOUNT}", std::to_string(RoundToInt(spMultiplier * 100))));
}

static void ShowBonus(const SeasonPassDef& pass, const Ref<Label>& amount, const Ref<KivButton>& icon) {
    amount->SetText(Localized(Formatted("+{0}%", pass.BonusPercent())));
    icon->clickCallback = [bonus = pass.spMultiplier] { PopupSeasonPassOffers::ShowSPBonusInfoPopup(bonus); };
}

// These icons show the same text for each pass, so they are wired once; callbacks that depend on a
// pass are set again in Refresh.
void PopupSeasonPassOffers::OnCreated() {
    for (const auto& icon :
         {RookieSeasonPassIcon_KivButton, ProSeasonPassIcon_KivButton, VetSeasonPassIcon_KivButton})
        icon->clickCallback = ShowSeasonPassInfoPopup;
}

void PopupSeasonPassOffers::SetContent(const UIContent& content) {
    // Without content the earlier season stays. madePurchase starts anew, or a sale from an
    // earlier showing would make OnClosed collect again.
    if (const auto given = content.As<PopupSeasonPassOffersContent>()) seasonId = given->seasonId;
    madePurchase = false;
    Refresh();
}

void PopupSeasonPassOffers::Tick(float dt) {
    PopupWindow::Tick(dt);
    // The offers end with their season. While another window has the focus this waits, so a
    // confirmation on top is not cut off.
    if (hasFocus && !IsRunning(seasonId)) TryClose();
}

static std::string GoodsText(const SeasonPassDef& pass) {
    const auto chest = KivDefinition::LookupDefinition<ChestDef>(pass.chestDefId);
    if (!chest) return "";
    return Replaced(TextWith("ui_season_pass_goods", "{AMOUNT}", ToCommaString(pass.gold)), "{CHEST}",
                    chest->GetLocalizedName());
}

void PopupSeasonPassOffers::Refresh() {
    // A player who already holds a pass counts 0, which shows NoVipInfo_Transform in place of the
    // count.
    const int waiting = LiveSeason().HasPass() ? 0 : LiveSeason().PotentialVIPRewardCount();
    SetActiveTo(VipInfo_Transform, waiting > 0);
    SetActiveTo(NoVipInfo_Transform, waiting <= 0);
    VipAmountLabel_Label->SetNumber(waiting);
    VipLabel_Label->SetText(KivLoc::GetText(waiting == 1 ? "ui_season_pass_reward_to_collect"
                                                         : "ui_season_pass_rewards_to_collect"));

    const auto passes = DefManager::seasonsDataFile->GetAvailableSeasonPasses(seasonId);
    const auto held = std::ranges::find(passes, LiveSeason().PassDef());
    // Passes up to the held one count as bought, so the list must run from lowest to highest. With
    // the second of three held, firstOffered is 2 and just the third is for sale; with none held
    // it is 0 and all three are; with the third held it is 3 and none is.
    const size_t firstOffered = held == passes.end() ? 0 : size_t(held - passes.begin()) + 1;
    const Ref<SeasonPassEntry> entries[] = {Rookie_SeasonPassEntry, Pro_SeasonPassEntry, Vet_SeasonPassEntry};
    for (size_t i = 0; i < std::size(entries); ++i) {
        SetActiveTo(entries[i], i < passes.size());
        if (i >= passes.size()) continue;
        entries[i]->Show(*passes[i], i >= firstOffered, [this, isFirst = i == 0, pass = passes[i]] {
            isFirst ? PurchaseFirstPass(pass) : PurchasePass(pass);
        });
    }
    if (passes.size() > 1) {
        ShowBonus(*passes[1], ProSeasonBoostAmountLabel_Label, ProSeasonBoostIcon_KivButton);
        ProGoodsLabel_Label->SetText(GoodsText(*passes[1]));
    }
    // Must follow the loop: ShowTopPass reads whether Show has left the Vet buy button active.
    if (passes.size() > 2) ShowTopPass(*passes[2]);
}

// Coins in place of what the player has already.
static Ptr<RewardInst> AsBrought(const SeasonPassDef& pass, eRewardType type, int defId) {
    return Rewards::AsBrought(Ptr<RewardInst>::Make(RewardInst{type, defId, 1}), PASS_PRIZE,
                              LiveSeason().seasonPassId == pass.id);
}

void PopupSeasonPassOffers::ShowTopPass(const SeasonPassDef& pass) {
    ShowBonus(pass, VetSeasonBoostAmountLabel_Label, VetSeasonBoostIcon_KivButton);
    const auto picture =
        pass.profileIconId == -1 ? nullptr : AsBrought(pass, eRewardType::ProfileIcon, pass.profileIconId);
    // A picture the player has already comes back as coins, told by its changed type. With 1000
    // gold and 200 for the picture the text then says 1200; a new picture leaves 1000 and picks
    // the extras wording; with no picture it is a plain 1000.
    const bool isInCoins = picture && picture->rewardType != eRewardType::ProfileIcon;
    VetGoodsLabel_Label->SetText(
        KivLoc::GetText("ui_season_pass_tip_3") + '\n' +
        TextWith(picture && !isInCoins ? "ui_season_pass_extras" : "ui_reward_type_2", "{AMOUNT}",
                 ToCommaString(pass.gold + (isInCoins ? picture->amount : 0))));
    SetActiveTo(VetPreviousBoost_Transform, LiveSeason().seasonPassId != pass.id);
    // Savings belong beside a price, so they hide with the button: once the pass is bought, or
    // while the store is not ready.
    SetActiveTo(VetSavings_Transform, Vet_SeasonPassEntry->buyButton->object->IsActive());
    VetPreviousBoostAmountLabel_Label->SetText(PlusMinusString(pass.PointsAddedTo(LiveSeason().totalSp)));
    VetBuyButtonValueLabel_Label->SetText(
        TextWith("ui_season_pass_savings", "{AMOUNT}", std::to_string(pass.savingsValue)));
    ShowHero(pass);
    ShowChest(pass);
}

void PopupSeasonPassOffers::ShowHero(const SeasonPassDef& pass) {
    const auto hero = KivDefinition::LookupDefinition<CardDef>(pass.cardDefId);
    SetActiveTo(VetHeroFrame_KivButton, bool(hero));
    HeroAnimation_HeroFigure->ShowOff(hero && hero->IsHeroCard() ? hero->typeDefId : -1, pass.skinDefId);
    if (!hero) return;
    ShowFitted(VetHeroPortrait_Sprite, GameDefinition().troopAtlas, hero->IconName(), GOODS_SIZE);
    VetHeroAmountLabel_Label->SetText("x" + ToCommaString(pass.cardAmount));
    VetHeroHeroName_Label->SetText(hero->Name());
    VetHeroSkinHeroName_Label->SetText(hero->Name());
    VetHeroFrame_KivButton->clickCallback = [hero] { ShowCardDetails(hero); };

    const auto skin = KivDefinition::LookupDefinition<SkinDef>(pass.skinDefId);
    SetActiveTo(VetHeroSkin_Transform, bool(skin));
    SetActiveTo(VetHeroName_Transform, !skin);
    if (!skin) return;
    VetHeroSkinName_Label->SetText(skin->Name());
    // If the skin is owned already, a reward of another type comes back and its amount goes into
    // the text; the rarity colour is used in both cases.
    const auto brought = AsBrought(pass, eRewardType::Skin, skin->id);
    VetHeroSkinDescriptionLabel_Label->SetText(
        brought->rewardType == eRewardType::Skin
            ? TextWith("ui_limited_edition_skin", "{SKIN}", skin->Name())
            : TextWith("ui_outfit_owned", "{AMOUNT}", ToCommaString(brought->amount)));
    for (const auto& label : {VetHeroSkinName_Label, VetHeroSkinDescriptionLabel_Label})
        label->SetColor(GameDefinition().GetRarityColor(skin->rarity));
}

void PopupSeasonPassOffers::ShowChest(const SeasonPassDef& pass) {
    const auto chest = KivDefinition::LookupDefinition<ChestDef>(pass.chestDefId);
    const auto season = KivDefinition::LookupDefinition<SeasonDef>(pass.seasonId);
    // The chest needs its season as well, whose theme is part of the description's key: a theme of
    // x gives season_x_chest_desc.
    SetActiveTo(VetChest_KivButton, chest && season);
    if (!chest || !season) return;
    ShowFitted(VetChestIcon_Sprite, GameDefinition().chestAtlas, chest->icon, GOODS_SIZE);
    VetChestIcon_Sprite->GetComponent<RaritySparkles>()->Show(chest->rarity, [this] { return hasFocus; });
    VetChestNameLabel_Label->SetText(chest->GetLocalizedName());
    VetChestNameLabel_Label->SetColor(GameDefinition().GetRarityColor(chest->rarity));
    VetChestDescriptionLabel_Label->SetText(
        KivLoc::GetText(Formatted("season_{0}_chest_desc", season->Theme())));
    VetChest_KivButton->clickCallback = [chest] {
        KivUI::Show<PopupChestInfo>(ChestInfoContent{.def = chest, .showPurchaseButton = false});
    };
}

// A first pass for gems gets a confirmation of its own. With an identifier, or with a cost of 0,
// it goes to PurchasePass, which opens the store for the former and does nothing for the latter.
void PopupSeasonPassOffers::PurchaseFirstPass(const Ptr<SeasonPassDef>& pass) {
    if (!pass->identifier.empty() || pass->gemCost <= 0) return PurchasePass(pass);
    App::ShowPopupConfirmIAPPurchase({.isSeasonPass = true,
                                      .currencyType = eCurrencyType::HardCurrency,
                                      .cost = pass->gemCost,
                                      .subTitle = KivLoc::GetText("ui_season_pass"),
                                      .onConfirm = [this, pass] { ConfirmedSeasonPassPurchase(*pass); }});
}

void PopupSeasonPassOffers::PurchasePass(const Ptr<SeasonPassDef>& pass) {
    if (inServerRequest) return;
    if (!pass->identifier.empty()) return PurchaseForRealMoney(*pass);
    if (pass->gemCost > 0) PurchaseForGems(pass);
}

// The store says why it has failed.
void PopupSeasonPassOffers::PurchaseForRealMoney(const SeasonPassDef& pass) {
    // The asking lambda captures pass by reference and so must run before this method returns; the
    // answer callbacks come later and do not touch pass.
    AskOnce(
        [&](auto then, auto otherwise) {
            KivIAPPlatform::PurchaseProduct(
                pass.identifier,
                {.onSuccess = then, .onPrePopup = [this] { Refresh(); }, .onFailed = otherwise});
        },
        [this](const std::vector<Ptr<RewardData>>& rewards) {
            // Just the first reward set is shown; an empty list becomes null, for which
            // DelayedClose closes without handing anything over. The entries were drawn anew in
            // onPrePopup already.
            ShowGoods(rewards.empty() ? nullptr : rewards.front());
        },
        [] {});
}

void PopupSeasonPassOffers::PurchaseForGems(const Ptr<SeasonPassDef>& pass) {
    if (!PlayerManager::CanAffordHardCurrencyCost(pass->gemCost)) return GAME::ShowNotEnoughHardCurrency();
    KivUI::Show<PopupConfirmChoice>(YesNoContent{
        .title = KivLoc::GetText("ui_season_pass_confirm_title"),
        .message = TextWith("ui_season_pass_confirm_desc", "{AMOUNT}", ToCommaString(pass->gemCost)),
        .yesCallback = [this, pass] { ConfirmedSeasonPassPurchase(*pass); },
        .removeBackButtonMask = true});
}

void PopupSeasonPassOffers::ConfirmedSeasonPassPurchase(const SeasonPassDef& pass) {
    // The player may have taken a while to confirm, so the season is looked at again before the
    // server is asked.
    if (!CanStillBuy(pass.seasonId)) return;
    AskOnce(
        [&](auto then, auto otherwise) {
            AskStore(Asking<PurchaseSeasonPassForGemsResponse>(
                         "seasons/purchaseSeasonPass", With<PurchaseSeasonPassForGemsRequest>(pass.id)),
                     then, otherwise);
        },
        [this](const PurchaseSeasonPassForGemsResponse& answer) {
            Refresh();
            ShowGoods(answer.rewardData);
        },
        [] {});
}

void PopupSeasonPassOffers::ShowGoods(const Ptr<RewardData>& goods) {
    SetWaiting(true);   // it stays open meanwhile, and sells nothing more
    // Runs through GAME and not as a routine of the popup, which may be destroyed while the goods
    // are shown.
    GAME::RunCR(DelayedClose(this, goods));
}

// What comes with the pass is shown first. Its chest tells the balances of now, so it must be opened before the page
// collects anything; the chest's screen closes the popup.
Routine PopupSeasonPassOffers::DelayedClose(Ref<PopupSeasonPassOffers> popup, Ptr<RewardData> goods) {
    // Held in the coroutine's frame to the end, early return included. The parameters are taken by
    // value because ShowGoods has returned long before this ends.
    const ToastPause toasts;
    while (KivUI::IsShowingUI<PopupDialogue>() || KivUI::IsShowingUI<PopupConfirmChoice>())
        co_yield NextFrame{};
    // Frames may have passed in the wait, so the popup can be gone; the Ref is tested before use.
    if (!popup) co_return;
    const bool hasChest = goods && !goods->chestRewards.empty();
    // Set before the hand-over, since the chest's screen closes the popup during it and OnClosed
    // reads the flag then. With a chest it is false and OnClosed collects nothing; otherwise it is
    // true.
    popup->madePurchase = !hasChest;
    if (goods)
        co_yield HandOverRewards(goods, {.from = popup->Window_Transform,
                                         .returnTab = ScreenMain::instance->selected,
                                         .storeTab = eStoreTabType::Daily});
    // The popup may have gone during the hand-over, so the Ref is tested again. Null goods come
    // straight here.
    if (popup && !hasChest) popup->Close();
}

void PopupSeasonPassOffers::OnClosed() {
    if (madePurchase) InnerScreenEvents::instance->CheckPendingRewards();
}
