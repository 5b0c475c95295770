/*
 * Reads and writes tar archives, in which each file is a header block followed by its content,
 * filled up to whole blocks. The constructor walks from header to header and notes where each
 * content lies; Read and ReadText fetch it later through ReadAt, from the open file or from
 * memory. The writer appends the same layout to one growing buffer, and Finish closes it with the
 * empty blocks that the walk looks for.
 */
#include "engine/core/Archive.hpp"
#include "engine/core/Files.hpp"
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>

constexpr size_t BLOCK = 512;

namespace {

// Numbers are octal texts.
struct TarHeader {
    char name[100], mode[8], owner[8], group[8], size[12], time[12], sum[8], type, link[100], magic[6],
        version[2], ownerName[32], groupName[32], device[16], folder[155], unused[12];
};

}   // namespace

static_assert(sizeof(TarHeader) == BLOCK);

// Rounds up to whole blocks: 0 stays 0, 1 becomes 512 and 513 becomes 1024.
static size_t Padded(size_t size) { return (size + BLOCK - 1) / BLOCK * BLOCK; }

// A field that is filled to its last character has no '\0', so the search stops at its end.
template <size_t N> static std::string_view Text(const char (&field)[N]) {
    return {field, size_t(std::find(field, field + N, '\0') - field)};
}

// Skips blanks in front and stops at the next one: "0000644" gives 6 * 64 + 4 * 8 + 4 = 420. An
// empty field counts as 0.
template <size_t N> static size_t Number(const char (&field)[N]) {
    std::string_view text = Text(field);
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    text = text.substr(0, text.find(' '));
    size_t value = 0;
    for (const char digit : text) {
        if (digit < '0' || digit > '7') throw ArchiveError("Archive with a damaged header");
        value = value * 8 + size_t(digit - '0');
    }
    return value;
}

// The sum of all bytes, with the field of the sum itself read as blanks.
static size_t Sum(const TarHeader& header) {
    size_t sum = 0;
    for (const uint8_t byte : std::span(reinterpret_cast<const uint8_t*>(&header), BLOCK)) sum += byte;
    // The difference may wrap around below zero, but the unsigned sum still comes out right.
    for (const char byte : header.sum) sum += ' ' - size_t(uint8_t(byte));
    return sum;
}

// Joins the two parts of a long name again, which ArchiveWriter::Add splits at a "/".
static std::string Name(const TarHeader& header) {
    std::string name(Text(header.folder));
    if (!name.empty()) name += '/';
    name += Text(header.name);
    if (name.starts_with("./")) name.erase(0, 2);
    return name;
}

Archive::Archive(UniqueFd source, Bytes content, size_t total)
    : file(std::move(source)), bytes(std::move(content)), size(total) {
    TarHeader header;
    for (size_t at = 0; at + BLOCK <= size;) {
        ReadAt(at, &header, BLOCK);
        at += BLOCK;
        if (header.name[0] == '\0') return;   // an empty block is the end
        if (Number(header.sum) != Sum(header)) throw ArchiveError("Archive with a damaged header");
        const size_t length = Number(header.size);
        // Compared with what is left, since `at` never exceeds the size here. Leaving the loop
        // leads to the error below it.
        if (length > size - at) break;
        if (length > MAX_ENTRY) throw ArchiveError("Archive with too large a file: " + Name(header));
        if (header.type == '0' || header.type == '\0') {   // no folders, links or notes of other programs
            std::string name = Name(header);
            if (!Files::IsInside(name)) throw ArchiveError("Archive with a file outside of it: " + name);
            entries.push_back({std::move(name), length, at});
        }
        // Skipped entries are stepped over with their content too.
        at += Padded(length);
    }
    throw ArchiveError("Archive that ends too early");
}

Archive Archive::Open(const std::string& path) {
    UniqueFd file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat info;
    if (!file || fstat(file.Get(), &info) != 0) {
        throw FileError("Cannot open " + path + ": " + std::strerror(errno));
    }
    return Archive(std::move(file), {}, size_t(info.st_size));
}

Archive Archive::FromBytes(Bytes tar) {
    // Taken before the move, which may empty `tar`.
    const size_t size = tar.size();
    return Archive({}, std::move(tar), size);
}

const Archive::Entry* Archive::Find(std::string_view name) const {
    // From the back, because a file added to a tar later replaces an earlier one of the same name.
    const auto found =
        std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& e) { return e.name == name; });
    return found == entries.rend() ? nullptr : &*found;
}

void Archive::ReadAt(size_t offset, void* to, size_t count) const {
    if (!file) {
        std::memcpy(to, bytes.data() + offset, count);
        return;
    }
    while (count > 0) {
        // pread leaves the file's position alone, so threads don't disturb each other. It may
        // return less than was asked for, hence the loop.
        const ssize_t got = pread(file.Get(), to, count, off_t(offset));
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) throw ArchiveError(std::string("Archive that cannot be read: ") + std::strerror(errno));
        if (got == 0) throw ArchiveError("Archive that ends too early");   // cut since it was opened
        to = static_cast<char*>(to) + got;
        offset += size_t(got);
        count -= size_t(got);
    }
}

Bytes Archive::Read(const Entry& entry) const {
    Bytes content(entry.size);
    ReadAt(entry.offset, content.data(), entry.size);
    return content;
}

std::string Archive::ReadText(const Entry& entry) const {
    std::string text(entry.size, '\0');
    ReadAt(entry.offset, text.data(), entry.size);
    return text;
}

void ArchiveWriter::Add(std::string_view name, ByteView content) {
    TarHeader header{};
    size_t cut = 0;   // a long name continues in front, up to a "/"
    // Looks for the first "/" that leaves at most 100 characters behind it: in a name of 120 it
    // starts at 19, and 120 - 19 - 1 = 100. Without one, `cut` is the largest size_t and the name
    // is refused below.
    if (name.size() > sizeof(header.name)) cut = name.find('/', name.size() - sizeof(header.name) - 1);
    if (!Files::IsInside(name) || cut > sizeof(header.folder) || content.size() > Archive::MAX_ENTRY) {
        throw ArchiveError("No archive can hold " + std::string(name));
    }
    name.copy(header.folder, cut);
    name.copy(header.name, sizeof(header.name), cut ? cut + 1 : 0);
    // Mode, owner and time are fixed, so the bytes depend on nothing but names and contents.
    std::strcpy(header.mode, "0000644");
    std::strcpy(header.owner, "0000000");
    std::strcpy(header.group, "0000000");
    std::strcpy(header.time, "00000000000");
    // Eleven digits and the '\0' fill the field; MAX_ENTRY needs just ten.
    std::snprintf(header.size, sizeof(header.size), "%011zo", content.size());
    header.type = '0';
    // Written in two parts, as "\000" would be read as a single character.
    std::memcpy(header.magic,
                "ustar\0"
                "00",
                8);
    // Comes last, since it covers all other fields. At most 512 * 255 = 130560, it fits in six
    // octal digits.
    std::snprintf(header.sum, sizeof(header.sum), "%06zo", Sum(header));
    tar.insert(tar.end(), reinterpret_cast<uint8_t*>(&header), reinterpret_cast<uint8_t*>(&header + 1));
    tar.insert(tar.end(), content.begin(), content.end());
    // Every entry starts at a whole block, so rounding up the total fills up this content.
    tar.resize(Padded(tar.size()));
}

Bytes ArchiveWriter::Finish() {
    tar.resize(tar.size() + 2 * BLOCK);
    // Leaves the writer empty, ready for another archive.
    return std::exchange(tar, {});
}
