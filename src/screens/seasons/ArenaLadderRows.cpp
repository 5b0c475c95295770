/*
 * Fills the small rows and large pages of the arena ladder and keeps them in step with timed
 * releases. The widgets are lent to list entries by SvIndex, so each filling has to set or hide
 * whatever the last entry left behind. A filling also stores the entry and its release state in
 * the widget. RefreshReleases later compares that state with the present one and refills and
 * announces what has changed, while the click handlers read the stored card or row at the moment
 * of the click.
 */
#include "screens/seasons/ArenaLadderRows.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/seasons/PopupArenaLadder.hpp"
#include "screens/team/PopupCardDetails.hpp"
#include "ui/Colors.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUITools.hpp"

KV_RECORD(UIArenaSmallRefs, BaseRefs, ArenaButton_KivButton, Split_Transform, Trophy_Transform,
          ArenaArrow_Transform, Ring_Transform, SplitName_Label, LeagueName_Label, TrophyValue_Label,
          ArenaIcon_Sprite, ArenaButton_Sprite, Split_Sprite, Lines_Grid, Climbed_Sprite, Pole_Sprite)
KV_RECORD(UIArenaCardRefs, BaseRefs, CardLock_Transform)
KV_RECORD(UIArenaLargeRefs, BaseRefs, Top_Transform, Trophy_Transform, Gold_Transform, Locks_Transform,
          ArenaName_Label, ArenaAvailableIn_Label, LeagueName_Label, TrophyValue_Label, GoldValue_Label,
          ArenaIcon_Sprite, LeagueIcon_Sprite, LeagueGlow1_Sprite, LeagueGlow2_Sprite, TroopsGrid_Grid,
          HeroCard_UIArenaCardRefs)

using enum eTimedReleaseState;

constexpr float POP_SECONDS = 0.15f, POP_AMOUNT = 0.15f;
constexpr float OUTER_GLOW_ALPHA = 0.5f;

static eTimedReleaseState StateOf(const TimedReleaseDef& def) { return def.CurrentReleaseState(UtcNow()); }
// Goes by the highest tier ever reached, while IsCurrentArena goes by the present one. A player
// who has dropped from tier 5 to 4 still has arena 5 unlocked, but the arrow stands at 4.
static bool IsArenaLocked(const ArenaDef& arena) {
    return PlayerManager::HighestArenaTier() < arena.tierNumber;
}
static bool IsCurrentArena(const ArenaDef& arena) { return PlayerManager::ArenaTier() == arena.tierNumber; }
static std::string TrophiesFor(const ArenaDef& arena) {
    return ToCommaString(std::max(arena.trophyUpperLimit, 0));
}
// A mystery card that the player already owns is no secret. CardData must not be null, so callers
// test it first.
static bool IsSecret(const UIArenaCardRefs& card) {
    return card.ReleaseState == Mystery && !PlayerManager::IsCardOwned(card.CardData->id);
}

void UIArenaLargeRefs::OnCreated() {
    TroopCardRefs = TroopsGrid_Grid->object->GetComponentsInChildren<UIArenaCardRefs>(true);
}

// Gives null for a tier without an entry in LeagueColors; callers then leave the colours as they
// are.
const LeagueColor_t* PopupArenaLadder::GetLeagueColor(int tier) const {
    return InBounds(LeagueColors, tier) ? &LeagueColors[size_t(tier)] : nullptr;
}

// Each row has an arrow of its own, so that none can stay behind on a row that is lent to another arena.
void PopupArenaLadder::PopulateArenaSmall(UIArenaSmallRefs& row) {
    // SvIndex has to be a valid index here. An entry without an arena is a split heading: it gets
    // its ribbon and its stretch of pole, and the function ends before anything that needs an
    // arena.
    const auto& [arena, splitToken] = ArenaSmallList[size_t(row.SvIndex)];
    row.ArenaData = arena;
    row.ReleaseState = arena ? StateOf(*arena) : NotAvailable;
    SetActiveTo(row.Split_Transform, !arena);
    SetActiveTo(row.ArenaButton_KivButton, bool(arena));
    PopulatePole(row);
    if (!arena) {
        row.SplitName_Label->SetText(KivLoc::GetText(splitToken));
        return row.Split_Sprite->SetSprite(row.SvIndex == 0 ? "LadderRibbon_Gold" : "LadderRibbon_Blue");
    }

    const bool isMystery = row.ReleaseState == Mystery, dim = IsArenaLocked(*arena) || isMystery;
    SetActiveTo(row.ArenaArrow_Transform, IsCurrentArena(*arena));
    SetActiveTo(row.Ring_Transform, row.SvHot);
    SetActiveTo(row.Trophy_Transform, row.ReleaseState == Available && IsArenaLocked(*arena));
    row.TrophyValue_Label->SetText(TrophiesFor(*arena));
    row.Lines_Grid->Reposition();
    row.ArenaButton_Sprite->SetSprite(dim ? "SeasonTile_Taken" : "ListRow_Lit");
    row.ArenaIcon_Sprite->SetSprite(isMystery ? ArenaDef::MYSTERY_ARENA_SPRITE_NAME : arena->SmallImage());
    row.ArenaIcon_Sprite->SetColor(dim ? Colors::DISABLED_COLOR : Color::WHITE);
    row.LeagueName_Label->SetText(arena->LeagueName());
    if (const auto colors = GetLeagueColor(arena->tierNumber)) {
        row.LeagueName_Label->SetEffectColor(colors->Effect);
        row.LeagueName_Label->SetGradient(colors->Top, colors->Bottom);
    }
    row.ArenaButton_KivButton->clickSoundId =
        int(dim ? eSoundFXType::UIUnitLocked : eSoundFXType::UI_SheathOnly);
    // Holds the row itself, not its arena, so SvHot is read at the click. A row that is already
    // hot does nothing.
    row.ArenaButton_KivButton->clickCallback = [this, &row] {
        if (!row.SvHot) ArenaSmallGrid_KivHotGrid->CenterOnItem(&row);
    };
}

// It is golden as far as the player has come.
void PopupArenaLadder::PopulatePole(UIArenaSmallRefs& row) const {
    SetActiveTo(row.Pole_Sprite, row.SvIndex > 0);
    // Looks only at the entries above this row. If those are arenas 5 and 4 and the player's
    // highest tier is 4, arena 4 is unlocked and the pole is golden; with only arena 5 above, it
    // is not.
    SetActiveTo(row.Climbed_Sprite,
                std::any_of(ArenaSmallList.begin(), ArenaSmallList.begin() + row.SvIndex,
                            [](auto& above) { return above.Arena && !IsArenaLocked(*above.Arena); }));
}

void PopupArenaLadder::PopulateArenaLarge(UIArenaLargeRefs& page) {
    const Ptr<ArenaDef> arena = page.ArenaData = ArenaLargeList[size_t(page.SvIndex)];
    // Taken once, so that the arena's own parts agree even if a release falls due meanwhile.
    // RefreshReleases compares against this stored value.
    const eTimedReleaseState state = page.ReleaseState = StateOf(*arena);
    PopulateArenaCards(page);

    SetActiveTo(page.Gold_Transform, state == Available);
    page.GoldValue_Label->SetText(ToCommaString(arena->goldWinMin) + "-" + ToCommaString(arena->goldWinMax));
    SetActiveTo(page.Trophy_Transform, state == Available);
    page.TrophyValue_Label->SetText(TrophiesFor(*arena));
    page.LeagueIcon_Sprite->SetSprite(arena->LeagueIconName());
    if (const auto colors = GetLeagueColor(arena->tierNumber)) {
        page.LeagueName_Label->SetGradient(colors->Top, colors->Bottom);
        page.LeagueGlow1_Sprite->SetColor(colors->Glow);
        page.LeagueGlow2_Sprite->SetColor(colors->Glow);
        page.LeagueGlow2_Sprite->SetAlpha(OUTER_GLOW_ALPHA);
    }
    page.ArenaIcon_Sprite->SetSprite(state == Mystery ? ArenaDef::MYSTERY_ARENA_SPRITE_NAME
                                                      : arena->LargeImage());
    page.ArenaName_Label->SetText(state == Mystery ? KivLoc::GetText("ui_common_coming_soon")
                                                   : arena->Name());
    // The locks stand for either reason, a tier not yet reached or an arena not yet released. The
    // countdown belongs to the Locked state alone.
    SetActiveTo(page.Locks_Transform, IsArenaLocked(*arena) || state != Available);
    SetActiveTo(page.ArenaAvailableIn_Label, state == Locked);
    if (state == Locked) page.ArenaAvailableIn_Label->SetText(arena->AvailableInString());
}

void PopupArenaLadder::PopulateArenaCards(UIArenaLargeRefs& page) {
    Ptr<CardDef> hero;   // further ones stand among the small cards
    std::vector<Ptr<CardDef>> small;
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        if (!card->enabled || card->arenaUnlockId != page.ArenaData->id || StateOf(*card) == NotAvailable)
            continue;
        // The exchange puts each hero in the large place and hands back the one that stood there.
        // With heroes A and then B, A yields null and nothing is added; B yields A, which joins
        // the small cards. The last hero found keeps the large place.
        const auto beside = card->IsHeroCard() ? std::exchange(hero, card) : card;
        if (beside && beside->cardType != eCardType::Engine) small.push_back(beside);
    }
    std::ranges::stable_sort(small, CardDef::RarityComparer);
    // Fits the list to the card slots. With 8 slots, 5 cards are followed by 3 nulls, which
    // PopulateArenaCard hides; of 10 cards the last 2 in the sorted order are dropped.
    small.resize(page.TroopCardRefs.size());
    PopulateArenaCard(*page.HeroCard_UIArenaCardRefs, hero);
    for (size_t i = 0; i < small.size(); ++i) PopulateArenaCard(*page.TroopCardRefs[i], small[i]);
    page.TroopsGrid_Grid->Reposition();
}

void PopupArenaLadder::PopulateArenaCard(UIArenaCardRefs& card, const Ptr<CardDef>& cardDef) {
    // Stored before the early return, so that an empty slot does not keep its former card.
    // RefreshReleases and ClickedArenaCard both test for null.
    card.CardData = cardDef;
    SetActiveTo(card.object, bool(cardDef));
    if (!cardDef) return;
    // Has to be set before IsSecret is asked, which reads it.
    card.ReleaseState = StateOf(*cardDef);
    const bool isBright = PlayerManager::IsCardOwned(cardDef->id) && card.ReleaseState == Available;
    const auto look = card.GetComponent<CardPicture>();
    look->Show(IsSecret(card) ? nullptr : cardDef);
    look->picture->SetColor(isBright ? Color::WHITE : Colors::DISABLED_COLOR);
    SetActiveTo(card.CardLock_Transform, card.ReleaseState == Locked);
    card.GetComponent<KivButton>()->clickCallback = [this, &card] { ClickedArenaCard(card); };
}

void PopupArenaLadder::ClickedArenaCard(const UIArenaCardRefs& card) {
    if (!card.CardData || IsSecret(card)) return void(KivAudio::PlaySound(eSoundFXType::UIUnitLocked));
    const auto details = KivUI::Show<PopupCardDetails>(
        PopupCardDetailsRequest{.card = PlayerManager::cards.GetInst(card.CardData->id),
                                .cardDef = card.CardData,
                                .hideUpgradeButton = true});
    if (!details) return;
    FadeOutSelf();
    // The ladder may be gone before the details are closed, so the callback checks for it before
    // fading it back in.
    details->closeCallback = [self = Ref(this)] {
        if (self) self->FadeInSelf();
    };
    KivAudio::PlaySound(eSoundFXType::UI_Sheath);
}

// Rows that are lent to no entry still hold their last arena.
static bool ShowsArena(const UIArenaRefs& row) { return row.SvIndex >= 0 && row.ArenaData; }

// Refilling stores the new state, so a change is announced once and not again on the next call.
// The countdown text is renewed on each call while an arena is Locked.
void PopupArenaLadder::RefreshReleases() {
    for (const auto& page : ArenaLargeRefs) {
        if (!ShowsArena(*page)) continue;
        if (StateOf(*page->ArenaData) != page->ReleaseState) {
            PopulateArenaLarge(*page);
            Announce(page->transform);
            if (page->ReleaseState == Available) PlayUnlockSounds();
        }
        if (page->ReleaseState == Locked)
            page->ArenaAvailableIn_Label->SetText(page->ArenaData->AvailableInString());
        // If the page was refilled just above, its cards already hold fresh states and are
        // normally passed over. This loop is for cards whose release changes apart from their
        // arena's.
        for (const auto& card : page->TroopCardRefs) {
            if (!card->CardData || StateOf(*card->CardData) == card->ReleaseState) continue;
            PopulateArenaCard(*card, card->CardData);
            Announce(card->transform);
        }
    }
    for (const auto& row : ArenaSmallRefs) {
        if (!ShowsArena(*row) || StateOf(*row->ArenaData) == row->ReleaseState) continue;
        PopulateArenaSmall(*row);
        Announce(row->ArenaButton_KivButton->transform);   // the row's own scale is the list's
    }
}

void PopupArenaLadder::Announce(const Ref<Transform>& part) {
    KivUITools::FlashAndPop(part, POP_SECONDS, POP_AMOUNT);
}

void PopupArenaLadder::PlayUnlockSounds() {
    KivAudio::PlaySound(eSoundFXType::ArenaUnlockFanfare);
    KivAudio::PlaySound(eSoundFXType::ArenaUnlockSound);
}
