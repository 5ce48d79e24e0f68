#include "engine/draw/decode.h"

#include "engine/draw/packed.h"

#include <algorithm>
#include <csetjmp>
#include <cstddef>
#include <cstdio>  // jpeglib.h needs it
#include <cstring>
#include <jpeglib.h>
#include <png.h>

namespace pictures {
namespace {

constexpr uint32_t largest = 4096;  // what every graphics chip takes; a damaged head may say anything

bool isJpeg(std::string_view file) { return file.substr(0, 3) == "\xFF\xD8\xFF"; }

// The simplified interface of libpng; frees itself.
struct Png {
    Png() { image.version = PNG_IMAGE_VERSION; }
    ~Png() { png_image_free(&image); }
    bool open(std::string_view file) {
        return png_image_begin_read_from_memory(&image, file.data(), file.size()) && image.width <= largest &&
               image.height <= largest;
    }
    png_image image{};
};

// libjpeg reports an error by a call that must not return: it jumps back to where the reading began.
struct Jpeg {
    jpeg_decompress_struct info{};
    jpeg_error_mgr errors{};
    std::jmp_buf back;

    explicit Jpeg(std::string_view file) {
        info.err = jpeg_std_error(&errors);
        info.client_data = this;
        errors.error_exit = [](j_common_ptr broken) {
            std::longjmp(static_cast<Jpeg*>(broken->client_data)->back, 1);
        };
        errors.output_message = [](j_common_ptr) {};
        jpeg_create_decompress(&info);
        jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    }
    ~Jpeg() { jpeg_destroy_decompress(&info); }
};

// Nothing with a destructor may live in the functions that libjpeg jumps back into.
bool readHead(Jpeg& jpeg) {
    if (setjmp(jpeg.back)) return false;
    return jpeg_read_header(&jpeg.info, TRUE) == JPEG_HEADER_OK && jpeg.info.image_width <= largest &&
           jpeg.info.image_height <= largest;
}

bool readRows(Jpeg& jpeg, uint8_t* pixels) {
    if (setjmp(jpeg.back)) return false;
    jpeg.info.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg.info);
    size_t width = jpeg.info.output_width;
    while (jpeg.info.output_scanline < jpeg.info.output_height) {
        uint8_t* row = pixels + jpeg.info.output_scanline * width * 4;
        uint8_t* colors = row + width;  // the end of the row, so that it can be spread in place
        jpeg_read_scanlines(&jpeg.info, &colors, 1);
        for (size_t x = 0; x < width; ++x) {
            uint8_t r = colors[x * 3], g = colors[x * 3 + 1], b = colors[x * 3 + 2];
            row[x * 4] = r, row[x * 4 + 1] = g, row[x * 4 + 2] = b, row[x * 4 + 3] = 255;
        }
    }
    jpeg_finish_decompress(&jpeg.info);
    return jpeg.errors.num_warnings == 0;
}

}  // namespace

bool readSize(std::string_view file, int& width, int& height) {
    if (packed::isPacked(file))
        return packed::readSize(file, width, height) &&
               std::max(width, height) <= static_cast<int>(largest) && std::min(width, height) > 0;
    if (isJpeg(file)) {
        Jpeg jpeg(file);
        if (!readHead(jpeg)) return false;
        width = static_cast<int>(jpeg.info.image_width);
        height = static_cast<int>(jpeg.info.image_height);
        return true;
    }
    Png png;
    if (!png.open(file)) return false;
    width = static_cast<int>(png.image.width);
    height = static_cast<int>(png.image.height);
    return true;
}

// Most pixels are opaque or empty.
void multiplyAlpha(uint8_t* rgba, size_t count) {
    for (uint8_t* end = rgba + count * 4; rgba != end; rgba += 4) {
        unsigned alpha = rgba[3];
        if (alpha == 255) continue;
        if (alpha == 0) std::memset(rgba, 0, 4);
        else
            for (int i = 0; i < 3; ++i) rgba[i] = static_cast<uint8_t>((rgba[i] * alpha + 127) / 255);
    }
}

bool decode(std::string_view file, std::vector<uint8_t>& pixels) {
    int width = 0, height = 0;
    if (!readSize(file, width, height)) return false;
    pixels.assign(static_cast<size_t>(width) * static_cast<size_t>(height) * 4, 0);
    if (packed::isPacked(file)) return packed::readPixels(file, pixels.data());
    if (isJpeg(file)) {
        Jpeg jpeg(file);
        return readHead(jpeg) && readRows(jpeg, pixels.data());
    }
    Png png;
    if (!png.open(file)) return false;
    png.image.format = PNG_FORMAT_RGBA;
    bool isWhole = png_image_finish_read(&png.image, nullptr, pixels.data(), 0, nullptr) != 0;
    multiplyAlpha(pixels.data(), pixels.size() / 4);
    return isWhole;
}

}  // namespace pictures
