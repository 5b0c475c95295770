/*
 * Draws a skin for sale in one of two states, with a price or darkened as owned, and sends a tap
 * on to the popup where it can be bought. Ownership is asked of the account both when drawing and
 * when tapped, and is not kept in the tile. After a purchase the popup's callback has the store
 * shown anew.
 */
#include "screens/store/CmpIAPSkin.hpp"
#include "account/PlayerManager.hpp"
#include "content/GameRes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "screens/cards/HeroFigure.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/team/PopupSkinInfo.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/KivUI.hpp"
#include "ui/widgets/BundlePicture.hpp"

KV_RECORD(CmpIAPSkin, StoreTile, BGImage_BundlePicture, BGImage_TextureWidget, HeroAnimation_HeroFigure,
          OwnedContainer_Transform, InfoButtonBlack_Transform)

constexpr Color OWNED_HERO{0.2f, 0.2f, 0.2f, 1};

void CmpIAPSkin::SetContent(const Ptr<SkinDef>& def, int slotIndex) {
    // Only another skin starts the hero's figure again. A redraw of the same one, such as after
    // its purchase, changes colours and price but lets the animation run on.
    const bool isOther = std::exchange(_skinDef, def) != def;
    _slotIndex = slotIndex;
    const SkinDef& skin = *def;
    const auto hero = KivDefinition::LookupDefinition<CardDef>(skin.heroCardId);
    const bool isOwned = PlayerManager::HasSkin(skin.id);
    Clear();
    isOwned ? ShowGround(SOLD_OUT_COLORS) : ShowRarityGround(skin.rarity);
    // A skin whose hero has no definition still gets its tile, with an empty name.
    Name_Label->SetText(hero ? hero->Name() : "");
    RarityLabel_Label->SetText(skin.Name());
    RarityLabel_Label->SetColor(GameDefinition().GetRarityColor(skin.rarity));
    if (isOther)
        HeroAnimation_HeroFigure->Show(skin.heroCardId, skin.SkelSkinName(), eRiridArivationType::MaskIdle,
                                       true);
    HeroAnimation_HeroFigure->SetTint(isOwned ? OWNED_HERO : Color::WHITE);
    BGImage_TextureWidget->SetColor(isOwned ? Colors::DISABLED_COLOR : Color::WHITE);
    BGImage_BundlePicture->Show(eAssetBundleType::store, skin.GetBackingTexName());
    SetActiveTo(OwnedContainer_Transform, isOwned);
    SetActiveTo(InfoButtonBlack_Transform, !isOwned);
    if (!isOwned) ShowPrice(skin.costType, skin.cost);
}

void CmpIAPSkin::Clicked() {
    // The tile may have been drawn before the skin was owned, so the account is asked again.
    if (PlayerManager::HasSkin(_skinDef->id)) return Say("ui_common_already_owned");
    KivUI::Queue<PopupSkinInfo>(
        PopupSkinInfoContent{.skinDefId = _skinDef->id, .slotIndex = _slotIndex, .onPurchase = [] {
                                 InnerScreenStore::instance->ShowAnew();
                             }});
}
