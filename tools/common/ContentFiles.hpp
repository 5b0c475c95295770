#pragma once
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

// What the tools that fill build/content have in common.

std::string Hash(std::string_view text);                   // 16 hexadecimal digits
std::string ReadText(const std::filesystem::path& path);   // empty without such a file
void WriteText(const std::filesystem::path& path, const std::string& text);

// Runs job(0) to job(count - 1) on up to four threads. Throws what went wrong in any of them, when all have ended.
void InParallel(size_t count, const std::function<void(size_t)>& job);

// Two presets may build at the same time, and both fill the same folder.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int file;
};
