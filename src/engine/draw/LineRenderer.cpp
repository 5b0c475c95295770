/*
 * Hands the points to AddBand as a band of one width and colour, and reports the box around them
 * for this renderer.
 */
#include "engine/draw/LineRenderer.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Band.hpp"
#include "engine/draw/Camera.hpp"

KV_RECORD(LineRenderer, Renderer, positions, width, color)

Bounds LineRenderer::WorldBounds() const {
    Bounds bounds{positions.empty() ? Vec3(0) : positions[0]};
    for (const Vec3 position : positions) bounds.Encapsulate(position);
    bounds.extents += width / 2;
    return bounds;
}

void LineRenderer::Draw(DrawList& list, const DrawOrder& order, const Camera& camera) {
    const int count = int(positions.size());
    AddBand(list, order, Style(), camera.Forward(), count, [&](int i) {
        // The third value runs from 0 to 1 by index, not by distance: five points get 0, 0.25,
        // 0.5, 0.75 and 1.
        return BandPoint{positions[size_t(i)], width, float(i) / float(count - 1), color};
    });
}
