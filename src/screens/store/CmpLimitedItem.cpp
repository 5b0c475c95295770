/*
 * Fills one tile of the limited shop from its definition and its current stock. The three setters
 * cover the look, the price and the state, and can be called separately, but Def and Inst have to
 * be set before any of them. SetItemState also tells the caller whether the item is still on sale.
 */
#include "screens/store/CmpLimitedItem.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/KivRes.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/LimitedShopDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "screens/cards/HeroFigure.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/widgets/PictureAndWord.hpp"

KV_RECORD(CmpLimitedItem, Component, BuyButton_KivButton, InfoButton_KivButton, ItemTex, ItemAnim,
          NameLabel_KivLabel, RarityLabel_KivLabel, AmountLabel_Label, QuantityLabel_Label, CostLabel_Label,
          CostIcon_Sprite, ItemIcon_Sprite, ItemBG_Sprite, SoldContainer_Transform, OwnedContainer_Transform)

constexpr int ICON_SIDE = 150;

void CmpLimitedItem::SetItemInfo() {
    const RewardInst& reward = *Def->reward;
    const RewardLook look = RewardLook::Of(reward);
    // Both tokens are needed: with only one of them, name and rarity still come from the reward
    // itself.
    const bool isRenamed = !Def->overrideNameToken.empty() && !Def->overrideDescToken.empty();
    AmountLabel_Label->SetText(std::to_string(Inst->GlobalRemaining()));
    // A single item gets no number; five get "x5".
    QuantityLabel_Label->SetText(reward.amount > 1 ? "x" + ToCommaString(reward.amount) : "");
    NameLabel_KivLabel->SetText(isRenamed ? KivLoc::GetText(Def->overrideNameToken) : look.name);
    RarityLabel_KivLabel->SetText(isRenamed ? KivLoc::GetText(Def->overrideDescToken) : look.rarityName);
    RarityLabel_KivLabel->label().SetColor(look.rarityColor);

    // Templates without ItemAnim skip the lookup and show the plain icon. The return below also
    // keeps them away from ItemTex, which they lack as well.
    const auto skin = ItemAnim ? KivDefinition::LookupDefinition<SkinDef>(reward.defId) : nullptr;
    SetActiveTo(ItemIcon_Sprite, !skin);
    look.ShowOn(ItemIcon_Sprite, ICON_SIDE);
    if (!skin) return;
    ItemAnim->Show(skin->heroCardId, skin->SkelSkinName(), eRiridArivationType::MaskIdle);
    ItemTex->SetTexture(Def->overrideTexName.empty() ? skin->LoadBackingTexture()
                                                     : KivRes::LoadResFromBundle<Texture>(
                                                           eAssetBundleType::store, Def->overrideTexName));
}

void CmpLimitedItem::SetItemCurrency() {
    const std::string icon = IconName(Def->currency);
    // A currency without an icon name leaves only the price.
    SetActiveTo(CostIcon_Sprite, !icon.empty());
    CostIcon_Sprite->SetSprite(icon);
    // A price in real money comes from the platform's store under the package's identifier; other
    // costs are cut to whole numbers.
    if (Def->currency == eCurrencyType::RealCurrency)
        KivIAPPlatform::ShowPrice(CostLabel_Label, Def->packageIdentifier);
    else
        CostLabel_Label->SetText(ToCommaString(int(Def->cost)));
    CenterTogether(CostIcon_Sprite, CostLabel_Label);
}

// Sold and owned are judged separately, so both signs can be on at once. The result can be true
// while the buy button is hidden, namely for an item without a currency.
bool CmpLimitedItem::SetItemState() {
    const RewardInst& reward = *Def->reward;
    const bool sold = Inst->IsSold();
    // An outfit counts as owned however the player got it, not just through this item.
    const bool owned =
        Inst->IsOwned() || (reward.rewardType == eRewardType::Skin && PlayerManager::HasSkin(reward.defId));
    const bool isOnSale = !sold && !owned;
    SetActiveTo(SoldContainer_Transform, sold);
    SetActiveTo(OwnedContainer_Transform, owned);
    SetActiveTo(BuyButton_KivButton, isOnSale && Def->currency != eCurrencyType::None);
    GAME::SetItemBGColors(ItemBG_Sprite, isOnSale);
    ItemBG_Sprite->SetColor(Color::WHITE);   // the gradient alone: both together are too dark
    return isOnSale;
}
