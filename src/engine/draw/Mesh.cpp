#include "engine/draw/Mesh.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/VertexArray.hpp"

Mesh::~Mesh() {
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
        bounds = Bounds{vertices[0].position, Vec3(0)};
        for (const Vertex& v : vertices) bounds->Encapsulate(v.position);
    }
    static const Bounds NOTHING;
    return bounds ? *bounds : NOTHING;
}

void Mesh::Upload() {
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    if (vertices.size() > room) {
        room = vertices.capacity();
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(room * sizeof(Vertex)), nullptr, GL_DYNAMIC_DRAW);
        changedFrom = 0;
        changedTo = VertexCount();
    }
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(size_t(changedFrom) * sizeof(Vertex)),
                    GLsizeiptr(size_t(changedTo - changedFrom) * sizeof(Vertex)),
                    &vertices[size_t(changedFrom)]);
    changedFrom = changedTo = 0;
    ++writes;
}

void Mesh::Draw() {
    if (vertices.empty()) return;
    if (!array) {
        glGenBuffers(1, &vertexBuffer);
        if (indices.empty()) {
            array = MakeVertexArray(vertexBuffer, QuadIndices(0));
        } else {
            glGenBuffers(1, &indexBuffer);
            array = MakeVertexArray(vertexBuffer, indexBuffer);
            glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(),
                         GL_STATIC_DRAW);
        }
        changedTo = VertexCount();
    }
    if (changedFrom != changedTo) Upload();
    const int quads = VertexCount() / 4;
    if (indices.empty()) QuadIndices(quads);
    glBindVertexArray(array);
    glDrawElements(GL_TRIANGLES, GLsizei(indices.empty() ? size_t(quads) * 6 : indices.size()),
                   GL_UNSIGNED_INT, nullptr);
}

constexpr uint32_t WHITE = 0xFFFFFFFF;

static std::vector<Vertex> Face(Vec3 center, Vec3 right, Vec3 up) {
    return {{center - right - up, {0, 1}, WHITE, {}},
            {center - right + up, {0, 0}, WHITE, {}},
            {center + right + up, {1, 0}, WHITE, {}},
            {center + right - up, {1, 1}, WHITE, {}}};
}

Mesh& Mesh::Quad() {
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
