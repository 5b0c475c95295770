#pragma once
#include "Drawing.hpp"
#include "Picture.hpp"
#include "Recipe.hpp"

// Draws the layers of a part.
class Painter {
public:
    Painter(const Recipes& recipes, const DrawingLibrary& drawings) : recipes(recipes), drawings(drawings) {}

    // `set` names the colours that the part's roles take; may be empty.
    Picture Draw(const Part& part, const std::string& set, float width, float height, float room,
                 float scale) const;

private:
    friend class ScenePainter;

    // A stretch of layers that are rendered together, and where something of them can be seen.
    struct Piece {
        std::string markup;
        ViewBox bounds;
        bool apart = false;
    };
    void Collect(const Part& part, const std::string& set, float width, float height, const ViewBox& all,
                 std::vector<Piece>& pieces) const;
    std::string Markup(const Part& part, const std::string& set, float width, float height) const;

    struct Paint {
        std::string definition, value;   // a gradient, and what refers to it
    };

    const Part& FindPart(const RecipeLine& line) const;
    std::string Layer(const RecipeLine& line, const std::string& set, float width, float height) const;
    std::string Box(const RecipeLine& line, const std::string& fill, float width, float height) const;
    std::string Icon(const RecipeLine& line, const std::string& fill) const;
    Paint Fill(const RecipeLine& line, const std::string& set) const;
    std::string Color(const RecipeLine& line, const std::string& set, std::string_view name) const;

    const Recipes& recipes;
    const DrawingLibrary& drawings;
};
