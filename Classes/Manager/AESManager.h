#pragma once

#include <optional>
#include <string>

// Encrypts a text with AES-256 on the app's Java side, for servers that share the key.
class AESManager {
public:
    static AESManager* getInstance();
    virtual ~AESManager() = default;

    // "test" when the Java side can't: the receiving server refuses that.
    static std::string AES256EncryptWithKey(const std::string& text, const std::string& key);
    // Nothing when the text is damaged or was encrypted with another key.
    static std::optional<std::string> AES256DecryptWithKey(const std::string& text, const std::string& key);
};
