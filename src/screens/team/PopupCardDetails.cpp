/*
 * Shows one card with its texts and values, and carries an upgrade from the click to the level-up
 * screen. SetContent keeps the request, and Init fills the popup and prepares levelUp, the content
 * for the screen that may follow. A click sends the upgrade through the portrait; if it succeeds,
 * the popup closes and TransOutCR opens ScreenLevelUp with levelUp, and if it fails, the offer
 * comes back. Meanwhile canUpdateLevelFill on the shared overlay holds the experience bar still,
 * and each way out of the popup has to see that it is released.
 */
#include "screens/team/PopupCardDetails.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/UnitEnums.hpp"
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
#include "screens/social/FriendMessages.hpp"
#include "screens/team/CardValues.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUITools.hpp"
#include "ui/UIContent.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include "ui/popups/PopupWindow.hpp"

KV_RECORD(PopupCardDetailsRequest, void, card, cardDef, hideUpgradeButton, showUseButton)
KV_RECORD(PopupCardDetails, PopupWindow, UpgradeButtonFG_KivButton, WCUpgradeButtonFG_KivButton,
          UseButtonFG_KivButton, unitNameLabel_Label, descriptionLabel_Label, rarityTypeLabel_Label,
          foundTypeLabel_Label, familyTypeLabel_Label, XPAmount_Label, UpgradeButtonAmountLabel_Label,
          WCUpgradeButtonAmountLabel_Label, WCUpgradeButtonWCAmountLabel_Label, rosterDock_Transform,
          familyLabel_Transform, foundLabel_Transform, maxLevelLabel_Transform, UpgradeButton_Transform,
          WildcardUpgradeButton_Transform, XPContainer_Transform, StarLeft_Transform, StarRight_Transform,
          WCUpgradeButtonWCIcon_Sprite, familyIcon_Sprite, Paper_Sprite, Rays_TextureWidget,
          attributeGrid_Grid, ButtonGrid_Grid)

// The values fill their room, in two columns. What a few of them leave goes to the description.
constexpr int VALUES_ROOM = 372, MOST_ROW_PITCH = 93, ROW_GAP = 8;
constexpr int PAPER_HEIGHT = 84, PAPER_MARGIN = 20, PAPER_TOP = 244, PAPER_GAP = 12;
constexpr float DESCRIPTION_SIZE = 22, LARGE_DESCRIPTION_SIZE = 30;
constexpr int PORTRAIT_DEPTH = 4;
constexpr float FOUND_X = -265;   // beside the family, which castles lack

// The card must not be null. The player's own copy may be missing, which is why the definition is
// passed beside it.
void ShowCardDetails(const Ptr<CardDef>& card, ShowCardOptions options) {
    KivUI::Show<PopupCardDetails>(PopupCardDetailsRequest{.sceneProp = SceneProp::FindPropByCardId(card->id),
                                                          .card = PlayerManager::cards.GetInst(card->id),
                                                          .cardDef = card,
                                                          .onLevelUpClose = std::move(options.onLevelUpClose),
                                                          .hideUpgradeButton = options.hideUpgradeButton});
}

// Depends on wildcardsUsed, which OfferUpgrade sets, so the answer holds only once an offer has
// been made.
Ref<KivButton> PopupCardDetails::OfferedUpgradeButton() const {
    return levelUp.wildcardsUsed > 0 ? WCUpgradeButtonFG_KivButton : UpgradeButtonFG_KivButton;
}

void PopupCardDetails::OnCreated() {
    instance = this;
    // Both buttons share one handler, as the price and the wildcards are already settled in cost
    // and levelUp.
    UpgradeButtonFG_KivButton->clickCallback =
        WCUpgradeButtonFG_KivButton->clickCallback = [this] { OnUpgradeClick(); };
    UseButtonFG_KivButton->clickCallback = [this] { OnUseClick(); };
}

void PopupCardDetails::SetContent(const UIContent& content) {
    request = content.As<PopupCardDetailsRequest>();
    levelUpOnClose = false;
}

void PopupCardDetails::Init() {
    PopupWindow::Init();
    // The definition in the request is used only when the player lacks the card, so one of the two
    // must be there.
    const auto card = request->card ? request->card->Def() : request->cardDef;
    // Built anew before the rest, because ShowValues reads currentLevel from it and OfferUpgrade
    // fills in the counts. A card the player lacks is shown at level 1, and a hero card gets no
    // prop to focus on.
    levelUp = {.propToFocusOn = card->IsHeroCard() ? Ref<SceneProp>() : request->sceneProp,
               .cardInst = request->card,
               .cheerAnimSequence = {eRiridArivationType::Victory, eRiridArivationType::Attack},
               .currentLevel = request->card ? request->card->level : 1,
               .onClose = request->onLevelUpClose};
    ShowPortrait(card);
    ShowTexts(*card);
    ShowCloseButton(true);
    // Everything is hidden first, since OfferUpgrade only turns on the parts it needs.
    HideUpgradeButtons();

    bool showingUpgrade = false;
    SetActiveTo(maxLevelLabel_Transform, false);
    if (request->card) {
        const CardInfo_t info = PlayerManager::GetCardInfo(*card, true);
        SetActiveTo(maxLevelLabel_Transform, info.isMaxed);
        showingUpgrade = OfferUpgrade(*card, info);
    }
    // Comes after the offer, because gains are shown only beside an upgrade that can be had.
    ShowValues(*card, showingUpgrade);
    SetActiveTo(UseButtonFG_KivButton, request->showUseButton);
    ButtonGrid_Grid->Reposition();
    // Read after Reposition, which may move the button, so that the experience stands in line with
    // it.
    SetX(XPContainer_Transform, OfferedUpgradeButton()->transform->Position().x);

    // The level-up screen begins with a bar that is up to date.
    if (PlayerManager::playerData && ScreenOverlay::instance &&
        (showingUpgrade || ScreenOverlay::instance->ShownXP() != float(PlayerManager::XP())))
        ScreenOverlay::instance->ForceSnapLevelAndProgress();
}

// The portrait is more than a picture: OnUpgradeClick sends the upgrade through it.
void PopupCardDetails::ShowPortrait(const Ptr<CardDef>& card) {
    _roster = CmpUnitRosterPortrait::Spawn(rosterDock_Transform);
    _roster->SetContent(card, request->card, {.useDimIfUnOwned = false});
    _roster->NotClickable();
    _roster->SetDepthOffset(PORTRAIT_DEPTH);
    SetActiveTo(FindChildRecursive(_roster->transform, "ManaCostDock"),
                card->IsTroopCard() || card->IsSpellCard());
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
    // A locked card gets the seasons text whatever its arena. Otherwise a card without an arena
    // counts as tier 0 and gets the training text, while an arena with tierNumber 3 gives the tier
    // text with a 3 in it.
    const char* found = card.IsLocked(UtcNow()) ? "ui_common_seasons"
                        : tier == 0             ? "training_arena_tier_number"
                                                : "tier_number";
    foundTypeLabel_Label->SetText(TextWith(found, "{NUMBER}", std::to_string(tier)));
    const bool hasFamily = card.archetype != eCardArchetype::None;
    SetActiveTo(familyLabel_Transform, hasFamily);
    // Without a family to stand beside, the label moves under the portrait's x.
    SetLocalX(foundLabel_Transform, hasFamily ? FOUND_X : rosterDock_Transform->LocalPosition().x);
    // The family's text and icon keep their old content here, which does no harm while their
    // parent is hidden.
    if (!hasFamily) return;
    familyTypeLabel_Label->SetText(LocalizedName(card.archetype));
    familyIcon_Sprite->SetSprite(GetIcon(card.archetype));
}

// No opener offers a castle's upgrade, and no screen could celebrate it.
bool PopupCardDetails::OfferUpgrade(const CardDef& card, const CardInfo_t& info) {
    if (request->hideUpgradeButton || !info.canUpgrade || card.cardType == eCardType::Engine) return false;
    // step is what leaving the current level takes, and next is what the level after it will take;
    // no next means that this upgrade reaches the top. step is read untested, so canUpgrade must
    // imply that there is one.
    const auto step = PlayerManager::GetNextLevel(info.level, card.rarity),
               next = PlayerManager::GetNextLevel(info.level + 1, card.rarity);
    cost = step->cost;
    levelUp.currentCardCount = info.curLvProgress;
    levelUp.maxCardCount = step->amount;
    levelUp.finalCardCount = info.curLvProgress - step->amount;
    levelUp.nextCardCount = next ? next->amount : 0;
    levelUp.maxed = !next;
    // Wildcards make up for missing cards: a step of 50 with a progress of 30 uses 20, and with 60
    // it uses none. The request must hold the player's card, which is so for both callers.
    levelUp.wildcardsUsed = std::max(step->amount - request->card->progress, 0);
    levelUp.finalLevel = info.level + 1;
    levelUp.xpAmountToSpawn = step->xp;

    XPAmount_Label->SetText("+" + ToCommaString(step->xp));
    UpgradeButtonAmountLabel_Label->SetText(ToCommaString(cost));
    WCUpgradeButtonAmountLabel_Label->SetText(ToCommaString(cost));
    WCUpgradeButtonWCAmountLabel_Label->SetText("+" + ToCommaString(levelUp.wildcardsUsed));
    WCUpgradeButtonWCIcon_Sprite->SetSprite(GetWildcardIcon(card.rarity));
    SetActiveTo(levelUp.wildcardsUsed > 0 ? WildcardUpgradeButton_Transform : UpgradeButton_Transform, true);
    SetActiveTo(XPContainer_Transform, true);
    return true;
}

void PopupCardDetails::HideUpgradeButtons() {
    for (const auto& part : {UpgradeButton_Transform, WildcardUpgradeButton_Transform, XPContainer_Transform})
        SetActiveTo(part, false);
}

// Two values share a line, and an odd one takes a line of its own. Ten rows make 5 lines with a
// pitch of 372 / 5 = 74, each 66 high, and leave a paper of 84 + 372 - 370 = 86. Five rows make 3
// lines at the largest pitch, 93, and the paper grows to 177, which is enough for the large font.
// With no rows, max keeps the division from being by zero.
void PopupCardDetails::ShowValues(const CardDef& card, bool withGains) {
    const auto values = CardValues::Of(card, levelUp.currentLevel, withGains);
    const int lines = int(values.rows.size() + 1) / 2;
    const int pitch = std::min(VALUES_ROOM / std::max(lines, 1), MOST_ROW_PITCH), height = pitch - ROW_GAP;
    const int paper = PAPER_HEIGHT + VALUES_ROOM - lines * pitch;
    Paper_Sprite->SetSize(Paper_Sprite->Width(), paper);
    // The paper hangs from a fixed top edge and is placed by its middle, so a paper of 86 lies at
    // 244 - 43 = 201.
    SetLocalY(Paper_Sprite->transform, PAPER_TOP - float(paper) / 2);
    descriptionLabel_Label->SetSize(descriptionLabel_Label->Width(), paper - PAPER_MARGIN);
    descriptionLabel_Label->SetFontSize(paper < 2 * PAPER_HEIGHT ? DESCRIPTION_SIZE : LARGE_DESCRIPTION_SIZE);
    SetLocalY(attributeGrid_Grid->transform, float(PAPER_TOP - paper - PAPER_GAP - height / 2));

    for (const auto& row : values.rows) {
        attributes.push_back(CmpUnitAttributeDisplay::Spawn(attributeGrid_Grid->transform));
        attributes.back()->SetContent(row);
        attributes.back()->SetHeight(height);
    }
    attributeGrid_Grid->cellHeight = float(pitch);
    attributeGrid_Grid->Reposition();
    // Kept for the level-up screen, which receives levelUp when the popup closes.
    levelUp.statsIncreased = values.increases;
}

bool PopupCardDetails::CanCloseWithEscape() {
    return !TutorialManager::InAnyTutorial() && PopupWindow::CanCloseWithEscape();
}

Routine PopupCardDetails::TransInCR() {
    co_yield PopupWindow::TransInCR();
    // Init activates this label only for a maxed card, so its state serves as the flag. The
    // sparkles wait for the transition because they take the stars' positions at the time they
    // spawn.
    if (!IsActive(maxLevelLabel_Transform)) co_return;
    FlashAll(maxLevelLabel_Transform);
    for (const auto& star : {StarLeft_Transform, StarRight_Transform})
        CmpParticleEffect::Spawn(GameDefinition().starSparkles, Vec2(star->Position()));
}

void PopupCardDetails::OnUpgradeClick() {
    // There is no portrait after Cleanup, and a second click during a request must not send
    // another.
    if (!_roster || inServerRequest) return;
    const Ref<PopupCardDetails> self = this;
    if (!PlayerManager::CanAffordSoftCurrencyCost(cost))
        return GAME::ShowNotEnoughSoftCurrency(cost, [self] {
            if (self) self->OnUpgradeClick();
        });
    ScreenOverlay::instance->canUpdateLevelFill = false;   // until the experience has flown there
    ShowCloseButton(false);
    HideUpgradeButtons();
    SafeInvoke(request->onUpgradeClick);
    SetWaiting(true);
    // An answer without success and no answer at all both end in OnUpgradeAnswer(false).
    _roster->UpgradeClick(
        [self](const UpgradeCardResponse& answer) {
            if (self) self->OnUpgradeAnswer(answer.success);
        },
        [self] {
            if (self) self->OnUpgradeAnswer(false);
        });
}

void PopupCardDetails::OnUpgradeAnswer(bool success) {
    SetWaiting(false);
    // Must be set before Close, as RestoreOverlay and TransOutCR read it. A popup that closed
    // during the request does not open the level-up, even if the upgrade succeeded.
    levelUpOnClose = success && !IsClosed();
    ScreenOverlay::instance->RefreshWildcards();
    if (levelUpOnClose) return Close();
    ShowCloseButton(true);
    // No level-up follows from here, so the bar may move again.
    ScreenOverlay::instance->canUpdateLevelFill = true;
    if (success || IsClosed()) return;
    // Only a failure with the popup still open gets this far. The click hid the buttons, so the
    // offer is worked out again from the card's present state.
    const auto card = request->card->Def();
    OfferUpgrade(*card, PlayerManager::GetCardInfo(*card, true));
    KivUI::Show<PopupDialogue>(ErrorMessage("ui_social_no_answer"));
}

void PopupCardDetails::OnUseClick() {
    if (inServerRequest) return;
    ShowCloseButton(false);
    HideUpgradeButtons();
    Close();
    SafeInvoke(request->onUseCallback);
}

void PopupCardDetails::RestoreOverlay() {
    // When a level-up follows, the overlay is left as it is for that screen.
    if (!levelUpOnClose) PopupWindow::RestoreOverlay();
}

// The level-up opens before the popup has gone, or the page below would take the overlay for a moment.
Routine PopupCardDetails::TransOutCR() {
    co_yield PopupWindow::TransOutCR();
    if (levelUpOnClose) ShowLevelUpScreen();
}

void PopupCardDetails::Cleanup() {
    // Something else may have taken the screen before the level-up, which would let the bar go on.
    if (ScreenOverlay::instance && !KivUI::IsShowingUI<ScreenLevelUp>())
        ScreenOverlay::instance->canUpdateLevelFill = true;
    KivCmp::CleanupKivCmpList(attributes);
    // _roster is emptied before the portrait is destroyed, so a late click or a second Cleanup
    // finds nothing to use.
    if (_roster) std::exchange(_roster, {})->Destroy();
}

// Moves levelUp away, so it can run only once for each Init. onLevelUpStart is called before the
// new screen opens.
void PopupCardDetails::ShowLevelUpScreen() {
    ScreenMain::ShowNavButtons(false);
    ScreenMain::instance->FadeOutDim();
    SafeInvoke(request->onLevelUpStart);
    KivUI::Show<ScreenLevelUp>(std::move(levelUp));
}
