#pragma once

// Ties a buffer of `Vertex` and one of 32-bit indices together. The index buffer stays bound.
unsigned MakeVertexArray(unsigned vertexBuffer, unsigned indexBuffer);

// The index buffer that all quads share, long enough for that many.
unsigned QuadIndices(int quads);
