/*
 * Paints the layers of a scene part in order, lowest first, onto one picture. A setting of matrix,
 * paint and tint goes down through nested parts: PaintPart hands repeating lines to PutAll, which
 * calls PaintPart or PutDrawing with a changed setting for each spot. Plain shapes gather in
 * `waiting` as SVG text, while drawings and laid ground go straight onto the picture. So
 * RenderWaiting has to run before either of those, or shapes would cover what should lie on them,
 * and once more at the end for the rest.
 */
#include "ScenePainter.hpp"
#include <algorithm>
#include <cmath>
#include <sstream>

constexpr float FOOT = 30 / 32.0f;   // of a drawing's height: where it stands

namespace {

struct Spot {
    float x = 0, y = 0, scale = 1, degrees = 0;   // a negative scale mirrors
};

// Numbers that the word lacks keep their defaults, as sscanf leaves them untouched: with scale=2,
// "3,4" gives scale 2 and "3,4,5" gives 5.
Spot ReadSpot(const RecipeLine& line, size_t word) {
    Spot spot{.scale = line.Number("scale", 1)};
    if (std::sscanf(line.Word(word).c_str(), "%f,%f,%f,%f", &spot.x, &spot.y, &spot.scale, &spot.degrees) < 2)
        line.Fail("not a place: " + line.Word(word));
    return spot;
}

// 0 to 1, without a pattern, and the same in every build.
float Chance(int i) {
    const double value = std::sin(i * 127.1 + 3.7) * 43758.5;
    return float(value - std::floor(value));
}

std::vector<Spot> SpotsOf(const RecipeLine& line) {
    const std::string& kind = line.Word(0);
    std::vector<Spot> spots;
    if (kind == "put") {
        for (size_t word = 2; word < line.Count(); ++word) spots.push_back(ReadSpot(line, word));
        if (spots.empty()) spots.push_back({.scale = line.Number("scale", 1)});
    } else if (kind == "spin") {
        for (float i = 0, count = line.Number(2); i < count; ++i)
            spots.push_back({.degrees = i * 360 / count});
    } else {
        const int count = int(line.Number(2));
        const Spot from = ReadSpot(line, 3), to = ReadSpot(line, 4);
        for (int i = 0; i < count; ++i) {
            // For i = 0 and 1, strewn spots are at about 0.75, 0.57 and 0.51, 0.14 of the way. A
            // row of five has 0, 0.25, 0.5, 0.75 and 1, and a row of one stays at `from`, since
            // the divisor is at least 1.
            const bool strewn = kind == "strew";   // by steps that never line up
            const float across =
                strewn ? std::fmod((i + 1) * 0.7548777f, 1.0f) : i / std::max(count - 1.0f, 1.0f);
            const float down = strewn ? std::fmod((i + 1) * 0.5698403f, 1.0f) : across;
            // A parabola that is 0 at both ends and `sag` in the middle, where 4 * 0.5 * 0.5 is 1.
            const float sag = line.Number("sag", 0) * 4 * across * (1 - across);
            spots.push_back({std::lerp(from.x, to.x, across), std::lerp(from.y, to.y, down) + sag,
                             std::lerp(from.scale, to.scale, down) * (1 + line.Number("vary", 0) * Chance(i)),
                             line.Number("tumble", 0) * (2 * Chance(i + 50) - 1)});
        }
    }
    // Loops over a copy, because push_back may move the vector's own elements.
    if (line.Has("pair"))
        for (const Spot& spot : std::vector(spots))
            spots.push_back({-spot.x, spot.y, -spot.scale, -spot.degrees});
    return spots;
}

// The line's own tint acts first.
std::string Tints(const std::string& own, const std::string& around) {
    return own.empty() || around.empty() ? own + around : own + ',' + around;
}

std::string Transformed(const std::string& markup, const cairo_matrix_t& m) {
    std::ostringstream out;
    out << "<g transform=\"matrix(" << m.xx << ' ' << m.yx << ' ' << m.xy << ' ' << m.yy << ' ' << m.x0 << ' '
        << m.y0 << ")\">" << markup << "</g>";
    return out.str();
}

}   // namespace

Picture ScenePainter::Draw(const Painter& painter, const Part& part, float scale, const std::string& tint) {
    const std::vector<float> origin = part.head.Numbers("origin");
    if (origin.size() != 2) part.head.Fail("a scene needs origin=X,Y");
    ScenePainter scene(painter, int(std::lround(part.head.Number(2) * scale)),
                       int(std::lround(part.head.Number(3) * scale)));
    // With scale 2 and origin=100,50 the scene's 0,0 lands on pixel 200,100.
    scene.PaintPart(part, {{scale, 0, 0, scale, origin[0] * scale, origin[1] * scale}, "FFFFFF", tint});
    scene.RenderWaiting();
    if (part.head.Has("radius")) RoundCorners(scene.picture, part.head.Number("radius", 0) * scale);
    return std::move(scene.picture);
}

void ScenePainter::PaintPart(const Part& part, const Setting& setting) {
    constexpr std::string_view PAINT = "paint";
    const bool hasSize = part.head.Count() > 3;
    const float width = hasSize ? part.head.Number(2) : 0, height = hasSize ? part.head.Number(3) : 0;
    for (const RecipeLine& line : part.layers) {
        const std::string& kind = line.Word(0);
        if (kind == "put" || kind == "row" || kind == "strew" || kind == "spin") {
            PutAll(line, setting);
        } else if (kind == "lay") {
            Lay(line, setting);
        } else {
            // The search starts from the front again after each replacement, so a paint must not
            // contain the word itself.
            std::string text = line.text;
            for (size_t at; (at = text.find(PAINT)) != text.npos;)
                text.replace(at, PAINT.size(), setting.paint);
            const std::string markup = painter.Layer({text, line.place}, "", width, height);
            waiting += Transformed(setting.tint.empty() ? markup : Recolored(markup, ParseTint(setting.tint)),
                                   setting.toPixels);
        }
    }
}

void ScenePainter::PutAll(const RecipeLine& line, const Setting& around) {
    const std::vector<std::string> paints = Split(line.Text("paint", around.paint), ',');
    const std::vector<std::string> tints = Split(line.Text("tint"), '/');
    const bool isDrawing = std::islower(static_cast<unsigned char>(line.Word(1)[0]));
    for (size_t i = 0; const Spot& spot : SpotsOf(line)) {
        Setting setting{around.toPixels, paints[i % paints.size()],
                        Tints(tints.empty() ? "" : tints[i % tints.size()], around.tint)};
        // Cairo applies the latest step first: the thing is scaled, then turned, then moved to its
        // spot. The height takes the scale without its sign, so a negative one mirrors left to
        // right and does not turn things upside down.
        cairo_matrix_translate(&setting.toPixels, spot.x, spot.y);
        cairo_matrix_rotate(&setting.toPixels, spot.degrees * M_PI / 180);
        cairo_matrix_scale(&setting.toPixels, spot.scale, std::abs(spot.scale) * line.Number("flat", 1));
        if (isDrawing)
            PutDrawing(line, setting);
        else
            PaintPart(painter.FindPart(line), setting);
        ++i;
    }
}

// It is one unit large. Its filters work on the whole picture that they are rendered in, so it gets a small one.
void ScenePainter::PutDrawing(const RecipeLine& line, const Setting& setting) {
    const Drawing& drawing = painter.drawings.Find(line.Word(1));
    std::string markup = Placed(drawing.Markup({{}, ParseTint(setting.tint)}), 0, 0, 1 / drawing.width, 0,
                                drawing.width / 2, drawing.height * FOOT);
    if (line.Has("shade"))
        markup = R"(<ellipse rx=".36" ry=".09" fill="#1c2a3c" fill-opacity=".25"/>)" + markup;

    const cairo_matrix_t& m = setting.toPixels;
    // The middle of a square drawing whose foot is at 0: 0.5 - 0.9375 is -0.4375. At 100 pixels a
    // unit, `reach` is 62 and the small picture 124 pixels wide.
    double x = 0, y = 0.5 - FOOT;
    cairo_matrix_transform_point(&m, &x, &y);
    const int reach = int(std::ceil(0.62 * std::hypot(m.xx, m.yx))), left = int(x) - reach,
              top = int(y) - reach;
    // Out of sight: `waiting` is left to grow, which saves a rendering.
    if (left >= picture.width || top >= picture.height || left + 2 * reach <= 0 || top + 2 * reach <= 0)
        return;
    RenderWaiting();
    const ViewBox view{float(left), float(top), 2.0f * reach, 2.0f * reach};
    DrawOver(picture, Render(Transformed(markup, m), view, 1), left, top);
}

// The part, seen from above, becomes a trapezium: its rows come closer together the narrower they are.
void ScenePainter::Lay(const RecipeLine& line, const Setting& setting) {
    const cairo_matrix_t& m = setting.toPixels;
    const Spot far = ReadSpot(line, 2), near = ReadSpot(line, 3);   // the corners at the right
    // Draw needs an origin in the part's head, so laid ground is a scene itself, with its own
    // `waiting`.
    const Picture ground =
        Draw(painter, painter.FindPart(line), float(m.yy), Tints(line.Text("tint"), setting.tint));
    const float top = float(m.y0 + far.y * m.yy), bottom = float(m.y0 + near.y * m.yy);
    RenderWaiting();
    for (int y = std::max(0, int(top)); y < std::min(picture.height, int(bottom) + 1); ++y) {
        const float down = (y + 0.5f - top) / (bottom - top), half = std::lerp(far.x, near.x, down);
        // With half widths of 2 at the far edge and 6 at the near one, the middle row has half = 4
        // and shows the ground at 0.5 * 6 / 4 = 0.75 of its height, so the far three quarters
        // share the upper half. The near edge must lie below the far one, as their distance
        // divides.
        const float row = down * near.x / half * ground.height, step = ground.width / float(2 * half * m.yy);
        for (int x = 0; x < picture.width; ++x) {
            const float column = ground.width / 2.0f + float(x + 0.5 - m.x0) * step;
            picture.At(x, y) = Over(Between(ground, column, row), picture.At(x, y));
        }
    }
}

void ScenePainter::RenderWaiting() {
    if (!waiting.empty()) RenderOver(picture, waiting, {0, 0, float(picture.width), float(picture.height)});
    waiting.clear();
}
