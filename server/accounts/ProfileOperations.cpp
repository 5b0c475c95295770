/*
 * Lets players change what belongs to their own profile: name, icon, social links, secrets and
 * currency. Each handler with something to refuse checks the request against the account and the
 * game's definitions, and alters the account only if the checks pass. Most answers carry the value
 * that now holds, whether it changed or not, so the game can fall back to it after a refusal.
 */
#include "server/accounts/ProfileOperations.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "core/ListExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/SecretDef.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Rewards.hpp"

constexpr size_t LONGEST_SOCIAL_ID = 64;

// The token of what speaks against that name; empty when nothing does.
static std::string RefusalOfName(const PlayerClientData& player, const std::string& name, int64_t nowUnix) {
    // The first check that fails decides the token, so a player who still has to wait hears of
    // that before any fault in the name.
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    if (nowUnix < player.changeNameAfterUnix) return "ui_name_too_soon";
    // An empty name passes this check, since there is no character to object to; the minimum
    // length has to catch it.
    if (!std::ranges::all_of(name, [](unsigned char c) { return IsNameCharacter(c); }))
        return "ui_name_invalid";
    // Lengths are counted in bytes, not in letters.
    if (int(name.size()) < rules.minNameLength) return "ui_name_too_short";
    if (int(name.size()) > rules.maxNameLength) return "ui_name_too_long";
    // A name that trimming would change is refused, not quietly altered.
    return Trimmed(name) == name ? "" : "ui_name_invalid";
}

// Other players' games make the address of a picture of it.
static bool IsSocialId(const std::string& id) {
    // The unsigned type matters: std::isalnum is undefined for negative values, which a plain char
    // can hold.
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
    // Emptiness needs a test of its own, because all_of is true for an empty text.
    return !id.empty() && id.size() <= LONGEST_SOCIAL_ID && std::ranges::all_of(id, isPlain);
}

void AddProfileOperations(Api& api, AccountStore& accounts, const ServerClock& clock) {
    // A refusal is a success, too: the answer tells the player why.
    api.AddForPlayer<ChangeNameRequest, ChangeNameResponse>(
        "player/changeName", [&clock](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            response.errorToken = RefusalOfName(player, request.newName, clock.UnixSeconds());
            if (response.errorToken.empty()) {
                player.name = request.newName;
                // The wait starts anew with each change: 7 days would add 604800 seconds.
                player.changeNameAfterUnix =
                    clock.UnixSeconds() + DefManager::globalGameDefs->nameChangeDays * DAY;
            }
            // Also told after a refusal, so that the game knows when the next change is possible.
            response.changeNameAfterUnix = player.changeNameAfterUnix;
        });
    api.AddForPlayer<ChangeProfileIconIdRequest, ChangeProfileIconIdResponse>(
        "player/changeProfileIcon", [](Account& account, auto& request, auto& response) {
            const auto icon = KivDefinition::LookupDefinition<PlayerProfileIconDef>(request.newId);
            // An unknown id gives no definition, so that has to be tested before ownership.
            response.success = icon && icon->IsOwnedBy(account.player, account.player.cards, account.Now());
            if (response.success) account.player.profileIconId = request.newId;
            response.finalIconId = account.player.profileIconId;
        });
    api.AddForPlayer<SocialFollowRequest, SocialFollowResponse>(
        "player/followSocial", [](Account& account, auto& request, auto& response) {
            auto& followed = account.player.followedMedia;
            const auto& networks = DefManager::shopDefsFile->socialMediaRewards;
            const auto network =
                std::ranges::find(networks, request.socialPlatformId, &SocialRewardDef::platform);
            // Each platform pays once; the entry in followedMedia is what stops a second reward.
            // An unknown platform is refused here, before its reward is read below.
            response.success = network != networks.end() && !Contains(followed, request.socialPlatformId);
            if (response.success) {
                followed.push_back(request.socialPlatformId);
                response.reward =
                    GiveRewards(account.player, {network->reward}, account.Now(), NETWORK_PRIZE);
            }
            response.socialPlatforms = followed;
        });

    api.AddForPlayer<LinkFacebookRequest, LinkFacebookResponse>(
        "player/linkFacebookAccount", [&accounts](Account& account, auto& request, auto& response) {
            const auto owner = accounts.FindByFacebookId(request.facebookIdentifier);
            // Linking the same id again to the account that already has it is allowed; only
            // another owner stands in the way.
            response.platformIdInUse = owner && owner.get() != &account;
            response.success = IsSocialId(request.facebookIdentifier) && !response.platformIdInUse;
            // After a refusal the earlier link stays as it was, and the answer shows it.
            if (response.success) LinkFacebook(account.player, {request.facebookIdentifier, account.guid});
            response.facebookLink = account.player.facebookData;
        });
    // Empties the link in place and keeps the object, since other code, such as the leaderboard,
    // reads through the pointer without a check.
    api.AddForPlayer<FacebookUnlinkAccountRequest, BaseServerResponse>(
        "player/unlinkFacebookAccount",
        [](Account& account, auto&, auto&) { *account.player.facebookData = {}; });

    api.AddForPlayer<FoundSecretRequest, BaseServerResponse>(
        "player/foundSecret", [](Account& account, auto& request, auto& response) {
            const auto secret = Find(account.player.secrets, &SecretInst::Type, request.secret);
            // A secret moves one way, from NotSeen to SeenNotCollected to SeenAndCollected, so
            // reporting it twice fails the second time.
            response.success = secret && secret->State == eSecretState::NotSeen;
            if (response.success) secret->State = eSecretState::SeenNotCollected;
        });
    api.AddForPlayer<CollectSecretRequest, CollectSecretResponse>(
        "player/collectSecret", [](Account& account, auto& request, auto& response) {
            const auto secret = Find(account.player.secrets, &SecretInst::Type, request.secret);
            // The file of secrets may be absent; nothing can be collected then.
            const auto def = DefManager::secretsDataFile
                                 ? DefManager::secretsDataFile->GetSecretDef(request.secret)
                                 : nullptr;
            // The secret must have been reported as found first. The change of state below makes
            // sure that its shards are paid out once.
            response.success = secret && def && secret->State == eSecretState::SeenNotCollected;
            if (response.success) {
                secret->State = eSecretState::SeenAndCollected;
                response.shardAmount = def->ShardReward;
                account.player.hardCurrency += def->ShardReward;
            }
            response.newShardBalance = account.player.hardCurrency;
        });

    api.AddForPlayer<PurchaseHardForSoftRequest, PurchaseHardForSoftResponse>(
        "player/exchangeHardForSoft", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            // The amount is tested first, so Spend is never called with zero or a negative number.
            // Its result decides whether any coins are given.
            response.success =
                request.hardCurrency > 0 && Spend(player, eCurrencyType::HardCurrency, request.hardCurrency);
            if (response.success) {
                // Fractions of a coin are dropped: 3 gems at a ratio of 2.5 give 7 coins.
                player.softCurrency += int64_t(float(request.hardCurrency) *
                                               DefManager::globalGameDefs->hardToSoftCurrencyRatio);
            }
            response.newHardCurrency = int(player.hardCurrency);
            response.newSoftCurrency = int(player.softCurrency);
            response.seasonInst = player.seasonInst;
        });
}
