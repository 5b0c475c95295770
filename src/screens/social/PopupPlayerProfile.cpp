/*
 * Shows a player's profile: name, picture, statistics and deck, with buttons that suit either the
 * player's own profile or somebody else's. SetContent clears the last showing and hides the
 * window, then TransInCR takes the own profile from PlayerManager or starts FetchCR to ask for
 * another. Both ways lead through ShowCR to SetCurrentProfile, which fills everything from
 * currentProfile. A failed fetch sets isRefused and closes the popup, and OnClosed then tells the
 * player. Adding and removing friends are requests whose answers refresh only the bottom buttons.
 */
#include "screens/social/PopupPlayerProfile.hpp"
#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/App.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/cards/CmpUnitPortrait.hpp"
#include "screens/social/CmpPlayerProfileStat.hpp"
#include "screens/social/FriendMessages.hpp"
#include "screens/social/InnerScreenSocial.hpp"
#include "screens/social/PopupChangeName.hpp"
#include "screens/social/PopupProfilePicture.hpp"
#include "screens/social/PopupReportPlayer.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/PopupCopyDeck.hpp"
#include "screens/team/PopupSecrets.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmpGrid.hpp"
#include "ui/KivUI.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/UITooltip.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(PopupPlayerProfileContent, void, playerId)
KV_RECORD(PopupPlayerProfile, PopupWindow, NameLabel_Label, GuildLabel_Label, LevelLabel_Label,
          CodeLabel_Label, ManaValue_Label, DpsValue_Label, HealthValue_Label, Picture_Sprite,
          PictureTexture_TextureWidget, AfterName_Transform, Verified_Transform, NewIcon_Transform,
          FriendCode_Transform, Pending_Transform, FirstStats_Grid, SecondStats_Grid, UpperCards_Grid,
          LowerCards_Grid, Buttons_KivCmpGrid, PictureButton_KivButton, NameButton_KivButton,
          AddButton_KivButton, RemoveButton_KivButton, CopyButton_KivButton, ReportButton_KivButton)

constexpr size_t STATS_IN_FIRST_COLUMN = 6, CARDS_IN_UPPER_ROW = 4;
constexpr float NAME_ALONE_Y = 0, NAME_ABOVE_GUILD_Y = 14;
constexpr float VERIFIED_WIDTH = 46;
constexpr int WAIT_TEXT_DEPTH = 1000;

// None for a castle that this game does not know.
static std::optional<float> EngineHealth(const PlayerProfileData& profile) {
    // The deck names a card, and the card's typeDefId names the engine, so both lookups must
    // succeed.
    const auto card = KivDefinition::LookupDefinition<CardDef>(profile.deck->engineCardDefId);
    const auto engine = card ? KivDefinition::LookupDefinition<EngineDef>(card->typeDefId) : nullptr;
    if (!engine) return std::nullopt;
    const auto& levels = DefManager::globalGameDefs->levelDefs;
    float bonus = 0;
    // Level n counts the first n entries, and InBounds ends the loop for a level beyond the table.
    // Bonuses are added up and not compounded: at level 3 with 0.05 and 0.1 among entries 0 to 2,
    // a base health of 2000 becomes 2000 * 1.15 = 2300.
    for (int i = 0; i < profile.level && InBounds(levels, i); ++i)
        if (levels[size_t(i)]->upgradeType == ePlayerLevelUpgradeType::EngineHPBonus)
            bonus += levels[size_t(i)]->upgradeValue;
    return engine->GetAttribVal(Attrib::Health, 1) * (1 + bonus);
}

static std::string ArenaText(const ArenaDef& arena) {
    // The arena with id 0 has a text of its own and shows no tier number.
    if (arena.id == 0) return KivLoc::GetText("training_arena_tier_number");
    return TextWith("tier_number", "{NUMBER}", std::to_string(arena.tierNumber));
}

static TeamStats StatsOf(const TeamInst& deck) {
    TeamStats totals;
    const auto& slots = deck.equippedCardsDefIds;
    for (size_t i = 0; i < slots.size(); ++i) {
        const auto owned = GetValueOrDefaultAt(deck.equippedCardInsts, int(i));
        const auto card = KivDefinition::LookupDefinition<CardDef>(slots[i]);
        if (!owned || !card) continue;
        // Each card adds its share of the average, so no division is needed at the end: four cards
        // costing 3, 4, 5 and 4 give 0.75 + 1 + 1.25 + 1 = 4.
        totals.avgManaCost += float(card->manaCost) / float(slots.size());
        const auto troop = KivDefinition::LookupDefinition<TeamFighterDef>(card->typeDefId);
        // Comes after the mana, since cards that are no troops cost mana too but add nothing to
        // health or damage. The totals cover the equipped slots only, without the ruvududo card
        // that ShowDeck puts in front.
        if (!card->IsTroopCard() || !troop) continue;
        totals.totalHP += troop->CardHealth(owned->level);
        totals.totalDPS += troop->CardDPS(owned->level);
    }
    return totals;
}

void PopupPlayerProfile::OnCreated() {
    instance = this;
    const int click = int(eSoundFXType::UI_Click), knock = int(eSoundFXType::UIUnitLocked);
    PictureButton_KivButton->clickCallback = [] { KivUI::Show<PopupProfilePicture>(); };
    NameButton_KivButton->clickCallback = [this] { ChangeName(); };
    AddButton_KivButton->Subscribe([this] { AddClicked(); }, knock);
    RemoveButton_KivButton->Subscribe([this] { RemoveClicked(); }, knock);
    CopyButton_KivButton->Subscribe([this] { CopyDeckClicked(); }, click);
    ReportButton_KivButton->Subscribe(
        [this] { KivUI::Show<PopupReportPlayer>(ReportContent{currentProfile->playerId}); }, click);
    // Paired with the Remove in OnDestroyed; without that the event would go on calling a popup
    // that no longer exists.
    ProfilePicture::OnChanged.Add(this, &PopupPlayerProfile::ReupdateProfileIcon);
}

void PopupPlayerProfile::OnDestroyed() {
    ProfilePicture::OnChanged.Remove(this, &PopupPlayerProfile::ReupdateProfileIcon);
    PopupWindow::OnDestroyed();
}

void PopupPlayerProfile::SetContent(const UIContent& given) {
    content = given.As<PopupPlayerProfileContent>();
    // Until a new profile has come this stays null, which OnGainFocus tests for. isFetching is
    // left as it is, because a request from an earlier showing may still be under way.
    currentProfile = nullptr;
    isRefused = false;
    // Only the dimmed background appears at first; ShowCR brings the window back once there is
    // something to fill it with.
    SetActiveTo(Window_Transform, false);
}

Routine PopupPlayerProfile::TransInCR() {
    TakeOverlay();
    co_yield FadeInCR(Dim_Sprite, dimAlpha);
    if (content->playerId == PlayerManager::PlayerId())
        co_yield ShowCR(PlayerManager::GetMyProfileData());
    else
        StartRoutine(FetchCR());
}

Routine PopupPlayerProfile::ShowCR(Ptr<PlayerProfileData> profile) {
    const auto window = Window_Transform->GetComponent<Panel>();
    SetActiveTo(Window_Transform, true);
    // The window is active but transparent while SetCurrentProfile fills it, so neither the last
    // player's data nor a half-filled window is seen before the pop.
    window->SetAlpha(0);
    Window_Transform->SetLocalScale(Vec3(1));
    SetCurrentProfile(profile);
    KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical);
    co_yield TransPopCR(window, true);
}

Routine PopupPlayerProfile::FetchCR() {
    // Also covers the wait for an earlier request, so the player sees the sign from the start.
    SetWaiting(true);
    // Used twice: first to let an earlier request finish, then to wait for the one sent here. The
    // flag has to be raised between the two, or the second wait would end at once.
    const KeepWaiting fetching{[this] { return isFetching; }};
    co_yield fetching;   // the mediator takes one at a time
    isFetching = true;
    // Shared with the callback, which may run after this coroutine and its locals are gone; a
    // plain local taken by reference would then be written to after its end.
    const auto came = std::make_shared<Ptr<PlayerProfileData>>();
    PlayerDataMediator::ViewPlayerProfile(content->playerId, [this, came](Ptr<PlayerProfileData> profile) {
        isFetching = false;
        *came = std::move(profile);
    });
    co_yield fetching;
    SetWaiting(false);
    // The player may have closed the popup during the wait, and then the answer is dropped without
    // a message.
    if (IsTransOut()) co_return;
    if (*came) co_yield ShowCR(*came);
    // A null profile is how a failure shows itself. The flag must be set before Close, because
    // OnClosed reads it.
    isRefused = !*came;
    if (isRefused) Close();
}

void PopupPlayerProfile::OnClosed() {
    // The message waits for the closing, so it does not lie on top of an empty popup.
    if (isRefused) KivUI::Show<PopupDialogue>(ErrorMessage("ui_social_no_answer"));
}

void PopupPlayerProfile::OnGainFocus() {
    // Secrets may have been collected in the window that ClickedEgg opens. Before a profile is set
    // secretStat may not exist yet, hence the first test.
    if (currentProfile && ourProfile) UpdateSecretsFound();
}

void PopupPlayerProfile::SetCurrentProfile(const Ptr<PlayerProfileData>& profile) {
    currentProfile = profile;
    // Set before AddStats, which reaches UpdateSecretsFound and so reads both this and
    // currentProfile.
    ourProfile = profile->playerId == PlayerManager::PlayerId();
    AddStats();
    GuildLabel_Label->SetText(profile->guildName);
    LevelLabel_Label->SetNumber(profile->level);
    SetActiveTo(Verified_Transform, profile->verified);
    // Has to follow the guild label and the verified mark, since the name's place depends on both.
    RefreshName(profile->name);
    ProfilePicture::Show(profile->profileIconId, Picture_Sprite, PictureTexture_TextureWidget,
                         profile->facebookId);
    SetActiveTo(FriendCode_Transform, ourProfile);
    // This is the player's own code whoever is shown, which is right because its container is
    // visible only on the own profile.
    CodeLabel_Label->SetText(PlayerManager::PlayerCode());
    ShowDeck();
    SetActiveTo(Buttons_KivCmpGrid, !profile->isOurProfile);
    RefreshBottomButtons();
    SetActiveTo(PictureButton_KivButton, profile->isOurProfile);
    SetActiveTo(NameButton_KivButton, profile->isOurProfile);
    RefreshNewIcon();
    PopulateTeamStats();
}

void PopupPlayerProfile::AddStats() {
    // The old rows go first, as AddStat picks the column by the number of rows in this list.
    KivCmp::CleanupKivCmpList(stats);
    const PlayerProfileData& profile = *currentProfile;
    AddStat("ui_current_trophies", ToCommaString(profile.trophies));
    AddStat("ui_most_trophies", ToCommaString(profile.highestTrophies));
    AddStat("ui_wins", ToCommaString(profile.wins));
    AddStat("ui_stellar_wins", ToCommaString(profile.stellarWins));
    // Rows that cannot be worked out are left out and later ones move up. With both castle and
    // arena known, these fill the first column's six places and the season opens the second;
    // without the castle, the season's level becomes the sixth row of the first.
    if (const auto health = EngineHealth(profile))
        AddStat("ui_engine_hp", ToCommaString(RoundToInt(*health)));
    if (const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(profile.tier))
        AddStat("ui_common_current_arena", ArenaText(*arena));
    const auto& seasons = DefManager::seasonsDataFile;
    // Both the data file and a current season may be missing, and either case drops the two season
    // rows together.
    if (const auto season = seasons ? seasons->CurrentSeason(KivApiServer::CurrentDateTime()) : nullptr) {
        AddStat("ui_season_level", std::to_string(profile.seasonLevel));
        AddStat("ui_season_progress", Formatted("{0}/{1}", profile.seasonChallengesComplete,
                                                seasons->GetChallengesForSeason(season->id).size()));
    }
    AddStat("ui_common_cards_found",
            Formatted("{0}/{1}", profile.cardCount, KivDefinition::GetEnabledCount<CardDef>()));
    if (const auto hero = KivDefinition::LookupDefinition<CardDef>(profile.mostUsedHeroCardDefId))
        AddStat("ui_common_fav_hero", hero->Name());
    // Kept apart from the list because its value changes while the popup is open. It starts empty,
    // and UpdateSecretsFound fills it straight away.
    secretStat = AddStat("ui_secrets_found", "", "Icon_Egg", [this] { ClickedEgg(); });
    UpdateSecretsFound();
    FirstStats_Grid->Reposition();
    SecondStats_Grid->Reposition();
}

Ref<CmpPlayerProfileStat> PopupPlayerProfile::AddStat(const char* token, const std::string& value,
                                                      const std::string& icon,
                                                      std::function<void()> iconClick) {
    // Counted before the new row is added: with 5 rows in the list the next still goes to the
    // first column, with 6 it goes to the second.
    const auto& column = stats.size() < STATS_IN_FIRST_COLUMN ? FirstStats_Grid : SecondStats_Grid;
    stats.push_back(CmpPlayerProfileStat::Spawn(column->transform));
    stats.back()->SetContent(KivLoc::GetText(token), value, icon, false, std::move(iconClick));
    return stats.back();
}

void PopupPlayerProfile::UpdateSecretsFound() {
    // The total always comes from this game's own progress, also for somebody else, whose profile
    // supplies only the number found.
    const auto ours = KSecrets::GetProgress();
    secretStat->SetValue(
        Formatted("{0}/{1}", ourProfile ? ours.found : currentProfile->secretsFound, ours.total));
    secretStat->SetNotif(ourProfile && KSecrets::HasCollectable());
}

void PopupPlayerProfile::ShowDeck() {
    KivCmp::CleanupKivCmpList(units);
    const auto add = [this](int cardId, const Ptr<CardInst>& owned) {
        // Counted before the portrait is added. The ruvududo card comes first, so the upper row
        // holds it and the first three equipped cards, and the rest go to the lower row.
        const auto& row = units.size() < CARDS_IN_UPPER_ROW ? UpperCards_Grid : LowerCards_Grid;
        units.push_back(CmpUnitPortrait::Spawn(row->transform));
        // A card without an instance is shown at level 1. The list of instances may be shorter
        // than that of ids, which GetValueOrDefaultAt below turns into such an empty one.
        units.back()->SetContent(cardId, {.level = owned ? owned->level : 1});
    };
    const TeamInst& deck = *currentProfile->deck;
    add(deck.ruvududoCardDefId, deck.ruvududoCardInst);
    for (size_t i = 0; i < deck.equippedCardsDefIds.size(); ++i)
        add(deck.equippedCardsDefIds[i], GetValueOrDefaultAt(deck.equippedCardInsts, int(i)));
    UpperCards_Grid->Reposition();
    LowerCards_Grid->Reposition();
}

void PopupPlayerProfile::PopulateTeamStats() {
    const TeamStats totals = StatsOf(*currentProfile->deck);
    // Shown with one decimal, so 3.625 reads 3.6; damage and health are rounded to whole numbers.
    ManaValue_Label->SetText(Localized(Formatted("{0:0.0}", totals.avgManaCost)));
    DpsValue_Label->SetText(ToCommaString(RoundToInt(totals.totalDPS)));
    HealthValue_Label->SetText(ToCommaString(RoundToInt(totals.totalHP)));
    if (!KivPlatform::IsTooltipON()) return;
    for (const auto& [value, token] : {std::pair(ManaValue_Label, "ui_tooltip_team_mana"),
                                       std::pair(DpsValue_Label, "ui_tooltip_team_dps"),
                                       std::pair(HealthValue_Label, "ui_tooltip_team_hp")})
        UITooltipReceiverEX::SetTooltipEX(value->transform->Parent()->object, KivLoc::GetText(token));
}

void PopupPlayerProfile::RefreshBottomButtons() {
    const bool isFriend = PlayerManager::IsFriend(currentProfile->playerId);
    SetActiveTo(Pending_Transform, currentProfile->hasPendingInvite);
    // A player who is neither a friend nor invited gets the add button. A pending invitation
    // replaces it with the mark, and a friend gets the remove button.
    SetActiveTo(AddButton_KivButton, !isFriend && !currentProfile->hasPendingInvite);
    SetActiveTo(RemoveButton_KivButton, isFriend);
    // Comes last, so that the grid is laid out with the buttons as they have just been switched.
    Buttons_KivCmpGrid->Reposition();
}

void PopupPlayerProfile::RefreshName(const std::string& newName) {
    NameLabel_Label->SetText(newName);
    const auto& name = NameLabel_Label->transform;
    // Without a guild the name stands alone at 0; with one it moves up to 14 to make room.
    SetLocalY(name, GuildLabel_Label->GetText().empty() ? NAME_ALONE_Y : NAME_ABOVE_GUILD_Y);
    // Measured after SetText, so the width is that of the new name. With the label at x 10 and a
    // printed width of 200 the end is 210; a visible verified mark pushes what follows to 256.
    const float end = name->LocalPosition().x + NameLabel_Label->PrintedSize().x;
    SetLocalX(AfterName_Transform, end + (Verified_Transform->object->IsActive() ? VERIFIED_WIDTH : 0));
}

void PopupPlayerProfile::RefreshNewIcon() {
    SetActiveTo(NewIcon_Transform, ourProfile && ScreenMain::ShouldShowNewIcon());
}

void PopupPlayerProfile::ReupdateProfileIcon() {
    // Reads the player's live data, because currentProfile still holds the picture from when it
    // was made.
    const PlayerClientData& player = *PlayerManager::playerData;
    // The event fires for the player's own picture, which must not replace that of somebody else
    // on show.
    if (ourProfile)
        ProfilePicture::Show(player.profileIconId, Picture_Sprite, PictureTexture_TextureWidget,
                             player.facebookData->facebookId);
}

void PopupPlayerProfile::ChangeName() {
    const int64_t wait = PlayerManager::playerData->changeNameAfterUnix - KivApiServer::CurrentUnixTime();
    // The wait is in seconds. If a change is allowed after 1000 and it is now 940, the text says
    // 60 seconds; the window opens from 1001 on, when the difference is negative.
    if (wait >= 0) {
        const std::string time = ToTimeLeftString(TimeSpan::FromSeconds(wait));
        const Bounds button = NameButton_KivButton->widget->WorldBounds();
        // Rises from the middle of the button's upper edge, in world coordinates.
        return ScreenOverlay::instance->ShowScrollingText(TextWith("ui_change_name_in", "{TIMESPAN}", time),
                                                          {button.center.x, button.Max().y, 0},
                                                          {.depth = WAIT_TEXT_DEPTH});
    }
    KivAudio::PlaySound(eSoundFXType::UI_ButtonSheathWhoosh);
    KivUI::Show<PopupChangeName>();
}

void PopupPlayerProfile::AddClicked() {
    const auto invite = [&](auto then, auto otherwise) {
        // Wraps the answer: the button's state is settled first through then, and the message
        // follows when the screen is free. The content is remembered to recognise the showing that
        // asked, since the same popup may be opened for another player before the answer comes.
        const auto tell = [popup = Ref(this), asked = content, then](const char* refusal) {
            then(refusal);
            // By then it may show somebody else.
            WhenFreeOn(popup && popup->content == asked ? popup : nullptr, [refusal] {
                KivUI::Show<PopupDialogue>(refusal ? ErrorMessage(refusal)
                                                   : SuccessMessage("ui_invite_friend_request_sent"));
            });
        };
        SendInvite(currentProfile->playerCode, tell, otherwise);
    };
    AskOnce(invite, [this](const char* refusal) {
        // A null refusal means that the invitation was accepted for sending, so the profile is
        // marked as pending and the add button goes.
        currentProfile->hasPendingInvite = !refusal;
        RefreshBottomButtons();
    });
}

void PopupPlayerProfile::RemoveClicked() {
    // The id is copied now, so the answer removes the player who was asked about, even if the
    // popup shows another by then.
    const auto remove = [id = currentProfile->playerId](auto then, auto otherwise) {
        const auto forget = [id, then](BaseServerResponse&) {
            // The local list changes only after the server has agreed, and before then() is
            // called: that leads to RefreshBottomButtons, which looks the friend up again.
            PlayerManager::RemoveFriend(id);
            // The social screen may not have been created, and then there is no list to redraw.
            if (InnerScreenSocial::instance) InnerScreenSocial::instance->RefreshFriends();
            then();
        };
        Ask<BaseServerResponse>("friends/removeFriend", With<RemoveFriendRequest>(id), forget, otherwise);
    };
    AskOnce(remove, [this] { RefreshBottomButtons(); });
}

void PopupPlayerProfile::CopyDeckClicked() {
    KivUI::Show<PopupCopyDeck>(PopupCopyDeckContent{currentProfile->deck, currentProfile->name});
}

void PopupPlayerProfile::ClickedEgg() {
    // The egg has a click handler on every profile, but only the player's own leads to the
    // secrets.
    if (ourProfile) KivUI::Show<PopupSecrets>();
}
