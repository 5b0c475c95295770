/*
 * Shows in a popup what a chest may contain and what it costs, and lets the player open or buy it.
 * SetContent settles on one chest definition, paints the head of the popup from it, and has the
 * price and the rows filled in. The rows start out invisible and TransInCR uncovers them one by
 * one. A purchase is either handed to the callback of the content or noted in openingChest, which
 * RestoreOverlay reads to leave the hub covered and OnClosed reads to have the chest finished. The
 * other methods rely on the content and definition that SetContent stored.
 */
#include "screens/home/PopupChestInfo.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"
#include "core/KivUtils.hpp"
#include "core/NumberExtensions.hpp"
#include "core/RendererExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/home/ChestInfoRows.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(ChestInfoContent, void, inst, showPurchaseButton, overrideCost, seasonId)
KV_RECORD(PopupChestInfo, PopupWindow, ChestIcon_Sprite, ChestBacking_Sprite, CurrencyIcon_Sprite,
          WildcardIcon_Sprite, RayBack_TextureWidget, Sparkles_RaritySparkles, TitleLabel_Label,
          ArenaLabel_Label, CanContainLabel_Label, WildCardLabel_Label, CostLabel_Label,
          ArenaBacking_Transform, BuyButtonContainer_Transform, BuyButtonCostContainer_Transform,
          OpenNow_Transform, Rarities_Transform, CurrencyGrid_Grid, OtherGrid_Grid, BuyButton_KivButton,
          WildCardInfo_KivButton)

constexpr int FIRST_SPECIAL_CHEST = 5;   // from here on chests have colours of their own
// The width is shared out among the rarity rows; the seconds pass between the appearance of one
// row and the next.
constexpr float ROW_WIDTH = 600, ROW_SECONDS = 0.04f;
constexpr Color COIN_COLOR{1, 0.85f, 0.35f, 1}, GEM_COLOR{0.86f, 0.5f, 1, 1};

// The rarest of those that surely come.
RewardInst WildcardsOf(const ChestDef& chest) {
    RewardInst wildcards{eRewardType::WildCardOfRarity, 0, 0};
    if (!chest.CanGiveWildcards(wildcards.amount)) return wildcards;
    // There is no break, so the last match wins: chances of 100, 100 and 40 give rarity 1. If none
    // is above 99, the rarity stays 0.
    for (size_t rarity = 0; rarity < chest.cardRewards.size(); ++rarity)
        if (chest.cardRewards[rarity].wildcardChance > 99) wildcards.defId = int(rarity);
    return wildcards;
}

static std::string NoteOn(const ChestDef& chest, int seasonId) {
    // The season goes before the kind of chest. An id without a season definition falls through to
    // the chests that have a note of their own.
    if (const auto season = KivDefinition::LookupDefinition<SeasonDef>(seasonId))
        return KivLoc::GetText(Formatted("ui_season_{0}_chest_info", season->Theme()));
    if (chest.id == ChestDef::ID_GODDESS) return KivLoc::GetText("can_contain_cards_from_anywhere");
    return chest.id == ChestDef::ID_HERO ? KivLoc::GetText("can_contain_heros_from_anywhere") : "";
}

// On the other pages the row of tabs is away already.
static bool IsOverHome() {
    return KivUI::IsShowingUI<ScreenMain>() && ScreenMain::instance->selected == eMainSelectionType::Home;
}

void PopupChestInfo::OnCreated() {
    instance = this;
    BuyButton_KivButton->clickCallback = [this] { PurchaseClick(); };
    WildCardInfo_KivButton->clickCallback = [this] { ShowWildCardDescPopup(); };
}

void PopupChestInfo::ShowWildCardDescPopup() { PopupRewardInfo::ShowInfo(WildcardsOf(*currentChestDef)); }

void PopupChestInfo::SetContent(const UIContent& c) {
    // Set back for each new content, or a chest opened earlier would make this popup act as if it
    // were opening one again.
    openingChest = false;
    currentContent = c.As<ChestInfoContent>();
    if (!currentContent) return;
    const Ptr<ChestInst>& held = currentContent->inst;
    const Ptr<ChestDef> known = held ? held->Def() : currentContent->def;
    // An empty definition lets the code below run without tests for null. The buy button stays
    // hidden then, as there is nothing known to sell.
    currentChestDef = known ? known : Ptr<ChestDef>::Make();   // without a picture, and promising nothing
    SetActiveTo(BuyButtonContainer_Transform, currentContent->showPurchaseButton && known);

    const ChestDef& chest = *currentChestDef;
    const Color rarityColor = GameDefinition().GetRarityColor(chest.rarity);
    const auto& ground = GameDefinition().GetStoreItemColors(chest.rarity);
    // A chest that is held keeps the tier it came with; one that is merely offered is shown for
    // the arena the player is in now.
    const int tier = held ? held->tier : PlayerManager::ArenaTier();
    ChestIcon_Sprite->SetSprite(chest.icon);
    ChestBacking_Sprite->SetGradient(ground.gradientTop, ground.gradientBottom);
    RayBack_TextureWidget->SetColor(SetAlpha(Lerp(rarityColor, Color::WHITE, 0.5f), 0.6f));
    TitleLabel_Label->SetText(known ? chest.GetLocalizedName() : KivLoc::GetText("ui_chest_title"));
    TitleLabel_Label->SetColor(chest.id < FIRST_SPECIAL_CHEST ? rarityColor : chest.color);
    SetActiveTo(ArenaBacking_Transform, bool(held));
    ArenaLabel_Label->SetText(ChestTierText(tier));
    CanContainLabel_Label->SetText(NoteOn(chest, currentContent->seasonId));
    const RewardInst wildcards = WildcardsOf(chest);
    // Must be settled before AddRows, which asks whether this button is active to decide where the
    // amounts go.
    SetActiveTo(WildCardInfo_KivButton, wildcards.amount > 0);
    // Without wildcards it moves into the middle of the room that is left.
    SetLocalY(Rarities_Transform, wildcards.amount > 0 ? 0 : -38);
    WildcardIcon_Sprite->SetSprite(RewardLook::Of(wildcards).sprite);
    WildCardLabel_Label->SetText("x" + std::to_string(wildcards.amount));
    UpdateChestCost();
    AddRows(tier);
}

void PopupChestInfo::AddRows(int tier) {
    const ChestDef& chest = *currentChestDef;
    const auto addAmount = [&](const ChestAmounts& amounts, const char* token, const char* icon,
                               Color color) {
        const auto row = KivCmp::ObjFromPrefab<CmpCurrencyInfo>(CurrencyGrid_Grid->transform);
        row->SetContent(amounts, KivLoc::GetText(token), icon, color);
        rows.push_back(row);
    };
    if (chest.goldRewards.chance >= 1)
        addAmount(chest.goldRewards.GetAmountsForTier(float(tier)), "ui_soft_currency_name",
                  "Currency_Coin_Icon", COIN_COLOR);
    if (chest.starShardRewards.chance >= 1)
        addAmount(chest.starShardRewards.GetAmountsForTier(float(tier)), "ui_hard_currency_name",
                  "Currency_Star_Icon", GEM_COLOR);
    ChestAmounts total{};
    for (const ChestCardReward& cards : chest.cardRewards) {
        // Cards with a chance below 1 are left out of the total, so it does not promise what will
        // hardly come.
        if (cards.chance < 1) continue;
        const ChestAmounts amounts = cards.GetAmountsForTier(float(tier));
        total.smallest += amounts.smallest;
        // A largest amount below the smallest is raised to it. Cards of 10 to 0 and of 2 to 4 add
        // up to 12 to 14, where a plain sum would give 12 to 4.
        total.largest += std::max(amounts.smallest, amounts.largest);
    }
    if (total.smallest > 0) addAmount(total, "ui_common_total_cards", "Card_0", Color::WHITE);

    // Both grids share one list of rows; this marks where the amounts end and the rarities begin.
    const size_t amountRows = rows.size();
    // Starts at 1: the lowest rarity gets no row of its own and is counted in the total alone.
    // Here a chance above 0 is enough for a row, while the amounts above ask for at least 1.
    for (size_t rarity = 1; rarity < chest.cardRewards.size(); ++rarity) {
        if (chest.cardRewards[rarity].chance <= 0) continue;
        const auto row = KivCmp::ObjFromPrefab<CmpCardInfo>(OtherGrid_Grid->transform);
        row->SetContent(chest.cardRewards[rarity], float(tier), eRarityType(rarity));
        rows.push_back(row);
    }
    const bool promisesRarities = rows.size() > amountRows;
    SetActiveTo(Rarities_Transform, promisesRarities);
    // With neither rarities nor wildcards below them, the amounts move down into the free room and
    // grow.
    const bool isAlone = !promisesRarities && !IsActive(WildCardInfo_KivButton);
    SetLocalY(CurrencyGrid_Grid->transform, isAlone ? 4 : 140);
    SetScale(CurrencyGrid_Grid->transform, isAlone ? 1.4f : 1);
    // Up to three rows get 576 / 3 = 192 each, so a single one is not stretched across the popup;
    // four get 144. The width must be set before the grid is laid out again.
    OtherGrid_Grid->cellWidth = (ROW_WIDTH - 24) / std::max(float(rows.size() - amountRows), 3.0f);
    CurrencyGrid_Grid->Reposition();
    OtherGrid_Grid->Reposition();
    // Hidden until TransInCR uncovers them in the order of this list, amounts first.
    for (const auto& row : rows) row->sceneObject->GetComponent<Widget>()->SetAlpha(0);
}

void PopupChestInfo::UpdateChestCost() {
    const ChestInfoContent& content = *currentContent;
    // A price of the content goes first, then what is missing in a held chest, then the price of
    // the definition. With an override of 0 and a held chest that costs 18 to fill, 18 is shown.
    const int cost = content.overrideCost >= 1 ? content.overrideCost
                     : content.inst            ? content.inst->CostToFill()
                                               : currentChestDef->cost;
    // Filling a held chest is paid in hard currency, whatever its definition says, and
    // PurchaseClick checks for that one.
    const bool takesCoins = !content.inst && currentChestDef->currencyType == eCurrencyType::SoftCurrency;
    CurrencyIcon_Sprite->SetSprite(
        IconName(takesCoins ? eCurrencyType::SoftCurrency : eCurrencyType::HardCurrency));
    CostLabel_Label->SetText(ToCommaString(cost));
    SetActiveTo(OpenNow_Transform, cost < 1);
    SetActiveTo(BuyButtonCostContainer_Transform, cost >= 1);
}

void PopupChestInfo::PurchaseClick() {
    // A callback takes over the whole purchase, and nothing here closes the popup after it. Past
    // this line there is a held chest and no callback.
    if (currentContent->onPurchaseClick || !currentContent->inst)
        return SafeInvoke(currentContent->onPurchaseClick);
    if (!PlayerManager::CanAffordHardCurrencyCost(currentContent->inst->CostToFill()))
        return GAME::ShowNotEnoughHardCurrency();
    KivAudio::PlaySound(eSoundFXType::UI_ButtonSpendShards);
    // Noted before closing, because the steps that follow the closing read it.
    openingChest = true;
    Close();
}

const ParticleEffectArgs* PopupChestInfo::Burst() const {
    const GameDef& look = GameDefinition();
    const ChestDef& chest = *currentChestDef;
    // Certain chests are told by their id before rarity is looked at, so they keep their burst
    // whatever rarity they have. The pointer leads into the game definition, and null means no
    // burst.
    if (chest.id == ChestDef::ID_GODDESS) return &look.menuLegChestExplosion;
    if (chest.id == ChestDef::ID_MAGIC || chest.id == ChestDef::ID_HERO || chest.rarity == eRarityType::Epic)
        return &look.epicChestExplosion;
    if (chest.rarity == eRarityType::Legendary) return &look.menuLegChestExplosion;
    return chest.rarity == eRarityType::Heroic ? &look.heroChestPoof : nullptr;
}

Routine PopupChestInfo::TransInCR() {
    // The picture stays away while the window comes in, so that it can appear together with the
    // burst and the flash.
    ChestIcon_Sprite->SetAlpha(0);
    if (IsOverHome()) ScreenMain::ShowNavButtons(false);
    co_yield PopupWindow::TransInCR();
    // Without usable content no definition was ever set, and there is nothing to uncover.
    if (!currentChestDef) co_return;
    ChestIcon_Sprite->SetAlpha(1);
    if (const auto* burst = Burst())
        CmpParticleEffect::Spawn(*burst, Vec2(ChestIcon_Sprite->transform->Position()));
    // The condition lets the sparkles show only while this popup is on top, and not through
    // another one opened over it.
    Sparkles_RaritySparkles->Show(
        currentChestDef->rarity, [] { return KivUI::IsTopUI<PopupChestInfo>(); }, 2);
    GAME::FlashAndPop(ChestIcon_Sprite);
    KivAudio::PlaySound(eSoundFXType::RewardChest);
    // The size is read again after each pause, so the loop ends by itself should the list have
    // been emptied meanwhile. Five rows take 0.2 seconds.
    for (size_t i = 0; i < rows.size(); ++i) {
        rows[i]->sceneObject->GetComponent<Widget>()->SetAlpha(1);
        FlashAll(rows[i]->transform);
        co_yield Seconds{ROW_SECONDS};
    }
}

Routine PopupChestInfo::TransOutCR() {
    // This is a plain function that returns the routine of the base, so the sparkles go at the
    // call and not when the routine first runs.
    Sparkles_RaritySparkles->Hide();
    return PopupWindow::TransOutCR();
}

void PopupChestInfo::RestoreOverlay() {
    // On the way to opening a chest the hub stays covered. If the server refuses,
    // InnerScreenHome::ChestActionEnded brings the tabs back.
    if (openingChest) return;
    PopupWindow::RestoreOverlay();
    if (IsOverHome()) ScreenMain::ShowNavButtons(true);
}

void PopupChestInfo::Cleanup() { KivCmp::CleanupKivCmpList(rows); }

void PopupChestInfo::OnClosed() {
    // Taken out before anything is called: a callback may show this popup again with new content,
    // which must not be wiped afterwards, and a second call finds nothing to do.
    const auto content = std::exchange(currentContent, nullptr);
    if (!content) return;
    // Comes before the callback, since new content set from there would put openingChest back to
    // false.
    if (openingChest && content->inst) PlayerDataMediator::FinishProgressOnChest(content->inst);
    SafeInvoke(content->closeCallback);
}
