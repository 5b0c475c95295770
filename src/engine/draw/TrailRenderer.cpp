/*
 * Records where the object has been and draws a band through those points. Enabling restarts the
 * list at the current position, each step extends it and forgets what is too old, and drawing and
 * bounds read what remains. They rely on the list holding at least one point, which clearing and
 * stepping both keep.
 */
#include "engine/draw/TrailRenderer.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Band.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(TrailRenderer, Renderer, lifeTime, startWidth, endWidth, colors, texture)

void TrailRenderer::OnEnabled() {
    Renderer::OnEnabled();
    Clear();
}

void TrailRenderer::Clear() { points.assign(1, {transform->Position(), Clock::time}); }

void TrailRenderer::UpdateAll() {
    All().Walk("TrailRenderer", [](Renderer& renderer) {
        // The walk covers renderers in general, so the type test is what makes the cast valid.
        if (renderer.Type().IsA(TypeOf<TrailRenderer>())) static_cast<TrailRenderer&>(renderer).Step();
    });
}

void TrailRenderer::Step() {
    const Vec3 position = transform->Position();
    if (position == points.back().position) {
        points.back().time = Clock::time;   // the way begins where the object rests
    } else {
        points.push_back({position, Clock::time});
    }
    const double oldest = Clock::time - lifeTime;
    // The search ends before the last point, so the newest one stays however old it is. With a
    // lifeTime of 0.5 at time 10, a point from 9.4 goes and one from 9.6 stays.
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
    AddBand(list, order, Style(texture.get()), camera.Forward(), int(points.size()), [&](int i) {
        const Point& p = points[size_t(i)];
        // Subtracted as doubles before narrowing, so small ages stay exact late in a long run.
        const float age = std::clamp(float(Clock::time - p.time) / lifeTime, 0.0f, 1.0f);
        return BandPoint{p.position, Lerp(startWidth, endWidth, age), age, colors.At(age)};
    });
}
