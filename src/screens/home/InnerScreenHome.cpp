/*
 * Keeps the home page of the hub in step with the player's data and decides whether a press on
 * play leads to a match. The parts are made on waking and filled by Init; Tick then sets what is
 * seen from the crowns, the arena and the news. Chests take another path: UpdateChests hands them
 * to the slots, and RefreshChests redraws those slots with the buttons that depend on them. A
 * press on play passes a row of checks, and the first that objects ends it. InNetworkCall joins
 * the chest sequence, the server action and the quest call into one answer.
 */
#include "screens/home/InnerScreenHome.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/TakeAnswer.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/home/CmpArenaCard.hpp"
#include "screens/home/CmpChestSlot.hpp"
#include "screens/home/CmpInfoBox.hpp"
#include "screens/home/PopupChestsFull.hpp"
#include "screens/seasons/CmpQuest.hpp"
#include "screens/seasons/CmpSeason.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(InnerScreenHome, UIInnerScreen, SeasonPanel_Transform, QuestContainer_Transform,
          PlayButton_KivButton, PlayGlow_Transform, CrownContainer_Transform, NoCrownContainer_Transform,
          CrownProgressLabel_Label, NoCrownLabel_Label, ChestDescLabel_KivLabel, ChestGrid_Grid,
          ArenaContainer_CmpArenaCard, SpeedUpContainer_Transform, WatchAdContainer_Transform,
          WatchAdDisabled_Transform, SpeedUpButton_KivButton, WatchAdButton_KivButton, SpeedUpCostLabel_Label,
          CrownAmountLabel_Label, WatchAdDisabledLabel_KivLabel, InfoBoxContainer_Transform,
          ChestContainer_Transform, SeasonContainer_Transform)

void InnerScreenHome::OnAwake() {
    instance = this;
    WireChestButtons();
    seasonCmp = CmpSeason::Spawn(SeasonPanel_Transform);
    questComponent = CmpQuest::Spawn(QuestContainer_Transform);
    infoBox = CmpInfoBox::Spawn(InfoBoxContainer_Transform);
    PlayButton_KivButton->clickCallback = [this] { OnPlayButtonClicked(false); };
    PlayerDataMediator::ChestActionEnded.Add(this, &InnerScreenHome::ChestActionEnded);
}

InnerScreenHome::~InnerScreenHome() {
    // The event belongs to the class and not to a page, so it can outlive this one. Left
    // subscribed, it would call into a destroyed object.
    PlayerDataMediator::ChestActionEnded.Remove(this, &InnerScreenHome::ChestActionEnded);
}

void InnerScreenHome::Init(bool initialInit) {
    UIInnerScreen::Init(initialInit);
    ScreenMain::ShowMainHudElements();
    ShowChestSlots(true);
    // UpdateChests leads here too, but Init calls it the first time only, while the ad offer may
    // have changed between two visits.
    RefreshWatchAdSection();
    if (initialInit) {
        UpdateChests(1, true);
        seasonCmp->Initialize();
        questComponent->CheckState();
        ArenaContainer_CmpArenaCard->SetInitialArenaComponent();
    }
    RefreshCrownEnergy();
    infoBox->SetContentForHome();
    initialized = true;
}

// News may have come meanwhile, or grown old.
void InnerScreenHome::OnGainFocus() {
    UIInnerScreen::OnGainFocus();
    infoBox->SetContentForHome();
}

void InnerScreenHome::CenteringTo() {
    UIInnerScreen::CenteringTo();
    seasonCmp->Initialize();
}

// What is new is told here, unless the messages or a lesson that go on have led here.
void InnerScreenHome::OnCentered() {
    UIInnerScreen::OnCentered();
    if (!Morvane::instance->inPopupCrazyLand && !TutorialManager::InAnyTutorial()) ShowChangesOnHub();
}

bool InnerScreenHome::InNetworkCall() {
    // Static, so it can be asked before the page exists; without an instance the server action
    // alone decides.
    return PlayerDataMediator::curChestServerAction != eChestServerAction::None ||
           (instance && (instance->inChestSequence || instance->questComponent->InNetworkCall()));
}

void InnerScreenHome::UpdateChests(float effectDelay, bool initialInit) {
    // While a slot is being collected the places are in motion, and new content would land in the
    // wrong slots. The call is dropped, not kept for later.
    if (inChestSequence) return;
    const auto& chests = PlayerManager::Chests();
    if (chestSlots.empty()) {
        for (int i = 0; i < PlayerManager::MAX_CHEST_SLOTS; ++i) {
            chestSlots.push_back(CmpChestSlot::Spawn(ChestGrid_Grid->transform));
            chestSlots.back()->currentSlotIndex = i;
        }
        ChestGrid_Grid->Reposition();
        // The grid lays the slots out once and is then switched off, because the collecting
        // sequence moves them by hand.
        ChestGrid_Grid->SetEnabled(false);
        for (const auto& slot : chestSlots) finalChestPositions.push_back(slot->transform->LocalPosition());
        // One more place, as far below the last as the second is from the first: with places at y
        // 0, -100 and -200 it lies at -300. A collected slot comes back from there. This needs at
        // least two slots.
        finalChestPositions.push_back(finalChestPositions.back() + finalChestPositions[1] -
                                      finalChestPositions[0]);
    }
    // Goes by currentSlotIndex and not by the position in the vector, since collecting a chest
    // changes the places but not the order of the vector. Slots beyond the last chest are given
    // null.
    for (const auto& slot : chestSlots)
        slot->SetContent(slot->currentSlotIndex < int(chests.size()) ? chests[size_t(slot->currentSlotIndex)]
                                                                     : nullptr,
                         initialInit);
    ChestDescLabel_KivLabel->SetToken(chests.empty() ? "ui_no_chests" : "ui_has_chests");
    RefreshChests(effectDelay);
}

void InnerScreenHome::RefreshChests(float effectDelay) {
    for (const auto& slot : chestSlots) slot->Refresh(effectDelay);
    RefreshOpenAllChestButton();
    RefreshWatchAdSection();
}

Routine InnerScreenHome::WaitForChestsCR() {
    // The effects run side by side, so waiting for them in turn takes as long as the longest and
    // not as long as their sum.
    for (size_t i = 0; i < chestSlots.size(); ++i) co_yield chestSlots[i]->effectCR;
}

void InnerScreenHome::RefreshCrownEnergy() {
    const auto [current, total] = PlayerManager::GetCrownProgress();
    CrownProgressLabel_Label->SetNumber2(current, total);
}

// New crowns come at the same times of the hour for everybody.
static TimeSpan GetTimeSpanUntilEnergyRefreshes() {
    // At least one minute, so that the remainder below is never taken by zero.
    const int interval = std::max(DefManager::globalGameDefs->crownUpdateIntervalMinutes, 1) * 60;
    const int64_t now = KivApiServer::CurrentUnixTime();
    // With 20 minutes the interval is 1200 seconds; at time 3000 the remainder is 600, which
    // leaves 600. Exactly on the mark the remainder is 0 and the full 1200 comes out, so the
    // result is never zero.
    return TimeSpan::FromSeconds(interval - now % interval);
}

void InnerScreenHome::Tick(float dt) {
    UIInnerScreen::Tick(dt);
    questComponent->Tick();
    seasonCmp->Tick();
    const bool hasCrowns = PlayerManager::CrownEnergy() >= 1, isTraining = PlayerManager::InTrainingArena();
    SetActiveTo(CrownContainer_Transform, hasCrowns && !isTraining);
    SetActiveTo(NoCrownContainer_Transform, !hasCrowns && !isTraining);
    SetActiveTo(PlayGlow_Transform, hasCrowns || isTraining);
    infoBox->Tick(dt);   // also unseen: an offer that begins brings it back
    // With help alone it is there for beginners only: the others keep the view of their arena.
    const bool showsInfo = PlayerManager::IsFinishedFTUE() && (isTraining || infoBox->HasNews());
    SetActiveTo(InfoBoxContainer_Transform, showsInfo);
    crownTimer -= dt;
    // With crowns in hand the timer runs on below zero and is not set again. The text is therefore
    // written on the first tick after they run out, and once a second from then on.
    if (crownTimer >= 0 || hasCrowns) return;
    crownTimer = 1;
    const std::string amount = std::to_string(DefManager::globalGameDefs->crownsPerUpdate);
    NoCrownLabel_Label->SetText(Replaced(TextWith("ui_next_crowns_in", "{AMOUNT}", amount), "{TIMESPAN}",
                                         ToTimeLeftString(GetTimeSpanUntilEnergyRefreshes())));
}

void InnerScreenHome::OnPlayButtonClicked(bool ignorePopupCheck) {
    // The button of the missing crowns dialogue passes true, because that dialogue may still count
    // as showing and would otherwise block the very press it makes.
    if (Morvane::instance->inPopupCrazyLand || (!ignorePopupCheck && KivUI::IsShowingPopup())) return;
    KivAudio::PlaySound(eSoundFXType::UI_PlayButtonFanfare);
    // The order matters: a pending call refuses without a word, and the two questions each return
    // true once they have queued a popup. So one press brings up one popup at most.
    if (InNetworkCall() || AskToOpenChest() || WarnOfMissingCrowns()) return;
    StartSearching();
}

// Until the player has declined once.
bool InnerScreenHome::AskToOpenChest() {
    const auto& chests = PlayerManager::Chests();
    const auto full = std::ranges::find_if(
        chests, [](const Ptr<ChestInst>& chest) { return chest->progress >= chest->goal; });
    // The flag is not set here but by the callback given to the popup, so the question returns
    // with each press until then. The test against the end must also come before the chest is read
    // below.
    if (shownFullChestWarning || full == chests.end() || !PlayerManager::AreChestSlotsFull() ||
        !DefManager::globalGameDefs->showChestSlotsFullPopup)
        return false;
    KivUI::Queue<PopupChestsFull>(Ptr<PopupChestsFullContent>::Make(
        PopupChestsFullContent{*full, [this] { DontShowFullChestWarningAgain(); }}));
    return true;
}

// Once, and after its button the match begins all the same.
bool InnerScreenHome::WarnOfMissingCrowns() {
    if (shownOutOfCrownEnergyPopup || PlayerManager::CrownEnergy() != 0 || PlayerManager::IsFirstSession() ||
        !DefManager::globalGameDefs->showNotEnoughCrownEnergyPopup)
        return false;
    // Set before the dialogue is queued. Its button runs OnPlayButtonClicked again, and with the
    // flag still down that would queue the same dialogue once more.
    shownOutOfCrownEnergyPopup = true;
    const std::string time = ToTimeLeftString(GetTimeSpanUntilEnergyRefreshes());
    Morvane::QueuePopupDialogue({.title = KivLoc::GetText("ui_out_of_crown_energy_title"),
                                 .message = TextWith("ui_out_of_crown_energy_desc", "{TIMESPAN}", time),
                                 .buttonText = KivLoc::GetText("ui_common_ok"),
                                 .buttonCallback = [this] { OnPlayButtonClicked(true); }});
    return true;
}

void InnerScreenHome::StartSearching() {
    if (!Morvane::instance->matchMakingServers.empty()) return Morvane::ShowSearchingPopup();
    Morvane::QueuePopupDialogue({.title = KivLoc::GetText("ui_no_match_making_servers_title"),
                                 .message = KivLoc::GetText("ui_no_match_making_servers_body"),
                                 .showCloseButton = false,
                                 .buttonText = KivLoc::GetText("ui_common_ok")});
}

void InnerScreenHome::ShowAnew() {
    // At zero the next Tick writes the countdown at once, instead of leaving the old text for up
    // to a second.
    crownTimer = 0;
    seasonCmp->Initialize();
    questComponent->OnLanguageChange();
    ArenaContainer_CmpArenaCard->OnLanguageChange();
    infoBox->SetContentForHome();
    // Before the first Init there are no slots yet, and UpdateChests would make them too early.
    if (!chestSlots.empty()) UpdateChests(0, false);
}
