/*
 * Finds drawings in two JSON icon packages and turns them into SVG markup with the wanted elements
 * and colours. DrawingLibrary::Find picks the package, which is read once and builds a Drawing at
 * the first request for its name. Drawing::Markup then works in a fixed order: pick elements, put
 * in the fill, tint, mirror, and make the ids unique. Tints are functions from Hsl to Hsl that
 * ParseTint puts together and Recolored applies to the colours it finds in the text. One atomic
 * counter gives the endings of the ids, and each package has its own lock.
 */
#include "Drawing.hpp"
#include <algorithm>
#include <atomic>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <mutex>
#include <pugixml.hpp>
#include <rapidjson/document.h>
#include <sstream>
#include <stdexcept>
#include <utility>

namespace {

// floor rounds down for negative hues too: -30 becomes 330, and 400 becomes 40.
float Wrapped(float hue) { return hue - 360 * std::floor(hue / 360); }

Hsl ToHsl(float r, float g, float b) {
    const float high = std::max({r, g, b}), low = std::min({r, g, b}), range = high - low;
    Hsl c{0, 0, (high + low) * 50};
    // Greys have no hue. Leaving here also avoids a division by zero below, both by the range and,
    // for black and white, by the other divisor.
    if (range <= 0) return c;
    c.saturation = 100 * range / (1 - std::abs(high + low - 1));
    // The highest channel chooses the third of the circle. For 0, 0.5, 1 blue is highest: (0 -
    // 0.5) / 1 + 4 = 3.5, so 210 degrees. With red highest the result can be negative, which
    // Wrapped mends.
    c.hue = 60 * (high == r ? (g - b) / range : high == g ? (b - r) / range + 2 : (r - g) / range + 4);
    c.hue = Wrapped(c.hue);
    return c;
}

struct Rgb {
    float r, g, b;   // 0..1
};

Rgb ToRgb(Hsl c) {
    // Tints may leave the ranges; saturation and lightness are cut here and the hue is wrapped, so
    // rules need not care.
    const float s = std::clamp(c.saturation / 100, 0.0f, 1.0f), l = std::clamp(c.lightness / 100, 0.0f, 1.0f);
    const auto channel = [&](float n) {
        // k is the hue in twelfths of the circle, shifted for each channel. Hue 210 at full
        // saturation and half lightness gives k = 7, 3 and 11 for red, green and blue, and so 0,
        // 0.5 and 1.
        const float k = std::fmod(n + Wrapped(c.hue) / 30, 12.0f);
        return l - s * std::min(l, 1 - l) * std::max(-1.0f, std::min({k - 3, 9 - k, 1.0f}));
    };
    return {channel(0), channel(8), channel(4)};
}

std::string Hex(Rgb c) {
    const auto byte = [](float v) { return int(std::lround(std::clamp(v, 0.0f, 1.0f) * 255)); };
    // Exactly '#', six digits and the closing zero. The clamp in `byte` keeps each channel at two
    // digits.
    char text[8];
    std::snprintf(text, sizeof text, "#%02x%02x%02x", byte(c.r), byte(c.g), byte(c.b));
    return text;
}

bool IsHexDigit(char c) { return std::isxdigit(static_cast<unsigned char>(c)); }

// The colour that begins with '#' at `at`: its length with the '#', or 0.
size_t ColorLength(std::string_view text, size_t at) {
    size_t end = at + 1;
    while (end < text.size() && IsHexDigit(text[end])) ++end;
    const size_t digits = end - at - 1;
    // Digits that run on into a letter, a digit or '_' are the start of a name, not a colour.
    if (end < text.size() && (std::isalnum(static_cast<unsigned char>(text[end])) || text[end] == '_'))
        return 0;
    if (at > 0 && text[at - 1] == '(') return 0;   // url(#name)
    return digits == 6 || digits == 3 ? digits + 1 : 0;
}

Hsl HslOfHex(std::string_view digits) {
    int v[3];
    for (int i = 0; i < 3; ++i) {
        const std::string_view part = digits.size() == 6 ? digits.substr(i * 2, 2) : digits.substr(i, 1);
        std::from_chars(part.data(), part.data() + part.size(), v[i], 16);
        // One digit stands for two equal ones: f is 15 * 17 = 255, and 8 is 136, which is 88 in
        // hexadecimal.
        if (digits.size() == 3) v[i] *= 17;
    }
    return ToHsl(v[0] / 255.0f, v[1] / 255.0f, v[2] / 255.0f);
}

float Number(std::string_view text) {
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error("not a number in a tint: " + std::string(text));
    return value;
}

// Turns one rule into a function. Numbers and colours are read at once and captured by value, so
// the result does not depend on the text behind `rule` and a bad number is reported here, not
// while drawing.
Tint ParseRule(std::string_view rule) {
    if (rule == "own")
        return [](Hsl c) {
            const bool red = (c.hue > 310 || c.hue < 20) && c.saturation > 25;
            // Reds are squeezed into a narrow band of blue, so that different reds stay a little
            // different: 345 becomes 212, 355 becomes 215, and 10 becomes 215 as well.
            if (red) c.hue = 212 + (c.hue > 310 ? c.hue - 345 : c.hue) * 0.3f;
            return c;
        };
    if (rule == "opponent")
        return [](Hsl c) {
            if (c.hue > 190 && c.hue < 300 && c.saturation > 40) c.hue = 348;
            return c;
        };
    if (rule == "grey") return [](Hsl c) { return Hsl{c.hue, 0, c.lightness}; };
    if (rule.starts_with("greens=") || rule.starts_with("reds="))
        return [greens = rule[0] == 'g', hue = Number(rule.substr(rule.find('=') + 1))](Hsl c) {
            // The hues of the reds run over the end of the circle, hence "or" there and "and" for
            // the greens. Colours outside the range pass unchanged.
            const bool meant = greens ? c.hue > 60 && c.hue < 190 : c.hue > 250 || c.hue < 20;
            return meant ? Hsl{hue, 92, c.lightness + 10} : c;
        };
    // The length of 12 asks for six digits after the sign. Anything shorter or longer falls
    // through to the check below and is refused there, as its second letter is no operator.
    if (rule.starts_with("light=") && rule.size() == 12)
        return [light = ToRgb(HslOfHex(rule.substr(6)))](Hsl c) {
            const Rgb own = ToRgb(c);
            return ToHsl(own.r * light.r, own.g * light.g, own.b * light.b);
        };

    // What is left is a channel letter, an operator and a number: l*0.6 makes a lightness of 50
    // into 30.
    if (rule.size() < 3 || !std::strchr("hsl", rule[0]) || !std::strchr("+-*=", rule[1]))
        throw std::runtime_error("unknown tint: " + std::string(rule));
    const float value = Number(rule.substr(2));
    float Hsl::*channel = rule[0] == 'h' ? &Hsl::hue : rule[0] == 's' ? &Hsl::saturation : &Hsl::lightness;
    return [channel, value, change = rule[1]](Hsl c) {
        float& v = c.*channel;
        v = change == '+' ? v + value : change == '-' ? v - value : change == '*' ? v * value : value;
        return c;
    };
}

// print writes the node with its own tags, not just what is inside it.
std::string Inner(const pugi::xml_node& node) {
    std::ostringstream out;
    node.print(out, "", pugi::format_raw);
    return std::move(out).str();
}

// The groups around everything hold no picture of their own.
pugi::xml_node Root(const pugi::xml_document& document) {
    const pugi::xml_node svg = document.first_child();
    const pugi::xml_node only = svg.first_child();
    return only && !only.next_sibling() && !std::strcmp(only.name(), "g") ? only : svg;
}

pugi::xml_document Parsed(const std::string& body) {
    pugi::xml_document document;
    // A body may have several elements side by side; the added <svg> gives them one parent, which
    // Root relies on. load_buffer keeps a copy, so `text` may end with this function.
    const std::string text = "<svg>" + body + "</svg>";
    if (const auto result = document.load_buffer(text.data(), text.size()); !result)
        throw std::runtime_error(std::string("a drawing is no XML: ") + result.description());
    return document;
}

}   // namespace

Tint ParseTint(std::string_view text) {
    std::vector<Tint> rules;
    while (!text.empty()) {
        const size_t comma = std::min(text.find(','), text.size());
        rules.push_back(ParseRule(text.substr(0, comma)));
        text.remove_prefix(std::min(comma + 1, text.size()));
    }
    if (rules.empty()) return {};
    if (rules.size() == 1) return rules[0];
    // Rules run from left to right, and each sees the colour that the one before it left.
    return [rules](Hsl c) {
        for (const Tint& rule : rules) c = rule(c);
        return c;
    };
}

std::string Recolored(std::string_view markup, const Tint& tint) {
    // soft inner shadows carry their colour in a matrix
    constexpr std::string_view MATRIX = "values=\"0 0 0 0 ";
    std::string out;
    out.reserve(markup.size() + markup.size() / 16);
    // Copies the text and exchanges colours on the way. The index jumps over what was exchanged,
    // so no colour is tinted twice. `tint` must not be empty, which Markup checks before it calls
    // this.
    for (size_t i = 0; i < markup.size();) {
        if (markup[i] == '#') {
            if (const size_t length = ColorLength(markup, i)) {
                out += Hex(ToRgb(tint(HslOfHex(markup.substr(i + 1, length - 1)))));
                i += length;
                continue;
            }
        } else if (markup.compare(i, MATRIX.size(), MATRIX) == 0) {
            float r, g, b;
            int length = 0;
            const std::string rest(markup.substr(i + MATRIX.size(), 80));
            // Three values read means that the zeros between them matched as well. %n does not
            // count as a value; it tells how many characters to skip. Any other matrix is copied
            // as it is.
            if (std::sscanf(rest.c_str(), "%f 0 0 0 0 %f 0 0 0 0 %f%n", &r, &g, &b, &length) == 3) {
                const Rgb c = ToRgb(tint(ToHsl(r, g, b)));
                char text[96];
                std::snprintf(text, sizeof text, "%.3f 0 0 0 0 %.3f 0 0 0 0 %.3f", c.r, c.g, c.b);
                out.append(MATRIX).append(text);
                i += MATRIX.size() + length;
                continue;
            }
        }
        out += markup[i++];
    }
    return out;
}

// One call uses one ending for ids and for references to them, so they still match: with _7,
// id="a" and url(#a) become a_7 in both places.
std::string WithUniqueNames(std::string_view markup) {
    static std::atomic<unsigned> count = 0;
    const std::string ending = "_" + std::to_string(++count);
    constexpr std::pair<std::string_view, char> PLACES[] = {
        {" id=\"", '"'}, {"url(#", ')'}, {"href=\"#", '"'}};
    std::string out;
    out.reserve(markup.size() + markup.size() / 16);
    for (size_t i = 0; i < markup.size();) {
        size_t end = i + 1;
        for (const auto& [start, close] : PLACES)
            if (markup.compare(i, start.size(), start) == 0) {
                end = std::min(markup.find(close, i + start.size()), markup.size());
                out.append(markup.substr(i, end - i)).append(ending);
                i = end;
                break;
            }
        // `i` equals `end` only after a name was handled. Its closing sign has not been copied yet
        // and follows in the next round.
        if (i != end) out += markup[i++];
    }
    return out;
}

// SVG applies the list from right to left: centre to the origin, scale, turn, then move. With
// centre 16, 16, scale 2 and position 50, 50 the point 32, 16 goes to 82, 50.
std::string Placed(std::string_view markup, float x, float y, float scale, float degrees, float centerX,
                   float centerY) {
    char transform[160];
    std::snprintf(transform, sizeof transform,
                  "<g transform=\"translate(%g %g) rotate(%g) scale(%g) translate(%g %g)\">", x, y, degrees,
                  scale, -centerX, -centerY);
    return transform + std::string(markup) + "</g>";
}

// Cuts the data of the first path at every move command and lets each piece begin with an absolute
// M, so that the pieces can be drawn alone or joined again. "M10 10h5v5zm20 0h5z" gives a second
// piece that starts at 30, 10.
std::vector<std::string> Drawing::Surfaces() const {
    const pugi::xml_document document = Parsed(body);
    const std::string data = document.select_node("//path").node().attribute("d").value();
    std::vector<std::string> surfaces;
    // The start of the latest piece. A relative move counts from it, because closing a line
    // returns to its start.
    float x = 0, y = 0;
    for (size_t at = data.find_first_of("Mm"); at != std::string::npos;) {
        const size_t next = std::min(data.find_first_of("Mm", at + 1), data.size());
        const bool relative = data[at] == 'm';
        const char* number = data.c_str() + at + 1;
        const auto read = [&number] {
            while (*number == ' ' || *number == ',') ++number;
            char* end;
            const float value = std::strtof(number, &end);
            number = end;
            return value;
        };
        const float nextX = read(), nextY = read();
        x = relative ? x + nextX : nextX;
        y = relative ? y + nextY : nextY;
        const std::string rest =
            data.substr(size_t(number - data.c_str()), next - size_t(number - data.c_str()));
        // Points that follow the first one are lines to them.
        const size_t first = rest.find_first_not_of(" ,");
        const bool line =
            first != std::string::npos && !std::isalpha(static_cast<unsigned char>(rest[first]));
        // Further points after a relative move are relative as well. Behind the new M they would
        // be read as absolute, so the letter l is written out.
        surfaces.push_back("M" + std::to_string(x) + " " + std::to_string(y) +
                           (line ? relative ? "l" : "L" : "") + rest);
        at = next < data.size() ? next : std::string::npos;
    }
    return surfaces;
}

std::string Drawing::Markup(const DrawingOptions& options) const {
    std::string markup;
    if (options.pick.empty()) {
        markup = body;
    } else {
        const pugi::xml_document document = Parsed(body);
        int index = 0;
        markup = "<g fill=\"none\">";
        for (const pugi::xml_node& node : Root(document).children()) {
            // Definitions are kept whatever is picked, since the picked elements may refer to
            // them, and they do not count in the numbering.
            const bool definitions = !std::strcmp(node.name(), "defs");
            if (definitions || std::ranges::count(options.pick, index)) markup += Inner(node);
            if (!definitions) ++index;
        }
        markup += "</g>";
    }
    constexpr std::string_view CURRENT = "currentColor";
    // Done before tinting, so that a tint changes the fill colour as well.
    for (size_t at = 0; (at = markup.find(CURRENT, at)) != std::string::npos;)
        markup.replace(at, CURRENT.size(), options.fill);
    if (options.tint) markup = Recolored(markup, options.tint);
    if (mirrored)
        markup = "<g transform=\"translate(" + std::to_string(width) + " 0) scale(-1 1)\">" + markup + "</g>";
    return WithUniqueNames(markup);
}

// A package is one large JSON file. It is parsed in place, and drawings are made on demand.
struct DrawingLibrary::Package {
    std::string path;
    std::once_flag opened;
    // The parsed document points into this text, so it must stay unchanged as long as `document`
    // is used.
    std::string text;
    rapidjson::Document document;
    std::mutex mutex;
    // A map does not move its entries, so references that Find gave out stay valid while others
    // are added.
    std::map<std::string, Drawing, std::less<>> drawings;

    void Open() {
        std::ifstream file(path, std::ios::binary | std::ios::ate);
        if (!file) throw std::runtime_error("missing icon package: " + path);
        text.resize(size_t(file.tellg()));
        file.seekg(0).read(text.data(), std::streamsize(text.size()));
        if (document.ParseInsitu(text.data()).HasParseError())
            throw std::runtime_error("damaged icon package: " + path);
    }

    const Drawing& Find(std::string_view name) {
        // Threads that come meanwhile wait here. If Open throws, the next call tries again.
        std::call_once(opened, [this] { Open(); });
        const std::lock_guard lock(mutex);
        if (const auto found = drawings.find(name); found != drawings.end()) return found->second;

        Drawing drawing;
        const auto member = [](const rapidjson::Value& set, const char* key,
                               std::string_view id) -> const rapidjson::Value* {
            if (!set.HasMember(key)) return nullptr;
            const auto at = set[key].FindMember(rapidjson::Value(rapidjson::StringRef(id.data(), id.size())));
            return at == set[key].MemberEnd() ? nullptr : &at->value;
        };
        const rapidjson::Value* icon = member(document, "icons", name);
        // An alias may lead to another alias. Each flip on the way turns the drawing round once
        // more, so two of them cancel out.
        for (std::string_view id = name; !icon;) {
            const rapidjson::Value* alias = member(document, "aliases", id);
            if (!alias) throw std::runtime_error("no drawing is called " + std::string(name));
            if (alias->HasMember("hFlip")) drawing.mirrored = !drawing.mirrored;
            id = (*alias)["parent"].GetString();
            icon = member(document, "icons", id);
        }
        // The size of the icon itself goes first, then that of the whole package, then 16.
        const auto size = [&](const char* key) {
            return icon->HasMember(key)      ? (*icon)[key].GetFloat()
                   : document.HasMember(key) ? document[key].GetFloat()
                                             : 16;
        };
        drawing.body = (*icon)["body"].GetString();
        drawing.width = size("width");
        drawing.height = size("height");
        return drawings.emplace(name, std::move(drawing)).first->second;
    }
};

DrawingLibrary::DrawingLibrary(std::string nodeModules)
    : color(std::make_unique<Package>()), plain(std::make_unique<Package>()) {
    color->path = nodeModules + "/@iconify-json/fluent-emoji/icons.json";
    plain->path = nodeModules + "/@iconify-json/game-icons/icons.json";
}

// It stands here because deleting a Package needs the complete type, which the header only
// declares.
DrawingLibrary::~DrawingLibrary() = default;

const Drawing& DrawingLibrary::Find(std::string_view name) const {
    constexpr std::string_view PLAIN = "gi:";
    return name.starts_with(PLAIN) ? plain->Find(name.substr(PLAIN.size())) : color->Find(name);
}
