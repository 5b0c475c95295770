/*
 * Carries what a server answer tells into the account. TakeAnswer walks the fields of the answer's
 * type and hands those whose name and type match a line of ToldFields to that line's function,
 * which writes to playerData or calls PlayerManager. Rewards are gathered separately by RewardsOf
 * and wait in UnseenRewards for their screen. TakeLateAnswer does the same for an answer without a
 * screen: it processes the rewards at once, then queues the hub's refresh and a recap of the
 * contents.
 */
#include "account/TakeAnswer.hpp"
#include "account/CrownEnergy.hpp"
#include "account/PlayerManager.hpp"
#include "account/UnseenRewards.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/rewards/PopupCollectedRecap.hpp"
#include "screens/seasons/CmpSeason.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

// One line of the table. take gets an untyped pointer and casts it to the type it was made for, so
// it may only be called after type has been compared with that of the field.
struct ToldField {
    std::string_view field;
    const TypeInfo* type;
    std::function<void(void* value)> take;
    bool isBalance = false;
};

template <class T, class F> static ToldField Told(std::string_view field, F take) {
    // Types are compared by the address of their TypeInfo, so int and int64_t are different even
    // under the same field name.
    return {field, &TypeOf<T>(), [take](void* value) { take(*static_cast<T*>(value)); }};
}

// Records that are told one by one, or as lists.
template <class T, class F> static ToldField EachTold(std::string_view field, F take) {
    return Told<std::vector<Ptr<T>>>(field, [take](auto& records) { std::ranges::for_each(records, take); });
}

// Marked so that TakeAnswer can hold it back when rewards come beside it.
template <class Number, class F> static ToldField Balance(std::string_view field, F take) {
    ToldField told = Told<Number>(field, take);
    told.isBalance = true;
    return told;
}

// Writes into the object already held rather than swapping the pointer, so whoever else points to
// it sees the change. A null in the answer leaves it alone; the held object has to exist.
template <class T> static ToldField Merged(std::string_view field, Ptr<T> PlayerClientData::*held) {
    return Told<Ptr<T>>(field, [held](const Ptr<T>& told) {
        if (told) OverwriteInst(*((*PlayerManager::playerData).*held), *told);
    });
}

template <class T> static ToldField Replaced(std::string_view field, T PlayerClientData::*held) {
    // Assigned as told, so an empty list empties the held one. playerData is looked up on each
    // call, which lets the table outlive a change of it.
    return Told<T>(field, [held](const T& told) { (*PlayerManager::playerData).*held = told; });
}

// A new one comes with all crowns.
static void TakeLevel(uint32_t told) {
    PlayerClientData& player = *PlayerManager::playerData;
    // The new level is stored before MostCrowns looks at the player. Going from 4 to 5 raises the
    // crowns to at least that number, and max keeps a surplus; being told 5 again changes nothing.
    if (std::exchange(player.level, told) < told)
        player.crownEnergy = std::max(player.crownEnergy, MostCrowns(player));
}

// With all that have come back until now.
static void TakeCrowns(int told) {
    PlayerManager::playerData->crownEnergy = told;
    // The told count includes what has come back so far, so counting starts afresh from now; an
    // older time would count those crowns twice.
    PlayerManager::playerData->lastCrownUpdateUnix = KivApiServer::CurrentUnixTime();
}

// Another season than the one at hand is announced first.
static void TakeSeasonAfterMatch(const Ptr<PlayerSeasonInst>& told) {
    PlayerSeasonInst& held = *PlayerManager::playerData->seasonInst;
    // With season 7 held, an answer for 7 updates it and one for 8 is left out. If none is valid
    // yet, any season is taken. The field seasonInst has no such check.
    if (!held.valid || held.seasonId == told->seasonId) OverwriteInst(held, *told);
}

static const std::vector<ToldField>& ToldFields() {
    using Player = PlayerClientData;
    using Manager = PlayerManager;
    const auto takeBonus = [](const Ptr<DailyBonusInitiativeData>& told) {
        Manager::dbis.AddInst(told, true);
    };
    // Built once, on first use. A name may stand here twice with different types, as
    // newHardCurrencyBalance does, and the field's type decides which line applies. spEarned is
    // added up rather than replaced, so taking the same answer twice would count it twice.
    static const std::vector<ToldField> fields = {
        Balance<int64_t>("newSoftCurrencyBalance", Manager::SetSoftCurrencyFromServer),
        Balance<int>("newSoftCurrency", Manager::SetSoftCurrencyFromServer),
        Balance<int64_t>("newHardCurrencyBalance", Manager::SetHardCurrencyFromServer),
        Balance<int>("newHardCurrencyBalance", Manager::SetHardCurrencyFromServer),
        Balance<int>("newHardCurrency", Manager::SetHardCurrencyFromServer),
        Balance<int64_t>("newShardBalance", Manager::SetHardCurrencyFromServer),
        Told<uint32_t>("newLevel", TakeLevel),
        Replaced("newXp", &Player::xp),
        Told<int>("newFtueStep", Manager::SetFtueStepFromServer),
        Told<Ptr<CardInst>>("card", Manager::UpdateCardInstance),
        EachTold<WildcardInst>("wildcards", Manager::UpdateWildcardInst),
        Told<Ptr<TeamInst>>("team", Manager::CreateUpdateTeamInstance),
        EachTold<TeamInst>("decks", Manager::CreateUpdateTeamInstance),
        EachTold<CardSkinEquip>("equippedSkins", Manager::UpdateCardSkinEquipInstance),
        Told<std::vector<Ptr<ChestInst>>>("chests", Manager::SetChests),
        Told<std::vector<Ptr<PlayerStat>>>("stats", Manager::SyncStats),
        EachTold<SettingsInst>("settings", Manager::UpdateSettingInst),
        Merged("seasonInst", &Player::seasonInst),
        Told<Ptr<PlayerSeasonInst>>("season", TakeSeasonAfterMatch),
        Told<int>("spEarned", [](int told) { Manager::playerData->spEarned += told; }),
        Told<std::vector<Ptr<PlayerQuestInst>>>("quests", Manager::UpdateQuests),
        Told<Ptr<DailyBonusInitiativeData>>("bonusData", takeBonus),
        EachTold<DailyBonusInitiativeData>("dailyBonusInitiatives", takeBonus),
        Told<int>("newTier", Manager::SetArenaTierFromServer),
        Told<int64_t>("newTrophyAmount",
                      [](int64_t told) { Manager::SetTrophiesFromServer(told, Manager::HighestTrophies()); }),
        Replaced("newHighestTrophies", &Player::highestTrophies),
        Replaced("newWins", &Player::wins),
        Replaced("newLosses", &Player::losses),
        Replaced("newDraws", &Player::draws),
        Replaced("newLongestStreak", &Player::longestStreak),
        Replaced("newStellarWins", &Player::stellarWins),
        Replaced("trainingBattlesWon", &Player::trainingBattlesWon),
        Told<int>("crownEnergy", TakeCrowns),
        Replaced("dailyStoreData", &Player::dailyStoreData),
        Merged("ourEntry", &Player::currentAdData),   // of a leaderboard it is something else
        Merged("freeItemData", &Player::currentFreeItemData),
        Merged("updatedData", &Player::vipData),
        Merged("vipData", &Player::vipData),
        Told<std::vector<Ptr<PlayerPurchaseData>>>("purchaseData", Manager::UpdatePurchaseData),
        Told<std::vector<Ptr<PlayerScheduledOfferData>>>("scheduledOfferData",
                                                         Manager::UpdatePlayerScheduledOffers),
        Replaced("socialPlatforms", &Player::followedMedia),
        Replaced("finalIconId", &Player::profileIconId),
        Replaced("changeNameAfterUnix", &Player::changeNameAfterUnix),
        Replaced("privacyPolicySeenUnix", &Player::privacyPolicySeenUnix),
        Told<Ptr<PlayerFacebookLink>>("facebookLink",
                                      [](auto& link) { LinkFacebook(*Manager::playerData, *link); }),
    };
    return fields;
}

// Knows three shapes: a single reward, a list of rewards and a list of opened chests, of which it
// takes the rewardData. It reads just the fields that the type lists itself, not those of its
// base.
static std::vector<Ptr<RewardData>> RewardsOf(const void* answer, const TypeInfo& type) {
    std::vector<Ptr<RewardData>> rewards;
    for (const Field& field : type.fields) {
        if (&field.type() == &TypeOf<Ptr<RewardData>>())
            rewards.push_back(*static_cast<const Ptr<RewardData>*>(field.In(answer)));
        if (&field.type() == &TypeOf<std::vector<Ptr<RewardData>>>())
            for (const auto& reward : *static_cast<const std::vector<Ptr<RewardData>>*>(field.In(answer)))
                rewards.push_back(reward);
        if (&field.type() == &TypeOf<std::vector<Ptr<OpenChestData>>>())
            for (const auto& chest : *static_cast<const std::vector<Ptr<OpenChestData>>*>(field.In(answer)))
                rewards.push_back(chest->rewardData);
    }
    return rewards;
}

void TakeAnswer(void* answer, const TypeInfo& type) {
    // The base's fields are taken first, with rewards of their own, so what the derived type tells
    // has the last word.
    if (type.base) TakeAnswer(answer, *type.base);
    // Gathered before the fields are taken, because a single reward is enough to hold the balances
    // back. An answer with newSoftCurrencyBalance and a rewardData leaves the balance as it is;
    // without the rewardData the balance is set at once.
    const auto rewards = RewardsOf(answer, type);
    for (const Field& field : type.fields)
        for (const ToldField& told : ToldFields())
            if (told.field == field.name && told.type == &field.type() &&
                !(told.isBalance && !rewards.empty()))
                told.take(field.In(answer));
    UnseenRewards::Add(rewards);
}

// Chests are replaced by what was in them, at any depth. A reward of one currency item and one
// chest holding two cards gives three entries, and the chest item itself is left out.
static void AddContents(const RewardData& reward, std::vector<Ptr<RewardInst>>& contents) {
    for (const auto& item : reward.rewards)
        if (item->rewardType != eRewardType::Chest) contents.push_back(item);
    for (const auto& chest : reward.chestRewards) AddContents(*chest->rewardData, contents);
}

void TakeLateAnswer(void* answer, const TypeInfo& type) {
    TakeAnswer(answer, type);
    std::vector<Ptr<RewardInst>> contents;
    for (const auto& reward : RewardsOf(answer, type)) AddContents(*reward, contents);
    // TakeAnswer has only put the rewards in the waiting list. They have to be in the account
    // before the hub is refreshed, as no reward screen will come to process them.
    UnseenRewards::Process();
    ShowChangesOnHub();
    // The refresh above is still wanted without rewards, but there would be nothing to recap.
    if (contents.empty()) return;
    // After the hub's own messages, which begin with that.
    WhenHubIsFree([contents] {
        KivUI::Queue<PopupCollectedRecap>(CollectedRecapContent{KivLoc::GetText("ui_chest_recap"), contents});
    });
}

void ShowChangesOnHub() {
    // The page is looked up when the hub becomes free, not at the time of the call, since the
    // player may have moved on by then.
    WhenHubIsFree([] {
        if (ScreenMain::instance->selected != eMainSelectionType::Home) {
            ScreenMain::instance->selectedInnerScreen->ShowAnew();
            return ScreenOverlay::instance->CountUpGoals();   // other pages show the balances, too
        }
        ScreenMain::instance->ShowManagementArenaAndUnits(true);
        InnerScreenHome::instance->seasonCmp->Initialize();
        GAME::RunCR(Morvane::instance->CheckForPopupCrazinessCR());
    });
}
