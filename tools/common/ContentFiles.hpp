#pragma once
#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <string_view>

// What the tools that fill build/content have in common.

std::string Hash(std::string_view text);                   // 16 hexadecimal digits
std::string ReadText(const std::filesystem::path& path);   // empty without such a file
void WriteText(const std::filesystem::path& path, std::string_view text);

// Runs job(0) to job(count - 1) on up to four threads. Throws what went wrong in any of them, when all have ended.
void InParallel(size_t count, const std::function<void(size_t)>& job);

// What one tool makes in build/content. While it lives, another preset's build that makes the same waits.
class OutputFolder {
public:
    OutputFolder(const std::filesystem::path& content, const std::string& tool);
    ~OutputFolder();
    OutputFolder(const OutputFolder&) = delete;

    const std::filesystem::path content, cache;   // the second is this tool's alone

    // Files are named from `content` on. One that stays the same keeps its time, by which the server sees what is new.
    void Write(const std::string& file, std::string_view bytes);
    // For a file that is there already, or that the caller writes.
    std::filesystem::path Keep(const std::string& file);
    // Call it last: what the tool made before, and neither wrote nor kept now, is in no recipe any more.
    void RemoveOthers();

private:
    int lock;
    std::set<std::string> made;
};
