#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"

class HeroFigure;
class KivButton;
class KivLabel;
class Label;
class LimitedShopItemDef;
class Sprite;
class TextureWidget;
struct LimitedShopItemInst;

// One item of the limited shop. Its template is CmpLimitedItem_ and the type of its reward.
class CmpLimitedItem : public Component {
public:
    Ref<KivButton> BuyButton_KivButton, InfoButton_KivButton;
    Ref<TextureWidget> ItemTex;   // these two only in the template of outfits
    Ref<HeroFigure> ItemAnim;
    Ptr<LimitedShopItemInst> Inst;
    Ptr<LimitedShopItemDef> Def;

    void SetItemInfo();
    void SetItemCurrency();
    bool SetItemState();   // whether it can be bought

private:
    Ref<KivLabel> NameLabel_KivLabel, RarityLabel_KivLabel;
    Ref<Label> AmountLabel_Label, QuantityLabel_Label, CostLabel_Label;
    Ref<Sprite> CostIcon_Sprite, ItemIcon_Sprite, ItemBG_Sprite;
    Ref<Transform> SoldContainer_Transform, OwnedContainer_Transform;
};
