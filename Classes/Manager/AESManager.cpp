#include "Classes/Manager/AESManager.h"

#include "engine/java/java.h"

static constexpr const char* cipher = "com/parvolen/lib/manager/AES256Cipher";

AESManager* AESManager::getInstance() {
    static AESManager manager;
    return &manager;
}

std::string AESManager::AES256EncryptWithKey(const std::string& text, const std::string& key) {
    return java::call<std::string>(cipher, "AES_Encode", text, key).value_or("test");
}

std::optional<std::string> AESManager::AES256DecryptWithKey(const std::string& text, const std::string& key) {
    return java::call<std::string>(cipher, "AES_Decode", text, key);
}
