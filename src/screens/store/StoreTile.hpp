#pragma once
#include "ui/KivCmp.hpp"
#include <functional>

class CmpUnitProgressBar;
class KivButton;
class Label;
class RaritySparkles;
class Sprite;
struct RewardInst;
struct StoreItemColorLookupEntry;
enum class eCurrencyType;
enum class eRarityType;

// Base of what stands on the store's shelves. Its template has the snippet StoreTile.
//
// What waits for a popup or the server keeps the record: by then the tile may show something else.
class StoreTile : public KivCmp {
public:
    void Destroy() override;

protected:
    void OnFirstSpawn() override;
    virtual void Clicked() = 0;

    void Clear();
    // In place of all that it showed.
    void ShowReward(const RewardInst& reward, bool heroesStandOut = false);
    static const StoreItemColorLookupEntry SOLD_OUT_COLORS;
    void ShowGround(const StoreItemColorLookupEntry& colors);
    void ShowRarityGround(eRarityType rarity);
    void ShowPrice(eCurrencyType currency, int cost);   // no currency: free
    void ShowRealPrice(const std::string& product);
    void ShowAction(const char* token);   // a green button
    void ShowSoldOut();                   // dark and ticked off
    void Pop();
    void Flash();
    void Say(const char* token);   // floats up from it

    Ref<Sprite> BG_Sprite, Icon_Sprite, BGYellow_Sprite, CurrencyIcon_Sprite;
    Ref<KivButton> BG_KivButton;
    Ref<Label> Name_Label, RarityLabel_Label, QuantityLabel_Label, Cost_Label, PurchasedLabel_Label,
        NoProductInfoLabel_Label;
    Ref<Transform> BGRadial_Transform, BGGlow_Transform, NewContainer_Transform,
        UpgradeBarContainer_Transform, CostContainer_Transform, PurchasedContainer_Transform;
    Ref<RaritySparkles> Sparkles_RaritySparkles;
    int iconSide = 0;   // as in the template

private:
    void ShowButton(const char* sprite, const std::string& text);
    void ShowCardProgressionBar(int cardDefId);

    Ref<Sprite> BGLine_Sprite, BGRadial_Sprite;
    Ref<CmpUnitProgressBar> _progressBar;   // made when a card first needs it
};
