/*
 * Lists what a game can download, with hash and size, and hands out the bytes under the listed
 * names. List and Read both look among the replaced bytes before the disk, so a replaced file is
 * announced with the hash of what Read returns. Hashes are kept by path from one list to the next.
 */
#include "server/StaticFiles.hpp"
#include "account/records/ApiRecords.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Files.hpp"

namespace fs = std::filesystem;

std::vector<StaticFileInfoItem> StaticFiles::List(const std::string& platform) {
    std::vector<StaticFileInfoItem> list;
    AddFolder(folder, "", list);
    AddFolder(folder / "bundles", "bundles/" + platform + "/", list);
    std::sort(list.begin(), list.end(), [](auto& a, auto& b) { return a.name < b.name; });
    return list;
}

void StaticFiles::AddFolder(const fs::path& from, const std::string& prefix,
                            std::vector<StaticFileInfoItem>& to) {
    // With an error code, a folder that is not there adds nothing instead of throwing.
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(from, missing)) {
        if (!entry.is_regular_file()) continue;
        Known& file = known[entry.path()];
        const auto changed = entry.last_write_time();
        const auto other = replaced.find(entry.path());
        const uint64_t size = other == replaced.end() ? entry.file_size() : other->second.size();
        if (file.hash.empty() || file.changed != changed || file.size != size) {
            file = {changed, size, Cipher::Md5(AsBytes(BytesOf(entry.path())))};
        }
        StaticFileInfoItem& item =
            to.emplace_back(prefix + entry.path().filename().string(), file.hash, size);
        // The kept hash stays that of the bytes. After two touches the list shows the MD5 of that
        // hash with "2" behind it.
        if (const auto times = touched.find(item.name); times != touched.end()) {
            const std::string version = item.hash + std::to_string(times->second);
            item.hash = Cipher::Md5(Bytes(version.begin(), version.end()));
        }
    }
}

std::optional<std::string> StaticFiles::Read(std::string_view key) const {
    fs::path path = folder;
    for (const std::string_view bundles : {"bundles/android/", "bundles/ios/"}) {
        if (!key.starts_with(bundles)) continue;
        path /= "bundles";
        key.remove_prefix(bundles.size());
    }
    path /= key;
    // "bundles/ios/music" has become "music" in the shared folder by now. A slash that is still
    // left would lead out of that folder.
    if (key.find('/') != key.npos || !Files::Exists(path)) return std::nullopt;
    return BytesOf(path);
}

std::string StaticFiles::BytesOf(const fs::path& path) const {
    const auto other = replaced.find(path);
    return other == replaced.end() ? Files::ReadText(path) : other->second;
}

fs::file_time_type StaticFiles::ChangedAt(const std::string& name) const {
    std::error_code missing;
    // A missing file gives the smallest time there is, not an exception.
    return fs::last_write_time(folder / name, missing);
}

Bytes StaticFiles::OnDisk(const std::string& name) const { return Files::ReadBytes(folder / name); }

void StaticFiles::Replace(const std::string& name, std::string bytes) {
    const std::string path = folder / name;
    // The time on the disk stays, and the size may be equal too: AddFolder would then go on with
    // the old hash.
    known.erase(path);
    replaced[path] = std::move(bytes);
}
