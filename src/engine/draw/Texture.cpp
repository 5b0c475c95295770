#include "engine/draw/Texture.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Gl.hpp"

KV_RECORD(Texture, Asset)

static Image Multiplied(Image image) {
    for (uint8_t *p = image.pixels.data(), *end = p + image.pixels.size(); p != end; p += 4) {
        const int alpha = p[3];
        if (alpha == 255) continue;
        for (int c = 0; c < 3; ++c) p[c] = uint8_t((p[c] * alpha + 127) / 255);
    }
    return image;
}

// Its size is known at once, its pixels when it is first drawn.
static const AssetLoader<Texture> loader({".png", ".jpg"}, [](Bytes file, const std::string& path) {
    const auto size = Image::SizeOfPng(file);
    if (!size) {
        Image image = Image::Decode(file);
        return image ? Ptr<Texture>::Make(std::move(image)) : nullptr;
    }
    const auto [width, height] = *size;
    return Ptr<Texture>::Make(width, height, Prepared<Image>([file = std::move(file), path, width, height] {
                                  Image image = Image::Decode(file);
                                  if (image) return Multiplied(std::move(image));
                                  Log::Error(path + ": the picture is damaged and stays empty");
                                  image = Image(width, height);
                                  std::ranges::fill(image.pixels, uint8_t(0));
                                  return image;
                              }));
});

// Down to a quarter of its size a picture stays smooth; smaller copies would mix neighbours of an atlas.
constexpr int SMALLER_COPIES = 2;

Texture::Texture(int width, int height, eTextureFormat format)
    : width(width), height(height), format(format) {
    ++alive;
    aliveBytes += Bytes();
}

Texture::Texture(int width, int height, Prepared<Image> multiplied) : Texture(width, height) {
    waiting = std::move(multiplied);
}

Texture::Texture(Image image, eTextureFilter filter) : Texture(image.width, image.height) {
    this->filter = filter;
    waiting = Prepared<Image>(Multiplied(std::move(image)));
}

Texture::~Texture() {
    --alive;
    aliveBytes -= Bytes();
    if (id && Gl::hasContext) glDeleteTextures(1, &id);
}

void Texture::Create() const {
    const bool color = format == eTextureFormat::Color, smooth = filter == eTextureFilter::Smooth;
    const bool shrinks = smooth && waiting;
    const Image image = waiting ? waiting.Take() : Image();
    const int nearest = smooth ? GL_LINEAR : GL_NEAREST;
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    // All sizes at once: the driver need not move the large one when the smaller ones come.
    const int copies = shrinks ? std::min(SMALLER_COPIES, int(std::log2(std::max(width, height)))) : 0;
    glTexStorage2D(GL_TEXTURE_2D, copies + 1, color ? GL_RGBA8 : GL_R8, width, height);
    if (image)
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE,
                        image.pixels.data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, nearest);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinks ? GL_LINEAR_MIPMAP_LINEAR : nearest);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (!color) {
        for (GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
        }
    }
    if (copies > 0) glGenerateMipmap(GL_TEXTURE_2D);
}

unsigned Texture::Id() const {
    if (!id) Create();
    BeforeUse();
    return id;
}

void Texture::WriteRows(int from, int count, const uint8_t* pixels) const {
    glBindTexture(GL_TEXTURE_2D, id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, width, count,
                    format == eTextureFormat::Color ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, pixels);
}

const Texture& Texture::White() {
    static const Texture& white = *new Texture([] {
        Image image(1, 1);
        image.pixels.assign(4, 255);
        return image;
    }());
    return white;
}
