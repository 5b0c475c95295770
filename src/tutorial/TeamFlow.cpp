/*
 * Walks the player through lessons on the Team page, from a first card upgrade to a reminder after
 * a loss. The manager's Start functions hand a member routine to Begin, which wraps it in LeadCR
 * and gives it to Start. A lesson then yields its dialogs, taps and waits in order. The steps
 * share isStranded: once it is set, the helpers that read the page directly return at once and
 * reports stop. Four of the six lessons also number their progress for the server, so the count
 * and order of Report calls are part of their behaviour.
 */
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/TutorialRecords.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/CardDef.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/PopupCardDetails.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "tutorial/HubFlow.hpp"
#include "ui/KivButton.hpp"

// Both are in seconds.
constexpr float PAUSE = 0.5f, HERO_LIST_PAUSE = 0.25f;

using enum eSoundFXType;

// The lessons that lead to the Team page.
class TeamFlow : public HubFlow {
public:
    // A is deduced from the step's parameters and from the arguments, so both must agree exactly:
    // a step that takes an int does not compile with an int64_t.
    template <class... A>
    static void Begin(TutorialType type, Routine (TeamFlow::*steps)(A...), A... arguments) {
        const auto flow = std::make_shared<TeamFlow>();
        // The member routine works through a bare pointer to the flow. Handing the shared pointer
        // to Start is what keeps the flow alive until its steps have ended.
        Start(flow, flow->LeadCR(type, ((*flow).*steps)(arguments...)));
    }
    Routine StartCardUpgradeCR(int cardDefId);
    Routine NewCardTutorialCR(int newCardDefId);
    Routine UpgradeHeroTutorialCR(int heroCardDefId);
    Routine SpellInfoTutorialCR(int spellCardDefId);
    Routine StartUpgradeCardOnLossCR(int cardDefId);
    Routine StartSwitchCardReminderOnLossCR();

private:
    // In a lesson that reports, a call is one step of the count even without a text, so two calls
    // in a row are two steps.
    void Report(const char* desc = "");
    Routine TapTeamTabCR() { return TapTabCR(eMainSelectionType::Team); }
    Routine TapChangeHeroCR();
    Routine CenterOnCardCR(int cardDefId);
    Routine WaitForTeamEditCardClick(int cardDefId);
    Routine TapUpgradeCR();
    Routine WaitForUpgradeCR();
};

static Ptr<CardDef> CardOf(int id) { return KivDefinition::LookupDefinition<CardDef>(id); }

// Gives back a function, not a button: the row is looked up anew at each call, and the answer is
// empty while the card has no row.
static std::function<Ref<KivButton>()> ButtonOfRow(int cardDefId,
                                                   Ref<KivButton> UITeam_UnitCardRefs::*button) {
    return [=] {
        const auto row = InnerScreenTeam::instance->GetCardUI(cardDefId);
        return row ? (*row).*button : Ref<KivButton>();
    };
}

// The cheapest, of those the most common.
static int CardToReplace() {
    std::vector<Ptr<CardDef>> deck;
    // Cards without a definition must stay out, because the comparison below reads through each
    // pointer.
    for (const int id : PlayerManager::CurrentTeam()->equippedCardsDefIds)
        if (PlayerManager::IsCardOwned(id) && CardOf(id)) deck.push_back(CardOf(id));
    // The id settles what cost and rarity leave equal, so the order of the deck does not matter.
    // Cards of (cost, rarity) (3, 0), (2, 2) and (2, 1) give the third.
    const auto least = std::ranges::min_element(
        deck, {}, [](auto& card) { return std::tuple(card->manaCost, card->rarity, card->id); });
    // With no owned and defined card in the deck the answer is -1, which the caller passes on to
    // the search for a slot.
    return least == deck.end() ? -1 : (*least)->id;
}

// The counter is a reference into the player's data, so it goes on from one report to the next: at
// 4, this sends 5 and leaves 5 behind. It moves before the request goes out and nothing waits for
// an answer.
template <class Request> static void SendStep(const char* operation, int& counter, const char* desc) {
    const auto request = Ptr<Request>::Make();
    request->step = ++counter;
    // Some request types may have no desc; for those the text is dropped at compile time.
    if constexpr (requires { request->desc; }) request->desc = desc;
    KivApiServer::SendRequest(operation, request, {});
}

// The card must not be null. Only the id of its definition goes into the flow, not the card
// itself.
void TutorialManager::StartCardUpgrade(const Ptr<CardInst>& cardToUpgrade) {
    TeamFlow::Begin(TutorialType::CardUpgrade, &TeamFlow::StartCardUpgradeCR, cardToUpgrade->cardDefId);
}
void TutorialManager::StartNewCardTutorial(int newCardDefId) {
    TeamFlow::Begin(TutorialType::FirstNewCard, &TeamFlow::NewCardTutorialCR, newCardDefId);
}
void TutorialManager::StartUpgradeHeroTutorial(int heroCardDefId) {
    TeamFlow::Begin(TutorialType::UpgradeHero, &TeamFlow::UpgradeHeroTutorialCR, heroCardDefId);
}
void TutorialManager::StartSpellInfoTutorial(int spellCardDefId) {
    if (!InAnyTutorial())
        TeamFlow::Begin(TutorialType::SpellInfo, &TeamFlow::SpellInfoTutorialCR, spellCardDefId);
}
void TutorialManager::StartUpgradeCardOnLoss(const Ptr<CardInst>& cardToUpgrade) {
    if (!InAnyTutorial())
        TeamFlow::Begin(TutorialType::UpgradeCardOnLoss, &TeamFlow::StartUpgradeCardOnLossCR,
                        cardToUpgrade->cardDefId);
}
void TutorialManager::StartSwitchCardReminderOnLoss() {
    if (!InAnyTutorial())
        TeamFlow::Begin(TutorialType::SwitchCardReminderOnLoss, &TeamFlow::StartSwitchCardReminderOnLossCR);
}

// A full run makes seven reports. If the upgrade fails, WaitForUpgradeCR strands the flow and the
// last two are held back: a counter that began at 0 then stops at 5.
Routine TeamFlow::StartCardUpgradeCR(int cardDefId) {
    Report("dialog group 3 shown");
    co_yield TellCR("tutorial_first_chest_3", ArenaMaster_ChestOpen_3);
    Report("dialog group 3 done");
    co_yield TapTeamTabCR();
    Report("tapped on Team tab button in bottom bar");
    co_yield WaitForTeamEditCardClick(cardDefId);
    Report("Clicked on card");
    co_yield TapUpgradeCR();
    Report("tapped upgrade button on unit details popup");
    co_yield WaitForUpgradeCR();
    Report("brute level up sequence done");
    co_yield TellCR("tutorial_first_chest_4", ArenaMaster_ChestOpen_4);
    Report("dialog group 4 done");
}

Routine TeamFlow::NewCardTutorialCR(int newCardDefId) {
    Report("Shown Dialog 1");
    co_yield TellCR("new_card_tutorial_1");
    Report("Closed Dialog 1");
    co_yield TapTeamTabCR();
    Report("Clicked Team Button");
    Report("Shown Dialog 2");
    co_yield TellCR("new_card_tutorial_2");
    Report("Closed Dialog 2");
    co_yield CenterOnCardCR(newCardDefId);
    co_yield Seconds{PAUSE};
    // Kept as a function because it is asked twice, for the tap and again after dialog 3, when the
    // row may be another one.
    const auto useButton = ButtonOfRow(newCardDefId, &UITeam_UnitCardRefs::UseButton);
    co_yield TapCR("the button of the new card", useButton, false);
    Report("Clicked + button, showing Dialog 3");
    co_yield TellCR("new_card_tutorial_3");
    // The code below presses the button itself, without a helper that would check this first.
    if (isStranded) co_return;
    co_yield UntilCalm();
    // The button's code is run from here, once the dialog is over and the hub is calm. Without a
    // row the press is skipped and the lesson goes on.
    if (const auto button = useButton()) button->RunButtonCode();
    Report("Closed Dialog 3");
    // The card to give up is chosen when the button is asked for, so it follows the deck as it is
    // at that moment.
    const auto slotButton = [] {
        const auto slot = InnerScreenTeam::instance->GetUnitSlotUI(CardToReplace());
        return slot ? slot->SlotButton : Ref<KivButton>();
    };
    // A deck with an empty place has taken the card already.
    if (InnerScreenTeam::instance->IsEquipping()) co_yield TapCR("a card to replace", slotButton);
    // Sent even when no slot had to be tapped, so the later steps have the same numbers for both
    // kinds of deck: from 0, this one is step 8.
    Report("Clicked First team slot");
    co_yield Seconds{PAUSE};
    Report("Shown Dialog 4");
    co_yield TellCR("new_card_tutorial_4");
    Report("Closed Dialog 4");
}

// The reports carry no text, so only their number tells them apart. A full run makes eleven, the
// pairs included; dropping one of a pair would renumber all that follow.
Routine TeamFlow::UpgradeHeroTutorialCR(int heroCardDefId) {
    Report();
    co_yield TellCR("upgrade_hero_tutorial_dialog_1");
    Report();
    co_yield TapTeamTabCR();
    Report();
    Report();
    co_yield TapChangeHeroCR();
    Report();
    co_yield CenterOnCardCR(heroCardDefId);
    Report();
    // Goes straight to the row in the list, without first looking for a slot as
    // WaitForTeamEditCardClick does.
    const auto cardButton = ButtonOfRow(heroCardDefId, &UITeam_UnitCardRefs::CardButton);
    co_yield TapCR("the hero's card", cardButton);
    Report();
    Report();
    co_yield TapUpgradeCR();
    Report();
    co_yield WaitForUpgradeCR();
    Report();
    co_yield TellCR("upgrade_hero_tutorial_dialog_2");
    Report();
}

// Numbered like the hero lesson, with eight reports in a full run. It ends with a dialog after the
// card was tapped; nothing is upgraded.
Routine TeamFlow::SpellInfoTutorialCR(int spellCardDefId) {
    Report();
    co_yield TellCR("spell_info_tutorial_dialog_1");
    Report();
    Report();
    co_yield TapTeamTabCR();
    Report();
    Report();
    co_yield WaitForTeamEditCardClick(spellCardDefId);
    Report();
    Report();
    co_yield TellCR("spell_info_tutorial_dialog_2", {}, true);
    Report();
}

Routine TeamFlow::StartUpgradeCardOnLossCR(int cardDefId) {
    co_yield TellCR("tutorial_upgrade_card_on_loss_dialog_1", ArenaMaster_UpgradeCardOnLossDialog_1);
    co_yield TapTeamTabCR();
    // Heroes are reached through a button of their own, so it must be tapped before the card is
    // looked for.
    if (CardOf(cardDefId)->cardType == eCardType::Hero) co_yield TapChangeHeroCR();
    co_yield WaitForTeamEditCardClick(cardDefId);
    co_yield TapUpgradeCR();
    co_yield WaitForUpgradeCR();
    co_yield TellCR("tutorial_upgrade_card_on_loss_dialog_2", ArenaMaster_UpgradeCardOnLossDialog_2);
}

Routine TeamFlow::StartSwitchCardReminderOnLossCR() {
    co_yield TellCR("tutorial_switch_card_on_loss_dialog_1", ArenaMaster_SwitchCardOnLossDialog_1);
    co_yield TapTeamTabCR();
    co_yield TellCR("tutorial_switch_card_on_loss_dialog_2", ArenaMaster_SwitchCardOnLossDialog_2);
}

// Picks the request and the counter by the lesson that is active, so the steps need not know
// either. The two lessons after a loss have no counter here and would fall to the default.
void TeamFlow::Report(const char* desc) {
    if (isStranded) return;
    // Must be a reference: the counters are raised in the player's data itself, not in a copy.
    PlayerClientData& player = *PlayerManager::playerData;
    switch (_activeTutorial) {
    case TutorialType::CardUpgrade:
        return SendStep<UpgradeCardTutorialStepRequest>("player/updateCardUpgradeTutorialStep",
                                                        player.cardUpgradeTutorialStep, desc);
    case TutorialType::FirstNewCard:
        return SendStep<UpdateFirstNewCardTutorialStepRequest>("player/updateFirstNewCardStep",
                                                               player.newCardTutorialStep, desc);
    case TutorialType::UpgradeHero:
        return SendStep<UpdateUpgradeHeroTutorialStepRequest>("player/upgradeHeroTutorialStep",
                                                              player.upgradeHeroTutorialStep, desc);
    case TutorialType::SpellInfo:
        return SendStep<UpdateSpellInfoTutorialStepRequest>("player/updateSpellInfoStep",
                                                            player.spellCardTutorialStep, desc);
    default: return;
    }
}

Routine TeamFlow::TapChangeHeroCR() {
    co_yield TapCR("the button for heroes", [] { return InnerScreenTeam::instance->ChangeHeroButton; });
    // Both callers look for a hero's card next; the pause lies between the tap and that search.
    co_yield Seconds{HERO_LIST_PAUSE};
}

// Scrolls to the card and waits until the page raises the signal. The condition holds its own copy
// of the signal, so this relies on copies sharing one state.
Routine TeamFlow::CenterOnCardCR(int cardDefId) {
    if (isStranded) co_return;
    const Signal isCentered;
    InnerScreenTeam::instance->CenterOnCard(cardDefId, isCentered);
    const Routine wait = WaitForCR("its card in the collection", [isCentered] { return bool(isCentered); });
    co_yield wait;
}

// A card in the deck is tapped in its slot, with no scrolling. Any other is first brought into
// view in the collection and then tapped in its row.
Routine TeamFlow::WaitForTeamEditCardClick(int cardDefId) {
    if (isStranded) co_return;
    // The type here is std::function, which is what lets the slot's lambda take the place of the
    // row's.
    auto button = ButtonOfRow(cardDefId, &UITeam_UnitCardRefs::CardButton);
    if (const auto slot = InnerScreenTeam::instance->GetUnitSlotUI(cardDefId))
        button = [slot] { return slot->SlotButton; };
    else
        co_yield CenterOnCardCR(cardDefId);
    co_yield TapCR("its card", button);
}

Routine TeamFlow::TapUpgradeCR() {
    // Until the popup is active the answer is an empty button, and the popup's instance is left
    // alone.
    return TapCR("the upgrade button", [] {
        return KivUI::IsUIActive<PopupCardDetails>() ? PopupCardDetails::instance->OfferedUpgradeButton()
                                                     : Ref<KivButton>();
    });
}

Routine TeamFlow::WaitForUpgradeCR() {
    if (isStranded) co_return;
    // A frame passes before the first look, so the state is not judged in the same frame as the
    // tap. After that it waits for the request, the level-up screen and any transition to be over.
    do co_yield NextFrame{};
    while (PopupCardDetails::instance->inServerRequest || KivUI::IsShowingUI<ScreenLevelUp>() ||
           KivUI::TransitionInProgress());
    // Only meaningful after the loop: a details popup that is still open once all is quiet is the
    // sign of failure. Stranding the flow then mutes the remaining reports.
    if (KivUI::IsShowingUI<PopupCardDetails>()) isStranded = true;   // the upgrade failed
}
