/*
 * Reads a squad's fight with a giant, one blow per step. Every step tells the hp of all ten
 * places, but the giant's is taken from the dragons' steps alone and carried along through the
 * others.
 */
#include "Classes/Model/Fight/SquadBlow.h"

// Places 0 to 4 stand on the left.
static bool isStriking(std::string_view type, int place, int only) {
    constexpr int column = 5;
    if (type == "A") return true;
    if (type == "L") return place < column;
    if (type == "R") return place >= column;
    // Places count from 0, so "E" takes the first, third and so on.
    if (type == "E") return place % 2 == 0;
    if (type == "O") return place % 2 == 1;
    return (type == "I" || type == "IB") && place == only;
}

std::deque<SquadBlow> readSquadBlows(const Reply& process, int giantHp) {
    std::deque<SquadBlow> blows;
    for (Reply step : process) {
        SquadBlow blow{.isByGiant = step.text("att") == "D"};
        if (step.text("att") == "P") giantHp = step.integer("mHp");
        blow.giantHp = giantHp;
        std::string type = step.text("type");
        for (size_t i = 0; i < blow.places; ++i) {
            int place = static_cast<int>(i);
            // The server's idx counts from 1, places from 0.
            blow.strikes[i] = !blow.isByGiant && isStriking(type, place, step.integer("idx") - 1);
            blow.hp[i] = step.integer(("hp" + std::to_string(place + 1)).c_str());
        }
        blows.push_back(blow);
    }
    return blows;
}
