#include "engine/draw/encrypted.h"

#include <gtest/gtest.h>

namespace {

TEST(Encrypted, ComesBackUnderItsKeyOnly) {
    encrypted::Key key = encrypted::keyFromText("5ad1e9c3,0b7f4e26,c38d9a51,7e2466bf");
    EXPECT_EQ(key, (encrypted::Key{0x5ad1e9c3, 0x0b7f4e26, 0xc38d9a51, 0x7e2466bf}));

    std::string picture = "\x89PNG and more than one block of it, with a zero";
    picture += '\0';
    std::string file = encrypted::encrypt(picture, key);
    EXPECT_TRUE(encrypted::isEncrypted(file));
    EXPECT_EQ(file.find("PNG and"), std::string::npos);
    EXPECT_EQ(encrypted::decrypt(file, key), picture);
    EXPECT_NE(encrypted::decrypt(file, {1, 2, 3, 4}), picture);
    EXPECT_NE(file.substr(8, 16), encrypted::encrypt(picture + "!", key).substr(8, 16));

    EXPECT_EQ(encrypted::decrypt(file.substr(0, 12), key), "");
    EXPECT_EQ(encrypted::decrypt(picture, key), "");
}

// A file made once by another program: openssl enc -aes-128-ctr, key parts 00010203 ..., counter of zeros.
TEST(Encrypted, ReadsTheLayoutAsWritten) {
    std::string file = "WYRMPIC1" + std::string(16, '\0');
    for (int byte : {0xae, 0xc8}) file += static_cast<char>(byte);
    EXPECT_EQ(encrypted::decrypt(file, {0x00010203, 0x04050607, 0x08090a0b, 0x0c0d0e0f}), "hi");
}

}  // namespace
