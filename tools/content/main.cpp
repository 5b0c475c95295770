// morvane-content FOLDER: draws the pictures of FOLDER/assets/art into FOLDER/build/content.
#include "../common/ContentFiles.hpp"
#include "Atlas.hpp"
#include "ScenePainter.hpp"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>

namespace fs = std::filesystem;

// Units around a sprite for its shadow and outline; "room" of a part overrides it.
constexpr float ROOM = 10;

// Starts each sheet's key. The atlas code is not among the hashed sources, so a change there alone
// leaves the keys as they are and old sheets would stay.
constexpr const char* PACKING = "3 ";   // counts up when atlases are filled differently

namespace {

struct Job {
    const SpriteRecipe* recipe;
    float scale;
    std::string key;
};

float OutlineFor(float size) { return size <= 50 ? 2 : size <= 110 ? 3 : 4; }

// Works in two stages with a cache each. Sprites are drawn into PNGs named by the hash of their
// recipe, the drawing code and the scale. Sheets are then put together from these PNGs, and are
// left alone while the key stored for them is unchanged. So a change to one recipe leaves the
// sheets that do not use it untouched.
class ContentTool {
public:
    explicit ContentTool(const fs::path& project)
        : recipeFolder(project / "assets/art"), modules(project / "build/npm/node_modules"),
          output(project / "build/content", "art"), drawings(modules.string()), painter(recipes, drawings) {
        // What besides its recipe decides how a sprite looks.
        sources = ReadText(project / "assets/package-lock.json");
        // A change to one of these gives each sprite a new key, so the whole art is drawn again.
        // Drawing code that is not listed here would leave old pictures in the cache.
        for (const char* name : {"Drawing.cpp", "Painter.cpp", "Picture.cpp", "ScenePainter.cpp", "main.cpp"})
            sources += ReadText(project / "tools/content" / name);
    }

    void Run() {
        std::vector<fs::path> files;
        for (const auto& entry : fs::directory_iterator(recipeFolder))
            if (entry.path().extension() == ".art") files.push_back(entry.path());
        std::ranges::sort(files);
        for (const fs::path& file : files) recipes.Read(file);

        const std::string key = Hash(sources);
        std::vector<Job> jobs;
        for (const SheetRecipe& sheet : recipes.sheets)
            for (const SpriteRecipe& sprite : sheet.sprites)
                jobs.push_back({&sprite, sheet.scale,
                                Hash(recipes.Describe(sprite) + key + '/' + std::to_string(sheet.scale))});
        DrawMissing(jobs);

        // Jobs lie in the order of the sheets, so each sheet takes the next run of them: with 3
        // and 2 sprites, jobs 0 to 2 and 3 to 4.
        auto job = jobs.begin();
        for (const SheetRecipe& sheet : recipes.sheets) {
            WriteSheet(sheet, {job, job + std::ptrdiff_t(sheet.sprites.size())});
            job += std::ptrdiff_t(sheet.sprites.size());
        }
        for (const CopyRecipe& copy : recipes.copies) {
            const fs::path from =
                fs::exists(modules / copy.from) ? modules / copy.from : recipeFolder / copy.from;
            fs::copy_file(from, output.Keep("resources/" + copy.to), fs::copy_options::update_existing);
        }
        output.RemoveOthers();
    }

private:
    // Must name the same file as the Keep call in DrawMissing, which decides what is missing.
    fs::path Cached(const Job& job) const { return output.cache / (job.key + ".png"); }

    void DrawMissing(const std::vector<Job>& jobs) {
        std::vector<const Job*> missing;
        for (const Job& job : jobs)
            if (!fs::exists(output.Keep("cache/art/" + job.key + ".png"))) missing.push_back(&job);
        if (missing.empty()) return;

        InParallel(missing.size(), [&](size_t i) {
            // Two sprites may have the same key and be drawn at the same time; the index keeps
            // their unfinished files apart.
            const fs::path part = Cached(*missing[i]).string() + "-" + std::to_string(i);
            const RecipeLine& line = missing[i]->recipe->line;
            try {
                Picture picture = Draw(*missing[i]);
                if (line.Has("white")) FillWithWhite(picture);
                SavePng(picture, part);
            } catch (const std::exception& error) {
                throw std::runtime_error(line.place + ": " + line.text + ": " + error.what());
            }
            // The final name appears when the PNG is complete, so a run that breaks off leaves
            // nothing the next would take for finished.
            fs::rename(part, Cached(*missing[i]));
        });
        std::printf("drew %zu of %zu sprites\n", missing.size(), jobs.size());
    }

    // The sprite's own rectangle with room around it.
    Picture Draw(const Job& job) const {
        const RecipeLine& line = job.recipe->line;
        const std::string& source = line.Word(job.recipe->source);
        const float room = Room(job);
        if (const auto part = recipes.parts.find(source); part != recipes.parts.end()) {
            if (ScenePainter::IsScene(part->second))
                return ScenePainter::Draw(painter, part->second, job.scale);
            const std::string set =
                line.Count() > job.recipe->source + 1 ? line.Word(job.recipe->source + 1) : "";
            const RecipeLine& head = part->second.head;
            const std::vector<float> size = line.Numbers("size");
            const float width = size.size() > 1 ? size[0] : head.Number(2),
                        height = size.size() > 1 ? size[1] : head.Number(3);
            // Zoom enlarges the drawing but not its margin: room 10, scale 2 and zoom 2 give 10 /
            // 2 * 4 = 20 pixels, the same 10 * 2 that WriteSheet takes off again.
            const float zoom = line.Number("zoom", 1);
            Picture picture = painter.Draw(part->second, set, width, height, room / zoom, job.scale * zoom);
            if (line.Has("ink") || head.Has("ink"))
                AddOutline(picture, line.Number("ink", head.Number("ink", 0)) * job.scale);
            if (line.Has("filled")) FillWithInk(picture);
            return picture;
        }
        const Drawing& drawing = drawings.Find(source);
        // `unit` is how many of the drawing's own units make one unit here. A drawing 512 wide at
        // size 64 has 8; at scale 2 it is rendered at 2 / 8 pixels per own unit, so 512 + 2 * 80
        // become 168 pixels, which is 64 + 2 * 10 units.
        const float size = line.Number(job.recipe->source + 1), unit = drawing.width / size;
        DrawingOptions options;
        for (const float index : line.Numbers("pick")) options.pick.push_back(int(index));
        options.tint = ParseTint(line.Text("tint"));
        options.fill = "#" + line.Text("fill", "ffffff");
        std::string markup = drawing.Markup(options);
        // SVG applies these from right to left: the middle goes to 0,0, is mirrored, turned and
        // goes back, so the drawing turns about its middle and not its corner.
        if (line.Has("flip") || line.Has("turn"))
            markup = "<g transform=\"translate(" + std::to_string(drawing.width / 2) + " " +
                     std::to_string(drawing.height / 2) + ") rotate(" + line.Text("turn", "0") + ") scale(" +
                     (line.Has("flip") ? "-1" : "1") + " 1) translate(" + std::to_string(-drawing.width / 2) +
                     " " + std::to_string(-drawing.height / 2) + ")\">" + markup + "</g>";
        Picture picture = Render(
            markup,
            {-room * unit, -room * unit, drawing.width + 2 * room * unit, drawing.height + 2 * room * unit},
            job.scale / unit);
        if (const float ink = line.Number("ink", OutlineFor(size)); ink > 0)
            AddOutline(picture, ink * job.scale);
        return picture;
    }

    // Draw adds this margin and WriteSheet takes it off, so both have to get it from here.
    float Room(const Job& job) const {
        if (job.recipe->source == 2) return 0;   // a picture of its own ends at its edges
        const auto part = recipes.parts.find(job.recipe->line.Word(job.recipe->source));
        if (part == recipes.parts.end()) return ROOM;
        return ScenePainter::IsScene(part->second) ? 0 : part->second.head.Number("room", ROOM);
    }

    void WriteSheet(const SheetRecipe& sheet, const std::vector<Job>& jobs) {
        const fs::path picture = output.Keep("resources/" + sheet.path + ".png"),
                       keyFile = output.cache / (Hash(sheet.path) + ".key");
        if (!sheet.single) output.Keep("resources/" + sheet.path + ".atlas");
        // Names are in the key as well as pictures, and in order, so a renamed or moved sprite
        // rewrites the sheet.
        std::string key = PACKING;
        for (const Job& job : jobs) {
            key += job.key;
            for (const std::string& name : job.recipe->names) key += ' ' + name;
        }
        if (ReadText(keyFile) == key && fs::exists(picture)) return;

        if (sheet.single) {
            fs::copy_file(Cached(jobs[0]), picture, fs::copy_options::overwrite_existing);
        } else {
            std::vector<AtlasSprite> sprites;
            for (const Job& job : jobs) {
                AtlasSprite sprite{job.recipe->names, LoadPng(Cached(job)), Border(job), {}};
                const Insets cut = Trim(sprite.picture);
                const int room = int(std::lround(Room(job) * job.scale));
                // `cut` is what Trim took off each side. With room 10 at scale 2, a cut of 12
                // gives padding -8: 8 pixels of shadow or outline reach beyond the sprite's
                // rectangle. A cut of 25 gives 5 empty pixels inside it.
                sprite.padding = {cut.left - room, cut.bottom - room, cut.right - room, cut.top - room};
                // A left border of 24 pixels with padding -8 becomes 32. Sprites without a border
                // are skipped, or the shift would give them one.
                if (sprite.border != Insets{}) {
                    // counted from the drawn edge, so that the stretched middle stays where the part has it
                    sprite.border.left -= sprite.padding.left;
                    sprite.border.right -= sprite.padding.right;
                    sprite.border.bottom -= sprite.padding.bottom;
                    sprite.border.top -= sprite.padding.top;
                }
                if (sprite.border.left + sprite.border.right > sprite.picture.width ||
                    sprite.border.bottom + sprite.border.top > sprite.picture.height)
                    job.recipe->line.Fail("its border is larger than the sprite");
                sprites.push_back(std::move(sprite));
            }
            WriteAtlas(output.content / "resources" / sheet.path, sheet.scale, sprites);
        }
        // Written last: if packing fails, the old key stays and the next run tries again.
        WriteText(keyFile, key);
        std::printf("%s\n", sheet.path.c_str());
    }

    Insets Border(const Job& job) const {
        const auto part = recipes.parts.find(job.recipe->line.Word(job.recipe->source));
        std::vector<float> b = job.recipe->line.Numbers("border");
        if (b.empty() && part != recipes.parts.end()) b = part->second.head.Numbers("border");
        if (b.empty()) return {};
        if (b.size() != 4) job.recipe->line.Fail("a border has four numbers: left, bottom, right, top");
        const auto pixels = [&](int i) { return int(std::lround(b[size_t(i)] * job.scale)); };
        return {pixels(0), pixels(1), pixels(2), pixels(3)};
    }

    // Built in this order, whatever the constructor's list says: drawings needs modules, and
    // painter needs recipes and drawings.
    fs::path recipeFolder, modules;
    OutputFolder output;
    std::string sources;
    Recipes recipes;
    DrawingLibrary drawings;
    Painter painter;
};

}   // namespace

// Returns 2 for a wrong call and 1 when the work fails, with the reason on stderr.
int main(int count, char** arguments) {
    if (count != 2 || !fs::exists(fs::path(arguments[1]) / "assets/art")) {
        std::fprintf(stderr, "usage: morvane-content FOLDER, which holds assets/art\n");
        return 2;
    }
    try {
        ContentTool(arguments[1]).Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
