#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/draw/Image.hpp"
#include "engine/draw/Texture.hpp"

// A texture that cameras draw into.
class RenderTarget {
public:
    RenderTarget(int width, int height, eTextureFormat format = eTextureFormat::Target);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    int Width() const { return texture->Width(); }
    int Height() const { return texture->Height(); }
    void Use();         // what is drawn from now on goes here
    void NeedDepth();   // it has none until then: most pictures are flat, and clearing it takes time
    void Clear(const Color& color);
    void Clear(const Rect& pixels, const Color* color);   // and its depth; without a colour only that
    void CopyFrom(const RenderTarget& source);            // of the same size
    Image Read() const;

    const Ptr<Texture> texture;

private:
    unsigned frame = 0, depth = 0;
};
