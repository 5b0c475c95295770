// morvane-data ASSETS CONTENT: packs the definitions and texts of ASSETS into the archives that the server hands
// out, and the texts also into the game's own files.
#include "Definitions.hpp"
#include "Texts.hpp"
#include "engine/core/Archive.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Gzip.hpp"
#include <cstdio>

constexpr const char* VERSION = "1.0.0";

static void WriteChanged(const std::string& path, ByteView bytes) {
    if (!Files::Exists(path) || Files::ReadBytes(path) != Bytes(bytes.begin(), bytes.end()))
        Files::Write(path, bytes);
}

// The options screen shows the stamp, so that players can say which rules they played with.
static std::string Stamp(const std::map<std::string, std::string>& definitions) {
    std::string all;
    for (const auto& [name, text] : definitions) all += name + text;
    return R"({"version":")" + std::string(VERSION) + R"(","hash":")" + Cipher::Md5(AsBytes(all)) + "\"}";
}

static void Pack(const std::string& assets, const std::string& content) {
    Problems problems;
    const Texts texts(assets + "/texts", problems);
    std::map<std::string, std::string> definitions = ReadDefinitions(assets + "/definitions", problems);
    if (!problems.empty()) {
        std::string all;
        for (const std::string& problem : problems) all += problem + '\n';
        throw std::runtime_error(all);
    }

    ArchiveWriter data, localization;
    definitions["VersionInfo"] = Stamp(definitions);
    for (const auto& [name, text] : definitions) data.Add(name + ".json", AsBytes(text));
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i) {
        const std::string name = NameOf(eKivLocLanguage(i)) + ".csv", text = texts.Write(eKivLocLanguage(i));
        localization.Add(name, AsBytes(text));
        WriteChanged(content + "/streaming/" + name, AsBytes(text));
    }
    WriteChanged(content + "/server/data.tar.gz", Gzip::Pack(data.Finish()));
    WriteChanged(content + "/server/localization.tar.gz", Gzip::Pack(localization.Finish()));
}

int main(int count, char** arguments) {
    try {
        if (count != 3) throw std::runtime_error("usage: morvane-data ASSETS CONTENT");
        Pack(arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
