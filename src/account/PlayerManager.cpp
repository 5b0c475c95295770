#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "core/KivLogger.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/SettingsDef.hpp"
#include "engine/core/Cipher.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/LocalFiles.hpp"

static Bytes KeyFromText(const std::string& text) {
    try {
        return Cipher::FromBase64(text);
    } catch (const std::exception& error) {
        KivLogger::LogError("A session key is no Base64 text ({0}): matches cannot be joined until the next login", error.what());
        return {};
    }
}

void PlayerManager::Initialize(const Ptr<PlayerClientData>& data) {
    playerData = data;
    if (data->resetLocalData) ResetLocalFiles();
    clientWriteKey = KeyFromText(data->clientWriteKeyEncoded);
    serverWriteKey = KeyFromText(data->serverWriteKeyEncoded);

    cards = decltype(cards)(data->cards);
    wildcards = decltype(wildcards)(data->wildcards);
    teams = decltype(teams)(data->teams);
    skins = decltype(skins)(data->skins);
    emotes = decltype(emotes)(data->emotes);
    skinsEquipped = decltype(skinsEquipped)(data->skinsEquipped);
    settings = decltype(settings)(data->settingInsts);
    dbis = decltype(dbis)(data->dailyBonusInitiatives);
    quests = decltype(quests)(data->quests);
    secrets = decltype(secrets)(data->secrets);

    for (int i = 0; i < int(data->chests.size()); ++i) data->chests[size_t(i)]->clientSideSlotIndex = i < MAX_CHEST_SLOTS ? i : -1;

    persistentDeviceData = LocalFiles::LoadDataFile<DevicePersistentData>(LocalFiles::GetDevicePersistentDataPath(), false);
    if (!persistentDeviceData) persistentDeviceData = Ptr<DevicePersistentData>::Make();
    if (data->seasonInst && data->seasonInst->newSeason)
        for (const auto& challenge : data->seasonInst->challenges) persistentDeviceData->AddNewSeasonChallenge(challenge->schemaId);

    if (ScreenOverlay::instance) ScreenOverlay::instance->RefreshPlayerDataUI();
}

void PlayerManager::ResetLocalFiles() {
    LocalFiles::DeleteFile(LocalFiles::GetLocalSettingsFilePath());
    Morvane::LoadLocalSettings();
    Morvane::localSettings->ApplySettings();
    LocalFiles::DeleteFile(LocalFiles::GetDevicePersistentDataPath());
}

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
    clientWriteKey.clear();
    serverWriteKey.clear();
}

int PlayerManager::SeasonsTier() { return DefManager::seasonsDataFile ? DefManager::seasonsDataFile->unlockedAtArenaTier : 0; }
int PlayerManager::SocialTier() { return DefManager::globalGameDefs ? DefManager::globalGameDefs->friendUnlocksAtTier : 0; }

std::pair<int, int> PlayerManager::GetCrownProgress() {
    const auto& defs = DefManager::globalGameDefs;
    if (!playerData || !defs) return {CrownEnergy(), 0};
    auto level = defs->GetPlayerLevelDef(playerData->level);
    if (!level) level = defs->GetPlayerLevelDef(playerData->level - 1);
    return {CrownEnergy(), level ? level->maxCrowns : 0};
}

int PlayerManager::GetWildcardCount(eRarityType rarity) {
    const auto held = wildcards.GetInst(rarity);
    return held ? held->amount : 0;
}

Ptr<SettingsInst> PlayerManager::GetSetting(int id) {
    const auto held = settings.GetInst(id);
    return held ? held : Ptr<SettingsInst>::Make(id, 0);
}

static Ptr<SettingsDef> DefOfSetting(int id) {
    return DefManager::globalGameDefs ? DefManager::globalGameDefs->GetSettingsDef(id) : nullptr;
}

int PlayerManager::GetSettingIndexOrDefault(int settingId) {
    if (const auto chosen = settings.GetInst(settingId)) return chosen->selectedIndex;
    const auto def = DefOfSetting(settingId);
    return def ? def->defaultIndex : 0;
}

float PlayerManager::GetSettingRealValue(int settingId) {
    const auto def = DefOfSetting(settingId);
    return def ? def->VisibleValueToReal(GetSettingIndexOrDefault(settingId)) : 0;
}

void PlayerManager::SetSoftAndHardCurrencyFromServer(int64_t softAmount, int64_t hardAmount) {
    playerData->softCurrency = softAmount;
    playerData->hardCurrency = hardAmount;
    SoftCurrencyChanged();
    HardCurrencyChanged();
}

void PlayerManager::SetSoftCurrencyFromServer(int64_t amount) {
    playerData->softCurrency = amount;
    SoftCurrencyChanged();
}

void PlayerManager::SetHardCurrencyFromServer(int64_t amount) {
    playerData->hardCurrency = amount;
    HardCurrencyChanged();
}

void PlayerManager::SetTrophiesFromServer(int64_t amount, int64_t highestAmount) {
    playerData->trophies = amount;
    playerData->highestTrophies = highestAmount;
    TrophiesChanged();
}

void PlayerManager::SetArenaTierFromServer(int tier) {
    playerData->tier = tier;
    playerData->highestTier = std::max(playerData->highestTier, tier);
}

void PlayerManager::SetPlayerLevelAndXpFromServer(uint32_t level, uint64_t xp) {
    playerData->level = level;
    playerData->xp = xp;
}

void PlayerManager::SetChests(std::vector<Ptr<ChestInst>> newChests) {
    bool taken[MAX_CHEST_SLOTS] = {};
    for (const auto& chest : newChests) {
        const auto held = std::ranges::find_if(playerData->chests, [&](auto& c) { return c->id == chest->id; });
        chest->clientSideSlotIndex = held == playerData->chests.end() ? -1 : (*held)->clientSideSlotIndex;
        if (chest->clientSideSlotIndex >= 0) taken[chest->clientSideSlotIndex] = true;
    }
    for (const auto& chest : newChests) {
        if (chest->clientSideSlotIndex >= 0) continue;
        const auto free = std::ranges::find(taken, false);
        if (free == std::end(taken)) continue;
        *free = true;
        chest->clientSideSlotIndex = int(free - taken);
    }
    playerData->chests = std::move(newChests);
}
