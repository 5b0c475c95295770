/*
 * Turns effect recipes into the text of skeletons and of the templates that play them. The
 * constructor loads the sheets and sorts the recipe lines into groups, effects and likes; Files()
 * then makes each effect through AddFiles(). There Collect() unfolds groups into one Piece per
 * copy, Piece::Poses() samples each of them over the whole effect, and AddChannel() thins the
 * samples to a few keys. Pieces behind and before the units go into separate skeletons under one
 * template. Likes come last, because they copy templates that must be finished by then.
 */
#include "Effect.hpp"
#include "Moves.hpp"
#include "common/ContentFiles.hpp"
#include "definitions/SpawnTypes.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include <algorithm>
#include <filesystem>

// A region names its page by the index in this list. The constructor loads the sheets in the same
// order, and AddFiles() appends the page of `Shade` behind them, so that one has the number
// PAGES.size().
const std::vector<std::string> PAGES = {"Atlases/Effects", "Atlases/Troops"};
constexpr const char* SHADE_PAGE = "Effects/Shade";   // `Shade` is no picture, but a square of one colour
constexpr float FLAT = 0.73f;   // height to width of a circle on the ground, as the battle's camera sees it
constexpr float SAMPLES = 60;   // a second
constexpr float POP_SECONDS = 0.1f, FADE_SECONDS = 0.15f;
constexpr int GROUND_BONE = 1;
constexpr int FAR_ORDER = 21000;   // from the owner's: behind or before everybody
constexpr int CLOSE_ORDER = 45;    // behind or before the owner alone
constexpr const char *BLUE = "2FA8FF", *RED = "FF4A5C";

// Of a piece at one moment, in the order of a bone's numbers; then its alpha.
using Pose = std::array<float, Skeleton::PER_BONE + 1>;
constexpr Pose TOLERANCE = {0.008f, 0.008f, 0.7f, 0.008f, 0.008f, 0.02f};

// From 0 to 1, evenly spread whatever the number of copies, and the same in every build.
static float Chance(int copy, float stride) { return glm::fract(0.37f + float(copy + 1) * stride); }

namespace {

// A number of a line: fixed, or keys as in moves.
class Course {
public:
    // A colon tells keys from a plain number. Key times count from the start of the piece, and
    // `length` is its life, which bounds the repeats of `every`.
    Course(const RecipeLine& line, std::string_view name, float otherwise, float length) {
        if (line.Text(name).find(':') == std::string::npos)
            fixed = line.Number(name, otherwise);
        else
            MoveKeys(line, name, length).AddTo(keys, 0, 0, 1, false);
    }
    float At(float time) const {
        return keys.channels.empty() ? fixed : keys.ValueAt(keys.channels[0], time);
    }

private:
    float fixed = 0;
    Animation keys;
};

}   // namespace

// One copy of a line's picture.
struct EffectMaker::Piece {
    RecipeLine line;
    Placing placing;
    int copy = 0, copies = 1;

    bool IsOnGround() const { return line.Word(0) == "ground"; }
    bool IsInFront() const { return line.Word(0) == "front"; }
    // Copies take the items of a list by turns: with "A,B,C" copy 4 gets item 4 % 3 = 1, so B.
    std::string InTurn(const std::string& list) const {
        const auto items = Split(list, ',');
        return items[size_t(copy) % items.size()];
    }

    // Without `scatter` each copy sits in the middle of its share of the arc: 4 copies on the full
    // circle stand at 45, 135, 225 and 315 degrees, and the first and last do not meet.
    float Bearing() const {   // degrees
        const std::vector<float> arc = line.Numbers("arc");
        const float from = arc.empty() ? 0 : arc.front(), to = arc.empty() ? 360 : arc.back();
        return Lerp(from, to,
                    line.Has("scatter") ? Chance(copy, 0.7548777f) : (float(copy) + 0.5f) / float(copies));
    }

    // One pose for each sample from 0 to `length`, both ends included, whenever the piece itself
    // lives: 0.5 seconds make 31. AddChannel() relies on it, as it takes the index of a pose for
    // its time.
    std::vector<Pose> Poses(float length, bool loops) const {
        const float from = placing.from + line.Number("from", 0) + float(copy) * line.Number("step", 0);
        // A piece that lasts through the loop gets neither pop nor fade unless the line asks for
        // them, since either would show at each round.
        const bool lasts = loops && !line.Has("for");
        const float life = line.Number("for", lasts ? length : length - from);
        if (life <= 0 || (!loops && from + life > length + 0.001f)) line.Fail("lasts longer than its effect");
        const auto course = [&](const char* name, float otherwise) {
            return Course(line, name, otherwise, life);
        };
        const Course size = course("size", 1), wide = course("wide", 1), high = course("high", 1),
                     x = course("x", 0), y = course("y", 0), turn = course("turn", 0),
                     alpha = course("alpha", 1), orbit = course("orbit", 0),
                     out = course(line.Has("scatter") ? "scatter" : "ring", 0);
        const float pop = line.Number("pop", lasts ? 0 : POP_SECONDS), shrink = line.Number("shrink", 0),
                    fade = line.Number("fade", lasts || shrink > 0 ? 0 : FADE_SECONDS);
        const float varied = 1 + line.Number("vary", 0) * (2 * Chance(copy, 0.41421f) - 1);
        // The root spreads the copies evenly over the disc; without it they would crowd in the
        // middle. A chance of 0.25 gives half the reach.
        const float reach = line.Has("scatter") ? std::sqrt(Chance(copy, 0.5698403f)) : 1;
        // The ground bone flattens its children already, so flattening here too would give 0.73 *
        // 0.73 = 0.53.
        const float depth = IsOnGround() || line.Has("upright") ? 1 : FLAT;
        const float spin = line.Number("spin", 0) * (copy % 2 ? -1.0f : 1.0f);

        std::vector<Pose> poses;
        for (int sample = 0; sample <= int(std::lround(length * SAMPLES)); ++sample) {
            float since = float(sample) / SAMPLES - from;
            // Brings a moment before the start into the round before: in a loop of 1 second, a
            // piece from 0.8 is already 0.5 seconds old at 0.3.
            if (loops && since < 0) since += length * std::ceil(-since / length);
            // Before and after its life a piece rests in its first or last state, and alpha hides
            // it.
            const float time = std::clamp(since, 0.0f, life), left = life - time;
            const float bearing = Bearing() + orbit.At(time);
            const Vec2 around = Vec2(std::cos(bearing * DEG_TO_RAD), std::sin(bearing * DEG_TO_RAD) * depth) *
                                out.At(time) * reach;
            const Vec2 place =
                placing.at + (around + Vec2(x.At(time) + float(copy) * line.Number("apart", 0), y.At(time))) *
                                 placing.zoom;
            // Runs from -1 to 0 over the pop. The factor below starts at 0.3, passes 1 after about
            // 29% of the pop, peaks near 1.13 about halfway and settles at 1.
            const float grown = pop > 0 ? Clamp01(time / pop) - 1 : 0;   // a little too large on its way
            const float scale = size.At(time) * varied * placing.zoom *
                                (1 + grown * grown * (1.7f + 2.4f * grown)) *
                                (shrink > 0 ? Clamp01(left / shrink) : 1);
            const bool isSeen = since > -0.001f && (since <= life || lasts);
            // `lean` tilts a piece by how far the ring carries it sideways, before the zoom: a
            // lean of 10 at 1.5 to the right turns it by -15 degrees.
            poses.push_back({place.x, place.y,
                             turn.At(time) + spin * time + (line.Has("point") ? bearing : 0) -
                                 line.Number("lean", 0) * around.x,
                             scale * wide.At(time), scale * high.At(time),
                             isSeen ? alpha.At(time) * (fade > 0 ? Clamp01(left / fade) : 1) : 0});
        }
        return poses;
    }
};

// As few straight ways as come close to all poses.
static void AddChannel(Animation& animation, size_t target, const std::vector<Pose>& poses, size_t number) {
    const auto isStraight = [&](size_t from, size_t to) {
        for (size_t i = from + 1; i < to; ++i) {
            const float onLine =
                Lerp(poses[from][number], poses[to][number], float(i - from) / float(to - from));
            if (std::fabs(onLine - poses[i][number]) > TOLERANCE[number]) return false;
        }
        return true;
    };
    // The keys of a channel lie in one unbroken run of `times` and `curves`, starting here, so
    // channels must be added one after the other.
    AnimationChannel channel{uint32_t(target), uint32_t(animation.times.size())};
    // From each key the line reaches as far as the tolerance lets it, and its end is the next key.
    // The last pose makes a key of its own with a change of 0: 31 poses of one value give two
    // keys, at 0 and 0.5.
    for (size_t from = 0, to = 0; from < poses.size(); from = std::max(to, from + 1), ++channel.count) {
        for (to = from; to + 1 < poses.size() && isStraight(from, to + 1);) ++to;
        animation.times.push_back(Rounded(float(from) / SAMPLES));
        animation.curves.push_back(
            {Rounded(poses[from][number]), Rounded(poses[to][number] - poses[from][number])});
    }
    animation.channels.push_back(channel);
}

static Color TintOf(const RecipeLine& line, const std::string& name, bool isBlue) {
    unsigned r, g, b;
    if (std::sscanf(name != "side" ? name.c_str() : isBlue ? BLUE : RED, "%2x%2x%2x", &r, &g, &b) != 3)
        line.Fail("no colour " + name);
    return {float(r) / 255, float(g) / 255, float(b) / 255, 0};   // unseen until it is played
}

// "Hit_Blue" becomes "Hit_Red"; a name without that ending stays as it is for both sides.
static std::string OfSide(std::string name, bool isBlue) {
    if (!isBlue && name.ends_with("_Blue")) name.replace(name.size() - 4, 4, "Red");
    return name;
}

EffectMaker::EffectMaker(const std::string& recipeFolder, const std::string& resourceFolder)
    : readyMade(recipeFolder + "/../bundles/fx/") {
    for (const std::string& page : PAGES) sheets.emplace_back(resourceFolder + "/" + page);
    for (const auto& entry : std::filesystem::directory_iterator(recipeFolder)) {
        if (entry.path().extension() != ".effects") continue;
        CharacterRecipe* current = nullptr;
        for (const RecipeLine& line : ReadRecipe(entry.path())) {
            // An indented line belongs to the last group or effect above it, even with a `like` in
            // between, since that leaves `current` alone.
            if (line.text[0] == ' ' && current)
                current->lines.push_back(line);
            else if (line.Word(0) == "group")
                current = &groups.insert_or_assign(line.Word(1), CharacterRecipe{line, {}}).first->second;
            else if (line.Word(0) == "effect" && ValueOf<eSpawnType>(line.Word(1)))
                current = &effects.emplace_back(CharacterRecipe{line, {}});
            else if (line.Word(0) == "like")
                likes.push_back(line);
            else
                line.Fail("neither a group nor an effect that the game knows");
        }
    }
}

// {word} becomes what the user of a group says, or else what the group does.
static RecipeLine FilledIn(const RecipeLine& line, const RecipeLine& user, const RecipeLine& group) {
    std::string text = line.text;
    // Searches from the front again after each word, so a value that brings its own {word} is
    // filled as well. With big=2 from the user, "size={big}" becomes "size=2".
    for (size_t open; (open = text.find('{')) != std::string::npos;) {
        const std::string word = text.substr(open + 1, text.find('}', open) - open - 1);
        if (!user.Has(word) && !group.Has(word)) user.Fail("needs " + word);
        text.replace(open, word.size() + 2, user.Text(word, group.Text(word)));
    }
    return {text, user.place + ", " + line.place};
}

void EffectMaker::Collect(const std::vector<RecipeLine>& lines, const Placing& placing,
                          std::vector<Piece>& pieces) const {
    for (const RecipeLine& line : lines) {
        const std::string& kind = line.Word(0);
        if (kind == "ground" || kind == "back" || kind == "front") {
            const int copies = int(line.Number("copies", 1));
            for (int copy = 0; copy < copies; ++copy) pieces.push_back({line, placing, copy, copies});
            continue;
        }
        const auto group = groups.find(kind);
        if (group == groups.end()) line.Fail("there is no group " + kind);
        std::vector<RecipeLine> filled;
        // Words are filled before going deeper, so a group used within a group receives finished
        // values.
        for (const RecipeLine& own : group->second.lines)
            filled.push_back(FilledIn(own, line, group->second.head));
        // Places add up and zooms multiply. The offset takes the zoom from outside, not its own:
        // with 1.5 outside, x=4 and zoom=2 move by 6 and enlarge by 3.
        Collect(filled,
                {placing.from + line.Number("from", 0), placing.zoom * line.Number("zoom", 1),
                 placing.at + Vec2(line.Number("x", 0), line.Number("y", 0)) * placing.zoom},
                pieces);
    }
}

// One unit wide.
Region EffectMaker::RegionOf(const RecipeLine& line, const std::string& picture, bool isBlue) const {
    if (picture == "Shade") return {Vec2(-0.5f), {1, 0}, {0, 1}, Vec2(0), Vec2(1), int(PAGES.size())};
    // All names are tried on one page before the next, so a plain picture on the first page wins
    // over one of the right side on the second. Within a page the side's own picture comes first.
    for (size_t page = 0; page < sheets.size(); ++page) {
        for (const std::string& name :
             {"Fx" + picture + (isBlue ? "Blue" : "Red"), "Fx" + picture, picture}) {
            const auto sprite = sheets[page].Find(name);
            if (!sprite) continue;
            const std::vector<float> pivot = line.Numbers("pivot");
            // A pivot counts from the lower left, but the drawing has y downwards, hence 1 - y.
            const Vec2 origin =
                sprite->size * (pivot.size() == 2 ? Vec2(pivot[0], 1 - pivot[1]) : Vec2(0.5f));
            const float unit = 1 / sprite->size.x;
            // Measured in the whole drawing, not in the part that is drawn, so empty edges shift
            // nothing. A drawing of 200 by 100 with its picture from (20, 10) to (180, 90) gives
            // the corner (-0.4, -0.2), 0.8 wide and 0.4 high.
            return {Rounded(Vec2(sprite->left - origin.x, origin.y - sprite->bottom) * unit),
                    {Rounded((sprite->right - sprite->left) * unit), 0},
                    {0, Rounded((sprite->bottom - sprite->top) * unit)},
                    sprite->uvMin,
                    sprite->uvMax,
                    int(page)};
        }
    }
    line.Fail("there is no picture " + picture);
}

static std::string RootOfTemplate(const RecipeLine& head, bool loops) {
    std::string params = " fadeDuration=\"" + head.Text("fade", "0.15") + '"';
    if (head.Has("flags")) params += " flags=\"" + head.Text("flags") + '"';
    if (head.Has("sound")) params += " spawnSFX=\"" + head.Text("sound") + '"';
    if (loops) params += R"( scaleDuration="0.1" scaleFrom="0.4 0.4 0.4" scaleCurve="0 0, 0.7 1.1, 1 1")";
    return "<KSpawnRefs> <params" + params + "/> </KSpawnRefs>\n";
}

// The first moment of the loop, with the size of the whole as the keys say. It stays so.
static Animation Jolt(const RecipeLine& head, const Animation& loop) {
    Animation jolt = loop;
    jolt.name = "Hit";
    for (AnimationChannel& channel : jolt.channels) channel.count = 1;
    // With a length of 0 the keys are played once, whatever `every` says, and the last one sets
    // the duration.
    const MoveKeys keys(head, "hit", 0);
    jolt.duration = keys.keys.back().time;
    // A bare SCALE_X or SCALE_Y means bone 0, the root, which carries all pieces. The loop has no
    // channels for it, so nothing is set twice.
    for (const uint32_t scale : {Skeleton::SCALE_X, Skeleton::SCALE_Y}) keys.AddTo(jolt, scale, 0, 1, false);
    return jolt;
}

void EffectMaker::AddFiles(const CharacterRecipe& effect, bool isBlue,
                           std::map<std::string, std::string>& files) const {
    const RecipeLine& head = effect.head;
    const std::string name = OfSide(head.Word(1), isBlue);
    const bool loops = head.Count() > 3 && head.Word(3) == "loop";
    std::vector<Piece> all;
    Collect(effect.lines, {}, all);

    std::string parts;
    for (const bool inFront : {false, true}) {
        std::vector<Piece> pieces;
        std::ranges::copy_if(all, std::back_inserter(pieces),
                             [&](auto& p) { return p.IsInFront() == inFront; });
        if (pieces.empty()) continue;
        SkeletonData data;
        data.name = name + (inFront ? "_Front" : "_Back");
        data.pages = PAGES;
        data.pages.emplace_back(SHADE_PAGE);
        data.skins = {{"Standard"}};
        data.bones = {{"root", -1}, {.name = "ground", .parent = 0, .scaleY = FLAT}};
        Animation animation{.name = "Show", .duration = head.Number(2)};
        // Targets number all bones first and then the slots. Each piece will add one bone, so with
        // 3 pieces the slots begin after 2 + 3 bones; this must be counted before the loop adds
        // them.
        const size_t firstSlot = (data.bones.size() + pieces.size()) * Skeleton::PER_BONE;
        for (const Piece& piece : pieces) {
            const std::vector<Pose> poses = piece.Poses(animation.duration, loops);
            const size_t bone = data.bones.size(), slot = data.slots.size();
            const Pose& rest = poses.front();
            data.bones.push_back({"", piece.IsOnGround() ? GROUND_BONE : 0, Rounded(rest[0]),
                                  Rounded(rest[1]), Rounded(rest[2]), Rounded(rest[3]), Rounded(rest[4])});
            // A number that stays the same needs no channel, as the bone holds it from the first
            // pose.
            for (size_t number = 0; number < Skeleton::PER_BONE; ++number)
                if (std::ranges::any_of(poses,
                                        [&](const Pose& pose) { return pose[number] != rest[number]; }))
                    AddChannel(animation, bone * Skeleton::PER_BONE + number, poses, number);
            // Alpha gets its channel even if it never changes, because the slot's own alpha is 0.
            // The 3 is alpha's place after red, green and blue.
            AddChannel(animation, firstSlot + slot * Skeleton::PER_SLOT + 3, poses, Skeleton::PER_BONE);

            // Each piece adds one region, picture, slot and entry of the order, so all of them
            // share the index `slot`.
            const std::string picture = piece.InTurn(piece.line.Word(1));
            data.regions.push_back(RegionOf(piece.line, picture, isBlue));
            data.skins[0].regions.push_back(int16_t(slot));
            data.pictures.push_back({picture, int(slot)});
            data.slots.push_back(
                {picture, int(bone), int(slot),
                 TintOf(piece.line, piece.InTurn(piece.line.Text("tint", "FFFFFF")), isBlue)});
            data.order.push_back(uint16_t(slot));
        }
        data.animations = {animation};
        if (head.Has("hit")) data.animations.push_back(Jolt(head, animation));
        files[data.name + ".skeleton"] = Json::Write(data);

        const int order = (head.Has("close") ? CLOSE_ORDER : FAR_ORDER) * (inFront ? 1 : -1);
        parts += "<obj name=\"" + data.name + "\"> <MeshRenderer sortingOrder=\"" + std::to_string(order) +
                 "\"/> <KivBillboard/> <SkeletonAnimation data=\"fx:" + data.name + "\"/> <KSpawnRiridAriv " +
                 (loops ? "idleAnim" : "startAnim") + "=\"Show\"/> </obj>\n";
    }
    files[name + ".xml"] = "<obj>\n" + RootOfTemplate(head, loops) + parts + "</obj>\n";
}

std::map<std::string, std::string> EffectMaker::Files() const {
    std::map<std::string, std::string> files;
    for (const CharacterRecipe& effect : effects) {
        AddFiles(effect, true, files);
        if (effect.head.Word(1).ends_with("_Blue")) AddFiles(effect, false, files);
    }
    // The same template, and no skeletons of their own: the bundle is read at every start.
    for (const RecipeLine& line : likes) {
        // Blue comes last and overwrites a name without a side, which both rounds write.
        for (const bool isBlue : {false, true}) {   // what has no side looks as ours
            const std::string shown = OfSide(line.Word(1), isBlue) + ".xml";
            // Templates made here go before those written by hand. An earlier `like` counts too,
            // as its names are in `files` by now.
            const std::string text = files.contains(shown) ? files.at(shown) : ReadText(readyMade + shown);
            if (text.empty()) line.Fail("there is no effect " + line.Word(1));
            for (size_t i = 2; i < line.Count(); ++i) files[OfSide(line.Word(i), isBlue) + ".xml"] = text;
        }
    }
    return files;
}
