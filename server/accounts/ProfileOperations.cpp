#include "server/accounts/ProfileOperations.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SecretDef.hpp"
#include "engine/core/Utf8.hpp"
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/Records.hpp"
#include "server/accounts/Rewards.hpp"

constexpr int DAY = 24 * 60 * 60;   // seconds
constexpr int GEMS_FOR_FOLLOWING = 10;

static Ptr<PlayerProfileData> WholeProfileOf(const PlayerClientData& player) {
    auto profile = ProfileOf(player);
    profile->seasonLevel = player.seasonInst->level;
    profile->seasonChallengesComplete = int(std::ranges::count_if(
        player.seasonInst->challenges, [](auto& challenge) { return challenge->collected; }));
    profile->secretsFound = int(std::ranges::count_if(
        player.secrets, [](auto& secret) { return secret->State != eSecretState::NotSeen; }));
    profile->cardCount = int(player.cards.size());

    const auto team = Ptr<TeamInst>::Make(*Find(player.teams, &TeamInst::teamIndex, player.teamId));
    const auto card = [&](int id) { return Find(player.cards, &CardInst::cardDefId, id); };
    team->ruvududoCardInst = card(team->ruvududoCardDefId);
    for (const int id : team->equippedCardsDefIds) team->equippedCardInsts.push_back(card(id));
    profile->mostUsedHeroCardDefId = team->ruvududoCardDefId;
    profile->deck = team;
    return profile;
}

static int CountLetters(std::string_view text) {
    int count = 0;
    for (size_t at = 0; at < text.size(); ++count) Utf8::Next(text, at);
    return count;
}

static bool Rename(PlayerClientData& player, const std::string& name, int64_t nowUnix,
                   std::string& errorToken) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    const int length = CountLetters(name);
    if (length < rules.minNameLength || length > rules.maxNameLength)
        errorToken = length < rules.minNameLength ? "ui_name_too_short" : "ui_name_too_long";
    else if (nowUnix < player.changeNameAfterUnix)
        errorToken = "ui_name_invalid";
    if (!errorToken.empty()) return false;
    player.name = name;
    player.changeNameAfterUnix = nowUnix + rules.nameChangeDays * DAY;
    return true;
}

void AddProfileOperations(Api& api, AccountStore& accounts, const ServerClock& clock) {
    // A refusal is a success, too: the answer tells the player why.
    api.AddForPlayer<ChangeNameRequest, ChangeNameResponse>(
        "player/changeName", [&clock](Account& account, auto& request, auto& response) {
            Rename(account.player, request.newName, clock.UnixSeconds(), response.errorToken);
            response.changeNameAfterUnix = account.player.changeNameAfterUnix;
        });
    api.AddForPlayer<ChangeProfileIconIdRequest, ChangeProfileIconIdResponse>(
        "player/changeProfileIcon", [](Account& account, auto& request, auto& response) {
            response.success = Contains(account.player.ownedProfileIconIds, request.newId);
            if (response.success) account.player.profileIconId = request.newId;
            response.finalIconId = account.player.profileIconId;
        });
    api.AddForPlayer<ViewPlayerProfileRequest, ViewPlayerProfileResponse>(
        "player/viewPlayer", [&accounts](Account&, auto& request, auto& response) {
            const auto other = accounts.Find(request.otherPlayerId);
            response.success = other != nullptr;
            if (other) response.profileData = WholeProfileOf(other->player);
        });
    api.AddForPlayer<ReportPlayerRequest, BaseServerResponse>(
        "player/reportPlayer", [&accounts](Account&, auto& request, auto& response) {
            response.success = accounts.Find(request.otherPlayerId) != nullptr;
        });
    api.AddForPlayer<SocialFollowRequest, SocialFollowResponse>(
        "player/followSocial", [](Account& account, auto& request, auto& response) {
            auto& followed = account.player.followedMedia;
            response.success = request.socialPlatformId > eSocialMediaPlatform::None &&
                               request.socialPlatformId <= eSocialMediaPlatform::Discord &&
                               !Contains(followed, request.socialPlatformId);
            if (response.success) {
                followed.push_back(request.socialPlatformId);
                response.reward = GiveRewards(account.player,
                                              {MakeReward(eRewardType::HardCurrency, -1, GEMS_FOR_FOLLOWING)},
                                              account.Now());
            }
            response.socialPlatforms = followed;
        });

    api.AddForPlayer<LinkFacebookRequest, LinkFacebookResponse>(
        "player/linkFacebookAccount", [&accounts](Account& account, auto& request, auto& response) {
            const auto owner = accounts.FindByFacebookId(request.facebookIdentifier);
            response.platformIdInUse = owner && owner.get() != &account;
            response.success = !request.facebookIdentifier.empty() && !response.platformIdInUse;
            if (response.success) *account.player.facebookData = {request.facebookIdentifier, account.guid};
            response.facebookLink = account.player.facebookData;
        });
    api.AddForPlayer<FacebookUnlinkAccountRequest, BaseServerResponse>(
        "player/unlinkFacebookAccount",
        [](Account& account, auto&, auto&) { *account.player.facebookData = {}; });

    api.AddForPlayer<FoundSecretRequest, BaseServerResponse>(
        "player/foundSecret", [](Account& account, auto& request, auto& response) {
            const auto secret = Find(account.player.secrets, &SecretInst::Type, request.secret);
            response.success = secret && secret->State == eSecretState::NotSeen;
            if (response.success) secret->State = eSecretState::SeenNotCollected;
        });
    api.AddForPlayer<CollectSecretRequest, CollectSecretResponse>(
        "player/collectSecret", [](Account& account, auto& request, auto& response) {
            const auto secret = Find(account.player.secrets, &SecretInst::Type, request.secret);
            const auto def = DefManager::secretsDataFile
                                 ? DefManager::secretsDataFile->GetSecretDef(request.secret)
                                 : nullptr;
            response.success = secret && def && secret->State == eSecretState::SeenNotCollected;
            if (response.success) {
                secret->State = eSecretState::SeenAndCollected;
                response.shardAmount = def->ShardReward;
                account.player.hardCurrency += def->ShardReward;
            }
            response.newShardBalance = account.player.hardCurrency;
        });

    const auto finishTutorial = [](Account& account, auto&, auto&) {
        account.player.finishedTutorial = true;
    };
    api.AddForPlayer<SkipTutorialRequest, BaseServerResponse>("player/skipTutorial", finishTutorial);
    api.AddForPlayer<AuthenticatedServerRequest, BaseServerResponse>("player/completedTutorial",
                                                                     finishTutorial);

    api.AddForPlayer<PurchaseHardForSoftRequest, PurchaseHardForSoftResponse>(
        "player/exchangeHardForSoft", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            response.success = request.hardCurrency > 0 && player.hardCurrency >= request.hardCurrency;
            if (response.success) {
                player.hardCurrency -= request.hardCurrency;
                player.softCurrency += int64_t(float(request.hardCurrency) *
                                               DefManager::globalGameDefs->hardToSoftCurrencyRatio);
            }
            response.newHardCurrency = int(player.hardCurrency);
            response.newSoftCurrency = int(player.softCurrency);
            response.seasonInst = player.seasonInst;
        });
}
