/*
 * Turns the parts of a recipe into SVG markup and that into pixels. Layer makes the markup of one
 * recipe line: Fill gives its paint, a helper its shape, and opacity, blur and clip are wrapped
 * around it in this order. Markup joins the layers of a part, and a layer can itself be a part, so
 * the two call each other. Draw goes another way: Collect sorts the layers into pieces with bounds
 * of their own, which are rendered one by one and laid over each other in recipe order. Gradients,
 * clips and blurs get their ids from one counter shared by all threads.
 */
#include "Painter.hpp"
#include <algorithm>
#include <atomic>
#include <cctype>
#include <cmath>
#include <cstdio>

namespace {

std::string UniqueName() {
    static std::atomic<unsigned> count = 0;
    return "paint" + std::to_string(++count);
}

// Cuts the result after 511 characters. Text that can be long, such as path data or inner markup,
// is therefore joined outside with +.
template <class... Values> std::string Format(const char* format, Values... values) {
    char text[512];
    std::snprintf(text, sizeof text, format, values...);
    return text;
}

// A range of hills: the line of its tops, filled down to the bottom.
std::string Hills(float y, float tops, float seed, const std::string& fill, float width, float height) {
    // The outline starts and ends 20 units outside the picture at both sides and below, so that
    // its edges are not seen.
    std::string path = Format("<path d=\"M-20 %g", height + 20);
    for (float x = -20; x <= width + 20; x += 20) {
        const float at = x - width / 2;   // wider pictures show more at both sides
        // Three waves of different length hide the repetition. Their shares add up to 1.38, so
        // with y = 100 and tops = 10 the line stays between 86.2 and 113.8. The seed shifts each
        // wave by another amount, which gives each range its own shape.
        const float wave = std::sin(at / 97 + seed) * 0.5f + std::sin(at / 43 + seed * 2.7f) * 0.28f +
                           std::sin(at / 211 + seed * 1.3f) * 0.6f;
        path += Format("L%g %.1f", x, y - wave * tops);
    }
    return path + Format("V%gZ\" fill=\"", height + 20) + fill + "\"/>";
}

// Nothing here is random: the same count gives the same sky, and a higher one adds stars without
// moving the others. The first lies at 0.755 of the width and 0.570 of the height, the second at
// 0.510 and 0.140. Radii run from 0.8 to 2.15, opacity from 0.25 to 0.81.
std::string Stars(int count, float width, float height) {
    std::string out;
    for (int i = 1; i <= count; ++i)   // steps that never line up
        out += Format("<circle cx=\"%g\" cy=\"%g\" r=\"%g\" fill=\"#fff\" fill-opacity=\"%g\"/>",
                      std::fmod(i * 0.7548777, 1) * width, std::fmod(i * 0.5698403, 1) * height,
                      0.8 + i % 4 * 0.45, 0.25 + i % 5 * 0.14);
    return out;
}

// Every second field of a board.
std::string Tiles(int columns, int rows, float width, float height, const std::string& fill) {
    std::string path;
    const float w = width / columns, h = height / rows;
    // Even rows start at column 1 and odd ones at column 0, so the field in the upper left corner
    // stays free.
    for (int row = 0; row < rows; ++row)
        for (int column = (row + 1) % 2; column < columns; column += 2)
            path += Format("M%g %gh%gv%gh%gZ", column * w, row * h, w, h, -w);
    return "<path d=\"" + path + "\" fill=\"" + fill + "\"/>";
}

// Tufts of grass and flowers, all over the place.
std::string Grass(int count, float width, float height, const std::string& fill) {
    std::string out;
    for (int i = 1; i <= count; ++i) {
        out +=
            Format("<g transform=\"translate(%.1f %.1f) scale(%.2f)\">", std::fmod(i * 0.7548777, 1) * width,
                   std::fmod(i * 0.5698403, 1) * height, 0.9 + i % 3 * 0.15);
        // Two of three places get grass, the third a flower.
        if (i % 3) {
            out += "<path d=\"M-7 0Q-6-7-9-10Q-3-8-2-2Q-1-10 1-14Q4-8 3-2Q6-7 10-8Q7-4 7 0Z\" fill=\"" +
                   fill + "\"/>";
        } else {
            for (const char* petal : {"cx=\"-3\"", "cx=\"3\"", "cy=\"-3.2\"", "cy=\"2.8\""})
                out += Format("<circle %s r=\"3.2\" fill=\"#fff\"/>", petal);
            // Flowers have the numbers 3, 6, 9 and so on, so odd and even take turns and so do the
            // two colours of the middle.
            out += Format("<circle r=\"2.4\" fill=\"%s\"/>", i % 2 ? "#ffc83d" : "#ff8fc0");
        }
        out += "</g>";
    }
    return out;
}

// Rays around the middle; one points straight up.
std::string Rays(int count, float centerX, float centerY, float radius, const std::string& fill) {
    std::string path;
    for (int i = 0; i < count; ++i) {
        // A ray and the gap after it are equally wide. With 12 rays both take 15 degrees, and the
        // first runs from -97.5 to -82.5, which is upwards because y grows downwards.
        const double from = (i * 2 - 0.5) * M_PI / count - M_PI / 2, to = from + M_PI / count;
        path += Format("M%g %gL%g %gL%g %gZ", centerX, centerY, centerX + std::cos(from) * radius,
                       centerY + std::sin(from) * radius, centerX + std::cos(to) * radius,
                       centerY + std::sin(to) * radius);
    }
    return "<path d=\"" + path + "\" fill=\"" + fill + "\"/>";
}

// A star around the origin; one point is straight up.
std::string Spikes(int count, float outer, float inner) {
    std::string path;
    for (int i = 0; i < 2 * count; ++i) {
        // Corners lie at equal angles and take turns between the two radii. Five points make ten
        // corners, 36 degrees apart, and the first is an outer one at 0, -outer.
        const double angle = i * M_PI / count, reach = i % 2 ? inner : outer;
        path += Format("%c%.2f %.2f", i ? 'L' : 'M', std::sin(angle) * reach, -std::cos(angle) * reach);
    }
    return path + 'Z';
}

// The end of a shape's element: it is filled, or its line is drawn.
std::string Painted(const RecipeLine& line, const std::string& fill) {
    // The caller has opened the element and left a space; both results close it. With a stroke,
    // `fill` becomes the paint of the line and the inside stays empty.
    if (!line.Has("stroke")) return "fill=\"" + fill + "\"/>";
    return "fill=\"none\" stroke-linecap=\"round\" stroke-linejoin=\"round\" stroke-width=\"" +
           line.Text("stroke") + "\" stroke=\"" + fill + "\"/>";
}

// Only what lies between the four edges of `clip`. A right or lower edge of 0 is that of the part.
std::string Clipped(const RecipeLine& line, const std::string& markup, float width, float height) {
    const std::vector<float> box = line.Numbers("clip");
    if (box.size() != 5) line.Fail("clip is left,top,right,bottom,radius");
    // For a part of 100 x 60, clip=10,10,0,0,4 keeps a rectangle of 90 x 50 that starts at 10, 10.
    const float right = box[2] == 0 ? width : box[2], bottom = box[3] == 0 ? height : box[3];
    const std::string id = UniqueName();
    return Format(R"(<clipPath id="%s"><rect x="%g" y="%g" width="%g" height="%g" rx="%g"/></clipPath>)",
                  id.c_str(), box[0], box[1], right - box[0], bottom - box[1], box[4]) +
           "<g clip-path=\"url(#" + id + ")\">" + markup + "</g>";
}

}   // namespace

std::string Painter::Color(const RecipeLine& line, const std::string& set, std::string_view name) const {
    // The colours of the set go before those in "all", and a name in either goes before reading
    // the word as six hexadecimal digits. An unknown set is passed over here; Markup and Draw
    // refuse it.
    for (const std::string_view in : {std::string_view(set), std::string_view("all")}) {
        const auto colors = recipes.colors.find(in);
        if (colors == recipes.colors.end()) continue;
        if (const auto color = colors->second.find(name); color != colors->second.end())
            return "#" + color->second;
    }
    if (name.size() != 6 || !std::ranges::all_of(name, [](unsigned char c) { return std::isxdigit(c); }))
        line.Fail("no colour " + std::string(name) + " in " + (set.empty() ? "all" : set));
    return "#" + std::string(name);
}

// "top:bottom", "center~edge" from the middle outwards; each colour may have /alpha and @place in percent.
Painter::Paint Painter::Fill(const RecipeLine& line, const std::string& set) const {
    const std::string text = line.Text("fill", "ink");
    // One '~' makes the whole fill round, and ':' then no longer separates.
    const char separator = text.find('~') == std::string::npos ? ':' : '~';
    std::vector<std::string> stops;
    // The end of the text counts as a position too, so that an empty fill gives one empty stop,
    // which Color then refuses.
    for (size_t at = 0; at <= text.size();) {
        const size_t end = std::min(text.find(separator, at), text.size());
        stops.push_back(text.substr(at, end - at));
        at = end + 1;
    }
    std::string gradient;
    for (size_t i = 0; i < stops.size(); ++i) {
        const std::string& stop = stops[i];
        const size_t slash = stop.find('/'), place = stop.find('@');
        // The colour ends at the first of the two signs. strtof below stops by itself at a sign
        // that follows, so both orders of /alpha and @place work.
        const std::string color = Color(line, set, std::string_view(stop).substr(0, std::min(slash, place)));
        const float alpha = slash == std::string::npos ? 100 : std::strtof(stop.c_str() + slash + 1, nullptr);
        // A single solid colour needs no gradient. One with alpha goes on and becomes a gradient
        // with a single stop, which paints an even, translucent colour.
        if (stops.size() == 1 && alpha == 100) return {"", color};
        // Without @place the stops are spread evenly: three of them lie at 0, 50 and 100.
        const float offset = place != std::string::npos ? std::strtof(stop.c_str() + place + 1, nullptr)
                             : stops.size() > 1         ? 100.0f * i / (stops.size() - 1)
                                                        : 0;
        gradient += Format("<stop offset=\"%g\" stop-color=\"%s\" stop-opacity=\"%g\"/>", offset / 100,
                           color.c_str(), alpha / 100);
    }
    const std::string id = UniqueName();
    // `light`: where the light of a round gradient is, and how far it reaches, in shares of the shape.
    std::vector<float> light = line.Numbers("light");
    // Anything but three numbers means light from the middle that reaches half of the shape.
    if (light.size() != 3) light = {0.5f, 0.5f, 0.5f};
    // The first text is the definition, which Layer puts in front of the shape; the second is what
    // goes into its fill attribute. A slant of 0 runs straight down, and 1 from corner to corner.
    return {separator == '~' ? Format("<radialGradient id=\"%s\" cx=\"%g\" cy=\"%g\" r=\"%g\">", id.c_str(),
                                      light[0], light[1], light[2]) +
                                   gradient + "</radialGradient>"
                             : "<linearGradient id=\"" + id + "\" x1=\"0\" y1=\"0\" x2=\"" +
                                   line.Text("slant", "0") + "\" y2=\"1\">" + gradient + "</linearGradient>",
            "url(#" + id + ")"};
}

// Corners round at the top by the first radius, at the bottom by the second.
std::string Painter::Box(const RecipeLine& line, const std::string& fill, float width, float height) const {
    // The four numbers are distances from the edges of the part, so a box grows with it: 10 5 10 5
    // in 100 x 40 spans 10 to 90 and 5 to 35.
    const float left = line.Number(1), top = line.Number(2);
    const float right = width - line.Number(3), bottom = height - line.Number(4);
    // Half of the shorter side is the most that a radius may take; beyond it the arcs of two
    // corners would overlap.
    const float limit = std::min(right - left, bottom - top) / 2;
    if (limit <= 0) line.Fail("a box without size");
    const std::vector<float> radii = line.Numbers("radius");
    const float above = std::min(radii.empty() ? 0 : radii[0], limit);
    // A single radius serves for the bottom corners as well.
    const float below = std::min(radii.size() > 1 ? radii[1] : above, limit);
    std::string path = Format("M%g %gH%gA%g %g 0 0 1 %g %g", left + above, top, right - above, above, above,
                              right, top + above);
    path +=
        Format("V%gA%g %g 0 0 1 %g %gH%g", bottom - below, below, below, right - below, bottom, left + below);
    path += Format("A%g %g 0 0 1 %g %gV%gA%g %g 0 0 1 %g %gZ", below, below, left, bottom - below,
                   top + above, above, above, left + above, top);
    return "<path d=\"" + path + "\" fill=\"" + fill + "\"/>";
}

std::string Painter::Icon(const RecipeLine& line, const std::string& fill) const {
    const Drawing& drawing = drawings.Find(line.Word(1));
    // The size on the line is the width; the height follows in proportion.
    const float scale = line.Number(2) / drawing.width;
    std::vector<int> pick;
    for (const float index : line.Numbers("pick")) pick.push_back(int(index));

    std::string markup;
    if (line.Word(1).starts_with("gi:")) {
        const std::vector<std::string> surfaces = drawing.Surfaces();
        // This text goes between the fill colour and the closing quote of its attribute. It
        // therefore begins with that quote and leaves its own last one open.
        const std::string stroke = line.Has("stroke")
                                       ? Format("\" stroke-width=\"%g\" stroke-linejoin=\"round\" stroke=\"",
                                                line.Number("stroke", 0)) +
                                             fill
                                       : "";
        std::string all;
        for (size_t i = 0; i < surfaces.size(); ++i) {
            // Without a pick all surfaces share one path, where an inner one can cut a hole into
            // an outer one. Picked surfaces become paths of their own and cannot do that.
            if (pick.empty())
                all += surfaces[i];
            else if (std::ranges::count(pick, int(i)))
                markup += "<path d=\"" + surfaces[i] + "\" fill=\"" + fill + stroke + "\"/>";
        }
        if (pick.empty()) markup = "<path d=\"" + all + "\" fill=\"" + fill + stroke + "\"/>";
    } else {
        // The paint of the layer is not used here: a colour drawing keeps its own colours, changed
        // by the tint if there is one.
        markup = drawing.Markup({pick, ParseTint(line.Text("tint"))});
    }
    // Still in the units of the drawing, as Placed scales afterwards. The flip goes around the
    // transform and so mirrors its result as well.
    if (line.Has("transform")) markup = "<g transform=\"" + line.Text("transform") + "\">" + markup + "</g>";
    if (line.Has("flip"))
        markup = Format("<g transform=\"translate(%g 0) scale(-1 1)\">", drawing.width) + markup + "</g>";

    const std::vector<float> at = line.Numbers("at");
    // Without `at` a square drawing lies with its upper left corner at the origin. Collect works
    // out the same point for its bounds, so both must change together.
    const float x = at.size() > 1 ? at[0] : line.Number(2) / 2,
                y = at.size() > 1 ? at[1] : line.Number(2) / 2;
    // It is also the point around which the drawing turns.
    const std::vector<float> grip = line.Numbers("grip");   // the point of the drawing that lies at `at`
    markup =
        Placed(markup, x, y, scale, line.Number("turn", 0), grip.size() > 1 ? grip[0] : drawing.width / 2,
               grip.size() > 1 ? grip[1] : drawing.height / 2);
    if (!line.Has("shade")) return markup;
    // The shadow lies below the drawing, centred on `at`, and does not turn with it. A size of 100
    // with shade=0.4 gives radii of 40 and 10.4.
    const float reach = line.Number(2) * line.Number("shade", 0.36f);   // its shadow on the ground
    return Format("<ellipse cx=\"%g\" cy=\"%g\" rx=\"%g\" ry=\"%g\" fill=\"#1c2a3c\" fill-opacity=\".28\"/>",
                  x, y, reach, reach * 0.26f) +
           markup;
}

const Part& Painter::FindPart(const RecipeLine& line) const {
    const auto part = recipes.parts.find(line.Word(1));
    if (part == recipes.parts.end()) line.Fail("no part is called " + line.Word(1));
    return part->second;
}

std::string Painter::Layer(const RecipeLine& line, const std::string& set, float width, float height) const {
    const std::string& kind = line.Word(0);
    // This runs for every kind, even those that do not use the paint. A layer without a fill
    // therefore needs a colour called ink in its set or in "all".
    const auto [definition, fill] = Fill(line, set);
    std::string markup;
    if (kind == "part") {
        const Part& part = FindPart(line);
        const std::vector<float> at = line.Numbers("at"), size = line.Numbers("size");
        // `size` lays the part out anew for another width and height, so its boxes keep their
        // margins and radii. `scale` enlarges the finished markup with everything in it.
        const float partWidth = size.size() > 1 ? size[0] : part.head.Number(2);
        const float partHeight = size.size() > 1 ? size[1] : part.head.Number(3);
        markup =
            Placed(Markup(part, line.Text("colors", set), partWidth, partHeight), at.size() > 1 ? at[0] : 0,
                   at.size() > 1 ? at[1] : 0, line.Number("scale", 1), line.Number("turn", 0), 0, 0);
    } else if (kind == "box") {
        markup = Box(line, fill, width, height);
    } else if (kind == "oval") {
        // The numbers are distances from the edges, as for a box.
        const float left = line.Number(1), top = line.Number(2), right = width - line.Number(3),
                    bottom = height - line.Number(4);
        markup = Format("<ellipse cx=\"%g\" cy=\"%g\" rx=\"%g\" ry=\"%g\" fill=\"%s\"/>", (left + right) / 2,
                        (top + bottom) / 2, (right - left) / 2, (bottom - top) / 2, fill.c_str());
    } else if (kind == "path") {
        markup = "<path d=\"" + line.Text("d") + "\" " + Painted(line, fill);
    } else if (kind == "rect") {
        markup = Format(R"(<rect x="%g" y="%g" width="%g" height="%g" rx="%g" )", line.Number(1),
                        line.Number(2), line.Number(3), line.Number(4), line.Number("radius", 0)) +
                 Painted(line, fill);
    } else if (kind == "disc") {
        // Three numbers make a circle; a fourth is the vertical radius.
        markup = Format(R"(<ellipse cx="%g" cy="%g" rx="%g" ry="%g" )", line.Number(1), line.Number(2),
                        line.Number(3), line.Number(line.Count() > 4 ? 4 : 3)) +
                 Painted(line, fill);
    } else if (kind == "spikes") {
        markup = "<path d=\"" + Spikes(int(line.Number(1)), line.Number(2), line.Number(3)) + "\" " +
                 Painted(line, fill);
    } else if (kind == "draw") {
        markup = Icon(line, fill);
    } else if (kind == "hills") {
        markup = Hills(line.Number(1), line.Number(2), line.Number(3), fill, width, height);
    } else if (kind == "stars") {
        // The second number is the height that the stars are spread over, so they can stay in the
        // upper part of the picture.
        markup = Stars(int(line.Number(1)), width, line.Number(2));
    } else if (kind == "tiles") {
        markup = Tiles(int(line.Number(1)), int(line.Number(2)), width, height, fill);
    } else if (kind == "grass") {
        markup = Grass(int(line.Number(1)), width, height, fill);
    } else if (kind == "rays") {
        markup = Rays(int(line.Number(1)), width / 2, height / 2, line.Number(2), fill);
    } else {
        line.Fail("unknown layer: " + kind);
    }
    if (line.Has("alpha")) {
        // Several shapes fade as one, which takes a picture of their own; a single one needs none.
        const bool several = kind == "part" || kind == "draw" || kind == "stars" || kind == "grass";
        // A line is not touched by fill-opacity, so stroked shapes need the other attribute.
        const char* what = several ? "opacity" : line.Has("stroke") ? "stroke-opacity" : "fill-opacity";
        markup = Format("<g %s=\"%g\">", what, line.Number("alpha", 100) / 100) + markup + "</g>";
    }
    if (line.Has("blur")) {
        const std::string id = UniqueName();
        // The region reaches half of the size beyond each side, because a blur that leaves the
        // region is cut off.
        markup = "<filter id=\"" + id +
                 "\" x=\"-50%\" y=\"-50%\" width=\"200%\" height=\"200%\"><feGaussianBlur stdDeviation=\"" +
                 line.Text("blur") + "\"/></filter><g filter=\"url(#" + id + ")\">" + markup + "</g>";
    }
    // The clip is outermost, so it cuts a blurred layer with a sharp edge. The definition stays
    // outside the groups.
    return definition + (line.Has("clip") ? Clipped(line, markup, width, height) : markup);
}

std::string Painter::Markup(const Part& part, const std::string& set, float width, float height) const {
    // An empty set is allowed and leaves the colours in "all" and those written as digits.
    if (!set.empty() && !recipes.colors.contains(set)) part.head.Fail("no colours are called " + set);
    std::string markup;
    for (const RecipeLine& layer : part.layers) markup += Layer(layer, set, width, height);
    return markup;
}

// The filters inside colour drawings work on the whole picture that they are rendered in, so each drawing
// gets a small one of its own.
void Painter::Collect(const Part& part, const std::string& set, float width, float height, const ViewBox& all,
                      std::vector<Piece>& pieces) const {
    for (const RecipeLine& layer : part.layers) {
        // A part that is only named is neither moved nor changed, so its layers can be taken over
        // one by one. That way the colour drawings inside it get small pictures too.
        if (layer.Word(0) == "part" && layer.Count() == 2 && layer.NamedCount() == 0) {
            const Part& inner = FindPart(layer);
            Collect(inner, set, inner.head.Number(2), inner.head.Number(3), all, pieces);
            continue;
        }
        std::string markup = Layer(layer, set, width, height);
        const std::vector<float> at = layer.Numbers("at");
        if (layer.Word(0) == "draw" && !layer.Word(1).starts_with("gi:") && !layer.Has("blur")) {
            // The box must hold the drawing at any turn. A square has its corners 0.71 of its size
            // from the middle, so 0.75 is enough; with a grip at one corner the opposite one is
            // 1.41 away, hence 1.5.
            const float size = layer.Number(2), reach = size * (layer.Has("grip") ? 1.5f : 0.75f);
            const float x = at.size() > 1 ? at[0] : size / 2, y = at.size() > 1 ? at[1] : size / 2;
            pieces.push_back({std::move(markup), {x - reach, y - reach, 2 * reach, 2 * reach}, true});
        } else if (layer.Word(0) == "part" && layer.Has("alpha") && at.size() > 1 && !layer.Has("turn")) {
            const RecipeLine& head = FindPart(layer).head;
            const float scale = layer.Number("scale", 1);
            pieces.push_back(
                {std::move(markup), {at[0], at[1], head.Number(2) * scale, head.Number(3) * scale}, true});
        } else if (pieces.empty() || pieces.back().apart) {
            pieces.push_back({std::move(markup), all});
        } else {
            pieces.back().markup += markup;
        }
    }
}

Picture Painter::Draw(const Part& part, const std::string& set, float width, float height, float room,
                      float scale) const {
    // Collect does not pass through Markup for this part, so the set is checked here as well.
    if (!set.empty() && !recipes.colors.contains(set)) part.head.Fail("no colours are called " + set);
    // The room is added on all four sides: 100 x 50 with a room of 10 becomes 120 x 70, and at
    // scale 2 a picture of 240 x 140 pixels.
    const ViewBox all{-room, -room, width + 2 * room, height + 2 * room};
    std::vector<Piece> pieces;
    Collect(part, set, width, height, all, pieces);

    Picture picture(int(std::lround(all.width * scale)), int(std::lround(all.height * scale)));
    for (const Piece& piece : pieces) {
        const ViewBox& b = piece.bounds;
        // Bounds are rounded outwards to whole pixels and cut at the picture, so that no part of a
        // piece is lost at its edges.
        const int left = std::max(0, int((b.x - all.x) * scale)),
                  top = std::max(0, int((b.y - all.y) * scale));
        const int right = std::min(picture.width, int(std::ceil((b.x + b.width - all.x) * scale)));
        const int bottom = std::min(picture.height, int(std::ceil((b.y + b.height - all.y) * scale)));
        if (right <= left || bottom <= top) continue;
        // The bounds are worked out again from the whole pixels. With scale 2 and a room of 10, a
        // piece at 5.3 starts at pixel 30 and is seen from 5.0 on; seen from 5.3 it would shift by
        // a fraction of a pixel.
        const ViewBox seen{all.x + left / scale, all.y + top / scale, (right - left) / scale,
                           (bottom - top) / scale};
        DrawOver(picture, Render(piece.markup, seen, scale), left, top);
    }
    return picture;
}
