/*
 * Builds a ribbon as one indexed triangle list: two vertices for each point, pushed out to either
 * side, then two triangles for each gap between neighbouring points.
 */
#pragma once
#include "engine/draw/DrawList.hpp"

struct BandPoint {
    Vec3 position;
    float width = 0;
    float along = 0;   // where the texture is read, 0 to 1
    Color color;
};

// A strip through the points `pointAt(0)` to `pointAt(count - 1)` that faces who looks along `forward`.
template <class F> void AddBand(DrawList& list, const DrawOrder& order, const DrawStyle& style, Vec3 forward,
                                int count, F pointAt) {
    if (count < 2) return;
    const auto shape = list.AddTriangles(order, style, count * 2, (count - 1) * 6);
    Vec3 side{0};
    BandPoint point = pointAt(0), before = point;
    for (int i = 0; i < count; ++i) {
        const BandPoint next = i + 1 < count ? pointAt(i + 1) : point;
        const Vec3 across = glm::cross(next.position - before.position, forward);
        // Neighbours that coincide, or that lie along `forward`, give no direction; the side of
        // the point before is kept then, so the band does not collapse there.
        if (const float length = glm::length(across); length > 1e-6f) side = across / length;
        const Vec3 half = side * (point.width / 2);
        const uint32_t color = PackColor(point.color);
        shape.vertices[size_t(i) * 2] = {point.position - half, {point.along, 1}, color, {0, 0}};
        shape.vertices[size_t(i) * 2 + 1] = {point.position + half, {point.along, 0}, color, {0, 0}};
        before = std::exchange(point, next);
    }
    uint32_t* index = shape.indices.data();
    for (uint32_t i = 0; i + 1 < uint32_t(count); ++i) {
        // Vertices 2i and 2i + 1 belong to point i: for i = 1 this gives 2, 3, 5 and 2, 5, 4.
        for (uint32_t corner : {0, 1, 3, 0, 3, 2}) *index++ = i * 2 + corner;
    }
}
