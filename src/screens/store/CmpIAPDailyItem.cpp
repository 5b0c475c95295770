/*
 * Draws an item of the daily stock with its price, or without it for display. SetupDisplayMode has
 * to follow SetContent, since it reads the card found there.
 */
#include "screens/store/CmpIAPDailyItem.hpp"
#include "account/records/StoreRecords.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "screens/cards/ShowCard.hpp"
#include "ui/KivButton.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(CmpIAPDailyItem, StoreTile)

Ref<CmpIAPDailyItem> CmpIAPDailyItem::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpIAPDailyItem>(parent);
}

void CmpIAPDailyItem::SetContent(const PlayerDailyStoreItem& item) {
    const RewardInst& reward = *item.reward;
    ShowReward(reward);
    SetActiveTo(BGRadial_Transform, false);
    Sparkles_RaritySparkles->Hide();
    // A single piece goes without a number; from 2 on the text of ShowReward stays.
    if (reward.amount < 2) QuantityLabel_Label->SetText("");
    card = reward.rewardType == eRewardType::Card ? KivDefinition::LookupDefinition<CardDef>(reward.defId)
                                                  : nullptr;
    ShowPrice(item.currencyType, item.cost);
}

void CmpIAPDailyItem::SetupDisplayMode() {
    SetActiveTo(CostContainer_Transform, false);
    // With the collider off, a tile that holds no card gets no taps, so in this mode Clicked has a
    // card to show.
    BG_KivButton->GetComponent<BoxCollider2D>()->SetEnabled(bool(card));
}

void CmpIAPDailyItem::Clicked() { ShowCardDetails(card); }
