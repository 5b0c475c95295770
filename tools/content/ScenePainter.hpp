#pragma once
#include "Painter.hpp"
#include <cairo.h>

// Paints a whole place into one picture: hundreds of parts and drawings, put one by one, in rows or strewn about,
// and ground that is laid down in perspective.
class ScenePainter {
public:
    static bool IsScene(const Part& part) { return part.head.Has("origin"); }
    static Picture Draw(const Painter& painter, const Part& part, float scale, const std::string& tint = "");

private:
    // Where a part is painted, and in which colours.
    struct Setting {
        cairo_matrix_t toPixels;
        std::string paint, tint;
    };

    ScenePainter(const Painter& painter, int width, int height) : painter(painter), picture(width, height) {}
    void PaintPart(const Part& part, const Setting& setting);
    void PutAll(const RecipeLine& line, const Setting& around);
    void PutDrawing(const RecipeLine& line, const Setting& setting);
    void Lay(const RecipeLine& line, const Setting& setting);
    void RenderWaiting();

    const Painter& painter;
    Picture picture;
    std::string waiting;   // shapes that are rendered together, when something else is to lie on them
};
