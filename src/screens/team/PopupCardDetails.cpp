#include "screens/team/PopupCardDetails.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/cards/CmpUnitAttributeDisplay.hpp"
#include "screens/cards/CmpUnitRosterPortrait.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/team/CardValues.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUITools.hpp"
#include "ui/UIContent.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/popups/PopupWindow.hpp"

KV_RECORD(PopupCardDetailsRequest, void, card, cardDef, hideUpgradeButton, showUseButton)
KV_RECORD(PopupCardDetails, PopupWindow, UpgradeButtonFG_KivButton, UseButtonFG_KivButton,
          unitNameLabel_Label, descriptionLabel_Label, rarityTypeLabel_Label, foundTypeLabel_Label,
          familyTypeLabel_Label, XPAmount_Label, UpgradeButtonAmountLabel_Label, WCAmountLabel_Label,
          rosterDock_Transform, familyLabel_Transform, maxLevelLabel_Transform, UpgradeButton_Transform,
          Price_Transform, StarLeft_Transform, StarRight_Transform, WCIcon_Sprite, familyIcon_Sprite,
          Rays_TextureWidget, attributeGrid_Grid, ButtonGrid_Grid)

constexpr size_t HIGH_ROWS = 10;   // more of them are lower
constexpr int HIGH_ROW = 66, LOW_ROW = 54, ROW_GAP = 8;
constexpr float PRICE_SHIFT = -44;   // makes room for the wildcards

void ShowCardDetails(const Ptr<CardDef>& card, ShowCardOptions options) {
    KivUI::Show<PopupCardDetails>(PopupCardDetailsRequest{.card = PlayerManager::cards.GetInst(card->id),
                                                          .cardDef = card,
                                                          .onLevelUpClose = std::move(options.onLevelUpClose),
                                                          .hideUpgradeButton = options.hideUpgradeButton});
}

void PopupCardDetails::OnCreated() {
    instance = this;
    UpgradeButtonFG_KivButton->clickCallback = [this] { OnUpgradeClick(); };
    UseButtonFG_KivButton->clickCallback = [this] { OnUseClick(); };
}

void PopupCardDetails::SetContent(const UIContent& content) {
    request = content.As<PopupCardDetailsRequest>();
    levelUpOnClose = inServerRequest = false;
}

void PopupCardDetails::Init() {
    PopupWindow::Init();
    const auto card = request->card ? request->card->Def() : request->cardDef;
    levelUp = {.card = card,
               .currentLevel = request->card ? request->card->level : 1,
               .onClose = request->onLevelUpClose};
    _roster = CmpUnitRosterPortrait::Spawn(rosterDock_Transform);
    _roster->SetContent(card, request->card, {.useDimIfUnOwned = false});
    _roster->NotClickable();
    _roster->SetDepthOffset(4);
    ShowTexts(*card);

    const bool offersUpgrade = OfferUpgrade(*card);
    ShowValues(*card, offersUpgrade);
    ShowCloseButton(true);
    SetActiveTo(UpgradeButton_Transform, offersUpgrade);
    SetActiveTo(maxLevelLabel_Transform, PlayerManager::GetCardInfo(*card, true).isMaxed);
    SetActiveTo(UseButtonFG_KivButton, request->showUseButton);
    ButtonGrid_Grid->Reposition();
    if (offersUpgrade) ScreenOverlay::instance->ForceSnapLevelAndProgress();
}

void PopupCardDetails::ShowTexts(const CardDef& card) {
    const Color rarity = GameDefinition().GetRarityColor(card.rarity);
    unitNameLabel_Label->SetText(card.Name());
    descriptionLabel_Label->SetText(card.Desc());
    rarityTypeLabel_Label->SetText(KivUITools::Colorize(LocalizedName(card.rarity), rarity) + " - " +
                                   LocalizedName(card.cardType));
    Rays_TextureWidget->SetColor({rarity.r, rarity.g, rarity.b, 0.6f});
    const auto arena = card.GetArenaUnlockDef();
    const int tier = arena ? arena->tierNumber : 0;
    const char* found = card.IsLocked(UtcNow()) ? "ui_common_seasons"
                        : tier == 0             ? "training_arena_tier_number"
                                                : "tier_number";
    foundTypeLabel_Label->SetText(Replaced(KivLoc::GetText(found), "{NUMBER}", std::to_string(tier)));
    SetActiveTo(familyLabel_Transform, card.archetype != eCardArchetype::None);
    if (card.archetype == eCardArchetype::None) return;
    familyTypeLabel_Label->SetText(LocalizedName(card.archetype));
    familyIcon_Sprite->SetSprite(GetIcon(card.archetype));
}

bool PopupCardDetails::OfferUpgrade(const CardDef& card) {
    const CardInfo info = PlayerManager::GetCardInfo(card, true);
    if (request->hideUpgradeButton || !request->card || !info.canUpgrade ||
        card.cardType == eCardType::Engine)
        return false;
    const auto step = PlayerManager::GetNextLevel(info.level, card.rarity),
               next = PlayerManager::GetNextLevel(info.level + 1, card.rarity);
    cost = step->cost;
    levelUp.currentCardCount = info.curLvProgress;
    levelUp.maxCardCount = step->amount;
    levelUp.finalCardCount = info.curLvProgress - step->amount;
    levelUp.nextCardCount = next ? next->amount : 0;
    levelUp.maxed = !next;
    levelUp.wildcardsUsed = std::max(step->amount - request->card->progress, 0);
    levelUp.finalLevel = info.level + 1;
    levelUp.xpAmountToSpawn = step->xp;

    XPAmount_Label->SetText("+" + ToCommaString(step->xp));
    UpgradeButtonAmountLabel_Label->SetText(ToCommaString(cost));
    WCAmountLabel_Label->SetText("+" + ToCommaString(levelUp.wildcardsUsed));
    WCIcon_Sprite->SetSprite(GetWildcardIcon(card.rarity));
    SetActiveTo(WCIcon_Sprite, levelUp.wildcardsUsed > 0);
    SetLocalX(Price_Transform, levelUp.wildcardsUsed > 0 ? PRICE_SHIFT : 0);
    return true;
}

void PopupCardDetails::ShowValues(const CardDef& card, bool withGains) {
    const auto values = CardValues::Of(card, levelUp.currentLevel, withGains);
    const int height = values.rows.size() > HIGH_ROWS ? LOW_ROW : HIGH_ROW;
    for (const auto& row : values.rows) {
        attributes.push_back(CmpUnitAttributeDisplay::Spawn(attributeGrid_Grid->transform));
        attributes.back()->SetContent(row);
        attributes.back()->SetHeight(height);
    }
    attributeGrid_Grid->cellHeight = float(height + ROW_GAP);
    attributeGrid_Grid->Reposition();
    levelUp.statsIncreased = values.increases;
}

bool PopupCardDetails::CanCloseWithEscape() {
    return !TutorialManager::InAnyTutorial() && PopupWindow::CanCloseWithEscape();
}

Routine PopupCardDetails::TransInCR() {
    co_yield PopupWindow::TransInCR();
    if (!IsActive(maxLevelLabel_Transform)) co_return;
    FullFlash(maxLevelLabel_Transform);
    for (const auto& star : {StarLeft_Transform, StarRight_Transform})
        CmpParticleEffect::Spawn(GameDefinition().starSparkles, Vec2(star->Position()));
}

void PopupCardDetails::OnUpgradeClick() {
    if (!_roster || inServerRequest) return;
    const Ref<PopupCardDetails> self = this;
    if (!PlayerManager::CanAffordSoftCurrencyCost(cost))
        return GAME::ShowNotEnoughSoftCurrency(cost, [self] {
            if (self) self->OnUpgradeClick();
        });
    ScreenOverlay::instance->canUpdateLevelFill = false;   // until the experience has flown there
    ShowCloseButton(false);
    SetActiveTo(UpgradeButton_Transform, false);
    SafeInvoke(request->onUpgradeClick);
    inServerRequest = true;
    _roster->UpgradeClick(
        [self, levelBefore = PlayerManager::playerData->level](const UpgradeCardResponse& answer) {
            if (!self) return;
            self->levelUp.gainsPlayerLevel = answer.newLevel > levelBefore;
            self->OnUpgradeAnswer(answer.success);
        },
        [self] {
            if (self) self->OnUpgradeAnswer(false);
        });
}

void PopupCardDetails::OnUpgradeAnswer(bool success) {
    inServerRequest = false;
    levelUpOnClose = success && !IsClosed();
    ScreenOverlay::instance->RefreshWildcards();
    if (levelUpOnClose) return Close();
    ShowCloseButton(true);
    ScreenOverlay::instance->canUpdateLevelFill = true;
}

void PopupCardDetails::OnUseClick() {
    if (inServerRequest) return;
    Close();
    SafeInvoke(request->onUseCallback);
}

void PopupCardDetails::RestoreOverlay() {
    if (levelUpOnClose)
        ScreenLevelUp::inLevelUpSequence = true;   // already now: the page below must not take the overlay
    else
        PopupWindow::RestoreOverlay();
}

void PopupCardDetails::Cleanup() {
    KivCmp::CleanupKivCmpList(attributes);
    if (_roster) std::exchange(_roster, {})->Destroy();
    PopupWindow::Cleanup();
}

void PopupCardDetails::OnClosed() {
    if (!std::exchange(levelUpOnClose, false)) return;
    ScreenMain::instance->FadeOutDim();
    SafeInvoke(request->onLevelUpStart);
    KivUI::Show<ScreenLevelUp>(std::move(levelUp));
}
