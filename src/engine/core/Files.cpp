/*
 * Keeps the program's folders and reads or writes whole files through POSIX calls. The folders are
 * worked out on first use and then kept in static strings, unless a setter filled them before.
 * Reading collects a file in a growing buffer until the system reports its end. Writing fills a
 * neighbouring file with the ending .part and renames it over the target. Failures of reading,
 * writing and deleting end in one helper that throws the system's own message.
 */
#include "engine/core/Files.hpp"
#include "engine/core/UniqueFd.hpp"
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>

namespace fs = std::filesystem;

// Files that do not know their size, as in /proc, are read in such steps at first.
constexpr size_t MIN_READ = 4096;

// Empty means not settled yet. The first two are set together, so testing one of them is enough.
static std::string resources, streaming, data;

[[noreturn]] static void Fail(const char* what, const std::string& path, int error) {
    throw FileError(std::string(what) + " " + path + ": " + std::strerror(error));
}

void Files::SetContentFolder(std::string folder) {
    resources = folder + "/resources";
    streaming = folder + "/streaming";
}

// Two folders above the program's own: /a/b/c/game leads to /a/content.
static void FindContent() {
    if (!resources.empty()) return;
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    Files::SetContentFolder((program.parent_path() / "../../content").lexically_normal().string());
}

const std::string& Files::ResourceFolder() {
    FindContent();
    return resources;
}

const std::string& Files::StreamingFolder() {
    FindContent();
    return streaming;
}

void Files::SetDataFolder(std::string folder) { data = std::move(folder); }

const std::string& Files::DataFolder() {
    if (data.empty()) {
        const char* shared = std::getenv("XDG_DATA_HOME");
        const char* home = std::getenv("HOME");
        // A variable that is set but empty counts as absent.
        data = shared && *shared ? shared : std::string(home ? home : ".") + "/.local/share";
        data += "/morvane";
    }
    return data;
}

// The order of the extensions decides when several such files exist. A path that could lead
// outside gives an empty text before the disk is asked.
std::string Files::FindResource(std::string_view path, std::initializer_list<const char*> extensions) {
    if (!IsInside(path)) return {};
    for (const char* extension : extensions) {
        std::string file = ResourceFolder() + "/" + std::string(path) + extension;
        if (Exists(file)) return file;
    }
    return {};
}

bool Files::IsInside(std::string_view path) {
    // The length of 2 is given because the second character is a zero byte, which would otherwise
    // end the list. In a path, such a byte would cut off the rest at the system call.
    if (path.empty() || path.find_first_of(std::string_view("\\\0", 2)) != path.npos) return false;
    // The end itself is included, so that "a/" yields an empty last part and is refused, just as
    // "/a" and "a//b" are.
    for (size_t from = 0; from <= path.size();) {
        const size_t end = std::min(path.find('/', from), path.size());
        const std::string_view part = path.substr(from, end - from);
        if (part.empty() || part == "." || part == "..") return false;
        from = end + 1;
    }
    return true;
}

bool Files::Exists(const std::string& path) {
    struct stat info;
    return stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode);
}

template <class Buffer> static Buffer ReadWhole(const std::string& path) {
    const UniqueFd file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (!file) Fail("Cannot open", path, errno);
    struct stat info;
    if (fstat(file.Get(), &info) != 0) Fail("Cannot read", path, errno);
    Buffer content;
    size_t filled = 0;
    // One more, to see the end without growing.
    content.resize(std::max(size_t(info.st_size) + 1, MIN_READ));
    while (true) {
        const ssize_t count = read(file.Get(), content.data() + filled, content.size() - filled);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail("Cannot read", path, errno);
        if (count == 0) break;
        filled += size_t(count);
        // There must be room left before the next read: a read of zero bytes returns 0, which
        // would pass for the end of the file.
        if (filled == content.size()) content.resize(filled * 2);
    }
    content.resize(filled);
    return content;
}

Bytes Files::ReadBytes(const std::string& path) { return ReadWhole<Bytes>(path); }
std::string Files::ReadText(const std::string& path) { return ReadWhole<std::string>(path); }

static int WriteAll(const std::string& path, ByteView bytes, Files::eWrite how) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return errno;
    int error = 0;
    while (!bytes.empty() && !error) {
        const ssize_t count = write(file, bytes.data(), bytes.size());
        // The system may take fewer bytes than offered; the rest goes out in the next round.
        if (count >= 0)
            bytes = bytes.subspan(size_t(count));
        else if (errno != EINTR)
            error = errno;
    }
    // This comes before the rename, so that the final name cannot reach the disk ahead of the
    // content.
    if (!error && how == Files::eWrite::Flushed && fsync(file) != 0) error = errno;
    if (close(file) != 0 && !error) error = errno;   // some file systems report a full disk only here
    return error;
}

void Files::Write(const std::string& path, ByteView bytes, eWrite how) {
    const fs::path folder = fs::path(path).parent_path();
    std::error_code ignored;   // writing into a folder that is not there says it better
    if (!folder.empty()) fs::create_directories(folder, ignored);
    const std::string unfinished = path + ".part";
    int error = WriteAll(unfinished, bytes, how);
    if (!error && rename(unfinished.c_str(), path.c_str()) != 0) error = errno;
    if (error) {
        // The error number was saved earlier, because this call may change errno.
        unlink(unfinished.c_str());
        Fail("Cannot write", path, error);
    }
    if (how == eWrite::Flushed) {   // the new name lies in the folder
        const UniqueFd names(open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
        if (!names || fsync(names.Get()) != 0) Fail("Cannot write", path, errno);
    }
}

void Files::Write(const std::string& path, std::string_view text, eWrite how) {
    Write(path, AsBytes(text), how);
}

void Files::Delete(const std::string& path) {
    if (unlink(path.c_str()) != 0 && errno != ENOENT) Fail("Cannot delete", path, errno);
}
