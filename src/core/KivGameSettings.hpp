#pragma once
#include <string>

enum class eKivBuildTarget { Android, iOS, Windows64, Windows32, Linux, Mac };
enum class eKivPlatform;

// What the game is called and how it is packaged, from the resource of this name. It only builds addresses: nothing
// here asks a server.
struct KivGameSettings {
    static constexpr const char* FILENAME = "KivGameSettings";
    static constexpr const char* LOGGING_SYMBOL = "KV_LOGGING";
    static constexpr const char* DEBUG_SYMBOL = "KV_DEBUG";   // switches on what only developers get
    static constexpr const char* Android_DefaultKeyAliasName = "game";
    // Never part of the package: the settings keystorePassword and keyAliasPassword, or empty.
    static const std::string& Android_DefaultKeystorePassword();
    static const std::string& Android_DefaultKeyAliasPassword();

    std::string GameName, GameVersion;
    int BuildVersion = 0;
    bool IsDebug = false;
    eKivBuildTarget BuildTarget = eKivBuildTarget::Android;
    eKivPlatform BuildPlatform{};
    std::string IconPath;
    std::string IOS_Identifier, IOS_AppleTeamId;
    int Android_MinimumAPILevel = 0;
    std::string Android_Identifier;
    std::string Android_KeystorePassword, Android_KeyAliasName, Android_KeyAliasPassword,
        Android_KeystorePath;
    std::string jsonDataPath = "Data/JSON/", dataPath = "Data/";   // no asset
    std::string SettingsServerBaseURL;
    std::string SettingsTestLocalPath = "<game_folder>/Settings_Test.txt";
    std::string SettingsLiveLocalPath = "<game_folder>/Settings_Live.txt";

    static const KivGameSettings& Instance();     // read when it is first asked for
    static KivGameSettings LoadBuildSettings();   // throws std::runtime_error when the resource is no JSON
    static std::string BuildSettingsPath();
    void LoadValues();   // defaults for what is empty

    static constexpr bool IsServerTestSettings() { return false; }
    const std::string& SettingsLocalPath() const {
        return IsServerTestSettings() ? SettingsTestLocalPath : SettingsLiveLocalPath;
    }
    std::string SettingsFolderURL() const { return SettingsServerBaseURL + "/settings"; }
    std::string SettingsUploadURL() const { return SettingsFolderURL() + "/UploadSettings.php"; }
    std::string GetDiskSpaceURL() const {
        return SettingsServerBaseURL + "/scripts/Services.php?action=GetDiskSpace";
    }
    std::string DownloadURL() const;   // another one each time, so that no cache answers it
};
