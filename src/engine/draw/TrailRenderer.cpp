#include "engine/draw/TrailRenderer.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(TrailRenderer, Renderer, lifeTime, startWidth, endWidth, colors, texture)

void TrailRenderer::OnEnabled() {
    Renderer::OnEnabled();
    Clear();
}

void TrailRenderer::Clear() { points.assign(1, {transform->Position(), Clock::time}); }

void TrailRenderer::UpdateAll() {
    for (Renderer* renderer : All()) {
        if (renderer->Type().IsA(TypeOf<TrailRenderer>())) static_cast<TrailRenderer*>(renderer)->Step();
    }
}

void TrailRenderer::Step() {
    const Vec3 position = transform->Position();
    if (position == points.back().position) {
        points.back().time = Clock::time;   // the way begins where the object rests
    } else {
        points.push_back({position, Clock::time});
    }
    const double oldest = Clock::time - lifeTime;
    const auto living =
        std::find_if(points.begin(), points.end() - 1, [&](const Point& p) { return p.time > oldest; });
    points.erase(points.begin(), living);
}

Bounds TrailRenderer::WorldBounds() const {
    Bounds bounds{points.back().position, Vec3(0)};
    for (const Point& p : points) bounds.Encapsulate(p.position);
    bounds.extents += std::max(startWidth, endWidth) / 2;
    return bounds;
}

void TrailRenderer::Draw(DrawList& list, const DrawOrder& order, const Camera& camera) {
    const int count = int(points.size());
    if (count < 2) return;
    const Vec3 forward = camera.Forward();
    const auto shape = list.AddTriangles(order, Style(texture.get()), count * 2, (count - 1) * 6);
    Vec3 side{0};
    for (int i = 0; i < count; ++i) {
        const Point& p = points[size_t(i)];
        const Vec3 way =
            points[size_t(std::min(i + 1, count - 1))].position - points[size_t(std::max(i - 1, 0))].position;
        const Vec3 across = glm::cross(way, forward);
        if (const float length = glm::length(across); length > 1e-6f) side = across / length;
        const float age = std::clamp(float(Clock::time - p.time) / lifeTime, 0.0f, 1.0f);
        const Vec3 half = side * (Lerp(startWidth, endWidth, age) / 2);
        const uint32_t color = PackColor(colors.At(age));
        shape.vertices[size_t(i) * 2] = {p.position - half, {age, 1}, color, {0, 0}};
        shape.vertices[size_t(i) * 2 + 1] = {p.position + half, {age, 0}, color, {0, 0}};
    }
    uint32_t* index = shape.indices.data();
    for (uint32_t i = 0; i + 1 < uint32_t(count); ++i) {
        for (uint32_t corner : {0, 1, 3, 0, 3, 2}) *index++ = i * 2 + corner;
    }
}
