#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Type.hpp"
#include <string>

struct MorvanePlayerSettings;

// The small files that the game keeps on the device, each one record as JSON. Failures are logged: a file that cannot
// be read counts as missing, and one that cannot be written leaves the old one.
struct LocalFiles {
    static std::string GetSaveFilepath();   // who the player is; enciphered
    static std::string GetLocalSettingsFilePath();
    static std::string GetDevicePersistentDataPath();

    template <class T> static bool SaveDataFile(const std::string& path, const T& record, bool encrypted) {
        return Save(path, &record, TypeOf<T>(), encrypted);
    }
    template <class T> static Ptr<T> LoadDataFile(const std::string& path, bool encrypted) {
        auto record = Ptr<T>::Make();
        return Load(path, record.get(), TypeOf<T>(), encrypted) ? record : nullptr;
    }
    static void SaveSettingsLocally(const MorvanePlayerSettings& settings);
    // Gives a file the first free name of "PATH.old1", "PATH.old2" ... False when it is still in its place.
    static bool MoveAside(const std::string& path);
    static void DeleteFile(const std::string& path);

private:
    static bool Save(const std::string& path, const void* record, const TypeInfo& type, bool encrypted);
    static bool Load(const std::string& path, void* record, const TypeInfo& type, bool encrypted);
};
