/*
 * Helps tools to write generated content: it hashes, reads and replaces files, spreads jobs over
 * threads, and keeps a folder free of outdated results. An OutputFolder holds a lock for its
 * lifetime, notes each file a run makes, and at the end removes those that only the run before had
 * made. RemoveOthers therefore has to come after the last Keep or Write.
 */
#include "ContentFiles.hpp"
#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <fstream>
#include <mutex>
#include <sstream>
#include <sys/file.h>
#include <thread>
#include <unistd.h>
#include <vector>

constexpr size_t THREADS = 4;

std::string Hash(std::string_view text) {
    // 64-bit FNV-1a. The cast to uint8_t keeps bytes above 127 from being extended with ones.
    uint64_t hash = 0xcbf29ce484222325;
    for (const char c : text) hash = (hash ^ uint8_t(c)) * 0x100000001b3;
    char name[17];
    std::snprintf(name, sizeof name, "%016llx", static_cast<unsigned long long>(hash));
    return name;
}

std::string ReadText(const std::filesystem::path& path) {
    // A file that cannot be opened reads as empty text, which RemoveOthers relies on in the first
    // run.
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    text << file.rdbuf();
    return std::move(text).str();
}

void WriteText(const std::filesystem::path& path, std::string_view text) {
    const std::filesystem::path part = path.string() + ".part";   // a game may be reading the old one
    std::ofstream file(part, std::ios::binary);
    file << text;
    // Checked before the rename, so a failed write leaves the old file in place.
    if (!file.flush()) throw std::runtime_error("cannot write " + path.string());
    std::filesystem::rename(part, path);
}

void InParallel(size_t count, const std::function<void(size_t)>& job) {
    std::atomic<size_t> next = 0;
    std::mutex mutex;
    std::string failures;
    const auto run = [&] {
        for (size_t i; (i = next++) < count;) try {
                job(i);
            } catch (const std::exception& error) {
                const std::lock_guard lock(mutex);
                failures += std::string(error.what()) + '\n';
            }
    };
    std::vector<std::jthread> threads;
    // Starts at 1 because the caller works too: with 10 jobs and 8 cores, three threads join it.
    // If the number of cores is unknown, 0, it works alone.
    for (size_t i = 1; i < std::min({THREADS, count, size_t(std::thread::hardware_concurrency())}); ++i)
        threads.emplace_back(run);
    run();
    // Joins the threads; only then may failures be read without the mutex.
    threads.clear();
    if (!failures.empty()) throw std::runtime_error(failures);
}

OutputFolder::OutputFolder(const std::filesystem::path& content, const std::string& tool)
    : content(content), cache(content / "cache" / tool) {
    std::filesystem::create_directories(cache);
    lock = open((cache / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0666);
    // Waits until another process with the same tool and content has finished.
    if (lock < 0 || flock(lock, LOCK_EX) != 0) throw std::runtime_error("cannot lock " + cache.string());
}

OutputFolder::~OutputFolder() { close(lock); }

std::filesystem::path OutputFolder::Keep(const std::string& file) {
    made.insert(file);
    const std::filesystem::path path = content / file;
    std::filesystem::create_directories(path.parent_path());
    return path;
}

void OutputFolder::Write(const std::string& file, std::string_view bytes) {
    const std::filesystem::path path = Keep(file);
    // An unchanged file keeps its time of change. Existence is asked separately, as a missing file
    // and an empty one read alike.
    if (!std::filesystem::exists(path) || ReadText(path) != bytes) WriteText(path, bytes);
}

void OutputFolder::RemoveOthers() {
    const std::filesystem::path list = cache / "made";
    std::istringstream before(ReadText(list));
    for (std::string file; std::getline(before, file);)
        if (!made.contains(file)) std::filesystem::remove(content / file);
    std::string now;
    for (const std::string& file : made) now += file + '\n';
    // Written after the removals, so that a run broken off before leaves the old list for the
    // next.
    WriteText(list, now);
}
