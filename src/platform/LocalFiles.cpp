/*
 * Reads and writes the game's small JSON files in the data folder, with a TypeInfo to describe the
 * record behind the untyped pointer. Save and Load turn exceptions into a log line and false, so
 * callers test the result instead of catching. Whether a file is enciphered is not noted in it, so
 * a reader must pass the same flag as the writer did.
 */
#include "platform/LocalFiles.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "core/KivLogger.hpp"
#include "core/StringCipher.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include <filesystem>

std::string LocalFiles::GetSaveFilepath() { return Files::DataFolder() + "/save.dat"; }
std::string LocalFiles::GetLocalSettingsFilePath() { return Files::DataFolder() + "/settings.dat"; }
std::string LocalFiles::GetDevicePersistentDataPath() { return Files::DataFolder() + "/newFlags.dat"; }

bool LocalFiles::Save(const std::string& path, const void* record, const TypeInfo& type, bool encrypted) {
    try {
        // The text is complete before the file is touched, so a record that fails to serialize
        // costs nothing on the disk.
        const std::string json = Json::Write(record, type);
        // Without it the account is lost.
        const auto how = path == GetSaveFilepath() ? Files::eWrite::Flushed : Files::eWrite::Quick;
        Files::Write(path, encrypted ? EncryptString(json) : json, how);
        return true;
    } catch (const std::exception& error) {
        KivLogger::LogError("Error saving file {0}: {1}", path, error.what());
        return false;
    }
}

bool LocalFiles::Load(const std::string& path, void* record, const TypeInfo& type, bool encrypted) {
    // A missing file is no error and goes unlogged, unlike one that is there but cannot be read.
    if (!Files::Exists(path)) return false;
    try {
        const std::string text = Files::ReadText(path);
        std::string problem;
        if (Json::Read(encrypted ? DecryptString(text) : text, record, type, &problem)) return true;
        // Thrown to the handler below, so that bad JSON is logged in the same way as a failed
        // read.
        throw std::runtime_error(problem);
    } catch (const std::exception& error) {
        KivLogger::LogError("Error loading file {0}: {1}", path, error.what());
        return false;
    }
}

void LocalFiles::SaveSettingsLocally(const MorvanePlayerSettings& settings) {
    SaveDataFile(GetLocalSettingsFilePath(), settings, false);
}

bool LocalFiles::MoveAside(const std::string& path) {
    if (!Files::Exists(path)) return true;
    std::string aside;
    // The empty name forces the first round. With ".old1" and ".old2" taken it stops at ".old3"; a
    // rename onto a taken name could replace an older copy.
    for (int number = 1; aside.empty() || Files::Exists(aside); ++number)
        aside = path + ".old" + std::to_string(number);
    std::error_code error;
    std::filesystem::rename(path, aside, error);
    if (error)
        KivLogger::LogError("Error moving file {0}: {1}", path, error.message());
    else
        KivLogger::LogWarning("{0} is kept as {1}", path, aside);
    return !error;
}

void LocalFiles::DeleteFile(const std::string& path) {
    try {
        Files::Delete(path);
    } catch (const std::exception& error) {
        KivLogger::LogError("Error deleting file {0}: {1}", path, error.what());
    }
}
