/*
 * Takes pictures through PNG, which must return the same bytes, and through a JPEG made here with
 * libjpeg, which comes back only roughly. Files cut short must decode to an image that tests
 * false.
 */
#include "engine/draw/Image.hpp"
#include <cstdio>
#include <doctest/doctest.h>
#include <jpeglib.h>

static std::vector<uint8_t> OrangeJpeg(int size) {
    jpeg_compress_struct jpeg;
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* bytes = nullptr;
    unsigned long count = 0;
    // With bytes null the library allocates the buffer. Pointer and count are final only after
    // jpeg_finish_compress, and the caller frees the memory.
    jpeg_mem_dest(&jpeg, &bytes, &count);
    jpeg.image_width = jpeg.image_height = unsigned(size);
    jpeg.input_components = 3;
    // Has to be set before jpeg_set_defaults, which chooses by it.
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<uint8_t> row;
    for (int x = 0; x < size; ++x) row.insert(row.end(), {250, 140, 20});
    JSAMPROW rows[] = {row.data()};
    while (jpeg.next_scanline < jpeg.image_height) jpeg_write_scanlines(&jpeg, rows, 1);
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    std::vector<uint8_t> result(bytes, bytes + count);
    free(bytes);
    return result;
}

TEST_CASE("pictures are read back; damaged ones are refused") {
    Image image(3, 2);
    for (size_t i = 0; i < image.pixels.size(); ++i) image.pixels[i] = uint8_t(i * 10);
    auto png = image.ToPng();
    CHECK(Image::Decode(png).pixels == image.pixels);
    png.resize(png.size() / 2);
    CHECK_FALSE(Image::Decode(png));

    auto jpeg = OrangeJpeg(40);
    const Image orange = Image::Decode(jpeg);
    // Stops the test here, as At would read past the pixels of an empty image.
    REQUIRE(orange.width == 40);
    CHECK(std::abs(orange.At(20, 20)[0] - 250) < 6);
    CHECK(std::abs(orange.At(20, 20)[2] - 20) < 6);
    jpeg.resize(30);
    CHECK_FALSE(Image::Decode(jpeg));
}
