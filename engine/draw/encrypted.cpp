#include "engine/draw/encrypted.h"

#include <cstdio>
#include <memory>
#include <openssl/evp.h>
#include <openssl/sha.h>

namespace encrypted {
namespace {

constexpr std::string_view mark = "WYRMPIC1";
constexpr size_t block = 16;

const unsigned char* bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

// Counter mode turns plain into encrypted and back with the same step.
std::string turn(std::string_view content, const Key& key, std::string_view counter) {
    unsigned char keyBytes[block];
    for (size_t i = 0; i < block; ++i)
        keyBytes[i] = static_cast<unsigned char>(key[i / 4] >> (24 - i % 4 * 8));
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                           EVP_CIPHER_CTX_free);
    std::string result(content.size(), '\0');
    int written = 0;
    if (!cipher || !EVP_EncryptInit_ex(cipher.get(), EVP_aes_128_ctr(), nullptr, keyBytes, bytes(counter)) ||
        !EVP_EncryptUpdate(cipher.get(), reinterpret_cast<unsigned char*>(result.data()), &written,
                           bytes(content), static_cast<int>(content.size())))
        return {};
    return result;
}

}  // namespace

Key keyFromText(const char* text) {
    Key key{};
    std::sscanf(text, "%x,%x,%x,%x", &key[0], &key[1], &key[2], &key[3]);
    return key;
}

bool isEncrypted(std::string_view file) { return file.substr(0, mark.size()) == mark; }

std::string encrypt(std::string_view picture, const Key& key) {
    // A counter taken from the content never repeats for another picture, and builds stay reproducible.
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(bytes(picture), picture.size(), digest);
    std::string counter(reinterpret_cast<char*>(digest), block);
    return std::string(mark) + counter + turn(picture, key, counter);
}

std::string decrypt(std::string_view file, const Key& key) {
    if (!isEncrypted(file) || file.size() < mark.size() + block) return {};
    return turn(file.substr(mark.size() + block), key, file.substr(mark.size(), block));
}

}  // namespace encrypted
