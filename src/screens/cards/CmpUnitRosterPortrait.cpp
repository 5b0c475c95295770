/*
 * Shows a card of the collection and turns taps on it into callbacks, popups and sounds.
 * SetContent stores the card, the player's record and the options, and ends in SetSelected, which
 * settles outline, buttons and greying from that state. SetUpgradeButton belongs after SetContent,
 * which clears its callbacks, and before SetSelected, which checks whether the upgrade button is
 * up. Selection sets just the target height; Tick, called by the owner, moves the body there.
 */
#include "screens/cards/CmpUnitRosterPortrait.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/cards/CmpUnitProgressBar.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/rewards/SceneProp.hpp"
#include "ui/Colors.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/WidgetExtensions.hpp"

KV_RECORD(CmpUnitRosterPortrait, KivCmp, Card_CardPicture, Card_KivButton, InfoButton_KivButton,
          UseButton_KivButton, CancelButton_KivButton, upgradeButton_KivButton, Body_Transform,
          UnitProgressDock_Transform, ManaCostDock_Transform, LevelDarken_Transform,
          selectedOutline_Transform, InUseLabel_Transform, NewContainer_Transform, ArchTypeSprite_Sprite,
          ManaLabel_Label, LevelValue_Label)

constexpr float SELECTION_Y_NUDGE = 40, SELECTION_SMOOTHING_TIME = 0.3f;
constexpr int BAR_DEPTH = 4, FOUND_IN_DEPTH = 99999;

Ref<CmpUnitRosterPortrait> CmpUnitRosterPortrait::Spawn(const Ref<Transform>& parent) {
    const auto portrait = ObjFromPrefab<CmpUnitRosterPortrait>(parent);
    Reset(portrait->transform);
    ResetPosition(portrait->Body_Transform);
    // Needs the progress bar that OnFirstSpawn makes, because the override hands the offset on to
    // it.
    portrait->SetDepthOffset(0);
    return portrait;
}

void CmpUnitRosterPortrait::OnFirstSpawn() {
    unitProgress = CmpUnitProgressBar::Spawn(UnitProgressDock_Transform);
    Card_KivButton->clickCallback = [this] { Clicked(); };
    InfoButton_KivButton->clickCallback = [this] { InfoClick(); };
    UseButton_KivButton->clickCallback = [this] { UseClick(); };
    CancelButton_KivButton->clickCallback = [this] { CancelClicked(); };
    upgradeButton_KivButton->clickCallback = [this] { ClickedUpgradeButton(); };
}

void CmpUnitRosterPortrait::SetDepthOffset(int offset) {
    KivCmp::SetDepthOffset(offset);
    // The bar stays 4 above the portrait: an offset of 10 puts it at 14.
    unitProgress->SetDepthOffset(offset + BAR_DEPTH);
}

void CmpUnitRosterPortrait::SetContent(const Ptr<CardDef>& card, const Ptr<CardInst>& owned, Options given) {
    cardDef = card;
    cardInst = owned;
    options = std::move(given);
    // Callbacks given for an earlier card must not fire for this one.
    onClick = onLevelUpFinished = nullptr;
    // Until SetUpgradeButton offers it again, a selected card shows its info button instead.
    SetActiveTo(upgradeButton_KivButton, false);
    Card_KivButton->EnableButton(bool(options.clickCallback));
    // Set for a card the player lacks, since Clicked plays the locked sound for it itself.
    Card_KivButton->playSoundDirectFromCode = !owned;

    Card_CardPicture->Show(card);
    // Kept in a member because FadeToCurrentColor later fades towards it.
    currentOwnedColor = owned || !options.useDimIfUnOwned ? Colors::NORMAL_COLOR : Colors::DISABLED_COLOR;
    Card_CardPicture->picture->SetColor(currentOwnedColor);
    ManaLabel_Label->SetNumber(card->manaCost);
    SetActiveTo(ManaCostDock_Transform, owned && !card->IsHeroCard() && card->cardType != eCardType::Engine);
    ArchTypeSprite_Sprite->SetSprite(card->archetype == eCardArchetype::None ? "" : GetIcon(card->archetype));
    SetActiveTo(NewContainer_Transform,
                options.showNew && PlayerManager::persistentDeviceData->IsCardNew(card->id));
    SetActiveTo(LevelDarken_Transform, bool(owned));
    SetActiveTo(UnitProgressDock_Transform, bool(owned));

    // The numbers come from the player's collection by card id, not from the owned argument, which
    // decides whether the bar is seen and an upgrade can be ready.
    auto count = CmpUnitProgressBar::ContentFor(*card);
    // 7 copies and 3 wildcards against 10 needed make it ready. A maxed card is never ready,
    // however many copies it has.
    upgradeReady = owned && !count.maxed && count.progress >= count.reqProgress;
    // The level stands on the plate, not on the bar.
    LevelValue_Label->SetText(App::GetLevelText(std::exchange(count.level, 0)));
    unitProgress->SetContent(count);
    SetSelected(false);
}

void CmpUnitRosterPortrait::SetSelected(bool value) {
    selected = value;
    // Without a validation callback, or for a card the player lacks, this stays true, so such a
    // card is neither greyed nor marked as in use.
    valid = !options.validationSelection || !cardInst || options.validationSelection(cardDef->id);
    const bool hasButtons = selected && !options.noButtons;
    SetActiveTo(selectedOutline_Transform, selected);
    // Any call puts Cancel away, even one that keeps the selection; UseClick alone brings it up.
    SetActiveTo(CancelButton_KivButton, false);
    SetActiveTo(InfoButton_KivButton, hasButtons && !IsActive(upgradeButton_KivButton));
    SetActiveTo(UseButton_KivButton, hasButtons && valid);
    SetActiveTo(InUseLabel_Transform, !valid);
    WidgetEffects::UseGreyScale(Ref<Widget>(Card_CardPicture->picture), !valid);
}

void CmpUnitRosterPortrait::Tick(float) {
    // A selected body heads for 40 and a deselected one back to 0. Once it is there, nothing is
    // written; nudgeUpV is a member so that the smoothing has its state from tick to tick.
    const float y = Body_Transform->LocalPosition().y, target = selected ? SELECTION_Y_NUDGE : 0;
    if (y != target)
        SetLocalY(Body_Transform, WidgetExtensions::SmoothTo(y, target, nudgeUpV, SELECTION_SMOOTHING_TIME));
}

void CmpUnitRosterPortrait::SetUpgradeButton(std::function<void()> onLevelupCallback,
                                             std::function<void()> clicked) {
    // The upgrade must have been found ready by SetContent, and currentDisplayUnits must not be
    // empty. Otherwise the button is hidden and both callbacks are dropped.
    const bool offered = upgradeReady && !ScreenMain::currentDisplayUnits.empty();
    SetActiveTo(upgradeButton_KivButton, offered);
    if (!offered) return;
    onLevelUpFinished = std::move(onLevelupCallback);
    onClick = std::move(clicked);
}

void CmpUnitRosterPortrait::NotClickable() {
    // Remembered in the options, so that a later SetSelected does not bring Info and Use back. The
    // next SetContent replaces the options and thereby lifts this.
    options.noButtons = true;
    SetActiveTo(InfoButton_KivButton, false);
    SetActiveTo(UseButton_KivButton, false);
    Card_KivButton->EnableButton(false);
}

void CmpUnitRosterPortrait::RunEffect() {
    FlashAll(transform);
    KivCR::Pop(Body_Transform, 0.2f, 0.2f);
}

RoutineHandle CmpUnitRosterPortrait::FadeToCurrentColor(float time) {
    // Picture and colour are captured by value, so a SetContent during the fade does not change
    // its target. It starts from white whatever the picture's colour is at that moment.
    const auto show = [picture = Card_CardPicture->picture, to = currentOwnedColor](float share) {
        if (picture) picture->SetColor(Lerp(Color::WHITE, to, share));
    };
    return GAME::RunCR(KivCR::FloatCounter(show, 0, 1, time, KivUI::curves().slowToFast));
}

void CmpUnitRosterPortrait::UpgradeClick(std::function<void(const UpgradeCardResponse&)> completion,
                                         std::function<void()> otherwise) {
    // Dereferences the player's record, so call this only for an owned card.
    PlayerDataMediator::UpgradeCard(*cardInst, std::move(completion), std::move(otherwise));
}

void CmpUnitRosterPortrait::Clicked() {
    // An owned card reports its id and is done; the lines below tell where to find one that the
    // player lacks.
    if (cardInst) return SafeInvoke(options.clickCallback, cardDef->id);
    KivAudio::PlaySound(eSoundFXType::UIUnitLocked);
    ScreenOverlay::instance->ShowScrollingText(cardDef->GetFoundInString(), transform->Position(),
                                               {.parent = transform, .depth = FOUND_IN_DEPTH});
}

void CmpUnitRosterPortrait::InfoClick() {
    ClearNewFlag();
    ShowCardDetails(cardDef, {.hideUpgradeButton = false});
}

void CmpUnitRosterPortrait::UseClick() {
    if (!valid) return;
    ClearNewFlag();
    // The callback goes first: if it calls SetSelected, that hides Cancel and may show Use, and
    // the two lines after it still have the last word.
    SafeInvoke(options.useCallback, cardDef->id);
    SetActiveTo(UseButton_KivButton, false);
    SetActiveTo(CancelButton_KivButton, true);
}

void CmpUnitRosterPortrait::CancelClicked() {
    // Cancelling counts as another tap on the card, so the owner hears of it through
    // clickCallback.
    Clicked();
    SetActiveTo(CancelButton_KivButton, false);
    KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
}

void CmpUnitRosterPortrait::ClickedUpgradeButton() {
    ClearNewFlag();
    SafeInvoke(onClick);
    SetActiveTo(CancelButton_KivButton, false);
    // onLevelUpFinished is copied, not moved, so that it is still there for a further click.
    ShowCardDetails(cardDef, {.hideUpgradeButton = false, .onLevelUpClose = onLevelUpFinished});
}

void CmpUnitRosterPortrait::ClearNewFlag() {
    // A card the player lacks keeps its new flag.
    if (!cardInst) return;
    PlayerManager::persistentDeviceData->ClearNewCard(cardDef->id);
    SetActiveTo(NewContainer_Transform, false);
}
