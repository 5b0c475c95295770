#pragma once
#include "Drawing.hpp"
#include "Recipe.hpp"

// Turns the layers of a part into SVG markup.
class Painter {
public:
    Painter(const Recipes& recipes, const DrawingLibrary& drawings) : recipes(recipes), drawings(drawings) {}

    // `set` names the colours that the part's roles take; may be empty.
    std::string Markup(const Part& part, const std::string& set, float width, float height) const;

private:
    struct Paint {
        std::string definition, value;   // a gradient, and what refers to it
    };

    std::string Layer(const RecipeLine& line, const std::string& set, float width, float height) const;
    std::string Box(const RecipeLine& line, const std::string& fill, float width, float height) const;
    std::string Draw(const RecipeLine& line, const std::string& fill) const;
    Paint Fill(const RecipeLine& line, const std::string& set) const;
    std::string Color(const RecipeLine& line, const std::string& set, std::string_view name) const;

    const Recipes& recipes;
    const DrawingLibrary& drawings;
};
