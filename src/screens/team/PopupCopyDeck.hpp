/*
 * Declares a popup that receives another player's team and name as its content and keeps portraits
 * for both decks, a page marker per team and the index of the deck selected among them.
 */
#pragma once
#include "ui/popups/PopupWindow.hpp"

// Forward declarations are enough here, because the members hold these types only through Ref.
// Code that reaches into them must include their own headers.
class CmpPageNumber;
class CmpUnitPortrait;
class Grid;
class KivButton;
class Label;
class Sprite;
class UIContent;
struct TeamInst;

struct PopupCopyDeckContent {
    Ptr<TeamInst> teamInst;
    std::string playerName;
    bool fromLink = false;
};

// Another player's deck above one of the player's own, which takes over the cards that the player has.
class PopupCopyDeck : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Cleanup() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    void SetPlayerTeamSelection(int selection);
    bool Transfers(size_t place) const;
    void CopyDeckClicked();
    Routine TransferCR();

    Ref<KivButton> CopyButton_KivButton;
    Ref<Sprite> CopyButton_Sprite;
    Ref<Transform> CannotCopyContainer_Transform, CanCopyContainer_Transform;
    Ref<Grid> DeckGrid_Grid, CardGrid_Grid, TheirCardGrid_Grid;
    Ref<Label> TheirDeckLabel_Label;

    Ptr<PopupCopyDeckContent> _content;
    std::vector<Ref<CmpUnitPortrait>> _ourPortraits, _theirPortraits;   // the hero first
    std::vector<Ref<CmpPageNumber>> _teams;
    int _deckSelected = 0;
    // Both start false, so nothing counts as copyable or copied until the code says so.
    bool _canCopy = false, _deckCopied = false;
};
