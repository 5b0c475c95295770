/*
 * Fills and works the collection list of the Team page, and writes chosen cards into the current
 * deck. ResetUnitCards picks and sorts the cards into GridList, and the grid then lends its few
 * rows to the entries through PopulateCard, so code that runs later finds a row by card id instead
 * of keeping it. OnCardHot offers buttons and queues tips and previews for the row in the middle.
 * A troop card needs two steps, EnterEquip and then a slot, while a hero is equipped at once. Deck
 * edits change the team first, save it, and then rebuild the views.
 */
#include "account/PlayerManager.hpp"
#include "account/records/CollectionRecords.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivRandom.hpp"
#include "core/RoutineHost.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/team/CardSorting.hpp"
#include "screens/team/DeckDragging.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/MenuEffects.hpp"
#include "screens/team/PopupCardDetails.hpp"
#include "screens/team/TeamRefs.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivHotGrid.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUITools.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

constexpr std::array HERO_SORTING{eCardSorting::Level, eCardSorting::Arena, eCardSorting::Name};
constexpr std::array TROOP_SORTING{eCardSorting::Archetype, eCardSorting::Arena, eCardSorting::Rarity,
                                   eCardSorting::Mana,      eCardSorting::Level, eCardSorting::Name};
constexpr float TIP_DELAY = 0.5f, PREVIEW_DELAY = 0.08f;   // seconds that a row has to stay in the middle
constexpr float SORT_DELAY = 0.05f;                        // the rows change while they are white
constexpr float ATTACK_CHANCE = 0.75f;                     // of a chosen hero, who else cheers

// An owned card stays listed even when it is no longer available to others, but a disabled one is
// left out even if owned.
static std::vector<Ptr<CardDef>> ListedCards(bool heroes) {
    std::vector<Ptr<CardDef>> listed;
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        const bool fits = heroes ? card->IsHeroCard() : card->IsTroopCard() || card->IsSpellCard();
        if (fits && card->enabled &&
            (PlayerManager::IsCardOwned(card->id) || !card->IsNotAvailable(UtcNow())))
            listed.push_back(card);
    }
    return listed;
}

static bool CanEquipCard(const CardDef& card) {
    return PlayerManager::IsCardOwned(card.id) && !PlayerManager::IsCardEquipped(card);
}

static void Celebrate(Vec3 place) {
    CmpParticleEffect::Spawn(GameDefinition().wildCardHitExplosion, Vec2(place));
    KivAudio::PlaySound(eSoundFXType::UI_MenuTroopSelect);
}

// A mystery card tells its details only to its owner.
bool InnerScreenTeam::CanShowCardDetails(const CardDef& card) {
    return PlayerManager::IsCardOwned(card.id) || !card.IsMystery(UtcNow());
}

void InnerScreenTeam::InitialCardSetup() {
    UnitCardRefs = CardsGrid->object->GetComponentsInChildren<UITeam_UnitCardRefs>(true);
    const auto populate = [this](ISvItem& item) { PopulateCard(static_cast<UITeam_UnitCardRefs&>(item)); };
    const auto onHot = [this](ISvItem& item) { OnCardHot(static_cast<UITeam_UnitCardRefs*>(&item)); };
    // Called by the grid when it needs another row. It copies the first one, so the scene must
    // hold at least one.
    const auto addRow = [this] {
        UnitCardRefs.push_back(
            UnitCardRefs[0]->object->Copy(CardsGrid->transform)->GetComponent<UITeam_UnitCardRefs>());
        return UnitCardRefs.back().Get();
    };
    CardsGrid->Initialize({UnitCardRefs[0].Get()}, 0, CardsSV, CardsPanel, populate, onHot, addRow);
    // Done after Initialize, so that rows it has added through addRow get their handlers and their
    // dragging too.
    for (const Row& row : UnitCardRefs) {
        row->CardButton->clickCallback =
            row->InfoButton->clickCallback = [this, row] { ClickedUnitCard(row); };
        row->UseButton->clickCallback = [this, row] { ClickedUseCard(row); };
        dragging->AddRow(*row);
    }
}

// The indices only count up and wrap here, one for each mode: a TroopSortIndex of 7 gives 7 % 6 =
// 1, Arena, and a HeroSortIndex of 3 gives Level again.
eCardSorting InnerScreenTeam::CurrentSorting() const {
    return IsHeroMode() ? HERO_SORTING[HeroSortIndex % HERO_SORTING.size()]
                        : TROOP_SORTING[TroopSortIndex % TROOP_SORTING.size()];
}

// SvIndex points into GridList, so that list has to be replaced before the grid populates. The row
// may come from another card, so its state is reset first. An entry without a card is a heading.
void InnerScreenTeam::PopulateCard(UITeam_UnitCardRefs& row) const {
    const GridItem_t& entry = GridList[size_t(row.SvIndex)];
    row.SvHot = false;
    row.SvReset();
    row.SetAlpha(1);
    entry.Card ? row.ShowCard(entry.Card) : row.ShowHeader(entry.SplitName, entry.SplitIcon);
}

void InnerScreenTeam::ResetUnitCards(bool flash) {
    const auto cards = ListedCards(IsHeroMode());
    GridList = SortUnitCards(cards, CurrentSorting(), IsHeroMode());
    CardsGrid->DivisionCount = int(GridList.size());
    // Below the first heading, where there is one.
    CardsGrid->HotIndex = CardsGrid->FirstHot = GridList.empty() || GridList[0].Card ? 0 : 1;
    CardsGrid->Populate();
    // The flash waits for the page's next Tick, when the grid has been updated.
    flashRows = flash;

    const auto owned =
        std::ranges::count_if(cards, [](const auto& card) { return PlayerManager::IsCardOwned(card->id); });
    const auto inDeck = std::ranges::count_if(
        cards, [&](const auto& card) { return !IsHeroMode() && PlayerManager::IsCardEquipped(*card); });
    // Cards in the deck count on neither side. With 40 listed, 30 owned and 8 in the deck it shows
    // 22 and 32. For heroes nothing is taken off.
    CardsCount->SetNumber2(int(owned - inDeck), int(std::ssize(cards) - inDeck));
    SetSortLabel();
}

void InnerScreenTeam::FlashUnitCards() const {
    for (const Row& row : UnitCardRefs) KivUITools::FlashAndPop(row->CardData ? row->BodyT : row->SplitT);
}

// The text key uses the value of the enum, not the position in the sorting tables, so reordering
// eCardSorting would change the labels.
void InnerScreenTeam::SetSortLabel() {
    SortType->SetText(KivLoc::GetText("ui_roster_sort_" + std::to_string(int(CurrentSorting()))));
}

// The index counts headings as well, as the grid does.
int InnerScreenTeam::GetCardIndex(int cardId) const {
    const auto found = std::ranges::find_if(
        GridList, [&](const GridItem_t& item) { return item.Card && item.Card->id == cardId; });
    return found == GridList.end() ? -1 : int(found - GridList.begin());
}

void InnerScreenTeam::CenterOnCard(int cardId, std::function<void()> onFinished) {
    CardsGrid->CenterOnIndex(GetCardIndex(cardId), std::move(onFinished));
}

void InnerScreenTeam::CenterOnStart() {
    if (IsHeroMode()) return CenterOnCard(PlayerManager::CurrentTeam()->ruvududoCardDefId);
    CardsGrid->CenterOnIndex(CardsGrid->FirstHot);
}

// Rows not in use have a negative SvIndex and may still hold an old card, so they are passed over.
// A card that is scrolled out of reach gives an empty Ref.
Ref<UITeam_UnitCardRefs> InnerScreenTeam::GetCardUI(int cardId) const {
    for (const Row& row : UnitCardRefs)
        if (row->SvIndex >= 0 && row->CardInst && row->CardInst->cardDefId == cardId) return row;
    return {};
}

void InnerScreenTeam::RefreshLockLabels() {
    UpdateTimer = 1;
    for (const Row& row : UnitCardRefs) {
        const auto& card = row->CardData;
        // Only short waits are renewed each second: 47 hours passes the test, 49 hours does not.
        if (card && card->IsLocked(UtcNow()) && card->AvailableInTimeSpan().TotalDays() < 2)
            row->LockLabel->SetText(card->AvailableInString());
    }
}

// Runs when a row reaches the middle and also when it leaves, as SvHot tells. A heading in the
// middle drops the waiting tip, and a row that is leaving slides its buttons away.
void InnerScreenTeam::OnCardHot(const Row& row) {
    row->ShowBacking();
    if (row->SvHot && !row->CardData) TipInfo.PendingCardId = -1;
    if (!row->SvHot || !row->CardData) return row->SlideEquip(false, false);
    row->ClearNewFlag();
    (IsTroopsMode() ? TipInfo.PendingCardId : HeroPreview.PendingCardId) = row->CardData->id;
    TipInfo.PendingTimer = TIP_DELAY;
    HeroPreview.Timer = PREVIEW_DELAY;
    // The card being dragged is already at the finger, so its row offers no buttons.
    if (row->CardData != dragging->Current().card) OfferButtons(row);
    const Vec2 pointer = App::input->GetMousePosition();
    // The scroll sound needs the pointer over the list or a row. A list that is moved by code
    // while the pointer is elsewhere stays silent.
    if (KivUICoordinates::RaycastHit(CardsGrid->object, pointer) ||
        KivUICoordinates::RaycastAny(UnitCardRefs, pointer) >= 0)
        KivAudio::PlaySound(eSoundFXType::UIDeckScroll);
}

void InnerScreenTeam::OfferButtons(const Row& row) {
    row->SlideEquip(CanEquipCard(*row->CardData), CanShowCardDetails(*row->CardData));
}

// The label and the flash answer at once and the new order follows after SORT_DELAY. By then the
// page may be gone, hence the test of self. The mode is read at that moment, so a switch in
// between still sorts the right list.
void InnerScreenTeam::ClickedSort() {
    ++(IsHeroMode() ? HeroSortIndex : TroopSortIndex);
    KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathSnare);
    SetSortLabel();
    FlashUnitCards();
    const auto sort = [self = Ref(this)] {
        if (!self) return;
        self->ResetUnitCards(false);
        self->CardsGrid->Tick();
        self->CenterOnStart();
    };
    RoutineHost::DelayedFunction(sort, SORT_DELAY);
}

// A tap on a row away from the middle only brings it there; a tap on the middle one opens the
// details. A heading can be centered but opens nothing.
void InnerScreenTeam::ClickedUnitCard(const Row& row) {
    if (!CanTap()) return;
    row->ClearNewFlag();
    ShowCardTip(row->CardData);
    if (!row->SvHot) return CardsGrid->CenterOnIndex(row->SvIndex);
    if (!row->CardData) return;
    ShowUnitUpgradeOrDetails(row->CardData);
    KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathWhoosh);
}

// The same button starts equipping and, while a card waits, calls it off.
void InnerScreenTeam::ClickedUseCard(const Row& row) { IsEquipping() ? ExitEquip() : EnterOrAutoEquip(row); }

// The details popup passes the result of GetCardUI, which may be empty when the row is out of
// reach. Nothing happens then.
void InnerScreenTeam::EnterOrAutoEquip(const Row& row) {
    if (!row || !row->CardInst) return;
    row->ClearNewFlag();
    IsHeroMode() ? EquipHeroCard(row, row->Picture->transform->Position()) : EnterEquip(row);
}

// The row is kept for its cancel button, the card for the deck. Both are set before
// SetEquipColliders, which has to spare this row's button.
void InnerScreenTeam::EnterEquip(const Row& row) {
    EquippingSlot = row;
    EquippingCard = row->CardData;
    row->SetCancelButton(true);
    SetEquipColliders(false);
    ShowTipTOK("ui_team_equip_t", "ui_team_equip_m");
    KivAudio::PlaySound(eSoundFXType::UI_Sheath);
}

// May be called at any time: without a waiting card it returns at once, and so does not hide a tip
// that has nothing to do with equipping.
void InnerScreenTeam::ExitEquip() {
    if (!std::exchange(EquippingCard, nullptr)) return;
    std::exchange(EquippingSlot, {})->SetCancelButton(false);
    SetEquipColliders(true);
    HideTip();
}

// While a card waits for its place, only the slots and its own button take taps.
void InnerScreenTeam::SetEquipColliders(bool active) {
    // Hero mode has no slots to choose, so nothing is switched off there. Switching on works in
    // both modes.
    if (!active && !IsTroopsMode()) return;
    for (const auto& collider : object->GetComponentsInChildren<BoxCollider2D>(true)) {
        // These colliders are left as they are, not switched on.
        const bool stays = collider->GetComponent<UITeam_UnitSlotRefs>() ||
                           (EquippingSlot && collider == EquippingSlot->UseButtonC);
        if (!stays) collider->SetEnabled(active);
    }
    // While a card waits, a slot should take a tap and not start a drag.
    for (const Slot& slot : UnitSlotRefs) slot->SlotDrag->SetEnabled(active);
}

// Returns false and leaves the deck alone for an unknown slot, no card, or a card that is not
// owned or already in the deck, which keeps duplicates out. The card is taken by value because the
// caller's own, such as EquippingCard, is cleared before the end.
bool InnerScreenTeam::EquipTroopCard(Ptr<CardDef> card, const Slot& slot) {
    const int index = GetSlotIndex(slot);
    if (index < 0 || !card || !CanEquipCard(*card)) return false;
    TeamInst& deck = *PlayerManager::CurrentTeam();
    // The card that lay here is simply overwritten. It returns to the collection's count when
    // ResetUnitCards runs below.
    deck.equippedCardsDefIds[size_t(index)] = card->id;
    App::SaveCurrentTeam();
    PopulateUnitSlots(false);
    ResetUnitCards(true);
    KivUITools::FlashAndPop(slot->transform);
    Celebrate(slot->transform->Position());
    KSecrets::Tick(eSecretType::AllSpells);
    ExitEquip();
    return true;
}

void InnerScreenTeam::EquipHeroCard(const Row& row, Vec3 confettiPlace) {
    const int id = row->CardData->id;
    TeamInst& deck = *PlayerManager::CurrentTeam();
    deck.ruvududoCardDefId = id;
    App::SaveCurrentTeam();
    KivUITools::FlashAndPop(row->Picture->transform);
    Celebrate(confettiPlace);
    // If the preview already has this hero in the equipped skin on the stage, it is not built a
    // second time.
    if (const int skinId = PlayerManager::GetEquippedSkinId(id);
        HeroPreview.HeroCardId != id || HeroPreview.SkinId != skinId)
        PopulateHero(id, skinId, {.flash = true, .isNewHero = true});
    PlayHeroAnim(KivRandom::RollChance(ATTACK_CHANCE) ? eRiridArivationType::Attack
                                                      : eRiridArivationType::Victory);
    // The same heroes stay listed in the same order, so the rows are filled again without sorting
    // anew.
    CardsGrid->Populate();
    // Comes after the deck has changed, so it is the new hero who speaks.
    PlayerManager::CurrentRuvududoDef()->PlayVoice(RuvududoVoiceType::Equiped);
}

bool InnerScreenTeam::SwapSlots(const Slot& dragged, const Slot& target) {
    if (!target || target == dragged) return false;
    const auto a = size_t(GetSlotIndex(dragged)), b = size_t(GetSlotIndex(target));
    TeamInst& deck = *PlayerManager::CurrentTeam();
    std::swap(deck.equippedCardsDefIds[a], deck.equippedCardsDefIds[b]);
    App::SaveCurrentTeam();
    // The slots change places together with their ids, so each keeps its own card. With 2 dragged
    // onto 5, the dragged slot becomes entry 5 and is filled with the same card as before. An
    // empty target works the same way.
    std::swap(UnitSlotRefs[a], UnitSlotRefs[b]);
    PopulateUnitSlots(false);
    KivUITools::FlashAndPop(dragged->transform);
    KivUITools::FlashAndPop(target->transform);
    KivAudio::PlaySound(eSoundFXType::UI_Team_Button);
    return true;
}

// The card must not be null; callers check it. The callbacks keep the id and a Ref to the page,
// since both the row and the page may have changed by the time they run.
void InnerScreenTeam::ShowUnitUpgradeOrDetails(const Ptr<CardDef>& card) {
    if (!CanShowCardDetails(*card)) return;
    const Ref<InnerScreenTeam> self = this;
    const int id = card->id;
    PopupCardDetailsRequest request{.card = PlayerManager::cards.GetInst(id),
                                    .cardDef = card,
                                    .hideUpgradeButton = !PlayerManager::GetCardInfo(*card, true).canUpgrade,
                                    .showUseButton = CanEquipCard(*card)};
    // Not yet with the request: after a refusal nothing would bring the page back.
    request.onLevelUpStart = [self] {
        if (self) self->ShowSelf(false, 0);
    };
    request.onLevelUpClose = [self, id] {
        if (self) self->AfterLevelUp(id);
    };
    // The row is looked up only when the button is used, because the list may have moved under the
    // popup.
    request.onUseCallback = [self, id] {
        if (self) self->EnterOrAutoEquip(self->GetCardUI(id));
    };
    KivUI::Show<PopupCardDetails>(std::move(request));
}

// Undoes the fade of onLevelUpStart and shows the new level everywhere. The list is rebuilt first,
// since a level can change the order, and then centered on the card again. The hero is redrawn as
// previewed, which need not be the deck's.
void InnerScreenTeam::AfterLevelUp(int cardId) {
    ResetUnitCards(false);
    CardsGrid->Tick();
    if (IsTroopsMode()) PopulateUnitSlots(false);
    PopulateHero(HeroPreview.HeroCardId, HeroPreview.SkinId, {.flash = IsHeroMode()});
    ShowSelf(true, 0);
    CenterOnCard(cardId);
    // Slot and row are fetched after the rebuild, and either may be absent: the card need not be
    // in the deck, nor its row in reach.
    if (const auto slot = GetUnitSlotUI(cardId)) KivUITools::FlashAndPop(slot->transform);
    if (const auto row = GetCardUI(cardId)) KivUITools::FlashAndPop(row->BodyT);
}
