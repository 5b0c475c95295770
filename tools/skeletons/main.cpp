// morvane-skeletons RECIPES RESOURCES: makes the skeletons of assets/characters for the pictures that are there, and
// the effects of the folder beside it. With --strip FILE CHARACTER/ANIMATION[/SKIN]... it draws animations instead, one
// in each row, to judge them.
#include "Character.hpp"
#include "Effect.hpp"
#include "Strip.hpp"
#include "common/ContentFiles.hpp"
#include "engine/core/Json.hpp"
#include <cstdio>
#include <set>

static void WriteSkeletons(const CharacterMaker& maker, OutputFolder& output) {
    // What is the opponent's has the same places as our own: his units show it by another material.
    std::set<std::string> pages = {"Characters/CommonOpponent", "Characters/CastleOpponent",
                                   "Characters/ForgeOpponent"};
    // Effects, and what tells the side of a unit, take no part when it flashes.
    const std::set<std::string> plain = {"Atlases/Effects", "Characters/Common", "Characters/CommonOpponent"};
    pages.insert(plain.begin(), plain.end());
    for (const std::string& name : maker.Names()) {
        const SkeletonData data = maker.Make(name);
        pages.insert(data.pages.begin(), data.pages.end());
        const std::string bundle = maker.BundleOf(name);
        output.Write((bundle.empty() ? "resources/Characters/" : "bundles/" + bundle + "/") + name +
                         ".skeleton",
                     Json::Write(data));
        if (!maker.IsTroop(name)) continue;
        const SkeletonData large = maker.Make(name, true);
        pages.insert(large.pages.begin(), large.pages.end());
        output.Write("resources/Figures/" + name + ".skeleton", Json::Write(large));
    }
    for (const std::string& page : pages)
        output.Write("resources/" + page + ".material",
                     "{\"texture\":\"" + page +
                         (plain.contains(page) ? "\"}\n" : "\",\"keywords\":[\"_COLOR_ADJUST\"]}\n"));
}

static void DrawStrips(const CharacterMaker& maker, const std::string& resources, const std::string& path,
                       std::span<char*> rows) {
    constexpr int PICTURES = 8, HEIGHT = 170;
    Picture sheet;
    for (size_t i = 0; i < rows.size(); ++i) {
        const std::string row = rows[i];
        const size_t slash = row.find('/'), end = std::min(row.find('/', slash + 1), row.size());
        const auto data = Ptr<SkeletonData>::Make(maker.Make(row.substr(0, slash)));
        const Picture strip = DrawStrip(data, resources, row.substr(slash + 1, end - slash - 1),
                                        row.substr(std::min(end + 1, row.size())), PICTURES, HEIGHT);
        if (i == 0) sheet = Picture(strip.width, HEIGHT * int(rows.size()));
        CopyInto(sheet, strip, 0, HEIGHT * int(i));
    }
    SavePng(sheet, path);
}

int main(int count, char** arguments) {
    try {
        const bool isStrip = count > 5 && std::string(arguments[3]) == "--strip";
        if (count != 3 && !isStrip)
            throw std::runtime_error(
                "usage: morvane-skeletons RECIPES RESOURCES [--strip FILE CHARACTER/ANIMATION[/SKIN]...]");
        const CharacterMaker maker(arguments[1], arguments[2]);
        if (isStrip) {
            DrawStrips(maker, arguments[2], arguments[4], {arguments + 5, size_t(count - 5)});
            return 0;
        }
        const std::string recipes = arguments[1], resources = arguments[2];
        OutputFolder output(resources + "/..", "skeletons");
        WriteSkeletons(maker, output);
        for (const auto& [name, text] : EffectMaker(recipes + "/../effects", resources).Files())
            output.Write("bundles/fx/" + name, text);
        output.RemoveOthers();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
