#include "engine/draw/packed.h"

#include <bit>
#include <cstdio>
#include <cstring>
#include <vector>
#include <zlib.h>

namespace packed {
namespace {

// A file begins with "CCZ!", or "CCZp" where it is encrypted. Then come, each with its highest byte first,
//   2 bytes  how it is compressed: 0 is zlib
//   2 bytes  the version
//   4 bytes  a checksum of what is encrypted
//   4 bytes  the size of the content; from here on it is encrypted
// and the content.
constexpr std::string_view plain = "CCZ!", secret = "CCZp";
constexpr size_t checksum = 8, contentSize = 12, content = 16;

// --- PVR files; their numbers have the lowest byte first, as our processors do --------------------------

// The channels of a pixel in their order, and how many bits each has.
struct Channels {
    std::array<char, 4> names;
    std::array<uint8_t, 4> bits;
    bool operator==(const Channels&) const = default;
};
constexpr Channels rgba{{'r', 'g', 'b', 'a'}, {8, 8, 8, 8}};

struct Head {
    static constexpr uint32_t version3 = 0x03525650, multipliedAlpha = 2;

    uint32_t version = version3, flags = multipliedAlpha;
    Channels channels = rgba;
    uint32_t colorSpace = 0, numbers = 0, height = 0, width = 0, depth = 1, surfaces = 1, faces = 1;
    uint32_t levels = 1, extra = 0;  // how many bytes stand before the pixels
};

struct FormerHead {
    static constexpr uint32_t version2 = 0x21525650;

    uint32_t size, height, width, levels, format, bytes, bits, masks[4], version, surfaces;

    Channels channels() const {
        switch (format & 255) {
        case 0x10: return {{'r', 'g', 'b', 'a'}, {4, 4, 4, 4}};
        case 0x11: return {{'r', 'g', 'b', 'a'}, {5, 5, 5, 1}};
        case 0x12: return rgba;
        case 0x13: return {{'r', 'g', 'b'}, {5, 6, 5}};
        case 0x15: return {{'r', 'g', 'b'}, {8, 8, 8}};
        case 0x16: return {{'l'}, {8}};
        case 0x17: return {{'l', 'a'}, {8, 8}};
        case 0x1a: return {{'b', 'g', 'r', 'a'}, {8, 8, 8, 8}};
        case 0x1b: return {{'a'}, {8}};
        default: return {};
        }
    }
};

// Reads a file from the front: the head, then the pixels.
class Reader {
public:
    explicit Reader(std::string_view file) {
        file.remove_prefix(content);
        stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(file.data()));
        stream.avail_in = static_cast<uInt>(file.size());
        inflateInit(&stream);
    }
    ~Reader() { inflateEnd(&stream); }
    Reader(const Reader&) = delete;

    bool readHead() {
        if (!read(&head, sizeof head)) return false;
        auto former = std::bit_cast<FormerHead>(head);
        if (former.version == FormerHead::version2) {
            head = {.channels = former.channels(), .height = former.height, .width = former.width};
        } else if (head.version != Head::version3) {
            return false;
        }
        bool areBytes = true;
        for (uint8_t bits : head.channels.bits) pixelBits += bits, areBytes &= bits == 0 || bits == 8;
        if (pixelBits == 0 || (!areBytes && pixelBits != 16) || head.extra > 1 << 16) return false;
        std::vector<uint8_t> skipped(head.extra);
        return read(skipped.data(), skipped.size());
    }

    bool readPixels(uint8_t* to) {
        size_t count = static_cast<size_t>(head.width) * head.height;
        if (head.channels == rgba) return read(to, count * 4);
        std::vector<uint8_t> pixels(count * pixelBits / 8);
        bool isWhole = read(pixels.data(), pixels.size());
        for (size_t i = 0; i < count; ++i) spread(&pixels[i * pixelBits / 8], to + i * 4);
        return isWhole;
    }

    Head head;

private:
    bool read(void* to, size_t size) {
        stream.next_out = static_cast<Bytef*>(to);
        stream.avail_out = static_cast<uInt>(size);
        while (stream.avail_out > 0 && inflate(&stream, Z_SYNC_FLUSH) == Z_OK) {
        }
        return stream.avail_out == 0;
    }

    // Channels of 8 bits stand one after the other, smaller ones in one number, the first in its highest
    // bits.
    void spread(const uint8_t* pixel, uint8_t* to) const {
        unsigned number = pixelBits == 16 ? pixel[0] | pixel[1] << 8 : 0, below = 16;
        to[0] = to[1] = to[2] = 0, to[3] = 255;
        for (size_t i = 0; i < 4 && head.channels.bits[i]; ++i) {
            unsigned bits = head.channels.bits[i], most = (1u << bits) - 1;
            below -= bits;
            auto part = static_cast<uint8_t>(bits == 8 ? *pixel++ : (number >> below & most) * 255 / most);
            switch (head.channels.names[i]) {
            case 'r': to[0] = part; break;
            case 'g': to[1] = part; break;
            case 'b': to[2] = part; break;
            case 'a': to[3] = part; break;
            default: to[0] = to[1] = to[2] = part;
            }
        }
    }

    z_stream stream{};
    unsigned pixelBits = 0;
};

// --- what is encrypted ----------------------------------------------------------------------------------

void putNumber(std::string& file, size_t place, uint32_t number) {
    for (int shift = 24; shift >= 0; shift -= 8) file[place++] = static_cast<char>(number >> shift);
}

// XXTEA over zeros.
std::array<uint32_t, 1024> streamOf(const Key& key) {
    std::array<uint32_t, 1024> stream{};
    uint32_t sum = 0, before = 0;
    for (int round = 0; round < 6; ++round) {
        sum += 0x9e3779b9;
        for (size_t i = 0; i < stream.size(); ++i) {
            uint32_t after = stream[(i + 1) % stream.size()], part = key[(i ^ sum >> 2) & 3];
            before = stream[i] +=
                ((before >> 5 ^ after << 2) + (after >> 3 ^ before << 4)) ^ ((sum ^ after) + (part ^ before));
        }
    }
    return stream;
}

// Turns plain into encrypted and back: the first words, then each 64th. Gives the checksum of what was there.
uint32_t turn(std::string& file, const Key& key) {
    auto stream = streamOf(key);
    size_t turned = 0;
    uint32_t sum = 0;
    for (size_t place = contentSize; place + 4 <= file.size(); place += turned <= 512 ? 4 : 64 * 4) {
        uint32_t word;
        std::memcpy(&word, &file[place], sizeof word);
        if (turned < 128) sum ^= word;
        word ^= stream[turned++ % stream.size()];
        std::memcpy(&file[place], &word, sizeof word);
    }
    return sum;
}

}  // namespace

std::string pack(int width, int height, std::string_view pixels) {
    Head head{.height = static_cast<uint32_t>(height), .width = static_cast<uint32_t>(width)};
    std::string whole(reinterpret_cast<const char*>(&head), sizeof head);
    whole += pixels;

    uLongf size = compressBound(whole.size());
    std::string file(content + size, '\0');
    compress2(reinterpret_cast<Bytef*>(&file[content]), &size, reinterpret_cast<const Bytef*>(whole.data()),
              whole.size(), 6);
    file.resize(content + size);
    plain.copy(file.data(), plain.size());
    putNumber(file, contentSize, static_cast<uint32_t>(whole.size()));
    return file;
}

bool isPacked(std::string_view file) { return file.starts_with(plain) && file.size() > content; }

bool readSize(std::string_view file, int& width, int& height) {
    Reader reader(file);
    if (!reader.readHead()) return false;
    width = static_cast<int>(reader.head.width);
    height = static_cast<int>(reader.head.height);
    return true;
}

bool readPixels(std::string_view file, uint8_t* rgba) {
    Reader reader(file);
    return reader.readHead() && reader.readPixels(rgba);
}

Key keyFromText(const char* text) {
    Key key{};
    std::sscanf(text, "%x,%x,%x,%x", &key[0], &key[1], &key[2], &key[3]);
    return key;
}

void encrypt(std::string& file, const Key& key) {
    secret.copy(file.data(), secret.size());
    putNumber(file, checksum, turn(file, key));
}

void decrypt(std::string& file, const Key& key) {
    if (!file.starts_with(secret)) return;
    plain.copy(file.data(), plain.size());
    turn(file, key);
}

}  // namespace packed
