/*
 * Wraps a framebuffer around a texture, so that pictures can be drawn, cleared, copied and read
 * back. Most methods bind the framebuffer they need and leave it bound, so code that draws
 * afterwards must call Use on its own target first. Depth is added only on request and then stays
 * until the end.
 */
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Gl.hpp"

RenderTarget::RenderTarget(int width, int height, eTextureFormat format)
    : texture(Ptr<Texture>::Make(width, height, format)) {
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->Id(), 0);
}

RenderTarget::~RenderTarget() {
    if (!Gl::hasContext) return;
    glDeleteFramebuffers(1, &frame);
    if (depth) glDeleteRenderbuffers(1, &depth);
}

void RenderTarget::Use() {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, Width(), Height());
}

void RenderTarget::NeedDepth() {
    if (depth) return;
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glGenRenderbuffers(1, &depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, Width(), Height());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
    // New storage has undefined contents, which would hide things at random in the first depth
    // test.
    glClear(GL_DEPTH_BUFFER_BIT);
}

void RenderTarget::Clear(const Color& color) { Clear({0, 0, float(Width()), float(Height())}, &color); }

void RenderTarget::Clear(const Rect& pixels, const Color* color) {
    Use();
    glEnable(GL_SCISSOR_TEST);
    // OpenGL counts rows from the bottom, the rectangle from the top: in a height of 100, y 10
    // with height 20 starts at row 70.
    glScissor(int(pixels.x), Height() - int(pixels.Top()), int(pixels.width), int(pixels.height));
    // Colours are stored multiplied by their alpha: red at alpha 0.5 becomes 0.5, 0, 0, 0.5.
    if (color) glClearColor(color->r * color->a, color->g * color->a, color->b * color->a, color->a);
    glClear(GL_DEPTH_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
    // Left on, it would crop everything drawn later.
    glDisable(GL_SCISSOR_TEST);
}

void RenderTarget::CopyFrom(const RenderTarget& source) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    glBlitFramebuffer(0, 0, source.Width(), source.Height(), 0, 0, Width(), Height(), GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
}

Image RenderTarget::Read() const {
    Image image(Width(), Height());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    // Row 0 of the framebuffer comes first. Four bytes a pixel keep rows of any width free of
    // padding.
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    return image;
}
