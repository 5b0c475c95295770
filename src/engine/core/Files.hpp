#pragma once
#include "engine/core/Bytes.hpp"
#include <initializer_list>
#include <stdexcept>
#include <string>

// The message names the file and says what went wrong.
struct FileError : std::runtime_error {
    using runtime_error::runtime_error;
};

// The folders of the program, and whole files read and written at once. Reading and writing throw FileError.
struct Files {
    // Packaged content, only read; found from the program's own place unless a folder is set.
    static void SetContentFolder(std::string folder);
    static const std::string& ResourceFolder();    // addressed by path without extension
    static const std::string& StreamingFolder();   // the default bundle and the language files
    // What the player's device keeps.
    static void SetDataFolder(std::string folder);
    static const std::string& DataFolder();

    // The packaged file of that path with the first of the extensions that exists, or an empty text.
    static std::string FindResource(std::string_view path, std::initializer_list<const char*> extensions);
    // Whether a path that came from content or from the network stays below the folder it is used in.
    static bool IsInside(std::string_view path);

    static bool Exists(const std::string& path);
    static Bytes ReadBytes(const std::string& path);
    static std::string ReadText(const std::string& path);

    // A reader sees the old file or the whole new one. Flushed files also survive a loss of power right after
    // the call: for those that cannot be had again.
    enum class eWrite { Quick, Flushed };
    static void Write(const std::string& path, ByteView bytes, eWrite how = eWrite::Quick);
    static void Write(const std::string& path, std::string_view text, eWrite how = eWrite::Quick);
    static void Delete(const std::string& path);   // a missing file is fine
};
