/*
 * Turns what screens want into requests to KivApiServer and brings the answers back to them, in
 * many cases by way of PlayerManager. Ask is the usual path: a successful answer goes to a merge
 * function, any other end to `otherwise`. Methods that treat refusals differently call
 * KivApiServer::SendRequest themselves, and those that use HandOn leave the merging to their
 * caller. Chest operations share curChestServerAction, which BeginChestAction claims before a
 * request and EndChestAction frees after it. PlayerManager::playerData has to exist before answers
 * are merged into it.
 */
#include "account/PlayerDataMediator.hpp"
#include "account/ChestServiceRecords.hpp"
#include "account/DeckServiceRecords.hpp"
#include "account/GameServiceRecords.hpp"
#include "account/KivApiServer.hpp"
#include "account/MatchResultRecords.hpp"
#include "account/PlayerManager.hpp"
#include "account/PlayerServiceRecords.hpp"
#include "account/ProfileServiceRecords.hpp"
#include "account/SeasonServiceRecords.hpp"
#include "account/StoreServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "core/CallbackExtensions.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"

// Merges a successful answer with `merge`. Every other end of the request is `otherwise`.
template <class Response, class Request, class F> static void
Ask(const std::string& endpoint, const Ptr<Request>& request, F merge, std::function<void()> otherwise) {
    // `otherwise` goes in twice: once inside the answer's handler for refusals, once as the
    // request's own end. An empty one is passed on empty, which tells the server's queue that
    // nobody waits for this request.
    KivApiServer::SendRequest<Response>(
        endpoint, request,
        [merge = std::move(merge), otherwise](Response& answer) {
            // Both branches have to be void for this expression to compile, so a merge function
            // must not return a value.
            answer.success ? merge(answer) : SafeInvoke(otherwise);
        },
        otherwise);
}

// For answers that the caller merges.
template <class Response> static auto HandOn(std::function<void(const Response&)> callback) {
    // The answer lives only as long as this call, because SendRequest reads it into a local
    // record. A callback that needs parts of it later must copy them.
    return [callback = std::move(callback)](const Response& answer) { SafeInvoke(callback, answer); };
}

// Callers fill the record by position, with a leading {} for the first part, which keeps its
// defaults. The values must follow the order in which the record declares them: two of the same
// type in the wrong order would still compile.
template <class Request> static Ptr<Request> With(Request request) {
    return Ptr<Request>::Make(std::move(request));
}

static void MergeStep(int newFtueStep) {
    // An answer with -1 leaves the step as it is: a player at step 3 stays at 3, while an answer
    // with 4 moves them on.
    if (newFtueStep != -1) PlayerManager::playerData->newFtueStep = newFtueStep;
}

void PlayerDataMediator::StaticCleanup() {
    // A request dropped by the reload no longer calls back, so nothing else would reset these two.
    // Left set, they would turn away each later profile view and chest operation. ChestActionEnded
    // is not raised here.
    inViewPlayerProfileRequest = false;
    curChestServerAction = eChestServerAction::None;
}

void PlayerDataMediator::SetCurrentTeam(int teamIndex) {
    // Nobody hears how this ends, and the team held in PlayerManager is not touched here.
    KivApiServer::SendRequest("player/setCurrentTeam", With<SetCurrentTeamRequest>({{}, teamIndex}), {});
}

void PlayerDataMediator::UpdateTeamInstRequest(const TeamInst& team) {
    const auto request = With<SaveTeamRequestData>(
        {{}, team.teamIndex, team.ruvududoCardDefId, team.engineCardDefId, team.equippedCardsDefIds});
    // What gets stored is the team in the server's answer, not the one that was sent. A refusal
    // therefore leaves PlayerManager as it was.
    Ask<SaveTeamInstanceResponse>(
        "player/saveTeam", request, [](auto& answer) { PlayerManager::teams.AddInst(answer.team, true); },
        nullptr);
}

void PlayerDataMediator::CopyDeck(int slotIndex, const TeamInst& team, Callback<bool> callback) {
    const auto request = With<CopyDeckRequest>(
        {{}, slotIndex, team.ruvududoCardDefId, team.equippedCardsDefIds, team.engineCardDefId});
    Ask<CopyDeckResponse>(
        "player/copyDeck", request,
        [callback](auto& answer) {
            // The answer may bring several decks. All are stored before the callback hears true,
            // so it can read the copy from PlayerManager. False stands for a refusal and for a
            // missing answer alike.
            for (const auto& deck : answer.decks) PlayerManager::teams.AddInst(deck, true);
            SafeInvoke(callback, true);
        },
        [callback] { SafeInvoke(callback, false); });
}

void PlayerDataMediator::UpgradeCard(const CardInst& card, Callback<const UpgradeCardResponse&> callback,
                                     Callback<> otherwise) {
    Ask<UpgradeCardResponse>(
        "player/upgradeCard", With<UpgradeCardRequest>({{}, card.cardDefId}),
        [callback](auto& answer) {
            // The level, card, wildcards, balance and stats are taken from the answer as they are,
            // with no cost worked out on the device. The callback comes last and finds all of them
            // in place.
            PlayerManager::SetPlayerLevelAndXpFromServer(answer.newLevel, answer.newXp);
            PlayerManager::cards.AddInst(answer.card, true);
            for (const auto& wildcard : answer.wildcards) PlayerManager::wildcards.AddInst(wildcard, true);
            PlayerManager::SetSoftCurrencyFromServer(answer.newSoftCurrencyBalance);
            PlayerManager::SyncStats(answer.stats);
            PlayerSeasonInst& season = *PlayerManager::playerData->seasonInst;
            // The season is replaced only by a newer state of itself. If the device holds season
            // 12 and the answer speaks of 13, the one held stays as it is.
            if (season.seasonId == answer.seasonInst->seasonId) OverwriteInst(season, *answer.seasonInst);
            SafeInvoke(callback, answer);
        },
        std::move(otherwise));
}

void PlayerDataMediator::EquipSkin(int cardDefId, int skinId, Callback<> callback, Callback<> otherwise) {
    Ask<EquipSkinResponse>(
        "player/equipSkin", With<EquipSkinRequest>({{}, cardDefId, skinId}),
        [callback](auto& answer) {
            // The server sends back equipped skins as a list, so the loop takes over each one it
            // names rather than just the skin that was asked for.
            for (const auto& skin : answer.equippedSkins) PlayerManager::skinsEquipped.AddInst(skin, true);
            SafeInvoke(callback);
        },
        std::move(otherwise));
}

// The hub shows the old balances until the player is back there, and counts up to the new ones.
static void LetHubCountUp(int64_t softCurrency, int64_t hardCurrency) {
    const PlayerClientData& player = *PlayerManager::playerData;
    const auto& overlay = ScreenOverlay::instance;
    // Without an overlay there is nothing to prepare, and with both balances unchanged there is
    // nothing to count. A change in one of the two is enough to go on.
    if (!overlay || (player.softCurrency == softCurrency && player.hardCurrency == hardCurrency)) return;
    overlay->useGoalCurrencys = true;
    overlay->goalSoftCurrency = softCurrency - player.softCurrency;
    overlay->goalHardCurrency = hardCurrency - player.hardCurrency;
}

// Expects a successful answer. The order matters in three places: the highest tier, the balances
// and the losses are each compared with the answer's effect before the old value is gone.
static void MergeMatchResults(const MatchResultsResponse& answer) {
    PlayerClientData& player = *PlayerManager::playerData;
    // Kept from before the tier and trophies are merged, because the end of this function compares
    // it with what the merge has left.
    const int highestTier = player.highestTier;
    PlayerManager::SetChests(answer.chests);
    // Has to come before the balances are set. Afterwards the old and new amounts would be equal,
    // and the hub would have nothing to count.
    LetHubCountUp(answer.newSoftCurrencyBalance, answer.newHardCurrencyBalance);
    PlayerManager::SetSoftAndHardCurrencyFromServer(answer.newSoftCurrencyBalance,
                                                    answer.newHardCurrencyBalance);
    PlayerManager::SetArenaTierFromServer(answer.newTier);
    PlayerManager::SetTrophiesFromServer(answer.newTrophyAmount, answer.newHighestTrophies);
    PlayerManager::SyncStats(answer.stats);
    PlayerManager::UpdateQuests(answer.quests);
    MergeStep(answer.newFtueStep);
    PlayerSeasonInst& season = *player.seasonInst;
    // A season that is not valid yet takes whatever the server sends. A valid one is replaced only
    // under the same seasonId, so that an answer about another season does not overwrite it.
    if (!season.valid || season.seasonId == answer.season->seasonId) OverwriteInst(season, *answer.season);
    for (const auto& bonus : answer.dailyBonusInitiatives) PlayerManager::dbis.AddInst(bonus, true);

    // Must be read before the losses are overwritten below. With 7 losses held and 8 in the answer
    // it becomes true, with 7 and 7 false. It covers everything since the last merge, which can be
    // more than one match.
    player.lostPreviousMatch = player.losses < answer.newLosses;
    player.wins = answer.newWins;
    player.losses = answer.newLosses;
    player.draws = answer.newDraws;
    player.longestStreak = answer.newLongestStreak;
    player.stellarWins = answer.newStellarWins;
    player.trainingBattlesWon = answer.trainingBattlesWon;
    player.crownEnergy = answer.crownEnergy;
    PlayerManager::UpdatePlayerScheduledOffers(answer.scheduledOfferData);

    // Only a new highest tier gets past here. Going from 4 to 5 sets the mark and saves it on the
    // device, so that it outlasts this run; staying at 4, or falling back to a lower tier, does
    // neither.
    if (player.highestTier <= highestTier) return;
    PlayerManager::persistentDeviceData->showUnlockedTier = true;
    PlayerManager::persistentDeviceData->Save();
}

void PlayerDataMediator::CheckMatchResults(Callback<const MatchResultsResponse&> callback,
                                           Callback<> otherwise) {
    // Goes past Ask, which would send a refusal to `otherwise`. Here the callback gets each answer
    // and has to look at `success` itself, while PlayerManager changes only when that is true.
    KivApiServer::SendRequest<MatchResultsResponse>(
        "player/checkMatchResults", Ptr<AuthenticatedServerRequest>::Make(),
        [callback](MatchResultsResponse& answer) {
            if (answer.success) MergeMatchResults(answer);
            SafeInvoke(callback, answer);
        },
        std::move(otherwise));
}

// Chests

static bool BeginChestAction(eChestServerAction action) {
    // Checks and claims in one call. A caller that gets false must return without sending
    // anything; one that gets true must see to it that EndChestAction runs on each way out, or no
    // further chest operation can begin.
    if (PlayerDataMediator::curChestServerAction != eChestServerAction::None) return false;
    PlayerDataMediator::curChestServerAction = action;
    return true;
}

static void EndChestAction(bool success) {
    // Cleared before the event is raised, so that a listener finds no action running and can begin
    // the next one at once.
    PlayerDataMediator::curChestServerAction = eChestServerAction::None;
    PlayerDataMediator::ChestActionEnded(success);
}
// Takes no arguments, so that it can serve directly as the `otherwise` of a request.
static void FailChestAction() { EndChestAction(false); }

static void ShowRewards(const Ptr<RewardData>& reward, const ChestInst& chest) {
    Morvane::OnRewardReceived({Ptr<OpenChestData>::Make(reward, chest.chestDefId)}, eMainSelectionType::Home);
}

template <class Response, class Request, class F>
static void AskForChests(const std::string& endpoint, const Ptr<Request>& request, F merge) {
    // The new chests are in PlayerManager before `merge` runs, and the action ends only after it.
    // A chest operation begun from within `merge` is therefore ignored. A refusal leaves the
    // chests alone and reports false to the listeners.
    Ask<Response>(
        endpoint, request,
        [merge](auto& answer) {
            PlayerManager::SetChests(answer.chests);
            merge(answer);
            EndChestAction(true);
        },
        FailChestAction);
}

void PlayerDataMediator::OpenChest(const Ptr<ChestInst>& chest, Callback<> onServerResponse) {
    if (!BeginChestAction(eChestServerAction::Open)) return;
    // onServerResponse comes first on both ways out, before chests change or rewards show. The
    // action is still Open at that point, so a chest operation begun from it does nothing.
    KivApiServer::SendRequest<ChestRewardResponse>(
        "player/openChest", With<ChestOpenRequest>({{{}, chest->id}}),
        [chest, onServerResponse](ChestRewardResponse& answer) {
            SafeInvoke(onServerResponse);
            // A refusal stops here, with the tutorial step and the chests untouched.
            if (!answer.success) return FailChestAction();
            MergeStep(answer.newFtueStep);
            PlayerManager::SetChests(answer.chests);
            // Uses the chest captured with the request, since SetChests may already have taken it
            // out of the player's list.
            ShowRewards(answer.rewardData, *chest);
            EndChestAction(true);
        },
        [onServerResponse] {
            SafeInvoke(onServerResponse);
            FailChestAction();
        });
}

void PlayerDataMediator::FinishProgressOnChest(const Ptr<ChestInst>& chest) {
    if (!BeginChestAction(eChestServerAction::FinishProgress)) return;
    AskForChests<FinishProgressOnChestResponse>("player/finishChestProgress",
                                                With<FinishProgressOnChestRequest>({{{}, chest->id}}),
                                                [chest](auto& answer) {
                                                    // Fills up the caller's own chest object, whatever
                                                    // SetChests has done with the list: a chest at 3 of
                                                    // 10 now reads 10 of 10.
                                                    chest->progress = chest->goal;
                                                    ShowRewards(answer.rewardData, *chest);
                                                });
}

void PlayerDataMediator::UnlockChest(const Ptr<ChestInst>& chest, Callback<> onServerResponse) {
    if (!BeginChestAction(eChestServerAction::Unlock)) return;
    // Unlike in OpenChest, the action ends before onServerResponse is called, on success and on
    // failure. That callback can begin another chest operation straight away, and the chests it
    // sees are the new ones.
    Ask<ChestResponse>(
        "player/unlockChest", With<ChestRequest>({{}, chest->id}),
        [onServerResponse](auto& answer) {
            PlayerManager::SetChests(answer.chests);
            EndChestAction(true);
            SafeInvoke(onServerResponse);
        },
        [onServerResponse] {
            FailChestAction();
            SafeInvoke(onServerResponse);
        });
}

void PlayerDataMediator::RushChest(const Ptr<ChestInst>& chest) {
    if (!BeginChestAction(eChestServerAction::Rush)) return;
    // The action stays Rush until the rewards have been handed on, as AskForChests ends it only
    // after this function.
    AskForChests<ChestRewardResponse>("player/rushChest", With<ChestRequest>({{}, chest->id}),
                                      [chest](auto& answer) { ShowRewards(answer.rewardData, *chest); });
}

void PlayerDataMediator::AbandonExtraChests() {
    if (!BeginChestAction(eChestServerAction::Abandon)) return;
    // The request names no chest, so which ones count as extra is the server's decision. The list
    // in the answer is all there is to merge, hence the empty function.
    AskForChests<ChestResponse>("player/abandonChest", Ptr<AuthenticatedServerRequest>::Make(), [](auto&) {});
}

void PlayerDataMediator::OpenAllChests(Callback<const OpenAllChestsResponse&> callback) {
    // Neither claims the action nor ends it on success; both are left to the caller, as is storing
    // the answer. A failure does end it, and listeners hear false.
    Ask<OpenAllChestsResponse>("player/openAllChests", With<OpenAllChestsRequest>({}),
                               HandOn(std::move(callback)), FailChestAction);
}

// Seasons, quests and bonuses

void PlayerDataMediator::GrabSeasonInst(Callback<const FetchSeasonInstResponse&> callback,
                                        bool watchedCountdown, Callback<> otherwise) {
    // The season in the answer is not put into PlayerManager here. Until the callback does so, the
    // rest of the game goes on reading the old one.
    Ask<FetchSeasonInstResponse>("seasons/fetchSeasonInst",
                                 With<FetchSeasonInstRequest>({{}, watchedCountdown}),
                                 HandOn(std::move(callback)), std::move(otherwise));
}

void PlayerDataMediator::StartSeasonDailyChallenge(Callback<const StartDailyChallengeResponse&> callback,
                                                   Callback<> otherwise) {
    // Sends nothing but the defaults of its record, so the server picks the challenge. The
    // callback hears only of one that has started.
    Ask<StartDailyChallengeResponse>("seasons/startDailyChallenge", With<StartDailyChallengeRequest>({}),
                                     HandOn(std::move(callback)), std::move(otherwise));
}

void PlayerDataMediator::CollectSeasonChallenge(int schemaId,
                                                Callback<const CollectSeasonChallengeResponse&> callback,
                                                Callback<> otherwise) {
    Ask<CollectSeasonChallengeResponse>("seasons/collectChallenge",
                                        With<CollectSeasonChallengeRequest>({{}, schemaId}),
                                        HandOn(std::move(callback)), std::move(otherwise));
}

void PlayerDataMediator::CollectPendingSeasonRewards(
    Callback<const CollectPendingSeasonRewardsResponse&> callback, Callback<> otherwise) {
    // No season is named in the request: what is still pending is for the server to say. The
    // rewards reach the player's data only through the callback.
    Ask<CollectPendingSeasonRewardsResponse>("seasons/collectRewards",
                                             With<CollectPendingSeasonRewardsRequest>({}),
                                             HandOn(std::move(callback)), std::move(otherwise));
}

void PlayerDataMediator::PurchaseSeasonTierUp(int seasonId,
                                              Callback<const PurchaseSeasonTierBoostResponse&> callback,
                                              Callback<> otherwise) {
    // Nothing is charged or raised on the device in advance. A refusal thus needs no undoing, and
    // a success shows only once the callback has merged it.
    Ask<PurchaseSeasonTierBoostResponse>("seasons/purchaseTierUp",
                                         With<PurchaseSeasonTierBoostRequest>({{}, seasonId}),
                                         HandOn(std::move(callback)), std::move(otherwise));
}

void PlayerDataMediator::PurchaseSeasonChest(int seasonId,
                                             Callback<const PurchaseSeasonChestResponse&> callback,
                                             Callback<> otherwise) {
    // As with the tier, the purchase leaves PlayerManager untouched until the callback takes over
    // the answer.
    Ask<PurchaseSeasonChestResponse>("seasons/purchaseChest",
                                     With<PurchaseSeasonChestRequest>({{}, seasonId}),
                                     HandOn(std::move(callback)), std::move(otherwise));
}

void PlayerDataMediator::CollectQuestReward(int questScheduleId,
                                            Callback<const CollectQuestRewardResponse&> callback,
                                            Callback<> otherwise) {
    KivApiServer::SendRequest<CollectQuestRewardResponse>(
        "player/collectQuestReward", With<CollectQuestRewardRequest>({{}, questScheduleId}),
        HandOn(std::move(callback)), std::move(otherwise));
}

void PlayerDataMediator::CollectDailyBonusInitiativeReward(int DBIId, Callback<const RewardData&> callback,
                                                           Callback<> otherwise) {
    Ask<CollectDailyBonusInitiativeResponse>(
        "player/collectDBIReward", With<CollectDailyBonusInitiativeRequest>({{}, DBIId}),
        [callback](auto& answer) {
            // Only the state of the bonus is stored. The reward is passed to the callback and not
            // credited here.
            PlayerManager::dbis.AddInst(answer.bonusData, true);
            SafeInvoke(callback, *answer.reward);
        },
        std::move(otherwise));
}

// Store

void PlayerDataMediator::ExchangeHardForSoft(int shards, Callback<> callback, Callback<> otherwise) {
    Ask<PurchaseHardForSoftResponse>(
        "player/exchangeHardForSoft", With<PurchaseHardForSoftRequest>({{}, shards}),
        [callback](auto& answer) {
            // Both balances come whole from the server instead of being worked out from `shards`,
            // so the exchange rate is not needed here and merging the same answer twice would not
            // count twice.
            PlayerManager::SetSoftAndHardCurrencyFromServer(answer.newSoftCurrency, answer.newHardCurrency);
            OverwriteInst(*PlayerManager::playerData->seasonInst, *answer.seasonInst);
            SafeInvoke(callback);
        },
        std::move(otherwise));
}

void PlayerDataMediator::GetLimitedShopListing(Callback<Ptr<LimitedShopInst>> callback) {
    // The callback gets null in three cases: no shop is valid, the server refused, or no answer
    // came. It cannot tell them apart. The listing is not kept here, so the callback must hold on
    // to it.
    Ask<LimitedShopUpdateResponse>(
        "store/refreshLimitedItems", Ptr<AuthenticatedServerRequest>::Make(),
        [callback](auto& answer) { SafeInvoke(callback, answer.validShop ? answer.shopData : nullptr); },
        [callback] { SafeInvoke(callback, nullptr); });
}

void PlayerDataMediator::PurchaseLimitedShopItemForVirtualCurrency(
    int shopDefId, int itemDefId, Callback<const PurchaseLimitedShopItemResponse&> callback,
    Callback<> otherwise) {
    // The item and what it cost are merged by the callback. `otherwise` means that this purchase
    // has changed nothing on the device.
    Ask<PurchaseLimitedShopItemResponse>("store/purchaseLimitedItem",
                                         With<PurchaseLimitedShopItemRequest>({{}, shopDefId, itemDefId}),
                                         HandOn(std::move(callback)), std::move(otherwise));
}

// The player and others

void PlayerDataMediator::ChangeName(const std::string& newName, Callback<const ChangeNameResponse&> callback,
                                    Callback<> otherwise) {
    // The player's name in PlayerManager stays the old one until the callback stores the new one
    // from the answer.
    Ask<ChangeNameResponse>("player/changeName", With<ChangeNameRequest>({{}, newName}),
                            HandOn(std::move(callback)), std::move(otherwise));
}

void PlayerDataMediator::SetSettingValue(std::vector<Ptr<SettingsInst>> settings) {
    // Stores the settings that the server sends back, not those that were sent, so a value it has
    // changed or left out is treated as it says. Nobody is told about a refusal.
    Ask<SetSettingValueResponse>(
        "player/setSettingValue", With<SetSettingValueRequest>({{}, std::move(settings)}),
        [](auto& answer) {
            for (const auto& setting : answer.settings) PlayerManager::settings.AddInst(setting, true);
        },
        nullptr);
}

void PlayerDataMediator::SkipTutorial(int64_t tutorialId, Callback<> callback, Callback<> otherwise) {
    // Success is all the answer tells. Marking the tutorial as finished in the player's data is up
    // to the callback.
    Ask<BaseServerResponse>(
        "player/skipTutorial", With<SkipTutorialRequest>({{}, tutorialId}),
        [callback](auto&) { SafeInvoke(callback); }, std::move(otherwise));
}

void PlayerDataMediator::ViewPlayerProfile(uint32_t otherPlayerId, Callback<Ptr<PlayerProfileData>> onFound) {
    // Sets the flag and looks at its old value in one step. A call that finds it already set ends
    // here, without a request.
    if (std::exchange(inViewPlayerProfileRequest, true)) return;
    const auto finish = [onFound](const Ptr<PlayerProfileData>& profile) {
        // Cleared before onFound is called, so that it can ask for another profile at once. Both
        // ways out of the request go through `finish`; one that did not would leave the flag set
        // and block later views.
        inViewPlayerProfileRequest = false;
        SafeInvoke(onFound, profile);
    };
    Ask<ViewPlayerProfileResponse>(
        "player/viewPlayer", With<ViewPlayerProfileRequest>({{}, otherPlayerId}),
        [finish](auto& answer) { finish(answer.profileData); }, [finish] { finish(nullptr); });
}

void PlayerDataMediator::ReportPlayer(uint32_t otherPlayerId, eReportReason reason, Callback<bool> callback) {
    Ask<BaseServerResponse>(
        "player/reportPlayer", With<ReportPlayerRequest>({{}, otherPlayerId, reason}),
        [callback](auto&) { SafeInvoke(callback, true); }, [callback] { SafeInvoke(callback, false); });
}

void PlayerDataMediator::SocialFollow(eSocialMediaPlatform platform,
                                      Callback<const SocialFollowResponse&> callback, Callback<> otherwise) {
    // Goes past Ask so that a refusal reaches the callback with its answer. The list of followed
    // platforms is replaced as a whole, and only on success, before the callback reads it.
    KivApiServer::SendRequest<SocialFollowResponse>(
        "player/followSocial", With<SocialFollowRequest>({{}, platform}),
        [callback](SocialFollowResponse& answer) {
            if (answer.success) PlayerManager::playerData->followedMedia = answer.socialPlatforms;
            SafeInvoke(callback, answer);
        },
        std::move(otherwise));
}

void PlayerDataMediator::LinkFacebookAccount(Callback<bool, bool, const PlayerFacebookLink&> onFinished,
                                             const std::string& facebookId) {
    const auto refuse = [onFinished] { SafeInvoke(onFinished, false, false, PlayerFacebookLink()); };
    // Without an id no request is sent, and onFinished is called before this method returns.
    // Callers must be ready for that.
    if (facebookId.empty()) return refuse();
    KivApiServer::SendRequest<LinkFacebookResponse>(
        "player/linkFacebookAccount",
        With<LinkFacebookRequest>({{}, KivPlatform::Instance().GetGuid(), facebookId}),
        [onFinished](LinkFacebookResponse& answer) {
            SafeInvoke(onFinished, answer.success, answer.platformIdInUse, *answer.facebookLink);
        },
        refuse);
}

void PlayerDataMediator::UnlinkFacebookAccount(Callback<bool> onFinished) {
    // Sends the guid and id stored with the link, not the guid that the platform reports now, so
    // the request names the link as the account knows it. The stored link is not cleared here,
    // also not on success.
    const PlayerFacebookLink& link = *PlayerManager::playerData->facebookData;
    Ask<BaseServerResponse>(
        "player/unlinkFacebookAccount", With<FacebookUnlinkAccountRequest>({{}, link.guid, link.facebookId}),
        [onFinished](auto&) { SafeInvoke(onFinished, true); },
        [onFinished] { SafeInvoke(onFinished, false); });
}

void PlayerDataMediator::LogFailedToConnect(int selectedServerIndex,
                                            std::vector<PingServerResults> pingResults,
                                            std::vector<std::string> debugLog) {
    // Nobody waits for this report, so it may be sent while the player is already doing something
    // else. The lists are the method's own copies and can be moved into the request.
    KivApiServer::SendRequest("game/failedToConnect",
                              With<LogFailedToConnectRequest>(
                                  {{}, selectedServerIndex, std::move(pingResults), std::move(debugLog)}),
                              {});
}
