#pragma once
#include "engine/core/Bytes.hpp"
#include "engine/core/UniqueFd.hpp"
#include <stdexcept>
#include <string>

struct ArchiveError : std::runtime_error {
    using runtime_error::runtime_error;
};

// The files of a tar archive. Opening reads their names and places only; what is no archive, ends too early or
// has names that lead out of a folder throws ArchiveError.
class Archive {
public:
    struct Entry {
        std::string name;   // with "/" between folders
        size_t size, offset;
    };
    static constexpr size_t MAX_ENTRY = 128 << 20;

    static Archive Open(const std::string& path);   // throws FileError when there is no such file
    static Archive FromBytes(Bytes tar);

    const std::vector<Entry>& Entries() const { return entries; }   // in the archive's order
    const Entry* Find(std::string_view name) const;                 // the last one of that name, or none
    Bytes Read(const Entry& entry) const;                           // from any thread
    std::string ReadText(const Entry& entry) const;

private:
    Archive(UniqueFd file, Bytes bytes, size_t size);
    void ReadAt(size_t offset, void* to, size_t count) const;

    UniqueFd file;   // or, without one, the bytes
    Bytes bytes;
    size_t size;
    std::vector<Entry> entries;
};

// Equal files in equal order give equal bytes.
class ArchiveWriter {
public:
    void Add(std::string_view name, ByteView content);
    Bytes Finish();

private:
    Bytes tar;
};
