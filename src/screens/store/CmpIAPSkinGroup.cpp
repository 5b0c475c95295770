#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/store/HeroFigure.hpp"
#include "screens/store/StoreShelves.hpp"
#include "screens/store/StoreTile.hpp"
#include "tuning/GameDef.hpp"

class CmpIAPSkin : public StoreTile {
public:
    void SetContent(const SkinDef& skin) {
        _skinDefId = skin.id;
        const bool isOwned = PlayerManager::HasSkin(skin.id);
        ShowReward({eRewardType::Skin, skin.id, 1});
        SetActiveTo(Icon_Sprite, isOwned);
        Figure_HeroFigure->Show(isOwned ? -1 : skin.heroCardId, skin.SkelSkinName(),
                                eRiridArivationType::MaskIdle);
        isOwned ? ShowTaken("ui_common_already_owned") : ShowPrice(skin.costType, skin.cost);
        Name_Label->SetText(KivDefinition::LookupDefinition<CardDef>(skin.heroCardId)->Name());
        RarityLabel_Label->SetText(skin.Name());
        RarityLabel_Label->SetColor(GameDefinition().GetRarityColor(skin.rarity));
    }

private:
    void Clicked() override {
        PlayerManager::HasSkin(_skinDefId) ? Say("ui_common_already_owned") : ShowSkinInfo(_skinDefId);
    }

    Ref<HeroFigure> Figure_HeroFigure;
    int _skinDefId = -1;
};
KV_RECORD(CmpIAPSkin, StoreTile, Figure_HeroFigure)
KV_RECORD(CmpIAPSkinGroup, StoreSection)

void CmpIAPSkinGroup::Init() {
    ClearTiles();
    for (const auto& offered : PlayerManager::playerData->dailyStoreData->skins)
        if (const auto skin = KivDefinition::LookupDefinition<SkinDef>(offered->skinDefId))
            AddTile<CmpIAPSkin>()->SetContent(*skin);
    LayOut();
    CountToNewStock();
}
