/*
 * Sets up what GL needs to draw indexed `Vertex` data. One function records a pair of buffers and
 * the vertex layout in a new array, the other fills a shared index buffer that grows on demand.
 */
#include "engine/draw/VertexArray.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/Vertex.hpp"

unsigned MakeVertexArray(unsigned vertexBuffer, unsigned indexBuffer) {
    unsigned array;
    glGenVertexArrays(1, &array);
    // Bound first, because the index buffer and the attribute pointers are recorded in whichever
    // array is bound.
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    const auto field = [](int place, int size, GLenum type, size_t offset) {
        glEnableVertexAttribArray(GLuint(place));
        // Only the colour bytes are normalised: 255 reaches the shader as 1.0.
        glVertexAttribPointer(GLuint(place), size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    field(0, 3, GL_FLOAT, offsetof(Vertex, position));
    field(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    field(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    field(3, 2, GL_FLOAT, offsetof(Vertex, effect));
    return array;
}

unsigned QuadIndices(int quads) {
    static unsigned buffer = 0;
    static int room = 0;
    if (!buffer) glGenBuffers(1, &buffer);
    if (quads > room) {
        // Doubling keeps refills rare: asking for 1025 after 1024 makes room for 2048. The buffer
        // keeps its name, so arrays that already use it stay valid.
        room = std::max(quads, std::max(1024, room * 2));
        std::vector<uint32_t> indices(size_t(room) * 6);
        for (uint32_t i = 0; i < uint32_t(room); ++i) {
            const uint32_t quad[] = {0, 1, 2, 0, 2, 3};
            // Four vertices make two triangles: quad 1 gets 4, 5, 6 and 4, 6, 7.
            for (uint32_t k = 0; k < 6; ++k) indices[i * 6 + k] = i * 4 + quad[k];
        }
        glBindVertexArray(0);   // a bound array would take the buffer for its own
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    }
    return buffer;
}
