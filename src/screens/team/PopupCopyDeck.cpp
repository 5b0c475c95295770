/*
 * Lets the player copy another player's deck over one of their own and shows beforehand which
 * cards would change. SetContent spawns the portraits and deck numbers once, and
 * SetPlayerTeamSelection refills them for each deck that is picked. The portraits then serve as
 * the state: Transfers reads them both to decide whether copying is possible and to choose the
 * cards that fly over afterwards. A click asks for the copy, the answer closes the popup, and
 * TransOutCR plays the transfer if the copy succeeded.
 */
#include "screens/team/PopupCopyDeck.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/CollectionRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/ClickShield.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/cards/CmpUnitPortrait.hpp"
#include "screens/social/PopupPlayerProfile.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/UIContent.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/popups/PopupWindow.hpp"
#include "ui/widgets/CmpPageNumber.hpp"

KV_RECORD(PopupCopyDeckContent, void, teamInst, playerName, fromLink)
KV_RECORD(PopupCopyDeck, PopupWindow, CopyButton_KivButton, CopyButton_Sprite, CannotCopyContainer_Transform,
          CanCopyContainer_Transform, DeckGrid_Grid, CardGrid_Grid, TheirCardGrid_Grid, TheirDeckLabel_Label)

constexpr float POP_INTERVAL = 0.05f, REST_AFTER_TRANSFER = 1;   // seconds

void PopupCopyDeck::OnCreated() {
    CopyButton_KivButton->clickCallback = [this] { CopyDeckClicked(); };
}

void PopupCopyDeck::SetContent(const UIContent& content) {
    _content = content.As<PopupCopyDeckContent>();
    _canCopy = _deckCopied = false;
    // Without a deck nothing is spawned, and _canCopy stays false, so a click on the button only
    // makes a sound.
    if (!_content || !_content->teamInst) return;
    keepsOverlay = !_content->fromLink;
    // One more than DECK_SLOTS, because place 0 is for the card that SetPlayerTeamSelection puts
    // in front of the deck.
    for (int i = 0; i <= PlayerManager::DECK_SLOTS; ++i) {
        _ourPortraits.push_back(CmpUnitPortrait::Spawn(CardGrid_Grid->transform));
        _theirPortraits.push_back(CmpUnitPortrait::Spawn(TheirCardGrid_Grid->transform));
    }
    for (int number = 1; number <= DefManager::globalGameDefs->maxTeams; ++number) {
        _teams.push_back(CmpPageNumber::Spawn(DeckGrid_Grid->transform));
        _teams.back()->SetContent(number, [this](int index) { SetPlayerTeamSelection(index); });
    }
    for (const auto& grid : {DeckGrid_Grid, CardGrid_Grid, TheirCardGrid_Grid}) grid->Reposition();
    TheirDeckLabel_Label->SetText(TextWith("ui_other_deck", "{PLAYER}", _content->playerName));
    // Comes last, since it fills the portraits and marks the numbers made above.
    SetPlayerTeamSelection(PlayerManager::CurrentTeam()->teamIndex);
}

void PopupCopyDeck::Cleanup() {
    KivCmp::CleanupKivCmpList(_ourPortraits);
    KivCmp::CleanupKivCmpList(_theirPortraits);
    KivCmp::CleanupKivCmpList(_teams);
}

void PopupCopyDeck::SetPlayerTeamSelection(int selection) {
    const auto ours = PlayerManager::teams.GetInst(selection);
    // The choice is frozen during a request, so that the transfer shown afterwards matches the
    // deck that was copied.
    if (!ours || inServerRequest) return;
    _deckSelected = selection;
    const TeamInst& theirs = *_content->teamInst;
    // The decks are compared place by place below, so ours is first lined up with theirs; a shared
    // card at another place would otherwise look like a change.
    auto ourDeck = ours->LinedUpWith(theirs), theirDeck = theirs.equippedCardsDefIds;
    ourDeck.insert(ourDeck.begin(), ours->ruvududoCardDefId);
    theirDeck.insert(theirDeck.begin(), theirs.ruvududoCardDefId);
    // Pads a shorter deck with empty slots, so that both can be read with the same index.
    theirDeck.resize(ourDeck.size(), PlayerManager::EMPTY_SLOT);

    _canCopy = false;
    for (size_t i = 0; i < _ourPortraits.size(); ++i) {
        _ourPortraits[i]->SetContent(ourDeck[i], {});
        _theirPortraits[i]->SetContent(
            theirDeck[i],
            {.darkenIfUnowned = true, .useTransferArrow = true, .equipped = ourDeck[i] == theirDeck[i]});
        // Asked after SetContent, because Transfers reads what the portrait now shows. One card
        // that can go over is enough to allow the copy.
        _canCopy |= Transfers(i);
        // The portraits pop one after another: place 4 waits 4 * 0.05 = 0.2 seconds. The portrait
        // may have gone by then, hence the test.
        RoutineHost::DelayedFunction(
            [portrait = _ourPortraits[i]] {
                if (portrait) portrait->FlashAndPop();
            },
            float(i) * POP_INTERVAL);
    }
    // The deck numbered 1 has index 0, so the place in the list is compared with the selection.
    for (size_t i = 0; i < _teams.size(); ++i) _teams[i]->SetSelected(int(i) == selection);
    SetActiveTo(CanCopyContainer_Transform, _canCopy);
    SetActiveTo(CannotCopyContainer_Transform, !_canCopy);
    CopyButton_Sprite->SetSprite(_canCopy ? "Button_Green" : "Button_Disabled");
}

// A card goes over only if the player owns it and does not already have it at that place.
bool PopupCopyDeck::Transfers(size_t place) const {
    return PlayerManager::IsCardOwned(_theirPortraits[place]->cardDefId) && !_theirPortraits[place]->equipped;
}

void PopupCopyDeck::CopyDeckClicked() {
    KivAudio::PlaySound(_canCopy ? eSoundFXType::UI_Click_Positive : eSoundFXType::UI_Click_Negative);
    if (!_canCopy) return;
    AskOnce([&](auto then, auto) { PlayerDataMediator::CopyDeck(_deckSelected, *_content->teamInst, then); },
            [this](bool copied) {
                // The deck page is refreshed only while it is the selected one.
                if (copied && ScreenMain::instance->selected == eMainSelectionType::Team)
                    InnerScreenTeam::instance->PopulateDeck();
                if (!copied) App::TellThatItFailed(PopupPlayerProfile::instance);   // unless a link led here
                // Set before Close, as TransOutCR reads it to decide whether to play the transfer.
                _deckCopied = copied;
                Close();
            });
}

Routine PopupCopyDeck::TransInCR() {
    KivAudio::PlaySound(eSoundFXType::UI_SwipeHorizontal);
    co_yield PopupWindow::TransInCR();
}

Routine PopupCopyDeck::TransOutCR() {
    KivAudio::PlaySound(eSoundFXType::UI_SwipeHorizontal);
    // The exchange clears the flag, so one copy plays one transfer.
    if (std::exchange(_deckCopied, false)) co_yield TransferCR();
    co_yield PopupWindow::TransOutCR();
}

Routine PopupCopyDeck::TransferCR() {
    // Lives until the routine ends, the early return and the final rest included.
    const ClickShield shield;
    for (size_t i = 0; i < _theirPortraits.size(); ++i) {
        // The portraits still show both decks as they were before the copy, so this picks out the
        // cards that changed.
        if (!Transfers(i)) continue;
        const auto theirs = _theirPortraits[i], ours = _ourPortraits[i];
        theirs->Flash();
        theirs->FlashAndPop();
        KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathWhoosh);
        co_yield theirs->PlayTransferAnimationCR();
        // Either portrait may have been cleaned up during the animation.
        if (!theirs || !ours) co_return;
        KivAudio::PlaySound(eSoundFXType::UI_MenuTroopSelect);
        // Marks the card as equipped, after which Transfers no longer counts this place.
        theirs->SetContent(theirs->cardDefId, {.darkenIfUnowned = true, .equipped = true});
        ours->SetContent(theirs->cardDefId, {});
        ours->FlashAndPop();
        CmpParticleEffect::Spawn(GameDefinition().whiteExplosion, Vec2(ours->transform->Position()));
    }
    co_yield Seconds{REST_AFTER_TRANSFER};
}
