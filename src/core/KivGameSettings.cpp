/*
 * Loads the build settings from a JSON resource, fills the gaps with defaults and builds the
 * download address. Instance reads the resource through LoadBuildSettings on its first call and
 * keeps the result for the rest of the run. LoadValues has to follow the reading, since it
 * replaces only what is still empty.
 */
#include "core/KivGameSettings.hpp"
#include "core/KivLogger.hpp"
#include "core/KivRandom.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"

KV_ENUM(eKivBuildTarget, Android, iOS, Windows64, Windows32, Linux, Mac)
KV_RECORD(KivGameSettings, void, GameName, GameVersion, BuildVersion, IsDebug, BuildTarget, BuildPlatform,
          IconPath, IOS_Identifier, IOS_AppleTeamId, Android_MinimumAPILevel, Android_Identifier,
          (Android_KeystorePassword, NotSaved, Hidden), Android_KeyAliasName,
          (Android_KeyAliasPassword, NotSaved, Hidden), Android_KeystorePath, jsonDataPath, dataPath,
          SettingsServerBaseURL, SettingsTestLocalPath, SettingsLiveLocalPath)

constexpr const char* PLACEHOLDER_IDENTIFIER = "com.example.game";
constexpr int LOWEST_API_LEVEL = 16;

const std::string& KivGameSettings::Android_DefaultKeystorePassword() {
    return Settings::Get("keystorePassword");
}
const std::string& KivGameSettings::Android_DefaultKeyAliasPassword() {
    return Settings::Get("keyAliasPassword");
}

const KivGameSettings& KivGameSettings::Instance() {
    // Initialized once, even with several threads calling. If loading throws, nothing is kept and
    // the next call tries again.
    static const KivGameSettings InstanceValue = LoadBuildSettings();
    return InstanceValue;
}

KivGameSettings KivGameSettings::LoadBuildSettings() {
    KivGameSettings settings;
    // A missing resource is logged and a blank one passes silently; both go on with defaults. Text
    // that fails to parse throws instead, so a damaged file isn't mistaken for an empty one.
    if (!Files::Exists(BuildSettingsPath()))
        KivLogger::LogError("Couldn't load {0} from resources", FILENAME);
    else if (std::string problem, text = Files::ReadText(BuildSettingsPath());
             !Trimmed(text).empty() && !Json::Read(text, settings, &problem))
        throw std::runtime_error(Formatted("{0} cannot be read: {1}", FILENAME, problem));
    settings.LoadValues();
    return settings;
}

std::string KivGameSettings::BuildSettingsPath() {
    return Formatted("{0}/{1}.json", Files::ResourceFolder(), FILENAME);
}

void KivGameSettings::LoadValues() {
    const auto fill = [](std::string& field, std::string_view value) {
        if (field.empty()) field = value;
    };
    fill(GameName, "GAME_NAME");
    fill(GameVersion, "1.0.0");
    fill(IconPath, Files::ResourceFolder() + "/Art/Icons/icon_1024");
    fill(IOS_Identifier, PLACEHOLDER_IDENTIFIER);
    fill(IOS_AppleTeamId, Settings::Get("appleTeamId"));
    fill(Android_Identifier, PLACEHOLDER_IDENTIFIER);
    fill(Android_KeystorePassword, Android_DefaultKeystorePassword());
    fill(Android_KeyAliasName, Android_DefaultKeyAliasName);
    fill(Android_KeyAliasPassword, Android_DefaultKeyAliasPassword());
    fill(SettingsServerBaseURL, Settings::Get("settingsServer"));
    // The field starts at 0, so a resource that leaves it out ends up with 16.
    if (Android_MinimumAPILevel < 1) Android_MinimumAPILevel = LOWEST_API_LEVEL;
}

static std::string NewGuid() {
    // The fixed 4 and 8 mark the version and variant of a random UUID. The other digits are drawn
    // from indexes 0 to 15, as the upper bound is excluded.
    std::string guid = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
    for (char& c : guid)
        if (c == 'x') c = "0123456789abcdef"[KivRandom::RangeExclusive(0, 16)];
    return guid;
}

std::string KivGameSettings::DownloadURL() const {
    return Formatted("{0}?c={1}", SettingsFolderURL() + "/" + SettingsLocalPath(), NewGuid());
}
