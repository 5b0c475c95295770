/*
 * Lays out the chests on sale in their sort order and takes a tap through to the opened chest. The
 * tap queues an info popup, whose purchase callback has the currency spent, closes the popup, asks
 * the server and passes the answer to the overlay as rewards. The callbacks carry the offer and
 * not the tile, so they work whatever becomes of the tile.
 */
#include "screens/store/CmpIAPChestGroup.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/store/StoreTile.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

// A chest on sale. A tap tells what it may hold, and there it can be bought.
class CmpIAPChest : public StoreTile {
public:
    void SetContent(const Ptr<IAPChestDef>& def);

private:
    void Clicked() override;

    Ref<Sprite> GoddessBacking_Sprite, WildCardIcon_Sprite;
    Ref<Label> GoddessLabel_Label, WildCardLabel_Label;
    Ref<Transform> WildCardBacking_Transform;
    Ptr<IAPChestDef> _iapChestDef;
};

KV_RECORD(CmpIAPChest, StoreTile, GoddessBacking_Sprite, WildCardIcon_Sprite, GoddessLabel_Label,
          WildCardLabel_Label, WildCardBacking_Transform)
KV_RECORD(CmpIAPChestGroup, StoreSection)

static Ptr<ChestDef> ChestOf(const Ptr<IAPChestDef>& offer) {
    return KivDefinition::LookupDefinition<ChestDef>(offer->chestDefId);
}

static void PostCurrencyCheckTryPurchase(const Ptr<IAPChestDef>& offer) {
    const auto showStore = [] { InnerScreenStore::instance->ShowStoreElementBits(); };
    const auto open = [offer, showStore](PurchaseIAPChestResponse& answer) {
        KivAudio::PlaySound(eSoundFXType::UI_ButtonSpendShards);
        ScreenOverlay::instance->ShowRewards({Ptr<OpenChestData>::Make(answer.rewardData, offer->chestDefId)},
                                             eMainSelectionType::Store, showStore, eStoreTabType::Chests);
    };
    // By now the popup may be gone, hence the test. The flag is raised before Close so that it
    // already holds while the popup closes.
    if (KivUI::IsShowingUI<PopupChestInfo>()) {
        PopupChestInfo::instance->openingChest = true;
        PopupChestInfo::instance->Close();
    }
    // The popup leaves the overlay as it is, so after a refusal the way back has to be shown again.
    AskStore(
        Asking<PurchaseIAPChestResponse>("store/purchaseIapChest", With<PurchaseIAPChestRequest>(offer->id)),
        open, showStore);
}

static void TryPurchase(const Ptr<IAPChestDef>& offer) {
    const auto chest = ChestOf(offer);
    // True for a chest priced in gems, false for one priced in coins.
    const bool removeBackButton = chest->currencyType == eCurrencyType::HardCurrency;
    // The request to the server is sent from the callback, so nothing is asked of it until
    // SpendCurrency lets the purchase go on.
    GAME::SpendCurrency(
        chest->currencyType, chest->cost, [offer] { PostCurrencyCheckTryPurchase(offer); }, removeBackButton);
}

void CmpIAPChest::SetContent(const Ptr<IAPChestDef>& def) {
    _iapChestDef = def;
    const auto chest = ChestOf(def);
    // The offer is drawn as a reward of one chest, which lets the base tile do the picture.
    ShowReward({eRewardType::Chest, chest->id, 1});
    ShowGround(GameDefinition().GetStoreItemColors(chest->rarity));
    ShowPrice(chest->currencyType, chest->cost);

    // An amount of 0 switches the backing off; with 5 the label reads x5.
    const RewardInst wildcards = WildcardsOf(*chest);
    SetActiveTo(WildCardBacking_Transform, wildcards.amount > 0);
    WildCardIcon_Sprite->SetSprite(RewardLook::Of(wildcards).sprite);
    WildCardLabel_Label->SetText("x" + std::to_string(wildcards.amount));

    SetActiveTo(GoddessBacking_Sprite, def->showCanContainCardsFromAnywhere);
    GoddessBacking_Sprite->SetColor(def->canContainColor);
    GoddessLabel_Label->SetEffectColor(def->canContainStrokeColor);
}

void CmpIAPChest::Clicked() {
    Flash();
    Pop();
    // The offer is copied into the callback, because the purchase may start long after this tap.
    KivUI::Queue<PopupChestInfo>(ChestInfoContent{
        .def = ChestOf(_iapChestDef), .onPurchaseClick = [offer = _iapChestDef] { TryPurchase(offer); }});
}

void CmpIAPChestGroup::Init() {
    auto offers = DefManager::shopDefsFile->chests;
    // The list is a copy, so sorting leaves the shared definitions in their order, and equal sort
    // orders keep theirs. Offers whose chest can't be found are passed over below; SetContent
    // relies on that, as it uses the chest without a test.
    std::ranges::stable_sort(offers, {}, [](const auto& offer) { return offer->sortOrder; });
    for (const auto& offer : offers)
        if (ChestOf(offer)) NextTile<CmpIAPChest>().SetContent(offer);
    LayOut();
}
