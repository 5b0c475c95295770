/*
 * Brings pictures to the graphics card and keeps count of the memory they take. Pixels wait in
 * `waiting`, with alpha multiplied in and smaller copies beside them, until Id first needs them
 * and Create uploads them. Textures that can read their file again are listed, and MakeRoom lets
 * the longest unused of them rest when the total grows too large; the next Id brings them back.
 * With a software driver the sizes may share one picture, which WriteSizesTogether lays out and
 * PlaceOf describes.
 */
#include "engine/draw/Texture.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Coverage.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/GraphicsDriver.hpp"

KV_ENUM(eTextureFilter, Smooth, Point)
KV_RECORD(Texture, Asset)

constexpr double LATELY = 1;   // seconds
// Two, so that each neighbour has one pixel for its own repeated edge, and smooth reading at one
// edge does not reach the other picture.
constexpr int GAP = 2;         // pixels, between sizes that lie side by side

// Never destroyed: textures may end with the program.
static std::vector<const Texture*>& ThoseThatCanRest() {
    static auto& textures = *new std::vector<const Texture*>;
    return textures;
}

// Adding 127 rounds to the nearest: 200 at alpha 128 becomes 25727 / 255 = 100. It comes before
// the halving, so that colours of transparent pixels do not bleed into the means.
static void MultiplyAlpha(Image& image) {
    for (uint8_t *p = image.pixels.data(), *end = p + image.pixels.size(); p != end; p += 4) {
        const int alpha = p[3];
        if (alpha == 255) continue;
        for (int c = 0; c < 3; ++c) p[c] = uint8_t((p[c] * alpha + 127) / 255);
    }
}

// Each pixel is the mean of four. Two channels share one addition: each has a spare byte above it.
static Image Halved(const Image& image) {
    // Four bytes and the rounding add up to 1022 at most, which fits in a channel's 16 bits. 10,
    // 20, 30 and 41 give 103, and a quarter of that is 25. The last column or row of an odd size
    // is left out.
    constexpr uint32_t EVEN_BYTES = 0x00FF00FF, ROUNDING = 0x00020002;
    Image half(image.width / 2, image.height / 2);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            uint32_t four[4], even = ROUNDING, odd = ROUNDING;
            std::memcpy(four, image.At(2 * x, 2 * y), 8);
            std::memcpy(four + 2, image.At(2 * x, 2 * y + 1), 8);
            for (const uint32_t pixel : four) {
                even += pixel & EVEN_BYTES;
                odd += pixel >> 8 & EVEN_BYTES;
            }
            const uint32_t mean = (even >> 2 & EVEN_BYTES) | (odd >> 2 & EVEN_BYTES) << 8;
            std::memcpy(half.At(x, y), &mean, 4);
        }
    }
    return half;
}

// The driver could make the smaller copies, but only while a frame waits for them.
static Texture::Sizes SizesOf(Image image, eTextureFilter filter) {
    MultiplyAlpha(image);
    Texture::Sizes sizes;
    sizes.push_back(std::move(image));
    // Stops at a side of 1, which would halve to nothing: 100 x 3 gets one copy of 50 x 1 and no
    // second.
    while (filter == eTextureFilter::Smooth && std::ssize(sizes) <= Texture::SMALLER_COPIES &&
           std::min(sizes.back().width, sizes.back().height) > 1)
        sizes.push_back(Halved(sizes.back()));
    return sizes;
}

// Its size is known at once, its pixels when it is first drawn.
static const AssetLoader<Texture> loader({".png", ".jpg"}, [](Bytes file, const std::string& path) {
    const auto size = Image::SizeOfPng(file);
    if (!size) {
        Image image = Image::Decode(file);
        return image ? Ptr<Texture>::Make(std::move(image)) : nullptr;
    }
    const auto [width, height] = *size;
    Prepared<Texture::Sizes> sizes([file = std::move(file), path, width, height] {
        return SizesOf(Image::DecodeOrEmpty(file, path, width, height), eTextureFilter::Smooth);
    });
    // Without a file of its own it has no way to be read again, so it never rests.
    if (Files::FindResource(path, {".png"}).empty())   // it comes with a bundle
        return Ptr<Texture>::Make(width, height, std::move(sizes));
    return Ptr<Texture>::Make(width, height, std::move(sizes), [path, width, height] {
        const std::string found = Files::FindResource(path, {".png"});
        const Bytes again = found.empty() ? Bytes() : Files::ReadBytes(found);
        return SizesOf(Image::DecodeOrEmpty(again, path, width, height), eTextureFilter::Smooth);
    });
});

Texture::Texture(int width, int height, eTextureFormat format)
    : width(width), height(height), format(format) {
    ++alive;
    aliveBytes += Bytes();
    // A texture under construction is not yet in the list of those that can rest, so this cannot
    // pick it.
    MakeRoom();
}

Texture::Texture(int width, int height, Prepared<Sizes> sizes) : Texture(width, height) {
    waiting = std::move(sizes);
}

Texture::Texture(int width, int height, Prepared<Sizes> sizes, std::function<Sizes()> reader)
    : Texture(width, height, std::move(sizes)) {
    readAgain = std::move(reader);
    // Counts as used now; at 0 it would be the first to rest, before anybody could draw it.
    usedAt = Clock::realtime;
    ThoseThatCanRest().push_back(this);
}

Texture::Texture(Image image, eTextureFilter filter) : Texture(image.width, image.height) {
    this->filter = filter;
    waiting = Prepared<Sizes>(SizesOf(std::move(image), filter));
}

Texture::~Texture() {
    --alive;
    std::erase(ThoseThatCanRest(), this);
    // A resting texture has already taken its bytes off the total.
    if (!rests) Rest();
}

void Texture::Rest() const {
    rests = true;
    aliveBytes -= Bytes();
    waiting = {};
    if (id && Gl::hasContext) glDeleteTextures(1, &id);
    id = 0;
}

void Texture::MakeRoom() {
    while (aliveBytes > wantedBytes) {
        const Texture* oldest = nullptr;
        for (const Texture* texture : ThoseThatCanRest())
            if (!texture->rests && (!oldest || texture->usedAt < oldest->usedAt)) oldest = texture;
        // If even the oldest was used within the last second, so were the others, and the total
        // may stay above the limit.
        if (!oldest || Clock::realtime - oldest->usedAt < LATELY) return;
        oldest->Rest();
    }
}

// Software drivers have a short way from one picture to another, but only for the order of colours that windows have.
static bool KeepsWindowOrder() {
    static const bool knowsIt = epoxy_has_gl_extension("GL_EXT_texture_format_BGRA8888");
    return GraphicsDriver::isSoftware && knowsIt;
}

// To the right of the picture lies its half, and below that its quarter.
int Texture::WidthOfSizes() const { return width + GAP + width / 2; }

// For 400 x 200 the whole is 602 x 200. The half begins at 402, 0 and measures 200 x 100; the
// quarter begins at 402, 102 and measures 100 x 50. The result is in shares of the whole.
Vec4 Texture::PlaceOf(int halvings) const {
    if (!sizesTogether) return {0, 0, 1, 1};
    const Vec2 whole(WidthOfSizes(), height);
    const Vec2 begin(halvings > 0 ? width + GAP : 0, halvings > 1 ? height / 2 + GAP : 0);
    return {begin / whole, Vec2(width >> halvings, height >> halvings) / whole};
}

float Texture::Halvings(float share, float pixels) const {
    // A halving leaves a quarter of the pixels, hence half the logarithm. A whole 400 x 400
    // picture drawn on 10000 pixels has 16 times too many, which makes 2 halvings. An enlarged
    // picture gives 0.
    return pixels > 0 ? std::log2(std::max(share * float(width) * float(height) / pixels, 1.0f)) / 2 : 0;
}

int Texture::SizeFor(float halvings) {
    constexpr float SHARPER = 0.1f;   // in place of a half: between two sizes, rather the larger one
    // 0.8 stays at size 0, 0.95 goes to size 1, and 3 ends at the smallest, 2.
    return std::min(int(halvings + SHARPER), SMALLER_COPIES);
}

static void IntoWindowOrder(Image& image) {
    for (uint8_t *p = image.pixels.data(), *end = p + image.pixels.size(); p != end; p += 4) {
        uint32_t color;
        std::memcpy(&color, p, 4);
        // Green and alpha stay, red and blue change places.
        color = (color & 0xFF00FF00) | (color & 0xFF) << 16 | (color >> 16 & 0xFF);
        std::memcpy(p, &color, 4);
    }
}

// Each size repeats its edges once around it, as if it ended there.
void Texture::WriteSizesTogether(Sizes& sizes) const {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, WidthOfSizes(), height, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE,
                 nullptr);
    for (size_t i = 0; i < sizes.size(); ++i) {
        Image& size = sizes[i];
        IntoWindowOrder(size);
        // Has to agree with PlaceOf, which tells the drawing code where to read.
        const int left = i > 0 ? width + GAP : 0, top = i > 1 ? height / 2 + GAP : 0;
        const auto write = [&](int x, int y, int columns, int rows, const uint8_t* pixels) {
            glTexSubImage2D(GL_TEXTURE_2D, 0, left + x, top + y, columns, rows, GL_BGRA_EXT, GL_UNSIGNED_BYTE,
                            pixels);
        };
        write(0, 0, size.width, size.height, size.At(0, 0));
        // Rows from `above` up to but not including `below`, counted from this size's top. The
        // half puts its edge on the first row of the gap and the quarter on the second. Where the
        // whole picture ends there is no extra row, and the edge row is written over itself.
        const int above = top > 0 ? -1 : 0, below = std::min(size.height + 1, height - top);
        for (const int y : {above, below - 1})
            write(0, y, size.width, 1, size.At(0, std::clamp(y, 0, size.height - 1)));
        for (const int x : {-1, size.width}) {
            // The full picture has nothing to its left, and the half ends where the whole does.
            if (left + x < 0 || left + x >= WidthOfSizes()) continue;
            // As tall as the repeated rows reach, so the corners are filled as well.
            Image column(1, below - above);
            for (int y = above; y < below; ++y)
                std::copy_n(size.At(std::clamp(x, 0, size.width - 1), std::clamp(y, 0, size.height - 1)), 4,
                            column.At(0, y - above));
            write(x, above, 1, column.height, column.At(0, 0));
        }
    }
}

void Texture::CountCopies(const Sizes& sizes) const {
    // The earlier count goes first, so a texture that comes back from rest is not counted twice.
    // For 400 x 200 the copies take 161600 bytes side by side, gap included, and 100000 as levels.
    aliveBytes -= copyBytes;
    copyBytes = sizesTogether ? size_t(WidthOfSizes() - width) * size_t(height) * 4 : 0;
    for (size_t i = 1; i < sizes.size() && !sizesTogether; ++i) copyBytes += sizes[i].pixels.size();
    aliveBytes += copyBytes;
    MakeRoom();
}

void Texture::Create() const {
    if (std::exchange(rests, false)) {
        aliveBytes += Bytes();
        MakeRoom();
        // MakeRoom rests only listed textures, and those have a reader.
        waiting = Prepared<Sizes>(readAgain());
    }
    const bool isMask = format == eTextureFormat::Mask;
    Sizes sizes = waiting ? waiting.Take() : Sizes();
    sizesTogether = wantsSizesTogether && KeepsWindowOrder() && sizes.size() == SMALLER_COPIES + 1;
    // ApplyFilter reads this, so it is settled before the call below.
    shrinks = sizes.size() > 1 && !sizesTogether;
    if (sizes.size() > 1 && GraphicsDriver::isSoftware) coverage = std::make_unique<Coverage>(sizes.back());
    CountCopies(sizes);
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    if (sizesTogether) {
        WriteSizesTogether(sizes);
    } else if (format == eTextureFormat::Target && KeepsWindowOrder()) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, width, height, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE, nullptr);
    } else {
        // The number of levels is fixed here; an empty texture still needs one.
        glTexStorage2D(GL_TEXTURE_2D, std::max(int(sizes.size()), 1), isMask ? GL_R8 : GL_RGBA8, width,
                       height);
        for (int level = 0; const Image& image : sizes)
            glTexSubImage2D(GL_TEXTURE_2D, level++, 0, 0, image.width, image.height, GL_RGBA,
                            GL_UNSIGNED_BYTE, image.pixels.data());
    }
    ApplyFilter();
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (isMask) {
        // With its one channel read four times, a mask looks like white with alpha multiplied in.
        for (GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
        }
    }
}

void Texture::ApplyFilter() const {
    const bool smooth = filter == eTextureFilter::Smooth;
    const int nearest = smooth ? GL_LINEAR : GL_NEAREST;
    glBindTexture(GL_TEXTURE_2D, id);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, nearest);
    // A software driver reads one level; a graphics card blends two.
    const int betweenSizes = GraphicsDriver::isSoftware ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smooth && shrinks ? betweenSizes : nearest);
}

void Texture::SetFilter(eTextureFilter value) const {
    filter = value;
    if (id) ApplyFilter();
}

Image Texture::Read() const {
    unsigned frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Id(), 0);
    Image image(width, height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    glDeleteFramebuffers(1, &frame);
    for (uint8_t *p = image.pixels.data(), *end = p + image.pixels.size(); p != end; p += 4) {
        // Reading a framebuffer ignores the swizzle, so the one channel is copied by hand.
        if (format == eTextureFormat::Mask) p[1] = p[2] = p[3] = p[0];
        // Divides alpha out again, with rounding: 100 at alpha 128 becomes 25564 / 128 = 199.
        // Alpha 0 is left alone, as it cannot be divided by.
        for (int c = 0; c < 3 && p[3] != 0; ++c)
            p[c] = uint8_t(std::min((p[c] * 255 + p[3] / 2) / p[3], 255));
    }
    return image;
}

unsigned Texture::Id() const {
    // Set before Create, whose calls to MakeRoom would otherwise find this texture old and put it
    // to rest halfway.
    usedAt = Clock::realtime;
    if (!id) Create();
    // Comes after Create, because WriteRows needs the texture to exist.
    BeforeUse();
    return id;
}

Coverage* Texture::Covered() const {
    // Create is what makes the coverage, so the texture has to exist first.
    Id();
    return coverage.get();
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
