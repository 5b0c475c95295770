#include "screens/seasons/ArenaLadderRows.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/TimedReleaseDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/cards/ShowCard.hpp"
#include "ui/Colors.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUITools.hpp"
#include "ui/UIBase.hpp"

KV_RECORD(UIArenaSmallRefs, BaseRefs, Arena_KivButton, Split_Transform, Trophy_Transform,
          ArenaArrow_Transform, Ring_Transform, SplitName_Label, LeagueName_Label, TrophyValue_Label,
          ArenaIcon_Sprite, Arena_Sprite, Split_Sprite)
KV_RECORD(UIArenaCardRefs, BaseRefs)
KV_RECORD(UIArenaLargeRefs, BaseRefs, Top_Transform, HeroCard_UIArenaCardRefs, Gains_Transform,
          Locks_Transform, ArenaName_Label, ArenaAvailableIn_Label, LeagueName_Label, TrophyValue_Label,
          GoldValue_Label, ArenaIcon_Sprite, LeagueIcon_Sprite, LeagueGlow_Sprite, TroopsGrid_Grid)

using enum eTimedReleaseState;

static eTimedReleaseState StateOf(const TimedReleaseDef& def) { return def.CurrentReleaseState(UtcNow()); }
static bool IsArenaLocked(const ArenaDef& arena) {
    return PlayerManager::HighestArenaTier() < arena.tierNumber;
}
static void Announce(const Ref<Transform>& part) { KivUITools::FlashAndPop(part, 0.15f, 0.15f); }

static Color LeagueColor(int tier) {
    static const Color COLORS[] = {{1, 0.96f, 0.88f, 1}, {0.78f, 0.96f, 0.54f, 1}, {0.66f, 0.91f, 1, 1},
                                   {1, 0.76f, 0.6f, 1},  {1, 0.92f, 0.45f, 1},     {0.95f, 0.75f, 1, 1}};
    return tier >= 0 && tier < int(std::size(COLORS)) ? COLORS[tier] : Color();
}

void UIArenaSmallRefs::ShowLeague(const char* token) {
    ArenaData = nullptr;
    SplitName_Label->SetText(KivLoc::GetText(token));
    Split_Sprite->SetSprite(SvIndex == 0 ? "SeasonTile_Gold" : "SeasonTile_Blue");
    SetActiveTo(Split_Transform, true);
    SetActiveTo(Arena_KivButton, false);
}

void UIArenaSmallRefs::ShowArena(const Ptr<ArenaDef>& arena) {
    const eTimedReleaseState state = StateOf(*arena);
    const bool dim = IsArenaLocked(*arena) || state == Mystery;
    ArenaData = arena;
    releaseState = int(state);
    SetActiveTo(Split_Transform, false);
    SetActiveTo(Arena_KivButton, true);
    SetActiveTo(ArenaArrow_Transform, arena->tierNumber == PlayerManager::ArenaTier());
    SetActiveTo(Trophy_Transform, state == Available && IsArenaLocked(*arena));
    TrophyValue_Label->SetText(ToCommaString(std::max(arena->trophyUpperLimit, 0)));
    Arena_Sprite->SetSprite(dim ? "SeasonTile_Taken" : "ListRow");
    ArenaIcon_Sprite->SetSprite(state == Mystery ? ArenaDef::MYSTERY_ARENA_SPRITE_NAME : arena->SmallImage());
    ArenaIcon_Sprite->SetColor(dim ? Colors::DISABLED_COLOR : Color());
    LeagueName_Label->SetText(arena->LeagueName());
    LeagueName_Label->SetColor(LeagueColor(arena->tierNumber));
    Arena_KivButton->clickSoundId = int(dim ? eSoundFXType::UIUnitLocked : eSoundFXType::UI_SheathOnly);
    ShowHot();
}

void UIArenaSmallRefs::ShowHot() { SetActiveTo(Ring_Transform, SvHot); }

void UIArenaSmallRefs::Refresh() {
    if (!ArenaData || int(StateOf(*ArenaData)) == releaseState) return;
    ShowArena(ArenaData);
    Announce(Arena_KivButton->transform);
}

void UIArenaCardRefs::Show(const Ptr<CardDef>& card) {
    CardData = card;
    SetActiveTo(object, bool(card));
    if (!card) return;
    const eTimedReleaseState state = StateOf(*card);
    const bool isOwned = PlayerManager::IsCardOwned(card->id), isHidden = !isOwned && state == Mystery;
    releaseState = int(state);
    const auto look = GetComponent<CardPicture>();
    look->Show(isHidden ? nullptr : card);
    look->picture->SetColor(isOwned && state == Available ? Color() : Colors::DISABLED_COLOR);
    SetActiveTo(transform->Find("CardLock"), state == Locked);
    GetComponent<KivButton>()->clickCallback = [card, isHidden] {
        KivAudio::PlaySound(isHidden ? eSoundFXType::UIUnitLocked : eSoundFXType::UI_Sheath);
        if (!isHidden) ShowCardDetails(card);
    };
}

void UIArenaCardRefs::Refresh() {
    if (!CardData || int(StateOf(*CardData)) == releaseState) return;
    Show(CardData);
    Announce(transform);
}

std::vector<Ref<UIArenaCardRefs>> UIArenaLargeRefs::TroopCards() const {
    return TroopsGrid_Grid->object->GetComponentsInChildren<UIArenaCardRefs>(true);
}

void UIArenaLargeRefs::ShowArena(const Ptr<ArenaDef>& arena) {
    const eTimedReleaseState state = StateOf(*arena);
    ArenaData = arena;
    releaseState = int(state);

    Ptr<CardDef> hero;
    std::vector<Ptr<CardDef>> troops;
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        if (!card->enabled || card->arenaUnlockId != arena->id || StateOf(*card) == NotAvailable) continue;
        if (card->IsHeroCard()) hero = card;
        if (card->IsTroopCard() || card->IsSpellCard()) troops.push_back(card);
    }
    std::ranges::stable_sort(troops, {}, &CardDef::rarity);
    HeroCard_UIArenaCardRefs->Show(hero);
    const auto places = TroopCards();
    for (size_t i = 0; i < places.size(); ++i) places[i]->Show(i < troops.size() ? troops[i] : nullptr);
    TroopsGrid_Grid->Reposition();

    SetActiveTo(Gains_Transform, state == Available);
    GoldValue_Label->SetText(ToCommaString(arena->goldWinMin) + "-" + ToCommaString(arena->goldWinMax));
    TrophyValue_Label->SetText(ToCommaString(std::max(arena->trophyUpperLimit, 0)));
    LeagueIcon_Sprite->SetSprite(arena->LeagueIconName());
    LeagueName_Label->SetColor(LeagueColor(arena->tierNumber));
    LeagueGlow_Sprite->SetColor(LeagueColor(arena->tierNumber));
    ArenaIcon_Sprite->SetSprite(state == Mystery ? ArenaDef::MYSTERY_ARENA_SPRITE_NAME : arena->LargeImage());
    ArenaName_Label->SetText(state == Mystery ? KivLoc::GetText("ui_common_coming_soon") : arena->Name());
    ArenaAvailableIn_Label->SetText(state == Locked ? arena->AvailableInString() : "");
    SetActiveTo(Locks_Transform, IsArenaLocked(*arena) || state != Available);
}

void UIArenaLargeRefs::Refresh() {
    if (!ArenaData) return;
    const eTimedReleaseState state = StateOf(*ArenaData);
    if (int(state) != releaseState) {
        ShowArena(ArenaData);
        Announce(Top_Transform);
        if (state == Available) {
            KivAudio::PlaySound(eSoundFXType::ArenaUnlockFanfare);
            KivAudio::PlaySound(eSoundFXType::ArenaUnlockSound);
        }
    }
    if (state == Locked) ArenaAvailableIn_Label->SetText(ArenaData->AvailableInString());
    for (const auto& card : TroopCards()) card->Refresh();
}
