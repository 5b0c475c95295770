/*
 * Logs games in and carries out the simple account requests of players. A login looks for the
 * account by the device's identity, then by the platform's, and makes one when neither is known.
 * It then renews the session's secrets, brings the account up to the present, saves it and fills
 * the answer. AddTo registers all this with the Api, together with two words for developers. The
 * handlers given to AddForPlayer change the account they receive and leave saving to their caller.
 */
#include "server/accounts/AccountService.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/PurchaseServiceRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/SettingsDef.hpp"
#include "engine/core/Cipher.hpp"
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/GrownAccount.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Rewards.hpp"
#include "server/accounts/SeasonOperations.hpp"
#include "server/accounts/StoreStock.hpp"
#include <stdexcept>
#include <sys/random.h>

constexpr size_t SESSION_KEY = 32;   // bytes

static Bytes MakeSecret(size_t size) {
    Bytes secret(size);
    // getrandom may fail or give fewer bytes than asked. Either throws, as the rest of the secret
    // would be zeros.
    if (getrandom(secret.data(), size, 0) != ssize_t(size)) throw std::runtime_error("No random numbers");
    return secret;
}

static std::string MakeHexSecret() { return Cipher::Md5(MakeSecret(32)); }
static bool IsHexSecret(const std::string& text) {
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

// Easy to read out to a friend: no letter or digit that looks like another. Different for every account.
static std::string MakePlayerCode(uint32_t id) {
    constexpr std::string_view LETTERS = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    std::string code;
    // The product wraps at 32 bits and its factor is odd, so different ids give different
    // products. Seven letters out of 32 hold 35 bits, so none of it is lost. Id 1 gives
    // 2654435761, whose remainders 17, 13, 30, 14, 3, 15 and 2 spell TP8QDRC.
    for (uint64_t rest = id * 2654435761u; code.size() < 7; rest /= LETTERS.size()) {
        code += LETTERS[rest % LETTERS.size()];
    }
    return code;
}

// An identity at a games service, or none when the player is not signed in there.
static std::string PlatformId(const char* service, const std::string& id) {
    // The service's name in front keeps equal ids of two services apart. An empty id must stay
    // empty, since the store finds no account for an empty text.
    return id.empty() ? std::string() : service + id;
}

static bool IsLanguage(eKivLocLanguage language) {
    // The number comes from the game's request and may be anything.
    return int(language) >= 0 && language < eKivLocLanguage::Count;
}

void AccountService::AddTo(Api& api) {
    AddLogins(api);
    AddPlayerOperations(api);
    api.Controls().Add("grown", GROWN_ACCOUNT_USAGE, [this](const DevControls::Words& words) {
        const Ptr<Account> account = MakeAccount("", "", eNewAccount::FinishedPlayer);
        // The first word is the command itself. When the others are of no use, the account is
        // dropped unsaved and its id goes to the next one.
        if (!GrowAccount(*account, {words.begin() + 1, words.end()})) return HttpAnswer{.status = 400};
        accounts.Save(account);
        return HttpAnswer{.body = account->guid};
    });
    api.Controls().Add("crowd", "COUNT: makes so many accounts", [this](const DevControls::Words& words) {
        if (words.size() != 2) return HttpAnswer{.status = 400};
        // One transaction for the whole crowd: it costs one commit, and a failure leaves none of
        // them. A count of zero or less makes none.
        accounts.Together([&] {
            for (int left = DevControls::Number(words[1]); left > 0; --left) {
                const Ptr<Account> account = MakeAccount("", "", eNewAccount::FinishedPlayer);
                MakeOneOfCrowd(*account);
                // Has to come before the next MakeAccount, which would otherwise get the same id
                // again.
                accounts.Save(account);
            }
        });
        return HttpAnswer{};
    });
}

void AccountService::AddLogins(Api& api) {
    api.Add<EditorLoadPlayerRequest, LoadPlayerResponse>(
        "editor/login",
        [this](auto& request, auto& response) { LogIn(request.guid, "", request.language, response); });
    api.Add<AndroidLoadPlayerRequest, LoadPlayerResponse>(
        "android/login", [this](auto& request, auto& response) {
            LogIn(request.guid, PlatformId("google:", request.googlePlayId), request.language, response);
        });
    api.Add<IOSLoadPlayerRequest, LoadPlayerResponse>("ios/login", [this](auto& request, auto& response) {
        LogIn(request.guid, PlatformId("gamecenter:", request.gameCenterId), request.language, response);
    });

    api.AddForPlayer<AndroidLinkAccountRequest, AndroidLinkAccountResponse>(
        "android/linkAccount", [this](Account& account, auto& request, auto& response) {
            const std::string platformId = PlatformId("google:", request.googlePlayId);
            const Ptr<Account> owner = accounts.FindByPlatformId(platformId);
            // Linking again to one's own account is no conflict. Another owner must be refused
            // here, because the store's unique index would make the save fail.
            response.platformIdInUse = owner && owner.get() != &account;
            response.success = !platformId.empty() && !response.platformIdInUse;
            if (!response.success) return;
            account.platformId = platformId;
            account.player.connectedWithPlatform = true;
        });
    api.AddForPlayer<AndroidUnlinkAccountRequest, BaseServerResponse>(
        "android/unlinkAccount", [](Account& account, auto&, auto&) {
            // From here on a login finds this account by its guid alone, and another account may
            // take the platform identity.
            account.platformId.clear();
            account.player.connectedWithPlatform = false;
        });
}

void AccountService::LogIn(const std::string& guid, const std::string& platformId, eKivLocLanguage language,
                           LoadPlayerResponse& response) {
    // A known guid wins: the platform identity is then not looked at, even if it belongs to
    // another account.
    Ptr<Account> account = accounts.FindByGuid(guid);
    if (!account) account = accounts.FindByPlatformId(platformId);   // the player's second device
    const bool isNew = !account;
    if (isNew) account = MakeAccount(guid, platformId, newAccounts);

    PlayerClientData& player = account->player;
    // A game that missed the answer to its first login logs in again, and that is still its first
    // session. A new account gets true and keeps it while isLoginUnheard is set; the first login
    // after that is cleared gives false.
    player.isFirstSession = isNew || (account->isLoginUnheard && player.isFirstSession);
    // An unknown language leaves the one that was chosen before.
    if (IsLanguage(language)) player.settings->language = language;
    player.authToken = MakeHexSecret();   // a session on another device ends here
    // The match servers look both keys up here.
    player.clientWriteKeyEncoded = Cipher::ToBase64(MakeSecret(SESSION_KEY));
    player.serverWriteKeyEncoded = Cipher::ToBase64(MakeSecret(SESSION_KEY));
    account->answered = {};   // the game counts its requests anew
    PlaceEmotes(player);
    // Goes before Restock, which is given lastSeenUnix as its time.
    PassTime(*account, clock.UnixSeconds());
    Restock(player, account->lastSeenUnix);
    BeginDay(*account);
    const auto endedSeasons = GiveEndOfSeasonRewards(*account);
    const auto season = SeasonWithNews(*account);
    account->isLoginUnheard = true;
    // Before the answer is filled: if saving throws, the game must not get a token and keys that
    // the store does not have.
    accounts.Save(account);

    response.newAccountData = {isNew, account->guid, !account->platformId.empty()};
    // The seasons below are set on this record and not on the account's own, so they are part of
    // this answer and are not saved.
    response.playerData = Ptr<PlayerClientData>::Make(player);
    response.playerData->unclaimedSeasonRewards = endedSeasons;
    response.playerData->seasonInst = season;
    SafeInvoke(onLogin, *response.playerData);
}

Ptr<Account> AccountService::MakeAccount(const std::string& guid, const std::string& platformId,
                                         eNewAccount kind) {
    auto account = Ptr<Account>::Make();
    // A game that comes from another server keeps its identity: it leads back to the account there.
    account->guid = IsHexSecret(guid) ? guid : MakeHexSecret();
    account->platformId = platformId;
    // NextId gives the same number until an account with it is saved, so a caller saves this one
    // before making another. The player code below is derived from the id.
    account->player.id = accounts.NextId();
    account->player.playerCode = MakePlayerCode(account->player.id);
    account->player.connectedWithPlatform = !platformId.empty();
    FillNewAccount(*account, kind, clock.UnixSeconds());
    return account;
}

void AccountService::AddPlayerOperations(Api& api) {
    api.AddForPlayer<LostAnswerRequest, LostAnswerResponse>(
        "player/lostAnswer", [](Account& account, auto& request, auto& response) {
            // One answer is remembered for each account. If that is number 7, a game asking for 7
            // gets it again and need not repeat the change, while 6 counts as not carried out.
            response.wasCarriedOut = request.lostId == account.answered.id;
            if (response.wasCarriedOut) response.answer = account.answered.answer;
        });
    api.AddForPlayer<SaveSettingsRequestData, BaseServerResponse>(
        "player/saveSettings", [](Account& account, auto& request, auto& response) {
            // Tested before anything is written, so a refused request changes none of the
            // settings.
            response.success = IsLanguage(request.language);
            if (!response.success) return;
            MorvanePlayerSettings& settings = *account.player.settings;
            settings.musicEnabled = request.musicEnabled;
            settings.soundEnabled = request.soundEnabled;
            settings.enableTapFx = request.enableTapFx;
            settings.notificationsDisabled = request.notificationsDisabled;
            settings.language = request.language;
        });
    api.AddForPlayer<SetSettingValueRequest, SetSettingValueResponse>(
        "player/setSettingValue", [](Account& account, auto& request, auto& response) {
            for (const auto& setting : request.settings) {
                const auto def = KivDefinition::LookupDefinition<SettingsDef>(setting->settingId);
                // Each setting stands for itself: one that is unknown or out of range is left out,
                // and the answer lists those that were taken.
                if (!def || !IsInRange(setting->selectedIndex, def->settingRanges)) continue;
                *Hold(account.player.settingInsts, &SettingsInst::settingId, setting->settingId) = *setting;
                response.settings.push_back(setting);
            }
        });
    api.AddForPlayer<AuthenticatedServerRequest, SawPPResponse>(
        "player/sawNewestPrivacyPolicy", [this](Account& account, auto&, auto& response) {
            // The server's time, and the same value in the answer as in the account.
            response.privacyPolicySeenUnix = account.player.privacyPolicySeenUnix = clock.UnixSeconds();
        });
    api.AddForPlayer<UpdateSeenFlagsRequest, BaseServerResponse>(
        "player/updateSeenFlags",
        [](Account& account, auto& request, auto&) { account.player.seenFlags = request.seenFlags; });

    // This and the next are answered without a change to the account.
    api.AddForPlayer<SendLoadTimeRequest, BaseServerResponse>("player/setLoadTime",
                                                              [](auto&, auto&, auto&) {});
    api.AddForPlayer<TrackTabClickRequest, BaseServerResponse>("player/trackTabClick",
                                                               [](auto&, auto&, auto&) {});
}
