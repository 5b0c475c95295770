/*
 * Shows one friend or one request for friendship and sends the player's answers and challenges to
 * the server. SetContent stores the data and Refresh paints it; for friends, Tick then keeps the
 * challenge buttons in step with presence, the chosen server and held challenges. A request locks
 * the row through BeginRequest, and both of its callbacks release it before anything else. The
 * answers change PlayerManager and FriendStore by player id and then refresh the page, so they
 * work even if the row has gone.
 */
#include "screens/social/CmpFriendEntry.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/BuildSettings.hpp"
#include "app/Morvane.hpp"
#include "battle_hud/PopupVersus.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/social/CmpFriends.hpp"
#include "screens/social/FriendMessages.hpp"
#include "screens/social/InnerScreenSocial.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(CmpFriendEntry, KivCmp, Backing_KivButton, AcceptButton_KivButton, DenyButton_KivButton,
          AcceptChallengeButton_KivButton, SendChallengeButton_KivButton, Request_Transform,
          AcceptChallenge_Transform, InBattle_Transform, OnlineIcon_Sprite, Picture_Sprite,
          PictureTexture_TextureWidget, NameLabel_Label, GuildLabel_Label, TrophyLabel_Label)

constexpr float NAME_ALONE_Y = 3, NAME_ABOVE_GUILD_Y = 14;

// Answers go by the player's id: when they come, the row that asked may show somebody else.
static void OnInviteAnswer(const AcceptFriendInviteResponse& answer, uint32_t playerId, bool accept,
                           Vec3 place) {
    InnerScreenSocial& page = *InnerScreenSocial::instance;
    // An invite that no longer exists is dropped here as well. Only an attempt to accept gets a
    // message; after a refusal the result is the one the player wanted.
    if (answer.inviteDoesntExist) {
        PlayerManager::RemoveInviteFromPlayer(playerId);
        if (accept) TellWhenHubIsFree(ErrorMessage("ui_friends_accept_invite_doesnt_exist"));
    } else if (answer.friendListFull || answer.otherFriendListFull) {
        // A full list leaves the invite in place, so it can still be accepted once there is room.
        // If both lists are full, the player's own is named.
        const char* token = answer.friendListFull ? "ui_friend_accept_friend_list_full"
                                                  : "ui_friend_accept_other_friend_list_full";
        ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText(token), place);
    } else if (answer.success && accept) {
        PlayerManager::AcceptInviteFromPlayer(playerId);
        // Stored before the refresh below, so that the new friend's row can show the presence at
        // once.
        if (answer.hasPresenceData) FriendStore::PresenceOf(playerId) = *answer.presenceData;
    } else if (answer.success) {
        PlayerManager::RemoveInviteFromPlayer(playerId);
    } else {
        App::TellThatItFailed();
    }
    page.RefreshFriends();
}

static void OnChallengeAnswer(const SendFriendChallengeResponse& answer, uint32_t playerId) {
    const char* refusal = RefusalOf(answer);
    if (!refusal) {
        // A player who has gone elsewhere meanwhile does not wait for the friend.
        if (answer.success && IsHubFree(eMainSelectionType::Social))
            Morvane::ShowSearchingPopup(answer.challengeData);
        return;
    }
    // Three refusals also show that the local data is stale, and correct it before the refresh: a
    // friend reported as offline loses the challenge button when Tick next reads the presence. The
    // others change nothing and skip the refresh.
    TellWhenHubIsFree(ErrorMessage(refusal));
    if (answer.notFriends)
        PlayerManager::RemoveFriend(playerId);
    else if (answer.notOnline)
        FriendStore::PresenceOf(playerId).online = false;
    else if (answer.differentVersion && !answer.serverNotValid)
        FriendStore::PresenceOf(playerId).version.clear();
    else
        return;   // the next attempt may succeed
    InnerScreenSocial::instance->RefreshFriends();
}

Ref<CmpFriendEntry> CmpFriendEntry::Spawn(const Ref<Transform>& parent) {
    const auto row = ObjFromPrefab<CmpFriendEntry>(parent);
    // A row may come back from earlier use with the flag still set, since the release of
    // BeginRequest ignores a row that has changed its player.
    row->_inServerRequest = false;
    return row;
}

void CmpFriendEntry::OnFirstSpawn() {
    const auto wire = [](const Ref<KivButton>& button, std::function<void()> action) {
        // The check runs at each tap and not at wiring, because the hub's state changes in
        // between.
        button->clickCallback = [action = std::move(action)] {
            if (AllowClick()) action();
        };
    };
    wire(Backing_KivButton, [this] { Morvane::ShowProfilePopup(PlayerId()); });
    wire(AcceptButton_KivButton, [this] { HandleFriendRequest(true); });
    wire(DenyButton_KivButton, [this] { HandleFriendRequest(false); });
    wire(SendChallengeButton_KivButton, [this] { SendChallengeClicked(); });
    wire(AcceptChallengeButton_KivButton,
         [this] { InnerScreenSocial::instance->AcceptChallengeFrom(PlayerId()); });
}

void CmpFriendEntry::SetContent(const Ptr<FriendData>& data, const Ref<CmpFriends>& cmpFriends) {
    friendData = data;
    _cmpFriends = cmpFriends;
    Refresh();
}

uint32_t CmpFriendEntry::PlayerId() const { return friendData->id; }

void CmpFriendEntry::Refresh() {
    const bool isFriend = friendData->type == eFriendSectionType::Friend;
    SetActiveTo(OnlineIcon_Sprite, isFriend);
    OnlineIcon_Sprite->SetSprite(FriendStore::PresenceOf(PlayerId()).online ? "IconPlayerOn"
                                                                            : "IconPlayerOff");
    ProfilePicture::Show(friendData->profileIconId, Picture_Sprite, PictureTexture_TextureWidget,
                         friendData->facebookId);
    NameLabel_Label->SetText(friendData->name);
    GuildLabel_Label->SetText(friendData->guildName);
    SetLocalY(NameLabel_Label->transform, friendData->guildName.empty() ? NAME_ALONE_Y : NAME_ABOVE_GUILD_Y);
    TrophyLabel_Label->SetText(ToCommaString(friendData->trophies));
    SetActiveTo(Request_Transform, friendData->type == eFriendSectionType::Request);
    // Tick sets the three below for a friend. For a request it returns at once, so they are hidden
    // here.
    if (isFriend) return Tick(0);
    SetActiveTo(InBattle_Transform, false);
    SetActiveTo(AcceptChallenge_Transform, false);
    SetActiveTo(SendChallengeButton_KivButton, false);
}

void CmpFriendEntry::Tick(float) {
    // While a request is under way the buttons keep their state; after the release the next Tick
    // corrects them.
    if (friendData->type != eFriendSectionType::Friend || _inServerRequest) return;
    const KVServerConnection& connection = *Morvane::serverConnection;
    const FriendPresenceData& presence = FriendStore::PresenceOf(PlayerId());
    const bool isHeld = _cmpFriends->store.HasChallengeFromPlayer(PlayerId());
    // A challenge needs a friend who is online with the same version, a chosen server and no
    // versus popup on the screen.
    const bool canMeet = presence.online && connection.bestServerIndex != -1 &&
                         !KivUI::IsShowingUI<PopupVersus>() && presence.version == BuildSettings::VERSION;
    SetActiveTo(InBattle_Transform, presence.online && presence.inBattle);
    SetActiveTo(AcceptChallenge_Transform, canMeet && isHeld);
    // Through isHeld, accept and send exclude each other. A friend in battle whose challenge is
    // held can show both the battle mark and accept; without a held challenge only the mark
    // remains.
    SetActiveTo(SendChallengeButton_KivButton,
                canMeet && !isHeld && !connection.pingInProgress && !presence.inBattle);
}

bool CmpFriendEntry::AllowClick() { return HubTakesTaps(); }

// Marks the row as busy and returns the release, without which the row would stay locked. The
// release compares ids because a reused row may have a request of its own under way for another
// player.
std::function<void()> CmpFriendEntry::BeginRequest() {
    _inServerRequest = true;
    return [self = Ref(this), id = PlayerId()] {
        if (self && self->PlayerId() == id) self->_inServerRequest = false;
    };
}

void CmpFriendEntry::HandleFriendRequest(bool accept) {
    if (_inServerRequest) return;
    const auto release = BeginRequest();
    // The place is measured now and captured by value, since the row may have moved or gone by the
    // time the answer comes.
    KivApiServer::SendRequest<AcceptFriendInviteResponse>(
        "friends/acceptInvite", With<AcceptFriendInviteRequest>(PlayerId(), accept),
        [release, accept, id = PlayerId(),
         place = Vec3(transform->Position().x, Backing_KivButton->widget->WorldBounds().Max().y, 0)](
            AcceptFriendInviteResponse& answer) {
            release();
            OnInviteAnswer(answer, id, accept, place);
        },
        [release] {
            release();
            App::TellThatItFailed();
        });
}

void CmpFriendEntry::SendChallengeClicked() {
    const KVServerConnection& connection = *Morvane::serverConnection;
    // Without a chosen server the tap starts the search and sends nothing. The test also keeps -1
    // from being cast to a huge index below.
    if (connection.bestServerIndex == -1) return Morvane::instance->FindBestLobbyServer();
    if (_inServerRequest) return;
    const auto release = BeginRequest();
    const ServerSettings& server = connection.ServerList()[size_t(connection.bestServerIndex)];
    KivApiServer::SendRequest<SendFriendChallengeResponse>(
        "friends/sendChallenge",
        With<SendFriendChallengeRequest>(PlayerId(), server.serverAddress, server.serverPort),
        [release, id = PlayerId()](SendFriendChallengeResponse& answer) {
            release();
            OnChallengeAnswer(answer, id);
        },
        [release] {
            release();
            App::TellThatItFailed();
        });
}
