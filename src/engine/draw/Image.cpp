/*
 * Turns PNG and JPEG bytes into RGBA pixels and writes pixels back as PNG. Decode picks the format
 * by the first bytes, not by a file name, and answers failure with an empty Image. Both decoders
 * check the size in the header before they allocate, so a few bytes can't demand a huge picture.
 */
#include "engine/draw/Image.hpp"
#include "engine/core/Log.hpp"
#include <csetjmp>
#include <cstdio>
#include <jpeglib.h>
#include <png.h>

constexpr int LARGEST_SIDE = 8192;   // downloaded pictures come from anywhere

static bool HasSaneSize(uint32_t width, uint32_t height) {
    return width > 0 && height > 0 && width <= LARGEST_SIDE && height <= LARGEST_SIDE;
}

static Image DecodePng(std::span<const uint8_t> bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    Image image;
    if (png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()) &&
        HasSaneSize(png.width, png.height)) {
        // libpng converts palettes, greys and the like to this format, so that four bytes a pixel
        // always fit. A failure halfway leaves some pixels unwritten, which is why the image is
        // then thrown away.
        png.format = PNG_FORMAT_RGBA;
        image = Image(int(png.width), int(png.height));
        if (!png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr)) image = {};
    }
    png_image_free(&png);
    return image;
}

std::optional<std::pair<int, int>> Image::SizeOfPng(std::span<const uint8_t> bytes) {
    constexpr size_t WIDTH_AT = 16, HEIGHT_AT = 20;   // behind the signature and the first chunk's name
    if (bytes.size() < HEIGHT_AT + 4 || png_sig_cmp(bytes.data(), 0, 8) != 0) return {};
    const auto number = [&](size_t at) {
        // PNG stores numbers with the highest byte first: 0, 0, 1, 44 is 256 + 44 = 300.
        return uint32_t(bytes[at]) << 24 | uint32_t(bytes[at + 1]) << 16 | uint32_t(bytes[at + 2]) << 8 |
               bytes[at + 3];
    };
    const uint32_t width = number(WIDTH_AT), height = number(HEIGHT_AT);
    if (!HasSaneSize(width, height)) return {};
    return std::pair(int(width), int(height));
}

// libjpeg hands back only a pointer to its own base part; deriving from that lets the handler cast
// its way to the jump target.
struct JpegErrors : jpeg_error_mgr {
    jmp_buf leave;
};

// Nothing with a destructor may live in here: an error jumps out of it.
static bool DecodeJpeg(std::span<const uint8_t> bytes, Image& image) {
    JpegErrors errors;
    jpeg_decompress_struct jpeg;
    jpeg.err = jpeg_std_error(&errors);
    // The library's own handler would end the whole program. This one returns to the setjmp below,
    // which then yields 1 and cleans up.
    errors.error_exit = [](j_common_ptr info) { longjmp(static_cast<JpegErrors*>(info->err)->leave, 1); };
    errors.emit_message = [](j_common_ptr, int) {};
    jpeg_create_decompress(&jpeg);
    if (setjmp(errors.leave)) {
        jpeg_destroy_decompress(&jpeg);
        return false;
    }
    jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    const bool sane = HasSaneSize(jpeg.image_width, jpeg.image_height);
    if (sane) {
        // Has to be set between reading the header and starting, since the start fixes the output
        // format. JPEG has no alpha; this format fills it with 255.
        jpeg.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&jpeg);
        image = Image(int(jpeg.output_width), int(jpeg.output_height));
        // Reading a row moves output_scanline on, which ends the loop.
        while (jpeg.output_scanline < jpeg.output_height) {
            uint8_t* row = image.At(0, int(jpeg.output_scanline));
            jpeg_read_scanlines(&jpeg, &row, 1);
        }
        jpeg_finish_decompress(&jpeg);
    }
    jpeg_destroy_decompress(&jpeg);
    return sane;
}

Image Image::Decode(std::span<const uint8_t> bytes) {
    // The signature check reads eight bytes.
    if (bytes.size() < 8) return {};
    if (png_sig_cmp(bytes.data(), 0, 8) == 0) return DecodePng(bytes);
    Image image;
    // After a failed JPEG the image may be half filled, so an empty one is returned instead of it.
    if (bytes[0] != 0xFF || bytes[1] != 0xD8 || !DecodeJpeg(bytes, image)) return {};
    return image;
}

Image Image::DecodeOrEmpty(std::span<const uint8_t> bytes, const std::string& path, int width, int height) {
    if (Image image = Decode(bytes); image.width == width && image.height == height) return image;
    Log::Error(path + ": the picture is damaged and stays empty");
    Image empty(width, height);
    // The constructor leaves pixels uncleared, so without this the picture would show whatever was
    // in memory.
    std::ranges::fill(empty.pixels, uint8_t(0));
    return empty;
}

std::vector<uint8_t> Image::ToPng() const {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = uint32_t(width);
    png.height = uint32_t(height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound, which saves a first run just to measure. Writing then puts the true length
    // into size; a failure makes it 0 and the result empty.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::vector<uint8_t> bytes(size);
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, pixels.data(), 0, nullptr)) size = 0;
    bytes.resize(size);
    return bytes;
}
