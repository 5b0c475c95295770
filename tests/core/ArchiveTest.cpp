/*
 * Checks the tar reader and writer and the gzip wrapper around them. Sample builds one archive
 * that is read back from memory, through gzip and from a file. The system's tar program then has
 * to unpack an archive of ours and pack one for us. Forged and Changed damage good bytes in one
 * place, so that each refusal can be traced to a single cause.
 */
#include "engine/core/Archive.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Gzip.hpp"
#include "tests/TempFolder.hpp"
#include <doctest/doctest.h>

static Bytes Sample() {
    ArchiveWriter writer;
    writer.Add("CardDataFile.json", AsBytes("{}"));
    writer.Add("defs/CardDataFile.json", AsBytes(std::string(1000, 'x')));
    writer.Add("empty.csv", {});
    writer.Add("CardDataFile.json", AsBytes("{\"later\":1}"));
    return writer.Finish();
}

static void CheckSample(const Archive& archive) {
    // Entries keeps both files of the same name, while Find gives the one added last.
    CHECK(archive.Entries().size() == 4);
    CHECK(archive.ReadText(*archive.Find("CardDataFile.json")) == "{\"later\":1}");
    CHECK(archive.Read(*archive.Find("defs/CardDataFile.json")) == Bytes(1000, 'x'));
    CHECK(archive.ReadText(*archive.Find("empty.csv")) == "");
    CHECK(!archive.Find("empty"));
}

TEST_CASE("archives are read from bytes, from files, and as other programs write them") {
    const TempFolder folder;
    CheckSample(Archive::FromBytes(Gzip::Unpack(Gzip::Pack(Sample()))));
    Files::Write(folder / "music", Sample());
    CheckSample(Archive::Open(folder / "music"));

    // The tar program understands ours, and packs "./", folders and a link.
    const std::string there = "cd " + folder.Path() + " && ";
    // At 181 characters this exceeds the 100 bytes of a tar name field, so it has to be split at
    // the slash. The 101 characters without a slash further down cannot be split and are refused.
    const std::string name = std::string(90, 'a').append("/").append(90, 'b');
    ArchiveWriter writer;
    writer.Add(name, AsBytes("long"));
    Files::Write(folder / "long.tar", writer.Finish());
    REQUIRE(
        std::system(
            (there +
             "mkdir t && cd t && tar xf ../long.tar && ln -s x link && tar czf ../t.tar.gz --format=ustar .")
                .c_str()) == 0);
    const Archive packed = Archive::FromBytes(Gzip::Unpack(Files::ReadBytes(folder / "t.tar.gz")));
    // The folders and the link are skipped, and the leading "./" is taken off the name.
    REQUIRE(packed.Entries().size() == 1);
    CHECK(packed.Entries()[0].name == name);
    CHECK(packed.ReadText(packed.Entries()[0]) == "long");
}

// Changes a field of the first header and mends its sum.
static Bytes Forged(size_t at, std::string_view text) {
    Bytes tar = Sample();
    std::copy(text.begin(), text.end(), tar.begin() + ptrdiff_t(at));
    // The sum of a tar header is formed with its own eight bytes counted as spaces. It is renewed
    // so that the forged field is what gets refused, not a wrong sum.
    std::fill_n(tar.begin() + 148, 8, uint8_t(' '));
    size_t sum = 0;
    for (size_t i = 0; i < 512; ++i) sum += tar[i];
    // Writes six octal digits and a zero byte; the eighth byte stays the space from the fill.
    std::snprintf(reinterpret_cast<char*>(&tar[148]), 8, "%06zo", sum);
    return tar;
}

static Bytes Changed(Bytes tar, size_t at) {
    tar[at] ^= 1;
    return tar;
}

TEST_CASE("hostile and broken archives are refused") {
    constexpr size_t NAME = 0, SIZE = 124;
    const Bytes whole = Sample();
    struct Case {
        std::string_view what;
        Bytes tar;
    };
    // The first file takes a header and one block, 1024 bytes together, so the second one's data
    // starts at 1536. Cutting at 1536 + 700 ends inside its 1000 bytes, and cutting at 1024 leaves
    // whole files but no end mark. Sizes are octal: 100000 is 32768 bytes, and twelve sevens are
    // one byte short of 64 GB.
    const Case cases[] = {
        {"no archive", Bytes(2000, 'x')},
        {"nothing", {}},
        {"cut in a file", Bytes(whole.begin(), whole.begin() + 1536 + 700)},
        {"cut between two files", Bytes(whole.begin(), whole.begin() + 1024)},
        {"one flipped bit in a header", Changed(whole, 3)},
        {"path upwards", Forged(NAME, "../../../etc/x")},
        {"absolute path", Forged(NAME, "/etc/x")},
        {"size above what is left", Forged(SIZE, "00000100000")},
        {"size of 64 GB", Forged(SIZE, "777777777777")},
        {"size that is no number", Forged(SIZE, "-0000000001")},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        CHECK_THROWS_AS(Archive::FromBytes(c.tar), ArchiveError);
    }
    CHECK_THROWS_AS(ArchiveWriter().Add("../x", {}), ArchiveError);
    CHECK_THROWS_AS(ArchiveWriter().Add(std::string(101, 'x'), {}), ArchiveError);
}

TEST_CASE("gzip data is unpacked up to a limit, and only when it is whole") {
    const Bytes zeros(10'000'000), packed = Gzip::Pack(zeros);
    CHECK(packed.size() < 20'000);
    CHECK(Gzip::Unpack(packed, zeros.size()) == zeros);
    // The limit itself is still allowed, as the line above shows; one byte less is refused.
    CHECK_THROWS_AS(Gzip::Unpack(packed, zeros.size() - 1), ArchiveError);
    CHECK_THROWS_AS(Gzip::Unpack(Bytes(packed.begin(), packed.end() - 1)), ArchiveError);
    CHECK_THROWS_AS(Gzip::Unpack(Changed(packed, packed.size() - 8)), ArchiveError);   // its check sum
    CHECK_THROWS_AS(Gzip::Unpack({}), ArchiveError);
    CHECK(Gzip::Unpack(Gzip::Pack({})).empty());
}
