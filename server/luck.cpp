#include "server/luck.h"

#include "server/server.h"

#include <mutex>
#include <random>

namespace server {

static std::mutex lock;
static std::mt19937 dice{std::random_device()()};

void seed(unsigned number) {
    std::lock_guard guard(lock);
    dice.seed(number);
}

int roll(int sides) {
    std::lock_guard guard(lock);
    return sides > 1 ? static_cast<int>(dice() % static_cast<unsigned>(sides)) : 0;
}

std::string newCode() {
    constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    std::random_device random;
    std::string code;
    for (int i = 0; i < 16; ++i) code += letters[random() % letters.size()];
    return code;
}

}  // namespace server
