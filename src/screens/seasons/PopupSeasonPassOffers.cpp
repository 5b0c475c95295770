#include "screens/seasons/PopupSeasonPassOffers.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/OverwriteInst.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "app/PopupChain.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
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
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonHero.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include "ui/popups/PopupWindow.hpp"
#include "ui/widgets/PriceButton.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(PopupSeasonPassOffersContent, void, seasonId)
KV_RECORD(SeasonPassPrice, Component, buyButton, purchased, noProductInfo)
KV_RECORD(PopupSeasonPassOffers, PopupWindow, RookiePrice_SeasonPassPrice, ProPrice_SeasonPassPrice,
          VetPrice_SeasonPassPrice, RookieSeasonPassIcon_KivButton, ProSeasonPassIcon_KivButton,
          VetSeasonPassIcon_KivButton, ProSeasonBoostIcon_KivButton, VetSeasonBoostIcon_KivButton,
          VetHero_KivButton, VetChest_KivButton, VipInfo_Transform, VipAmountLabel_Label, VipLabel_Label,
          ProSeasonBoostAmountLabel_Label, VetSeasonBoostAmountLabel_Label, VetPreviousBoostAmountLabel_Label,
          VetBuyButtonValueLabel_Label, VetHeroAmountLabel_Label, VetHeroHeroName_Label,
          VetHeroSkinDescriptionLabel_Label, VetChestNameLabel_Label, VetChestDescriptionLabel_Label,
          VetHeroPortrait_Sprite, VetChestIcon_Sprite, HeroAnimation_SeasonHero)

constexpr int GOODS_SIZE = 76;

void SeasonPassPrice::Show(const SeasonPassDef& pass, bool canBuy, std::function<void()> onBuy) {
    const bool costsMoney = !pass.identifier.empty(),
               lacksStore = costsMoney && !KivIAPPlatform::IsInitialized();
    SetActiveTo(purchased, !canBuy);
    SetActiveTo(buyButton, canBuy && !lacksStore);
    SetActiveTo(noProductInfo, canBuy && lacksStore);
    noProductInfo->SetText(KivPlatform::Instance().GetNoProductInfoText());
    if (costsMoney)
        buyButton->SetRealPrice(lacksStore ? "" : KivIAPPlatform::GetProductPriceString(pass.identifier),
                                std::move(onBuy));
    else
        buyButton->SetPrice(eCurrencyType::HardCurrency, pass.gemCost, std::move(onBuy));
}

static void ShowInfo(const char* icon, const char* titleToken, std::string text) {
    KivUI::Show<PopupRewardInfo>(RewardInfoContent{.atlas = GameDefinition().uiAtlas,
                                                   .iconName = icon,
                                                   .title = KivLoc::GetText(titleToken),
                                                   .desc = std::move(text)});
}

static void ShowBonus(const SeasonPassDef& pass, const Ref<Label>& amount, const Ref<KivButton>& icon) {
    amount->SetText(Formatted("+{0}%", pass.BonusPercent()));
    icon->clickCallback = [percent = RoundToInt(pass.spMultiplier * 100)] {
        ShowInfo("Icon_SP_Boost", "ui_sp_boost_name",
                 TextWith("ui_sp_boost_desc", "{AMOUNT}", std::to_string(percent)));
    };
}

void PopupSeasonPassOffers::SetContent(const UIContent& content) {
    PopupWindow::SetContent(content);
    if (const auto given = content.As<PopupSeasonPassOffersContent>()) seasonId = given->seasonId;
    madePurchase = inServerRequest = false;
    for (const auto& icon :
         {RookieSeasonPassIcon_KivButton, ProSeasonPassIcon_KivButton, VetSeasonPassIcon_KivButton})
        icon->clickCallback = [] {
            ShowInfo("Icon_SeasonPass", "ui_season_pass", KivLoc::GetText("ui_seasonpass_desc"));
        };
    Refresh();
}

void PopupSeasonPassOffers::Refresh() {
    const int waiting = LiveSeason().HasPass() ? 0 : LiveSeason().PotentialVIPRewardCount();
    SetActiveTo(VipInfo_Transform, waiting > 0);
    VipAmountLabel_Label->SetNumber(waiting);
    VipLabel_Label->SetText(KivLoc::GetText(waiting == 1 ? "ui_season_pass_reward_to_collect"
                                                         : "ui_season_pass_rewards_to_collect"));

    const auto passes = DefManager::seasonsDataFile->GetAvailableSeasonPasses(seasonId);
    const auto held = std::ranges::find(passes, LiveSeason().PassDef());
    const size_t firstOffered = held == passes.end() ? 0 : size_t(held - passes.begin()) + 1;
    const Ref<SeasonPassPrice> prices[] = {RookiePrice_SeasonPassPrice, ProPrice_SeasonPassPrice,
                                           VetPrice_SeasonPassPrice};
    for (size_t i = 0; i < std::size(prices); ++i) {
        SetActiveTo(prices[i]->transform->Parent(), i < passes.size());
        if (i < passes.size())
            prices[i]->Show(*passes[i], i >= firstOffered, [this, pass = passes[i]] { PurchasePass(pass); });
    }
    if (passes.size() > 1)
        ShowBonus(*passes[1], ProSeasonBoostAmountLabel_Label, ProSeasonBoostIcon_KivButton);
    if (passes.size() > 2) ShowTopPass(passes[2]);
}

void PopupSeasonPassOffers::ShowTopPass(const Ptr<SeasonPassDef>& pass) {
    const GameDef& tuning = GameDefinition();
    ShowBonus(*pass, VetSeasonBoostAmountLabel_Label, VetSeasonBoostIcon_KivButton);
    VetPreviousBoostAmountLabel_Label->SetText(Formatted("+{0}", pass->PointsAddedTo(LiveSeason().totalSp)));
    VetBuyButtonValueLabel_Label->SetText(
        TextWith("ui_season_pass_savings", "{AMOUNT}", std::to_string(pass->savingsValue)));

    const auto hero = KivDefinition::LookupDefinition<CardDef>(pass->cardDefId);
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(pass->skinDefId);
    SetActiveTo(VetHero_KivButton, bool(hero));
    HeroAnimation_SeasonHero->Show(hero && hero->IsHeroCard() ? hero->typeDefId : -1, pass->skinDefId);
    if (hero) {
        ShowFitted(VetHeroPortrait_Sprite, tuning.troopAtlas, hero->IconName(), GOODS_SIZE);
        VetHeroAmountLabel_Label->SetText("x" + ToCommaString(pass->cardAmount));
        VetHeroHeroName_Label->SetText(hero->Name());
        VetHeroSkinDescriptionLabel_Label->SetText(
            skin ? TextWith("ui_limited_edition_skin", "{SKIN}", skin->Name()) : "");
        if (skin) VetHeroSkinDescriptionLabel_Label->SetColor(tuning.GetRarityColor(skin->rarity));
        VetHero_KivButton->clickCallback = [hero] { ShowCardDetails(hero); };
    }

    const auto chest = KivDefinition::LookupDefinition<ChestDef>(pass->chestDefId);
    const auto season = KivDefinition::LookupDefinition<SeasonDef>(seasonId);
    SetActiveTo(VetChest_KivButton, bool(chest));
    if (!chest) return;
    ShowFitted(VetChestIcon_Sprite, tuning.chestAtlas, chest->icon, GOODS_SIZE);
    VetChestIcon_Sprite->GetComponent<RaritySparkles>()->Show(chest->rarity, [this] { return hasFocus; });
    VetChestNameLabel_Label->SetText(chest->GetLocalizedName());
    VetChestNameLabel_Label->SetColor(tuning.GetRarityColor(chest->rarity));
    VetChestDescriptionLabel_Label->SetText(
        KivLoc::GetText(Formatted("season_{0}_chest_desc", season->Theme())));
    VetChest_KivButton->clickCallback = [chest] {
        KivUI::Show<PopupChestInfo>(ChestInfoContent{.def = chest, .showPurchaseButton = false});
    };
}

template <class Above> static Routine DelayedCloseCR(Ref<PopupSeasonPassOffers> popup) {
    co_yield WhileShownCR<Above>();
    if (popup) popup->Close();
}

void PopupSeasonPassOffers::PurchasePass(const Ptr<SeasonPassDef>& pass) {
    if (inServerRequest) return;
    if (!pass->identifier.empty()) return PurchaseForRealMoney(*pass);
    if (pass->gemCost <= 0) return;
    KivUI::Show<PopupConfirmChoice>(YesNoContent{
        .title = KivLoc::GetText("ui_season_pass_confirm_title"),
        .message = TextWith("ui_season_pass_confirm_desc", "{AMOUNT}", ToCommaString(pass->gemCost)),
        .yesCallback = [this, pass] { ConfirmedSeasonPassPurchase(*pass); },
        .removeBackButtonMask = true});
}

void PopupSeasonPassOffers::PurchaseForRealMoney(const SeasonPassDef& pass) {
    inServerRequest = ScreenOverlay::instance->suppressChallengeSlideout = true;
    const auto release = [self = Ref(this)] {
        if (self) self->inServerRequest = ScreenOverlay::instance->suppressChallengeSlideout = false;
    };
    const auto bought = [self = Ref(this), release](const std::vector<Ptr<RewardData>>& rewards) {
        release();
        if (!self) return;
        self->madePurchase = true;
        if (!rewards.empty()) self->goods = rewards.front();
        GAME::RunCR(DelayedCloseCR<PopupDialogue>(self));
    };
    KivIAPPlatform::PurchaseProduct(pass.identifier, {.onSuccess = bought,
                                                      .onPrePopup =
                                                          [self = Ref(this)] {
                                                              if (self) self->Refresh();
                                                          },
                                                      .onFailed = release});
}

void PopupSeasonPassOffers::ConfirmedSeasonPassPurchase(const SeasonPassDef& pass) {
    inServerRequest = true;
    Ask<PurchaseSeasonPassForGemsResponse>(
        "seasons/purchaseSeasonPass", With<PurchaseSeasonPassForGemsRequest>({{}, pass.id}),
        [self = Ref(this)](const PurchaseSeasonPassForGemsResponse& answer) {
            if (!self) return;
            PlayerManager::ProcessRewardData(*answer.rewardData);
            OverwriteInst(LiveSeason(), *answer.seasonInst);
            self->goods = answer.rewardData;
            self->madePurchase = true;
            GAME::RunCR(DelayedCloseCR<PopupConfirmChoice>(self));
        },
        [self = Ref(this)] {
            if (self) self->inServerRequest = false;
        });
}

void PopupSeasonPassOffers::OnClosed() {
    if (!madePurchase) return;
    if (goods) InnerScreenEvents::instance->ShowWithNextSync(*std::exchange(goods, nullptr));
    InnerScreenEvents::instance->CheckPendingRewards();
}
