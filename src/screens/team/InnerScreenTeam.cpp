/*
 * Runs the Team page: it wires the buttons, switches between troop mode and hero mode, and keeps
 * the deck slots, page buttons, stats and tips in step with PlayerManager's current deck.
 * Init(true) wires things once; Init(false) then readies the page and enters troop mode through
 * SetEditMode, which rebuilds both the deck and the collection. From there Tick drives the list,
 * the pulsing targets, the cancelling of a pending equip or drag, and the tip timers. The
 * equipping card and the current drag are shared state: many methods end one or both before they
 * change what is shown.
 */
#include "screens/team/InnerScreenTeam.hpp"
#include "account/DevicePersistentData.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/records/CollectionRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Formatted.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/KivRandom.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SecretDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/query/Body2D.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/App.hpp"
#include "hub/HubState.hpp"
#include "hub/MainSelection.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "hub/UIInnerScreen.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/cards/CmpBundleAbility.hpp"
#include "screens/team/DeckDragging.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/MenuEffects.hpp"
#include "screens/team/PopupDeckChoose.hpp"
#include "screens/team/TeamRefs.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivHotGrid.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUITools.hpp"

KV_RECORD(PageBlowParams, void, ForceX, ForceY, Torque, Duration, Mass, Gravity)
KV_RECORD(InnerScreenTeam, UIInnerScreen, DiffColorPos, DiffColorNeg, TestDummyOrigMat, TestDummySwapMat,
          BlowParams, ChangeUpArrow, PracticeDummyT, ScreenPanel, CardsPanel, DragPanel, EdgeCollidersT,
          HeroPanel, HeroSpotLight, NewHeroNotif, RightBacking1, SkinSelect, PagesT, DeckW, TroopButtonsW,
          AbilitiesPanel, SkinsW, TipW, PracticeButton, PracticeDummyButton, ShareDeckButton, SortButton,
          ChangeHeroButton, HeroButton, UpgradeHeroButton, ChangeHeroButtonC, HeroAnim, Hero,
          PracticeDummyAnim, Emote, TipIcon, SortType, CardsCount, ChangeHeroLabel, HeroName, HeroFoundIn,
          HeroSkinName, TipTitle, TipMessage, HeroProgressBar, UnitSlotsGrid, AbilityGrid, SkinsGrid,
          CardsGrid, CardsSV)

constexpr float FLASH_SPEED = 1.1f, FLASH_PEAK = 0.5f, SLOT_FLASH_INTERVAL = 0.035f;
constexpr float MODE_SECONDS = 0.1f, PAGE_FADE_SECONDS = 0.15f;
constexpr float CARD_TIP_SECONDS = 4, TIP_FADE_SECONDS = 0.75f;
// High enough that the outline built by ResetEdgeColliders reaches well past the top of the view.
constexpr float ROOF_ABOVE_SCREEN = 150;   // units

// The list is taken by value because the routine lives across its waits, and SwapSlots may reorder
// UnitSlotRefs meanwhile. Empty slots cost no wait: with cards in slots 0, 1 and 4 the flashes
// start at 0, 0.035 and 0.07 seconds.
static Routine FlashUnitSlotsCR(std::vector<Ref<UITeam_UnitSlotRefs>> slots) {
    for (const auto& slot : slots) {
        if (!slot || !slot->CardInst) continue;
        KivUITools::FlashAndPop(slot->transform);
        co_yield Seconds{SLOT_FLASH_INTERVAL};
    }
}

// Constructor and destructor are defined here because the unique_ptr to DeckDragging needs the
// complete type, and the header only declares it.
InnerScreenTeam::InnerScreenTeam() = default;
InnerScreenTeam::~InnerScreenTeam() = default;

// Must run before the collection is set up: InitialCardSetup hands its rows to dragging, which is
// created here.
void InnerScreenTeam::InitOnce() {
    UnitSlotRefs = UnitSlotsGrid->object->GetComponentsInChildren<UITeam_UnitSlotRefs>(true);
    PageSlotRefs = object->GetComponentsInChildren<UITeam_PageSlotRefs>(true);
    TeamStatRefs = object->GetComponentsInChildren<UITeam_TeamStatRefs>(true);
    PracticeButton->clickCallback = [this] { ClickedPractice(); };
    SortButton->clickCallback = [this] { ClickedSort(); };
    ShareDeckButton->clickCallback = [this] { ClickedShareDeck(); };
    SetShareButton(true, false);
    // The handler holds its own Ref to the page button and reads Index only when clicked, so
    // PopulatePageSlots may number the buttons later.
    for (const auto& page : PageSlotRefs)
        page->Button->clickCallback = [this, page] { ClickedPageSlot(*page); };
    for (const auto& slot : UnitSlotRefs) {
        // Gathered once, since HighlightUnitSlots goes through these widgets on each frame of a
        // pulse.
        slot->Widgets = slot->object->GetComponentsInChildren<Widget>(true);
        slot->SlotButton->clickCallback = [this, slot] { ClickedUnitSlot(slot); };
        slot->SlotButton->pressCallback = [] { KivAudio::PlaySound(eSoundFXType::UI_SheathOnly); };
    }
    dragging = std::make_unique<DeckDragging>(*this);
    InitHero();
    initialized = true;
}

// The call with true only wires the page and returns. A call with false does the rest, and needs
// that wiring done.
void InnerScreenTeam::Init(bool initialInit) {
    if (initialInit) return InitOnce();
    SetActiveTo(object, true);
    // The rows have to exist before SetEditMode, which populates the grid through ResetUnitCards.
    if (!CardsGrid->IsInitialized()) InitialCardSetup();
    ResetDummy();
    // With no earlier mode, SetEditMode sees a first entry and not a change, so the deck and its
    // buttons switch in zero seconds.
    EditMode.reset();
    SetEditMode(eTeamEditMode::Troops);
    ShowSelf(true, 0);
    ScreenOverlay::instance->RefreshWildcards();
    ScreenMain::ShowNavButtons(false);
    KSecrets::Reset(eSecretType::MasterOfUnlocking);
    SetActiveTo(NewHeroNotif, PlayerManager::persistentDeviceData->HasNewCardsOfType(eCardType::Hero));
}

// Tips are held back during a tutorial, under a popup and in hero mode, where the deck they point
// at is hidden.
void InnerScreenTeam::OnCentered() {
    UIInnerScreen::OnCentered();
    if (TutorialManager::InAnyTutorial() || KivUI::IsShowingPopup() || !IsTroopsMode()) return;
    TipTarget icons{"slotIcons"}, numbers{"slotNumbers"};
    for (const auto& slot : UnitSlotRefs) {
        icons.widgets.push_back(slot->Picture->transform);
        numbers.widgets.push_back(slot->NumberWidget->transform);
    }
    // The wildcard counter belongs to the overlay and not to this page, so it is looked up by name
    // there.
    const auto wildcards = FindChildRecursive(ScreenOverlay::instance->transform, "WildcardContainer");
    TipTours::ShowTeamTips({{"wildcards", {wildcards}},
                            {"collection", {RightBacking1}},
                            {"heroButton", {HeroButton->transform}},
                            {"deckPages", {PagesT}},
                            {"practiceButton", {PracticeButton->transform}},
                            icons,
                            numbers});
}

// PopulateUnitSlots cancels the drag before it lays out the deck again, and ExitEquip gives back
// the colliders that a waiting card had switched off.
void InnerScreenTeam::OnLeft() {
    if (dragging->Current().card) PopulateUnitSlots(false);
    ExitEquip();
    KSecrets::Reset(eSecretType::DummyBeater);
}

void InnerScreenTeam::ShowElementBits() {
    GAME::ShowOverlayBitsAndBack(ScreenOverlay::TEAM_SHOW_MASK, [self = Ref(this)] {
        if (self) self->ClickedBack();
    });
}

// The mode is stored first because ListedCards, CurrentSorting and the tips are all chosen by it
// further down. With seconds at 0 the same fades serve as an instant switch on first entry.
void InnerScreenTeam::SetEditMode(eTeamEditMode mode) {
    const bool isChange = std::exchange(EditMode, mode).has_value(), troops = IsTroopsMode();
    const float seconds = isChange ? MODE_SECONDS : 0;
    ExitEquip();
    GAME::RunCR(ShowOrFadeCR(DeckW, troops, seconds));
    GAME::RunCR(ShowOrFadeCR(TroopButtonsW, troops, seconds));
    SetActiveTo(PracticeDummyButton, troops);
    if (isChange) GAME::RunCR(FadeSkelBetweenCR(PracticeDummyAnim, troops ? 0 : 1, troops ? 1 : 0, seconds));
    if (troops) {
        PopulateUnitSlots(true);
        PopulatePageSlots();
    }
    const int hero = PlayerManager::CurrentTeam()->ruvududoCardDefId;
    // Cleared before the deck's own hero is put on the stage, so that a preview still pending from
    // the previous list is forgotten.
    HeroPreview = {};
    PopulateHero(hero, PlayerManager::GetEquippedSkinId(hero),
                 {.flash = !isChange, .heroName = true, .skinName = true});
    ResetUnitCards(true);
    CardsSV->ResetPosition();
    CardsGrid->Tick();
    GAME::RunCR(TransAbsCR(!troops, isChange));
    GAME::RunCR(TransSkinsCR(!troops, isChange));
    GAME::RunCR(TransHeroCR(!troops, seconds));
    // A fresh TipInfo also sets SkipFirstPending again, so the card on which the list comes to
    // rest by itself brings up no tip, and it lets each class explain itself anew.
    TipInfo = {};
    // ExitEquip above may have started fading the tip. That routine is stopped before the tip is
    // hidden at once.
    GAME::StopCR(TipCR);
    SetActiveTo(TipW, false);
    CenterOnStart();
}

// Starts from the panel's present alpha, so a call during another fade does not jump. The
// skeletons get the alpha separately, and the practice dummy only in troop mode, because
// SetEditMode has faded it out for hero mode.
void InnerScreenTeam::ShowSelf(bool show, float delay) {
    const auto fade = [self = Ref(this)](float alpha) {
        if (!self) return;
        self->ScreenPanel->SetAlpha(alpha);
        SetSkelAlpha(self->HeroAnim, alpha);
        if (self->IsTroopsMode()) SetSkelAlpha(self->PracticeDummyAnim, alpha);
    };
    GAME::RunCR(KivCR::Fade(fade, ScreenPanel->Alpha(), show ? 1 : 0, PAGE_FADE_SECONDS, {}, delay));
    if (show) ScreenMain::instance->FadeInDim(dimColorTop, dimColorBottom);
}

void InnerScreenTeam::Tick(float dt) {
    CardsGrid->Tick();
    // ResetUnitCards only marks the rows for a flash; it happens here, after the grid has ticked.
    // The exchange makes it happen once.
    if (std::exchange(flashRows, false)) FlashUnitCards();
    // RefreshLockLabels puts the timer back to 1, so the labels are renewed about once a second.
    if ((UpdateTimer -= dt) < 0) RefreshLockLabels();
    TickHighlight(dt);
    InputManager& input = *App::input;
    // A tap that hits no slot calls off the waiting card. The tap is consumed so that it does not
    // count a second time, and a running drag is left out because it has its own end.
    if (IsEquipping() && !dragging->Current().card && !TutorialManager::InNewFirstCardTutorial() &&
        ScreenMain::instance->hasFocus && input.SystemClicked() &&
        KivUICoordinates::RaycastAny(UnitSlotRefs, input.GetMousePosition()) < 0) {
        input.ConsumeSystemClick();
        ExitEquip();
        KivAudio::PlaySound(eSoundFXType::UI_ButtonNegative);
    }
    if (input.SystemBack() && dragging->Current().card) {
        input.ConsumeSystemBack();   // which would also leave the page
        PopulateUnitSlots(false);
    }
    TickTip(dt);
    TickHero(dt);
}

bool InnerScreenTeam::IsHandFull() const { return IsEquipping() || dragging->Current().card; }

// What can take the card pulses.
void InnerScreenTeam::TickHighlight(float dt) {
    const bool pulses = IsHandFull();
    // After the card is gone one more pass gets through: the timer is still above zero, is set to
    // 0, and an amount of 0 clears the highlight. The next frame returns here.
    if (!pulses && FlashTimer == 0) return;
    FlashTimer = pulses ? FlashTimer + dt * FLASH_SPEED : 0;
    const float amount = KivMath::PingPong(FlashTimer, FLASH_PEAK);
    IsHeroMode() ? VeilSkel(HeroAnim, amount) : HighlightUnitSlots(amount);
}

void InnerScreenTeam::HighlightUnitSlots(float amount) {
    for (const auto& slot : UnitSlotRefs) {
        // The dragged slot cannot be its own target, so it does not pulse.
        if (slot == dragging->Current().from) continue;
        for (const auto& widget : slot->Widgets) {
            widget->SetEffect(UIEffectType::Highlight, amount > 0);
            widget->SetHighlight(amount);
        }
    }
}

bool InnerScreenTeam::CanTap() const {
    return ScreenMain::instance->NOT_IN_TRANSITION() && !KivUI::IsShowingPopup();
}

// On a platform without deck sharing the button stays hidden whatever is asked, and the effect is
// then skipped too.
void InnerScreenTeam::SetShareButton(bool on, bool withEffect) {
    SetActiveTo(ShareDeckButton, on && KivPlatform::Instance().SupportsDeckShare());
    if (withEffect && IsActive(ShareDeckButton)) KivUITools::FlashAndPop(ShareDeckButton->transform);
}

// Builds the outline from the screen size. For a screen of 1000 by 600 units, half is (500, 300)
// and the roof 450, so the points run (-500, -300), (-500, 450), (500, 450), (500, -300) and back
// to the first, which closes the chain. The walls are left inactive.
void InnerScreenTeam::ResetEdgeColliders() {
    const Vec2 half = KivUI::cachedSize / 2.0f;
    const float roof = half.y + ROOF_ABOVE_SCREEN;
    SetActiveTo(EdgeCollidersT, false);
    EdgeCollidersT->GetComponent<EdgeCollider2D>()->points = {
        -half, {-half.x, roof}, {half.x, roof}, {half.x, -half.y}, -half};
}

// From hero mode the first step back leads to the deck, and only the next one leaves the page.
// During the hero transition it is ignored.
void InnerScreenTeam::ClickedBack() {
    if (inShowHeroTransition) return;
    if (IsHeroMode()) return SetEditMode(eTeamEditMode::Troops);
    App::SaveCurrentTeam();
    ScreenMain::ShowNavButtons(true);
    ScreenMain::instance->CenterTo(eMainSelectionType::Home);
}

void InnerScreenTeam::ClickedPractice() {
    if (!HubTakesTaps()) return;
    KivUI::Queue<PopupDeckChoose>();
    KivAudio::PlaySound(eSoundFXType::UI_SwipeQuick);
    App::SaveCurrentTeam();
}

void InnerScreenTeam::ClickedShareDeck() {
    KivPlatform::Share(PlayerManager::CurrentTeam()->DeckURI());
    KSecrets::Tick(eSecretType::ShareDeck);
}

void InnerScreenTeam::PopulatePageSlots() {
    for (int index = 0; const auto& page : PageSlotRefs) {
        page->Index = index++;
        // The index has already moved on, so the page with Index 0 is labelled 1. Pages without a
        // team are hidden.
        page->Value->SetNumber(index);
        page->SetSelection(page->Index == PlayerManager::playerData->teamId);
        SetActiveTo(page, PlayerManager::teams.ContainsKey(page->Index));
    }
}

void InnerScreenTeam::ClickedPageSlot(const UITeam_PageSlotRefs& page) {
    // Only another page changes the deck. teamId is set before PopulateDeck, which shows the
    // current team. A tap on the page already open still counts for the secret below.
    if (page.Index != PlayerManager::playerData->teamId) {
        PlayerManager::playerData->teamId = page.Index;
        PlayerDataMediator::SetCurrentTeam(page.Index);
        PopulateDeck();
    }
    if (!TutorialManager::InAnyTutorial())
        TipTours::ShowOnce(SeenFlag::FirstTimeClickingTeamSlot, {{"page", {page.transform}}});

    const bool isOpen = KSecrets::Tick(eSecretType::MasterOfUnlocking, page.Index);
    const auto safe = KSecrets::GetDef(eSecretType::MasterOfUnlocking);
    // Each counted click raises the sound: 3 clicks add 3 to CardTick_1, and the sum is capped at
    // CardTick_8. Once the secret is open its goal stands in for the count, and without a
    // definition the first sound plays.
    const int clicks = !safe ? 0 : isOpen ? safe->GoalTicks : safe->Ticks;
    KivAudio::PlaySound(std::min(int(eSoundFXType::CardTick_1) + clicks, int(eSoundFXType::CardTick_8)));
}

// Equipping ends first, so that a card chosen for the old deck cannot land in the new one.
void InnerScreenTeam::PopulateDeck() {
    ExitEquip();
    PopulatePageSlots();
    PopulateUnitSlots(true);
    ResetUnitCards(true);
    const int hero = PlayerManager::CurrentTeam()->ruvududoCardDefId;
    PopulateHero(hero, PlayerManager::GetEquippedSkinId(hero), {.flash = true});
}

void InnerScreenTeam::PopulateUnitSlots(bool flash) {
    dragging->Cancel();
    auto& ids = PlayerManager::CurrentTeam()->equippedCardsDefIds;
    // This changes the deck itself, not a copy. Six ids for eight slots gain two EMPTY_SLOT
    // entries, and surplus ids are cut off, so the loop below can index both lists alike.
    ids.resize(UnitSlotRefs.size(), PlayerManager::EMPTY_SLOT);
    for (size_t i = 0; i < ids.size(); ++i) {
        UnitSlotRefs[i]->SlotDrag->EndSeek();
        UnitSlotRefs[i]->Populate(KivDefinition::LookupDefinition<CardDef>(ids[i]));
    }
    dragging->ShowDeck();
    UnitSlotsGrid->Reposition();
    if (flash) GAME::RunCR(FlashUnitSlotsCR(UnitSlotRefs));
}

// A slot's place in UnitSlotRefs is also the place of its card in equippedCardsDefIds, so this
// index serves both. It is -1 for a slot that is not in the list.
int InnerScreenTeam::GetSlotIndex(const Slot& slot) const {
    const auto found = std::ranges::find(UnitSlotRefs, slot);
    return found == UnitSlotRefs.end() ? -1 : int(found - UnitSlotRefs.begin());
}

// Returns an empty Ref when no slot shows the card; callers have to test for it.
Ref<UITeam_UnitSlotRefs> InnerScreenTeam::GetUnitSlotUI(int cardId) const {
    for (const auto& slot : UnitSlotRefs)
        if (slot->CardData && slot->CardId() == cardId) return slot;
    return {};
}

// While a card waits, a tap puts it here, even onto an empty slot. Otherwise a filled slot opens
// its details and an empty one does nothing.
void InnerScreenTeam::ClickedUnitSlot(const Slot& slot) {
    if (!CanTap()) return;
    if (IsEquipping())
        EquipTroopCard(EquippingCard, slot);
    else if (slot->CardData)
        ShowUnitUpgradeOrDetails(slot->CardData);
}

// Compares the deck with what it would be after exchanging one card for the other. If either id is
// -1, both sides are the same, so the differences are zero and hidden.
void InnerScreenTeam::PopulateTeamStats(int cardInId, int cardOutId) {
    const TeamStats now = PlayerManager::GetTeamStats();
    const TeamStats then =
        cardInId != -1 && cardOutId != -1 ? PlayerManager::GetTeamStats(cardInId, cardOutId) : now;
    const auto show = [this](const UITeam_TeamStatRefs& row, float value, float diff, bool isCost) {
        const auto text = [isCost](float number) {
            return isCost ? Localized(Formatted("{0:0.0}", number)) : ToCommaString(RoundToInt(number));
        };
        row.Value->SetText(text(value));
        // Differences too small to show are dropped: half a point for rounded numbers, and for
        // costs just enough to ignore float noise.
        SetActiveTo(row.Diff, std::abs(diff) > (isCost ? 0.001f : 0.5f));
        row.Diff->SetText((diff > 0 ? "+" : "") + text(diff));
        // For costs less is better. A cost going from 3.5 to 3.2 gives -0.3 and the positive
        // color, just as a gain of 120 DPS does.
        row.Diff->SetColor((diff > 0) != isCost ? DiffColorPos : DiffColorNeg);
    };
    // The rows are known only by position: cost, DPS, HP. Their order in the scene has to match.
    show(*TeamStatRefs[0], now.avgManaCost, then.avgManaCost - now.avgManaCost, true);
    show(*TeamStatRefs[1], now.totalDPS, then.totalDPS - now.totalDPS, false);
    show(*TeamStatRefs[2], now.totalHP, then.totalHP - now.totalHP, false);
}

// The first card of a class explains the class.
void InnerScreenTeam::ShowCardTip(const Ptr<CardDef>& card) {
    // The exchange remembers the card even if nothing may be told about it, so asking again for
    // the same card in a row shows nothing new. A null card leaves the memory untouched.
    if (!card || std::exchange(TipInfo.CardId, card->id) == card->id || !CanShowCardDetails(*card)) return;
    const int classBit = 1 << int(card->archetype);
    std::vector<std::string> tokens;
    // A card's own tip needs its class explained before and at least one text for that card; one
    // is picked at random. Otherwise the class tip appears, even a second time. An archetype of
    // value 3 uses bit 8.
    if ((TipInfo.SeenClassTips & classBit) &&
        KivLoc::GetTokensBeginningWith(Formatted("card_tip_{0}_", card->id), tokens)) {
        const auto& token = tokens[size_t(KivRandom::RangeExclusive(0, int(tokens.size())))];
        return ShowTip(TextWith("ui_team_cardtip_t", "{CARD}", card->Name()), KivLoc::GetText(token),
                       "Icon_GenericTip", CARD_TIP_SECONDS);
    }
    TipInfo.SeenClassTips |= classBit;
    ShowTip(TextWith("ui_team_classtip_t", "{CLASS}", LocalizedName(card->archetype)),
            KivLoc::GetText(GetDescToken(card->archetype)), GetIcon(card->archetype), CARD_TIP_SECONDS);
}

// A lifetime of 0 is not counted down by TickTip, so this tip stays until ExitEquip or another
// call removes or replaces it.
void InnerScreenTeam::ShowTipTOK(const char* titleToken, const char* messageToken) {
    ShowTip(KivLoc::GetText(titleToken), KivLoc::GetText(messageToken), "Icon_Add", 0);
}

void InnerScreenTeam::ShowTip(const std::string& title, const std::string& message, const std::string& icon,
                              float lifetime) {
    if (!IsTroopsMode()) return;   // the outfits stand in its place
    TipTitle->SetText(title);
    TipMessage->SetText(message);
    TipIcon->SetSprite(icon);
    TipInfo.Lifetime = lifetime;
    // A tip shown now overrides the one still waiting for its delay.
    TipInfo.PendingCardId = -1;
    SetActiveTo(TipW, true);
    // HideTip may have left the tip half faded, so its alpha is restored and that routine stopped
    // before the new one starts. Both share TipCR, so only one of them works on the tip.
    TipW->SetAlpha(1);
    GAME::StopCR(TipCR);
    TipCR = GAME::RunCR(GrowInCR(TipW->transform));
}

void InnerScreenTeam::HideTip() {
    GAME::StopCR(TipCR);
    if (IsActive(TipW)) TipCR = GAME::RunCR(ShowOrFadeCR(TipW, false, TIP_FADE_SECONDS));
}

void InnerScreenTeam::TickTip(float dt) {
    // The test for more than 0 keeps endless tips out and makes HideTip run once, on the frame
    // where the time runs out.
    if (TipInfo.Lifetime > 0 && (TipInfo.Lifetime -= dt) <= 0) HideTip();
    if (TipInfo.PendingCardId == -1 || (TipInfo.PendingTimer -= dt) >= 0) return;
    const int cardId = std::exchange(TipInfo.PendingCardId, -1);
    // The exchange stands first so that the skip is used up even while a card is being equipped or
    // dragged. The waiting id is already cleared by then, so a tip that is suppressed is not made
    // up for later.
    if (!std::exchange(TipInfo.SkipFirstPending, false) && !IsEquipping() && !dragging->Current().card)
        ShowCardTip(KivDefinition::LookupDefinition<CardDef>(cardId));
}
