#pragma once
#include "engine/core/Bytes.hpp"
#include <filesystem>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

struct StaticFileInfoItem;

// The files that games download: archives, and bundles that both platforms share.
class StaticFiles {
public:
    explicit StaticFiles(std::filesystem::path folder) : folder(std::move(folder)) {}

    // What a game of that platform downloads: "data.tar.gz", "bundles/android/music" ...
    std::vector<StaticFileInfoItem> List(const std::string& platform);
    std::optional<std::string> Read(std::string_view key) const;
    void Touch(const std::string& name) { ++touched[name]; }   // the list tells of a new version from now on

    std::filesystem::file_time_type ChangedAt(const std::string& name) const;   // on the disk
    Bytes OnDisk(const std::string& name) const;                                // throws without it
    void Replace(const std::string& name, std::string bytes);   // handed out in place of the file's

private:
    struct Known {
        std::filesystem::file_time_type changed;
        uint64_t size;
        std::string hash;
    };
    std::string BytesOf(const std::filesystem::path& path) const;
    void AddFolder(const std::filesystem::path& from, const std::string& prefix,
                   std::vector<StaticFileInfoItem>& to);

    std::filesystem::path folder;
    std::unordered_map<std::string, Known> known;   // by path; a file is hashed again when it changed
    std::unordered_map<std::string, int> touched;
    std::unordered_map<std::string, std::string> replaced;   // by path
};
