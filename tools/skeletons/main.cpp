// morvane-skeletons RECIPES RESOURCES: makes the skeletons of assets/characters for the pictures that are
// there. With --strip FILE CHARACTER/ANIMATION[/SKIN]... it draws animations instead, one in each row, to judge
// them.
#include "Character.hpp"
#include "Strip.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include <cstdio>
#include <set>

static void Write(const std::string& path, const std::string& text) {
    if (!Files::Exists(path) || Files::ReadText(path) != text) Files::Write(path, text);
}

static void WriteSkeletons(const CharacterMaker& maker, const std::string& resources) {
    // What is the opponent's has the same places as our own: his units show it by another material.
    std::set<std::string> pages = {"Characters/CommonOpponent", "Characters/CastleOpponent"};
    for (const std::string& name : maker.Names()) {
        const SkeletonData data = maker.Make(name);
        pages.insert(data.pages.begin(), data.pages.end());
        Write(resources + "/Characters/" + name + ".skeleton", Json::Write(data));
    }
    for (const std::string& page : pages)
        Write(resources + "/" + page + ".material",
              "{\"texture\":\"" + page + "\",\"keywords\":[\"_COLOR_ADJUST\"]}\n");   // units can flash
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
        if (count < 3)
            throw std::runtime_error(
                "usage: morvane-skeletons RECIPES RESOURCES [--strip FILE CHARACTER/ANIMATION[/SKIN]...]");
        const CharacterMaker maker(arguments[1], arguments[2]);
        if (count > 5 && std::string(arguments[3]) == "--strip") {
            DrawStrips(maker, arguments[2], arguments[4], {arguments + 5, size_t(count - 5)});
        } else
            WriteSkeletons(maker, arguments[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
