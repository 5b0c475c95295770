/*
 * Holds what the store's tiles share: the ground, picture, labels, price button and sold-out look.
 * ShowReward clears the tile and fills it from a RewardLook; a price or action is then put on top,
 * because Clear hides the cost part. The button's tap reaches the derived class through Clicked.
 * Since tiles are refilled rather than rebuilt, whatever one reward switches on has to be undone
 * by Clear or set anew.
 */
#include "screens/store/StoreTile.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/HubState.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/cards/CmpUnitProgressBar.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/Flash.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/widgets/PictureAndWord.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(StoreTile, KivCmp, BG_Sprite, Icon_Sprite, BGYellow_Sprite, CurrencyIcon_Sprite, BG_KivButton,
          Name_Label, RarityLabel_Label, QuantityLabel_Label, Cost_Label, PurchasedLabel_Label,
          NoProductInfoLabel_Label, BGRadial_Transform, BGGlow_Transform, NewContainer_Transform,
          UpgradeBarContainer_Transform, CostContainer_Transform, PurchasedContainer_Transform,
          Sparkles_RaritySparkles, BGLine_Sprite, BGRadial_Sprite)

constexpr int BAR_DEPTH = 5;
constexpr float LINE_LIGHT = 0.55f;   // share of white in the light edge at the top

const StoreItemColorLookupEntry StoreTile::SOLD_OUT_COLORS{.gradientTop = {0.27f, 0.35f, 0.42f, 1},
                                                           .gradientBottom = {0.11f, 0.14f, 0.2f, 1},
                                                           .radialColor = Color::CLEAR,
                                                           .innerColor = {0.05f, 0.12f, 0.2f, 1}};

void StoreTile::OnFirstSpawn() {
    // The width as laid out, read before the first picture is put on, so that each later picture
    // is fitted to this side and not to that of the one before.
    iconSide = Icon_Sprite->Width();
    BG_KivButton->clickCallback = [this] {
        if (HubTakesTaps()) Clicked();
    };
}

void StoreTile::Destroy() {
    Sparkles_RaritySparkles->Hide();
    KivCmp::Destroy();
}

// Ground colours, the picture and the texts of cost and purchase stay as they were; the methods
// that show those parts set what they need.
void StoreTile::Clear() {
    for (const auto& part :
         {BGRadial_Transform, BGGlow_Transform, NewContainer_Transform, UpgradeBarContainer_Transform,
          CostContainer_Transform, PurchasedContainer_Transform})
        SetActiveTo(part, false);
    for (const auto& label : {Name_Label, RarityLabel_Label, QuantityLabel_Label, NoProductInfoLabel_Label})
        label->SetText("");
    Icon_Sprite->SetColor(Colors::NORMAL_COLOR);
    Sparkles_RaritySparkles->Hide();
}

void StoreTile::ShowReward(const RewardInst& reward, bool heroesStandOut) {
    using enum eRewardType;
    Clear();
    const RewardLook look = RewardLook::Of(reward);
    const eRewardType type = reward.rewardType;
    const bool isCurrency = type == SoftCurrency || type == HardCurrency;
    // A hero gets the rare ground unless the caller wants heroes to stand out. Just the ground
    // changes: the rarity's name and colour still come from the look.
    const bool isPlain = look.rarity == eRarityType::Heroic && !heroesStandOut;
    // tileColors is optional and read here without a test, so the look of both currencies has to
    // carry it.
    isCurrency ? ShowGround(*look.tileColors) : ShowRarityGround(isPlain ? eRarityType::Rare : look.rarity);
    look.ShowOn(Icon_Sprite, iconSide);
    SetActiveTo(BGRadial_Transform, true);
    Name_Label->SetText(look.name);
    // A single piece needs no number, except for cards: one card reads \"+1\", one chest nothing.
    if (reward.amount > 1 || type == Card) QuantityLabel_Label->SetText("+" + ToCommaString(reward.amount));
    if (type == Card || type == WildCardOfRarity) {
        RarityLabel_Label->SetText(look.rarityName);
        RarityLabel_Label->SetColor(look.rarityColor);
    }
    if (type == Card) ShowCardProgressionBar(reward.defId);
    SetActiveTo(NewContainer_Transform, Rewards::ShowUnownedNewOnReward(type, reward.defId));
    // Goes by the true rarity, not by the ground chosen above. The function passed along is true
    // while no popup is shown.
    if (type == Chest || (type == Card && look.rarity >= eRarityType::Legendary))
        Sparkles_RaritySparkles->Show(look.rarity, [] { return !KivUI::IsShowingPopup(); });
}

void StoreTile::ShowCardProgressionBar(int cardDefId) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(cardDefId);
    // For an unknown card or one the player lacks, the bar's container stays hidden, as Clear has
    // left it.
    if (!card || !PlayerManager::IsCardOwned(cardDefId)) return;
    SetActiveTo(UpgradeBarContainer_Transform, true);
    // Made on first need and kept for later rewards, since Clear hides its container but doesn't
    // destroy the bar.
    if (!_progressBar) {
        _progressBar = CmpUnitProgressBar::Spawn(UpgradeBarContainer_Transform);
        _progressBar->SetDepthOffset(BAR_DEPTH);
    }
    auto content = CmpUnitProgressBar::ContentFor(*card);
    content.level = 0;
    _progressBar->SetContent(content);
}

void StoreTile::ShowGround(const StoreItemColorLookupEntry& colors) {
    BG_Sprite->SetGradient(colors.gradientTop, colors.gradientBottom);
    // A channel of 0.2 moves 0.55 of the way to white: 0.2 + 0.8 * 0.55 = 0.64.
    BGLine_Sprite->SetColor(Lerp(colors.innerColor, Color::WHITE, LINE_LIGHT));
    BGRadial_Sprite->SetColor(colors.radialColor);
}

void StoreTile::ShowRarityGround(eRarityType rarity) {
    // Just these two rarities have their colours looked up; the others share those of Rare.
    const bool standsOut = rarity == eRarityType::Legendary || rarity == eRarityType::Heroic;
    ShowGround(GameDefinition().GetStoreItemColors(standsOut ? rarity : eRarityType::Rare));
}

void StoreTile::ShowButton(const char* sprite, const std::string& text) {
    SetActiveTo(CostContainer_Transform, true);
    // Hidden before the centring, so that the text stands alone. ShowPrice shows the icon again
    // and has to centre a second time.
    SetActiveTo(CurrencyIcon_Sprite, false);
    BGYellow_Sprite->SetSprite(sprite);
    Cost_Label->SetText(text);
    CenterTogether(CurrencyIcon_Sprite, Cost_Label);
}

void StoreTile::ShowAction(const char* token) {
    ShowButton("Button_Green", KivLoc::GetText(token));
    // Marks an action apart from a price, for which the glow isn't switched on.
    SetActiveTo(BGGlow_Transform, true);
}

void StoreTile::ShowPrice(eCurrencyType currency, int cost) {
    // Both have to hold: a cost of 0 in a real currency still shows as a price of \"0\".
    if (currency == eCurrencyType::None && cost == 0) return ShowAction("ui_common_free");
    ShowButton("Button_Yellow", ToCommaString(cost));
    SetActiveTo(CurrencyIcon_Sprite, true);
    CurrencyIcon_Sprite->SetSprite(IconName(currency));
    CenterTogether(CurrencyIcon_Sprite, Cost_Label);
}

void StoreTile::ShowRealPrice(const std::string& product) {
    // Without the platform there is no button, just the notice. The cost part isn't hidden here,
    // so the tile should have been cleared before.
    if (!KivIAPPlatform::IsInitialized())
        return NoProductInfoLabel_Label->SetText(KivPlatform::Instance().GetNoProductInfoText());
    // The button is set up with an empty text first, then the label is handed to the platform,
    // which is given the product to price.
    ShowButton("Button_Yellow", "");
    KivIAPPlatform::ShowPrice(Cost_Label, product);
}

void StoreTile::ShowSoldOut() {
    // This also removes name and amount, so a caller that wants them has to set them afterwards.
    // The picture stays and is tinted as disabled, until the next Clear gives it back its normal
    // colour.
    Clear();
    ShowGround(SOLD_OUT_COLORS);
    Icon_Sprite->SetColor(Colors::DISABLED_COLOR);
    SetActiveTo(PurchasedContainer_Transform, true);
    PurchasedLabel_Label->SetText(KivLoc::GetText("ui_store_out_of_stock"));
}

void StoreTile::Pop() { KivCR::Pop(BG_Sprite->transform, 0.1f, 0.1f); }

void StoreTile::Flash() { FlashAll(transform, GameDefinition().fullFlashHighlight); }

void StoreTile::Say(const char* token) {
    ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText(token), transform->Position(),
                                               {.depth = 1000});
}
