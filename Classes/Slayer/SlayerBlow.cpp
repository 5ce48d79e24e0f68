#include "Classes/Slayer/SlayerBlow.h"

// Slots 0 to 4 stand on the left.
static bool isStriking(std::string_view type, int slot, int only) {
    constexpr int column = 5;
    if (type == "A") return true;
    if (type == "L") return slot < column;
    if (type == "R") return slot >= column;
    if (type == "E") return slot % 2 == 0;
    if (type == "O") return slot % 2 == 1;
    return (type == "I" || type == "IB") && slot == only;
}

std::deque<SlayerBlow> readSlayerBlows(const Reply& process, int beastHp) {
    std::deque<SlayerBlow> blows;
    for (Reply step : process) {
        SlayerBlow blow{.isByBeast = step.text("att") == "D"};
        if (step.text("att") == "P") beastHp = step.integer("mHp");
        blow.beastHp = beastHp;
        std::string type = step.text("type");
        for (size_t i = 0; i < blow.places; ++i) {
            int slot = static_cast<int>(i);
            blow.strikes[i] = !blow.isByBeast && isStriking(type, slot, step.integer("idx") - 1);
            blow.hp[i] = step.integer(("hp" + std::to_string(slot + 1)).c_str());
        }
        blows.push_back(blow);
    }
    return blows;
}
