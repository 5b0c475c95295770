/*
 * Reads recipe lines into tables of colours, parts, sheets and copies, and writes out everything
 * that a sprite depends on as one text. Unindented lines open an entry and indented ones join the
 * latest part or, when no part is open, the last sheet. An atlas that takes parts by prefix finds
 * just those read before it, whereas Describe looks parts up when it is called.
 */
#include "Recipe.hpp"
#include <algorithm>

void Recipes::Read(const std::string& path) {
    Part* part = nullptr;
    for (RecipeLine& line : ReadRecipe(path)) {
        if (line.text[0] == ' ') {   // a layer of the part above, or a sprite of the atlas above
            if (part) {
                part->layers.push_back(std::move(line));
                continue;
            }
            if (sheets.empty()) line.Fail("belongs to nothing");
            std::vector<SpriteRecipe>& sprites = sheets.back().sprites;
            // "b = a" gives the sprite a of this sheet a second name b, so both share one drawing.
            // Fail must not return here, since `same` would point past the end.
            if (line.Count() > 2 && line.Word(1) == "=") {
                const auto same = std::ranges::find_if(sprites, [&](const SpriteRecipe& s) {
                    return std::ranges::count(s.names, line.Word(2)) > 0;
                });
                if (same == sprites.end()) line.Fail("no sprite above is called " + line.Word(2));
                same->names.push_back(line.Word(0));
            } else {
                const std::string id = line.Word(0);
                // Has to come before the line is moved away below.
                if (line.Has("rim")) AddRim(id, line);
                sheets.back().sprites.push_back({{id}, std::move(line)});
            }
            continue;
        }
        part = nullptr;
        const std::string kind = line.Word(0);
        if (kind == "colors") {
            // A set named again is extended, and a role given again takes the later value. A last
            // role without a value is ignored.
            Colors& set = colors[line.Word(1)];
            for (size_t i = 2; i + 1 < line.Count(); i += 2) set[line.Word(i)] = line.Word(i + 1);
        } else if (kind == "part") {
            const std::string id = line.Word(1);
            const auto [at, added] = parts.emplace(id, Part{line, {}});
            if (!added) line.Fail("there is a part " + id + " already");
            part = &at->second;
        } else if (kind == "atlas") {
            sheets.push_back({line.Word(1), line.Number("scale", 2), false, {}});
            if (line.Has("parts")) AddCharacter(line);
        } else if (kind == "picture") {
            sheets.push_back({line.Word(1), line.Number("scale", 2), true, {}});
            // The 2 is the word that names the part, as "picture" and the name come before it.
            sheets.back().sprites.push_back({{line.Word(1)}, line, 2});
        } else if (kind == "copy") {
            copies.push_back({line.Word(1), line.Word(2)});
        } else {
            line.Fail("unknown: " + kind);
        }
    }
}

// The sprite in white with a wider edge: battles show it behind a unit, in the colour of its side.
void Recipes::AddRim(const std::string& name, const RecipeLine& sprite) {
    sheets.back().sprites.push_back(
        {{name + "Rim"}, {sprite.text + " white=1 ink=" + sprite.Text("rim"), sprite.place}});
}

// Every part whose name begins so is a sprite named by the rest, and its shadow in ink is another one.
void Recipes::AddCharacter(const RecipeLine& line) {
    const std::string prefix = line.Text("parts");
    // Relies on the parts being sorted: names with the same beginning stand together. With the
    // prefix "orc", "orcHead" becomes "Head", and a part called just "orc" is skipped.
    for (auto part = parts.lower_bound(prefix); part != parts.end() && part->first.starts_with(prefix);
         ++part) {
        const std::string name = part->first.substr(prefix.size());
        if (name.empty()) continue;
        const std::string sprite = name + ' ' + part->first + ' ' + line.Text("colors");
        sheets.back().sprites.push_back({{name}, {sprite, line.place}});
        if (line.Has("ink"))
            sheets.back().sprites.push_back(
                {{name + "Ink"}, {sprite + " filled=1 ink=" + line.Text("ink"), line.place}});
        // AddRim reads the width from the line it gets, so the atlas's rim is added to the text.
        if (line.Has("rim")) AddRim(name, {sprite + " rim=" + line.Text("rim"), line.place});
    }
    if (sheets.back().sprites.empty()) line.Fail("no part begins with " + prefix);
}

void Recipes::DescribePart(const RecipeLine& user, size_t source, std::string& out, int depth) const {
    const auto part = parts.find(user.Word(source));
    if (part == parts.end()) return;
    // Stops endless recursion, but also refuses honest nesting of more than nine parts.
    if (depth > 8) user.Fail("a part contains itself");
    out += part->second.head.text + '\n';
    for (const RecipeLine& layer : part->second.layers) {
        out += layer.text + '\n';
        if (layer.Count() > 1) DescribePart(layer, 1, out, depth + 1);
    }
}

std::string Recipes::Describe(const SpriteRecipe& sprite) const {
    std::string out = sprite.line.text + '\n';
    DescribePart(sprite.line, sprite.source, out, 0);
    // Few colours, read often: any change of them draws the parts that name them again.
    for (const auto& [set, roles] : colors) {
        // A plain text search, so "red" is also found within "reddish". That adds colours
        // needlessly but misses no set that the text names.
        if (set != "all" && out.find(set) == std::string::npos) continue;
        for (const auto& [role, value] : roles) out += set + ' ' + role + ' ' + value + '\n';
    }
    return out;
}
