#include "account/records/StoreServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "screens/home/PopupChestInfo.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/store/StoreShelves.hpp"
#include "screens/store/StoreTile.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

static void Purchase(int offerId, int chestDefId) {
    if (KivUI::IsShowingUI<PopupChestInfo>()) PopupChestInfo::instance->Close();
    AskStore<PurchaseIAPChestResponse>(
        "store/purchaseIapChest", PurchaseIAPChestRequest{{}, offerId}, [chestDefId](auto& answer) {
            KivAudio::PlaySound(eSoundFXType::UI_ButtonSpendShards);
            ScreenOverlay::instance->ShowRewards({Ptr<OpenChestData>::Make(answer.rewardData, chestDefId)},
                                                 eMainSelectionType::Store, nullptr, eStoreTabType::Chests);
        });
}

class CmpIAPChest : public StoreTile {
public:
    void SetContent(const IAPChestDef& offer, const Ptr<ChestDef>& sold) {
        offerId = offer.id;
        chest = sold;
        ShowReward({eRewardType::Chest, chest->id, 1});
        ShowPrice(chest->currencyType, chest->cost);
        GoddessLabel_Label->SetText(
            offer.showCanContainCardsFromAnywhere ? KivLoc::GetText("can_contain_cards_from_anywhere") : "");
        GoddessLabel_Label->SetColor(offer.canContainColor);
    }

private:
    void Clicked() override {
        Flash();
        Pop();
        KivUI::Queue<PopupChestInfo>(
            ChestInfoContent{.def = chest, .onPurchaseClick = [id = offerId, chest = chest] {
                                 GAME::SpendCurrency(chest->currencyType, chest->cost,
                                                     [id, chest] { Purchase(id, chest->id); });
                             }});
    }

    Ref<Label> GoddessLabel_Label;
    Ptr<ChestDef> chest;
    int offerId = -1;
};
KV_RECORD(CmpIAPChest, StoreTile, GoddessLabel_Label)
KV_RECORD(CmpIAPChestGroup, StoreSection)

void CmpIAPChestGroup::Init() {
    ClearTiles();
    auto offers = DefManager::shopDefsFile->chests;
    std::ranges::stable_sort(offers, {}, [](const auto& offer) { return offer->sortOrder; });
    for (const auto& offer : offers)
        if (const auto chest = KivDefinition::LookupDefinition<ChestDef>(offer->chestDefId))
            AddTile<CmpIAPChest>()->SetContent(*offer, chest);
    LayOut();
}
