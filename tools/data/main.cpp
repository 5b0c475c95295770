// morvane-data PROJECT: packs the definitions and texts of PROJECT/assets into the archives that the server hands
// out, and the texts also into the game's own files.
#include "Definitions.hpp"
#include "Skeletons.hpp"
#include "Texts.hpp"
#include "Uses.hpp"
#include "common/ContentFiles.hpp"
#include "content/GameRes.hpp"
#include "definitions/AOEDef.hpp"
#include "engine/core/Archive.hpp"
#include "engine/core/Gzip.hpp"
#include "engine/core/Json.hpp"
#include <cstdio>

static std::string Joined(const Problems& problems) {
    std::string all;
    for (const std::string& problem : problems) all += problem + '\n';
    return all;
}

static Bytes PackDefinitions(const Definitions& definitions,
                             const ProcessedRiridArivationDataFile& skeletons) {
    std::map<std::string, std::string> files = definitions.Write();
    // One more file beside those of the definitions; the map hands them all to Pack sorted by
    // name.
    files["ProcessedRiridArivationDataFile"] = Json::Write(skeletons);
    return GameRes::Pack({files.begin(), files.end()}, ".json");
}

// Allowed, but hardly meant.
static void WarnOfIdleFallOffs() {
    // Only a warning on stderr: the packing goes on and the exit code does not change. The areas
    // come from KivDefinition itself and not from a parameter, so Pack calls this after it has
    // built the Definitions.
    for (const auto& area : KivDefinition::GetDefs<AOEDef>())
        if (area->enabled && area->fallOffRadius > 0 && area->fallOffPercent == 1)
            std::fprintf(
                stderr, "Warning: area %s has a fallOffRadius, but with fallOffPercent 1 nothing falls off\n",
                area->ToString().c_str());
}

// Runs all checks before it writes the output. Each adds to the same list, so one run tells their
// problems together, and a single one is enough to throw before the output is opened. Texts and
// definitions come first because the later checks look names up in them.
static void Pack(const std::string& project) {
    const std::string assets = project + "/assets", content = project + "/build/content";
    Problems problems;
    const Texts texts(assets + "/texts", problems);
    const Definitions definitions(assets + "/definitions", problems);
    CheckUses(definitions, texts, content + "/resources", assets + "/bundles/fx", problems);
    const ProcessedRiridArivationDataFile skeletons =
        ProcessSkeletons(definitions, content + "/resources", problems);
    std::ranges::copy(FindMissingNames(project, texts), std::back_inserter(problems));
    if (!problems.empty()) throw std::runtime_error(Joined(problems));
    WarnOfIdleFallOffs();

    OutputFolder output(content, "data");
    ArchiveWriter localization;
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i) {
        // Each language goes out twice: as a file of its own for the game and as an entry of the
        // archive for the server.
        const std::string name = NameOf(eKivLocLanguage(i)) + ".csv", text = texts.Write(eKivLocLanguage(i));
        localization.Add(name, AsBytes(text));
        output.Write("streaming/" + name, text);
    }
    output.Write("server/localization.tar.gz", AsText(Gzip::Pack(localization.Finish())));
    output.Write("server/data.tar.gz", AsText(PackDefinitions(definitions, skeletons)));
    output.RemoveOthers();
}

int main(int count, char** arguments) {
    try {
        // The count is checked first, since arguments[1] may only be read when it was given. A
        // wrong call and problems in the data end the same way: a message on stderr and exit code
        // 1.
        if (count != 2 || !std::filesystem::exists(std::string(arguments[1]) + "/assets/definitions"))
            throw std::runtime_error("usage: morvane-data PROJECT, which holds assets/definitions");
        Pack(arguments[1]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
