#pragma once
#include "engine/draw/Vertex.hpp"
#include <optional>
#include <span>
#include <string>
#include <vector>

class Texture;

// Triangles that stay with the graphics card; of those that change, only the changed part is written again.
class Mesh {
public:
    Mesh() = default;
    Mesh(std::vector<Vertex> vertices, std::vector<uint32_t> indices)
        : vertices(std::move(vertices)), indices(std::move(indices)) {}
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    std::string name;

    // Without indices, every four vertices are a quad: bottom left, top left, top right, bottom right.
    std::span<Vertex> Resize(int vertexCount);   // all of them are written anew; memory is kept
    std::span<Vertex> Edit(int firstVertex, int count);
    int VertexCount() const { return int(vertices.size()); }
    std::span<const Vertex> Vertices() const { return vertices; }
    const Bounds& LocalBounds();   // worked out again after a change

    static Mesh& Quad();    // 1 x 1, facing -z
    static Mesh& Plane();   // 10 x 10, facing up
    static Mesh& Box();     // 1 x 1 x 1

    // Called by the draw list, with everything else set. Quads read the sizes of an atlas that suit them.
    void FitTo(const Texture* atlas, float pixelsPerUnit);
    void Draw();
    static inline int writes = 0;   // to the graphics card since the program started

private:
    void Upload();
    std::span<const Vertex> WithSizes(int first, int count) const;

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    unsigned array = 0, vertexBuffer = 0, indexBuffer = 0;
    size_t room = 0;   // vertices that the graphics card's buffer holds
    int changedFrom = 0, changedTo = 0;
    const Texture* atlas = nullptr;   // whose sizes it reads
    float fittedPixels = 0;
    std::optional<Bounds> bounds;
};
