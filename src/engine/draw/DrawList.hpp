#pragma once
#include "engine/draw/Clip.hpp"
#include "engine/draw/Vertex.hpp"
#include <span>
#include <vector>

class Coverage;
class Material;
class Mesh;
class Properties;
class RenderTarget;
class Texture;
struct Lighting;

// From back to front.
enum class eSortingLayer : int { MidBG, Default, FG };

// Where something lies in a picture. Equal ones keep the order in which they were added.
struct DrawOrder {
    eSortingLayer layer = eSortingLayer::Default;
    int order = 0;
    bool isPanel = false;   // panels lie below renderers of the same order
    float depth = 0;        // a renderer's distance from the camera: far ones lie below; or the panel's depth
};

// How something is drawn. Everything pointed to must live until the list is drawn.
struct DrawStyle {
    const Material* material = nullptr;      // the standard one when missing
    const Texture* texture = nullptr;        // the material's when missing
    const Properties* overrides = nullptr;   // stand above the material's values
    const Clip* clip = nullptr;
};

// Everything that one camera draws in a frame: collected in any order, sorted, and drawn in as few calls as
// possible. Things of one style share a call unless another lies between them in the picture. After the first frames it
// allocates nothing.
class DrawList {
public:
    void Begin();

    // Room for vertices in world space, to be filled before anything else is added. A quad's corners are
    // bottom left, top left, top right, bottom right.
    std::span<Vertex> AddQuads(const DrawOrder& order, const DrawStyle& style, int quads);
    // The same for whole sprites, and the only way for those of an atlas. Without a graphics card, large ones are drawn
    // only where they show anything, and all from the one size of the texture that suits them best.
    std::span<Vertex> AddSprites(const DrawOrder& order, const DrawStyle& style, int quads);
    struct Triangles {
        std::span<Vertex> vertices;
        std::span<uint32_t> indices;   // counted from the first of these vertices
    };
    Triangles AddTriangles(const DrawOrder& order, const DrawStyle& style, int vertices, int indices);
    void AddMesh(const DrawOrder& order, const DrawStyle& style, Mesh& mesh, const Mat4& toWorld);

    // What is added in between is sorted among itself and takes one place in the list.
    void BeginGroup();
    void EndGroup(const DrawOrder& order);

    // The viewport is in pixels from the bottom left; without lighting, nothing is lit or darkened.
    void Draw(RenderTarget& target, const Rect& viewport, const Mat4& viewProjection,
              const Lighting* lighting);

    static inline int drawCalls = 0;   // of all lists since the program started

private:
    struct Box {
        Vec2 min, max;
    };
    static constexpr int ANY_SIZE = -1;   // the driver chooses, pixel by pixel
    struct Item {
        uint64_t order, place;   // compared one after the other
        DrawStyle style;
        Mesh* mesh;   // or vertices of this frame:
        uint32_t firstVertex, firstIndex, vertexCount, indexCount;
        uint32_t matrix;
        std::optional<Box> box;
        bool holdsSprites = false;
        int halvings = ANY_SIZE;   // which of the texture's sizes is read
    };
    Item& Add(const DrawOrder& order, const DrawStyle& style);
    const Box& BoxOf(Item& item) const;
    bool Overlap(Item& a, Item& b) const;
    void GatherStyles();
    void WriteQuad(uint32_t firstCorner);
    void WritePieces(uint32_t firstCorner, Coverage& coverage);
    void WriteSprites(Item& item, Coverage& coverage);
    void WriteBuffers();
    void UseTarget();
    float PixelsPerUnit(const Item& item) const;
    void SetStyle(const Item& item);

    std::vector<Item> items;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices, sortedIndices;
    std::vector<Mat4> matrices;
    std::vector<uint32_t> groups;   // the first item of each open one
    size_t vertexCount = 0, indexCount = 0, sortedCount = 0;
    unsigned array = 0, vertexBuffer = 0, indexBuffer = 0;

    struct Pass {
        RenderTarget* target;
        Rect viewport;
        Mat4 toPicture;
        const Lighting* lighting;
    } pass{};
};
