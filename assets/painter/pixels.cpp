// Image files out of pixels.
#include "assets/painter/drawing.h"

#include <algorithm>
#include <cstdio>  // before jpeglib.h, which needs it
#include <jpeglib.h>
#include <png.h>

namespace {

// PNG wants its samples as bytes in just this order, and png() hands a row of these over as plain
// bytes, so neither the order nor the size of the fields may change.
struct Straight {
    uint8_t red, green, blue, alpha;
};

// Cairo keeps colours multiplied by their alpha, PNG doesn't, so each part is divided by alpha
// again. Half of alpha is added for rounding: a part of 64 under alpha 128 gives (16320 + 64) /
// 128 = 128.
Straight straight(uint32_t pixel) {
    uint32_t alpha = pixel >> 24;
    // Without alpha there is no colour to win back, and the division below would be by zero.
    if (alpha == 0) return {};
    auto part = [&](int shift) {
        return static_cast<uint8_t>(
            std::min<uint32_t>(255, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha));
    };
    return {part(16), part(8), part(0), static_cast<uint8_t>(alpha)};
}

}  // namespace

std::string png(const Image& image) {
    std::string file;
    png_structp writer = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(writer);
    // The callback is plain C and can't capture anything, so the string travels as the writer's
    // I/O pointer.
    png_set_write_fn(
        writer, &file,
        [](png_structp to, png_bytep data, size_t size) {
            static_cast<std::string*>(png_get_io_ptr(to))->append(reinterpret_cast<char*>(data), size);
        },
        nullptr);
    png_set_compression_level(writer, 4);
    png_set_filter(writer, 0, PNG_FILTER_NONE);  // flat colours get smaller and faster without
    png_set_IHDR(writer, info, static_cast<png_uint_32>(image.width()),
                 static_cast<png_uint_32>(image.height()), 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_write_info(writer, info);
    std::vector<Straight> line(static_cast<size_t>(image.width()));
    for (int y = 0; y < image.height(); ++y) {
        std::transform(image.row(y), image.row(y) + image.width(), line.begin(), straight);
        png_write_row(writer, reinterpret_cast<png_bytep>(line.data()));
    }
    png_write_end(writer, info);
    png_destroy_write_struct(&writer, &info);
    return file;
}

// Alpha is dropped and the multiplied colours are written as they are, so see-through places come
// out as if painted on black.
std::string jpeg(const Image& image) {
    jpeg_compress_struct writer{};
    jpeg_error_mgr errors{};
    writer.err = jpeg_std_error(&errors);
    jpeg_create_compress(&writer);
    unsigned char* file = nullptr;
    unsigned long size = 0;
    // The library allocates the buffer and may replace it as it grows. The pointer and size are
    // final only after jpeg_finish_compress.
    jpeg_mem_dest(&writer, &file, &size);
    writer.image_width = static_cast<JDIMENSION>(image.width());
    writer.image_height = static_cast<JDIMENSION>(image.height());
    writer.input_components = 3;
    writer.in_color_space = JCS_RGB;
    // Needs the input colour space set before it, and sets the sampling factors itself, so those
    // can be changed only afterwards.
    jpeg_set_defaults(&writer);
    jpeg_set_quality(&writer, 92, TRUE);
    writer.comp_info[0].h_samp_factor = writer.comp_info[0].v_samp_factor =
        1;  // flat colours keep their edges
    jpeg_start_compress(&writer, TRUE);
    std::vector<uint8_t> line(static_cast<size_t>(image.width()) * 3);
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x)
            for (int part = 0; part < 3; ++part)
                line[static_cast<size_t>(x * 3 + part)] =
                    static_cast<uint8_t>(image.row(y)[x] >> (16 - part * 8));
        JSAMPROW row = line.data();
        jpeg_write_scanlines(&writer, &row, 1);
    }
    jpeg_finish_compress(&writer);
    // Copied before the buffer is freed; destroying the writer doesn't free it.
    std::string result(reinterpret_cast<char*>(file), size);
    jpeg_destroy_compress(&writer);
    free(file);
    return result;
}
