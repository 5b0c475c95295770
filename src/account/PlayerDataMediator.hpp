#pragma once
#include "core/Event.hpp"
#include "engine/core/Ptr.hpp"
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct CardInst;
struct ChangeNameResponse;
struct ChestInst;
struct CollectPendingSeasonRewardsResponse;
struct KnownMatches;
struct CollectQuestRewardResponse;
struct CollectSeasonChallengeResponse;
struct FetchSeasonInstResponse;
struct LimitedShopInst;
struct MatchResultsResponse;
struct OpenAllChestsResponse;
struct PingServerResults;
struct PlayerFacebookLink;
struct PlayerProfileData;
struct PurchaseLimitedShopItemResponse;
struct PurchaseSeasonChestResponse;
struct PurchaseSeasonTierBoostResponse;
struct RewardData;
struct SettingsInst;
struct SocialFollowResponse;
struct StartDailyChallengeResponse;
struct TeamInst;
struct UpgradeCardResponse;
enum class eReportReason;
enum class eSocialMediaPlatform;

// What the home page's chests wait for.
enum class eChestServerAction { None, Unlock, Abandon, Rush, Open, OpenAll, FinishProgress };

// What screens ask of the account server. Successful answers are in PlayerManager before the callback hears of them,
// and failed ones change nothing there. `otherwise` is called when the callback is not: the server refused, or there
// was no answer. So exactly one of the two comes, unless the operation says otherwise or the game has loaded itself
// again by then. The callback of SocialFollow hears of refusals, too.
class PlayerDataMediator {
public:
    template <class... A> using Callback = std::function<void(A...)>;

    // Decks and cards
    static void SetCurrentTeam(int teamIndex);
    static void UpdateTeamInstRequest(const Ptr<TeamInst>& team);   // after each edit
    // What the account holds is the server's: it is shown again when that refuses a change.
    static void RememberTeams();
    static bool IsSavingTeams();   // a deck, the choice of one or an outfit has yet to reach the server
    static void CopyDeck(int slotIndex, const TeamInst& team, Callback<bool> callback);
    static void UpgradeCard(const CardInst& card, Callback<const UpgradeCardResponse&> callback,
                            Callback<> otherwise = nullptr);
    static void EquipSkin(int cardDefId, int skinId, Callback<> callback, Callback<> otherwise = nullptr);

    // Who joins a match that counts, or begins another day, makes this device remember what they know of their matches.
    // Until the account has said how it stands, the free hub asks for the results, also after a new start.
    static void ExpectResults();
    static bool ExpectsResults();
    static KnownMatches SeeOutcome(bool won, bool drawn);
    // The callback comes with failed answers, too: a match may not be reckoned yet.
    static void CheckMatchResults(Callback<const MatchResultsResponse&> callback,
                                  Callback<> otherwise = nullptr);

    // Chests: one operation at a time. While another one runs, these do nothing and call nobody. The home page itself
    // sets the action before OpenAllChests, and clears it when it has shown what was in them.
    static inline eChestServerAction curChestServerAction = eChestServerAction::None;
    static inline Event<bool> ChestActionEnded;   // true: the chests may look different now
    static void OpenChest(const Ptr<ChestInst>& chest, Callback<> onServerResponse);
    static void FinishProgressOnChest(const Ptr<ChestInst>& chest);
    static void UnlockChest(const Ptr<ChestInst>& chest, Callback<> onServerResponse);
    static void RushChest(const Ptr<ChestInst>& chest);
    static void AbandonExtraChests();
    static void OpenAllChests(Callback<const OpenAllChestsResponse&> callback);

    // Seasons, quests and bonuses
    static void GrabSeasonInst(Callback<const FetchSeasonInstResponse&> callback, bool watchedCountdown,
                               Callback<> otherwise = nullptr);
    static void StartSeasonDailyChallenge(Callback<const StartDailyChallengeResponse&> callback,
                                          Callback<> otherwise = nullptr);
    static void CollectSeasonChallenge(int schemaId, Callback<const CollectSeasonChallengeResponse&> callback,
                                       Callback<> otherwise = nullptr);
    static void CollectPendingSeasonRewards(Callback<const CollectPendingSeasonRewardsResponse&> callback,
                                            Callback<> otherwise = nullptr);
    static void PurchaseSeasonTierUp(int seasonId, Callback<const PurchaseSeasonTierBoostResponse&> callback,
                                     Callback<> otherwise = nullptr);
    static void PurchaseSeasonChest(int seasonId, Callback<const PurchaseSeasonChestResponse&> callback,
                                    Callback<> otherwise = nullptr);
    static void CollectQuestReward(int questScheduleId, Callback<const CollectQuestRewardResponse&> callback,
                                   Callback<> otherwise = nullptr);
    static void CollectDailyBonusInitiativeReward(int DBIId, Callback<const Ptr<RewardData>&> callback,
                                                  Callback<> otherwise = nullptr);

    // Store
    static void ExchangeHardForSoft(int shards, Callback<> callback, Callback<> otherwise = nullptr);
    static void GetLimitedShopListing(Callback<Ptr<LimitedShopInst>> callback);   // none when no shop is open
    static void
    PurchaseLimitedShopItemForVirtualCurrency(int shopDefId, int itemDefId,
                                              Callback<const PurchaseLimitedShopItemResponse&> callback,
                                              Callback<> otherwise = nullptr);

    // The player and others
    static void ChangeName(const std::string& newName, Callback<const ChangeNameResponse&> callback,
                           Callback<> otherwise = nullptr);
    static void SetSettingValue(std::vector<Ptr<SettingsInst>> settings);
    static void SkipTutorial(int64_t tutorialId, Callback<> callback, Callback<> otherwise = nullptr);
    // One at a time: the callback of a second one is dropped. None when there is no such player, or no answer.
    static void ViewPlayerProfile(uint32_t otherPlayerId, Callback<Ptr<PlayerProfileData>> onFound);
    static void ReportPlayer(uint32_t otherPlayerId, eReportReason reason, Callback<bool> callback);
    static void SocialFollow(eSocialMediaPlatform platform, Callback<const SocialFollowResponse&> callback,
                             Callback<> otherwise = nullptr);
    static void LinkFacebookAccount(Callback<bool, bool, const PlayerFacebookLink&> onFinished,
                                    const std::string& facebookId);
    static void UnlinkFacebookAccount(Callback<bool> onFinished);

    static void LogFailedToConnect(int selectedServerIndex, std::vector<PingServerResults> pingResults,
                                   std::vector<std::string> debugLog);

    static void StaticCleanup();

private:
    static inline bool inViewPlayerProfileRequest = false;
};
