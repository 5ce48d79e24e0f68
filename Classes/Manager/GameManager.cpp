#include "Classes/Manager/GameManager.h"

#include "engine/base/text.h"

#include <cstdlib>

static GameManager* instance = nullptr;

GameManager* GameManager::getInstance() {
    if (!instance) instance = new GameManager;
    return instance;
}

void GameManager::removeGameManager() {
    delete instance;
    instance = nullptr;
}

void GameManager::logError(std::string_view tag, std::string_view function, std::string_view detail,
                           std::string_view extra) {
    logLine("\n========== " + std::string(tag) + " ==========");
    for (std::string_view line : {function, detail, extra}) logLine(line);
}

static std::string mix(std::string text, std::string_view key) {
    for (size_t i = 0; i < text.size(); ++i) text[i] = static_cast<char>(text[i] ^ key[i % key.size()]);
    return text;
}

std::string GameManager::encodeXOR(int value, std::string_view key) {
    return mix(std::to_string(value), key);
}
int GameManager::decodeXOR(std::string_view scrambled, std::string_view key) {
    return std::atoi(mix(std::string(scrambled), key).c_str());
}
std::string GameManager::encodeXORfloat(float value, std::string_view key) {
    return mix(format("%f", static_cast<double>(value)), key);
}
float GameManager::decodeXORfloat(std::string_view scrambled, std::string_view key) {
    return static_cast<float>(std::strtod(mix(std::string(scrambled), key).c_str(), nullptr));
}
