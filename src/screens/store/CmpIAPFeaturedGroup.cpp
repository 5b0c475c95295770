#include "screens/store/CmpIAPFeaturedGroup.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "app/PopupChain.hpp"
#include "content/GameRes.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/StoreOfferDefs.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/store/CmpIAPCurrency.hpp"
#include "screens/store/HeroFigure.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/StoreTile.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupWindow.hpp"
#include "ui/widgets/BundlePicture.hpp"
#include "ui/widgets/CountdownLabel.hpp"

using Offer = Ptr<PlayerScheduledOfferData>;

// The tile of an offer, or of one of the packages of a hero's.
class CmpOffer : public KivCmp {
public:
    void SetContent(const Offer& offer);
    void SetPackage(const Offer& offer, const IAPHeroPackageDef& package, int index);

private:
    void ShowFrame(const PlayerScheduledOfferData& offer, const IAPOfferDef& def, int saving, int left,
                   bool soldOut);
    void ShowProduct(const Offer& offer, const std::string& product,
                     const std::vector<Ptr<RewardInst>>& rewards, bool suppressNames);

    Ref<BundlePicture> BgImage_BundlePicture;
    Ref<Label> Title_Label, Descriptor_Label, InfoLabel_Label, ValueLabel_Label, QuantityLeftValue_Label,
        NoProductInfoLabel_Label;
    Ref<KivButton> InfoButton_KivButton;
    Ref<Transform> ValueContainer_Transform, QuantityLeftContainer_Transform, PurchasedContainer_Transform;
    Ref<CountdownLabel> TimeLeftValue_CountdownLabel;
    Ref<Grid> ValueBundleContainer_Grid;
    Ref<HeroFigure> Figure_HeroFigure;
    std::vector<Ref<CmpIAPCurrency>> _valueBundleCmps;
};

// The packages of a hero's offer, side by side.
class PopupNewTierBundle : public PopupWindow {
public:
    static inline Ref<PopupNewTierBundle> instance;

    void SetContent(const UIContent& content) override {
        UIBase::SetContent(content);
        instance = this;
        playerOfferData = content.As<PlayerScheduledOfferData>();
        Refresh();
    }
    void Refresh();

private:
    Ref<Label> TitleLabel_Label;
    Ref<Grid> BundleGrid_Grid;
    Offer playerOfferData;
    std::vector<Ref<CmpOffer>> _packageComponents;
};

// Announces a bundle outside the store.
class PopupOffer : public PopupWindow {
public:
    static inline Ref<PopupOffer> instance;

    void SetContent(const UIContent& content) override {
        UIBase::SetContent(content);
        instance = this;
        if (!cmp) cmp = KivCmp::ObjFromPrefab<CmpOffer>(OfferContainer_Transform);
        if (const auto offer = content.As<PlayerScheduledOfferData>()) cmp->SetContent(offer);
    }

private:
    Ref<Transform> OfferContainer_Transform;
    Ref<CmpOffer> cmp;
};

KV_RECORD(PopupOffer, PopupWindow, OfferContainer_Transform)
KV_RECORD(CmpOffer, KivCmp, BgImage_BundlePicture, Title_Label, Descriptor_Label, InfoLabel_Label,
          ValueLabel_Label, QuantityLeftValue_Label, NoProductInfoLabel_Label, InfoButton_KivButton,
          ValueContainer_Transform, QuantityLeftContainer_Transform, PurchasedContainer_Transform,
          TimeLeftValue_CountdownLabel, ValueBundleContainer_Grid, Figure_HeroFigure)
KV_RECORD(PopupNewTierBundle, PopupWindow, TitleLabel_Label, BundleGrid_Grid)
KV_RECORD(CmpIAPFeaturedGroup, StoreSection)

constexpr float REWARDS_WIDTH = 384;   // that the rewards of a bundle share

static Ptr<IAPOfferDef> DefOf(const Offer& offer) {
    return KivDefinition::LookupDefinition<IAPOfferDef>(offer->offerDefId);
}

static std::vector<Ptr<IAPHeroPackageDef>> PackagesOf(const Offer& offer) {
    const auto def = DefOf(offer);
    const auto hero = def && def->offerType == eIAPOfferType::Hero
                          ? KivDefinition::LookupDefinition<IAPHeroOfferDef>(def->offerTypeDefId)
                          : nullptr;
    const auto data = hero ? offer->HeroOfferData() : nullptr;
    std::vector<Ptr<IAPHeroPackageDef>> packages;
    if (!data || hero->packageSpendTiers.empty()) return packages;
    for (const int id : hero->packageSpendTiers[size_t(std::clamp(data->packageTier, 0,
                                                                  int(hero->packageSpendTiers.size()) - 1))]
                            .packageIds)
        if (const auto package = KivDefinition::LookupDefinition<IAPHeroPackageDef>(id))
            packages.push_back(package);
    return packages;
}

// -1: as many as the player likes.
static int PurchasesLeft(const Offer& offer, const IAPHeroPackageDef& package) {
    if (offer->purchaseLimited && offer->purchasesLeft < 1) return 0;
    const auto stock = offer->HeroOfferData()->GetPackageData(package.id);
    return stock && package.purchaseLimit > 0 ? std::max(stock->purchasesLeft, 0) : -1;
}

static bool HasPackagesLeft(const Offer& offer) {
    return std::ranges::any_of(PackagesOf(offer),
                               [&](const auto& package) { return PurchasesLeft(offer, *package) != 0; });
}

// The chest's screen closes the popup: afterwards a hero's offer comes again while it has anything left.
static Routine RewardSequenceCR(Offer offer, std::vector<Ptr<RewardData>> rewards) {
    if (KivUI::IsShowingUI<PopupNewTierBundle>()) PopupNewTierBundle::instance->Refresh();
    if (KivUI::IsShowingUI<PopupOffer>()) PopupOffer::instance->SetContent(offer);
    InnerScreenStore::instance->RebuildSections(true);
    for (const auto& reward : rewards)
        co_yield HandOverRewards(
            reward, {.returnTab = ScreenMain::instance->selected, .storeTab = eStoreTabType::Featured});
    while (ScreenOverlay::instance->inScreenTransition) co_yield NextFrame{};
    if (offer->IsActive(KivApiServer::CurrentUnixTime()) && HasPackagesLeft(offer) &&
        !KivUI::IsShowingUI<PopupNewTierBundle>())
        KivUI::Queue<PopupNewTierBundle>(offer);
}

void CmpOffer::ShowFrame(const PlayerScheduledOfferData& offer, const IAPOfferDef& def, int saving, int left,
                         bool soldOut) {
    CleanupKivCmpList(_valueBundleCmps);
    SetActiveTo(Figure_HeroFigure, false);
    BgImage_BundlePicture->Show(eAssetBundleType::store, def.bgName);
    Title_Label->SetText(KivLoc::GetText(def.titleToken));
    Descriptor_Label->SetText("");
    TimeLeftValue_CountdownLabel->CountTo(offer.endTimeUnix);
    SetActiveTo(ValueContainer_Transform, saving > 0 && !soldOut);
    ValueLabel_Label->SetText(
        Replaced(KivLoc::GetText("ui_bundle_component_savings"), "{PERCENT}", std::to_string(saving)));
    SetActiveTo(QuantityLeftContainer_Transform, left > 1);
    QuantityLeftValue_Label->SetText(std::to_string(left));
    SetActiveTo(PurchasedContainer_Transform, soldOut);
    const bool hasStore = KivIAPPlatform::IsInitialized();
    SetActiveTo(InfoButton_KivButton, hasStore && !soldOut);
    NoProductInfoLabel_Label->SetText(hasStore || soldOut ? ""
                                                          : KivPlatform::Instance().GetNoProductInfoText());
}

void CmpOffer::ShowProduct(const Offer& offer, const std::string& product,
                           const std::vector<Ptr<RewardInst>>& rewards, bool suppressNames) {
    Grid& row = *ValueBundleContainer_Grid;
    for (const auto& reward : rewards) {
        _valueBundleCmps.push_back(ObjFromPrefab<CmpIAPCurrency>(row.transform));
        _valueBundleCmps.back()->SetContentForRewardInst(reward, suppressNames);
    }
    row.transform->SetLocalScale(
        Vec3(REWARDS_WIDTH / (row.cellWidth * float(std::max<size_t>(rewards.size(), 3)))));
    row.Reposition();
    KivIAPPlatform::ShowPrice(InfoLabel_Label, product);
    InfoButton_KivButton->clickCallback = [offer, product] {
        KivIAPPlatform::PurchaseProduct(product, {.scheduleType = int(offer->scheduleType),
                                                  .scheduleId = offer->scheduleId,
                                                  .onSuccess = [offer](const auto& bought) {
                                                      RoutineHost::StartCR(RewardSequenceCR(offer, bought));
                                                  }});
    };
}

void CmpOffer::SetContent(const Offer& offer) {
    const auto def = DefOf(offer);
    if (def->offerType == eIAPOfferType::Value) {
        const auto bundle = KivDefinition::LookupDefinition<IAPValueBundleDef>(def->offerTypeDefId);
        ShowFrame(*offer, *def, bundle ? bundle->savingPercent : 0, offer->purchasesLeft,
                  !bundle || (offer->purchaseLimited && offer->purchasesLeft < 1));
        if (!bundle) return;
        Descriptor_Label->SetText(KivLoc::GetText(bundle->description_token));
        if (!bundle->savingsToken.empty()) {
            SetActiveTo(ValueContainer_Transform, true);
            ValueLabel_Label->SetText(KivLoc::GetText(bundle->savingsToken));
        }
        return ShowProduct(offer, bundle->identifier, bundle->rewards, bundle->suppressNames);
    }
    int bestSaving = 0;
    for (const auto& package : PackagesOf(offer)) bestSaving = std::max(bestSaving, package->savingPercent);
    ShowFrame(*offer, *def, bestSaving, offer->purchasesLeft, !HasPackagesLeft(offer));
    if (const auto hero = KivDefinition::LookupDefinition<IAPHeroOfferDef>(def->offerTypeDefId))
        Figure_HeroFigure->Show(hero->heroCardId, "", eRiridArivationType::BundleIdle);
    InfoLabel_Label->SetText(KivLoc::GetText("ui_common_more_info"));
    InfoButton_KivButton->clickCallback = [offer] {
        if (StoreTakesTaps()) KivUI::Queue<PopupNewTierBundle>(offer);
    };
}

void CmpOffer::SetPackage(const Offer& offer, const IAPHeroPackageDef& package, int index) {
    const int left = PurchasesLeft(offer, package);
    ShowFrame(*offer, *DefOf(offer), package.savingPercent, left, left == 0);
    Title_Label->SetText(KivLoc::GetText("ui_bundle_component_title_" + std::to_string(index)));
    ShowProduct(offer, package.identifier, package.rewards, false);
}

void PopupNewTierBundle::Refresh() {
    KivCmp::CleanupKivCmpList(_packageComponents);
    if (!playerOfferData || !DefOf(playerOfferData)) return;
    TitleLabel_Label->SetText(KivLoc::GetText(DefOf(playerOfferData)->titleToken));
    for (const auto& package : PackagesOf(playerOfferData)) {
        const auto tile = KivCmp::ObjFromPrefab<CmpOffer>(BundleGrid_Grid->transform);
        tile->SetPackage(playerOfferData, *package, int(_packageComponents.size()));
        _packageComponents.push_back(tile);
    }
    BundleGrid_Grid->Reposition();
}

void CmpIAPFeaturedGroup::Init() {
    ClearTiles();
    auto offers = PlayerManager::GetActiveOffers();
    std::ranges::sort(offers, {},
                      [](const Offer& offer) { return std::pair(offer->endTimeUnix, offer->offerDefId); });
    firstEndUnix = offers.empty() ? 0 : offers.front()->endTimeUnix;
    for (const Offer& offer : offers)
        if (DefOf(offer)) AddTile<CmpOffer>()->SetContent(offer);
    LayOut();
}

void CmpIAPFeaturedGroup::Tick(float) {
    if (firstEndUnix == 0 || KivApiServer::CurrentUnixTime() <= firstEndUnix) return;
    firstEndUnix = 0;
    InnerScreenStore::instance->RebuildSections(true);
}

Routine CheckForNewOffersCR() {
    if (!KivIAPPlatform::IsInitialized()) co_return;
    const auto offers = PlayerManager::GetActiveOffers();
    for (const Offer& offer : offers) {
        const bool isHero = std::exchange(offer->showHeroEventOffer, false),
                   isValue = std::exchange(offer->showValueEventOffer, false);
        if (!DefOf(offer) || !(isHero || isValue)) continue;
        co_yield UntilCalm();
        if (isHero)
            KivUI::Queue<PopupNewTierBundle>(offer);
        else
            KivUI::Queue<PopupOffer>(offer);
        co_yield WhileShownCR<PopupNewTierBundle>();
        co_yield WhileShownCR<PopupOffer>();
    }
}
