/*
 * Keeps a copy of the vertices in memory and sends the changed part to the graphics card at the
 * next draw. Resize and Edit hand out spans to write into and mark a range from changedFrom up to
 * changedTo; Draw makes the buffers the first time, lets Upload write that range, and then draws.
 * FitTo belongs before Draw, because with an atlas the uvs that reach the card depend on its
 * scale. The vertices in memory keep their own uvs, so they can be fitted again at any time.
 */
#include "engine/draw/Mesh.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/draw/VertexArray.hpp"

Mesh::~Mesh() {
    // The array is 0 until the first Draw, so a mesh that was never drawn has nothing to delete.
    if (!Gl::hasContext || !array) return;
    glDeleteVertexArrays(1, &array);
    glDeleteBuffers(1, &vertexBuffer);
    if (indexBuffer) glDeleteBuffers(1, &indexBuffer);
}

std::span<Vertex> Mesh::Resize(int vertexCount) {
    vertices.resize(size_t(vertexCount));
    bounds.reset();
    changedFrom = 0;
    changedTo = vertexCount;
    return vertices;
}

std::span<Vertex> Mesh::Edit(int first, int count) {
    bounds.reset();
    // Equal ends mean that nothing waits to be written; merging with them would stretch the range
    // back to vertex 0. Otherwise one range spans both edits: 8 to 12 and 20 to 24 become 8 to 24.
    if (changedFrom == changedTo) {
        changedFrom = first;
        changedTo = first + count;
    } else {
        changedFrom = std::min(changedFrom, first);
        changedTo = std::max(changedTo, first + count);
    }
    return std::span(vertices).subspan(size_t(first), size_t(count));
}

const Bounds& Mesh::LocalBounds() {
    if (!bounds && !vertices.empty()) {
        // Starts at a vertex, since a box that starts at the origin would always contain the
        // origin too.
        bounds = Bounds{vertices[0].position, Vec3(0)};
        for (const Vertex& v : vertices) bounds->Encapsulate(v.position);
    }
    static const Bounds NOTHING;
    return bounds ? *bounds : NOTHING;
}

void Mesh::FitTo(const Texture* newAtlas, float pixelsPerUnit) {
    constexpr float SAME_SIZE = 0.1f;   // share by which it may grow or shrink before all is written again
    // Fitted at 100 pixels per unit, a change to 108 is ignored and one to 112 writes everything
    // again. fittedPixels starts at 0, so the first scale above 0 always counts as a change.
    if (newAtlas == atlas && std::abs(pixelsPerUnit - fittedPixels) <= SAME_SIZE * fittedPixels) return;
    atlas = newAtlas;
    fittedPixels = pixelsPerUnit;
    changedFrom = 0;
    changedTo = VertexCount();
}

static float AreaOf(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
    // Two triangles that share the diagonal from a to c, each half the length of its cross
    // product.
    return (glm::length(glm::cross(b - a, c - a)) + glm::length(glm::cross(c - a, d - a))) / 2;
}

std::span<const Vertex> Mesh::WithSizes(int first, int count) const {
    // One buffer serves all meshes, so the returned span holds only until the next call.
    static std::vector<Vertex> written;
    written.assign(vertices.begin() + first, vertices.begin() + first + count);
    // Needs first to be the start of a quad; Upload rounds its range for that. Fewer than four
    // vertices at the end keep their uvs.
    for (auto v = written.begin(); written.end() - v >= 4; v += 4) {
        const float share = AreaOf({v[0].uv, 0}, {v[1].uv, 0}, {v[2].uv, 0}, {v[3].uv, 0});
        // The scale counts twice because this is an area: 2 x 1 units at 100 pixels per unit cover
        // 20000 pixels.
        const float pixels =
            AreaOf(v[0].position, v[1].position, v[2].position, v[3].position) * fittedPixels * fittedPixels;
        const Vec4 place = atlas->PlaceOf(Texture::SizeFor(atlas->Halvings(share, pixels)));
        // z and w of the place scale the uv, x and y then move it there.
        for (Vertex& corner : std::span(v, 4)) corner.uv = corner.uv * Vec2(place.z, place.w) + Vec2(place);
    }
    return written;
}

void Mesh::Upload() {
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    if (vertices.size() > room) {
        // Takes the capacity, not the size, so that the mesh can grow within it without new
        // storage. New storage has no contents, hence the full range below.
        room = vertices.capacity();
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(room * sizeof(Vertex)), nullptr, GL_DYNAMIC_DRAW);
        changedFrom = 0;
        changedTo = VertexCount();
    }
    if (atlas) {   // whole quads
        // WithSizes needs all four corners of a quad, so 5 to 10 becomes 4 to 12.
        changedFrom -= changedFrom % 4;
        changedTo = std::min((changedTo + 3) / 4 * 4, VertexCount());
    }
    const int count = changedTo - changedFrom;
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(size_t(changedFrom) * sizeof(Vertex)),
                    GLsizeiptr(size_t(count) * sizeof(Vertex)),
                    atlas ? WithSizes(changedFrom, count).data() : &vertices[size_t(changedFrom)]);
    changedFrom = changedTo = 0;
    ++writes;
}

void Mesh::Draw() {
    if (vertices.empty()) return;
    if (!array) {
        glGenBuffers(1, &vertexBuffer);
        if (indices.empty()) {
            // indexBuffer stays 0 here, which keeps the destructor from deleting indices that this
            // mesh did not make.
            array = MakeVertexArray(vertexBuffer, QuadIndices(0));
        } else {
            glGenBuffers(1, &indexBuffer);
            array = MakeVertexArray(vertexBuffer, indexBuffer);
            glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(),
                         GL_STATIC_DRAW);
        }
        // Vertices from the constructor were never marked as changed. Upload finds room at 0 and
        // then starts from vertex 0 in any case.
        changedTo = VertexCount();
    }
    if (changedFrom != changedTo) Upload();
    const int quads = VertexCount() / 4;
    if (indices.empty()) QuadIndices(quads);
    glBindVertexArray(array);
    // Each quad is two triangles: 12 vertices make 3 quads and 18 indices.
    glDrawElements(GL_TRIANGLES, GLsizei(indices.empty() ? size_t(quads) * 6 : indices.size()),
                   GL_UNSIGNED_INT, nullptr);
}

constexpr uint32_t WHITE = 0xFFFFFFFF;

// right and up reach from the middle to the edge, so they are half the side's length. v is 0 at
// the upper edge.
static std::vector<Vertex> Face(Vec3 center, Vec3 right, Vec3 up) {
    return {{center - right - up, {0, 1}, WHITE, {}},
            {center - right + up, {0, 0}, WHITE, {}},
            {center + right + up, {1, 0}, WHITE, {}},
            {center + right - up, {1, 1}, WHITE, {}}};
}

Mesh& Mesh::Quad() {
    // Never deleted, so no destructor calls OpenGL while the program ends.
    static Mesh& quad = *new Mesh(Face(Vec3(0), {0.5f, 0, 0}, {0, 0.5f, 0}), {});
    return quad;
}

Mesh& Mesh::Plane() {
    static Mesh& plane = *new Mesh(Face(Vec3(0), {5, 0, 0}, {0, 0, 5}), {});
    return plane;
}

static std::vector<Vertex> SixFaces() {
    struct Side {
        Vec3 center, right, up;
    };
    const Vec3 x{0.5f, 0, 0}, y{0, 0.5f, 0}, z{0, 0, 0.5f};
    std::vector<Vertex> all;
    // right and up are chosen so that their cross product points into the box on every side. All
    // six therefore wind the same way seen from outside; turning one vector round would flip that
    // side.
    for (const Side& s : {Side{-z, x, y}, {z, -x, y}, {-x, -z, y}, {x, z, y}, {y, x, z}, {-y, x, -z}}) {
        const auto face = Face(s.center, s.right, s.up);
        all.insert(all.end(), face.begin(), face.end());
    }
    return all;
}

Mesh& Mesh::Box() {
    static Mesh& box = *new Mesh(SixFaces(), {});
    return box;
}
