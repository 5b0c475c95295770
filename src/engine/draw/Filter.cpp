/*
 * Draws whole pictures into render targets and the window. The copy to the window, the filter with
 * a material and the passes of the blur all end in the same Fill, which draws four corners without
 * any vertex data, so the shader has to place them itself. Blending counts as switched on between
 * calls: whoever turns it off here turns it on again before returning. Depth testing stays off
 * afterwards. The sampler and the vertex array are made at first use, so a GL context must exist
 * by then.
 */
#include "engine/draw/Filter.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Shader.hpp"

static unsigned PixelForPixelSampler() {
    static unsigned sampler = 0;
    if (!sampler) {
        glGenSamplers(1, &sampler);
        for (GLenum way : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glSamplerParameteri(sampler, way, GL_NEAREST);
        for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glSamplerParameteri(sampler, axis, GL_CLAMP_TO_EDGE);
    }
    return sampler;
}

static void Fill(const Texture& picture, const Program& program, unsigned sampler = 0) {
    static unsigned noVertices = 0;
    if (!noVertices) glGenVertexArrays(1, &noVertices);
    glDisable(GL_DEPTH_TEST);
    // A sampler overrides the filtering and wrapping of the texture itself. Binding 0 gives these
    // back to the texture, and also removes the sampler that an earlier copy into the window has
    // left on this unit.
    glBindSampler(0, sampler);
    glBindTexture(GL_TEXTURE_2D, picture.Id());
    program.Use();
    // It holds no attributes, but core profiles refuse to draw unless some vertex array is bound.
    glBindVertexArray(noVertices);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

static void Fill(RenderTarget& target, const Texture& picture, const Program& program) {
    target.Use();
    Fill(picture, program);
}

// Drivers have a call for it, but software drivers compile that anew at every start, while they keep our shaders.
void DrawIntoWindow(const Texture& picture, int width, int height, int barHeight) {
    static const uint32_t upsideDown = ShaderSwitch("UPSIDE_DOWN");   // a window's row 0 is its bottom
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // glClear ignores the viewport, so both bars turn black at once. With a height of 1000 and
    // bars of 100, the picture then takes rows 100 to 1099.
    if (barHeight > 0) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    glViewport(0, barHeight, width, height);
    glDisable(GL_BLEND);
    const bool sameSize = picture.Width() == width && picture.Height() == height;
    Fill(picture, Shader::Find("Copy")->With(upsideDown), sameSize ? PixelForPixelSampler() : 0);
    glEnable(GL_BLEND);
}

void DrawFilter(RenderTarget& target, const Texture& picture, const Material* material, eFilterMode mode) {
    const Program& program =
        material ? material->UsedShader().With(material->Keywords()) : Shader::Find("Copy")->With(0);
    program.Use();
    if (material) program.SetMaterial(material->properties, nullptr);
    // Add leaves blending on, with the function set in Gl::Start: where the shader's alpha is 0,
    // its colour is added in full to what the target holds.
    if (mode == eFilterMode::Replace) glDisable(GL_BLEND);
    Fill(target, picture, program);
    glEnable(GL_BLEND);
}

const Texture& Blur::Of(const RenderTarget& picture, float strength) {
    constexpr int SMALLER = 4;
    // A picture of 1920 x 1080 goes through 960 x 540 to 480 x 270. The lower limit of 1 keeps
    // tiny pictures from asking for targets without pixels.
    const int width = std::max(1, picture.Width() / SMALLER),
              height = std::max(1, picture.Height() / SMALLER);
    if (!blurred || blurred->Width() != width || blurred->Height() != height) {
        half = std::make_unique<RenderTarget>(width * 2, height * 2);
        sideways = std::make_unique<RenderTarget>(width, height);
        blurred = std::make_unique<RenderTarget>(width, height);
    }
    DrawFilter(*half, *picture.texture, nullptr);
    DrawFilter(*blurred, *half->texture, nullptr);

    // Pixels are read in pairs: the weights are those of a bell curve at 0, 1.5, 3.5 and 5.5.
    static const int step = PropertyId("blurStep"), weights = PropertyId("blurWeights");
    const float width2 = 2 * std::pow(0.4f + 0.6f * strength, 2.0f);
    // The middle has no partner and counts half. The others count twice in the sum, once for each
    // side. At strength 4, width2 is 15.68 and the sum about 3.44, so the middle gets about 0.15;
    // dividing by the sum keeps the brightness.
    Vec4 shares(0.5f, 0, 0, 0);
    float sum = shares.x;
    for (int i = 1; i < 4; ++i) {
        const float far = float(i) * 2 - 0.5f;
        shares[i] = std::exp(-far * far / width2);
        sum += 2 * shares[i];
    }
    const Program& program = Shader::Find("Blur")->With(0);
    program.Use();
    program.Set(weights, shares / sum);
    glDisable(GL_BLEND);
    program.Set(step, Vec4(1.0f / float(width), 0, 0, 0));
    // A target can't be read while it is drawn to, so the sideways pass goes into a second one and
    // the upright pass comes back from there.
    Fill(*sideways, *blurred->texture, program);
    program.Set(step, Vec4(0, 1.0f / float(height), 0, 0));
    Fill(*blurred, *sideways->texture, program);
    glEnable(GL_BLEND);
    return *blurred->texture;
}
