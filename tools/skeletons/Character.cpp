/*
 * Builds skeletons with their skins, slots and animations from text recipes and sprite atlases.
 * The constructor of CharacterMaker reads all .rig and .moves files of a folder into two maps.
 * Make lays a character's own lines over those of the rig that it names and hands them to a Maker,
 * which fills one SkeletonData. The order there is fixed: bones and skins, then slots, then moves,
 * then reaches, because each step looks up what the earlier ones have added. Mistakes in a recipe
 * end in Fail on the line concerned or in an exception.
 */
#include "Character.hpp"
#include "Moves.hpp"
#include "SpriteSheet.hpp"
#include "definitions/SpawnTypes.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/core/Record.hpp"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

const std::string TROOPS = "Atlases/Troops";
constexpr float TROOP_SIZE = 128;   // units of that atlas that a drawing takes
constexpr float REACH_KEYS = 20;    // a second
constexpr float UNIT = 0.5f;   // of a skeleton, for one of the drawings: heroes are 20 high, troops 10 to 16

namespace {

using Sprite = SpriteSheet::Sprite;

// The middle of the format skips a run of percent signs and commas, so "3,-4" and "50%,100%" both
// give two numbers. Whether they are percentages is for Place to find out.
Vec2 Point(const RecipeLine& line, const std::string& text) {
    float x, y;
    if (std::sscanf(text.c_str(), "%f%*[%,]%f", &x, &y) != 2) line.Fail("not a point: " + text);
    return {x, y};
}

// Of an event: the number of the effect that it names, or what `int` says.
int IntOf(const RecipeLine& event) {
    // The words of an event are its time, its name and perhaps an effect. A named effect wins over
    // int=, which is then not read.
    if (event.Count() < 4) return int(event.Number("int", 0));
    const auto effect = ValueOf<eSpawnType>(event.Word(3));
    if (!effect) event.Fail("there is no effect " + event.Word(3));
    return int(*effect);
}

// One character while it is being made.
class Maker {
public:
    Maker(const RecipeLine& head, std::string resources, bool isLarge)
        : resources(std::move(resources)), isLarge(isLarge) {
        data.name = head.Word(1);
        // Skin 0 belongs to the empty first entry of outfits. Both lists have to grow together, as
        // AddSlot uses one index for both.
        data.skins = {{"Standard"}};
        if (!head.Has("size")) return;
        // One drawing that stands in the middle of the ground. Its edge belongs to it and touches the ground too.
        int page = 0;
        const auto sprite = FindSprite(data.name, TROOPS, page);
        if (!sprite) head.Fail("the atlas of the troops has no " + data.name);
        // With size=64 a unit of the atlas counts for 64 / 128 = 0.5. Without size= the
        // constructor has returned by now, unit stays 1 and the drawing stays empty.
        unit = head.Number("size", 0) / TROOP_SIZE;
        drawing = *sprite;
    }

    // A parent has to stand before its children, since Bone fails on a name that is not there yet.
    // places gets one entry for each bone, at the same index.
    void AddBone(const RecipeLine& line) {
        const std::string& name = line.Word(1);
        const Vec2 at = Place(line, line.Word(3));
        BoneData bone{name, line.Word(2) == "-" ? -1 : Bone(line, line.Word(2))};
        // A bone without a parent is measured from itself and gets 0,0; its true place survives in
        // places, for its children and pictures. Drawings count y downwards and skeletons upwards:
        // a child at 14,50 under a parent at 10,20 gets x = 4 * 0.5 = 2 and y = -30 * 0.5 = -15.
        const Vec2 from = bone.parent < 0 ? at : places[bone.parent];
        bone.x = Rounded((at.x - from.x) * UNIT);
        bone.y = Rounded((from.y - at.y) * UNIT);
        bone.rotation = line.Number("turn", 0);
        // For a character with size= this is size divided by sized: 64 against 32 doubles the
        // bone.
        bone.scaleX = bone.scaleY =
            line.Has("sized") ? Rounded(unit * TROOP_SIZE / line.Number("sized", 1)) : 1;
        data.bones.push_back(bone);
        places.push_back(at);
    }

    // skin NAME PICTURES: wears the pictures whose names begin so, where there are any.
    void AddSkin(const RecipeLine& line) {
        data.skins.push_back({line.Word(1)});
        outfits.push_back(line.Count() > 2 ? line.Word(2) : "");
    }

    // At the ink line, the slots that follow it are added twice ahead of their turn, first all
    // rims, then all inks. Slots a, ink, b, c become a, bRim, cRim, bInk, cInk, b, c. Only the
    // first ink line does this, and AddSlot passes over edges for which there is no picture.
    void AddSlots(const std::vector<RecipeLine>& lines) {
        const auto ink = std::ranges::find_if(lines, [](auto& l) { return l.Word(0) == "ink"; });
        const auto isSlot = [](auto& l) { return l.Word(0) == "slot"; };
        for (auto line = lines.begin(); line != lines.end(); ++line) {
            if (line == ink) {
                for (const char* edge : {"Rim", "Ink"})
                    for (auto l = ink; l != lines.end(); ++l)
                        if (isSlot(*l)) AddSlot(*l, edge);
            } else if (isSlot(*line)) {
                AddSlot(*line, "");
            }
        }
        // Only rims get the accent tint, so this tells whether at least one rim picture was found.
        const bool showsSide = std::ranges::count(data.slots, eSlotTint::Accent, &SlotData::tint) > 0;
        if (ink != lines.end() && ink->Has("rims") && !isLarge && !showsSide)
            ink->Fail(data.name + " has no rim (rim= in assets/art), so nobody would see whose it is");
        for (size_t i = 0; i < data.slots.size(); ++i) data.order.push_back(uint16_t(i));
    }

    void AddMove(const std::string& name, const CharacterRecipe& move) {
        // The head of a move holds its name, its duration and perhaps the word loop.
        Animation a{.name = name, .duration = move.head.Number(2)};
        const bool loops = move.head.Count() > 3 && move.head.Word(3) == "loop";
        for (const RecipeLine& line : move.lines) {
            const std::string& target = line.Word(0);
            if (target == "event") {
                a.events.push_back(
                    {line.Word(2), line.Text("text"), IntOf(line), line.Number("float", 0), line.Number(1)});
                continue;
            }
            // Adds a channel only for what the line mentions. The number is the place of the value
            // in the pose. For x, y and turn the rest value goes along as the base; scales have
            // base 0 and the rest scale as their factor. Unlike in AddBone, y keeps its sign.
            const auto add = [&](const char* name, size_t number, float base, float factor) {
                if (line.Has(name))
                    MoveKeys(line, name, a.duration).AddTo(a, uint32_t(number), base, factor, loops);
            };
            // Moves are shared by characters that lack some parts.
            if (const int slot = data.FindSlot(target); slot >= 0) {
                // The values of the slots come after those of all bones, and alpha is the fourth
                // of a slot's colour. A slot and a bone may share a name; the line then goes on to
                // move the bone as well.
                add("alpha", data.bones.size() * Skeleton::PER_BONE + slot * Skeleton::PER_SLOT + 3, 0, 1);
            }
            const int bone = data.FindBone(target);
            if (bone < 0) continue;
            const BoneData& b = data.bones[bone];
            const size_t first = bone * Skeleton::PER_BONE;
            add("x", first + Skeleton::X, b.x, UNIT);
            add("y", first + Skeleton::Y, b.y, UNIT);
            add("turn", first + Skeleton::ROTATION, b.rotation, 1);
            add("scaleX", first + Skeleton::SCALE_X, 0, b.scaleX);
            add("scaleY", first + Skeleton::SCALE_Y, 0, b.scaleY);
        }
        // Events of the same time keep the order of the recipe.
        std::ranges::stable_sort(a.events, {}, &AnimationEvent::time);
        data.animations.push_back(std::move(a));
    }

    // reach ARM HAND LENGTH: the arm points to the hand, which has the same parent, and ends there.
    void AddReach(const RecipeLine& line) {
        // Has to run after AddMove, because it samples the finished moves of the hand.
        const int arm = Bone(line, line.Word(1)), hand = Bone(line, line.Word(2));
        const float length = line.Number(3) * UNIT;
        // Gives the angle in degrees and the scale along the arm, seen from the arm's place at
        // rest. With LENGTH 20 the length is 10; a hand 6 to the right and 8 up is 10 away, which
        // makes about 53 degrees and a scale of 1.
        const auto stretch = [&](Vec2 to) {
            BoneData& a = data.bones[arm];
            const Vec2 way = to - Vec2(a.x, a.y);
            return Vec2(std::atan2(way.y, way.x) * RAD_TO_DEG, glm::length(way) / length);
        };
        const Vec2 rest = stretch({data.bones[hand].x, data.bones[hand].y});
        data.bones[arm].rotation = Rounded(rest.x);
        data.bones[arm].scaleX = Rounded(rest.y);

        const auto skeleton = Ptr<SkeletonData>::Make(data);
        Skeleton pose(skeleton);
        const uint32_t armAt = arm * Skeleton::PER_BONE, handAt = hand * Skeleton::PER_BONE;
        for (Animation& a : data.animations) {
            const bool moves = std::ranges::any_of(a.channels, [&](auto& c) {
                return c.target == handAt + Skeleton::X || c.target == handAt + Skeleton::Y;
            });
            // Where the hand has no keys for its place, the arm keeps the rest values set above.
            if (!moves) continue;
            // A move of 0.5 s gets 11 keys, 0.05 s apart. At least two are needed, as the times
            // are divided by keys - 1.
            const int keys = std::max(2, int(std::lround(a.duration * REACH_KEYS)) + 1);
            std::vector<Vec2> way;
            // All samples are taken before the first channel is added, so a half-filled one is
            // never applied.
            for (int i = 0; i < keys; ++i) {
                a.Apply(pose, a.duration * i / (keys - 1));
                way.push_back(stretch({pose.pose[handAt + Skeleton::X], pose.pose[handAt + Skeleton::Y]}));
            }
            // One channel for the angle, one for the scale. Each names its first key and their
            // count, so times and curves have to grow in step.
            for (const int number : {0, 1}) {
                a.channels.push_back({armAt + (number ? Skeleton::SCALE_X : Skeleton::ROTATION),
                                      uint32_t(a.times.size()), uint32_t(keys)});
                for (int i = 0; i < keys; ++i) {
                    // A curve holds its value and the change up to the next key: 10 followed by 14
                    // gives 10 and 4. The last key has no next one and changes by 0.
                    const float to = i + 1 < keys ? way[i + 1][number] : way[i][number];
                    a.times.push_back(Rounded(a.duration * i / (keys - 1)));
                    a.curves.push_back({Rounded(way[i][number]), Rounded(to - way[i][number])});
                }
            }
        }
    }

    // The result, which Make checks for faults and then moves out.
    SkeletonData data;

private:
    int Bone(const RecipeLine& line, const std::string& name) const {
        const int bone = data.FindBone(name);
        if (bone < 0) line.Fail("there is no bone " + name);
        return bone;
    }

    // "x,y", or "50%,100%" as a share of the character's only drawing, from its lower left
    Vec2 Place(const RecipeLine& line, const std::string& text) const {
        // Percentages count x from the middle and y from the lower edge, upwards being negative.
        // In a drawing 100 wide and 120 high with unit 0.5, "75%,50%" is 12.5,-30. Other points
        // are taken as they are, without unit.
        const Vec2 at = Point(line, text);
        if (text.find('%') == std::string::npos) return at;
        return Vec2((at.x / 100 - 0.5f) * (drawing.right - drawing.left),
                    at.y / 100 * (drawing.top - drawing.bottom)) *
               unit;
    }

    struct Page {
        std::string name;
        SpriteSheet atlas;
    };
    // Loads an atlas once for each Maker. New pages go to the end of both lists, so the index is
    // valid in data.pages too. It is set even when the sprite is not found.
    std::optional<Sprite> FindSprite(const std::string& name, const std::string& path, int& index) {
        auto page = std::ranges::find(pages, path, &Page::name);
        if (page == pages.end()) {
            page = pages.insert(page, {path, SpriteSheet(resources + "/" + path)});
            data.pages.push_back(path);
        }
        index = int(page - pages.begin());
        return page->atlas.Find(name);
    }

    // Where the picture lies on the slot's bone; none when the character has no such picture.
    std::optional<Region> MakeRegion(const RecipeLine& line, int bone, const std::string& picture,
                                     const std::string& ending) {
        Region region;
        Sprite sprite = drawing;
        // The drawing stands with the middle of its lower edge on the ground point. places are
        // already scaled by unit, so dividing leads back to units of the atlas.
        Vec2 origin = Vec2((sprite.left + sprite.right) / 2, sprite.bottom) + places[bone] / unit;
        float scale = unit;
        if (line.Has("drawing")) {
            const auto found = FindSprite(data.name + ending, TROOPS, region.page);
            if (!found) return {};
            sprite = *found;
            // A large character takes only the texture coordinates and the page from the finer
            // atlas. Corners still come from the troop's sprite, so both sizes cover the same
            // area.
            if (isLarge) {
                const auto finer = FindSprite(data.name + ending, "Figures/" + data.name, region.page);
                if (!finer) return {};
                sprite.uvMin = finer->uvMin;
                sprite.uvMax = finer->uvMax;
            }
        } else {
            const std::string path = isLarge && !line.Has("in") ? "Figures/" + data.name
                                                                : "Characters/" + line.Text("in", data.name);
            const auto found = FindSprite(picture, path, region.page);
            if (!found) return {};
            sprite = *found;
            // Pictures of parts are measured in the same units as places, so unit does not apply
            // to them.
            scale = 1;
            // the point of the picture that lies on the bone
            origin = line.Has("at") ? Point(line, line.Text("at")) : places[bone];
        }
        scale *= UNIT;
        // The corner is the lower left one as seen from the bone, with y turned upwards. A sprite
        // from 10 to 30 across and 5 to 45 down, with its origin at 20,45 and a scale of 0.5, has
        // its corner at -5,0, is 10 wide and 20 high.
        region.corner = Rounded(Vec2(sprite.left - origin.x, origin.y - sprite.bottom) * scale);
        region.right = {Rounded((sprite.right - sprite.left) * scale), 0};
        region.up = {0, Rounded((sprite.bottom - sprite.top) * scale)};
        region.uvMin = sprite.uvMin;
        region.uvMax = sprite.uvMax;
        return region;
    }

    int16_t Add(const Region& region) {
        data.regions.push_back(region);
        return int16_t(data.regions.size() - 1);
    }

    void AddSlot(const RecipeLine& line, const std::string& ending) {
        const int bone = Bone(line, line.Word(2));
        const std::string picture = (line.Count() > 3 ? line.Word(3) : line.Word(1)) + ending;
        const std::optional<Region> region = MakeRegion(line, bone, picture, ending);
        // Without a standard picture there is no slot at all, even if some outfit has a picture
        // for it.
        if (!region) return;

        const int16_t standard = Add(*region);
        // Commas on both sides make whole names match: Red is not found in ",DarkRed,".
        const std::string wearers = ',' + line.Text("skins") + ',';
        // Each skin gets exactly one entry here, so its regions line up with data.pictures. -1
        // stands for nothing to show; a skin without a picture of its own shares the standard
        // region.
        for (size_t i = 0; i < data.skins.size(); ++i) {
            const bool seen =
                !line.Has("skins") || wearers.find(',' + data.skins[i].name + ',') != std::string::npos;
            const auto other =
                outfits[i].empty() ? std::nullopt : MakeRegion(line, bone, outfits[i] + picture, ending);
            data.skins[i].regions.push_back(!seen ? int16_t(-1) : other ? Add(*other) : standard);
        }
        // The ending decides first: a rim takes the accent tint even on a plain line.
        const eSlotTint tint = ending == "Rim"     ? eSlotTint::Accent
                               : line.Has("plain") ? eSlotTint::None
                                                   : eSlotTint::Skeleton;
        const int number = int(data.pictures.size());
        data.pictures.push_back({picture, int(data.slots.size())});
        data.slots.push_back({line.Word(1) + ending, bone, number, {1, 1, 1, line.Number("alpha", 1)}, tint});
    }

    const std::string resources;
    const bool isLarge;
    std::vector<Page> pages;
    std::vector<Vec2> places;               // of the bones, in the drawings
    std::vector<std::string> outfits{""};   // of the skins: how their own pictures begin
    Sprite drawing{};
    float unit = 1;
};

}   // namespace

CharacterMaker::CharacterMaker(std::string recipeFolder, std::string resourceFolder)
    : folder(std::move(recipeFolder)), resources(std::move(resourceFolder)) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) files.push_back(entry.path());
    // The directory gives its files in no certain order. Sorting settles which one wins when two
    // define the same name, as the later replaces the earlier with all its lines.
    std::ranges::sort(files);
    for (const auto& path : files) {
        const bool holdsMoves = path.extension() == ".moves";
        if (!holdsMoves && path.extension() != ".rig") continue;
        std::ifstream file(path);
        CharacterRecipe* current = nullptr;
        int number = 0;
        for (std::string text; std::getline(file, text);) {
            ++number;
            // Cuts off a comment. Without a # find gives npos, and the smaller value, the size,
            // leaves the text whole.
            text.erase(std::min(text.find('#'), text.size()));
            RecipeLine line(text, path.filename().string() + ":" + std::to_string(number));
            if (!line.Count()) continue;
            // A line that begins with a space belongs to the last head of the same file; any other
            // line starts a new recipe.
            if (text[0] == ' ') {
                if (!current) line.Fail("belongs to nothing");
                current->lines.push_back(std::move(line));
                continue;
            }
            // moves are named after their file as well: several characters have one called Attack
            const std::string name = (holdsMoves ? path.stem().string() + "/" : "") + line.Word(1);
            // An Attack in Sword.moves is kept as Sword/Attack. The pointer goes to the entry in
            // the map, which the indented lines then extend.
            current = &(holdsMoves ? moves : recipes)
                           .insert_or_assign(name, CharacterRecipe{line, {}})
                           .first->second;
        }
    }
}

std::vector<std::string> CharacterMaker::Names() const {
    std::vector<std::string> names;
    for (const auto& [name, recipe] : recipes) {
        // Rigs lie in the same map and are told apart by the first word of their head.
        if (recipe.head.Word(0) == "character") names.push_back(name);
    }
    return names;
}

// The name has to be a known one: at throws otherwise, here and in IsTroop.
std::string CharacterMaker::BundleOf(const std::string& name) const {
    return recipes.at(name).head.Text("bundle");
}

bool CharacterMaker::IsTroop(const std::string& name) const { return recipes.at(name).head.Has("size"); }

SkeletonData CharacterMaker::Make(const std::string& name, bool isLarge) const {
    if (!recipes.contains(name)) throw std::runtime_error("There is no character " + name);
    const CharacterRecipe& character = recipes.at(name);
    std::vector<RecipeLine> lines;
    // The third word names the rig. Only its own lines are taken; a rig that it might name in turn
    // is not followed.
    if (character.head.Count() > 2) lines = recipes.at(character.head.Word(2)).lines;
    for (const RecipeLine& own : character.lines) {   // in place of the rig's line of that name, or after all
        // Lines match by their first two words. A replaced line keeps its position, which matters
        // for parents before children and for the order of the slots. A line of a single word
        // matches nothing and is appended.
        const auto same = std::ranges::find_if(lines, [&](auto& l) {
            return l.Word(0) == own.Word(0) && l.Count() > 1 && l.Word(1) == own.Word(1);
        });
        if (same != lines.end())
            *same = own;
        else
            lines.push_back(own);
    }

    Maker maker(character.head, resources, isLarge);
    // Skins have to be complete before the slots, since AddSlot gives an entry only to those that
    // exist by then.
    for (const RecipeLine& line : lines) {
        if (line.Word(0) == "bone") maker.AddBone(line);
        if (line.Word(0) == "skin") maker.AddSkin(line);
    }
    maker.AddSlots(lines);

    // Files that are named later replace moves of the earlier ones.
    std::map<std::string, const CharacterRecipe*> chosen;
    std::istringstream files(character.head.Text("moves"));
    for (std::string file; std::getline(files, file, ',');) {
        // The map is sorted, so all moves of a file lie side by side from "file/" on. With
        // moves=Base,Sword the Attack of Sword takes the place of the one in Base.
        for (auto move = moves.lower_bound(file + "/");
             move != moves.end() && move->first.starts_with(file + "/"); ++move) {
            chosen[move->second.head.Word(1)] = &move->second;
        }
    }
    for (const auto& [id, move] : chosen) {
        // "NAME = OTHER" plays another move under this name. It is looked up among the chosen
        // ones, so it follows a replacement made by a later file. Only one such step is taken.
        const bool isCopy = move->head.Count() > 3 && move->head.Word(2) == "=";
        const auto source = isCopy ? chosen.find(move->head.Word(3)) : chosen.find(id);
        if (source == chosen.end()) move->head.Fail("there is no move " + move->head.Word(3));
        maker.AddMove(id, *source->second);
    }
    for (const RecipeLine& line : lines) {
        if (line.Word(0) == "reach") maker.AddReach(line);
    }
    if (const std::string fault = maker.data.FindFault(); !fault.empty())
        throw std::runtime_error(name + ": " + fault);
    // A member is not moved out by a plain return, so this spares a copy.
    return std::move(maker.data);
}
