#pragma once
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct Hsl {
    float hue = 0, saturation = 0, lightness = 0;   // degrees; 0..100
};
// Changes each colour of a drawing.
using Tint = std::function<Hsl(Hsl)>;

// "h+278", "h=345,s=55,l*0.6", "own" (reds to blue), "opponent" (blues to red), "grey"; several after commas.
// Empty text gives an empty tint.
Tint ParseTint(std::string_view text);

struct DrawingOptions {
    std::vector<int> pick;   // elements to keep, in their own order; none: all
    Tint tint;
    std::string fill = "#fff";   // of one-colour drawings
};

// One drawing of an icon package.
struct Drawing {
    std::string body;   // SVG markup without the <svg> around it
    float width = 32, height = 32;
    bool mirrored = false;

    // The closed lines that a one-colour drawing consists of, as path data.
    std::vector<std::string> Surfaces() const;
    std::string Markup(const DrawingOptions& options = {}) const;
};

// The icon packages below a node_modules folder, read at the first look-up of each. Safe to use from several threads.
class DrawingLibrary {
public:
    explicit DrawingLibrary(std::string nodeModules);
    ~DrawingLibrary();

    // "coin" is a colour drawing, "gi:open-chest" a one-colour one. Throws when there is none of this name.
    const Drawing& Find(std::string_view name) const;

private:
    struct Package;
    std::unique_ptr<Package> color, plain;
};

std::string Recolored(std::string_view markup, const Tint& tint);
// Names inside the markup get an ending of their own, so that several drawings fit into one picture.
std::string WithUniqueNames(std::string_view markup);
// Puts the point `center` of the markup at `position`.
std::string Placed(std::string_view markup, float x, float y, float scale, float degrees, float centerX,
                   float centerY);
