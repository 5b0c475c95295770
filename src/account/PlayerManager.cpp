/*
 * Keeps the logged-in player's account in static state and applies the server's answers to it.
 * Initialize has to run first: it stores the received record, binds the keyed wrappers to its
 * lists and loads this device's marks; StaticCleanup drops them again. From then on setters write
 * absolute values from the server, and lists are updated record by record, by key. Rewards that
 * are not applied yet wait in UnseenRewards, and ProcessRewardData takes them oldest first. The
 * currency and card setters call UnseenRewards::Process before they write, so that an older
 * balance or card can't replace a newer one.
 */
#include "account/PlayerManager.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/UnseenRewards.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/RecordLists.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/AchievementDef.hpp"
#include "engine/core/Cipher.hpp"
#include "hub/App.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "platform/LocalFiles.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/ProfilePicture.hpp"

Ptr<PlayerClientData> PlayerManager::playerData;
// The template argument of each wrapper is the field that serves as its key, so two records with
// the same key stand for one thing.
InstWrapper<&CardInst::cardDefId> PlayerManager::cards;
InstWrapper<&WildcardInst::rarity> PlayerManager::wildcards;
InstWrapper<&TeamInst::teamIndex> PlayerManager::teams;
InstWrapper<&SkinInst::defId> PlayerManager::skins;
InstWrapper<&CardSkinEquip::cardDefId> PlayerManager::skinsEquipped;
InstWrapper<&EmoteInst::defId> PlayerManager::emotes;
InstWrapper<&SettingsInst::settingId> PlayerManager::settings;
InstWrapper<&DailyBonusInitiativeData::DBIId> PlayerManager::dbis;
InstWrapper<&SecretInst::Type> PlayerManager::secrets;
InstWrapper<&PlayerQuestInst::questScheduleId> PlayerManager::quests;
Ptr<DevicePersistentData> PlayerManager::persistentDeviceData;
Bytes PlayerManager::clientWriteKey, PlayerManager::serverWriteKey;
// Raised after the new values are stored, so listeners can read them from PlayerManager. They also
// fire when the amount is the same as before.
Event<> PlayerManager::SoftCurrencyChanged, PlayerManager::HardCurrencyChanged,
    PlayerManager::TrophiesChanged;
Event<const Ptr<SeasonChallengeInst>&> PlayerManager::SeasonChallengeCompleted;
std::function<void()> PlayerManager::facebookConnectFinished;

// Goes through the slots from 0 up and gives each free one to a chest that has none. With chests
// in slots 0 and 2 and one at NO_SLOT, slot 0 is skipped, the waiting chest gets 1, and 2 is
// skipped. With more chests than slots, the rest stay at NO_SLOT until a later call finds room.
static void GiveChestsFreeSlots() {
    for (int slot = 0; slot < PlayerManager::MAX_CHEST_SLOTS; ++slot) {
        if (PlayerManager::GetChestBySlotIndex(slot)) continue;
        if (const auto waiting = PlayerManager::GetChestBySlotIndex(ChestInst::NO_SLOT))
            waiting->clientSideSlotIndex = slot;
    }
}

// The order matters: playerData comes first because SyncStats and the chest lookups read it, and
// the wrappers and device marks must be there before any reward is applied.
void PlayerManager::Initialize(const Ptr<PlayerClientData>& data) {
    playerData = data;
    UnseenRewards::waiting.clear();   // the login tells newer balances
    // Has to happen before the device data is loaded below, or the old marks would be read once
    // more.
    if (data->resetLocalData) ResetLocalFiles();
    clientWriteKey = Cipher::FromBase64(data->clientWriteKeyEncoded);
    serverWriteKey = Cipher::FromBase64(data->serverWriteKeyEncoded);

    cards = decltype(cards)(data, data->cards);
    wildcards = decltype(wildcards)(data, data->wildcards);
    teams = decltype(teams)(data, data->teams);
    skins = decltype(skins)(data, data->skins);
    emotes = decltype(emotes)(data, data->emotes);
    skinsEquipped = decltype(skinsEquipped)(data, data->skinsEquipped);
    settings = decltype(settings)(data, data->settingInsts);
    dbis = decltype(dbis)(data, data->dailyBonusInitiatives);
    quests = decltype(quests)(data, data->quests);
    secrets = decltype(secrets)(data, data->secrets);
    PlayerDataMediator::RememberTeams();
    SyncStats(data->stats);
    GiveChestsFreeSlots();

    persistentDeviceData =
        LocalFiles::LoadDataFile<DevicePersistentData>(LocalFiles::GetDevicePersistentDataPath(), false);
    // A null result becomes an empty record, because the lines below and ProcessRewardData use
    // persistentDeviceData without a check.
    if (!persistentDeviceData) persistentDeviceData = Ptr<DevicePersistentData>::Make();
    // Challenges are marked as new only when the login says that the season is new, so a later
    // login in the same season doesn't mark them again.
    if (data->seasonInst->newSeason)
        for (const auto& challenge : data->seasonInst->challenges)
            persistentDeviceData->AddNewSeasonChallenge(challenge->schemaId);

    SetFriendData(data->friendData);
    // The overlay may not exist yet at this point.
    if (ScreenOverlay::instance) ScreenOverlay::instance->RefreshPlayerDataUI();
    ProcessAndCheckForNewFriends();
    ProcessAndCheckForNewRequests();

    // Handed over last, after the queue was cleared at the top and everything that applying a
    // reward touches has been set.
    std::vector<Ptr<RewardData>> ofEndedSeasons;
    for (const auto& season : data->unclaimedSeasonRewards) ofEndedSeasons.push_back(season->rewardData);
    UnseenRewards::Add(ofEndedSeasons);
}

// The settings file is deleted before the settings are loaded, otherwise the old choices would
// come straight back. Of the device data only the file goes: persistentDeviceData in memory stays
// as it is until Initialize loads it anew.
void PlayerManager::ResetLocalFiles() {
    LocalFiles::DeleteFile(LocalFiles::GetLocalSettingsFilePath());
    App::LoadLocalSettings();
    App::localSettings->ApplySettings();
    LocalFiles::DeleteFile(LocalFiles::GetDevicePersistentDataPath());
}

// Afterwards the getters that check playerData give their defaults again, as before login.
// Listeners of the events are not removed here.
void PlayerManager::StaticCleanup() {
    playerData = nullptr;
    cards = {};
    wildcards = {};
    teams = {};
    skins = {};
    skinsEquipped = {};
    emotes = {};
    settings = {};
    dbis = {};
    secrets = {};
    quests = {};
    persistentDeviceData = nullptr;
    facebookConnectFinished = nullptr;
    clientWriteKey.clear();
    serverWriteKey.clear();
}

uint32_t PlayerManager::PlayerId() { return playerData ? playerData->id : 0; }
std::string PlayerManager::PlayerCode() { return playerData ? playerData->playerCode : ""; }
int PlayerManager::ArenaTier() { return playerData ? playerData->tier : 0; }
int PlayerManager::HighestArenaTier() { return playerData ? playerData->highestTier : 0; }
int64_t PlayerManager::Trophies() { return playerData ? playerData->trophies : 0; }
int64_t PlayerManager::HighestTrophies() { return playerData ? playerData->highestTrophies : 0; }
bool PlayerManager::IsFirstSession() { return playerData && playerData->isFirstSession; }
int PlayerManager::CrownEnergy() { return playerData ? playerData->crownEnergy : 0; }
// From here on the getters use playerData without a check, so they need a finished Initialize.
const std::string& PlayerManager::Name() { return playerData->name; }
uint32_t PlayerManager::PlayerLevel() { return playerData->level; }
uint64_t PlayerManager::XP() { return playerData->xp; }
int PlayerManager::ProfileIconId() { return playerData->profileIconId; }
int64_t PlayerManager::SoftCurrency() { return playerData->softCurrency; }
int64_t PlayerManager::HardCurrency() { return playerData->hardCurrency; }
PlayerVIPData& PlayerManager::Vip() { return *playerData->vipData; }
const PlayerDailyStoreData& PlayerManager::DailyStore() { return *playerData->dailyStoreData; }
// Step 5 still counts as unfinished; 6 is the first that passes.
bool PlayerManager::IsFinishedFTUE() { return playerData->newFtueStep > 5; }
int PlayerManager::TrainingBattlesWon() { return playerData->trainingBattlesWon; }

void PlayerManager::SetPlayerProfileIcon(const Ref<Sprite>& sprite, const Ref<TextureWidget>& texture) {
    ProfilePicture::Show(playerData->profileIconId, sprite, texture, playerData->facebookData->facebookId);
}

// Both balances are written before either event fires, so a listener to one of them doesn't see a
// new amount beside an old one.
void PlayerManager::SetSoftAndHardCurrencyFromServer(int64_t softAmount, int64_t hardAmount) {
    UnseenRewards::Process();
    playerData->softCurrency = softAmount;
    playerData->hardCurrency = hardAmount;
    SoftCurrencyChanged();
    HardCurrencyChanged();
}

void PlayerManager::SetSoftCurrencyFromServer(int64_t amount) {
    // A waiting reward carries a full balance, not a difference. Applied after this write, it
    // would put the older amount back.
    UnseenRewards::Process();
    playerData->softCurrency = amount;
    SoftCurrencyChanged();
}

void PlayerManager::SetHardCurrencyFromServer(int64_t amount) {
    UnseenRewards::Process();
    playerData->hardCurrency = amount;
    HardCurrencyChanged();
}

void PlayerManager::SetTrophiesFromServer(int64_t amount, int64_t highestAmount) {
    playerData->trophies = amount;
    playerData->highestTrophies = highestAmount;
    TrophiesChanged();
}

// The highest tier is worked out here, while the highest trophies come from the server. Falling
// from tier 5 to 4 sets tier to 4 and leaves highestTier at 5.
void PlayerManager::SetArenaTierFromServer(int tier) {
    playerData->tier = tier;
    playerData->highestTier = std::max(playerData->highestTier, tier);
}

void PlayerManager::SetPlayerLevelAndXpFromServer(uint32_t level, uint64_t xp) {
    playerData->level = level;
    playerData->xp = xp;
}

void PlayerManager::SetPlayerProfileIdFromServer(int iconId) { playerData->profileIconId = iconId; }

void PlayerManager::SetFtueStepFromServer(int step) {
    if (step != -1) playerData->newFtueStep = step;
}

// The games service knows an achievement as reached or not: steps on the way are not told.
void PlayerManager::SyncStats(const std::vector<Ptr<PlayerStat>>& stats) {
    // Stored before the loop, because GetPlayerStat searches this list.
    playerData->stats = stats;
    for (const auto& achievement : KivDefinition::GetDefs<AchievementDef>()) {
        const auto stat = GetPlayerStat(achievement->goalType);
        if (!achievement->enabled || !stat) continue;
        KivPlatform::Instance().SubmitAchProgress(*achievement,
                                                  stat->value >= achievement->goalAmount ? 1.0f : 0.0f);
    }
}

// Null when the player has no such stat, so callers have to check.
Ptr<PlayerStat> PlayerManager::GetPlayerStat(ePlayerStatType type) {
    return Find(playerData->stats, &PlayerStat::stat, type);
}

// A known purchase is overwritten in place, so those who hold its pointer see the new values. The
// search runs anew for each entry: if an identifier comes twice in one answer, the second
// overwrites the first and no duplicate is added.
void PlayerManager::UpdatePurchaseData(const std::vector<Ptr<PlayerPurchaseData>>& purchases) {
    for (const auto& purchase : purchases) {
        if (const auto held = GetPurchaseDataForIdentifier(purchase->identifier))
            *held = *purchase;
        else
            playerData->purchases.push_back(purchase);
    }
}

Ptr<PlayerPurchaseData> PlayerManager::GetPurchaseDataForIdentifier(const std::string& product) {
    return Find(playerData->purchases, &PlayerPurchaseData::identifier, product);
}

void PlayerManager::UpdateQuests(const std::vector<Ptr<PlayerQuestInst>>& updated) {
    for (const auto& quest : updated) quests.AddInst(quest, true);
}

void PlayerManager::UpdatePlayerScheduledOffers(const std::vector<Ptr<PlayerScheduledOfferData>>& newOffers) {
    auto& offers = playerData->scheduledOfferData;
    for (const auto& offer : newOffers) {
        // An offer is known by type and id together; the same id under another type is a separate
        // offer.
        const auto held = std::ranges::find_if(offers, [&](auto& o) {
            return o->scheduleType == offer->scheduleType && o->scheduleId == offer->scheduleId;
        });
        if (held == offers.end())
            offers.push_back(offer);
        else
            OverwriteInst(**held, *offer);
    }
}

// Applies one waiting reward, after all that are older. With A, B and C waiting, a call for C
// first applies A, then B, each through a call of its own, and then C. Rewards are matched by
// address, so an equal copy is ignored. The caller must hold a Ptr to the reward, since the queue
// lets go of its own before the fields are read; the one-element vector does this for the older
// ones.
void PlayerManager::ProcessRewardData(const RewardData& reward) {
    auto& waiting = UnseenRewards::waiting;
    const auto isThis = [&](const auto& unseen) { return unseen.get() == &reward; };
    if (std::ranges::none_of(waiting, isThis)) return;   // once: later it would undo what is newer
    while (!isThis(waiting.front())) ProcessRewardData(std::vector{waiting.front()});   // older ones first
    waiting.erase(waiting.begin());
    // The setters below call UnseenRewards::Process. With the list emptied they find no later
    // reward that would be applied before this one is complete.
    auto others = std::exchange(waiting, {});   // their turn is still to come
    SetSoftAndHardCurrencyFromServer(reward.serverSoftCurrencyBalance, reward.serverHardCurrencyBalance);
    // Ownership is asked before the update; afterwards the card would count as owned and never be
    // marked as new. The same order holds for skins and emotes.
    for (const auto& card : reward.updatedCards) {
        // In their first battles players get cards faster than they could look at them.
        if (!IsCardOwned(card->cardDefId) && !TutorialManager::InNewFTUE())
            persistentDeviceData->AddNewCard(card->cardDefId);
        UpdateCardInstance(card);
    }
    for (const auto& skin : reward.skins) {
        if (!HasSkin(skin->defId)) persistentDeviceData->AddNewSkin(skin->defId);
        UpdateSkinInstance(skin);
    }
    for (const auto& emote : reward.emotes) {
        if (!emotes.ContainsKey(emote->defId)) persistentDeviceData->AddNewEmote(emote->defId);
        UpdateEmoteInstance(emote);
    }
    for (const auto& wildcard : reward.wildcards) UpdateWildcardInst(wildcard);
    // The reward carries the whole list, not just additions, and it is taken only when longer.
    // With 4 icons owned, a list of 5 replaces them, while an empty or equally long one changes
    // nothing.
    if (reward.profileIcons.size() > playerData->ownedProfileIconIds.size())
        playerData->ownedProfileIconIds = reward.profileIcons;
    if (reward.prizesInCoins.size() > playerData->prizesInCoins.size())
        playerData->prizesInCoins = reward.prizesInCoins;
    UpdateQuests(reward.quests);
    // A reward with another season's record must not overwrite the season that is running.
    if (reward.seasonInst->seasonId == playerData->seasonInst->seasonId)
        OverwriteInst(*playerData->seasonInst, *reward.seasonInst);
    // Puts the later rewards back in their order. An outer call that is working through older ones
    // looks for its own reward here next.
    waiting = std::move(others);
}

// The order of `rewards` doesn't decide the order of applying: for C and then A, with A waiting
// before C, the first call applies both and the second returns at once. Don't pass
// UnseenRewards::waiting itself, because each call changes that list while this loop runs over it.
void PlayerManager::ProcessRewardData(const std::vector<Ptr<RewardData>>& rewards) {
    for (const auto& reward : rewards) ProcessRewardData(*reward);
}

void PlayerManager::UpdateCardInstance(const Ptr<CardInst>& card) {
    // A waiting reward may hold an older state of this card, so it goes first. During
    // ProcessRewardData the queue is empty here.
    UnseenRewards::Process();
    cards.AddInst(card, true);
}
void PlayerManager::UpdateWildcardInst(const Ptr<WildcardInst>& wildcard) {
    UnseenRewards::Process();
    wildcards.AddInst(wildcard, true);
}
void PlayerManager::UpdateSkinInstance(const Ptr<SkinInst>& skin) { skins.AddInst(skin, true); }
void PlayerManager::UpdateEmoteInstance(const Ptr<EmoteInst>& emote) { emotes.AddInst(emote, true); }
void PlayerManager::UpdateCardSkinEquipInstance(const Ptr<CardSkinEquip>& equipped) {
    skinsEquipped.AddInst(equipped, true);
}
void PlayerManager::UpdateSettingInst(const Ptr<SettingsInst>& setting) { settings.AddInst(setting, true); }
void PlayerManager::CreateUpdateTeamInstance(const Ptr<TeamInst>& team) { teams.AddInst(team, true); }
void PlayerManager::DeleteTeam(const Ptr<TeamInst>& team) { teams.RemoveInst(team); }

// The new list decides which chests remain: those not in it are dropped, and their slots become
// free for the call at the end. Held records are reused, so pointers to them stay valid.
void PlayerManager::SetChests(const std::vector<Ptr<ChestInst>>& newChests) {
    std::vector<Ptr<ChestInst>> chests;
    for (const auto& chest : newChests) {
        const auto held = GetChest(chest->id);
        if (held) OverwriteInst(*held, *chest);
        chests.push_back(held ? held : chest);
    }
    // Replaced only after the loop, since GetChest searches the old list until then.
    playerData->chests = std::move(chests);
    GiveChestsFreeSlots();
}

const std::vector<Ptr<ChestInst>>& PlayerManager::Chests() { return playerData->chests; }

Ptr<ChestInst> PlayerManager::GetChest(int64_t id) { return Find(playerData->chests, &ChestInst::id, id); }

// Also takes ChestInst::NO_SLOT, to find a chest that still waits for a slot.
Ptr<ChestInst> PlayerManager::GetChestBySlotIndex(int slot) {
    return Find(playerData->chests, &ChestInst::clientSideSlotIndex, slot);
}

// Counts chests, not slots. With 3 chests this is true and TooManyChests is false; a fourth makes
// both true.
bool PlayerManager::AreChestSlotsFull() { return int(playerData->chests.size()) >= MAX_CHEST_SLOTS; }

bool PlayerManager::TooManyChests(Ptr<ChestInst>& extra) {
    // Index MAX_CHEST_SLOTS is the fourth chest. `extra` is written in either case, with null when
    // there is none.
    extra = playerData->chests.size() > MAX_CHEST_SLOTS ? playerData->chests[MAX_CHEST_SLOTS] : nullptr;
    return bool(extra);
}
