/*
 * Collects shapes corner by corner in one pen and passes the finished ones to the list of the next
 * camera that asks. Corner copies the pen into the waiting shapes once it has enough corners;
 * HandOver turns these into quads or thin bands. All state is shared and static, so there is one
 * pen for the whole program.
 */
#include "engine/draw/Immediate.hpp"
#include "engine/draw/Band.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Material.hpp"

constexpr DrawOrder ABOVE_ALL{eSortingLayer::FG, 1'000'000};

struct ImmediateShape {
    Ptr<Material> material;
    Color color;
    std::array<Vertex, 4> corners;
    int count = 0;
};

static ImmediateShape pen;
static Vec2 penUv{0};
static int cornersOfShape = 4, openBatches = 0;
// The second keeps materials until the list is drawn.
static std::vector<ImmediateShape> waiting, handedOver;

void Immediate::SetMaterial(Ptr<Material> material) { pen.material = std::move(material); }
void Immediate::SetColor(Color color) { pen.color = color; }
// Callers count v from the bottom, the vertices from the top: 0.25 becomes 0.75.
void Immediate::TexCoord(Vec2 uv) { penUv = {uv.x, 1 - uv.y}; }

void Immediate::Begin(eImmediateShape shape) {
    // Only the outermost batch chooses the shape: Lines begun inside Quads still gathers four
    // corners.
    if (openBatches++ == 0) cornersOfShape = shape == eImmediateShape::Lines ? 2 : 4;
}

void Immediate::Corner(Vec3 position) {
    if (openBatches == 0) return;
    pen.corners[size_t(pen.count++)] = {position, penUv, PackColor(pen.color), {0, 0}};
    if (pen.count < cornersOfShape) return;
    waiting.push_back(pen);
    pen.count = 0;
}

void Immediate::End() {
    if (openBatches > 0 && --openBatches == 0) pen.count = 0;
}

static float PixelSizeAt(const Camera& camera, Vec3 world) {
    const Vec3 pixel = camera.WorldToScreen(world);
    return glm::distance(camera.ScreenToWorld(pixel), camera.ScreenToWorld(pixel + Vec3(0, 1, 0)));
}

void Immediate::HandOver(DrawList& list, const Camera& camera) {
    // The last shapes are let go only here, since the list holds bare pointers to their materials.
    // That list must therefore be drawn before the next call.
    handedOver.clear();
    handedOver.swap(waiting);
    for (const ImmediateShape& shape : handedOver) {
        const DrawStyle style{.material = shape.material.get()};
        if (shape.count == 4) {
            std::ranges::copy(shape.corners, list.AddQuads(ABOVE_ALL, style, 1).begin());
            continue;
        }
        AddBand(list, ABOVE_ALL, style, camera.Forward(), 2, [&](int i) {
            // Measured at each end, as a pixel covers more of the world farther away.
            const Vec3 end = shape.corners[size_t(i)].position;
            return BandPoint{end, PixelSizeAt(camera, end), float(i), shape.color};
        });
    }
}
