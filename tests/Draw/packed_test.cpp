#include "engine/draw/decode.h"
#include "engine/draw/packed.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

std::string bytes(std::string_view hexadecimal) {
    std::string result;
    for (size_t i = 0; i < hexadecimal.size(); i += 2)
        result += static_cast<char>(std::stoi(std::string(hexadecimal.substr(i, 2)), nullptr, 16));
    return result;
}

// Files made by another program.
TEST(Packed, ReadsEachKindOfPixels) {
    const std::string head = "43435a210000000200000000000000";
    const struct {
        const char *kind, *rest;
        std::vector<uint8_t> pixels;
    } cases[] = {
        {"16 bits, version 2",
         "3878da33616060600462260608106860606001d10ca800a426202c481144f37fe0e0000033c70306",
         {255, 0, 0, 255, 0, 136, 0, 136}},
        {"no alpha, version 2",
         "3878da33616060600462260608106e60606001d2020ca800a426202c48114433fcf8cf0e00360803f8",
         {255, 0, 0, 255, 0, 255, 255, 255}},
        {"blue first, version 2",
         "3878da3361606060846210906a60606001d20a0ca800241f1016a408a2999918ff030035160315",
         {1, 2, 3, 255}},
        {"16 bits, with notes in front",
         "4978da0b080b6266626060284a4f4a646565656480021083094a236341200e00eac92fca4ccd2b492cc9cccfd3d33bc8cec"
         "00000"
         "04f5098d",
         {0, 255, 0, 255, 0, 0, 0, 0}},
        {"grey",
         "3878da0b080b6266626060c8496460e0e0608003901823160c029cff595800631d02f2",
         {9, 9, 9, 255, 4, 4, 4, 4}},
        {"for one maker's chips",
         "5478da33616060e0806210906c60605000d22c0ca880118803c2821419190803007233021d",
         {}},
    };
    for (auto& [kind, rest, pixels] : cases) {
        std::vector<uint8_t> read;
        EXPECT_EQ(pictures::decode(bytes(head + rest), read), !pixels.empty()) << kind;
        EXPECT_EQ(read, pixels) << kind;
    }
}

TEST(Packed, EncryptedOnesComeBackUnderTheirKeyOnly) {
    packed::Key key = packed::keyFromText("5ad1e9c3,0b7f4e26,c38d9a51,7e2466bf");
    EXPECT_EQ(key, (packed::Key{0x5ad1e9c3, 0x0b7f4e26, 0xc38d9a51, 0x7e2466bf}));
    std::string noise;
    for (unsigned i = 0; i < 40 * 40; ++i) noise += std::to_string(i * i % 9973 + 1000);
    const std::string picture = packed::pack(40, 40, noise.substr(0, 40 * 40 * 4));

    for (const packed::Key& tried : {key, packed::Key{1, 2, 3, 4}}) {
        std::string file = picture;
        packed::encrypt(file, key);
        std::vector<uint8_t> pixels;
        EXPECT_FALSE(pictures::decode(file, pixels));
        packed::decrypt(file, tried);
        EXPECT_EQ(pictures::decode(file, pixels), tried == key);
        if (tried == key)
            EXPECT_EQ(std::string(pixels.begin(), pixels.end()), noise.substr(0, pixels.size()));
    }

    // The words that are turned, as another program has them for this key.
    std::string zeros = "CCZp" + std::string(8 + 4 * 1000, '\0');
    packed::decrypt(zeros, {1, 2, 3, 4});
    for (auto [place, word] : {std::pair(0, 0x84924cc8u),
                               {2, 0x1522aa1au},
                               {511, 0x6c5066dcu},
                               {512, 0x2a296624u},
                               {513, 0u},
                               {576, 0x3e25a8a6u}}) {
        uint32_t there;
        std::memcpy(&there, &zeros[static_cast<size_t>(12 + 4 * place)], sizeof there);
        EXPECT_EQ(there, word) << place;
    }
}

}  // namespace
